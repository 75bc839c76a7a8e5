import { unitLatex } from '../../../domain/quantities/format.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'

/** How this app writes all its numbers. */
const STYLE = { full: [-5, 12] } as const

/** A reading with its unit: "2.006 s", "−1.5×10⁻⁷ J", "30°". What is no number is a dash. */
export function formatMeasure(value: number, unit: string, digits = 4): string {
  if (Number.isNaN(value)) return '—'
  const text = formatShort(value, digits)
  return unit === '' || unit === '°' ? text + unit : `${text}\u00A0${unit}`
}

/** A bare number for a label. */
export const formatShort = (value: number, digits = 3): string =>
  writeNumber(value, { digits, ...STYLE }).text

/** With so many decimals, so that a number that keeps changing keeps its width. */
export const formatFixed = (value: number, decimals: number): string => writeNumber(value, { decimals }).text

/** The significant digits, four or more, with which two unequal numbers are written differently: no "11.25 > 11.25". */
export function digitsApart(a: number, b: number): number {
  let digits = 4
  while (digits < 12 && a.toPrecision(digits) === b.toPrecision(digits)) digits++
  return digits
}

/** A number, with its unit if it has one, for the formula of a worked step. */
export function measureLatex(value: number, unit = '', digits = 4): string {
  const { latex } = writeNumber(value, { digits, ...STYLE })
  return unit ? `${latex}${unit === '°' ? '' : '\\ '}${unitLatex(unit)}` : latex
}

/** A number that is put into a formula: in brackets when it is negative or has a power of ten. */
export function operandLatex(value: number, digits = 4): string {
  const latex = measureLatex(value, '', digits)
  return /^-|times/.test(latex) ? `(${latex})` : latex
}

/** Lines of a formula, one under the other, each aligned at its `&`. */
export const alignedLatex = (...lines: (string | false)[]): string =>
  `\\begin{aligned}${lines.filter(Boolean).join('\\\\[4pt]')}\\end{aligned}`

/** Several readings in a line, "t = 1.20 s · x = 3 m", which breaks only between them. */
export const formatReadings = (...readings: string[]): string =>
  readings.map((reading) => reading.replaceAll(' ', '\u00A0')).join(' · ')
