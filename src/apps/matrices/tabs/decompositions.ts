/*
 * Shows matrix decompositions as cards of formulas, mostly with a numerical check that multiplies
 * the factors back together. The form picks an entry of a table keyed by operation, and that entry
 * receives the matrix both as field elements and as doubles. LU of an exact matrix and quadratic
 * forms stay in exact arithmetic; the other paths work on the doubles. A quadratic form can also
 * be typed, in which case no matrix is taken from the library.
 */
import {
  type Dense,
  diagonal,
  identity,
  largestDifference,
  largestEntry,
  product,
  transpose,
} from '../../../domain/linear-algebra/dense.ts'
import { householderQR } from '../../../domain/linear-algebra/householder.ts'
import { jacobiEigen, jacobiSVD, pseudoinverse } from '../../../domain/linear-algebra/jacobi.ts'
import { cholesky, luDecompose } from '../../../domain/linear-algebra/lu.ts'
import { realSchur } from '../../../domain/linear-algebra/schur.ts'
import { counted } from '../../../engines/text/wording.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, fold, optionsOf } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import type { FieldMatrix } from '../algebra/field-matrix.ts'
import { matrixLatex } from '../algebra/latex.ts'
import { classifyQuadraticForm, parseQuadraticForm } from '../algebra/quadratic-form.ts'
import { exactLU } from '../algebra/row-reduction.ts'
import { editedLetter, letterOptions } from '../library/library.ts'
import { requireNumericMatrix } from '../library/operand.ts'
import { computeBlock } from '../parts/compute-block.ts'
import { besides, decimalLatex, decimalMatrix, equalTo, listed, stepList, tick } from '../parts/formulas.ts'
import { resultCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'

export function createDecompositionView(api: MatricesApi): NxView {
  const { decomp, mats } = api.state
  // The table is declared further down as a const, so the view can be created only once the module
  // has finished loading.
  const options = optionsOf(DECOMPOSITIONS)
  // The source setting counts only while the operation is the quadratic form; it may still say
  // 'text' after another one is chosen.
  const isTyped = () => decomp.op === 'quad' && decomp.qsrc === 'text'
  return computeBlock(
    api,
    decomp,
    () => [
      { key: 'op', label: 'Descomposición', said: false, type: 'select', options, menu: 'Descomposición' },
      {
        key: 'qsrc',
        label: 'Datos',
        said: false,
        type: 'select',
        options: SOURCES,
        when: decomp.op === 'quad',
      },
      {
        key: 'quad',
        label: 'Q(x)',
        said: false,
        size: 'wide',
        placeholder: '2x^2 + 4xy + 3y^2',
        when: isTyped(),
      },
      {
        key: 'name',
        label: 'Matriz',
        type: 'select',
        options: letterOptions(mats),
        usual: editedLetter(api.state),
        when: !isTyped(),
      },
    ],
    () => {
      // Must come first: a typed form has its own matrix, and the chosen letter plays no part in
      // it.
      if (isTyped()) return quadraticForm(api, parseQuadraticForm(decomp.quad))
      // With no letter chosen, the matrix open in the editor is used, the same one the field
      // offers as its usual value.
      const name = decomp.name || editedLetter(api.state)
      const A = requireNumericMatrix(mats, name)
      return DECOMPOSITIONS[decomp.op].show(api, A, A.toNumbers(), name)
    },
  )
}

const SOURCES = optionsOf({ text: 'Escribir Q(x)', matrix: 'Matriz simétrica' })

interface Decomposition {
  label: string
  /** X is A in doubles, and `name` its letter. */
  show(api: MatricesApi, A: FieldMatrix, X: Dense, name: string): Children
}

const DECOMPOSITIONS: Record<MatricesState['decomp']['op'], Decomposition> = {
  lu: {
    label: 'LU',
    show(api, A, X, name) {
      // Fractions take the exact route; the rest of this method is for decimals, where the rows
      // are pivoted by size.
      if (A.exact) return fractionLU(api, A, name)
      const { P, L, U } = luDecompose(X)
      const [p, l, u] = [besides(name, 'P'), besides(name, 'L'), besides(name, 'U')]
      // P gets an equals sign because a permutation matrix holds just zeros and ones, while L and
      // U are rounded for display and get ≈.
      const latex = listed([`${p} = ${matrixLatex(decimalMatrix(P))}`, ...approximate({ [l]: L, [u]: U })])
      return [
        resultCard(api, `${p}${name} = ${l}${u} (pivoteo parcial)`, latex),
        check(`${p}${name} − ${l}${u}`, product(L, U), product(P, X)),
      ]
    },
  },
  qr: {
    label: 'QR',
    show(api, A, X, name) {
      // Q is the full square factor, as the second check below shows: QᵀQ is held against the
      // identity with as many rows as A.
      const { Q, R } = householderQR(X)
      const [q, r] = [besides(name, 'Q'), besides(name, 'R')]
      return [
        factorCard(api, `${name} = ${q}${r}`, { [q]: Q, [r]: R }),
        check(`${name} − ${q}${r}`, product(Q, R), X),
        check(`${q}ᵀ${q} − I`, product(transpose(Q), Q), identity(A.r)),
        nxBox(
          'help',
          `Reflexiones de Householder (estables); la diagonal de ${r} se toma ≥ 0. Gram-Schmidt exacto está en la pestaña Espacios.`,
        ),
      ]
    },
  },
  chol: {
    label: 'Cholesky',
    show(api, A, X, name) {
      if (!A.square) throw new Error('Cholesky: la matriz debe ser cuadrada.')
      // Runs before any card is built, so a matrix that `cholesky` refuses with an error shows no
      // partial result.
      const L = cholesky(X)
      const l = besides(name, 'L')
      return [
        factorCard(api, `${name} = ${l}${l}ᵀ`, { [l]: L }),
        check(`${name} − ${l}${l}ᵀ`, product(L, transpose(L)), X),
        nxBox('help', `Existe si y solo si ${name} es simétrica definida positiva (todos los pivotes > 0).`),
      ]
    },
  },
  svd: {
    label: 'SVD (valores singulares)',
    show(api, _, X, name) {
      const { U, S, V } = jacobiSVD(X)
      const [u, v] = [besides(name, 'U'), besides(name, 'V')]
      // Only the first value carries σ ≈; the ones after it continue the list.
      const values = S.map((sigma, k) => (k ? '' : '\\sigma \\approx ') + decimalLatex(sigma))
      // The rank counts the singular values that are not exactly 0, so a tiny one that `jacobiSVD`
      // leaves standing still counts.
      const note = `Rango numérico = ${S.filter(Boolean).length}. ‖${name}‖₂ = σ₁; κ₂ = σ₁/σₙ. σᵢ² son los autovalores de ${name}ᵀ${name}.`
      // The reduced form: Σ is the square diagonal matrix made from S, and the same `diagonal(S)`
      // goes into the check.
      return [
        factorCard(api, `${name} = ${u}Σ${v}ᵀ (reducida)`, { [u]: U, '\\Sigma': diagonal(S), [v]: V }),
        resultCard(api, 'Valores singulares', listed(values), { note }),
        check(`${name} − ${u}Σ${v}ᵀ`, product(U, diagonal(S), transpose(V)), X),
      ]
    },
  },
  schur: {
    label: 'Schur',
    show(api, A, X, name) {
      if (!A.square) throw new Error('Schur: la matriz debe ser cuadrada.')
      const { Q, T } = realSchur(X)
      const [q, t] = [besides(name, 'Q'), besides(name, 'T')]
      // T is only nearly triangular, since a real matrix can have complex eigenvalues; each
      // conjugate pair stays together as a 2×2 block.
      return [
        factorCard(api, `${name} = ${q}${t}${q}ᵀ (forma real de Schur)`, { [q]: Q, [t]: T }),
        check(`${name} − ${q}${t}${q}ᵀ`, product(Q, T, transpose(Q)), X),
        nxBox(
          'help',
          `${t} es casi triangular: los bloques 2×2 de su diagonal son pares de autovalores complejos conjugados.`,
        ),
      ]
    },
  },
  spectral: {
    label: 'Espectral (simétrica)',
    show(api, A, X, name) {
      // Symmetry is tested on the field matrix and not on the doubles. It is what guarantees real
      // eigenvalues and an orthonormal basis, so that Qᵀ can stand for the inverse of Q.
      if (!A.isSymmetric()) throw new Error('La descomposición espectral real requiere una matriz simétrica.')
      const { values, vectors: Q } = jacobiEigen(X)
      const q = besides(name, 'Q')
      return [
        factorCard(api, `${name} = ${q}Λ${q}ᵀ`, { [q]: Q, '\\Lambda': diagonal(values) }),
        check(`${name} − ${q}Λ${q}ᵀ`, product(Q, diagonal(values), transpose(Q)), X),
        nxBox(
          'help',
          'Teorema espectral: toda simétrica real se diagonaliza con una base ortonormal de autovectores (versión exacta en Autovalores).',
        ),
      ]
    },
  },
  pinv: {
    label: 'Pseudoinversa',
    show(api, _, X, name) {
      const inverse = pseudoinverse(X)
      const [u, v] = [besides(name, 'U'), besides(name, 'V')]
      return [
        resultCard(api, `Pseudoinversa ${name}⁺ = ${v}Σ⁺${u}ᵀ`, approximate({ [`${name}^{+}`]: inverse }), {
          result: decimalMatrix(inverse),
        }),
        check(`${name}·${name}⁺·${name} − ${name}`, product(X, inverse, X), X),
        nxBox('help', `Da la solución de mínimos cuadrados de norma mínima: x = ${name}⁺b.`),
      ]
    },
  },
  quad: { label: 'Forma cuadrática', show: (api, A, _, name) => quadraticForm(api, { A, name }) },
}

/**
 * Works on field elements throughout, so PA = LU is tested by equality and needs no tolerance,
 * unlike `check`. The outcome picks the colour of the box under the card.
 */
function fractionLU(api: MatricesApi, A: FieldMatrix, name: string): Children {
  const { P, L, U, swaps, singular } = exactLU(A)
  const [p, l, u] = [besides(name, 'P'), besides(name, 'L'), besides(name, 'U')]
  const holds = P.mul(A).eq(L.mul(U))
  const latex = listed(
    Object.entries({ [p]: P, [l]: L, [u]: U }).map(([letter, factor]) => `${letter} ${equalTo(api, factor)}`),
  )
  // The last entry is false for a regular matrix and is filtered out before the remarks are
  // joined.
  const remarks = [
    `Verificación exacta ${p}·${name} = ${l}·${u}: ${tick(holds)}`,
    swaps ? `${counted(swaps, 'intercambio')} de filas` : `sin intercambios (${p} = I)`,
    singular && `${name} es singular (${u} tiene un cero en la diagonal)`,
  ]
  return [
    resultCard(api, `${p}${name} = ${l}${u} (exacta, con fracciones)`, latex, { result: U }),
    nxBox(holds ? 'ok' : 'error', remarks.filter(Boolean).join(' · ')),
    nxBox(
      'help',
      `${l} guarda los multiplicadores de la eliminación; ${u} es la forma escalonada. Con decimales se usa pivoteo parcial (máximo |a|) por estabilidad.`,
    ),
  ]
}

/**
 * Serves both sources. A matrix from the library comes with its letter and without `vars`; a form
 * that brings no name is shown as A. The signs p, q and z come from a diagonalisation by
 * congruence, and they classify the form.
 */
function quadraticForm(
  api: MatricesApi,
  { A, vars, name = 'A' }: { A: FieldMatrix; vars?: string[]; name?: string },
): Children {
  // Signs decide the class, and rounding could turn a zero into a small positive or negative
  // number, so decimals are turned away.
  if (!A.exact) throw new Error('La clasificación exacta necesita entradas racionales.')
  const { signature, kind, sylvester, formLatex, canonical, minors, steps } = classifyQuadraticForm(A, vars)
  const { p, q, z } = signature
  // A diagonal matrix needs no operations, so the matrix itself stands in as the one step and the
  // fold is not empty.
  const told = steps.length ? steps : [{ title: 'La matriz ya es diagonal', latex: matrixLatex(A) }]
  return [
    resultCard(api, 'Forma cuadrática', listed([`Q = ${formLatex}`, `${name} ${equalTo(api, A)}`])),
    nxBox(
      Math.max(p, q) === A.r ? 'ok' : 'help',
      `Signatura (p, q, z) = (${p}, ${q}, ${z}) ⇒ ${kind.toUpperCase()}. ${sylvester}`,
    ),
    resultCard(api, 'Forma diagonal (ley de inercia de Sylvester)', `Q = ${canonical}`, {
      note: 'Cambio de variables por congruencia: los signos de la diagonal no dependen del método (ley de inercia).',
    }),
    resultCard(
      api,
      'Menores principales líderes',
      listed(minors.map((minor, k) => `\\Delta_{${k + 1}} = ${minor.toLatex()}`)),
    ),
    fold('Diagonalización por congruencia', false, stepList(api, told)),
  ]
}

/**
 * The keys of `factors` are the LaTeX names and appear in the order they were written. Two factors
 * under one name would collapse into one.
 */
const approximate = (factors: Record<string, Dense>) =>
  Object.entries(factors).map(([name, X]) => `${name} \\approx ${matrixLatex(decimalMatrix(X))}`)

const factorCard = (api: MatricesApi, title: string, factors: Record<string, Dense>) =>
  resultCard(api, title, listed(approximate(factors)))

/** The error is judged against the size of the matrix. */
function check(label: string, found: Dense, expected: Dense): HTMLElement {
  const error = largestDifference(found, expected)
  const text = `Verificación ${label}: error máximo ${writeNumber(error, 3).text}`
  // With a largest entry of 500 an error up to 5e-7 passes. If the expected matrix is all zeros,
  // the error must be exactly 0.
  return error <= 1e-9 * largestEntry(expected)
    ? nxBox('ok', `${text} ✓`)
    : nxBox('warn', `${text} (revisar: matriz mal condicionada)`)
}
