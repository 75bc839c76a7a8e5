import { absBig, modPos } from '../../../domain/whole-numbers/modular.ts'
import { combinations, factorial, variations } from '../../../engines/exact/counts.ts'
import { functionElsewhere } from '../../../engines/text/wording.ts'
import { plainLine } from '../../../engines/tree/plain-line.ts'
import { bitLength } from './integers.ts'
import { say } from './writing.ts'

const MOST_BITS = 2_000_000
const TOO_LARGE = 'Número demasiado grande.'
const TOKEN = /0x[\da-f]+|0b[01]+|0o[0-7]+|\d+(?:e\d+)?|mod|\*\*|\p{L}+(?:\d+(?=\())?|\S/giu
/** What groups digits: an underscore, or blanks between groups of three. */
const GROUP_MARK = /(?<=[\da-f])_(?=[\da-f])|(?<=(?<!\d)[1-9]\d{0,2}(?: \d{3})*) (?=\d{3}(?!\d))/gi

/** Among whole numbers, 1.071 and 10.000.019 can only be one. */
const POINTED_GROUPS = /(?<![\d.])[1-9]\d{0,2}(?:\.\d{3})+(?![\d.,])/g

/** The value of a text such as 2^89−1 or 10!+1. Sizes are checked before the work. */
export function parseIntExpr(source: string): bigint {
  const text = source.trim()
  if (!text) throw new Error('Falta un número.')
  const plain = plainLine(text)
    .replace(GROUP_MARK, '')
    .replace(POINTED_GROUPS, (number) => number.replaceAll('.', ''))
  const tokens = plain.match(TOKEN)!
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
      if (take('*', '·', '×')) value = guarded(value * signedFactor())
      else if (take('/', '÷')) value = quotient(value, signedFactor())
      else if (take('%', 'mod')) value = remainder(value, signedFactor())
      else return value
    }
  }

  function signedFactor(): bigint {
    if (take('-')) return -signedFactor()
    if (take('+')) return signedFactor()
    let value = primary()
    // 5nCr2
    const count = COUNTS.get(tokens[at] ?? '')
    if (count) {
      at++
      value = count(value, primary())
    }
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
    if (tokens[at] === '(' && /^\p{L}{2}/u.test(token)) return called(token)
    if (!/^\d/.test(token)) throw new Error(`Símbolo inesperado «${token}» en «${text}».`)
    return literal(token)
  }

  function called(name: string): bigint {
    const count = COUNTS.get(name)
    if (!count && name !== 'abs') throw new Error(functionElsewhere(name, 'números enteros'))
    at++
    const n = sum()
    const value = count ? count(n, take(',', ';') ? sum() : -1n) : absBig(n)
    if (!take(')')) throw new Error(`Se esperaba «)» en «${text}».`)
    return value
  }

  const value = sum()
  if (at < tokens.length) throw new Error(`Sobra «${tokens[at]}» en «${text}».${decimalHint(plain)}`)
  return value
}

/** The keys write nCr(5,2), and people 5nCr2. */
const COUNTS = new Map(
  Object.entries({ nCr: combinations, nPr: variations }).map(([name, count]) => [
    name,
    (n: bigint, r: bigint) => {
      if (n < 0n || r < 0n || n > 5000n) throw new Error(`${name}(n; r): con 0 ≤ n ≤ 5000 y r ≥ 0.`)
      return count(n, r)
    },
  ]),
)

/** For the end of an error's sentence. */
function decimalHint(text: string): string {
  const [decimal, whole, rest] = /(\d+)[.,](\d+)/.exec(text) ?? []
  if (!decimal) return ''
  const meant = /^[1-9]\d{0,2}$/.test(whole!) && rest!.length === 3
  return ` Aquí van números enteros${meant ? `: para los miles, escribe ${whole}${rest}` : ''}.`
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

/** One number or more: "84, 126 y 210", "12 18". */
export function parseIntList(text: string): bigint[] {
  const list = text
    .replace(/^\s*[{[(]([^()]*)[)\]}]\s*$/, '$1')
    .replace(/\s+[ye]\s+/g, '; ')
    .replace(/[,;]\s*$/, '')
  if (/[,;]/.test(list) || !/\d\s+[-−\d]/.test(list)) return list.split(/[,;](?![^()]*\))/).map(parseIntExpr)
  const items = list.trim().split(/\s+/)
  if (/^\d{1,3}(?:\s+\d{3})+$/.test(list.trim()))
    throw new Error(
      `¿Un número, ${items.join('')}, o varios: ${items.join(', ')}? Separa los números con comas.`,
    )
  return items.map(parseIntExpr)
}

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
