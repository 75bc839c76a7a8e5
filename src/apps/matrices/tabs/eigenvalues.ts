/*
 * Builds the eigenvalue tab: a form picks an analysis and a matrix, and the ANALYSES table decides
 * which function answers. An Analysis can hold three routes: exact fractions, decimal
 * approximation and a question to the CAS. The exact functions share one pattern: exactEigen
 * yields a spectrum, whose eigen entries are solved eigenvalues and whose pending entries are
 * polynomial factors with approximate roots, and a second function turns it into factors or a
 * closed form. What the spectrum leaves open is handed to the CAS when the pending factors are
 * short enough, and results with a verifiable identity get a check box.
 */
import { expmPade } from '../../../domain/linear-algebra/exponential.ts'
import type { Eigenvalue } from '../../../domain/linear-algebra/schur.ts'
import { ApproxNumber } from '../../../engines/exact/fraction.ts'
import type { Child, Children } from '../../../kit/frames/controls.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { columnLatex, columnsLatex, matrixLatex, sumLatex } from '../algebra/latex.ts'
import { unitVectorLatex } from '../algebra/spaces.ts'
import {
  cayleyHamilton,
  characteristicPolynomialSteps,
  hasExactPolynomial,
  polynomialLatex,
} from '../eigen/characteristic.ts'
import { expClosedForm, powerClosedForm } from '../eigen/closed-forms.ts'
import { type ComplexVector, decimalEigen, unitEigenvector } from '../eigen/decimal.ts'
import { jordanForm } from '../eigen/jordan.ts'
import { diagonalize, exactEigen, orthogonalDiagonalize, type Spectrum } from '../eigen/spectrum.ts'
import { editedLetter, letterOptions } from '../library/library.ts'
import { loadMatrixOperand, requireNumericMatrix } from '../library/operand.ts'
import { type AskCas, computeBlock } from '../parts/compute-block.ts'
import { besides, formula, lazyTypesetter, shown, stepList, tick } from '../parts/formulas.ts'
import { resultCard, valueCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'

export function createEigenView(api: MatricesApi): NxView {
  const { eigen, mats } = api.state
  const options = optionsOf(ANALYSES)
  return computeBlock(
    api,
    eigen,
    () => [
      { key: 'op', label: 'Cálculo', said: false, type: 'select', options, menu: 'Autovalores: cálculo' },
      {
        key: 'name',
        label: 'Matriz',
        type: 'select',
        options: letterOptions(mats),
        usual: editedLetter(api.state),
      },
    ],
    (askCas) => {
      // An empty stored name means that no letter was chosen, so the letter being edited is used,
      // the same one that the form gives as its usual value.
      const { name: L, kind, text } = loadMatrixOperand(mats, eigen.name || editedLetter(api.state))
      // The default makes an analysis without a decimal route run its exact function on such
      // matrices too, so a refusal is left to what that function calls. A symbolic matrix whose
      // analysis has no symbolic route falls through to requireNumericMatrix.
      const { exact, decimal = exact, symbolic } = ANALYSES[eigen.op]
      const task = { api, L, text, askCas }
      if (kind === 'symbolic' && symbolic) return symbolic(task)
      const A = requireNumericMatrix(mats, L)
      // The route depends on hasExactPolynomial and not on A.exact alone, so a matrix of fractions
      // can still take the decimal route.
      return (hasExactPolynomial(A) ? exact : decimal)(task, A)
    },
  )
}

/** The matrix by its letter, and as the algebra engine reads it. */
interface Task {
  api: MatricesApi
  L: string
  text: string
  askCas: AskCas
}

/**
 * What is shown for each kind of matrix. Without `decimal` or `symbolic`, that kind is refused.
 * Fractions too long for exact work count as decimals.
 */
interface Analysis {
  label: string
  exact(task: Task, A: FieldMatrix): Children
  decimal?(task: Task, A: FieldMatrix): Children
  symbolic?(task: Task): Children
}

/**
 * The Record type demands one entry for each op in the state, so a new op does not compile until
 * it is described here. The selector takes its options from this same table.
 */
const ANALYSES: Record<MatricesState['eigen']['op'], Analysis> = {
  eigen: {
    label: 'Polinomio característico y autovalores',
    exact: eigenvalues,
    decimal: decimalEigenvalues,
    symbolic: casEigenvectors,
  },
  diag: {
    label: 'Diagonalizar',
    exact: diagonalization,
    decimal: decimalEigenvalues,
    symbolic: casEigenvectors,
  },
  orthogonal: { label: 'Diagonalización ortogonal', exact: orthogonal },
  jordan: { label: 'Forma de Jordan', exact: jordan },
  ch: {
    label: 'Cayley-Hamilton',
    // The inverse comes from cayleyHamilton itself; when there is none, the falsy value takes the
    // place of the card.
    exact({ api, L }, A) {
      const { q, holds, inverse, steps } = cayleyHamilton(A, L)
      return [
        resultCard(api, `Teorema de Cayley-Hamilton para ${L}`, `${polynomialLatex(q, L, 'I')} = 0`),
        check(`q(${L}) = 0`, holds),
        inverse && valueCard(api, `Inversa de ${L}`, `${L}^{-1}`, inverse),
        stepList(api, steps),
      ]
    },
  },
  power: {
    label: 'Potencia Aⁿ',
    // The check returned with the closed form is renamed to holds, because check is also the
    // function in this module that draws the verification box.
    exact({ api, L }, A) {
      const { entries, text, note, check: holds } = powerClosedForm(A, exactEigen(A))
      return [
        resultCard(api, `Potencia n-ésima de ${L}`, `${L}^{n} = ${matrixLatex(entries)}`, {
          result: text,
          note,
        }),
        check('la fórmula coincide con una potencia calculada', holds),
      ]
    },
  },
  exp: {
    label: 'Exponencial de matriz',
    exact: exponential,
    decimal: decimalExponential,
    symbolic: casExponential,
  },
}

/**
 * Solved eigenvalues come first, one row each, followed by one row per root of each pending
 * factor. The characteristic polynomial is built from the monic coefficients that exactEigen has
 * already found.
 */
function eigenvalues(task: Task, A: FieldMatrix): Children {
  const { api, L } = task
  const spectrum = exactEigen(A)
  const { monic, eigen, pending } = spectrum
  const { latex, steps } = characteristicPolynomialSteps(A, monic, L)
  // The geometric multiplicity is the number of entries in sizes: an eigenvalue with alg 3 and
  // sizes [2, 1] shows 3 and 2. An entry with no value shows its own LaTeX instead. For a pending
  // root the count is '?' while sizes is unknown, and a numeric unit eigenvector appears only for
  // a simple root when the CAS will not be asked, so that the two answers do not compete.
  const rows = [
    ...eigen.map(({ latex, value, alg, sizes, vectors = [] }) => ({
      value: value ? shown(api, value) : latex,
      counts: [alg, sizes.length],
      vectors: vectors.map(columnLatex),
    })),
    ...pending.flatMap(({ roots, m, sizes }) =>
      roots.map((root) => ({
        value: approximateLatex(root),
        counts: [m, sizes?.length ?? '?'],
        vectors:
          m === 1 && !isWithinReach(spectrum)
            ? [`\\approx ${vectorLatex(unitEigenvector(A.toNumbers(), root))}`]
            : [],
      })),
    ),
  ]
  // The map over pending produces a nested array, which flat() merges with the other blocks. A
  // factor is stored by its coefficients, so its degree is one less than its length: five
  // coefficients make a quartic.
  return [
    eigenTable(api, ['m. alg.', 'm. geom.'], rows),
    pending.map(({ f }) =>
      nxBox(
        'help',
        `Los valores con ≈ son las raíces de un factor de grado ${f.length - 1} sin raíces racionales.`,
      ),
    ),
    missingVectors(task, spectrum),
    resultCard(api, `Polinomio característico de ${L}`, `p(\\lambda) = ${latex}`, { steps }),
  ].flat()
}

/**
 * Multiplicities are left out, as close decimal values cannot show whether an eigenvalue is
 * repeated. The empty counts in the rows must match the empty list of count headers given to
 * eigenTable.
 */
function decimalEigenvalues({ api }: Task, A: FieldMatrix): Children {
  const { values, isDoubtful } = decimalEigen(A)
  const rows = values.map((value) => ({
    value: approximateLatex(value),
    counts: [],
    vectors: [vectorLatex(value.vector)],
  }))
  // A.exact can be true here, since fractions too long for exact work also take this route; the
  // help text tells the two causes apart.
  return [
    eigenTable(api, [], rows),
    nxBox(
      'help',
      `La matriz tiene ${A.exact ? 'fracciones demasiado largas para el cálculo exacto' : 'decimales'}: los autovalores y los autovectores (unitarios) son aproximados.`,
    ),
    isDoubtful &&
      nxBox(
        'warn',
        'Hay autovalores muy próximos (pueden ser uno solo, repetido) o muy pequeños frente a la matriz, y sus últimas cifras son inexactas. Con decimales no se puede decidir si la matriz es diagonalizable.',
      ),
  ]
}

/**
 * Three outcomes are possible: not diagonalizable, diagonalizable with P and D at hand, or
 * diagonalizable without factors. Only the last one asks the CAS for eigenvectors.
 */
function diagonalization(task: Task, A: FieldMatrix): Children {
  const { api, L } = task
  const spectrum = exactEigen(A)
  const { diagonalizable, reason, factors } = diagonalize(A, spectrum)
  const verdict = nxBox(diagonalizable ? 'ok' : 'warn', reason)
  if (!factors) return [verdict, diagonalizable && missingVectors(task, spectrum)]
  const [P, D] = [besides(L, 'P'), besides(L, 'D')]
  return [
    verdict,
    valueCard(api, `Matriz diagonal: ${L} = ${P}${D}${P}⁻¹`, D, factors.D),
    valueCard(api, 'Matriz de paso (autovectores en columnas)', P, factors.P),
    check(`${P}·${D}·${P}⁻¹ = ${L}`, factors.check),
  ]
}

/**
 * Without factors the reason is the whole answer, shown as a warning; with them it becomes the
 * note of the orthogonal matrix. The columns of Q go through unitVectorLatex one by one, so they
 * are written as unit vectors instead of as plain entries.
 */
function orthogonal({ api, L }: Task, A: FieldMatrix): Children {
  const { reason, factors } = orthogonalDiagonalize(A)
  if (!factors) return nxBox('warn', reason)
  const [Q, D] = [besides(L, 'Q'), besides(L, 'D')]
  return [
    valueCard(api, `Matriz diagonal: ${L} = ${Q}${D}${Q}ᵀ`, D, factors.D),
    resultCard(api, 'Matriz ortogonal', `${Q} = ${columnsLatex(factors.U.cols().map(unitVectorLatex))}`, {
      note: reason,
    }),
    check(`${Q}·${D}·${Q}ᵀ = ${L}`, factors.check),
  ]
}

/**
 * The Jordan matrix can be known without its change of basis, so there are three cases: J and P
 * with a check, J alone as LaTeX, or just the message.
 */
function jordan(task: Task, A: FieldMatrix): Children {
  const { api, L } = task
  const spectrum = exactEigen(A)
  const { Jlatex, factors, message } = jordanForm(A, spectrum)
  const [P, J] = [besides(L, 'P'), besides(L, 'J')]
  const title = `Forma de Jordan: ${L} = ${P}${J}${P}⁻¹`
  if (!factors) {
    const known = Jlatex
      ? resultCard(api, title, `${J} = ${matrixLatex(Jlatex)}`, { note: message })
      : nxBox('warn', message)
    // With no P to show, the CAS may still supply the eigenvectors that are not rational.
    return [known, missingVectors(task, spectrum)]
  }
  return [
    valueCard(api, title, J, factors.J, { note: message }),
    valueCard(api, 'Matriz de paso (cadenas de Jordan en columnas)', P, factors.P),
    check(`${P}·${J}·${P}⁻¹ = ${L}`, factors.check),
  ]
}

/**
 * The closed form in t needs a value for each eigenvalue and no pending factor. Otherwise the
 * answer is a decimal matrix at t = 1, a CAS formula, or both.
 */
function exponential(task: Task, A: FieldMatrix): Children {
  const { api, L } = task
  const spectrum = exactEigen(A)
  const { eigen, pending } = spectrum
  // Because every() is true for an empty list, a spectrum with nothing pending but some entry
  // without a value goes to the CAS alone. One pending factor with five coefficients gives both
  // answers, and one with six gives only the decimal one.
  if (pending.length || eigen.some(({ value }) => !value)) {
    // A quartic may be two quadratics; for any other factor there is no formula worth reading.
    return [
      pending.length > 0 && decimalExponential(task, A),
      pending.every(({ f }) => f.length === 5) && casExponential(task),
    ]
  }
  const { entries, text, check: holds } = expClosedForm(A, spectrum)
  return [
    resultCard(api, `Exponencial de ${L}`, `e^{${L}t} = ${matrixLatex(entries)}`, { result: text }),
    check(`en t = 0 vale I, y su derivada, ${L}`, holds),
  ]
}

/**
 * Serves both the decimal route and exact matrices with pending factors. The square check comes
 * first because expmPade works on bare numbers, and each result is wrapped in ApproxNumber so that
 * the matrix is treated as inexact from then on.
 */
function decimalExponential({ api, L }: Task, A: FieldMatrix): Child {
  A.requireSquare('La exponencial')
  const result = FieldMatrix.from(
    expmPade(A.toNumbers()).map((row) => row.map((entry) => new ApproxNumber(entry))),
  )
  const note = 'Sin autovalores exactos se da el valor en t = 1, con decimales (aproximante de Padé).'
  return resultCard(api, `Exponencial de ${L}`, `e^{${L}} \\approx ${matrixLatex(result)}`, { result, note })
}

/**
 * The variable is the first of t, s and u that does not stand as a whole word in the matrix text,
 * or t_0 when all three are taken. With entries t and 2*s the exponential is written in u; a name
 * such as theta does not block t, because of the word boundaries.
 */
function casExponential({ api, L, text, askCas }: Task): Child {
  // The matrix may have a t of its own.
  const t = ['t', 's', 'u'].find((letter) => !new RegExp(`\\b${letter}\\b`).test(text)) ?? 't_0'
  return askCas({ op: 'evaluate', expr: `exp(${t}*Matrix(${text}))` }, (answer) =>
    resultCard(api, `Exponencial de ${L} (CAS)`, `e^{${L}${t}} = ${answer.latex}`, { result: answer.text }),
  )
}

function casEigenvectors({ api, L, text, askCas }: Task): Child {
  return askCas({ op: 'matrix', sub: 'eigenvects', expr: text }, ({ latex }) =>
    resultCard(api, `Autovalores y autovectores de ${L} (CAS)`, latex),
  )
}

/** The eigenvectors that are not rational. */
function missingVectors(task: Task, spectrum: Spectrum): Child {
  // Eigenvectors are missing when a factor is pending or a solved eigenvalue has no value. The
  // result is false when nothing is missing or when a pending factor has more than seven
  // coefficients, that is, a degree above 6; callers place it straight among the children.
  const isMissing = spectrum.pending.length > 0 || spectrum.eigen.some(({ value }) => !value)
  return isMissing && isWithinReach(spectrum) && casEigenvectors(task)
}

/** Whether the algebra engine finds the eigenvectors soon. */
const isWithinReach = ({ pending }: Spectrum) => pending.every(({ f }) => f.length <= 7)

/**
 * The entries in counts must follow the order of the headers, since cells are paired with columns
 * by position alone.
 */
function eigenTable(
  api: MatricesApi,
  counts: string[],
  rows: { value: string; counts: (number | string)[]; vectors: string[] }[],
): HTMLElement {
  const typesetter = lazyTypesetter(api.ctx)
  // The eigenvector column appears when at least one row has vectors; rows without them then show
  // a dash, which keeps the cells aligned with the headers.
  const hasVectors = rows.some(({ vectors }) => vectors.length)
  const headers = ['Autovalor λ', ...counts, ...(hasVectors ? ['Autovectores'] : [])]
  const body = rows.map(({ value, counts, vectors }) =>
    h(
      'tr',
      {},
      h('td', {}, formula(typesetter, value)),
      counts.map((count) => h('td', {}, count)),
      hasVectors && h('td', {}, vectors.length ? formula(typesetter, vectors.join(',\\ ')) : '—'),
    ),
  )
  const head = h(
    'tr',
    {},
    headers.map((header) => h('th', { scope: 'col' }, header)),
  )
  return h('.table-scroll.mx-table', {}, h('table', {}, h('thead', {}, head), h('tbody', {}, body)))
}

/**
 * A failed check is shown as an error box beside the result and does not withhold it.
 */
const check = (claim: string, holds: boolean) =>
  nxBox(holds ? 'ok' : 'error', `Comprobación: ${claim} ${tick(holds)}`)

const approximateLatex = (value: Eigenvalue) => `\\approx ${complexLatex(value)}`

const vectorLatex = (vector: ComplexVector) => columnLatex(vector.map(complexLatex))

/**
 * Both parts go to sumLatex as terms, the imaginary one with i as its factor, so signs and the
 * joining of terms are settled there.
 */
const complexLatex = ({ re, im }: Eigenvalue) =>
  sumLatex([
    [new ApproxNumber(re), ''],
    [new ApproxNumber(im), '\\,i'],
  ])
