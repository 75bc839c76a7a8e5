/*
 * Solves Ax = b and words the working as Spanish text and LaTeX. Elimination on [A | b] is the
 * base: it settles how many solutions there are and yields one particular solution plus a
 * direction for each free unknown. Least squares hands its normal equations to that same
 * elimination, while Cramer's rule works from determinants alone. A separate check puts a vector
 * back into the equations. Nothing is kept between calls.
 */
import { fractionZero } from '../../../engines/exact/fraction.ts'
import { counted } from '../../../engines/text/wording.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import {
  columnLatex,
  defaultVariables,
  determinantLatex,
  type ExplainedStep,
  linesLatex,
  matrixLatex,
  sumLatex,
} from '../algebra/latex.ts'
import { type RowStep, rowReduce } from '../algebra/row-reduction.ts'
import { freeDirections } from '../algebra/spaces.ts'
import { innerProduct, type Vector } from '../algebra/vectors.ts'

/** One solution, infinitely many, or none. */
export type SystemType = 'SCD' | 'SCI' | 'SI'

export interface SystemSolution {
  type: SystemType
  /** Why, by the theorem of Rouché and Frobenius. */
  rouche: string
  /** Gauss-Jordan on [A | b]. */
  steps: RowStep[]
  /** The solution with every parameter 0. */
  particular?: Vector
  /** The solutions as a vector with its parameters, or why there is none. */
  latex: string
  /** Each unknown in terms of the parameters. */
  perVar: string[]
}

export function solveLinearSystem(
  A: FieldMatrix,
  b: FieldMatrix,
  vars = defaultVariables(A.c),
): SystemSolution {
  if (b.c !== 1 || b.r !== A.r) throw new Error(`b debe ser un vector columna de ${A.r} filas.`)
  const n = A.c
  // Pivots are sought in the first n columns only, so `rank` is the rank of A and column n, which
  // holds b, can't become a pivot column.
  const { steps, result, pivots, rank } = rowReduce(A.augment(b), { mode: 'gj', pivotCols: n })
  // Rows from `rank` on are zero in all the unknowns, so a right side left there reads 0 = c with
  // c not zero.
  const absurd = result.a.findIndex((row, i) => i >= rank && !row[n]!.isZero())
  if (absurd >= 0) {
    return {
      type: 'SI',
      rouche: `rango(A) = ${rank} ≠ rango(A|b) = ${rank + 1}: el sistema es INCOMPATIBLE (no tiene solución).`,
      steps,
      latex: `\\text{Fila } ${absurd + 1}:\\ 0 = ${result.get(absurd, n).toLatex()}\\ \\Rightarrow\\ \\text{absurdo}`,
      perVar: [],
    }
  }
  const values = new Map(pivots.map(([row, column]) => [column, result.get(row, n)]))
  // A column without a pivot is a free unknown and is set to 0; a pivot unknown then equals the
  // right side of its row. For x + y = 1, 2x + 2y = 2 this gives (1, 0), and the direction (-1, 1)
  // supplies the rest.
  const particular = vars.map((_, j) => values.get(j) ?? fractionZero)
  const directions = freeDirections(result.a, pivots, n).map(({ direction }) => direction)
  // Up to three parameters get λ, μ, ν; with four or more they are all numbered λ₁, λ₂ and so on,
  // because the short list would run out.
  const params = directions.map((_, k) =>
    directions.length <= 3 ? ['\\lambda', '\\mu', '\\nu'][k]! : `\\lambda_{${k + 1}}`,
  )
  const moves = directions.map((direction, k) => ` + ${params[k]}${columnLatex(direction)}`).join('')
  const ranks = `rango(A) = rango(A|b) = ${rank}`
  return {
    type: rank === n ? 'SCD' : 'SCI',
    rouche:
      rank === n
        ? `${ranks} = n.º de incógnitas: COMPATIBLE DETERMINADO (solución única).`
        : `${ranks} < ${counted(n, 'incógnita')}: COMPATIBLE INDETERMINADO (infinitas soluciones, ${counted(n - rank, 'parámetro')}).`,
    steps,
    particular,
    latex: columnLatex(particular) + (moves && `${moves},\\quad ${params.join(', ')} \\in \\mathbb{R}`),
    perVar: vars.map(
      (name, j) =>
        `${name} = ${sumLatex([[particular[j]!, ''], ...directions.map((direction, k) => [direction[j]!, params[k]!] as const)])}`,
    ),
  }
}

/** Without a `solution`, `message` says why the rule does not apply. */
export function cramerSolve(
  A: FieldMatrix,
  b: FieldMatrix,
  vars = defaultVariables(A.c),
): { solution?: Vector; steps: ExplainedStep[]; message?: string } {
  if (!A.square) return { steps: [], message: 'Cramer exige una matriz de coeficientes cuadrada.' }
  const det = A.det()
  const steps = [
    { title: 'Determinante del sistema', latex: `\\Delta = ${determinantLatex(A)} = ${det.toLatex()}` },
  ]
  if (det.isZero()) {
    const message = 'Δ = 0: Cramer no se puede aplicar (el sistema es incompatible o indeterminado).'
    return { steps, message }
  }
  // Each pass also appends its working to `steps`, so the steps follow the order of the unknowns
  // after the determinant of the system.
  const solution = vars.map((name, s) => {
    const replaced = A.map((cell, i, j) => (j === s ? b.get(i, 0) : cell))
    const top = replaced.det()
    const value = top.div(det)
    const delta = `\\Delta_{${s + 1}}`
    steps.push({
      title: `Incógnita ${plainName(name)}: se reemplaza la columna ${s + 1} por b`,
      latex: linesLatex([
        `${delta} = ${determinantLatex(replaced)} = ${top.toLatex()}`,
        `${name} = \\frac{${delta}}{\\Delta} = \\frac{${top.toLatex()}}{${det.toLatex()}} = ${value.toLatex()}`,
      ]),
    })
    return value
  })
  return { solution, steps }
}

/** By the normal equations of Lx = b. Of infinitely many solutions, `x` is the one with every parameter 0. */
export function leastSquares(
  A: FieldMatrix,
  b: FieldMatrix,
  L = 'A',
): { x: FieldMatrix; steps: ExplainedStep[] } {
  const [AtA, Atb] = [A.T().mul(A), A.T().mul(b)]
  // AᵀA can be singular when the columns of A are dependent; the elimination copes with that,
  // where Cramer's rule would not.
  const { type, particular, latex } = solveLinearSystem(AtA, Atb)
  // Normal equations are consistent in exact arithmetic whatever A and b are, so a missing
  // solution here can only come from rounding.
  if (!particular) throw new Error('Con estos decimales las ecuaciones normales pierden demasiadas cifras.')
  const x = FieldMatrix.col(particular)
  const residual = b.sub(A.mul(x)).colAt(0)
  const steps = [
    {
      title: 'Ecuaciones normales',
      latex: linesLatex([
        `${L}^{T}${L}\\,\\hat{x} = ${L}^{T}b`,
        `${matrixLatex(AtA)}\\hat{x} = ${matrixLatex(Atb)}`,
      ]),
    },
    {
      title: `Solución (${type === 'SCD' ? 'única' : `infinitas: ${L}ᵀ${L} singular`})`,
      latex: `\\hat{x} = ${latex}`,
    },
    {
      title: 'Residuo',
      latex: `r = b - ${L}\\hat{x} = ${columnLatex(residual)},\\qquad \\lVert r\\rVert^{2} = ${innerProduct(residual, residual).toLatex()}`,
    },
  ]
  return { x, steps }
}

/** Whether Ax = b. In decimals each equation is judged against its own terms. */
export function isSolution(A: FieldMatrix, b: FieldMatrix, x: Vector): boolean {
  const sizes = (v: Vector) => v.map((entry) => entry.abs())
  return A.a.every((row, i) => {
    // Adds up the absolute sizes of everything in the equation. The difference Ax - b is then
    // added to that sum and must leave it equal, so with fractions it has to be 0. For 2x + 5y =
    // 19 at (2, 3.001) the sum is 38.005 and the difference 0.005.
    const terms = innerProduct(sizes(row), sizes(x)).add(b.get(i, 0).abs())
    return terms.add(innerProduct(row, x).sub(b.get(i, 0))).eq(terms)
  })
}

/** An unknown's name for a title: x1 for x₁. */
export const plainName = (latex: string) => latex.replace(/[_{}]/g, '')
