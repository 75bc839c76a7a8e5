import { writeNumber } from '../../engines/text/write-number.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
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
  const words = firstRow.map((cell) => typeof cell === 'string' && /^[^-+−–—\d.∞]/.test(cell) && 'is-text')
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
