/*
 * Builds the dual of a linear model and measures how far a pair of solutions is from complementary
 * slackness. Constraints of the primal become variables of the dual and the other way round, so
 * both functions read the coefficients by column.
 */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { dot } from '../fractions.ts'
import { type LpModel, OPPOSITE, RELATION_SIGNS, type Sign } from './model.ts'

/** The dual, and a sentence for each rule that gave one of its signs or relations. */
export function buildDualProblem({ sense, objName, vars, c, cons, sign }: LpModel): {
  dual: LpModel
  rules: string[]
} {
  // The relation that gives a dual variable ≥ 0: ≤ when maximising, ≥ when minimising.
  const natural = sense === 'max' ? '<=' : '>='
  const relations = { pos: OPPOSITE[natural], neg: natural, free: '=' } as const
  // For max 3x + 5y with x ≤ 4, 2y ≤ 12 and 3x + 2y ≤ 18, this is min 4y1 + 12y2 + 18y3 with y1 +
  // 3y3 ≥ 3 and 2y2 + 2y3 ≥ 5.
  const dual: LpModel = {
    sense: sense === 'max' ? 'min' : 'max',
    objName: objName === 'w' ? 'z' : 'w',
    vars: cons.map((_, i) => `y${i + 1}`),
    c: cons.map(({ b }) => b),
    cons: vars.map((name, j) => ({
      a: cons.map(({ a }) => a[j]!),
      op: relations[sign[j]!],
      b: c[j]!,
      label: `D${j + 1} (${name})`,
    })),
    sign: cons.map(({ op }) => (op === '=' ? 'free' : op === natural ? 'pos' : 'neg')),
    integer: cons.map(() => false),
  }
  const rules = [
    ...cons.map(({ label, op }, i) => {
      const kind = dual.sign[i]!
      return `${label} es «${RELATION_SIGNS[op]}»${DIRECTIONS[kind]} → y${i + 1} ${SIGNS[kind]}.`
    }),
    ...dual.cons.map(
      ({ op }, j) =>
        `${vars[j]} ${SIGNS[sign[j]!]} → restricción ${j + 1} del dual con «${RELATION_SIGNS[op]}».`,
    ),
  ]
  return { dual, rules }
}

/** The pairs whose products are all 0 when x and y are optimal. */
export function complementarySlackness({ vars, c, cons }: LpModel, x: ExactFraction[], y: ExactFraction[]) {
  const priceOf = (j: number) =>
    dot(
      y,
      cons.map(({ a }) => a[j]!),
    )
  // In that model x = (2, 6) and y = (0, 3/2, 1) give slacks 2, 0, 0, so each slack times its
  // price is 0. The slack is b − a·x whatever the relation, so a ≥ row that holds has a slack ≤ 0.
  return {
    primal: cons.map(({ label, a, b }, i) => ({ label, slack: b.sub(dot(a, x)), y: y[i]! })),
    dual: vars.map((name, j) => ({ name, x: x[j]!, surplus: priceOf(j).sub(c[j]!) })),
  }
}

const SIGNS: Record<Sign, string> = { pos: '≥ 0', neg: '≤ 0', free: 'libre' }
const DIRECTIONS: Record<Sign, string> = { pos: ' (natural)', neg: ' (no natural)', free: '' }
