import { asOperand, digitsFor, writeNumber } from '../../../engines/text/write-number.ts'
import { PREFIXES } from '../../../engines/typed/prefixes.ts'
import { unitLatex } from '../../quantities/format.ts'

/** "4,7 kΩ", "−2,5 mA"; far outside the prefixes, "3,2×10⁻²⁰ A". What is not finite is a dash. */
export function formatEngineering(value: number, unit: string, digits = 4): string {
  if (!Number.isFinite(value)) return '—'
  const { mantissa, prefix } = withPrefix(value, digits)
  return `${formatDecimal(mantissa, digits)} ${prefix}${unit}`
}

/** A reading that decays: next to nothing of its `scale`, it is 0. */
export const formatLive = (value: number, scale: number, unit: string): string =>
  formatEngineering(Math.abs(value) < 1e-9 * scale ? 0 : value, unit)

/** A bare number: "0,25", "−1,235×10⁵". */
export const formatDecimal = (value: number, digits = 4): string => written(value, digits).text

/** The same for a formula. */
export const formatTexNumber = (value: number, digits = 4): string => written(value, digits).latex

/** The same for a number that is put into a formula. */
export const formatTexOperand = (value: number, digits = 4): string =>
  asOperand(formatTexNumber(value, digits))

/** `formatEngineering` for a formula. */
export function formatTexQuantity(value: number, unit: string, digits = 4): string {
  const { mantissa, prefix } = withPrefix(value, digits)
  const number = formatTexNumber(mantissa, digits)
  return prefix + unit ? `${number}\\ ${unitLatex(prefix + unit)}` : number
}

/** The prefixed unit `u` in which an axis that reaches `largest` reads well, and its factor `f`. */
export function axisScale(largest: number, unit: string): { f: number; u: string } {
  const [prefix, power] = prefixFor(largest)
  return { f: 10 ** power, u: prefix + unit }
}

const prefixFor = (value: number) =>
  PREFIXES.find(([, power]) => Math.abs(value || 1) >= 0.9999 * 10 ** power) ?? PREFIXES.at(-1)!

/** None more than three decades outside the prefixes. */
function withPrefix(value: number, digits: number) {
  const size = Math.abs(value || 1)
  if (!(size >= 0.9999e-15 && size < 1e15)) return { prefix: '', mantissa: value }
  const rounded = Number(value.toPrecision(digits))
  const [prefix, power] = prefixFor(Math.max(size, Math.abs(rounded)))
  const mantissa = value / 10 ** power
  const shown = Math.abs(mantissa) < 1 ? digits : digitsFor(mantissa, digits)
  return { prefix, mantissa: Number(mantissa.toPrecision(shown)) }
}

const written = (value: number, digits: number) =>
  writeNumber(value, { digits: digitsFor(value, digits), full: [-3, 5], comma: true })
