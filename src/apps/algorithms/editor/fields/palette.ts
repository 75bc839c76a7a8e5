/*
 * Builds a toolbar that stays hidden until `show` gets at least one entry; each call replaces all
 * the buttons, and a click passes that entry's LaTeX, or null, to `insert`.
 */
import { textButton } from '../../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { createScrollRow } from '../../../../shell/ui/scroll-row.ts'
import type { PaletteButton } from './palettes.ts'

/** The row of buttons under the program, hidden while it has none. */
export function createPalette(insert: (latex: string | null) => void) {
  const row = h('.alg-palette-row', { role: 'toolbar', 'aria-label': 'Botones del campo' })
  const scroller = createScrollRow(row, { prev: 'Botones anteriores', next: 'Más botones' })
  // Cancelling mousedown keeps the focus, and so the caret, in the open field while a button is
  // clicked.
  const el = h(
    '.alg-palette',
    { hidden: true, onmousedown: (event: Event) => event.preventDefault() },
    scroller.el,
  )
  return {
    el,
    show(buttons: PaletteButton[]) {
      el.hidden = !buttons.length
      row.replaceChildren(
        ...buttons.map(([label, latex, title]) => textButton(label, () => insert(latex), { title })),
      )
    },
  }
}
