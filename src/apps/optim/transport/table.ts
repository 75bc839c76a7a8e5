/** Transport and assignment tables hold exact numbers: a forbidden route of cost 10¹⁵ hides no cent beside it. */
import { ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { total } from '../fractions.ts'

export type Costs = ExactFraction[][]
export type Cell = readonly [row: number, column: number]

/** What each route carries. Null is an empty cell; a basic one may hold 0. */
export type Allocation = (ExactFraction | null)[][]

export const costOf = (costs: Costs, alloc: Allocation) =>
  total(alloc.flatMap((row, i) => row.map((amount, j) => amount?.mul(costs[i]![j]!) ?? fractionZero)))

export const cellName = ([i, j]: Cell) => `(O${i + 1}, D${j + 1})`

export const formatAmount = (value: ExactFraction, digits = 10) => writeNumber(value.toNumber(), digits).text

export function readEntry(text: string): ExactFraction {
  try {
    const value = ExactFraction.from(text)
    if (Number.isFinite(value.toNumber())) return value
  } catch {}
  throw new Error(`«${text}» no es un número.`)
}

export function checkSize(costs: Costs): void {
  if (Math.max(costs.length, costs[0]!.length) > MOST_LINES) {
    throw new Error(`Como mucho ${MOST_LINES} filas y ${MOST_LINES} columnas.`)
  }
}

const MOST_LINES = 30
