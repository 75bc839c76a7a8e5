import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { dot, least } from '../fractions.ts'
import type { BigMValue } from './values.ts'

/** A value: a pivot gives a new tableau, so that the old one can be shown. */
export interface Tableau {
  T: ExactFraction[][]
  rhs: ExactFraction[]
  /** The basic column of each row. */
  basis: number[]
}

/** One table of a method as it is shown, before its pivot. */
export interface TableauStep extends Tableau {
  /** 0 outside the two-phase method. */
  phase: 0 | 1 | 2
  /** The names of the columns that are shown: the first ones. */
  cols: string[]
  zrow: BigMValue[]
  zval: BigMValue
  entering?: number
  leaving?: number
  ratios?: (ExactFraction | null)[]
  colRatios?: (ExactFraction | null)[]
  note: string
}

/** zⱼ − cⱼ for every column. */
export function reducedCosts({ T, basis }: Tableau, costs: ExactFraction[]): ExactFraction[] {
  const basic = basis.map((j) => costs[j]!)
  return costs.map((cost, j) => dot(basic, column(T, j)).sub(cost))
}

export function columnValues({ T, rhs, basis }: Tableau): ExactFraction[] {
  return T[0]!.map((_, j) => rhs[basis.indexOf(j)] ?? fractionZero)
}

/**
 * The rows that may leave when the column enters: none when nothing bounds it, several in a tie. Under Bland's rule
 * the one with the lowest basic column comes first.
 */
export function ratioTest({ T, rhs, basis }: Tableau, entering: number, bland: boolean) {
  const ratios = column(T, entering).map((entry, i) => (entry.sign() > 0 ? rhs[i]!.div(entry) : null))
  const smallest = least(ratios)
  const rows = [...ratios.keys()].filter((i) => ratios[i]?.eq(smallest!))
  return { ratios, rows: bland ? rows.sort((i, k) => basis[i]! - basis[k]!) : rows }
}

export function pivotTableau({ T, rhs, basis }: Tableau, row: number, entering: number): Tableau {
  const pivot = T[row]![entering]!
  const unit = T[row]!.map((entry) => entry.div(pivot))
  const value = rhs[row]!.div(pivot)
  return {
    T: T.map((entries, i) => {
      const factor = entries[entering]!
      if (i === row) return unit
      if (factor.isZero()) return entries
      return entries.map((entry, j) => (unit[j]!.isZero() ? entry : entry.sub(factor.mul(unit[j]!))))
    }),
    rhs: rhs.map((entry, i) => (i === row ? value : entry.sub(T[i]![entering]!.mul(value)))),
    basis: basis.map((j, i) => (i === row ? entering : j)),
  }
}

export const column = (rows: ExactFraction[][], j: number) => rows.map((row) => row[j]!)
