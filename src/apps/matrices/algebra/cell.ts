import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { canonicalText } from '../../../engines/tree/canonical.ts'
import { digitsOf, MOST_DIGITS, refuseDigits, refuseOversize } from './size.ts'

/** The exact value of a text such as 3/4, -2,5 or 2^-3(1+1/2); undefined for anything else. */
export function parseCell(text: string): ExactFraction | undefined {
  const plain = plainText(text)
  if (hasSplitNumber(plain)) return undefined
  try {
    const parser = new CellExpressionParser(plain.replace(/\s/g, ''))
    const value = parser.expr()
    return parser.rest ? undefined : value
  } catch {
    return undefined
  }
}

/** `1 1/2` may mean 3/2, 1/2 or 11/2: it is refused. */
export const hasSplitNumber = (text: string) => /[\d.]\s+[\d.]/.test(plainText(text))

/** With the signs and the decimal points of a keyboard, and each name as it stands; as it is when it cannot be read. */
export function plainText(text: string): string {
  if (PLAIN.test(text)) return text
  try {
    return canonicalText(text, { names: () => true })
  } catch {
    return text
  }
}

const PLAIN = /^[-+*/()^=\w]*\.?[-+*/()^=\w]*$/

/** A whole power, refused before it is computed when it would be too long. */
export function exactPower(base: ExactFraction, exponent: number): ExactFraction {
  refuseDigits(digitsOf([base]) * Math.abs(exponent), MOST_DIGITS)
  return base.pow(exponent)
}

class CellExpressionParser {
  constructor(public rest: string) {}

  expr(): ExactFraction {
    let value = this.term()
    for (let sign = this.take(/^[+-]/); sign; sign = this.take(/^[+-]/)) {
      value = sign === '+' ? value.add(this.term()) : value.sub(this.term())
      refuseOversize([value])
    }
    return value
  }

  private term(): ExactFraction {
    let value = this.unary()
    while (/^[*/(]/.test(this.rest)) {
      value = this.take(/^[*/]/) === '/' ? value.div(this.unary()) : value.mul(this.unary())
      refuseOversize([value])
    }
    return value
  }

  private unary(): ExactFraction {
    const sign = this.take(/^[+-]/)
    if (sign) return sign === '-' ? this.unary().neg() : this.unary()
    const base = this.atom()
    if (!this.take(/^\^/)) return base
    const exponent = this.unary()
    if (!exponent.isInt() || exponent.abs().cmp(4096) > 0) throw new Error('exponente')
    return exactPower(base, exponent.toNumber())
  }

  private atom(): ExactFraction {
    if (!this.take(/^\(/)) return ExactFraction.from(this.take(/^(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/i))
    const value = this.expr()
    if (!this.take(/^\)/)) throw new Error(')')
    return value
  }

  private take(pattern: RegExp): string {
    const found = pattern.exec(this.rest)?.[0] ?? ''
    this.rest = this.rest.slice(found.length)
    return found
  }
}
