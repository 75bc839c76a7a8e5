import { digitsToShow, statNumberLatex, statNumberText } from '../../../domain/statistics/number-text.ts'
import { asOperand } from '../../../engines/text/write-number.ts'

/** How the tabs write numbers, names and units. `digits` are significant ones. */

export const num = statNumberText
export const tex = statNumberLatex

/** For a number that is put into a formula. */
export const texFactor = (x: number, digits?: number) => asOperand(tex(x, digits))

/** With more digits where `least` would not tell its ends apart. */
export function intervalText([lo, hi]: readonly [number, number], least = 6): string {
  const digits = digitsToShow(hi, hi - lo, least)
  if (Number.isNaN(lo + hi)) return '—'
  return `${lo === -Infinity ? '(' : '['}${num(lo, digits)}, ${num(hi, digits)}${hi === Infinity ? ')' : ']'}`
}

export const percentText = (x: number, digits = 4) => (Number.isFinite(x) ? `${num(x * 100, digits)} %` : '—')

export const pValueText = (p: number) => (Number.isFinite(p) ? num(p, p < 1e-4 ? 3 : 4) : '—')

const significanceStars = (p: number) =>
  p < 0.001 ? '***' : p < 0.01 ? '**' : p < 0.05 ? '*' : p < 0.1 ? '·' : ''

export const pWithStars = (p: number) => `${pValueText(p)} ${significanceStars(p)}`.trim()

/** A large number keeps two decimals: a mean of 1000005.6 is not 1000010. */
export function valueText(value: number | string): string {
  if (typeof value === 'string') return value
  return Number.isInteger(value) && Math.abs(value) < 1e15
    ? String(value)
    : num(value, Math.abs(value) < 1e9 ? digitsToShow(value, 1) : 6)
}

export const statSymbolText = (latex: string) =>
  latex.replace('\\chi^2', 'χ²').replace('^+', '⁺').replaceAll('\\', '')

/** The first values of a list, and how many there are when they are not all. */
export function firstValuesText(values: readonly number[], digits = 8): string {
  const shown = values.slice(0, 12).map((value) => num(value, digits))
  return shown.join('; ') + (values.length > shown.length ? `; … (${values.length} en total)` : '')
}

/** A user's text inside a formula, sign for sign. */
export function textLatex(text: string): string {
  const escaped = text.replace(/[\\{}$^_&#%~]/g, (sign) => TEXT_SIGNS[sign] ?? `\\${sign}`)
  return `\\text{${escaped}}`
}

/** A unit after its number, with its exponents raised: m/s^2, m·s⁻¹. */
export function unitLatex(unit: string): string {
  const plain = unit
    .trim()
    .replace(/[⁻⁰¹²³⁴-⁹]+/g, (raised) => `^${raised.normalize('NFKC')}`)
    .replaceAll('−', '-')
  const pieces = plain.split(/\^(-?\d+(?:[.,]\d+)?|\(-?[\d.,/]+\)|\{-?[\d.,/]+\})/)
  const latex = pieces.map((piece, i) =>
    i % 2 ? `{}^{${piece.replace(/[(){}]/g, '')}}` : piece && textLatex(piece),
  )
  return plain && `\\,${latex.join('')}`
}

const TEXT_SIGNS: Record<string, string> = {
  '\\': '\\textbackslash{}',
  '^': '\\textasciicircum{}',
  '~': '\\textasciitilde{}',
}
