/** How this app reads and writes numbers. */
import { piMultipleLatex, piMultipleText } from '../../engines/numeric/format.ts'
import { isShownWhole, valueText, writeNumber } from '../../engines/text/write-number.ts'

/** 0 for what is only the rounding of terms of that size. */
export const withoutNoise = (x: number, size: number) => (Math.abs(x) <= 1e-13 * Math.abs(size) ? 0 : x)

export const numberText = (x: number, atMost = 4) => writeNumber(x, { atMost }).text
export const numberLatex = (x: number, atMost = 4) => writeNumber(x, { atMost }).latex

/** For the cell of a table, where no "=" is needed: "7", "≈ 9.2198". */
export const valueLatex = (x: number, atMost = 4) => withoutEqual(equalTo(x, atMost))
export const radiansValueLatex = (x: number) => withoutEqual(equalToRadians(x))

export const degreesText = (degrees: number, decimals = 4) => `${numberText(degrees, decimals)}°`

/** What stands before numbers: "≈" where one of them is shown without all its digits. */
export const signBefore = (numbers: number[], atMost = 4) =>
  numbers.every((x) => isShownWhole(x, { atMost })) ? '=' : '\\approx'
export const signBeforeRadians = (angles: number[]) =>
  signBefore(
    angles.filter((x) => !piLatex(x)),
    6,
  )

/** A result after its sign: "= 7", "≈ 9.2198". */
export const equalTo = (x: number, atMost = 4) => `${signBefore([x], atMost)} ${numberLatex(x, atMost)}`
export const equalToAngle = (degrees: number, atMost = 4) =>
  `${signBefore([degrees], atMost)} ${angleLatex(degrees, atMost)}`
export const equalToRadians = (x: number) => `${signBeforeRadians([x])} ${radiansLatex(x)}`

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
export const radiansText = (x: number) => (piLatex(x) && piMultipleText(x, 60)) || valueText(x, 6)

const withoutEqual = (latex: string) => latex.replace(/^= /, '')
