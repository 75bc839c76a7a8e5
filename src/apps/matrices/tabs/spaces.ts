import type { Children } from '../../../kit/frames/controls.ts'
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
import { letterOptions } from '../library/library.ts'
import { requireNumericMatrix } from '../library/operand.ts'
import { choiceMenu, computeBlock, optionsOf } from '../parts/compute-block.ts'
import { fold, shown, stepList } from '../parts/formulas.ts'
import { resultCard, valueCard } from '../parts/result-card.ts'
import type { MatricesApi, MatricesState } from '../state.ts'
import { leastSquares } from '../systems/solve.ts'

export function createSpacesView(api: MatricesApi): NxView {
  const { spaces, mats } = api.state
  const options = optionsOf(COMPUTATIONS)
  const block = computeBlock(
    api,
    spaces,
    () => {
      const { second } = COMPUTATIONS[spaces.op]
      const isBasis = second === 'basis'
      return [
        { key: 'op', label: 'Cálculo', type: 'select', options },
        {
          key: 'A',
          label: isBasis ? 'Base A (columnas)' : 'Matriz A',
          type: 'select',
          options: letterOptions(mats),
        },
        {
          key: 'B',
          label: isBasis ? 'Base B (columnas)' : 'Vector b',
          type: 'select',
          options: letterOptions(mats, !isBasis),
          when: Boolean(second),
        },
      ]
    },
    () => {
      const { second, show } = COMPUTATIONS[spaces.op]
      const A = requireNumericMatrix(mats, spaces.A)
      if (second === 'vector' && !letterOptions(mats, true).length) {
        throw new Error('Hace falta un vector b: crea en el Editor una matriz de una sola columna.')
      }
      const B = second ? requireNumericMatrix(mats, spaces.B) : A
      if (second === 'vector' && B.r !== A.r) throw new Error(`b debe tener ${A.r} filas (tiene ${B.r}).`)
      return show(api, A, B)
    },
  )
  return {
    ...block,
    menu: () => [choiceMenu(api, 'Espacios: cálculo', options, (op) => Object.assign(spaces, { op }))],
  }
}

interface Computation {
  label: string
  /** What its second operand is, if it has one. */
  second?: 'vector' | 'basis'
  show(api: MatricesApi, A: FieldMatrix, B: FieldMatrix): Children
}

const COMPUTATIONS: Record<MatricesState['spaces']['op'], Computation> = {
  fund: { label: 'Núcleo, imagen y bases', show: subspaces },
  indep: {
    label: 'Independencia lineal',
    show(api, A) {
      const { relation, text } = independenceTest(A)
      if (!relation) return nxBox('ok', text)
      const latex = `${combinationLatex(
        relation,
        relation.map((_, k) => `v_{${k + 1}}`),
      )} = 0`
      const note = 'Coeficientes: un vector del núcleo de la matriz cuyas columnas son los vectores.'
      return [nxBox('warn', text), resultCard(api, 'Relación de dependencia', latex, { note })]
    },
  },
  gs: { label: 'Gram-Schmidt', show: orthogonalBases },
  coords: {
    label: 'Coordenadas en una base',
    second: 'vector',
    show: (api, A, b) =>
      valueCard(api, 'Coordenadas en la base A', '[b]_A = A^{-1}b', coordinatesInBasis(A, b), {
        note: 'b = x₁·a₁ + x₂·a₂ + … con aₖ las columnas de A.',
      }),
  },
  basis: {
    label: 'Cambio de base',
    second: 'basis',
    show: (api, A, B) =>
      valueCard(
        api,
        'Matriz de cambio de base de A a B',
        'P_{B\\leftarrow A} = B^{-1}A',
        changeOfBasis(A, B),
        {
          note: 'Sus columnas son las coordenadas en la base B de los vectores de A: [v]_B = P·[v]_A.',
        },
      ),
  },
  proj: {
    label: 'Proyección ortogonal',
    second: 'vector',
    show(api, A, b) {
      const { p, steps } = projectionOnto(A, b)
      return [valueCard(api, 'Proyección ortogonal', 'p', p), stepList(api, steps)]
    },
  },
  ls: {
    label: 'Mínimos cuadrados',
    second: 'vector',
    show(api, A, b) {
      const { x, steps } = leastSquares(A, b)
      return [
        valueCard(api, 'Solución de mínimos cuadrados', '\\hat{x}', x),
        stepList(api, steps),
        nxBox('help', 'x̂ minimiza ‖Ax − b‖: el residuo es ortogonal a las columnas de A (Aᵀr = 0).'),
      ]
    },
  },
}

function subspaces(api: MatricesApi, A: FieldMatrix): Children {
  const { R, pivots, nul, col, row, leftNul } = fundamentalSubspaces(A)
  const span = (title: string, name: string, basis: readonly Vector[], note?: string) => {
    const vectors = basis.map((vector) => shown(api, FieldMatrix.col(vector))).join(', ')
    const set = vectors ? `\\left\\{${vectors}\\right\\}` : '\\{\\,\\}'
    return resultCard(
      api,
      title,
      [`${name} = \\operatorname{gen}${set},`, `\\dim ${name} = ${basis.length}`],
      { note },
    )
  }
  return [
    valueCard(api, 'Forma escalonada reducida', '\\operatorname{rref}(A)', R, {
      note: `Columnas pivote: ${pivots.map((column) => column + 1).join(', ') || 'ninguna'}.`,
    }),
    span(
      'Núcleo N(A) = {x : Ax = 0}',
      'N(A)',
      nul,
      'Una dirección por cada variable libre de la escalonada reducida.',
    ),
    span(
      'Imagen = espacio columna C(A)',
      'C(A)',
      col,
      'Base: las columnas de A (originales) que tienen pivote.',
    ),
    span('Espacio fila F(A)', 'F(A)', row, 'Base: las filas no nulas de la escalonada reducida.'),
    span('Núcleo de Aᵀ (complemento ortogonal de C(A))', 'N(A^{T})', leftNul),
    nxBox(
      'ok',
      `Teorema de la dimensión: rango + nulidad = ${col.length} + ${nul.length} = ${A.c} = número de columnas ✓`,
    ),
  ]
}

function orthogonalBases(api: MatricesApi, A: FieldMatrix): Children {
  const { U, steps, dependent } = gramSchmidt(A)
  const basis = U.length ? FieldMatrix.fromCols(U) : undefined
  return [
    basis
      ? resultCard(api, 'Base ortogonal (columnas uₖ)', shown(api, basis), { result: basis })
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
