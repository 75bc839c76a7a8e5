/** How this app reads and writes numbers. */
import { piMultipleLatex, piMultipleText } from '../../engines/numeric/format.ts'
import { isShownWhole, writeNumber } from '../../engines/text/write-number.ts'

/** 0 for what is only the rounding of terms of that size. */
export const withoutNoise = (x: number, size: number) => (Math.abs(x) <= 1e-13 * Math.abs(size) ? 0 : x)

export const numberText = (x: number, atMost = 4) => writeNumber(x, { atMost }).text
export const numberLatex = (x: number, atMost = 4) => writeNumber(x, { atMost }).latex

export const degreesText = (degrees: number, decimals = 4) => `${numberText(degrees, decimals)}°`

/** A result after its sign: "= 7", or "≈ 9.2198" where digits are missing. */
export const equalTo = (x: number, atMost = 4) =>
  `${isShownWhole(x, { atMost }) ? '=' : '\\approx'} ${numberLatex(x, atMost)}`

export const equalToAngle = (degrees: number, atMost = 4) =>
  `${isShownWhole(degrees, { atMost }) ? '=' : '\\approx'} ${angleLatex(degrees, atMost)}`

export function angleLatex(degrees: number, decimals = 4): string {
  const latex = numberLatex(degrees, decimals)
  return `${latex.includes('^') ? `(${latex})` : latex}^{\\circ}`
}

/** Null when it is no multiple of π, or too large or too small for that to be told. */
export function piLatex(x: number, maxDenominator = 60): string | null {
  const size = Math.abs(x)
  return size === 0 || (size > 1e-9 && size < 1e9) ? piMultipleLatex(x, maxDenominator) : null
}

export const radiansLatex = (x: number, decimals = 6) => piLatex(x) ?? numberLatex(x, decimals)
export const radiansText = (x: number) => (piLatex(x) && piMultipleText(x, 60)) || numberText(x, 6)
