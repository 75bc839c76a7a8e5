/*
 * Offers nine methods for systems of equations behind one form: it reads the typed fields, runs
 * the chosen method and lays out the answer with its working or its chart. `compute` takes one of
 * three paths. Newton and Broyden read equations, while Jacobi, Gauss-Seidel and the conjugate
 * gradient read A, b and x₀; both paths end in `iterated`, which tabulates the iterates. The
 * direct methods pass through `direct`, which can fall back on elimination, and end in `solved`,
 * which says how many digits hold. The iterative runs and the long tables are worked in slices
 * under the caller's `signal`.
 */
import type { Dense } from '../../../domain/linear-algebra/dense.ts'
import { maxAbs } from '../../../engines/numeric/numerical-tools.ts'
import { mapInTurns, runInSlices } from '../../../engines/slices.ts'
import { type Children, heading, optionsOf } from '../../../kit/frames/controls.ts'
import {
  type NxCell,
  nxBox,
  nxFormatNumber,
  nxMatrixTable,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { convergenceChart } from '../chart.ts'
import { idsOf, type MethodTab, type Outcome } from '../method-view.ts'
import { assignments, verdictBoxes } from '../summary.ts'
import {
  choleskySolve,
  gaussElimination,
  luDecomposition,
  MOST_UNKNOWNS,
  reliableDigits,
  residualOf,
  thomasSolve,
} from './direct.ts'
import {
  conjugateGradient,
  gaussSeidel,
  type IterativeResult,
  isDiagonallyDominant,
  iterativeSolve,
  jacobi,
  newtonSystem,
} from './iterative.ts'

/**
 * These three lists hold keys of `fields`. They decide which inputs each method shows, so a key
 * added here needs a field and a place in `schema`.
 */
const DIRECT = ['A', 'b']
const ITERATIVE = ['A', 'b', 'x0', 'tol', 'maxIter']
const NONLINEAR = ['F', 'vars', 'start', 'tol', 'maxIter']

/**
 * The keys are also what `schema` accepts for `method` and what `compute` and `WORKED` branch on,
 * so renaming one means changing it in all of them.
 */
const METHODS = {
  gauss: { label: 'Gauss con pivoteo parcial', fields: DIRECT },
  lu: { label: 'Factorización LU', fields: DIRECT },
  cholesky: { label: 'Cholesky', fields: DIRECT },
  thomas: { label: 'Thomas (tridiagonal)', fields: DIRECT },
  jacobi: { label: 'Jacobi', fields: ITERATIVE },
  seidel: { label: 'Gauss-Seidel', fields: ITERATIVE },
  gc: { label: 'Gradiente conjugado', fields: ITERATIVE },
  newton: { label: 'Newton (no lineal)', fields: NONLINEAR },
  broyden: { label: 'Broyden (no lineal)', fields: NONLINEAR },
}

/**
 * The starting values already form solvable problems: A and b give x = (1, 2, 3), and the two
 * equations have a root near (1.93, 0.52). Blank entries stand for defaults that are filled in
 * when computing.
 */
const schema = saved.record({
  method: saved.choice(idsOf(METHODS)),
  A: '4 -1 0\n-1 4 -1\n0 -1 4',
  b: '2 4 10',
  x0: '',
  F: 'x^2 + y^2 = 4\nx*y = 1',
  vars: '',
  start: '2 0.5',
  tol: '',
  maxIter: '',
})

export const systemsTab: MethodTab<saved.StateOf<typeof schema>> = {
  schema,
  name: 'Sistemas',
  button: 'Resolver (enter)',
  chartLabel: 'Convergencia del método',
  fields: [
    { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), size: 'wide' },
    {
      key: 'A',
      label: 'Matriz A (filas separadas por «;» o en líneas)',
      said: 'A',
      type: 'textarea',
      size: 'wide',
    },
    { key: 'b', label: 'Vector b', said: 'b', size: 'mid' },
    { key: 'x0', label: 'x₀', empty: '0 0 …', size: 'mid' },
    {
      key: 'F',
      label: 'Ecuaciones (separadas por «;» o en líneas)',
      said: 'Sistema',
      type: 'textarea',
      size: 'wide',
    },
    { key: 'vars', label: 'Incógnitas', placeholder: 'las letras' },
    { key: 'start', label: 'Punto inicial', said: 'desde', empty: '1 1 …' },
    // The answer says by which criterion it ended, and after how many steps.
    { key: 'tol', label: 'Tolerancia', empty: '1e-8', said: false },
    { key: 'maxIter', label: 'Máx. iter.', empty: '500', said: false, type: 'number' },
  ],
  lists: () => ['A', 'b', 'x0', 'start'],
  // The selector itself belongs to no list, so it is added here; without it the method could not
  // be changed again.
  visible: ({ method }) => ['method', ...METHODS[method].fields],
  examples: [
    ['Gauss con intercambio de filas', { method: 'gauss', A: '2 1 -1\n-3 -1 2\n-2 1 2', b: '8 -11 -3' }],
    [
      'Cholesky de una matriz 3 × 3',
      { method: 'cholesky', A: '4 12 -16\n12 37 -43\n-16 -43 98', b: '-20 -43 192' },
    ],
    [
      'Gauss-Seidel con diagonal dominante',
      { method: 'seidel', A: '10 -1 2 0\n-1 11 -1 3\n2 -1 10 -1\n0 3 -1 8', b: '6 25 -11 15' },
    ],
    ['x² + y² = 4, xy = 1 (Broyden)', { method: 'broyden' }],
  ],
  async compute({ method, x0, vars, start: typed }, read, signal) {
    // A function, not a value, so that the tolerance and the maximum are read only on the
    // iterative paths. A direct method never looks at those two hidden fields.
    const limits = async () => ({
      tol: await read.positive('tol', 'la tolerancia'),
      maxIter: await read.whole('maxIter', 'el máximo de iteraciones', 1, 10_000),
    })
    if (method === 'newton' || method === 'broyden') {
      // The order of these names fixes the order of the arguments of each equation, of the
      // starting point and of the columns in the table.
      const names = vars.trim() ? read.names('vars', MOST_UNKNOWNS) : read.letters('F')
      const F = await read.equations('F', names)
      // A blank field starts from all ones, as its hint «1 1 …» announces. Linear systems start
      // from zeros instead.
      const start = typed.trim()
        ? await read.vector('start', 'el punto inicial', names.length)
        : names.map(() => 1)
      if (start.length !== names.length)
        throw new Error(`El punto inicial necesita un valor para cada incógnita: ${names.join(', ')}.`)
      const result = await runInSlices(newtonSystem(F, start, await limits(), method), signal)
      // A second sliced pass, since the residual is evaluated again for every iterate to fill the
      // table.
      return runInSlices(iterated(result, names, ['‖F(x)‖∞', (x) => maxAbs(F.map((f) => f(...x)))]), signal)
    }
    const A = await read.matrix('A', 'la matriz A')
    const b = await read.vector('b', 'el vector b', A.length)
    // Past this line `method` can only be one of the three linear iterations, which is what lets
    // the lookup below be indexed by it.
    if (method !== 'jacobi' && method !== 'seidel' && method !== 'gc') return direct(method, A, b, signal)
    const start = x0.trim() ? await read.vector('x0', 'x₀', A.length) : b.map(() => 0)
    const step = { jacobi, seidel: gaussSeidel, gc: conjugateGradient }[method]
    const result = await runInSlices(iterativeSolve(A, b, start, await limits(), step), signal)
    const outcome = await runInSlices(
      iterated(result, unknowns(b), ['‖b − A·x‖∞', (x) => residualOf(A, b, x)]),
      signal,
    )
    // Dominance is reported after the run and does not influence it: a matrix without it may still
    // converge, so it is a remark and not a condition.
    const dominance = isDiagonallyDominant(A)
      ? 'A es estrictamente diagonal dominante por filas: Jacobi y Gauss-Seidel convergen desde cualquier x₀.'
      : 'A no es estrictamente diagonal dominante por filas: Jacobi y Gauss-Seidel pueden no converger.'
    return { ...outcome, answer: [...outcome.answer, nxBox('help', dominance)] }
  },
}

/** What a direct method gives, and its working. */
interface Worked {
  x: number[]
  /**
   * Left out by methods that do not compute it; `solved` then shows no row for it.
   */
  det?: number
  working: Children[]
}

/**
 * Each entry turns the result of one solver into x and the blocks that show how it was reached.
 * Failures are left to throw, since `direct` catches them.
 */
const WORKED = {
  async gauss(A, b, signal) {
    const { x, det, steps } = gaussElimination(A, b)
    const [colHead, rowHead] = [[...unknowns(b), 'b'], b.map((_, i) => `F${i + 1}`)]
    const show = ({ title, M, pivot }: (typeof steps)[number], at: number) => [
      heading(`${at + 1}. ${title}`),
      at === steps.length - 1
        ? nxMatrixTable(x.map((value) => [value]).reverse(), { rowHead: unknowns(b).reverse(), digits: 10 })
        : nxMatrixTable(M, {
            colHead,
            rowHead,
            aug: b.length,
            // Steps without a pivot, such as the initial matrix, mark nothing: i and j never equal
            // undefined.
            mark: (i, j) => i === pivot?.[0] && j === pivot[1] && 'is-pivot',
          }),
    ]
    return { x, det, working: await runInSlices(mapInTurns(steps, show), signal) }
  },
  lu(A, b) {
    const { L, U, perm, y, x, det } = luDecomposition(A, b)
    // `perm` counts from 0 and the labels from 1, so [1, 2, 0] reads F2, F3, F1.
    const order = nxBox(
      'help',
      `P·A = L·U, con las filas de A en el orden ${perm.map((row) => `F${row + 1}`).join(', ')}.`,
    )
    // y and x are wrapped in a list to be drawn as matrices of a single row.
    return {
      x,
      det,
      working: [
        order,
        titled('L', L),
        titled('U', U),
        titled('y, de L·y = P·b', [y]),
        titled('x, de U·x = y', [x]),
      ],
    }
  },
  cholesky(A, b) {
    const { L, y, x } = choleskySolve(A, b)
    return {
      x,
      working: [titled('L, con A = L·Lᵀ', L), titled('y, de L·y = b', [y]), titled('x, de Lᵀ·x = y', [x])],
    }
  },
  thomas(A, b) {
    const { x, columns, rows } = thomasSolve(A, b)
    const rule =
      "c'ᵢ = cᵢ/(bᵢ − aᵢc'ᵢ₋₁), d'ᵢ = (dᵢ − aᵢd'ᵢ₋₁)/(bᵢ − aᵢc'ᵢ₋₁) y, de abajo arriba, xᵢ = d'ᵢ − c'ᵢxᵢ₊₁."
    return { x, working: [nxBox('help', rule), nxTable(columns, rows, { highlightLast: false, digits: 7 })] }
  },
} satisfies Record<string, (A: Dense, b: number[], signal: AbortSignal) => Worked | Promise<Worked>>

/** A method that does not take this matrix gives way to that of Gauss, and the answer says so. */
async function direct(method: keyof typeof WORKED, A: Dense, b: number[], signal: AbortSignal) {
  try {
    // The `await` has to stay inside the `try`: returning the bare promise would let a rejection
    // from `gauss` escape the `catch`.
    return solved(A, b, await WORKED[method](A, b, signal))
  } catch (error) {
    // If Gauss was the method asked for, this second run throws the same error again, and it
    // reaches the caller instead of an answer.
    const outcome = solved(A, b, await WORKED.gauss(A, b, signal))
    const why = nxBox('warn', `${(error as Error).message} Se resuelve por Gauss.`)
    return { ...outcome, answer: [why, ...outcome.answer] }
  }
}

const unknowns = (b: number[]) => b.map((_, i) => `x${i + 1}`)

const titled = (title: string, matrix: Dense) => [heading(title), nxMatrixTable(matrix, { digits: 7 })]

function solved(A: Dense, b: number[], { x, det, working }: Worked): Outcome {
  // The count steers the wording. At 0 the result is titled as unreliable, from 1 to 9 it comes
  // with a warning, and from 10 on it stands alone.
  const digits = reliableDigits(A, b, x)
  const figures: [string, NxCell][] = [['Residuo ‖b − A·x‖∞', nxFormatNumber(residualOf(A, b, x), 3)]]
  // Compared with undefined because a determinant that underflows to 0 is still a figure to show.
  if (det !== undefined) figures.unshift(['Determinante', nxFormatNumber(det)])
  const trust = digits
    ? `solo unas ${digits} cifras de la solución son seguras`
    : 'ninguna cifra de la solución es segura'
  return {
    answer: [
      nxSummary(digits ? 'Solución' : 'Resultado no fiable', assignments(unknowns(b), x), figures),
      digits < 10 && nxBox('warn', `La matriz está mal condicionada, o un pivote es muy pequeño: ${trust}.`),
    ],
    figure: h('.num-out', {}, ...working),
  }
}

function* iterated(
  result: IterativeResult,
  names: string[],
  [residualName, residual]: [string, (x: number[]) => number],
): Generator<void, Outcome> {
  const { iterates, errors, converged } = result
  // Row k pairs an iterate with the step that led to it. For k = 0 that is `errors[-1]`,
  // undefined, as nothing led to the starting point.
  const rows = yield* mapInTurns(iterates, (x, k) => [k, ...x, residual(x), errors[k - 1]], 64)
  return {
    answer: [
      nxSummary(
        converged ? 'Solución aproximada' : 'Última aproximación',
        assignments(names, iterates.at(-1)!, { near: true }),
        [
          ['Iteraciones', errors.length],
          [`Residuo ${residualName}`, nxFormatNumber(residual(iterates.at(-1)!), 3)],
        ],
      ),
      verdictBoxes(result),
    ],
    details: [nxTable(['k', ...names, residualName, '‖Δx‖∞'], rows)],
    figure: convergenceChart(errors),
  }
}
