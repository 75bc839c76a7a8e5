/*
 * Builds the tab that solves linear systems, typed as equations or taken from matrices of the
 * library. A system with letters becomes a request to the algebra engine; a numeric one becomes
 * coefficients, right side and variable names, which go through a general solver and then the
 * method chosen. The general solver runs whatever the method, because its classification feeds the
 * summary box, the fallbacks and the check. Methods return a list whose first item is the answer,
 * and callers rely on that position to put notes and explanations after it.
 */
import type { CasRequest } from '../../../engines/engine.ts'
import { decimalBeside } from '../../../engines/text/cas-text.ts'
import { type Child, fold, optionsOf } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { alignedLatex, columnLatex, defaultVariables } from '../algebra/latex.ts'
import { columnOptions, letterOptions } from '../library/library.ts'
import { loadColumn, loadMatrixOperand, numbersOf, requireNumericMatrix } from '../library/operand.ts'
import { type AskCas, computeBlock } from '../parts/compute-block.ts'
import { equalTo, formula, listed, rowStepList, shown, stepList } from '../parts/formulas.ts'
import { resultCard, valueCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'
import {
  linearRows,
  solveByEqualisation,
  solveByReduction,
  solveBySubstitution,
  systemLatex,
} from '../systems/by-hand.ts'
import { numeralsIn, parseLinearSystem, requestWithLetters } from '../systems/equations.ts'
import { cramerSolve, isSolution, type SystemSolution, solveLinearSystem } from '../systems/solve.ts'

/**
 * Coefficients `A`, right side `b` and the variable names `vars`, one name for each column of `A`.
 * Systems from the library are brought to the same shape as typed ones.
 */
type System = ReturnType<typeof parseLinearSystem>

export function createSystemsView(api: MatricesApi): NxView {
  const { sys, mats } = api.state
  return computeBlock(
    api,
    sys,
    () => [
      { key: 'src', label: 'Datos', said: false, type: 'select', options: SOURCES },
      {
        key: 'text',
        label: 'Ecuaciones (una por línea o separadas por «;»)',
        said: 'Sistema',
        type: 'textarea',
        size: 'wide',
        placeholder: '2x + 3y = 5\nx − y = 1',
        when: sys.src === 'text',
      },
      {
        key: 'A',
        label: 'A (o [A | b])',
        said: 'Matriz',
        type: 'select',
        options: letterOptions(mats),
        when: sys.src === 'matrix',
      },
      {
        key: 'b',
        label: 'b',
        type: 'select',
        options: [['last', `Última columna de ${sys.A}`], ...columnOptions(mats, sys.b)],
        when: sys.src === 'matrix',
      },
      { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), menu: 'Método' },
    ],
    (askCas) => {
      // A request means that letters are present and the engine must answer; without one, the
      // numeric path reads the same source again. The test has to come first, since the numeric
      // readers are for systems of numbers.
      const request = sys.src === 'text' ? requestWithLetters(sys.text) : libraryRequest(api.state)
      const [answer, ...more] = request
        ? [discussion(api, request, askCas)]
        : solve(api, sys.src === 'text' ? parseLinearSystem(sys.text) : librarySystem(api.state))
      const notes = sys.src === 'text' ? numeralsIn(sys.text) : []
      // Remarks on how the typed numbers were read go directly below the answer, ahead of the
      // explanation. Matrices from the library have none.
      return [answer, ...notes.map((note) => nxBox('help', note)), ...more]
    },
  )
}

const SOURCES = optionsOf({ text: 'Ecuaciones escritas', matrix: 'Matrices de la biblioteca' })

const TYPES = {
  SCD: { box: 'ok', label: 'Compatible determinado', title: 'Solución única' },
  SCI: { box: 'warn', label: 'Compatible indeterminado', title: 'Solución general paramétrica' },
  SI: { box: 'warn', label: 'Incompatible', title: 'Sin solución' },
} as const

/** Gives the answer, and then how it was found. */
type Method = (api: MatricesApi, system: System, solution: SystemSolution) => Child[]

/**
 * Adapts a hand method to the signature of the table. It works from the system alone and ignores
 * the general solution. If it reaches no solution, the first item is a falsy value instead of a
 * card, which still holds the answer's position so that the steps are not mistaken for the answer.
 */
const byHand =
  (method: typeof solveBySubstitution): Method =>
  (api, { A, b, vars }) => {
    const { steps, solution } = method(A, b, vars)
    return [
      solution && valueCard(api, 'Solución', columnLatex(vars), FieldMatrix.col(solution)),
      stepList(api, steps),
    ]
  }

const METHODS: Record<MatricesState['sys']['method'], { label: string; show: Method }> = {
  gj: { label: 'Gauss-Jordan y solución general', show: byGaussJordan },
  cramer: { label: 'Regla de Cramer', show: byCramer },
  inverse: { label: 'Matriz inversa: x = A⁻¹b', show: byInverse },
  substitution: { label: 'Sustitución', show: byHand(solveBySubstitution) },
  equalisation: { label: 'Igualación', show: byHand(solveByEqualisation) },
  reduction: { label: 'Reducción', show: byHand(solveByReduction) },
}

/** The methods of this tab compute with numbers; for which values of its letters a system has solutions, the algebra engine tells. */
const discussion = (api: MatricesApi, request: CasRequest, askCas: AskCas) =>
  askCas(request, (answer) => [
    resultCard(api, 'Solución del sistema (CAS)', answer.latex, {
      note: decimalBeside(answer),
      steps: answer.steps,
      open: true,
    }),
    nxBox(
      'help',
      'Los métodos de esta pestaña son para coeficientes racionales: con letras o raíces responde el CAS.',
    ),
  ])

/** The equations of matrices with letters; null when both hold only numbers. */
function libraryRequest({ sys, mats }: MatricesState): CasRequest | null {
  const A = loadMatrixOperand(mats, sys.A)
  // With the last column chosen, `b` is the same operand as `A`; taking the last cell of each row
  // below then gives the right side in both cases.
  const b = sys.b === 'last' ? A : loadColumn(mats, sys.b, A.rows.length)
  if (A.mat && b.mat) return null
  const left = sys.b === 'last' ? A.rows.map((row) => row.slice(0, -1)) : A.rows
  const names = left[0]!.map((_, j) => `x_${j + 1}`)
  // Builds one equation for each row. A row with cells a+1 and 2 and right side 3 gives
  // "(a+1)*x_1+(2)*x_2=3"; without the parentheses, the product would bind to the 1 alone.
  const equations = left.map(
    (row, i) => `${row.map((cell, j) => `(${cell})*${names[j]}`).join('+')}=${b.rows[i]!.at(-1)}`,
  )
  // Taking the last column from a one-column matrix leaves no unknowns to solve for, so there is
  // no request and control passes to `librarySystem`.
  return names.length ? { op: 'solve', expr: equations.join(', '), var: names.join(', ') } : null
}

function librarySystem({ sys, mats }: MatricesState): System {
  const given = requireNumericMatrix(mats, sys.A)
  // Splitting off the last column of a one-column matrix would leave no coefficients, so this
  // stops before the slices are taken.
  if (sys.b === 'last' && given.c < 2) {
    throw new Error('Para usar la última columna como b, A necesita al menos 2 columnas.')
  }
  // A 2×3 matrix splits into a 2×2 coefficient matrix and a 2×1 right side. A separate b is loaded
  // against the row count of A.
  const [A, b] =
    sys.b === 'last'
      ? [given.colsSlice(0, -1), given.colsSlice(-1)]
      : [given, numbersOf(loadColumn(mats, sys.b, given.r))]
  return { A, b, vars: defaultVariables(A.c) }
}

function solve(api: MatricesApi, system: System): Child[] {
  const { A, b, vars } = system
  const solution = solveLinearSystem(A, b, vars)
  const { type, rouche, particular } = solution
  // The method's first item goes above the classification and the written system, and the rest
  // below them. A method that put a step first would have it shown as the answer.
  const [answer, ...explanation] = METHODS[api.state.sys.method].show(api, system, solution)
  // The final check applies to a unique solution, the case in which `particular` is the whole
  // answer. It tests the general solver's result in A·x = b, whichever method is displayed.
  return [
    answer,
    nxBox(TYPES[type].box, `${TYPES[type].label}. ${rouche}`),
    formula(
      api.ctx,
      systemLatex(linearRows(A, b), vars, (c) => shown(api, c)),
    ),
    ...explanation,
    type === 'SCD' &&
      (isSolution(A, b, particular!)
        ? nxBox('ok', 'Verificación A·x = b: se cumple ✓')
        : nxBox('error', 'Verificación A·x = b: NO se cumple ✗')),
  ]
}

function byGaussJordan(
  api: MatricesApi,
  { A, vars }: System,
  { type, particular, latex, perVar, steps }: SystemSolution,
) {
  const { title } = TYPES[type]
  // `with` copies the array, so the caption of the first step changes here without altering the
  // solution object. That step is the starting matrix, not an operation, hence the count of length
  // − 1: two steps are one operation.
  const told = steps.with(0, { ...steps[0]!, text: 'Matriz aumentada [A | b]' })
  const count = steps.length === 2 ? '1 operación' : `${steps.length - 1} operaciones`
  // The card follows the type: a column of values for a unique solution, the parametric form with
  // a line for each variable for infinitely many, and the solver's own text for none. The flag of
  // the fold holds up to 14 steps, that is, 13 operations.
  return [
    type === 'SCD'
      ? valueCard(api, title, columnLatex(vars), FieldMatrix.col(particular!))
      : type === 'SCI'
        ? resultCard(api, title, `${columnLatex(vars)} = ${latex}`, {
            note: formula(api.ctx, alignedLatex(perVar)),
          })
        : resultCard(api, title, latex),
    fold(`Gauss-Jordan sobre [A | b]: ${count}`, steps.length <= 14, rowStepList(api, told, A.c)),
  ]
}

/** Where the method chosen, perhaps for another system, does not lead to the solutions. */
function byOtherMethod(why: string, ...problem: Parameters<typeof byGaussJordan>): Child[] {
  const [answer, ...steps] = byGaussJordan(...problem)
  // The warning and the answer are wrapped in one element because callers treat the first item as
  // the answer. As two items, the classification box would come between them.
  return [h('.mx-out', {}, nxBox('warn', `${why} Se resuelve por Gauss-Jordan.`), answer), ...steps]
}

function byCramer(api: MatricesApi, system: System, found: SystemSolution) {
  const { A, b, vars } = system
  const { solution, steps, message } = cramerSolve(A, b, vars)
  // Cramer's rule gives no solution here, so its message becomes the reason for the fallback. The
  // steps it did take are still listed, after those of Gauss-Jordan.
  if (!solution) return [...byOtherMethod(message!, api, system, found), stepList(api, steps)]
  const values = listed(vars.map((name, j) => `${name} ${equalTo(api, solution[j]!)}`))
  return [
    resultCard(api, 'Solución por Cramer', values, { result: FieldMatrix.col(solution) }),
    stepList(api, steps),
  ]
}

/**
 * Uses the type already found instead of computing a determinant: a square system has a unique
 * solution exactly when A is invertible. Past the guard, the inverse therefore exists.
 */
function byInverse(api: MatricesApi, system: System, found: SystemSolution) {
  const { A, b } = system
  if (!A.square || found.type !== 'SCD') {
    // Not being square is a different reason from being singular. A 3×2 system can have a unique
    // solution and still has no inverse, so the determinant is mentioned for square matrices
    // alone.
    const why = A.square
      ? 'det A = 0: A no es invertible.'
      : 'x = A⁻¹b exige una matriz de coeficientes cuadrada.'
    return byOtherMethod(why, api, system, found)
  }
  const inverse = A.inverse()
  const x = inverse.mul(b)
  const latex = [
    `A^{-1} ${equalTo(api, inverse)},`,
    `x = A^{-1}b ${equalTo(api, inverse)}${shown(api, b)}`,
    `${equalTo(api, x)}`,
  ]
  return [resultCard(api, 'Solución x = A⁻¹b', latex, { result: x })]
}
