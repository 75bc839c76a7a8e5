/*
 * Gives a recorded run a view that can jump to any step, forwards or backwards. A run whose first
 * step holds a matrix gets one matrix redrawn per step; other runs get a growing table of the rows
 * recorded so far. The rows view remembers which stretch it has in the page, and each call of
 * `show` moves that stretch.
 */
import { kitNote, kitTable } from '../../../kit/frames/kit/kit-parts.ts'
import { tableParts } from '../../../kit/frames/table.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Recording } from '../algorithms/trace.ts'
import type { GraphModel } from '../graph/model.ts'
import { formatGraphNumber } from '../graph/naming.ts'
import { vertexTable } from './parts.ts'

/** Shows the state of a run at any of its steps, changing only what differs from the step shown before. */
export interface StateTable {
  el: HTMLElement
  show(index: number): void
}

export const createStateTable = (graph: GraphModel, run: Recording): StateTable =>
  run.steps[0]!.matrix ? createMatrixView(graph, run) : createRowsView(run)

/** Of a long run, the latest rows are enough. */
const MAX_ROWS = 120

function createRowsView({ headers, steps }: Recording): StateTable {
  // Steps without a row are dropped, but each kept row remembers its step: with rows at steps 0, 2
  // and 3, step 1 still shows one row.
  const recorded = steps.flatMap(({ row }, index) => (row ? { cells: row, index } : []))
  const el = kitTable(headers, [], { caption: 'Tabla de estados' })
  const parts = tableParts(recorded.at(-1)?.cells)
  el.querySelector('thead')!.replaceWith(parts.head(headers))
  const [caption, body] = [el.querySelector('caption')!, el.querySelector('tbody')!]
  const rows: HTMLElement[] = []
  const rowAt = (at: number) => {
    rows[at] ??= parts.row(recorded[at]!.cells)
    return rows[at]
  }
  // The rows now in `body`, with `to` excluded.
  let [from, to] = [0, 0]
  el.classList.add('is-tall')

  function show(index: number) {
    const end = recorded.findLastIndex((row) => row.index <= index) + 1
    // With 130 rows due, `start` is 10 and rows 10 to 129 are shown.
    const start = Math.max(0, end - MAX_ROWS)
    body.lastElementChild?.classList.remove('is-hl')
    for (let at = from; at < to; at++) if (at < start || at >= end) rowAt(at).remove()
    // Runs downwards, since each row is put before the others. Starting below `end` matters on a
    // long jump back: from rows 180–299 to 0–49, it adds 49 down to 0.
    for (let at = Math.min(from, end) - 1; at >= start; at--) body.prepend(rowAt(at))
    for (let at = Math.max(to, start); at < end; at++) body.append(rowAt(at))
    from = start
    to = end
    if (steps[index]!.row) body.lastElementChild!.classList.add('is-hl')
    caption.textContent = `Tabla de estados${start ? ` (últimas ${MAX_ROWS} filas)` : ''}`
    el.hidden = !end
    el.scrollTop = el.scrollHeight
  }
  return { el, show }
}

function createMatrixView(graph: GraphModel, { steps }: Recording): StateTable {
  const hint = kitNote('')
  // Read by both the cells and `pivot`, so it must change before the table refreshes.
  let step = steps[0]!
  const pivot = () => step.nodes.indexOf('cur')
  const table = vertexTable(graph, (v) => step.matrix![v]!.map((d) => formatGraphNumber(d)), { pivot })

  function show(index: number) {
    step = steps[index]!
    hint.textContent = index ? `D⁽${pivot() + 1}⁾ (fila y columna del pivote resaltadas)` : 'D⁽⁰⁾'
    // In a turn of its own: with the graph, which is drawn now, it would hold the page.
    setTimeout(table.refresh)
  }
  return { el: h('div', {}, hint, table.el), show }
}
