import { readTable } from '../../../domain/tables/read-table.ts'
import { parseMatrixText } from '../../../engines/numeric/numerical-tools.ts'
import { splitTopLevel } from '../../../engines/text/brackets.ts'
import { withoutDoubt } from '../../../engines/text/own-numbers.ts'
import { commonMark, shownMark } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import type { Position } from '../algebra/elimination.ts'
import { LARGEST_SIDE } from '../algebra/size.ts'
import { type Cells, isGrid } from './library.ts'

interface Template {
  label: string
  /** As many columns as there are rows. */
  square?: true
  cell(i: number, j: number, columns: number): string | number
}

/** Without e and i, which are constants. */
const LETTERS = 'abcdfghjklmnopqrstuvwxyz'

export const TEMPLATES: Record<string, Template> = {
  identity: { label: 'Identidad', square: true, cell: (i, j) => (i === j ? 1 : 0) },
  zeros: { label: 'Ceros', cell: () => 0 },
  ones: { label: 'Unos', cell: () => 1 },
  hilbert: { label: 'Hilbert', square: true, cell: (i, j) => (i + j ? `1/${i + j + 1}` : 1) },
  vandermonde: { label: 'Vandermonde', square: true, cell: (i, j) => (i + 1) ** j },
  random: { label: 'Aleatoria (−9 a 9)', cell: () => Math.floor(Math.random() * 19) - 9 },
  letters: { label: 'Letras', cell: (i, j, columns) => LETTERS[(i * columns + j) % LETTERS.length]! },
}

export function filled(cells: Cells, { square, cell }: Template): Cells {
  const columns = square ? cells.length : cells[0]!.length
  return grid(cells.length, columns, (i, j) => String(cell(i, j, columns)))
}

export function resized(cells: Cells, rows: number, columns: number): Cells {
  if (Math.min(rows, columns) < 1 || Math.max(rows, columns) > LARGEST_SIDE) {
    throw new Error('El tamaño va de 1×1 a 10×10.')
  }
  return grid(rows, columns, (i, j) => cells[i]?.[j] ?? '0')
}

/** The matrix grows to take the block in, as far as it may. One that nobody has filled takes the block's size. */
export function withBlock(cells: Cells, block: Cells, [top, left]: Position): Cells {
  if (!top && !left && cells.flat().every((cell) => cell === '0')) return block
  const side = (own: number, needed: number) => Math.min(LARGEST_SIDE, Math.max(own, needed))
  return grid(
    side(cells.length, top + block.length),
    side(cells[0]!.length, left + block[0]!.length),
    (i, j) => block[i - top]?.[j - left] ?? cells[i]?.[j] ?? '0',
  )
}

/** Whether a pasted text is meant for more than one cell. */
export const isBlockText = (text: string) => /[\t\n;]|^(?:\p{L}\s*:?=\s*)?\[/u.test(text.trim())

/**
 * The cells of a block from a spreadsheet, of lines of numbers, or of [[1,2],[3,4]] and [1, 2; 3, 4], and how a number such as 1.250
 * was read. Throws when rows in brackets have different lengths.
 */
export function readGridPaste(text: string): { cells: Cells; doubt?: string } | undefined {
  const { rows, doubt } = readRows(text)
  const width = rows.reduce((most, row) => Math.max(most, row.length), 0)
  if (Math.max(rows.length, width) > LARGEST_SIDE) return undefined
  const cells = grid(rows.length, width, (i, j) => withoutDoubt(rows[i]![j]?.trim() || '0'))
  return isGrid(cells) ? { cells, doubt } : undefined
}

/**
 * The cells of a pasted block with the decimal mark of the matrix that they join, or else of the text itself: points in place of its
 * commas would pass for the writer's own, and make a decimal of 1.234 beside them.
 */
export function inOwnMarks(block: Cells, text: string, matrix: Cells): Cells {
  const pasted = text.split(/[\s;]+/).filter((one) => block.flat().includes(plainNumeral(one) ?? ''))
  const [own, copied] = [matrix.flat(), pasted].map((cells) => commonMark(cells.map(shownMark)))
  if ((own ?? copied) !== ',') return block
  return block.map((row) => row.map((cell) => cell.replace(/^(-?\d+)\.(?=\d+$)/, '$1,')))
}

function readRows(text: string): { rows: string[][]; doubt?: string } {
  const bare = text
    .trim()
    .replace(/^\p{L}\s*:?=\s*/u, '')
    .replace(/ +([-−+*·/^]) +/g, '$1')
  const nested = /^\[\s*\[(.*)\]\s*\]$/s.exec(bare)?.[1]
  if (nested !== undefined) return { rows: nested.split(/\]\s*,\s*\[/).map((row) => splitTopLevel(row)) }
  if (/^\[.*\]$/s.test(bare) || ROWS_IN_LINE.test(bare))
    return { rows: parseMatrixText(bare, (entry) => plainNumeral(entry) ?? entry) }
  const lines = text.split('\n').filter((line) => /[\S\t]/.test(line))
  const delimiter = (['\t', ';'] as const).find((sign) => text.includes(sign))
  // Where blanks alone separate numbers, the comma of 1,5 is decimal.
  const gap = /[^\s,] +[^\s,]/.test(text) ? /,?\s+,?/ : /[\s,]+/
  const table = delimiter ? lines : lines.map((line) => line.split(gap).filter(Boolean).join('\t'))
  const { rows, doubt } = readTable(table.join('\n'), { delimiter: delimiter ?? '\t' })
  return { rows, doubt: doubt?.text }
}

/** 1, 2; 3, 4 and 1 2; 3 4, but not 10 000; 20 000. */
const ROWS_IN_LINE = /^(?:[^;\t\n]*[^\s;],? +(?!\d{3}(?!\d))[^\s;][^;\t\n]*(?:;|$)){2,}$/

function grid(rows: number, columns: number, cell: (i: number, j: number) => string): Cells {
  return Array.from({ length: rows }, (_, i) => Array.from({ length: columns }, (_, j) => cell(i, j)))
}
