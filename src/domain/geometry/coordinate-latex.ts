import { exactOrDecimalLatex, formatShortNumberLatex } from '../../engines/numeric/format.ts'

/** Four decimals, or as many more as a small number needs to show its digits. */
export function decimalLatex(x: number): string {
  const size = Math.abs(x)
  return formatShortNumberLatex(x, size >= 1e-6 && size < 0.01 ? 3 - Math.floor(Math.log10(size)) : 4)
}

/** The closed form, when the number has one. */
export function exactLatex(x: number): string {
  const form = Math.abs(x) >= 1e-4 ? exactOrDecimalLatex(x, 4) : null
  return form?.exact ? form.latex : decimalLatex(x)
}

export function exactAndDecimalLatex(x: number): string {
  const [exact, decimal] = [exactLatex(x), decimalLatex(x)]
  return exact === decimal ? exact : `${exact} \\approx ${decimal}`
}

/** A number that is put into a formula: in brackets when it is negative or has a power of ten. */
export function operandLatex(x: number): string {
  const text = decimalLatex(x)
  return /^-|cdot/.test(text) ? `(${text})` : text
}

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
