import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { dot, greatest, least } from '../fractions.ts'
import type { LpModel } from './model.ts'
import type { SimplexOptimum } from './simplex.ts'
import { column, reducedCosts } from './tableau.ts'

/** An end that is null is infinite. */
export interface Range {
  lo: ExactFraction | null
  hi: ExactFraction | null
}

/**
 * How far each coefficient and each right-hand side can move alone while the final basis stays optimal and feasible.
 * A degenerate optimum has other bases, which can give other prices and ranges.
 */
export function sensitivityAnalysis(model: LpModel, { x, form, final, redundant }: SimplexOptimum) {
  const toMax = form.isMin ? -1 : 1
  const reduced = reducedCosts(final, form.cmax)
  const realCosts = reduced.filter((_, j) => form.cols[j]!.kind !== 'a')

  const vars = model.vars.map((name, j) => {
    const recipe = form.recipes[j]!
    const first = recipe.findIndex((factor) => !factor.isZero())
    const slopes = reducedCosts(final, recipe).map((slope) => slope.mul(toMax))
    return {
      name,
      value: x[j]!,
      c: model.c[j]!,
      reduced: reduced[first]!.mul(recipe[first]!).mul(-toMax),
      ...rangeAround(model.c[j]!, realCosts, slopes),
    }
  })

  // A free variable may go through 0: its row bounds nothing.
  const isSigned = (_: unknown, row: number) => {
    const basic = form.cols[final.basis[row]!]!
    return basic.kind !== 'x' || model.sign[basic.orig] !== 'free'
  }
  const signed = final.rhs.filter(isSigned)
  const cons = model.cons.map(({ label, a, b }, i) => {
    const [k, flip] = [form.identity[i]!, form.flip[i]!]
    const lhs = dot(a, x)
    const slopes = column(final.T, k).map((entry) => entry.mul(flip))
    const isTied = redundant.some((row) => !row[k]!.isZero())
    return {
      label,
      lhs,
      b,
      slack: b.sub(lhs).abs(),
      shadow: reduced[k]!.mul(flip * toMax),
      ...(isTied ? { lo: b, hi: b } : rangeAround(b, signed, slopes.filter(isSigned))),
    }
  })
  return { vars, cons, degenerate: redundant.length > 0 || signed.some((value) => value.isZero()) }
}

/** The numbers `centre` + t for which every value + t·slope stays ≥ 0. */
function rangeAround(centre: ExactFraction, values: ExactFraction[], slopes: ExactFraction[]): Range {
  const ends = (sign: number) =>
    values.map((value, i) => (slopes[i]!.sign() === sign ? centre.sub(value.div(slopes[i]!)) : null))
  return { lo: greatest(ends(1)), hi: least(ends(-1)) }
}
