/*
 * Computes the characteristic polynomial of a matrix of fractions exactly, and writes out in LaTeX
 * what follows from it. The coefficients come from a recurrence on a whole multiple of the matrix,
 * behind a limit on the length of its numbers that can also be asked about beforehand. They run by
 * increasing degree throughout, so index k belongs to the k-th power. The Cayley-Hamilton part
 * computes them itself, while the explained determinant receives them from its caller.
 */
import { ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { type ExplainedStep, linesLatex, matrixLatex, productLatex, sumLatex } from '../algebra/latex.ts'
import { digitsOf, refuseDigits } from '../algebra/size.ts'
import { isExact, overOneDenominator, type Vector } from '../algebra/vectors.ts'

/**
 * The coefficients of det(λI − A) by increasing degree, by Faddeev and LeVerrier. `denominator` makes A whole, and with
 * it every rational eigenvalue.
 */
export function characteristicPolynomial(A: FieldMatrix): { monic: ExactFraction[]; denominator: bigint } {
  if (!A.square) throw new Error('Los valores propios solo existen para matrices cuadradas.')
  const cells = A.a.flat()
  if (!isExact(cells)) throw new Error('El cálculo exacto requiere entradas racionales.')
  refuseDigits(workingDigits(cells), MOST_WORKING_DIGITS)
  const { denominator } = overOneDenominator(cells)
  // B = denominator·A is whole, so the products below stay whole too. Its eigenvalues are those of
  // A times the denominator.
  const B = A.scale(new ExactFraction(denominator))
  const monic = [fractionOne]
  let M = FieldMatrix.identity(A.r)
  // For 4 1; 2 3 the first trace is 7 and gives −7, so M becomes A − 7I. Then A·M = −10I has trace
  // −20, and −20 / −2 = 10. The result is [10, −7, 1], that is λ² − 7λ + 10.
  for (let k = 1; k <= A.r; k++) {
    const product = B.mul(M)
    const coefficient = ExactFraction.from(product.trace()).div(-k)
    // The coefficient found in round k belongs to degree r − k and is a sum of products of k
    // eigenvalues of B, so dividing by denominator^k turns it into that of A. Going down in
    // degree, each one is put in front.
    monic.unshift(coefficient.div(denominator ** BigInt(k)))
    // M for the next round needs the coefficient of B, not the one already divided for A.
    M = product.shift(coefficient)
  }
  return { monic, denominator }
}

/** Whether `characteristicPolynomial` takes A: its entries are fractions, and not too long. */
export function hasExactPolynomial(A: FieldMatrix): boolean {
  const cells = A.a.flat()
  return isExact(cells) && workingDigits(cells) <= MOST_WORKING_DIGITS
}

/** det(A − λI), written and explained, with the letter `L` of the matrix. */
export function characteristicPolynomialSteps(A: FieldMatrix, monic: Vector, L: string) {
  const n = A.r
  // det(A − λI) = (−1)ⁿ·det(λI − A), so the signs change only for odd n.
  const coeffs = n % 2 ? monic.map((c) => c.neg()) : monic
  const latex = polynomialLatex(coeffs)
  const shifted = A.a.map((row, i) =>
    row.map((cell, j) => (i !== j ? cell : cell.isZero() ? '-\\lambda' : `${cell.toLatex()} - \\lambda`)),
  )
  const method = n === 3 ? `Sarrus o cofactores sobre ${L} − λI` : 'Faddeev-LeVerrier, exacto'
  // The closing check reads two coefficients back: for 4 1; 2 3 they are −7 = (−1)¹·tr and 10 =
  // det.
  const steps: ExplainedStep[] = [
    { title: `Matriz ${L} − λI`, latex: `${L} - \\lambda I = ${matrixLatex(shifted)}` },
    n === 2
      ? {
          title: 'Determinante 2×2',
          latex: linesLatex([
            `\\det(${L}-\\lambda I)`,
            `= (${shifted[0]![0]})(${shifted[1]![1]}) - ${productLatex([A.get(0, 1), A.get(1, 0)])}`,
            `= ${latex}`,
          ]),
        }
      : { title: `Determinante ${A.size} (${method})`, latex: `\\det(${L}-\\lambda I) = ${latex}` },
    {
      title: 'Comprobación',
      latex: linesLatex([
        `\\text{coef. de }\\lambda^{${n - 1}} = (-1)^{${n - 1}}\\operatorname{tr}${L} = ${coeffs[n - 1]!.toLatex()}`,
        `p(0) = \\det ${L} = ${coeffs[0]!.toLatex()}`,
      ]),
    },
  ]
  return { latex, steps }
}

/** q(A) for the characteristic polynomial q, and the inverse that q(A) = 0 gives. */
export function cayleyHamilton(A: FieldMatrix, L = 'A') {
  const { monic } = characteristicPolynomial(A)
  const [constant, ...higher] = monic as [ExactFraction, ...ExactFraction[]]
  // With the constant c₀ left out and one power of A taken away, q(A) = cofactor·A + c₀I. As q(A)
  // = 0, A⁻¹ = −cofactor/c₀. For 4 1; 2 3 the cofactor is A − 7I, and the inverse is −(A − 7I)/10.
  const cofactor = polynomialAt(higher, A)
  const value = cofactor.mul(A).shift(constant)
  // c₀ = det(−A), which is 0 exactly when A has no inverse.
  const inverse = constant.isZero() ? undefined : cofactor.scale(constant.inv().neg())
  const steps: ExplainedStep[] = [
    {
      title: 'Polinomio característico (mónico)',
      latex: `q(\\lambda) = \\det(\\lambda I - ${L}) = ${polynomialLatex(monic)}`,
    },
    {
      title: `Se sustituye λ por ${L}`,
      latex: linesLatex([`q(${L}) = ${polynomialLatex(monic, L, 'I')}`, `= ${matrixLatex(value)}`]),
    },
    inverse
      ? {
          title: 'Inversa a partir de Cayley-Hamilton',
          latex: linesLatex([
            `${L}^{-1} = -\\frac{1}{${constant.toLatex()}}\\left(${polynomialLatex(higher, L, 'I')}\\right)`,
            `= ${matrixLatex(inverse)}`,
          ]),
        }
      : { title: 'Inversa', latex: `c_0 = \\det(-${L}) = 0 \\Rightarrow ${L}\\text{ no es invertible}` },
  ]
  return { q: monic, holds: value.isZero(), inverse, steps }
}

/**
 * Horner's scheme from the highest coefficient down, one matrix product per coefficient. An empty
 * list gives the zero matrix.
 */
export function polynomialAt(coefficients: Vector, A: FieldMatrix): FieldMatrix {
  return coefficients.reduceRight(
    (value, c) => value.mul(A).shift(c),
    A.map(() => fractionZero),
  )
}

/** From the highest power down; `unit` stands beside the constant. */
export function polynomialLatex(coefficients: Vector, letter = '\\lambda', unit = ''): string {
  const power = (k: number) => (k > 1 ? `${letter}^{${k}}` : k ? letter : unit)
  return sumLatex(coefficients.map((c, k) => [c, power(k)] as const).reverse())
}

/**
 * Shared by the refusal in characteristicPolynomial and the answer of hasExactPolynomial, which
 * must agree on it.
 */
const MOST_WORKING_DIGITS = 4000

/**
 * An estimate of the work: the longest number of the whole multiple, or its denominator if longer,
 * times the number of cells. A 10 × 10 matrix whose longest number counts 40 comes to 4000, which
 * hasExactPolynomial still accepts.
 */
function workingDigits(cells: readonly ExactFraction[]): number {
  const { whole, denominator } = overOneDenominator(cells)
  return Math.max(...[denominator, ...whole].map((n) => digitsOf([n]))) * cells.length
}
