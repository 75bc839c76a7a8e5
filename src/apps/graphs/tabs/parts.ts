import type { formBehaviour } from '../../../kit/frames/kit/kit-form.ts'
import { kitTable, symbolBar } from '../../../kit/frames/kit/kit-parts.ts'
import { fire, type TextField } from '../../../kit/keys.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { GraphModel } from '../graph/model.ts'
import type { GraphsState, TabContext } from '../state.ts'

type Cell = Node | string

export const definitions = (...pairs: [title: string, value: Cell | number][]): HTMLElement =>
  h(
    'dl.gr-facts',
    {},
    pairs.flatMap(([title, value]) => [h('dt', {}, title), h('dd', {}, value)]),
  )

export const mono = (text: string): HTMLElement => h('p.gr-mono', {}, text)

/** Beyond them, laying a whole matrix out holds the page up. */
const MAX_WHOLE_ROWS = 25
/** A matrix of more vertices is slow to lay out: it waits in a fold. */
export const MAX_OPEN_MATRIX = 30

/**
 * A matrix with a row for each vertex, and unless other columns are named, a column too. Of a large one, only the
 * rows in sight exist. `refresh` asks for the cells again.
 */
export function vertexTable(
  { nodes }: GraphModel,
  cellsOf: (vertex: number) => Cell[],
  { columns = nodes.map(({ label }) => label), pivot = (): number => -1 } = {},
) {
  const el = kitTable(['', ...columns], [])
  el.classList.add('is-tall')
  const body = el.querySelector('tbody')!
  function row(v: number) {
    const k = pivot()
    const cells = cellsOf(v).map((cell, j) => h('td', { class: (v === k || j === k) && 'gr-pivot' }, cell))
    return h('tr', {}, h('td', {}, h('b', {}, nodes[v]!.label)), cells)
  }
  const windowed = nodes.length > MAX_WHOLE_ROWS && createWindowedRows(el, body, row)
  function refresh() {
    if (!windowed) return body.replaceChildren(...nodes.map((_, v) => row(v)))
    // For a moment the table has no rows, and is narrower.
    const { scrollLeft } = el
    windowed.show(nodes.length)
    el.scrollLeft = scrollLeft
  }
  refresh()
  return { el, refresh }
}

export const button = (label: string, onclick: () => unknown, { primary = false } = {}): HTMLButtonElement =>
  h('button', { type: 'button', class: primary ? 'btn primary' : 'btn', onclick }, label)

export function checkBox(text: string, onchange?: () => void) {
  const input = h('input', { type: 'checkbox', onchange })
  return { wrap: h('label.check', {}, input, text), input }
}

/** What lists need and the keypad lacks or hides. */
export const listSymbols = (target: () => TextField | null, ...more: string[]) =>
  symbolBar(['↵', ...more], target)

/** Adds to a form's tab a menu of examples, each of which sets some fields of the state. */
export const withExamples = (
  { state, persist, expectAnswer }: TabContext,
  tab: ReturnType<typeof formBehaviour>,
  examples: ({ label: string } & Partial<GraphsState>)[],
) => ({
  ...tab,
  menu: () => [
    {
      label: 'Ejemplos',
      children: examples.map(({ label, ...fields }) => ({
        label,
        run() {
          Object.assign(state, fields)
          persist()
          expectAnswer()
          tab.load()
        },
      })),
    },
  ],
})

/** Writes into a field as its user would, so that the state follows. */
export function fill(field: TextField, text: string): void {
  field.value = text
  fire(field, 'input')
}
