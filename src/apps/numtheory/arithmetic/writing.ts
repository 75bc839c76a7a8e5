/** How whole numbers and worked lines are written. Whatever is cut says so. */
import { groupDigits } from '../../../domain/counting/numbers.ts'
import type { PrimePower } from '../../../domain/whole-numbers/divisors.ts'
import { absBig } from '../../../domain/whole-numbers/modular.ts'

const MOST_DIGITS = 80

/** Every digit, in groups of three. */
export const formatInFull = (n: bigint | number): string => groupDigits(BigInt(n)).replace('-', '−')

/** For a sentence or a cell: of a long number, its two ends and its length. */
export function formatBig(n: bigint | number): string {
  const groups = formatInFull(n).split('\u2009')
  const digits = groups.join('').replace('−', '').length
  if (digits <= MOST_DIGITS) return groups.join('\u2009')
  return `${[...groups.slice(0, 4), '…', ...groups.slice(-4)].join('\u2009')} (${formatInFull(digits)} cifras)`
}

/** A template whose numbers are written by `formatBig`. */
export function say(texts: TemplateStringsArray, ...values: (bigint | number | string)[]): string {
  const written = values.map((value) => (typeof value === 'string' ? value : formatBig(value)))
  return texts.reduce((line, text, at) => line + written[at - 1] + text)
}

/** A number as a factor or a base: in brackets when negative. */
export const operand = (n: bigint): string => (n < 0n ? say`(${n})` : formatBig(n))

/** A term that follows another: "+ 5" or "− 5", with `factor` between the sign and the number. */
export const signed = (n: bigint, factor = ''): string => say`${n < 0n ? '−' : '+'} ${factor}${absBig(n)}`

export const formatFactors = (factors: readonly PrimePower[], format = formatBig): string =>
  factors.map(([p, k]) => (k > 1 ? `${format(p)}^${k}` : format(p))).join(' · ') || '1'

/** The lines of a working that may be very long. Beyond `most` they are counted, and not even written. */
export class Trace {
  private readonly kept: string[] = []
  private omitted = 0

  constructor(private readonly most = 80) {}

  add(line: () => string): void {
    if (this.kept.length < this.most) this.kept.push(line())
    else this.omitted++
  }

  get lines(): string[] {
    return withOmitted(this.kept, this.omitted)
  }
}

export const withOmitted = (lines: readonly string[], omitted: number): string[] =>
  omitted > 0 ? [...lines, say`… (${omitted} ${omitted > 1 ? 'pasos' : 'paso'} más sin mostrar)`] : [...lines]
