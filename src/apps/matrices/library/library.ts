import type { Option } from '../../../kit/frames/controls.ts'
import { Schema } from '../../../kit/frames/schema.ts'
import { joinCells } from '../../../shell/records/join.ts'
import type { FieldMatrix } from '../algebra/field-matrix.ts'
import { LARGEST_SIDE, MOST_DIGITS } from '../algebra/size.ts'

/** What is typed in each cell, row by row. */
export type Cells = string[][]

/** The matrices by their capital letter; never empty. */
export type MatrixLibrary = Record<string, { cells: Cells }>

export const LONGEST_CELL = MOST_DIGITS + 100

/** Marks a cell as a decimal: without it, its digits would be read as an exact fraction. */
export const DECIMAL_MARK = '≈'

/** A malformed matrix is dropped whole: with a row or a cell less it would be another matrix. */
export const librarySchema = new Schema<MatrixLibrary>(
  () =>
    Object.fromEntries(
      Object.entries(EXAMPLES).map(([letter, rows]) => [
        letter,
        { cells: rows.map((row) => row.split(' ')) },
      ]),
    ),
  (saved) => {
    const kept = Object.entries(saved ?? {}).filter(
      ([letter, record]) => /^[A-Z]$/.test(letter) && isGrid(record?.cells),
    )
    if (!kept.length) return undefined
    return Object.fromEntries(kept.map(([letter, { cells }]) => [letter, { cells: structuredClone(cells) }]))
  },
  false,
  { items: { fields: { cells: { joinWhole: joinCells } } } },
)

export const lettersOf = (library: MatrixLibrary) => Object.keys(library).sort()

export const sizeOf = (cells: Cells) => `${cells.length}×${cells[0]!.length}`

/** The choices of a list of matrices. */
export const letterOptions = (library: MatrixLibrary): Option[] =>
  lettersOf(library).map((letter) => [letter, `${letter} (${sizeOf(library[letter]!.cells)})`])

/** Of a list of vectors. The one that is chosen stays when it gets another column. */
export const columnOptions = (library: MatrixLibrary, chosen = ''): Option[] =>
  letterOptions(library).filter(([letter]) => letter === chosen || library[letter]!.cells[0]!.length === 1)

/** The matrix that was edited last. */
export const editedLetter = ({ mats, cur }: { mats: MatrixLibrary; cur: string }) =>
  Object.hasOwn(mats, cur) ? cur : lettersOf(mats)[0]!

/** The next letter for a matrix. Never I: in A − 2I it is the identity. */
export function freeLetter(library: MatrixLibrary): string {
  const letter = [...'ABCDEFGHJKLMNOPQRSTUVWXYZ'].find((letter) => !library[letter])
  if (!letter) throw new Error('La biblioteca está llena (A–Z).')
  return letter
}

export function storeMatrix(library: MatrixLibrary, letter: string, matrix: FieldMatrix): void {
  if (Math.max(matrix.r, matrix.c) > LARGEST_SIDE) {
    throw new Error(`En la biblioteca caben matrices de hasta 10×10 (esta es ${matrix.size}).`)
  }
  const cells = matrix.a.map((row) =>
    row.map((cell) => (cell.exact ? String(cell) : DECIMAL_MARK + cell.toNumber())),
  )
  if (!isGrid(cells)) throw new Error('Esta matriz tiene números demasiado largos para la biblioteca.')
  library[letter] = { cells }
}

const EXAMPLES = {
  A: ['2 1 -1', '-3 -1 2', '-2 1 2'],
  B: ['8', '-11', '-3'],
  C: ['4 1', '2 3'],
  H: ['1 1/2 1/3 1/4', '1/2 1/3 1/4 1/5', '1/3 1/4 1/5 1/6', '1/4 1/5 1/6 1/7'],
  J: ['2 1 0', '0 2 1', '0 0 2'],
  S: ['2 1 0', '1 2 0', '0 0 3'],
}

export function isGrid(cells: unknown): cells is Cells {
  const isSide = (list: unknown): list is unknown[] =>
    Array.isArray(list) && list.length > 0 && list.length <= LARGEST_SIDE
  const isCell = (cell: unknown) => typeof cell === 'string' && cell.length <= LONGEST_CELL
  return (
    isSide(cells) &&
    cells.every(isSide) &&
    cells.every((row) => row.length === cells[0]!.length && row.every(isCell))
  )
}
