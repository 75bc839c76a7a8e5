/*
 * Runs single-matrix operations, from determinant and inverse to norms, through one table that
 * drives both the form and the answer. A matrix that loads as numbers goes to the show function of
 * its operation; any other goes to symbolic, which sends the operation's request to the CAS or
 * refuses if it has none. The determinant has several methods, and OBSTACLES tells both routes
 * when the chosen one does not suit the size. Options such as method, line number and exponent are
 * read from the shared ops state as they were typed.
 */
import { normInfinity, normOne } from '../../../domain/linear-algebra/dense.ts'
import { jacobiSVD } from '../../../domain/linear-algebra/jacobi.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import type { Scalar } from '../../../engines/exact/fraction.ts'
import { counted } from '../../../engines/text/wording.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, fold, optionsOf } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox, nxMatrixTable } from '../../../kit/frames/numeric/numeric-frame.ts'
import {
  adjugateMatrix,
  cofactorExpansion,
  cofactorMatrix,
  determinant2x2,
  determinantByReduction,
  inverseByAdjugate,
  minorsMatrix,
  sarrusDeterminant,
} from '../algebra/determinants.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { bracketed, linesLatex } from '../algebra/latex.ts'
import { conditionNumbers } from '../algebra/norms.ts'
import { parseCell } from '../algebra/polynomial.ts'
import { matrixProperties } from '../algebra/properties.ts'
import { inverseByGaussJordan, type RowStep, rowReduce } from '../algebra/row-reduction.ts'
import { lengthLatex } from '../algebra/spaces.ts'
import { editedLetter, letterOptions } from '../library/library.ts'
import { loadMatrixOperand, type MatrixOperand } from '../library/operand.ts'
import { type AskCas, computeBlock } from '../parts/compute-block.ts'
import { equalDecimal, equalTo, operationCount, rowStepList, shown, tick } from '../parts/formulas.ts'
import { resultCard, valueCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'

export function createOperationsView(api: MatricesApi): NxView {
  const { ops, mats } = api.state
  const operations = optionsOf(OPERATIONS)
  return computeBlock(
    api,
    ops,
    () => {
      // The form depends on the state: the method fields follow the operation, and the line and
      // its number appear only for a determinant by cofactors.
      const byCofactors = ops.op === 'det' && ops.method === 'cofactor'
      return [
        {
          key: 'name',
          label: 'Matriz',
          type: 'select',
          options: letterOptions(mats),
          usual: editedLetter(api.state),
        },
        {
          key: 'op',
          label: 'Operación',
          said: false,
          type: 'select',
          options: operations,
          menu: 'Operación',
        },
        {
          key: 'method',
          label: 'Método',
          type: 'select',
          options: DETERMINANTS,
          when: ops.op === 'det',
        },
        { key: 'kind', label: 'Por', type: 'select', options: LINES, when: byCofactors },
        { key: 'k', label: 'Número', type: 'number', when: byCofactors },
        {
          key: 'inv',
          label: 'Método',
          type: 'select',
          options: INVERSES,
          when: ops.op === 'inv',
        },
        { key: 'p', label: 'Exponente p (entero)', said: false, type: 'number', when: ops.op === 'power' },
      ]
    },
    (askCas) => {
      // The presence of operand.mat, and not a declared kind, selects the numeric route.
      const operand = loadMatrixOperand(mats, ops.name || editedLetter(api.state))
      return operand.mat
        ? OPERATIONS[ops.op].show(api, operand.mat, operand.name)
        : symbolic(api, operand, askCas)
    },
  )
}

const DETERMINANTS = optionsOf({
  reduction: 'Reducción a triangular (O(n³))',
  sarrus: 'Regla de Sarrus (3×3)',
  cofactor: 'Desarrollo por cofactores',
  formula: 'Fórmula 2×2 (ad − bc)',
})
const LINES = optionsOf({ row: 'Fila', col: 'Columna' })
const INVERSES = optionsOf({ gj: 'Gauss-Jordan [A | I] con pasos', adj: 'Adjunta: adj(A)/det(A)' })

interface Operation {
  label: string
  /** `L` is the letter of the matrix. */
  show(api: MatricesApi, A: FieldMatrix, L: string): Children
  /** What to ask when the matrix has symbols. */
  request?(matrix: string, chosen: MatricesState['ops'], rows: number): CasRequest
}

/**
 * Takes the CAS operation first and returns a function of the matrix text, which fits the request
 * field of the table; the further arguments given there are ignored.
 */
const ask = (sub: string) => (expr: string) => ({ op: 'matrix', sub, expr })

/** The way in which a determinant with letters is told. */
function determinantRequest(expr: string, chosen: MatricesState['ops'], rows: number): CasRequest {
  // The method is passed on only when it fits the size. Cofactors along row 2 become 'fila 2',
  // while row 4 of a 3×3 matrix, or Sarrus on a 4×4, drops the hint. Reduction and the 2×2 formula
  // have no entry in the lookup, so they send none either.
  const { method, kind, k } = chosen
  const way = OBSTACLES[method]?.(rows, chosen)
    ? undefined
    : { sarrus: 'sarrus', cofactor: `${kind === 'row' ? 'fila' : 'columna'} ${typedNumber(k)}` }[
        method as string
      ]
  // Spreading an undefined way adds no key at all, so the request does not carry an empty hint.
  return { op: 'matrix', sub: 'det', expr, ...(way && { way }) }
}

/**
 * The order of the entries is the order of the selector. An operation without request is available
 * for numeric matrices only.
 */
const OPERATIONS: Record<MatricesState['ops']['op'], Operation> = {
  det: { label: 'Determinante', show: determinant, request: determinantRequest },
  inv: { label: 'Inversa', show: inverse, request: ask('inv') },
  transpose: {
    label: 'Traspuesta',
    show: (api, A, L) => valueCard(api, `Traspuesta de ${L}`, `${L}^{T}`, A.T()),
    request: ask('transpose'),
  },
  trace: {
    label: 'Traza',
    show(api, A, L) {
      const trace = A.trace()
      // A negative entry after the first is bracketed, because the terms are joined with plus
      // signs: the diagonal 1, −2, 3 reads 1 + (−2) + 3, whereas a leading −1 needs no brackets.
      const term = (entry: Scalar, i: number) =>
        i && entry.sign() < 0 ? bracketed(shown(api, entry)) : shown(api, entry)
      return valueCard(
        api,
        `Traza de ${L}`,
        `\\operatorname{tr}${L} = ${A.diagonal().map(term).join(' + ')}`,
        trace,
      )
    },
  },
  rank: { label: 'Rango', show: rank, request: ask('rank') },
  power: { label: 'Potencia', show: power },
  adj: {
    label: 'Adjunta',
    show(api, A, L) {
      const adjugate = adjugateMatrix(A)
      const holds = A.mul(adjugate).eq(FieldMatrix.identity(A.r).scale(A.det()))
      const note = `Comprobación: ${L}·adj(${L}) = det(${L})·I ${tick(holds)}`
      return valueCard(api, `Adjunta de ${L}`, `\\operatorname{adj}${L} = (C_{ij})^{T}`, adjugate, { note })
    },
  },
  props: { label: 'Propiedades', show: properties },
  norms: { label: 'Normas y condición', show: norms },
  minors: {
    label: 'Matriz de menores',
    show: (api, A, L) =>
      valueCard(api, `Matriz de menores de ${L}`, '(M_{ij})', minorsMatrix(A), {
        note: 'Mᵢⱼ = determinante de la submatriz sin la fila i y la columna j (cada uno en O(n³)).',
      }),
  },
  cofactors: {
    label: 'Matriz de cofactores',
    // The LaTeX shows the definition with its sign rule and then the matrix, while the result
    // passed to the card is the matrix itself.
    show(api, A, L) {
      const C = cofactorMatrix(A)
      const latex = ['C_{ij} = (-1)^{i+j}M_{ij}:', `(C_{ij}) ${equalTo(api, C)}`]
      return resultCard(api, `Matriz de cofactores de ${L}`, latex, { result: C })
    },
  },
  conj: {
    label: 'Conjugada traspuesta',
    // Numeric entries are real, so conjugation changes nothing and the transpose is the answer;
    // the CAS request below does conjugate.
    show: (api, A, L) => [
      valueCard(api, `Conjugada traspuesta de ${L}`, `${L}^{H} = \\overline{${L}}^{T}`, A.T()),
      nxBox(
        'help',
        `Las entradas son reales: ${L}ᴴ = ${L}ᵀ. Para entradas complejas usa una matriz simbólica (con i), que se envía al CAS.`,
      ),
    ],
    request: (matrix) => ({ op: 'evaluate', expr: `transpose(conj(${matrix}))` }),
  },
}

/**
 * The check for a request comes first, so an operation offered only for numbers ends in an error
 * that lists the ones available.
 */
function symbolic(api: MatricesApi, { name, text, rows }: MatrixOperand, askCas: AskCas) {
  const { op } = api.state.ops
  const { label, request } = OPERATIONS[op]
  if (!request) {
    throw new Error(
      'Con entradas simbólicas esta pestaña ofrece determinante, inversa, traspuesta, conjugada traspuesta y rango (con el CAS). Para lo demás usa valores numéricos.',
    )
  }
  // The extra sentence matters for the conjugate alone: with real letters, only the explicit i
  // changes sign.
  const note = `Matriz simbólica: resultado de SymPy.${op === 'conj' ? ' Las letras se toman como números reales.' : ''}`
  return askCas(request(text, api.state.ops, rows.length), ({ latex, text, steps }) =>
    resultCard(api, `${label} de ${name} (CAS)`, latex, { result: text, note, steps, open: true }),
  )
}

/**
 * A method that does not suit the matrix is not an error: the determinant is then computed by
 * reduction, with a warning above it. Only a matrix that is not square is refused.
 */
function determinant(api: MatricesApi, A: FieldMatrix, L: string): Children {
  const { ops } = api.state
  if (!A.square) throw new Error(`El determinante solo existe para matrices cuadradas (${L} es ${A.size}).`)
  // Reduction has no entry in OBSTACLES, so the optional call gives undefined and the method is
  // kept.
  const obstacle = OBSTACLES[ops.method]?.(A.r, ops)
  const method = obstacle ? 'reduction' : ops.method
  const [title, name] = [`Determinante de ${L}`, `\\det ${L}`]
  if (method === 'sarrus') {
    const { value, steps } = sarrusDeterminant(A, L)
    return valueCard(api, `${title} (Sarrus)`, name, value, { steps, open: true })
  }
  if (method === 'cofactor') {
    // Rows and columns are typed from 1 and counted from 0 in the expansion: 2 becomes index 1.
    const { value, steps } = cofactorExpansion(A, ops.kind, typedNumber(ops.k) - 1, L)
    const note =
      'Truco: elige la fila o columna con más ceros. Los menores se calculan por eliminación (O(n³)), nunca con recursión factorial.'
    return valueCard(api, `${title} por cofactores`, name, value, { steps, open: true, note })
  }
  // The value has a line of its own: the work that leads to it may be wider than the screen.
  const worked = (value: Scalar, work: string, note?: string) => {
    const latex = `${name} ${equalTo(api, value)}`
    // Without work there is nothing to set apart, so name and value share one line. With it, the
    // sign before the work depends on whether the matrix is exact.
    const lines = work
      ? linesLatex([`${name} ${A.exact ? '=' : '\\approx'} ${work}`, equalTo(api, value)])
      : latex
    return resultCard(api, title, lines, { result: value, note })
  }
  if (method === 'formula') {
    const { value, work } = determinant2x2(A)
    return worked(value, work)
  }
  const { value, work, text, steps } = determinantByReduction(A)
  // The warning, when there is one, comes before the value, so the change of method is read first.
  return [
    obstacle && nxBox('warn', `${obstacle} Se calcula por reducción.`),
    worked(value, work, text),
    rowSteps(api, 'Reducción a forma triangular', steps),
  ]
}

/** Why a method, perhaps chosen for another matrix, has nothing to say of one with n rows. */
const OBSTACLES: { [method: string]: (n: number, chosen: MatricesState['ops']) => string | false } = {
  // Each entry returns false when the method applies and otherwise the sentence to show, which
  // determinantRequest uses merely as a yes or no.
  sarrus: (n) => n !== 3 && 'La regla de Sarrus solo vale para 3×3.',
  formula: (n) => n !== 2 && 'La fórmula ad − bc solo vale para 2×2.',
  // The number is compared as parsed but quoted as typed, without the surrounding spaces, so the
  // reader recognises it.
  cofactor: (n, { kind, k }) =>
    typedNumber(k) > n && `No hay ${kind === 'row' ? 'fila' : 'columna'} ${k.trim()}.`,
}

/**
 * Both methods explain a singular matrix with their steps instead of throwing, so the reader can
 * see where the inverse fails.
 */
function inverse(api: MatricesApi, A: FieldMatrix, L: string): Children {
  if (api.state.ops.inv === 'adj') {
    const { inverse, steps } = inverseByAdjugate(A, L)
    if (inverse)
      return valueCard(api, `Inversa de ${L} por la adjunta`, `${L}^{-1}`, inverse, { steps, open: true })
    // There is no formula to show here, so the card has an empty list of lines and carries only
    // the steps.
    return [
      nxBox('error', `${L} es singular: no tiene inversa.`),
      resultCard(api, 'Pasos', [], { steps, open: true }),
    ]
  }
  const { inverse, steps, text } = inverseByGaussJordan(A)
  // The bar stands after the A.c columns of the matrix, where the identity begins. The fold is
  // built before the singular case is decided because both outcomes show it.
  const work = rowSteps(api, `Gauss-Jordan sobre [${L} | I]`, steps, A.c)
  if (!inverse) return [nxBox('error', text), work]
  // The product is computed afresh from the result, so the check does not depend on the
  // elimination. A failure gives a warning and leaves the inverse on show.
  const holds = A.mul(inverse).isIdentity()
  return [
    valueCard(api, `Inversa de ${L}`, `${L}^{-1}`, inverse),
    nxBox(holds ? 'ok' : 'warn', `${text} Comprobación: ${L}·${L}⁻¹ = I ${tick(holds)}`),
    work,
  ]
}

function rank(api: MatricesApi, A: FieldMatrix, L: string): Children {
  const { rank, pivots, steps } = rowReduce(A)
  // Pivots are pairs of row and column counted from 0; the text counts columns from 1. A zero
  // matrix has no pivots and shows a dash.
  const columns = pivots.map(([, column]) => column + 1).join(', ') || '—'
  // The plural ending is added by hand to match the counted noun, except for rank 1. The nullity
  // is columns minus rank: 5 columns with rank 3 leave 2.
  const note = `Forma escalonada con ${counted(rank, 'fila')} no nula${rank === 1 ? '' : 's'} (pivotes en las columnas ${columns}). Nulidad = ${A.c - rank}.`
  return [
    resultCard(api, `Rango de ${L}`, `\\operatorname{rango}${L} = ${rank}`, { result: String(rank), note }),
    rowSteps(api, 'Eliminación gaussiana', steps),
  ]
}

function power(api: MatricesApi, A: FieldMatrix, L: string): Children {
  const p = typedNumber(api.state.ops.p)
  // Text that cannot be read arrives as NaN, which is not an integer, so it is refused here
  // together with fractions; −1000 and 1000 themselves are accepted.
  if (!Number.isInteger(p) || Math.abs(p) > 1000)
    throw new Error(`El exponente debe ser un entero entre −1000 y 1000, no «${api.state.ops.p}».`)
  const note =
    p < 0
      ? 'Potencia negativa = potencia de la inversa.'
      : `Cálculo por cuadrados sucesivos${A.exact ? ' (exacto)' : ''}.`
  // The title line shows the parsed exponent, so it is the number really used, while the error
  // above quotes the text as typed.
  return valueCard(api, `Potencia de ${L}`, `${L}^{${p}}`, A.pow(p), { note })
}

function properties(_: MatricesApi, A: FieldMatrix, L: string): Children {
  const rows = matrixProperties(A)
  const table = nxMatrixTable(
    rows.map(([, holds]) => [holds ? 'sí' : 'no']),
    {
      rowHead: rows.map(([label]) => label.replace(/A(?![a-z])/g, L)),
      // The mark is looked up by row in the same list that fills the table, so only the properties
      // that hold get the class.
      mark: (row) => rows[row]![1] && 'mx-yes',
    },
  )
  table.classList.add('mx-table')
  return [
    table,
    nxBox('help', `${A.square ? `det ${L} = ${A.det()} · traza = ${A.trace()} · ` : ''}rango = ${A.rank()}`),
  ]
}

/**
 * The 1, ∞ and 2 norms are computed from plain numbers, but the Frobenius norm is the length of
 * all the entries taken as one vector, written by lengthLatex from the original scalars.
 */
function norms(api: MatricesApi, A: FieldMatrix, L: string): Children {
  const X = A.toNumbers()
  const norm = (index: string) => `\\lVert ${L}\\rVert_${index}`
  const lines = [
    `${norm('1')} ${equalDecimal(normOne(X))}\\ \\text{(máx. suma de columna)}`,
    `${norm('\\infty')} ${equalDecimal(normInfinity(X))}\\ \\text{(máx. suma de fila)}`,
    `${norm('F')} = ${lengthLatex(A.a.flat())}`,
    `${norm('2')} = \\sigma_{\\max} ${equalDecimal(jacobiSVD(X).S[0]!)}`,
  ]
  // The condition lines vary by case, so the card is built on demand with the four norms always
  // first.
  const card = (...more: string[]) => resultCard(api, `Normas de ${L}`, linesLatex([...lines, ...more]))
  // Condition numbers need an inverse, so a matrix that is not square ends with its norms.
  if (!A.square) return card()
  const kappa = conditionNumbers(A)
  // A missing result means a singular matrix, for which the condition number is written as
  // infinite.
  if (!kappa) {
    const verdict = nxBox('warn', `${L} es singular: el sistema ${L}x = b no tiene solución única.`)
    return [card(`\\kappa(${L}) = \\infty\\ \\text{(singular)}`), verdict]
  }
  const { one, infinity, two } = kappa
  const remedy = A.exact ? ' (por eso aquí se calcula con fracciones exactas)' : ''
  // The 2-norm condition number decides the verdict. Its decimal logarithm estimates the digits
  // lost: 3·10¹⁰ gives about 10.48, rounded to 10. At exactly 10⁸ the neutral explanation is still
  // shown.
  return [
    card(
      `\\kappa_1 ${equalDecimal(one)},\\quad \\kappa_\\infty ${equalDecimal(infinity)}`,
      `\\kappa_2 = \\frac{\\sigma_{\\max}}{\\sigma_{\\min}} ${equalDecimal(two)}`,
    ),
    two > 1e8
      ? nxBox(
          'warn',
          `Número de condición muy grande (≈ ${writeNumber(two, 3).text}): el sistema ${L}x = b está mal condicionado; se pierden unas ${Math.round(Math.log10(two))} cifras en decimales${remedy}.`,
        )
      : nxBox('help', `κ mide cuánto se amplifican los errores relativos al resolver ${L}x = b.`),
  ]
}

/**
 * The flag given to fold is true for up to twelve entries in steps and false from thirteen on, so
 * long eliminations are treated apart from short ones.
 */
function rowSteps(api: MatricesApi, title: string, steps: RowStep[], aug?: number) {
  return fold(`${title}: ${operationCount(steps)}`, steps.length <= 12, rowStepList(api, steps, aug))
}

/**
 * Fields are parsed like matrix cells, so they accept the same notation. Unreadable text gives
 * NaN, and as comparisons with NaN are false, callers that need a valid number must test for it
 * explicitly, as power does with Number.isInteger.
 */
const typedNumber = (text: string) => parseCell(text)?.toNumber() ?? Number.NaN
