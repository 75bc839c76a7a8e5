/*
 * Solves Ax = b as one would on paper and records each step with its explanation. The three
 * exported methods share one loop, `byHand`, and differ in the elimination that they give it. Each
 * round drops the equations without unknowns, stops at a contradiction, and lets the elimination
 * move at least one unknown from the equations to `board.solved`. When no equation is left,
 * `finishSystem` goes through `solved` backwards and puts the known values in. That works only
 * because an expression mentions no unknown that was solved before it.
 */
import { greatestCommonDivisor } from '../../../engines/exact/divisors.ts'
import { ExactFraction, fractionOne, fractionZero, type Scalar } from '../../../engines/exact/fraction.ts'
import type { FieldMatrix } from '../algebra/field-matrix.ts'
import {
  alignedLatex,
  combinationLatex,
  defaultVariables,
  type ExplainedStep,
  factorLatex,
  linesLatex,
} from '../algebra/latex.ts'
import { digitsOf, refuseOversize } from '../algebra/size.ts'
import { innerProduct, isZeroVector, plusMultiple, type Vector } from '../algebra/vectors.ts'
import { plainName, type SystemType } from './solve.ts'

interface HandSolution {
  steps: ExplainedStep[]
  type: SystemType
  /**
   * Present only for 'SCD', in the order of the variables; 'SI' and 'SCI' leave it out.
   */
  solution?: Vector
}

export const solveBySubstitution = byHand(
  'Se despeja una incógnita en una ecuación y se sustituye en las demás.',
  substitute,
)
export const solveByEqualisation = byHand(
  'Se despeja la MISMA incógnita en las ecuaciones donde aparece y se igualan las expresiones.',
  equalise,
)
export const solveByReduction = byHand('Se combinan ecuaciones para eliminar una incógnita cada vez.', reduce)

/** The equations Σ a·x = c behind a brace. */
export function systemLatex(
  rows: readonly LinearRow[],
  vars: readonly string[],
  write = (c: Scalar) => c.toLatex(),
): string {
  // LaTeX demands a partner for `\left`; `\right.` is the invisible one, so the brace stands on
  // one side only.
  return `\\left\\{${alignedLatex(rows.map(({ a, c }) => `${combinationLatex(a, vars)} = ${write(c)}`))}\\right.`
}

/**
 * The rows share their arrays with A, so an elimination must build new arrays and not write into
 * these. Only the first column of b is read.
 */
export const linearRows = (A: FieldMatrix, b: FieldMatrix): LinearRow[] =>
  A.a.map((a, i) => ({ a, c: b.get(i, 0) }))

interface LinearRow {
  a: Vector
  c: Scalar
}

/** The unknown `j` as cst + Σ coef·x. */
interface SolvedFor {
  j: number
  cst: Scalar
  /**
   * One entry for each variable, with zero at `j`: the unknown never occurs in its own expression.
   */
  coef: Vector
}

/** What has been written so far, and the unknowns that have been solved for, in order. */
interface Board {
  vars: readonly string[]
  steps: ExplainedStep[]
  solved: SolvedFor[]
}

/** Takes at least one unknown out of the equations, none of which is trivial, and gives those that are left. */
type Elimination = (rows: LinearRow[], board: Board) => LinearRow[]

/** Eliminates until no equation is left, so that no contradiction can hide behind an early verdict. */
function byHand(plan: string, eliminate: Elimination) {
  return (A: FieldMatrix, b: FieldMatrix, vars = defaultVariables(A.c)): HandSolution => {
    let rows = linearRows(A, b)
    const steps: ExplainedStep[] = [
      { title: 'Sistema de partida', latex: systemLatex(rows, vars), why: plan },
    ]
    const board: Board = { vars, steps, solved: [] }
    // Ends because each round takes an unknown out of all the equations and none brings one back.
    for (;;) {
      const kept = dropTrivialEquations(rows, steps)
      if (!kept) return { steps, type: 'SI' }
      if (!kept.length) return finishSystem(board)
      const left = vars.filter((_, j) => occurrences(kept, j)).length
      // With one unknown left, each method finishes by substitution. From 2x = 4 and 3x = 6 it
      // takes x = 2, and the other equation becomes 0 = 6 − 3·2, an identity; 3x = 7 would give
      // the contradiction 0 = 1.
      rows = (left === 1 ? substitute : eliminate)(kept, board)
      for (const { a, c } of rows) refuseOversize([...a, c])
    }
  }
}

/** Null at a contradiction. */
function dropTrivialEquations(rows: LinearRow[], steps: ExplainedStep[]): LinearRow[] | null {
  for (const { c } of rows.filter(({ a }) => isZeroVector(a))) {
    if (!c.isZero()) {
      const why = 'Se llega a una igualdad falsa: el sistema es INCOMPATIBLE (no tiene solución).'
      steps.push({ title: 'Contradicción', latex: `0 = ${c.toLatex()}`, why })
      return null
    }
    const why = 'Esta ecuación no aporta información (es combinación de las demás).'
    steps.push({ title: 'Identidad', latex: '0 = 0', why })
  }
  // Later titles number the equations by their place in this shorter list, not in the system as
  // typed.
  return rows.filter(({ a }) => !isZeroVector(a))
}

function substitute(rows: LinearRow[], { vars, steps, solved }: Board): LinearRow[] {
  // Looks at every coefficient of every equation. In 2x + y − z = 8 the costs are 10, 0 and 0, and
  // the tie goes to y, the earlier one.
  const { i, j } = cheapest(
    rows.flatMap(({ a }, i) => a.map((entry, j) => ({ i, j, cost: awkwardness(entry) }))),
  )
  const chosen = rows[i]!
  const expression = solveFor(chosen, j)
  solved.push(expression)
  const name = plainName(vars[j]!)
  // The two are the same when the equation is already solved, as x = 3 is; then it is written
  // once.
  const [before, after] = [equationLatex(chosen, vars), solvedLatex(expression, vars)]
  steps.push({
    title: `Se despeja ${name} en la ecuación ${i + 1}`,
    latex: before === after ? after : linesLatex([before, `\\Rightarrow\\; ${after}`]),
    why: isZeroVector(expression.coef) ? undefined : 'Se elige la incógnita con el coeficiente más sencillo.',
  })
  // `coef` is zero at `j`, so adding the multiple leaves a[j] as it was, and `with` must clear it.
  // With y = 8 − 2x + z, the equation −3x − y + 2z = −11 becomes −x + z = −11 + 8 = −3.
  const rest = rows.toSpliced(i, 1).map(({ a, c }) => ({
    a: plusMultiple(a, a[j]!, expression.coef).with(j, fractionZero),
    c: c.sub(a[j]!.mul(expression.cst)),
  }))
  if (rest.length)
    steps.push({ title: `Se sustituye ${name} en las demás ecuaciones`, latex: systemLatex(rest, vars) })
  return rest
}

function equalise(rows: LinearRow[], board: Board): LinearRow[] {
  const { vars, steps, solved } = board
  // The negative count makes the cheapest choice the unknown that occurs in the most equations.
  const { j } = cheapest(vars.map((_, j) => ({ j, cost: -occurrences(rows, j) })))
  const expressions = rows.filter(({ a }) => !a[j]!.isZero()).map((row) => solveFor(row, j))
  const [first, ...others] = expressions as [SolvedFor, ...SolvedFor[]]
  // If even the most frequent unknown has a single equation, there is nothing to equate. This must
  // return before the push below, or `first` would be recorded twice.
  if (!others.length) return solveSeparately(rows, board)
  solved.push(first)
  // Each expression is equated with the first, so n of them leave n − 1 equations. From x + y = 5
  // and x − y = 1 come 5 − y = 1 + y and then −2y = −4.
  const rest = [
    ...others.map(({ cst, coef }) => ({
      a: first.coef.map((k, at) => k.sub(coef[at]!)),
      c: cst.sub(first.cst),
    })),
    ...rows.filter(({ a }) => a[j]!.isZero()),
  ]
  steps.push(
    {
      title: `Se despeja ${plainName(vars[j]!)} en ${expressions.length} ecuaciones`,
      latex: alignedLatex(expressions.map((expression) => solvedLatex(expression, vars))),
    },
    {
      title: 'Se igualan las expresiones',
      latex: alignedLatex(others.map((other) => `${affineLatex(first, vars)} = ${affineLatex(other, vars)}`)),
    },
    { title: 'Se ordena el sistema que queda', latex: systemLatex(rest, vars) },
  )
  return rest
}

function solveSeparately(rows: LinearRow[], { vars, steps, solved }: Board): LinearRow[] {
  steps.push({
    title: 'Ninguna incógnita aparece en dos ecuaciones',
    latex: systemLatex(rows, vars),
    why: 'Cada ecuación se resuelve por separado.',
  })
  // No unknown is shared, so the others in a row become free: x + y = 3 gives x = 3 − y. A nonzero
  // entry is always found, since trivial equations are gone.
  for (const row of rows)
    solved.push(
      solveFor(
        row,
        row.a.findIndex((entry) => !entry.isZero()),
      ),
    )
  return []
}

function reduce(rows: LinearRow[], { vars, steps, solved }: Board): LinearRow[] {
  // A zero still costs Infinity after the subtraction, so the pivot is never zero. Among equally
  // easy coefficients, the unknown in more equations wins.
  const { t, j } = cheapest(
    vars.flatMap((_, j) =>
      rows.map(({ a }, t) => ({ t, j, cost: awkwardness(a[j]!) - occurrences(rows, j) })),
    ),
  )
  const chosen = rows[t]!
  solved.push(solveFor(chosen, j))
  const lines: string[] = []
  // The chosen equation drops out here, its content being kept in `solved`. Equations without the
  // unknown pass unchanged.
  const rest = rows.flatMap((row, i) => {
    if (i === t) return []
    if (row.a[j]!.isZero()) return row
    const factors = cancellingFactors(row.a[j]!, chosen.a[j]!)
    const combine = (own: Scalar, other: Scalar) => innerProduct(factors, [own, other])
    const combined = { a: row.a.map((entry, k) => combine(entry, chosen.a[k]!)), c: combine(row.c, chosen.c) }
    lines.push(
      `${combinationLatex(factors, [`E_{${i + 1}}`, `E_{${t + 1}}`])}:\\quad ${equationLatex(combined, vars)}`,
    )
    return combined
  })
  const name = plainName(vars[j]!)
  if (lines.length) {
    steps.push({
      title: `Se elimina ${name} usando la ecuación ${t + 1}`,
      latex: alignedLatex(lines),
      why: 'Se multiplica cada ecuación por el número que iguala los coeficientes y se suman o restan.',
    })
  } else {
    steps.push({
      title: `Se despeja ${name} en la ecuación ${t + 1}`,
      latex: solvedLatex(solved.at(-1)!, vars),
    })
  }
  // The next step counts the equations anew: the reader must have seen which they are.
  if (rest.length > lines.length) steps.push({ title: 'Sistema que queda', latex: systemLatex(rest, vars) })
  return rest
}

/** Numbers for two equations that make their coefficients q and p cancel: the least whole ones where they exist. */
function cancellingFactors(q: Scalar, p: Scalar): Vector {
  // Multiplying crosswise doubles the digits at each step: with long numbers, only one equation is multiplied.
  if (digitsOf([p, q]) > 24) return [fractionOne, q.div(p).neg()]
  if (!(p instanceof ExactFraction && q instanceof ExactFraction && p.isInt() && q.isInt()))
    return [p, q.neg()]
  // The divisor takes the sign of p to keep the first factor positive: q = 4 and p = −6 give −2,
  // hence the factors 3 and 2, and 3·4 + 2·(−6) = 0.
  const common = greatestCommonDivisor(p.n, q.n) * BigInt(p.sign())
  return [p.div(common), q.div(-common)]
}

/** Puts what is known into the expressions, from the last to the first. A free unknown stands for itself. */
function finishSystem({ vars, steps, solved }: Board): HandSolution {
  const isFree = vars.map((_, j) => !solved.some((expression) => expression.j === j))
  // The zeros of a solved unknown are only placeholders, replaced below before another expression
  // needs them.
  const known: SolvedFor[] = vars.map((_, j) => ({
    j,
    cst: fractionZero,
    coef: vars.map((_, k) => (isFree[j] && j === k ? fractionOne : fractionZero)),
  }))
  // Last to first, so that what an expression mentions is already known. After y = 2, x = 5 − y
  // gets the constant 5 + (−1)·2 = 3.
  const lines = solved.toReversed().map((expression) => {
    const { j, cst, coef } = expression
    const forms = [affineLatex(expression, vars), affineLatex(expression, known.map(termLatex))]
    known[j] = {
      j,
      cst: cst.add(
        innerProduct(
          coef,
          known.map((value) => value.cst),
        ),
      ),
      coef: vars.map((_, k) =>
        innerProduct(
          coef,
          known.map((value) => value.coef[k]!),
        ),
      ),
    }
    // The set drops forms that read alike, so y = 2 is not written as y = 2 = 2 = 2.
    return [vars[j], ...new Set([...forms, affineLatex(known[j], vars)])].join(' = ')
  })
  if (lines.length > 1) steps.push({ title: 'Sustitución hacia atrás', latex: alignedLatex(lines) })
  const free = vars.filter((_, j) => isFree[j])
  const answers = known.filter(({ j }) => !isFree[j]).map((value) => solvedLatex(value, vars))
  if (free.length) {
    steps.push({
      title: 'Infinitas soluciones',
      latex: linesLatex([...answers, `${free.join(', ')} \\in \\mathbb{R}`]),
      why: 'No quedan ecuaciones, y hay incógnitas libres: el sistema es COMPATIBLE INDETERMINADO.',
    })
    return { steps, type: 'SCI' }
  }
  steps.push({ title: 'Solución', latex: answers.join(',\\quad '), why: 'Sistema COMPATIBLE DETERMINADO.' })
  // Without free unknowns all the `coef` are zero by now, and the constants alone are the
  // solution.
  return { steps, type: 'SCD', solution: known.map(({ cst }) => cst) }

  function termLatex(value: SolvedFor): string {
    if (isZeroVector(value.coef)) return factorLatex(value.cst)
    const written = affineLatex(value, vars)
    // A sum needs brackets, because a coefficient may stand before it.
    return isFree[value.j] ? written : `\\left(${written}\\right)`
  }
}

/**
 * Needs a[j] to be nonzero. 2x + 4y = 6 solved for x gives the constant 3 and the coefficients 0
 * and −2.
 */
function solveFor({ a, c }: LinearRow, j: number): SolvedFor {
  return { j, cst: c.div(a[j]!), coef: a.map((entry) => entry.div(a[j]!).neg()).with(j, fractionZero) }
}

const occurrences = (rows: LinearRow[], j: number) => rows.filter(({ a }) => !a[j]!.isZero()).length

/** How unpleasant it is to divide by a coefficient. */
const awkwardness = (k: Scalar) => (k.isZero() ? Infinity : (k.abs().isOne() ? 0 : 10) + (k.isInt() ? 0 : 5))

/**
 * The strict comparison keeps the earliest of equals. An empty list throws, as `reduce` has no
 * initial value.
 */
const cheapest = <Choice extends { cost: number }>(choices: Choice[]) =>
  choices.reduce((best, choice) => (choice.cost < best.cost ? choice : best))

const equationLatex = ({ a, c }: LinearRow, vars: readonly string[]) =>
  `${combinationLatex(a, vars)} = ${c.toLatex()}`

/**
 * The constant goes in as the coefficient of an empty name, ahead of the unknowns.
 */
const affineLatex = ({ cst, coef }: SolvedFor, terms: readonly string[]) =>
  combinationLatex([cst, ...coef], ['', ...terms])

const solvedLatex = (expression: SolvedFor, vars: readonly string[]) =>
  `${vars[expression.j]} = ${affineLatex(expression, vars)}`
