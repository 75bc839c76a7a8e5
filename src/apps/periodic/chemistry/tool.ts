import type { Children } from '../../../kit/frames/controls.ts'
import type { MenuItem } from '../../../kit/menu.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { insertIntoCalculator, showResult } from '../results.ts'

/** A form that computes as it is filled in. */
export interface ChemTool {
  el: HTMLElement
  menu?: MenuItem[]
  /** Asks for the masses of a reaction. */
  weigh?(equation: string): void
}

export interface Answer {
  /** What the calculator can be given. */
  value: number | null
  shown: Children[]
}

/** The output of a tool, which remembers the main result for as long as it is shown. */
export function createAnswer(ctx: AppContext, caption: string, solve: () => Answer) {
  let last: number | null = null
  const el = h('.tg-out')
  return {
    el,
    update() {
      last = null
      showResult(el, () => {
        const { value, shown } = solve()
        last = value
        return shown
      })
    },
    insert() {
      if (last !== null) insertIntoCalculator(ctx, last, caption)
    },
  }
}
