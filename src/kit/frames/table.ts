import { writeNumber } from '../../engines/text/write-number.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createWindowedRows } from '../windowed-rows.ts'
import type { Child, Children } from './controls.ts'
import { writtenMath } from './written-math.ts'

export type NxCell = number | bigint | string | null | undefined

/** A number as the apps' tables write it; texts stay as they are, and what is no number is a dash. */
export function nxFormatNumber(value: NxCell, digits = 10): string {
  if (typeof value === 'string') return value
  return typeof value === 'bigint' ? String(value) : writeNumber(value ?? Number.NaN, digits).text
}

/** What a cell of results shows: a number or a text as mathematics is written, an element as it is. */
export const shownCell = (cell: Children): Children =>
  typeof cell === 'number' || typeof cell === 'string' ? writtenMath(nxFormatNumber(cell)) : cell

type Row = readonly Child[]

/**
 * Builds the headings and rows of a table. Each column stands as its first cell does: words at the start, numbers and
 * formulas at the end. Numbers are written with ten digits; a text says it otherwise.
 */
export function tableParts(firstRow: Row = []) {
  const words = firstRow.map((cell) => typeof cell === 'string' && /^[^-+−–—≈\d.∞]/.test(cell) && 'is-text')
  return {
    head: (headers: Row) => {
      const cells = headers.map((header, column) =>
        h('th', { scope: 'col', class: words[column] }, shownCell(header)),
      )
      return h('thead', {}, h('tr', {}, cells))
    },
    row: (cells: Row) =>
      h(
        'tr',
        {},
        cells.map((cell, column) => h('td', { class: words[column] }, shownCell(cell))),
      ),
  }
}

/**
 * A whole table, by the style classes of what it scrolls in and of its own. `rows` is a list, or gives the cells of a row when
 * they are asked for: of more than `most` rows, which then have equal heights, only those in sight are written.
 */
export function resultTable(
  [scroll, style]: readonly [scroll: string, table: string],
  headers: Row | null,
  rows: { length: number; at(index: number): Row | undefined },
  {
    caption,
    rowClass,
    most = Number.POSITIVE_INFINITY,
  }: { caption?: string; rowClass?(row: number): string | null | undefined | false; most?: number } = {},
): HTMLElement {
  const { head, row } = tableParts(rows.at(0))
  const rowAt = (index: number) => Object.assign(row(rows.at(index)!), { className: rowClass?.(index) || '' })
  const body = h('tbody')
  const title = caption && h('caption.nx-help', {}, caption)
  const table = h('table', { class: style }, title, headers?.length ? head(headers) : null, body)
  const el = h('div', { class: scroll }, table)
  if (rows.length <= most) body.append(...Array.from({ length: rows.length }, (_, at) => rowAt(at)))
  else {
    el.classList.add('is-tall')
    createWindowedRows(el, body, rowAt).show(rows.length)
  }
  return el
}
