import { unitLatex } from '../../../domain/quantities/format.ts'
import { asOperand, digitsFor, writeNumber } from '../../../engines/text/write-number.ts'

/** A number that has a unit is written out as far as a reader still counts its zeros: "101300 Pa". */
const READING = { full: [-4, 9], comma: true } as const

/** A reading with its unit: "2,006 s", "49033 N", "−1,5×10⁻⁷ J", "30°". What is no number is a dash. */
export function formatMeasure(value: number, unit: string, digits = 4): string {
  const { text } = writeNumber(value, { digits: digitsFor(value, digits), ...READING })
  if (Number.isNaN(value)) return text
  return unit === '' || unit === '°' ? text + unit : `${text}\u00A0${unit}`
}

/** With so many decimals, so that a number that keeps changing keeps its width. */
export const formatFixed = (value: number, decimals: number): string =>
  writeNumber(value, { decimals, comma: true }).text

/** The same for a formula. */
export const fixedLatex = (value: number, decimals: number): string =>
  writeNumber(value, { decimals, comma: true }).latex

/** For a field that the user writes in as well: "0,25", "1,5e-7". */
export const typedNumber = (value: number, digits = 6): string =>
  writeNumber(value, { digits, full: [-4, 9] }).typed.replace('.', ',')

/** The significant digits, four or more, with which two unequal numbers are written differently: no "11.25 > 11.25". */
export function digitsApart(a: number, b: number): number {
  let digits = 4
  while (digits < 12 && a.toPrecision(digits) === b.toPrecision(digits)) digits++
  return digits
}

/** A number, with its unit if it has one, for the formula of a worked step. */
export function measureLatex(value: number, unit = '', digits = 4): string {
  const { latex } = writeNumber(value, { digits: digitsFor(value, digits), ...READING })
  return unit ? `${latex}${unit === '°' ? '' : '\\ '}${unitLatex(unit)}` : latex
}

/** The same for a number that is put into a formula. */
export const operandLatex = (value: number, digits = 4): string => asOperand(measureLatex(value, '', digits))

/** Lines of a formula, one under the other, each aligned at its `&`. */
export const alignedLatex = (...lines: (string | false)[]): string =>
  `\\begin{aligned}${lines.filter(Boolean).join('\\\\[4pt]')}\\end{aligned}`

/** Several readings in a line, "t = 1.20 s · x = 3 m", which breaks only between them. */
export const formatReadings = (...readings: string[]): string =>
  readings.map((reading) => reading.replaceAll(' ', '\u00A0')).join(' · ')
