/*
 * Draws a sheet as an HTML table with a fixed set of columns, whose rows are built by a callback
 * given to `createWindowedRows`. `show` and `mark` store what they receive in `shown` and
 * `marked`, then update the rows present in the body. A row built later reads the same two
 * variables, so it comes out filled and marked as well. Cells and headers carry their column and
 * row, counted from 0, as data attributes, which `placeNear` and the pointer handlers read back.
 */
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { ComputedSheet } from '../book/exchange.ts'
import {
  addressOf,
  COLUMNS,
  columnName,
  type Place,
  placeOf,
  type Rectangle,
  ROWS,
} from '../language/address.ts'
import { formatCellValue, withMinus } from '../values/format.ts'
import { isAmount, isMeasure } from '../values/measure.ts'
import { isSheetError } from '../values/value.ts'

/** All the cells of a sheet, in a box that scrolls under the column letters and the row numbers. */
export interface CellTable {
  el: HTMLElement
  show(sheet: ComputedSheet, decimalComma: boolean): void
  mark(block: Rectangle, active: Place): void
  reveal(place: Place): void
  /** The cell under a point of the page; from outside the cells in sight, the next one that way. */
  placeNear(x: number, y: number): Place | null
}

export function createCellTable(): CellTable {
  const columns = Array.from({ length: COLUMNS }, (_, c) => c)
  const corner = h('th.sh-corner')
  const heads = columns.map((c) => h('th.sh-colh', { scope: 'col', dataset: { c } }, columnName(c)))
  const body = h('tbody')
  const table = h(
    'table',
    { role: 'presentation' },
    h('thead', {}, h('tr', { role: 'row' }, corner, heads)),
    body,
  )
  const el = h(
    '.sh-grid',
    { tabindex: 0, role: 'grid', 'aria-label': 'Celdas', 'aria-multiselectable': 'true' },
    table,
  )
  let shown: { sheet: ComputedSheet; decimalComma: boolean } | undefined
  let marked = { block: { c1: 0, r1: 0, c2: 0, r2: 0 }, active: { c: 0, r: 0 } }

  const rows = createWindowedRows(el, body, (r) => {
    const cells = columns.map((c) => h('td.sh-cell', { role: 'gridcell', dataset: { c, r } }, h('span')))
    // The row header comes first, so column c is child c + 1 in `fillRow` and `markRow`. It
    // displays r + 1 but stores r.
    const row = h('tr', { role: 'row' }, h('th.sh-rowh', { role: 'rowheader', dataset: { r } }, r + 1), cells)
    fillRow(row, r)
    markRow(row, r)
    return row
  })

  // Updates only the rows now in the body. Each number is read from the row's header, since a
  // position in the body need not match it.
  function forEachRow(update: (row: HTMLElement, r: number) => void) {
    for (const head of body.querySelectorAll<HTMLElement>('.sh-rowh'))
      update(head.parentElement!, Number(head.dataset.r))
  }

  function fillRow(row: HTMLElement, r: number) {
    if (!shown) return
    for (const c of columns)
      fillCell(row.children[c + 1] as HTMLElement, addressOf(c, r), shown.sheet, shown.decimalComma)
  }

  // Each class is set or cleared by its condition, so the previous block needs no separate
  // clean-up.
  function markRow(row: HTMLElement, r: number) {
    const { block, active } = marked
    row.children[0]!.classList.toggle('is-hl', r === active.r)
    for (const c of columns) {
      const { classList } = row.children[c + 1]!
      classList.toggle('is-sel', r >= block.r1 && r <= block.r2 && c >= block.c1 && c <= block.c2)
      classList.toggle('is-act', r === active.r && c === active.c)
    }
  }

  return {
    el,
    show(sheet, decimalComma) {
      const isFirst = !shown
      // This has to precede `rows.show`, because a row under construction reads it. Later calls
      // refill the existing rows rather than build them again.
      shown = { sheet, decimalComma }
      for (const [c, width] of columnWidths(sheet).entries()) heads[c]!.style.inlineSize = `${width}ch`
      if (isFirst) rows.show(ROWS)
      else forEachRow(fillRow)
    },
    mark(block, active) {
      marked = { block, active }
      for (const [c, head] of heads.entries()) head.classList.toggle('is-hl', c === active.c)
      forEachRow(markRow)
    },
    reveal({ c, r }) {
      const { offsetLeft, offsetWidth } = heads[c]!
      // The smallest scroll that brings the column's right edge into sight; the largest puts its
      // left edge beside the row numbers. With a column at 500, 80 wide, a box of 400 and a corner
      // of 40, the limits are 180 and 460: a scroll of 0 becomes 180, 600 becomes 460 and 300
      // stays. The upper limit is applied last, so a column too wide for the box shows its
      // beginning.
      const least = offsetLeft + offsetWidth - el.clientWidth
      el.scrollLeft = Math.min(Math.max(el.scrollLeft, least), offsetLeft - corner.offsetWidth)
      rows.reveal(r)
    },
    placeNear(x, y) {
      const { left, top, right: firstX, bottom: firstY } = corner.getBoundingClientRect()
      // The point is pulled 2 pixels inside the area right of and below the corner, so that a cell
      // can be found even when the pointer has left the grid.
      const inX = Math.min(Math.max(x, firstX + 2), left + el.clientWidth - 2)
      const inY = Math.min(Math.max(y, firstY + 2), top + el.clientHeight - 2)
      const cell = document.elementsFromPoint(inX, inY).find((found) => found.matches('.sh-cell'))
      if (!(cell instanceof HTMLElement)) return null
      // A point that had to be pulled in counts one further, whatever the distance: below a last
      // visible row 19 it gives 20. Left of column 0 it gives -1, which `Selection.moveTo` brings
      // back to 0.
      return {
        c: Number(cell.dataset.c) + Math.sign(x - inX),
        r: Number(cell.dataset.r) + Math.sign(y - inY),
      }
    },
  }
}

function fillCell(
  cell: HTMLElement,
  address: string,
  { cells, values }: ComputedSheet,
  decimalComma: boolean,
) {
  const { value = null, formula = false } = values.get(address) ?? {}
  const isTyped = !formula && isAmount(value)
  // A typed amount keeps the digits as they were written, while other values are formatted, to 8
  // significant digits.
  const text = isTyped ? withMinus(cells[address]!.trim()) : formatCellValue(value, { sig: 8, decimalComma })
  const shown = cell.firstChild!
  const start = text.slice(0, LONGEST_SHOWN)
  if (shown.textContent !== start) shown.textContent = start
  cell.classList.toggle('is-f', formula)
  cell.classList.toggle('is-num', isAmount(value))
  cell.classList.toggle('is-bool', typeof value === 'boolean')
  cell.classList.toggle('is-err', isSheetError(value))
  if (isSheetError(value)) cell.title = value.msg || value.error
  else cell.removeAttribute('title')
}

const LONGEST_SHOWN = 300

/** In digits. By the sizes of the values rather than by their texts: writing out a whole sheet would take too long. */
function columnWidths({ cells, values }: ComputedSheet): number[] {
  const widths = new Array<number>(COLUMNS).fill(9)
  for (const [address, { value, formula }] of values) {
    // Formula results start from an estimate of 11; typed cells count the characters of their
    // source. The branches below refine this by the kind of value.
    let length = formula ? 11 : cells[address]!.length
    // For a computed 123456789 the logarithm rounds down to 8, which gives 13.
    if (typeof value === 'number' && formula && Math.abs(value) >= 1e7 && Math.abs(value) < 1e15)
      length = Math.floor(Math.log10(Math.abs(value))) + 5
    if (isMeasure(value) && formula) length = (value.contributions ? 17 : 11) + value.unitText.length
    else if (typeof value === 'string') length = value.length
    if (length <= 9) continue
    const { c, r } = placeOf(address)!
    // A typed text runs on over an empty neighbour.
    if (typeof value === 'string' && !formula && !values.has(addressOf(c + 1, r))) continue
    // The widest cell decides, between the default of 9 and a limit of 30, so one long text cannot
    // push the other columns far away.
    widths[c] = Math.max(widths[c]!, Math.min(length, 30))
  }
  return widths
}
