import { ExactFraction, fractionOne, type Scalar } from '../../../engines/exact/fraction.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { bracketed, sumLatex } from '../algebra/latex.ts'
import type { JordanForm } from './jordan.ts'

/** A matrix of formulas in one letter: `entries` in LaTeX, `text` as the calculator reads it. */
export interface ClosedForm {
  entries: string[][]
  text: string
  check: boolean
}

/** Aⁿ, and from which n on it holds. */
export function powerClosedForm(A: FieldMatrix, jordan: JordanForm): ClosedForm & { note: string } {
  const all = spectralParts(jordan)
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
  const atM = parts
    .filter(({ k }) => k <= m)
    .reduce(
      (rest, { value, k, matrix }) =>
        rest.sub(matrix.scale(value.pow(m - k).mul(factorial(m).div(factorial(k).mul(factorial(m - k)))))),
      A.pow(m),
    )
  const note =
    zeroBlock > 1
      ? `Válida para n ≥ ${zeroBlock} (hay un bloque nilpotente de tamaño ${zeroBlock}).`
      : zeroBlock
        ? 'Válida para n ≥ 1.'
        : 'Válida para todo n ≥ 0.'
  return { ...written(A, terms), check: atM.isZero(), note }
}

/** e^(At). The check is that it is I at t = 0, and that its derivative there is A. */
export function expClosedForm(A: FieldMatrix, jordan: JordanForm): ClosedForm {
  const parts = spectralParts(jordan)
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

/** The matrices with f(A) = Σ matrix·f⁽ᵏ⁾(value)/k!, by decreasing eigenvalue and increasing k. */
function spectralParts({ blocks, factors }: JordanForm) {
  if (!factors) throw new Error('La forma cerrada exacta requiere autovalores racionales.')
  const { P, J } = factors
  const inverse = P.inverse()
  return [...new Set(blocks.map(({ value }) => value!))].reverse().flatMap((value) => {
    const own = FieldMatrix.diagonal(J.diagonal().map((entry) => new ExactFraction(Number(entry.eq(value)))))
    const longest = blocks.find((block) => block.value === value)!.size
    const N = J.shift(value.neg()).mul(own)
    return Array.from({ length: longest }, (_, k) => ({
      value,
      k,
      matrix: P.mul(N.pow(k).mul(own)).mul(inverse),
    }))
  })
}

/** A matrix of coefficients times a product of factors, of which the empty ones are left out. */
interface Term {
  matrix: FieldMatrix
  latex: string[]
  text: string[]
}

function written(A: FieldMatrix, terms: Term[]): { entries: string[][]; text: string } {
  const grid = (write: typeof sumText, product: (term: Term) => string) =>
    A.a.map((row, i) => row.map((_, j) => write(terms.map((term) => [term.matrix.get(i, j), product(term)]))))
  const rows = grid(sumText, ({ text }) => text.filter(Boolean).join('*'))
  return {
    entries: grid(sumLatex, ({ latex }) => latex.filter(Boolean).join('\\,')),
    text: `[${rows.map((row) => `[${row}]`)}]`,
  }
}

function sumText(summands: readonly (readonly [Scalar, string])[]): string {
  const terms = summands
    .filter(([c]) => !c.isZero())
    .map(([c, term]) => (term ? `${c}*${term}`.replace(/^(-?)1\*/, '$1') : `${c}`))
  return terms.join('+').replaceAll('+-', '-') || '0'
}

const factorial = (k: number): ExactFraction => (k ? factorial(k - 1).mul(k) : fractionOne)
