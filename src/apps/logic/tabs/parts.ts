/** What the five tabs are built from. */
import { type Formula, formulaToLatex, withProductSigns } from '../../../domain/logic/formula.ts'
import { bitOf } from '../../../domain/logic/truth.ts'
import type { Child, Children, TextKey } from '../../../kit/frames/controls.ts'
import type { LoadableTab } from '../../../kit/frames/kit/example-app.ts'
import { type KitTabContext, kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { LogicState } from '../state.ts'

export type LogicTabContext = KitTabContext<LogicState>

export type LogicTab = LoadableTab<LogicState>

export const CONNECTIVE_KEYS = [...'¬∧∨⊻→↔↑↓()⊤⊥']

export function typeset(ctx: AppContext, formula: Formula): HTMLElement {
  const el = h('p.lg-formula')
  ctx.renderLatex(el, formulaToLatex(formula))
  return el
}

/** How false and true are written. */
export type Signs = 'FV' | '01'

export const assignmentText = (vars: string[], row: number, signs: Signs = 'FV') =>
  vars.map((name, k) => `${name} = ${signs[bitOf(row, k, vars.length)]}`).join(', ') || 'sin variables'

/** A table whose numbers are truth values. Of a long one, only the rows in sight exist. */
export function truthGrid(
  headers: string[],
  count: number,
  row: (at: number) => { cells: (number | Child)[]; cls?: string | false },
  signs: Signs = 'FV',
): HTMLElement {
  const cell = (value: Child) =>
    typeof value === 'number'
      ? h('td', { class: value ? 'is-true' : 'is-false' }, signs[value])
      : h('td', {}, value)
  const build = (at: number) => {
    const { cells, cls } = row(at)
    return h('tr', { class: cls }, cells.map(cell))
  }
  const body = h('tbody')
  const head = h(
    'thead',
    {},
    h(
      'tr',
      {},
      headers.map((text) => h('th', { scope: 'col', title: text }, text)),
    ),
  )
  const el = h('.table-scroll', {}, h('table.lgk-table.lg-truth', {}, head, body))
  el.classList.toggle('is-tall', count > 32)
  if (count > 32) createWindowedRows(el, body, build).show(count)
  else body.append(...Array.from({ length: count }, (_, at) => build(at)))
  return el
}

/** The first items of a list, and a sign when there are more. */
export const someOf = (items: readonly (string | number)[], most = 256) =>
  items.slice(0, most).join(', ') + (items.length > most ? ', …' : '')

/** In "p V q" the capital is no constant. */
const CONSTANT = /(?<![\p{L}\w])(?:F|(?<![\p{L}\w)'] )V)(?![\p{L}\w])/u

/**
 * What may have been meant otherwise in these fields: F and V are constants, and AB is one variable. A button writes the
 * product, and `show` then computes again.
 */
export function readingNotes(
  { state, persist }: LogicTabContext,
  keys: TextKey<LogicState>[],
  show: () => void,
): Children[] {
  const lines = keys.flatMap((key) => state[key].split('\n'))
  const constant = lines.map((line) => CONSTANT.exec(line)?.[0]).find(Boolean)
  const products = keys.flatMap((key) => {
    const written = state[key].split('\n').map((line) => withProductSigns(line) ?? line)
    return written.join('\n') === state[key] ? [] : { key, text: written.join('\n') }
  })
  function write() {
    for (const { key, text } of products) Object.assign(state, { [key]: text })
    persist()
    show()
  }
  return [
    constant &&
      h(
        'p.warning',
        {},
        `«${constant}» es la constante ${constant === 'V' ? 'verdadero' : 'falso'}. Para una variable, escribe «${constant.toLowerCase()}».`,
      ),
    products.length > 0 &&
      h(
        'p.warning',
        {},
        h(
          'span',
          {},
          'Las letras juntas nombran una sola variable. ¿Es un producto? ',
          kitButton(
            products.map(({ text }) => text.replaceAll('\n', ' ; ')).join(' ; '),
            write,
            '',
            'Escribir el producto con su signo',
          ),
        ),
      ),
  ]
}
