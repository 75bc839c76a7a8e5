import { ExactFraction, fractionOne, fractionZero, type Scalar } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { bracketed, sumLatex } from '../algebra/latex.ts'
import { nullSpaceBasis } from '../algebra/spaces.ts'
import type { EigenEntry, Spectrum } from './spectrum.ts'

/** A matrix of formulas in one letter: `entries` in LaTeX, `text` as the calculator reads it. */
export interface ClosedForm {
  entries: string[][]
  text: string
  check: boolean
}

/** Aⁿ, and from which n on it holds. Roots of a quadratic are taken too, when they have all their eigenvectors. */
export function powerClosedForm(A: FieldMatrix, { eigen, pending }: Spectrum): ClosedForm & { note: string } {
  if (pending.length || eigen.some(({ surd, sizes }) => surd && sizes[0]! > 1)) {
    throw new Error(
      'La forma cerrada exacta requiere autovalores racionales, o cuadráticos con todos sus autovectores.',
    )
  }
  const all = spectralParts(A, eigen)
  const zeroBlock = all.filter(({ value }) => value.isZero()).length
  const parts = all.filter(({ value }) => !value.isZero())
  const terms = parts.map(({ value, k, matrix }): Term => {
    const base = value.isInt() && value.sign() > 0 ? value.toLatex() : bracketed(value.toLatex())
    const exponent = k ? `n-${k}` : 'n'
    return {
      matrix,
      latex: [k > 1 ? `\\binom{n}{${k}}` : k ? 'n' : '', value.isOne() ? '' : `${base}^{${exponent}}`],
      text: [k > 1 ? `nCr(n,${k})` : k ? 'n' : '', value.isOne() ? '' : `(${value})^(${exponent})`],
    }
  })
  const m = Math.max(4, zeroBlock)
  const surds = eigen
    .filter(({ surd }) => surd)
    .map((root) => surdPower(A, root, m))
    .reverse()
  const atM = parts
    .filter(({ k }) => k <= m)
    .reduce(
      (rest, { value, k, matrix }) =>
        rest.sub(matrix.scale(value.pow(m - k).mul(factorial(m).div(factorial(k).mul(factorial(m - k)))))),
      surds.reduce((rest, { share }) => rest.sub(share), A.pow(m)),
    )
  const note =
    zeroBlock > 1
      ? `Válida para n ≥ ${zeroBlock} (hay un bloque nilpotente de tamaño ${zeroBlock}).`
      : zeroBlock
        ? 'Válida para n ≥ 1.'
        : 'Válida para todo n ≥ 0.'
  return { ...written(A, [...surds, ...terms]), check: atM.isZero(), note }
}

/** e^(At), of a matrix whose eigenvalues are fractions. The check is that it is I at t = 0, and that its derivative there is A. */
export function expClosedForm(A: FieldMatrix, { eigen }: Spectrum): ClosedForm {
  const parts = spectralParts(A, eigen)
  const terms = parts.map(
    ({ value, k, matrix }): Term => ({
      matrix: matrix.scale(factorial(k).inv()),
      latex: [k > 1 ? `t^{${k}}` : k ? 't' : '', value.isZero() ? '' : `e^{${sumLatex([[value, 't']])}}`],
      text: [k > 1 ? `t^${k}` : k ? 't' : '', value.isZero() ? '' : `exp(${sumText([[value, 't']])})`],
    }),
  )
  const leading = parts.filter(({ k }) => k === 0)
  const value = leading.map(({ matrix }) => matrix).reduce((sum, matrix) => sum.add(matrix))
  const slope = parts
    .filter(({ k }) => k <= 1)
    .reduce((rest, { value, k, matrix }) => rest.sub(k ? matrix : matrix.scale(value)), A)
  return { ...written(A, terms), check: value.isIdentity() && slope.isZero() }
}

/** The matrices with f(A) = Σ matrix·f⁽ᵏ⁾(value)/k!, by decreasing rational eigenvalue and increasing k. */
function spectralParts(A: FieldMatrix, eigen: EigenEntry[]) {
  return eigen.toReversed().flatMap(({ value, sizes: [longest = 1] }) => {
    if (!value) return []
    const N = A.shift(value.neg())
    const own = projectorOntoKernel(N.pow(longest))
    return Array.from({ length: longest }, (_, k) => ({ value, k, matrix: N.pow(k).mul(own) }))
  })
}

/** The term in λⁿ of a root of a quadratic. `share` is its rational part at n = m; the rest cancels with its conjugate's. */
function surdPower(A: FieldMatrix, root: EigenEntry, m: number): Term & { share: FieldMatrix } {
  const { centre, coef, radicand } = root.surd!
  const N = A.shift(centre.neg())
  const half = projectorOntoKernel(N.mul(N).shift(coef.mul(coef).mul(radicand).neg())).scale(
    new ExactFraction(1, 2),
  )
  const irrational = N.mul(half).scale(coef.mul(radicand).inv())
  let [x, y] = [fractionOne, fractionZero]
  for (let n = 0; n < m; n++) {
    ;[x, y] = [x.mul(centre).add(y.mul(coef).mul(radicand)), x.mul(coef).add(y.mul(centre))]
  }
  const size = radicand.abs()
  const i = root.isComplex ? 'i' : ''
  return {
    matrix: half,
    latex: [`${bracketed(root.latex)}^{n}`],
    text: [`(${root.text})^(n)`],
    surd: {
      matrix: irrational,
      latex: [size.isOne() ? '' : `\\sqrt{${size}}`, i],
      text: [size.isOne() ? '' : `sqrt(${size})`, i],
    },
    share: half.scale(x).add(irrational.scale(y.mul(radicand))),
  }
}

/** Along the image of N, which must meet the kernel only in 0. */
function projectorOntoKernel(N: FieldMatrix): FieldMatrix {
  const right = FieldMatrix.fromCols(nullSpaceBasis(N))
  const left = new FieldMatrix(nullSpaceBasis(N.T()))
  return right.mul(left.mul(right).inverse()).mul(left)
}

/** A matrix of coefficients times a product of factors, of which the empty ones are left out. */
interface Term {
  matrix: FieldMatrix
  latex: string[]
  text: string[]
  /** What is added to the coefficients: a matrix times a root. */
  surd?: Term
}

const NOTATIONS = {
  latex: { sum: sumLatex, times: '\\,', group: bracketed },
  text: { sum: sumText, times: '*', group: (text: string) => `(${text})` },
}

function written(A: FieldMatrix, terms: Term[]): { entries: string[][]; text: string } {
  function grid(notation: keyof typeof NOTATIONS) {
    const { sum, times, group } = NOTATIONS[notation]
    const product = (...factors: string[]) => factors.filter(Boolean).join(times)
    function summand({ matrix, surd, [notation]: factors }: Term, i: number, j: number): [Scalar, string] {
      const [p, q] = [matrix.get(i, j), surd?.matrix.get(i, j)]
      if (!q || q.isZero()) return [p, product(...factors)]
      const root = product(...surd![notation])
      if (p.isZero()) return [q, product(root, ...factors)]
      return [
        fractionOne,
        product(
          group(
            sum([
              [p, ''],
              [q, root],
            ]),
          ),
          ...factors,
        ),
      ]
    }
    return A.a.map((row, i) => row.map((_, j) => sum(terms.map((term) => summand(term, i, j)))))
  }
  return { entries: grid('latex'), text: `[${grid('text').map((row) => `[${row}]`)}]` }
}

function sumText(summands: readonly (readonly [Scalar, string])[]): string {
  const terms = summands
    .filter(([c]) => !c.isZero())
    .map(([c, term]) => (term ? `${c}*${term}`.replace(/^(-?)1\*/, '$1') : `${c}`))
  return terms.join('+').replaceAll('+-', '-') || '0'
}

const factorial = (k: number): ExactFraction => (k ? factorial(k - 1).mul(k) : fractionOne)
