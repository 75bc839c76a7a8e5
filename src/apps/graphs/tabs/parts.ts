import { type Inline, pairs, paragraphOf } from '../../../kit/frames/kit/blocks.ts'
import type { formBehaviour } from '../../../kit/frames/kit/kit-form.ts'
import { kitTable, symbolBar } from '../../../kit/frames/kit/kit-parts.ts'
import type { TextField } from '../../../kit/keys.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { GraphModel } from '../graph/model.ts'

type Cell = Node | string

export const facts = (...rows: [title: string, value: Inline][]) => pairs(rows, 'lgk-terms gr-facts')

export const mono = paragraphOf('gr-mono')

/** Beyond them, laying a whole matrix out holds the page up. */
const MAX_WHOLE_ROWS = 25
/** A matrix of more vertices is slow to lay out: it waits in a fold. */
export const MAX_OPEN_MATRIX = 30

/**
 * A matrix with a row for each vertex, and unless other columns are named, a column too. Of a large one, only the
 * rows and columns in sight exist. `refresh` asks for the cells again.
 */
export function vertexTable(
  { nodes }: GraphModel,
  cellsOf: (vertex: number) => Cell[],
  { columns = nodes.map(({ label }) => label), pivot = (): number => -1 } = {},
) {
  const el = kitTable(['', ...columns], [])
  el.classList.add('is-tall')
  const body = el.querySelector('tbody')!
  const heads = [...el.querySelectorAll('th')]
  const isWide = nodes.length > MAX_WHOLE_ROWS
  let widest = 0
  /** Columns whose cells do not all exist are as wide as the longest text so far. */
  function widen(texts: string[]) {
    const longest = texts.reduce((most, { length }) => Math.max(most, length), widest)
    if (longest === widest) return
    widest = longest
    for (const head of heads) head.style.inlineSize = `${widest + 3}ch`
  }
  let sight = { from: 1, to: isWide ? 1 : columns.length }
  function row(v: number) {
    const k = pivot()
    const cells = cellsOf(v)
    if (isWide) widen(cells.map((cell) => (typeof cell === 'string' ? cell : cell.textContent!)))
    const drawn = (from: number, to: number) =>
      cells
        .slice(from, to)
        .map((cell, j) => h('td', { class: (v === k || from + j === k) && 'gr-pivot' }, cell))
    const beyond = (count: number) => count > 0 && h('td', { colSpan: count, 'aria-hidden': 'true' })
    return h(
      'tr',
      {},
      h('td', {}, h('b', {}, nodes[v]!.label)),
      // A row always begins with its first cell.
      drawn(0, 1),
      beyond(sight.from - 1),
      drawn(sight.from, sight.to),
      beyond(columns.length - sight.to),
    )
  }
  if (!isWide) {
    const refresh = () => body.replaceChildren(...nodes.map((_, v) => row(v)))
    refresh()
    return { el, refresh }
  }

  const rows = createWindowedRows(el, body, row)
  /** Takes the columns in sight, and some more to each side; true when some were missing. */
  function look(): boolean {
    const width = heads[1]?.offsetWidth
    if (!width) return false
    const first = Math.floor(el.scrollLeft / width)
    const last = Math.ceil((el.scrollLeft + el.clientWidth) / width)
    if (sight.from <= Math.max(1, first) && Math.min(last, columns.length) <= sight.to) return false
    sight = { from: Math.max(1, first - SPARE_COLUMNS), to: Math.min(columns.length, last + SPARE_COLUMNS) }
    return true
  }
  function refresh() {
    look()
    rows.show(nodes.length)
  }
  const follow = () => look() && rows.show(nodes.length)
  el.classList.add('gr-wide')
  widen(columns)
  el.addEventListener('scroll', follow, { passive: true })
  new ResizeObserver(() => requestAnimationFrame(follow)).observe(el)
  return { el, refresh }
}

/** Drawn beyond each edge. */
const SPARE_COLUMNS = 5

/** What lists need and the keypad lacks or hides. */
export const listSymbols = (target: () => TextField | null, ...more: string[]) =>
  symbolBar(['↵', ...more], target)

/** Adds to a form's tab a menu of examples, each of which sets some fields of the state. */
export const withExamples = <State extends object>(
  { state, persist, expectAnswer }: { state: State; persist(): void; expectAnswer(): void },
  tab: ReturnType<typeof formBehaviour>,
  examples: ({ label: string } & Partial<State>)[],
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
