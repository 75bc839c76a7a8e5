import { exactOrDecimalLatex } from '../../engines/numeric/format.ts'
import { asOperand, writeNumber } from '../../engines/text/write-number.ts'

export const decimalLatex = (x: number): string => writeNumber(x, { atMost: 4 }).latex

/** The closed form, when the number has one. */
export function exactLatex(x: number): string {
  const form = Math.abs(x) >= 1e-4 ? exactOrDecimalLatex(x, 4) : null
  return form?.exact ? form.latex : decimalLatex(x)
}

export function exactAndDecimalLatex(x: number): string {
  const [exact, decimal] = [exactLatex(x), decimalLatex(x)]
  return exact === decimal ? exact : `${exact} \\approx ${decimal}`
}

/** For a number that is put into a formula. */
export const operandLatex = (x: number): string => asOperand(decimalLatex(x))

export const pointLatex = ([x, y]: readonly [number, number]): string =>
  `(${decimalLatex(x)},\\ ${decimalLatex(y)})`

/** A sum of terms, without the zero ones and without coefficients of 1. `gap` stands around the signs. */
export function polynomialLatex(
  terms: readonly (readonly [coefficient: number, monomial: string])[],
  gap = ' ',
  write = decimalLatex,
): string {
  const written = terms
    .filter(([coefficient]) => coefficient !== 0)
    .map(([coefficient, monomial], at) => {
      const sign = coefficient < 0 ? '-' : '+'
      const size = write(Math.abs(coefficient))
      return (
        (at ? gap + sign + gap : sign.replace('+', '')) + (monomial && size === '1' ? '' : size) + monomial
      )
    })
  return written.join('') || '0'
}
