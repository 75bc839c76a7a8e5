import { absBig, modPos } from '../../../domain/whole-numbers/modular.ts'
import { factorial } from '../../../engines/exact/counts.ts'
import { plainSigns } from '../../../engines/typed/signs.ts'
import { bitLength } from './integers.ts'
import { say } from './writing.ts'

const MOST_BITS = 2_000_000
const TOO_LARGE = 'Número demasiado grande.'
const TOKEN = /0x[\da-f]+|0b[01]+|0o[0-7]+|\d+(?:e\d+)?|mod|\*\*|\p{L}+|\S/giu
/** What groups digits: an underscore, or blanks between groups of three. */
const GROUP_MARK = /(?<=[\da-f])_(?=[\da-f])|(?<=(?<!\d)[1-9]\d{0,2}(?: \d{3})*) (?=\d{3}(?!\d))/gi

/** The value of a text such as 2^89−1 or 10!+1. Sizes are checked before the work. */
export function parseIntExpr(source: string): bigint {
  const text = source.trim()
  if (!text) throw new Error('Falta un número.')
  const tokens = plainSigns(text).replace(GROUP_MARK, '').match(TOKEN)!
  let at = 0
  const take = (...wanted: string[]) => wanted.includes(tokens[at]?.toLowerCase() ?? '') && ++at > 0

  function sum(): bigint {
    let value = term()
    for (;;) {
      if (take('+')) value += term()
      else if (take('-')) value -= term()
      else return value
    }
  }

  function term(): bigint {
    let value = signedFactor()
    for (;;) {
      if (take('*')) value = guarded(value * signedFactor())
      else if (take('/')) value = quotient(value, signedFactor())
      else if (take('%', 'mod')) value = remainder(value, signedFactor())
      else return value
    }
  }

  function signedFactor(): bigint {
    if (take('-')) return -signedFactor()
    if (take('+')) return signedFactor()
    let value = primary()
    while (take('!')) {
      if (value < 0n || value > 5000n) throw new Error('Factorial solo para 0 ≤ n ≤ 5000.')
      value = factorial(value)
    }
    return take('^', '**') ? power(value, signedFactor()) : value
  }

  function primary(): bigint {
    if (take('(')) {
      const value = sum()
      if (!take(')')) throw new Error(`Se esperaba «)» en «${text}».`)
      return value
    }
    const token = tokens[at++]
    if (token === undefined) throw new Error(`Expresión incompleta: «${text}».`)
    if (!/^\d/.test(token)) throw new Error(`Símbolo inesperado «${token}» en «${text}».`)
    return literal(token)
  }

  const value = sum()
  if (at < tokens.length) throw new Error(`Sobra «${tokens[at]}» en «${text}».`)
  return value
}

export function readPositive(text: string, name: string): bigint {
  const value = parseIntExpr(text)
  if (value <= 0n) throw new Error(`${name} debe ser positivo.`)
  return value
}

/** A whole number from 0 to `max`, for the size of a loop or a table. */
export function readBounded(text: string, name: string, max: number): number {
  const value = parseIntExpr(text)
  if (value < 0n || value > max) throw new Error(say`${name}: entre 0 y ${max}.`)
  return Number(value)
}

/** One number or more, parted by commas or semicolons. */
export const parseIntList = (text: string): bigint[] =>
  text
    .replace(/[,;]\s*$/, '')
    .split(/[,;]/)
    .map(parseIntExpr)

function literal(token: string): bigint {
  const [, mantissa = token, exponent = '0'] = /^(\d+)e(\d+)$/i.exec(token) ?? []
  if (Number(exponent) * Math.log2(10) > MOST_BITS) throw new Error(TOO_LARGE)
  return guarded(BigInt(mantissa) * 10n ** BigInt(exponent))
}

function guarded(value: bigint): bigint {
  if (bitLength(value) > MOST_BITS) throw new Error(TOO_LARGE)
  return value
}

function quotient(a: bigint, b: bigint): bigint {
  if (!b) throw new Error('División entre cero.')
  if (a % b) throw new Error(say`${a} / ${b} no es entero.`.replaceAll('\u2009', ''))
  return a / b
}

function remainder(a: bigint, m: bigint): bigint {
  if (!m) throw new Error('División entre cero.')
  if (m < 0n) throw new Error('El módulo debe ser positivo.')
  return modPos(a, m)
}

function power(base: bigint, exponent: bigint): bigint {
  if (exponent < 0n) throw new Error('Exponente negativo: el resultado no es entero.')
  if (exponent > 1_000_000n || (absBig(base) > 1n && Number(exponent) * bitLength(base) > MOST_BITS)) {
    throw new Error('Potencia demasiado grande.')
  }
  return base ** exponent
}
