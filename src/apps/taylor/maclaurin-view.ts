/*
 * Shows the Maclaurin catalogue as a grid of buttons, each handing its expression to `onPick` when
 * pressed. Focus and the arrow keys share one index, so the keys carry on from the card last
 * focused, and Enter clicks that card.
 */
import { goTo } from '../../kit/frames/focus.ts'
import { type TgTab, tgLatex, tgNote } from '../../kit/frames/tool-frame.ts'
import { ARROWS } from '../../kit/keys.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { MACLAURIN_CATALOG } from './approximation/maclaurin.ts'

export function createMaclaurinView({ ctx, onPick }: { ctx: AppContext; onPick(expr: string): void }): TgTab {
  let current = 0
  const cards = MACLAURIN_CATALOG.map(({ label, expr, term, R, interval }, index) =>
    h(
      'button.card.tay-cat',
      {
        type: 'button',
        title: `Abrir ${label} en la pestaña Taylor`,
        onclick: () => onPick(expr),
        onfocus: () => (current = index),
      },
      h('span', {}, h('span.tay-cat-number', {}, index + 1), h('b', {}, label)),
      tgLatex(ctx, term, true),
      tgLatex(ctx, `R = ${R}\\qquad I = ${interval}`),
    ),
  )
  return {
    el: h(
      'div',
      {},
      tgNote(
        'Series de Maclaurin (centro a = 0). Pulsa una para ver sus polinomios, el radio y el error. Teclas ▲▼ para recorrer, Enter para abrir.',
      ),
      h('.tay-cat-grid', {}, cards),
    ),
    // The cards are built once from constant data, so there is nothing to redraw.
    render() {},
    handleKey({ action = '' }) {
      const arrow = ARROWS[action]
      // A step of -1 from the first card gives index -1, which `at` reads as the last card; a step
      // past the last wraps to 0 by the remainder.
      if (arrow) goTo(cards.at((current + arrow.right + arrow.down) % cards.length)!)
      else if (action === 'enter') cards[current]!.click()
      else return false
      return true
    },
  }
}
