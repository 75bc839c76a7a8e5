import { tabulate } from '../../../domain/linear-algebra/dense.ts'
import { type Eigenvalue, realSchur } from '../../../domain/linear-algebra/schur.ts'
import { ExactFraction, sqrtFraction, sqrtLatex } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { gramSchmidt, nullSpaceBasis } from '../algebra/spaces.ts'
import { integerMultiple, overOneDenominator, type Vector } from '../algebra/vectors.ts'
import { characteristicPolynomial, polynomialAt } from './characteristic.ts'
import { degree, type Polynomial, rationalRoots, realRoots, squareFreeFactors } from './polynomial.ts'

/** An eigenvalue that is a fraction or the root of a quadratic. Only a fraction has `value` and `vectors`. */
export interface EigenEntry {
  latex: string
  text: string
  isComplex: boolean
  value?: ExactFraction
  /** The root of a quadratic, as centre + coef·√radicand; the radicand is negative for a complex one. */
  surd?: { centre: ExactFraction; coef: ExactFraction; radicand: ExactFraction }
  /** The algebraic multiplicity. */
  alg: number
  /** The sizes of its Jordan blocks, largest first: as many as its geometric multiplicity. */
  sizes: number[]
  vectors?: Vector[]
}

/** A monic factor of degree 3 or more without rational roots, `m` times in the characteristic polynomial. */
interface PendingFactor {
  f: ExactFraction[]
  m: number
  /** The Jordan blocks of each root; absent when the roots differ in them. */
  sizes?: number[]
  /** In decimals. */
  roots: Eigenvalue[]
}

export interface Spectrum {
  monic: ExactFraction[]
  /** The fractions first, increasing. */
  eigen: EigenEntry[]
  pending: PendingFactor[]
}

export function exactEigen(A: FieldMatrix): Spectrum {
  const { monic, denominator } = characteristicPolynomial(A)
  const rational: (EigenEntry & { value: ExactFraction })[] = []
  const quadratic: EigenEntry[] = []
  const pending: PendingFactor[] = []
  for (const { f: factor, m } of squareFreeFactors(overOneDenominator(monic).whole)) {
    const { roots, rest } = rationalRoots(factor, denominator)
    for (const value of roots) {
      rational.push({
        latex: value.toLatex(),
        text: value.toString(),
        isComplex: false,
        value,
        alg: m,
        sizes: blockSizes(A, [value.neg(), new ExactFraction(1)], m)!,
        vectors: nullSpaceBasis(A.shift(value.neg())).map(integerMultiple),
      })
    }
    if (degree(rest) === 0) continue
    const f = rest.map((c) => new ExactFraction(c, rest.at(-1)))
    const sizes = blockSizes(A, f, m)
    if (degree(rest) === 2)
      quadratic.push(...quadraticRoots(f).map((root) => ({ ...root, alg: m, sizes: sizes! })))
    else pending.push({ f, m, sizes, roots: decimalRoots(rest, f) })
  }
  return { monic, eigen: [...rational.sort((a, b) => a.value.cmp(b.value)), ...quadratic], pending }
}

/** `diagonalizable` is the verdict over ℂ; P and D are there when the eigenvalues are fractions. */
export function diagonalize(A: FieldMatrix, { eigen, pending } = exactEigen(A)) {
  const lacking = [
    ...eigen.filter(({ alg, sizes }) => sizes.length < alg).map(({ text }) => text),
    ...pending
      .filter(({ m, sizes }) => sizes?.length !== m)
      .map(({ f }) => `alguna raíz del factor de grado ${f.length - 1}`),
  ]
  if (lacking.length) {
    const reason = `No es diagonalizable: para λ = ${lacking.join(', ')} la multiplicidad geométrica es menor que la algebraica (faltan autovectores independientes).`
    return { diagonalizable: false, reason }
  }
  if (pending.length || eigen.some(({ value }) => !value)) {
    const isComplex =
      eigen.some((entry) => entry.isComplex) || pending.some(({ roots }) => roots.some(({ im }) => im))
    const reason = `Es diagonalizable sobre ${isComplex ? 'ℂ' : 'ℝ'} (multiplicidades geométrica = algebraica), pero la matriz de paso tiene entradas ${isComplex ? 'complejas' : 'irracionales'}: pídela al CAS.`
    return { diagonalizable: true, reason }
  }
  const P = FieldMatrix.fromCols(eigen.flatMap(({ vectors }) => vectors!))
  const D = FieldMatrix.diagonal(eigen.flatMap(({ value, alg }) => Array(alg).fill(value)))
  const reason =
    'Diagonalizable: hay una base de autovectores (multiplicidad geométrica = algebraica en cada autovalor).'
  return { diagonalizable: true, reason, factors: { P, D, check: P.mul(D).mul(P.inverse()).eq(A) } }
}

/** The columns of U are orthogonal eigenvectors of whole numbers: divided by their lengths they make Q. */
export function orthogonalDiagonalize(A: FieldMatrix) {
  if (!A.isSymmetric())
    throw new Error('La diagonalización ortogonal requiere una matriz simétrica (A = Aᵀ).')
  const { reason, factors } = diagonalize(A)
  if (!factors) {
    return {
      reason: `${reason} (El teorema espectral garantiza que sí es ortogonalmente diagonalizable; los autovalores no son racionales: usa la pestaña Descomposiciones para la versión numérica.)`,
    }
  }
  // Different eigenspaces are orthogonal already, so no vector leaves its own.
  const U = FieldMatrix.fromCols(gramSchmidt(factors.P).U.map(integerMultiple))
  const { D } = factors
  return {
    reason:
      'Simétrica con autovalores racionales: las columnas son autovectores ortonormalizados (Gram-Schmidt dentro de cada autoespacio).',
    factors: { U, D, check: U.mul(D).mul(U.T().mul(U).inverse()).mul(U.T()).eq(A) },
  }
}

/** Each power of f(A) loses, for each root of f, one dimension for every block that is at least that long. */
function blockSizes(A: FieldMatrix, f: Vector, m: number): number[] | undefined {
  if (m === 1) return [1]
  const N = polynomialAt(f, A)
  const sizes: number[] = []
  for (let power = N, found = 0; found < m; power = power.mul(N)) {
    const longer = (A.r - power.rank()) / (f.length - 1) - found
    if (!Number.isInteger(longer)) return undefined
    for (let k = 0; k < longer; k++) sizes[k] = (sizes[k] ?? 0) + 1
    found += longer
  }
  return sizes
}

/** Of a monic quadratic without rational roots. */
function quadraticRoots([constant, linear]: ExactFraction[]) {
  const centre = linear!.div(-2)
  const square = centre.mul(centre).sub(constant!)
  const isComplex = square.sign() < 0
  const { coef, rad } = sqrtFraction(square.abs())
  const factors = [!coef.isOne() && coef, rad > 1n && `sqrt(${rad})`, isComplex && 'i'].filter(Boolean)
  const size = sqrtLatex({ coef, rad })
  const width = isComplex ? (size === '1' ? 'i' : `${size}\\,i`) : size
  return ['-', centre.isZero() ? '' : '+'].map((sign) => ({
    latex: (centre.isZero() ? '' : centre.toLatex()) + sign + width,
    text: (centre.isZero() ? '' : centre) + sign + factors.join('*'),
    isComplex,
    surd: {
      centre,
      coef: sign === '-' ? coef.neg() : coef,
      radicand: new ExactFraction(isComplex ? -rad : rad),
    },
  }))
}

/** Which roots are real is decided exactly; only the others come from an iteration, on the companion matrix. */
function decimalRoots(p: Polynomial, monic: ExactFraction[]): Eigenvalue[] {
  const n = degree(p)
  const real = realRoots(p).map((re) => ({ re, im: 0 }))
  if (real.length === n) return real
  // In units of the roots' geometric mean, the coefficients are of like size.
  const unit = Math.abs(monic[0]!.toNumber()) ** (1 / n)
  const companion = tabulate(n, n, (i, j) =>
    i ? Number(i === j + 1) : -monic[n - 1 - j]!.toNumber() / unit ** (j + 1),
  )
  const slope = ({ re, im }: Eigenvalue) => Math.abs(im) / Math.hypot(re, im)
  const complex = realSchur(companion)
    .values.sort((a, b) => slope(b) - slope(a))
    .slice(0, n - real.length)
    .map(({ re, im }) => ({ re: Math.abs(re) < 1e-13 * Math.abs(im) ? 0 : re * unit, im: im * unit }))
  return [...real, ...complex]
}
