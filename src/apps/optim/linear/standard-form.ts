/*
 * Rewrites a model as a maximisation over columns that are all ≥ 0, with right-hand sides ≥ 0 and
 * a unit column for each row, so that the simplex can start at once. Variables become one or two
 * columns, then the signs of the rows are settled, and from the resulting relations come the
 * slacks, surpluses and artificials. `recipes` leads back from column values to the model's
 * variables, while `flip` and `identity` let the sensitivity analysis relate the final tableau to
 * the original rows.
 */
import { ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { dot } from '../fractions.ts'
import { type LpModel, OPPOSITE } from './model.ts'

/** A decision (x), slack (s), surplus (e) or artificial (a) column. */
type StandardColumn = { name: string } & (
  | { kind: 'x'; orig: number; factor: number }
  | { kind: 's' | 'e' | 'a'; row: number }
)

/** Maximise `cmax`·x with A·x = b, x ≥ 0 and b ≥ 0. */
export interface StandardForm {
  cols: StandardColumn[]
  A: ExactFraction[][]
  b: ExactFraction[]
  cmax: ExactFraction[]
  /** −1 for a row that was multiplied by −1, otherwise 1. */
  flip: number[]
  /** For each row, the column that starts in the basis. */
  identity: number[]
  /** For each variable of the model, how much each column adds to it. */
  recipes: ExactFraction[][]
  isMin: boolean
  notes: string[]
}

export function buildStandardForm({ vars, sign, cons, c, sense, objName }: LpModel): StandardForm {
  const cols: StandardColumn[] = []
  const notes: string[] = []
  for (const [orig, v] of vars.entries()) {
    const add = (name: string, factor: number) => cols.push({ name, kind: 'x', orig, factor })
    if (sign[orig] === 'pos') add(v, 1)
    else if (sign[orig] === 'neg') {
      add(`${v}'`, -1)
      notes.push(`${v} ≤ 0: se sustituye ${v} = −${v}' con ${v}' ≥ 0.`)
    } else {
      // x = −3 is held as x' = 0 and x'' = 3.
      add(`${v}'`, 1)
      add(`${v}''`, -1)
      notes.push(`${v} libre: se desdobla ${v} = ${v}' − ${v}'' con ${v}', ${v}'' ≥ 0.`)
    }
  }

  // A right-hand side of 0 counts as positive. −x ≤ −4 gets −1 and becomes x ≥ 4, so it needs a
  // surplus and an artificial.
  const flip = cons.map(({ b }) => b.sign() || 1)
  const ops = cons.map(({ op }, i) => (flip[i]! < 0 ? OPPOSITE[op] : op))
  const add = (kind: 's' | 'e' | 'a', row: number) =>
    cols.push({ name: addedName(kind, row, vars), kind, row }) - 1
  // All slacks and surpluses are added before the first artificial, an order that solveSimplex
  // relies on. The −1 of an equality is never used as an index, because its basic column is an
  // artificial.
  const slacks = ops.map((op, row) => (op === '=' ? -1 : add(op === '<=' ? 's' : 'e', row)))
  const identity = ops.map((op, row) => (op === '<=' ? slacks[row]! : add('a', row)))

  const isMin = sense === 'min'
  for (const [i, factor] of flip.entries()) {
    if (factor > 0) continue
    notes.push(`R${i + 1}: lado derecho negativo → se multiplica por −1 y se invierte la desigualdad.`)
  }
  if (isMin) notes.push(`Minimizar ${objName} equivale a maximizar −${objName}.`)
  if (ops.includes('<=')) notes.push('Cada ≤ recibe una holgura s ≥ 0.')
  if (ops.includes('>=')) notes.push('Cada ≥ recibe un exceso e ≥ 0 (con signo −) y una artificial a ≥ 0.')
  if (ops.includes('=')) notes.push('Cada = recibe una artificial a ≥ 0.')

  const spread = (coefficients: ExactFraction[], times: number, row?: number) =>
    cols.map((col) => {
      // Without a `row`, as for `cmax`, the added columns get 0.
      if (col.kind === 'x') return coefficients[col.orig]!.mul(col.factor * times)
      return col.row === row ? new ExactFraction(col.kind === 'e' ? -1 : 1) : fractionZero
    })
  return {
    cols,
    A: cons.map(({ a }, i) => spread(a, flip[i]!, i)),
    b: cons.map(({ b }) => b.abs()),
    cmax: spread(c, isMin ? -1 : 1),
    flip,
    identity,
    recipes: vars.map((_, j) =>
      cols.map((col) => (col.kind === 'x' && col.orig === j ? new ExactFraction(col.factor) : fractionZero)),
    ),
    isMin,
    notes,
  }
}

export const variableValuesFromColumns = ({ recipes }: StandardForm, values: ExactFraction[]) =>
  recipes.map((recipe) => dot(recipe, values))

/** s1, or s1* where the model has an s1 of its own. */
export function addedName(letter: string, row: number, vars: string[]): string {
  const name = `${letter}${row + 1}`
  return vars.includes(name) ? `${name}*` : name
}
