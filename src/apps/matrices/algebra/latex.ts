import type { StepRecord } from '../../../engines/engine.ts'
import { ApproxNumber, type Scalar } from '../../../engines/exact/fraction.ts'
import { isShownWhole } from '../../../engines/text/write-number.ts'
import type { Position } from './elimination.ts'
import { FieldMatrix } from './field-matrix.ts'
import type { Vector } from './vectors.ts'

/** A worked step: a title, a formula and perhaps its reason. */
export type ExplainedStep = StepRecord

/** A number, or what is already LaTeX. */
export type Cell = Scalar | string

export interface MatrixMarks {
  /** Square brackets, or the bars of a determinant. */
  bracket?: 'b' | 'v'
  /** The number of columns before a vertical rule. */
  aug?: number
  /** The cell to box. */
  pivot?: Position
}

export function matrixLatex(
  matrix: FieldMatrix | readonly (readonly Cell[])[],
  { bracket = 'b', aug, pivot }: MatrixMarks = {},
): string {
  const rows = matrix instanceof FieldMatrix ? matrix.a : matrix
  const columns = rows[0]!.map((_, j) => (j === aug ? '|c' : 'c')).join('')
  const write = (cell: Cell, i: number, j: number) => {
    const latex = typeof cell === 'string' ? cell : cell.toLatex()
    return pivot?.[0] === i && pivot[1] === j ? `\\boxed{${latex}}` : latex
  }
  const body = rows.map((row, i) => row.map((cell, j) => write(cell, i, j)).join(' & ')).join(' \\\\ ')
  const [open, close] = bracket === 'v' ? '||' : '[]'
  return `\\left${open}\\begin{array}{${columns}}${body}\\end{array}\\right${close}`
}

/** What stands before these cells: ≈ where some have more digits than are shown. */
export const relationTo = (cells: readonly Cell[]) =>
  cells.some((cell) => cell instanceof ApproxNumber && !isShownWhole(cell.v, 6)) ? '\\approx' : '='

export const columnLatex = (cells: readonly Cell[]) => matrixLatex(cells.map((cell) => [cell]))

export const columnsLatex = (columns: readonly (readonly Cell[])[]) =>
  matrixLatex(columns[0]!.map((_, i) => columns.map((column) => column[i]!)))

export const determinantLatex = (matrix: FieldMatrix) => matrixLatex(matrix, { bracket: 'v' })

export const bracketed = (latex: string) => `\\left(${latex}\\right)`

/** A number as it must stand after a sign or a dot: in brackets when it is negative. */
export const factorLatex = (value: Scalar) =>
  value.sign() < 0 ? bracketed(value.toLatex()) : value.toLatex()

export const productLatex = (factors: Vector) => factors.map(factorLatex).join(' \\cdot ')

/** Σ coefficient·term, without zeros, idle ones or "+ −". A term "" makes its coefficient a constant. */
export function sumLatex(summands: readonly (readonly [coefficient: Scalar, term: string])[]): string {
  const written = summands
    .filter(([coefficient]) => !coefficient.isZero())
    .map(([coefficient, term], place) => {
      const size = coefficient.abs()
      const sign = coefficient.sign() < 0 ? (place ? ' - ' : '-') : place ? ' + ' : ''
      if (term && size.isOne()) return sign + term
      // 2·3ⁿ, not 23ⁿ.
      return sign + size.toLatex() + (/^(\d|\\frac|\\left\()/.test(term) ? ' \\cdot ' : '') + term
    })
  return written.join('') || '0'
}

export const combinationLatex = (coefficients: Vector, terms: readonly string[]) =>
  sumLatex(coefficients.map((coefficient, k) => [coefficient, terms[k]!]))

/** Equations one under the other, aligned at their first "=". */
export function alignedLatex(lines: readonly string[]): string {
  return `\\begin{aligned}${stacked(lines.map((line) => line.replace(' = ', ' &= ')))}\\end{aligned}`
}

/** Formulas one under the other, from the left edge. */
export function linesLatex(lines: readonly string[]): string {
  return `\\begin{aligned}${stacked(lines.map((line) => `&${line.replace(/^-/, '{-}')}`))}\\end{aligned}`
}

/** x, y, z, or x₁ … xₙ when they are more. */
export function defaultVariables(n: number): string[] {
  return Array.from({ length: n }, (_, k) => (n <= 3 ? 'xyz'[k]! : `x_{${k + 1}}`))
}

const stacked = (lines: string[]) =>
  lines.join(lines.some((line) => /\\frac|array/.test(line)) ? ' \\\\[6pt] ' : ' \\\\ ')
