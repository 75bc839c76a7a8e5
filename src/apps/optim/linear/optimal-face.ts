import { type ExactFraction, fractionOne } from '../../../engines/exact/fraction.ts'
import type { StandardForm } from './standard-form.ts'
import { columnValues, pivotTableau, ratioTest, reducedCosts, type Tableau } from './tableau.ts'

/**
 * The columns' values at another optimal point, if there is one. A reduced cost of 0 does not prove that: its pivot
 * may go nowhere, or move only the two halves of a free variable. So each variable is pushed up and down within the
 * optimal face, until one moves.
 */
export function* findOtherOptimum(
  form: StandardForm,
  optimal: Tableau,
): Generator<void, { values: ExactFraction[]; isRay: boolean } | undefined> {
  const inFace = reducedCosts(optimal, form.cmax).map(
    (cost, j) => cost.isZero() && form.cols[j]!.kind !== 'a',
  )
  if (inFace.every((isIn, j) => !isIn || optimal.basis.includes(j))) return undefined
  for (const push of form.recipes.flatMap((recipe) => [recipe, recipe.map((factor) => factor.neg())])) {
    for (let tableau = optimal; ; ) {
      yield
      const entering = reducedCosts(tableau, push).findIndex((cost, j) => inFace[j] && cost.sign() < 0)
      if (entering < 0) break
      const [row] = ratioTest(tableau, entering, true).rows
      if (row === undefined) {
        const { T, rhs } = tableau
        const values = columnValues({ ...tableau, rhs: rhs.map((value, i) => value.sub(T[i]![entering]!)) })
        values[entering] = fractionOne
        return { values, isRay: true }
      }
      tableau = pivotTableau(tableau, row, entering)
      if (!tableau.rhs[row]!.isZero()) return { values: columnValues(tableau), isRay: false }
    }
  }
  return undefined
}
