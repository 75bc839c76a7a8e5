/*
 * Computes determinants, cofactors and inverses together with the LaTeX steps that explain them.
 * Reduction and the rule of Sarrus each work out a value of their own, while the cofactor methods
 * build on one another: minors get their signs, are transposed, and are divided by the determinant
 * to give the inverse. Rows and columns are counted from 0 in the code and from 1 in the text
 * shown.
 */
import { fractionOne, fractionZero, type Scalar } from '../../../engines/exact/fraction.ts'
import { counted } from '../../../engines/text/wording.ts'
import { type FieldMatrix, triangularDeterminant } from './field-matrix.ts'
import {
  bracketed,
  determinantLatex,
  type ExplainedStep,
  factorLatex,
  linesLatex,
  matrixLatex,
  productLatex,
} from './latex.ts'
import { rowReduce } from './row-reduction.ts'
import { digitsOf, MOST_DIGITS, refuseDigits } from './size.ts'
import { productOf, sumOf } from './vectors.ts'

/** `work` is the product that gives the value; a singular matrix has none. */
export function determinantByReduction(A: FieldMatrix) {
  A.requireSquare('El determinante')
  const { steps, result, rank, swaps } = rowReduce(A)
  // This case must leave first: `triangularDeterminant` throws on a product of 0, which it takes
  // for a value lost to rounding.
  if (rank < A.r) {
    const text = `Al reducir aparece una fila de ceros (rango ${rank} < ${A.r}): el determinante es 0.`
    return { value: fractionZero, steps, work: '', text }
  }
  // Only the written product is made here. With diagonal 2, 3 and one swap the work shows a minus
  // before the brackets and the value is -6; after two swaps the brackets stay and the minus goes.
  const product = productLatex(result.diagonal())
  return {
    value: triangularDeterminant(result.diagonal(), swaps),
    steps,
    work: (swaps % 2 ? '-' : '') + (swaps ? bracketed(product) : product),
    text: `Las sumas de un múltiplo de una fila a otra no cambian el determinante; cada intercambio lo cambia de signo (${counted(swaps, 'intercambio')}). El determinante de la triangular es el producto de su diagonal.`,
  }
}

/**
 * Expects a 2×2 matrix. The value comes from `det`, and the work just writes it out: for 1 2; 3 4
 * it shows 1·4 and 2·3, whose difference is -2.
 */
export function determinant2x2(A: FieldMatrix): { value: Scalar; work: string } {
  const [down, up] = [A.diagonal(), [A.get(0, 1), A.get(1, 0)]]
  return { value: A.det(), work: `ad - bc = ${productLatex(down)} - ${productLatex(up)}` }
}

export function sarrusDeterminant(A: FieldMatrix, L = 'A'): { value: Scalar; steps: ExplainedStep[] } {
  if (A.size !== '3×3') throw new Error('La regla de Sarrus solo vale para matrices 3×3.')
  const diagonals = (columns: string[]) => {
    // Each string lists the column to take in rows 0, 1 and 2: '120' stands for the entries (0,1),
    // (1,2) and (2,0).
    const factors = columns.map((line) => [...line].map((j, i) => A.get(i, Number(j))))
    const products = factors.map(productOf)
    const sum = sumOf(products)
    const added = `= ${products.map(factorLatex).join(' + ')} = ${sum.toLatex()}`
    return { sum, latex: linesLatex([factors.map(productLatex).join(' + '), added]) }
  }
  // The first three strings are the even permutations of the columns and the last three the odd
  // ones, which is why the second sum is subtracted.
  const [plus, minus] = [diagonals(['012', '120', '201']), diagonals(['210', '021', '102'])]
  const value = plus.sum.sub(minus.sum)
  const steps = [
    {
      title: 'Se repiten las dos primeras columnas a la derecha',
      latex: matrixLatex(A.augment(A.colsSlice(0, 2)), { bracket: 'v', aug: 3 }),
    },
    { title: 'Diagonales principales (suman)', latex: plus.latex },
    { title: 'Diagonales secundarias (restan)', latex: minus.latex },
    {
      title: 'Determinante',
      latex: `\\det ${L} = ${plus.sum.toLatex()} - ${factorLatex(minus.sum)} = ${value.toLatex()}`,
    },
  ]
  return { value, steps }
}

/** Along the row or column `k`, counted from 0. */
export function cofactorExpansion(A: FieldMatrix, along: 'row' | 'col', k: number, L = 'A') {
  A.requireSquare('El determinante')
  const isRow = along === 'row'
  // Without this check an index outside the matrix would fail later, with no sentence fit to show.
  if (!Number.isInteger(k) || k < 0 || k >= A.r) {
    throw new Error(`${isRow ? 'Fila' : 'Columna'} fuera de rango (1 a ${A.r}).`)
  }
  // The rows serve only to count places, which works along a column too because the matrix is
  // square. Minors are computed for zero entries as well; the steps merely leave them out.
  const terms = A.a.map((_, place) => {
    const [i, j] = isRow ? [k, place] : [place, k]
    const M = minor(A, i, j)
    // From 10×10 on a comma parts the two numbers, or 111 could mean row 1, column 11 or row 11,
    // column 1.
    const index = `_{${i + 1}${A.r > 9 ? ',' : ''}${j + 1}}`
    return { i, j, index, entry: A.get(i, j), M, C: signed(M, i, j) }
  })
  const value = sumOf(terms.map(({ entry, C }) => entry.mul(C)))
  // Zero entries are left out of the written sum. If none remain, the last step shows the value
  // alone.
  const products = terms
    .filter(({ entry }) => !entry.isZero())
    .map(({ entry, C }) => productLatex([entry, C]))
  const steps: ExplainedStep[] = [
    {
      title: `Desarrollo por la ${isRow ? 'fila' : 'columna'} ${k + 1}`,
      latex: linesLatex([
        `\\det ${L} = \\sum_{${isRow ? 'j' : 'i'}} a_{ij}C_{ij}, \\qquad C_{ij} = (-1)^{i+j}M_{ij}`,
        `\\det ${L} = ${terms.map(({ entry, index }) => `${factorLatex(entry)}\\,C${index}`).join(' + ')}`,
      ]),
    },
    ...terms.map(({ i, j, index, entry, M, C }) =>
      entry.isZero()
        ? {
            title: `Término (${i + 1}, ${j + 1})`,
            latex: `a${index} = 0 \\Rightarrow \\text{no hace falta su menor}`,
          }
        : {
            title: `Menor y cofactor (${i + 1}, ${j + 1})`,
            latex: linesLatex([
              `M${index} = ${A.r > 1 ? `${determinantLatex(A.minorMat(i, j))} = ` : ''}${M.toLatex()}`,
              `C${index} = (-1)^{${i + j + 2}}\\cdot ${factorLatex(M)} = ${C.toLatex()}`,
            ]),
          },
    ),
    {
      title: 'Suma',
      latex: `\\det ${L} = ${products.length ? `${products.join(' + ')} = ` : ''}${value.toLatex()}`,
    },
  ]
  return { value, steps }
}

export function minorsMatrix(A: FieldMatrix): FieldMatrix {
  A.requireSquare('La matriz de menores')
  // The length of the result is estimated before any minor is computed, as the digits of the
  // determinant times the number of cells.
  refuseDigits(digitsOf([A.det()]) * A.r * A.c, 4 * MOST_DIGITS)
  return A.map((_, i, j) => minor(A, i, j))
}

export function cofactorMatrix(A: FieldMatrix): FieldMatrix {
  // `minorsMatrix` checks this too, but its message would speak of the matrix of minors.
  A.requireSquare('La matriz de cofactores')
  return minorsMatrix(A).map(signed)
}

export function adjugateMatrix(A: FieldMatrix): FieldMatrix {
  A.requireSquare('La adjunta')
  return cofactorMatrix(A).T()
}

export function inverseByAdjugate(
  A: FieldMatrix,
  L = 'A',
): { inverse?: FieldMatrix; steps: ExplainedStep[] } {
  A.requireSquare('La inversa')
  const det = A.det()
  const first = { title: 'Determinante', latex: `\\det ${L} = ${det.toLatex()}` }
  // Returns without `inverse`, and before `det.inv()` would have to invert 0.
  if (det.isZero()) {
    return {
      steps: [
        first,
        { title: 'Conclusión', latex: `\\det ${L} = 0 \\Rightarrow ${L} \\text{ no es invertible}` },
      ],
    }
  }
  const C = cofactorMatrix(A)
  // For 1 2; 3 4 the cofactors are 4 -3; -2 1. Transposed and multiplied by -1/2 they give -2 1;
  // 3/2 -1/2.
  const inverse = C.T().scale(det.inv())
  const adjugate = matrixLatex(C.T())
  const steps = [
    first,
    { title: 'Matriz de cofactores', latex: `(C_{ij}) = ${matrixLatex(C)}` },
    {
      title: 'Adjunta (traspuesta de los cofactores)',
      latex: `\\operatorname{adj}${L} = (C_{ij})^{T} = ${adjugate}`,
    },
    {
      title: 'Inversa',
      latex: linesLatex([
        `${L}^{-1} = \\frac{1}{\\det ${L}}\\operatorname{adj}${L}`,
        `= \\frac{1}{${det.toLatex()}}${adjugate}`,
        `= ${matrixLatex(inverse)}`,
      ]),
    },
  ]
  return { inverse, steps }
}

/**
 * Taking the only row from a 1×1 matrix would leave an empty one, which the constructor refuses.
 * The determinant of nothing is 1, so the inverse of a single cell comes out as its reciprocal.
 */
const minor = (A: FieldMatrix, i: number, j: number) => (A.r === 1 ? fractionOne : A.minorMat(i, j).det())

/**
 * Counting from 0 lowers i + j by 2, which keeps its parity: place (0, 1) is odd, just like 1 + 2
 * in the formula shown.
 */
const signed = (value: Scalar, i: number, j: number) => ((i + j) % 2 ? value.neg() : value)
