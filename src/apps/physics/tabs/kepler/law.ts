import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Sheet } from '../../kit/painters/lines.ts'

/** One of the three laws, set up for the tab's settings. Each counts its own time. */
export interface Law {
  bounds: readonly [number, number, number, number]
  /** The time that passes in a second of the clock. */
  pace: number
  /** Draws its scene. Numbers that nobody could read while it moves are left to `read`. */
  draw(sheet: Sheet, time: number, lineWidth: number, isMoving: boolean): void
  results: HTMLElement[]
  /** Brings its results up to that time. */
  read(time: number): void
}

/** A display formula that is written again and again. */
export function createFormula(ctx: AppContext) {
  const el = h('.tg-tex.tg-disp')
  return { el, set: (latex: string) => ctx.renderLatex(el, latex, true) }
}
