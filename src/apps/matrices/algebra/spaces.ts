import {
  ApproxNumber,
  ExactFraction,
  fractionOne,
  fractionZero,
  type Scalar,
  sqrtFraction,
  sqrtLatex,
} from '../../../engines/exact/fraction.ts'
import { eliminate, type Position } from './elimination.ts'
import { FieldMatrix } from './field-matrix.ts'
import { alignedLatex, columnLatex, type ExplainedStep, linesLatex, matrixLatex, sumLatex } from './latex.ts'
import { refuseOversize } from './size.ts'
import { innerProduct, isExact, isZeroVector, plusMultiple, type Vector } from './vectors.ts'

/** One vector for each column without a pivot. */
export function nullSpaceBasis(A: FieldMatrix): Vector[] {
  const { rows, pivots } = eliminate(A.a, { mode: 'gj' })
  return freeDirections(rows, pivots, A.c).map(({ direction }) => direction)
}

/** For each free one of the first `n` columns of a reduced form: how all unknowns move when that one grows by 1. */
export function freeDirections(reduced: readonly Vector[], pivots: readonly Position[], n: number) {
  const rowOf = new Map(pivots.map(([row, column]) => [column, reduced[row]!]))
  const columns = [...Array(n).keys()]
  return columns
    .filter((column) => !rowOf.has(column))
    .map((free) => ({
      free,
      direction: columns.map(
        (j): Scalar => (j === free ? fractionOne : (rowOf.get(j)?.[free]?.neg() ?? fractionZero)),
      ),
    }))
}

export function fundamentalSubspaces(A: FieldMatrix) {
  const { rows, pivots } = eliminate(A.a, { mode: 'gj' })
  return {
    R: new FieldMatrix(rows),
    pivots: pivots.map(([, column]) => column),
    nul: nullSpaceBasis(A),
    col: pivots.map(([, column]) => A.colAt(column)),
    row: rows.slice(0, pivots.length),
    leftNul: nullSpaceBasis(A.T()),
  }
}

/** Whether the columns are independent; if not, `relation` holds the coefficients of a combination that is 0. */
export function independenceTest(A: FieldMatrix): { relation?: Vector; text: string } {
  const kernel = nullSpaceBasis(A)
  const rank = A.c - kernel.length
  if (!kernel.length) {
    return {
      text: `rango = ${rank} = número de vectores: son LINEALMENTE INDEPENDIENTES (la única combinación nula es la trivial).`,
    }
  }
  const crowded = A.c > A.r ? ` (En ℝ^${A.r} no puede haber más de ${A.r} vectores independientes.)` : ''
  return {
    relation: kernel[0],
    text: `rango = ${rank} < ${A.c} vectores: son LINEALMENTE DEPENDIENTES.${crowded}`,
  }
}

/** `U` are the orthogonal vectors; `dependent` the places of the columns that added nothing. */
export function gramSchmidt(A: FieldMatrix) {
  const U: Vector[] = []
  const dependent: number[] = []
  const steps = A.cols().map((v, t): ExplainedStep => {
    const name = `v_{${t + 1}}`
    const title = `Vector v${t + 1}`
    const along = U.map((u) => innerProduct(v, u).div(innerProduct(u, u)))
    const rest = U.reduce<Vector>((w, u, i) => plusMultiple(w, along[i]!.neg(), u), v)
    refuseOversize(rest)
    // What rounding leaves of a dependent vector points anywhere: for decimals the rank decides.
    if (A.exact ? isZeroVector(rest) : A.colsSlice(0, t + 1).rank() === U.length) {
      dependent.push(t)
      const latex = linesLatex([
        `${name} - \\operatorname{proy}(${name}) = 0`,
        `\\Rightarrow ${name}\\text{ depende de los anteriores: se descarta}`,
      ])
      return { title, latex }
    }
    U.push(rest)
    const u = (i: number) => `u_{${i + 1}}`
    const difference = sumLatex([[fractionOne, name], ...along.map((c, i) => [c.neg(), u(i)] as const)])
    const latex = linesLatex([
      ...along.map(
        (c, i) =>
          `\\frac{\\langle ${name},${u(i)}\\rangle}{\\langle ${u(i)},${u(i)}\\rangle} = ${c.toLatex()}`,
      ),
      `${u(along.length)} = ${difference} = ${columnLatex(rest)}`,
    ])
    return { title, latex }
  })
  const norms = U.map((u, k) => `\\lVert u_{${k + 1}}\\rVert = ${lengthLatex(u)}`)
  if (U.length) steps.push({ title: 'Normas', latex: alignedLatex(norms) })
  return { U, steps, dependent }
}

/** ‖v‖, as a root when v is exact. */
export function lengthLatex(v: Vector): string {
  const square = innerProduct(v, v)
  return square instanceof ExactFraction ? sqrtLatex(sqrtFraction(square)) : decimalLength(v).toLatex()
}

/** The entries of v/‖v‖, with the roots in the numerators. */
export function unitVectorLatex(v: Vector): string[] {
  if (!isExact(v)) return v.map((entry) => entry.div(decimalLength(v)).toLatex())
  const { coef, rad } = sqrtFraction(ExactFraction.from(innerProduct(v, v)))
  return v.map((entry) => sqrtLatex({ coef: entry.div(coef.mul(rad)), rad }))
}

/** The orthogonal projection of the column b on the column space of A. */
export function projectionOnto(A: FieldMatrix, b: FieldMatrix): { p: FieldMatrix; steps: ExplainedStep[] } {
  const { col } = fundamentalSubspaces(A)
  if (!col.length) throw new Error('El espacio columna es {0}: la proyección es el vector nulo.')
  const Q = FieldMatrix.fromCols(col)
  const P = Q.mul(Q.T().mul(Q).inverse()).mul(Q.T())
  const p = P.mul(b)
  const e = b.sub(p)
  const steps = [
    { title: 'Base del espacio columna (columnas pivote)', latex: `Q = ${matrixLatex(Q)}` },
    { title: 'Matriz de proyección', latex: `P = Q\\left(Q^{T}Q\\right)^{-1}Q^{T} = ${matrixLatex(P)}` },
    {
      title: 'Proyección y componente ortogonal',
      latex: `p = Pb = ${matrixLatex(p)},\\qquad e = b - p = ${matrixLatex(e)}`,
    },
    { title: 'Comprobación', latex: `Q^{T}e = ${matrixLatex(Q.T().mul(e))}` },
  ]
  return { p, steps }
}

export const coordinatesInBasis = (A: FieldMatrix, b: FieldMatrix) => A.inverse().mul(b)

/** M⁻¹L, which turns coordinates in the basis L into coordinates in the basis M; both under the names that they have in refusals. */
export function changeOfBasis([L, A]: [string, FieldMatrix], [M, B]: [string, FieldMatrix]): FieldMatrix {
  for (const [name, basis] of [
    [L, A],
    [M, B],
  ] as const) {
    if (!basis.square || basis.rank() < basis.r) {
      throw new Error(
        `La base ${name} no es válida: sus columnas deben formar una matriz cuadrada invertible.`,
      )
    }
  }
  if (A.r !== B.r) throw new Error(`Las dos bases deben tener el mismo tamaño (${A.size} y ${B.size}).`)
  return B.inverse().mul(A)
}

const decimalLength = (v: Vector) => new ApproxNumber(Math.hypot(...v.map((entry) => entry.toNumber())))
