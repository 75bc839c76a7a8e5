import { kitTable, symbolBar } from '../../../kit/frames/kit-parts.ts'
import { fire, type TextField } from '../../../kit/keys.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { GraphModel } from '../graph/model.ts'

type Cell = Node | string

export const definitions = (...pairs: [title: string, value: Cell | number][]): HTMLElement =>
  h(
    'dl.gr-facts',
    {},
    pairs.flatMap(([title, value]) => [h('dt', {}, title), h('dd', {}, value)]),
  )

export const mono = (text: string): HTMLElement => h('p.gr-mono', {}, text)

/** A matrix with a row for each vertex, and unless other columns are named, a column too. */
export function vertexTable(
  { nodes }: GraphModel,
  rows: Cell[][],
  columns = nodes.map(({ label }) => label),
): HTMLElement {
  const table = kitTable(
    ['', ...columns],
    rows.map((row, v) => [h('b', {}, nodes[v]!.label), ...row]),
  )
  table.classList.add('is-tall')
  return table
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

/** Writes into a field as its user would, so that the state follows. */
export function fill(field: TextField, text: string): void {
  field.value = text
  fire(field, 'input')
}
