import { type ExactFraction, fractionZero } from '../../../engines/exact/fraction.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'

/** a + b·M, where M is larger than any number and is never given a value. */
export class BigMValue {
  constructor(
    readonly a: ExactFraction,
    readonly b = fractionZero,
  ) {}

  sign(): number {
    return this.b.sign() || this.a.sign()
  }
  cmp(other: BigMValue): number {
    return this.b.cmp(other.b) || this.a.cmp(other.a)
  }
}

export type Display = 'frac' | 'dec'

/** An exact value as tables and notes write it. */
export function formatLpValue(value: ExactFraction | BigMValue, display: Display = 'frac'): string {
  const write = (part: ExactFraction, digits: number) =>
    display === 'frac' ? part.toString().replace('-', '−') : writeNumber(part.toNumber(), digits).text
  if (!(value instanceof BigMValue)) return write(value, 8)
  const { a, b } = value
  if (b.isZero()) return write(a, 6)
  const size = b.abs().isOne() ? '' : write(b.abs(), 6)
  // 3/2M would read as 3/(2M).
  const term = size.includes('/') ? `(${size})M` : `${size}M`
  if (a.isZero()) return b.sign() < 0 ? `−${term}` : term
  return `${write(a, 6)} ${b.sign() < 0 ? '−' : '+'} ${term}`
}
