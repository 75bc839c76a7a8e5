/** What the tabs are built from, beside the frame's controls. */

import type { Point } from '../../domain/geometry/points.ts'
import type { Children } from '../../kit/frames/controls.ts'
import type { Typesetter } from '../../kit/frames/output.ts'
import { tgCheckbox, tgLatex, tgLatexTable } from '../../kit/frames/tool-frame.ts'
import { createToolPlane, type ToolPlane, type ToolPlaneOptions } from '../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../shell/ui/latex.ts'
import { createPen, type Pen } from './pen.ts'
import type { TrigApi } from './state.ts'

/** A conclusion; good or bad when `ok` is given. */
export const verdict = (text: string, ok?: boolean) =>
  h('p.verdict', { 'data-ok': ok === undefined ? null : String(ok) }, text)

export const output = () => h('.tg-out', { 'aria-live': 'polite' })

/** For the fields of what is chosen. */
export const formPart = () => h('.tg-out.is-form')

/** Text fields that share the width of a row. */
export const fieldRow = (...fields: Children[]) => h('.trg-fields', {}, ...fields)

export function createPlane<Handle>(
  { persist }: TrigApi,
  options: Omit<ToolPlaneOptions<Handle>, 'draw'> & { draw(pen: Pen): void },
): ToolPlane {
  return createToolPlane({
    ...options,
    draw: (ctx, vp, colors, style) => options.draw(createPen(ctx, vp, colors, style)),
    onStyle: persist,
    pageScroll: true,
  })
}

/** The smallest box around some points; null without any. */
export function boxAround(points: Point[]): [number, number, number, number] | null {
  if (!points.length) return null
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)]
  return [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)]
}

/** A formula on a line of its own, which breaks at its signs where the line is too short. */
export const formula = (ctx: Typesetter, latex: string) =>
  h('.trg-formula', {}, tgLatex(ctx, displayStyleLatex(latex)))

/** Names, each beside a formula that may break. */
export const formulaTable = (ctx: Typesetter, pairs: [label: string, latex: string][]) =>
  h('.trg-wrap', {}, tgLatexTable(ctx, pairs))

/** A checkbox for each flag, and the way to tick them all. */
export function createFlagBoxes<Flag extends string>(
  flags: Record<Flag, boolean>,
  labels: [Flag, string][],
  changed: () => void,
) {
  const boxes = labels.map(([flag, label]) =>
    tgCheckbox(label, flags[flag], (ticked) => {
      flags[flag] = ticked
      changed()
    }),
  )
  function tickAll() {
    for (const [flag] of labels) flags[flag] = true
    for (const box of boxes) box.set(true)
    changed()
  }
  return { el: h('.row.trg-checks', {}, boxes), tickAll }
}

/** For a tab with a second tool in a section of its own: the answer of the tool that was written in last. */
export function followsLastEdit(
  tab: HTMLElement,
  first: HTMLElement,
  section: HTMLElement,
  second: HTMLElement,
) {
  let answer = first
  tab.addEventListener('input', ({ target }) => {
    answer = section.contains(target as Node) ? second : first
  })
  return () => answer
}
