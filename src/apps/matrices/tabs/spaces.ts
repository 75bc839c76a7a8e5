/*
 * Builds the tab that runs one computation on a matrix, alone or with a vector or a second basis.
 * The computation chosen in the state indexes a table, whose entry says what second operand is
 * needed and how the result is drawn. That entry drives both the form fields and the run, so the
 * two agree on which operands count. On a run, letters are resolved to numeric operands, handed to
 * the entry's `show`, and the algebra results come back as cards, boxes and steps. A missing
 * vector is reported by throwing.
 */
import { type Children, fold, optionsOf } from '../../../kit/frames/controls.ts'
import { type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { columnsLatex, combinationLatex } from '../algebra/latex.ts'
import {
  changeOfBasis,
  coordinatesInBasis,
  fundamentalSubspaces,
  gramSchmidt,
  independenceTest,
  projectionOnto,
  unitVectorLatex,
} from '../algebra/spaces.ts'
import type { Vector } from '../algebra/vectors.ts'
import { columnOptions, editedLetter, letterOptions, lettersOf } from '../library/library.ts'
import { loadColumn, numbersOf, requireNumericMatrix } from '../library/operand.ts'
import { computeBlock } from '../parts/compute-block.ts'
import { shown, stepList } from '../parts/formulas.ts'
import { resultCard, valueCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'
import { leastSquares } from '../systems/solve.ts'

export function createSpacesView(api: MatricesApi): NxView {
  const { spaces, mats } = api.state
  const options = optionsOf(COMPUTATIONS)
  /** The matrix and the vector or second basis, where none were chosen: one of them is what was edited last. */
  function usual(): [A: string, B: string] {
    // The edited matrix takes the role it fits. With A square and B a single column, editing B
    // gives [A, B], and editing A gives [A, B] too, since B is then the first column available.
    // For a computation without a vector, the edited letter goes first and the first letter of the
    // library second, so both can be the same matrix.
    const cur = editedLetter(api.state)
    const [first = cur] = lettersOf(mats)
    if (COMPUTATIONS[spaces.op].second !== 'vector') return [cur, first]
    const vectors = columnOptions(mats).map(([letter]) => letter)
    // With no one-column matrix in the library there is no letter to offer for b, and the run
    // turns that into its error message.
    return vectors.includes(cur) ? [first, cur] : [cur, vectors[0] ?? '']
  }
  return computeBlock(
    api,
    spaces,
    () => {
      const { second } = COMPUTATIONS[spaces.op]
      // A second basis and a vector are kept under different keys, `B` and `b`; `when` makes at
      // most one of the two fields apply, and neither for a computation that works on one matrix.
      const isBasis = second === 'basis'
      return [
        { key: 'op', label: 'Cálculo', said: false, type: 'select', options, menu: 'Espacios: cálculo' },
        {
          key: 'A',
          label: isBasis ? 'Base de partida (columnas)' : 'Matriz',
          type: 'select',
          options: letterOptions(mats),
          usual: usual()[0],
        },
        {
          key: 'B',
          label: 'Base de llegada (columnas)',
          type: 'select',
          options: letterOptions(mats),
          usual: usual()[1],
          when: isBasis,
        },
        {
          key: 'b',
          label: 'Vector b',
          said: 'b',
          type: 'select',
          options: columnOptions(mats, spaces.b),
          usual: usual()[1],
          when: second === 'vector',
        },
      ]
    },
    () => {
      const { second, show } = COMPUTATIONS[spaces.op]
      const [usualA, usualB] = usual()
      // A letter chosen in the form wins; otherwise the same default that the field shows is
      // computed again here, so the run and the form agree.
      const L = spaces.A || usualA
      const M = (second === 'vector' ? spaces.b : spaces.B) || usualB
      // A is read before the vector because its row count is passed on when the column for b is
      // loaded.
      const A = requireNumericMatrix(mats, L)
      if (second === 'vector' && !M) {
        throw new Error('Hace falta un vector b: crea en el Editor una matriz de una sola columna.')
      }
      // Three cases: a vector is loaded as a column against the A.r rows of A, a basis as a
      // numeric matrix, and without a second operand A itself fills the place. The computations of
      // that last kind ignore the parameter, so `show` can have one signature.
      const B =
        second === 'vector' ? numbersOf(loadColumn(mats, M, A.r)) : second ? requireNumericMatrix(mats, M) : A
      return show(api, A, B, L, M)
    },
  )
}

interface Computation {
  label: string
  /** What its second operand is, if it has one. */
  second?: 'vector' | 'basis'
  /** `L` and `M` are the letters of the two. */
  show(api: MatricesApi, A: FieldMatrix, B: FieldMatrix, L: string, M: string): Children
}

/**
 * Keyed by the type of the `op` state, so a new computation there does not compile until it has an
 * entry here. The select's options are built from the same table.
 */
const COMPUTATIONS: Record<MatricesState['spaces']['op'], Computation> = {
  fund: { label: 'Núcleo, imagen y bases', show: subspaces },
  indep: {
    label: 'Independencia lineal',
    show(api, A, _, L) {
      const { relation, text } = independenceTest(A)
      const verdict = `Columnas de ${L}: ${text}`
      // No relation means that the columns are independent, and the verdict is then the whole
      // answer.
      if (!relation) return nxBox('ok', verdict)
      // Each coefficient is paired with a name by position, counted from 1: a relation with three
      // coefficients is written over v_{1}, v_{2} and v_{3}, and set equal to 0.
      const latex = `${combinationLatex(
        relation,
        relation.map((_, k) => `v_{${k + 1}}`),
      )} = 0`
      const note = 'Coeficientes: un vector del núcleo de la matriz cuyas columnas son los vectores.'
      return [nxBox('warn', verdict), resultCard(api, 'Relación de dependencia', latex, { note })]
    },
  },
  gs: { label: 'Gram-Schmidt', show: orthogonalBases },
  coords: {
    label: 'Coordenadas en una base',
    second: 'vector',
    show: (api, A, b, L, M) =>
      valueCard(
        api,
        `Coordenadas de b = ${M} en la base ${L}`,
        `[b]_{${L}} = ${L}^{-1}b`,
        coordinatesInBasis(A, b),
        {
          note: `b = x₁·v₁ + x₂·v₂ + … con vₖ las columnas de ${L}.`,
        },
      ),
  },
  basis: {
    label: 'Cambio de base',
    second: 'basis',
    // Each basis travels with its letter. The product M⁻¹L takes coordinates in L to coordinates
    // in M: L turns them into the vector itself, and M⁻¹ reads that vector in the other basis.
    show: (api, A, B, L, M) =>
      valueCard(
        api,
        `Matriz de cambio de base de ${L} a ${M}`,
        `P_{${M}\\leftarrow ${L}} = ${M}^{-1}${L}`,
        changeOfBasis([L, A], [M, B]),
        {
          note: `Sus columnas son las coordenadas en la base ${M} de los vectores de ${L}.`,
        },
      ),
  },
  proj: {
    label: 'Proyección ortogonal',
    second: 'vector',
    show(api, A, b, L, M) {
      const { p, steps } = projectionOnto(A, b)
      return [valueCard(api, `Proyección de b = ${M} sobre C(${L})`, 'p', p), stepList(api, steps)]
    },
  },
  ls: {
    label: 'Mínimos cuadrados',
    second: 'vector',
    show(api, A, b, L, M) {
      const { x, steps } = leastSquares(A, b, L)
      return [
        valueCard(api, `Mínimos cuadrados: ${L}x ≈ b = ${M}`, '\\hat{x}', x),
        stepList(api, steps),
        nxBox('help', `x̂ minimiza ‖${L}x − b‖: el residuo es ortogonal a las columnas de ${L} (${L}ᵀr = 0).`),
      ]
    },
  },
}

/**
 * Shows the reduced form first, because the notes on the later bases refer to its pivots, free
 * variables and nonzero rows. The bases all come from one call, so their dimensions belong to the
 * same elimination.
 */
function subspaces(api: MatricesApi, A: FieldMatrix, _: FieldMatrix, L: string): Children {
  const { R, pivots, nul, col, row, leftNul } = fundamentalSubspaces(A)
  const span = (title: string, name: string, basis: readonly Vector[], note?: string) => {
    const vectors = basis.map((vector) => shown(api, FieldMatrix.col(vector))).join(', ')
    // An empty basis joins to nothing, and the space is then written as {0} with dimension 0
    // instead of as a span of no vectors.
    const space = vectors ? `\\operatorname{gen}\\left\\{${vectors}\\right\\}` : '\\{0\\}'
    return resultCard(api, title, [`${name} = ${space},`, `\\dim ${name} = ${basis.length}`], { note })
  }
  // Pivots are indices from 0 and are shown from 1: [0, 2] reads "1, 3". The closing box takes the
  // rank from the size of the column basis and the nullity from that of the kernel; with those
  // pivots and 3 columns it reads 2 + 1 = 3.
  return [
    valueCard(api, 'Forma escalonada reducida', `\\operatorname{rref}(${L})`, R, {
      note: `Columnas pivote: ${pivots.map((column) => column + 1).join(', ') || 'ninguna'}.`,
    }),
    span(
      `Núcleo N(${L}) = {x : ${L}x = 0}`,
      `N(${L})`,
      nul,
      'Una dirección por cada variable libre de la escalonada reducida.',
    ),
    span(
      `Imagen = espacio columna C(${L})`,
      `C(${L})`,
      col,
      `Base: las columnas de ${L} (originales) que tienen pivote.`,
    ),
    span(`Espacio fila F(${L})`, `F(${L})`, row, 'Base: las filas no nulas de la escalonada reducida.'),
    span(`Núcleo de ${L}ᵀ (complemento ortogonal de C(${L}))`, `N(${L}^{T})`, leftNul),
    nxBox(
      'ok',
      `Teorema de la dimensión: rango + nulidad = ${col.length} + ${nul.length} = ${A.c} = número de columnas ✓`,
    ),
  ]
}

function orthogonalBases(api: MatricesApi, A: FieldMatrix, _: FieldMatrix, L: string): Children {
  const { U, steps, dependent } = gramSchmidt(A)
  // When every column is zero, no orthogonal vector is left and there is no matrix to build. The
  // error box then takes the place of the first card, and the orthonormal card is skipped, so no
  // vector of norm 0 is divided by its norm.
  const basis = U.length ? FieldMatrix.fromCols(U) : undefined
  return [
    basis
      ? resultCard(api, `Base ortogonal de C(${L}) (columnas uₖ)`, shown(api, basis), { result: basis })
      : nxBox('error', 'Todos los vectores son nulos.'),
    basis && resultCard(api, 'Base ortonormal (columnas eₖ = uₖ/‖uₖ‖)', columnsLatex(U.map(unitVectorLatex))),
    dependent.length > 0 &&
      nxBox(
        'warn',
        `Los vectores ${dependent.map((k) => k + 1).join(', ')} dependen de los anteriores y se descartaron.`,
      ),
    fold('Pasos de Gram-Schmidt', true, stepList(api, steps)),
  ]
}
