import { modPow } from '../../../domain/whole-numbers/modular.ts'
import { withoutGroups } from '../../../engines/tree/plain-numeral.ts'
import { bitLength } from '../arithmetic/integers.ts'
import { say, withOmitted } from '../arithmetic/writing.ts'

/** So many digits are given of a fraction that never ends. */
export const FRACTION_DIGITS = 24

/** ±(int + fracNum / fracDen). */
export interface Positional {
  neg: boolean
  int: bigint
  fracNum: bigint
  fracDen: bigint
}

export function readBase(text: string): number {
  const base = Number(text)
  if (!(Number.isInteger(base) && base >= 2 && base <= 36)) {
    throw new Error('La base debe ser un entero entre 2 y 36.')
  }
  return base
}

/** 0x1F, 0o17 and 0b1011 say by themselves in which base they are, unless the letter is a digit of the `chosen` one. */
export function ownBase(text: string, chosen = 10): number | undefined {
  const mark = /^[-−+]?0([xob])[\da-f]/i.exec(text.trim())?.[1]
  return mark && Number.isNaN(Number.parseInt(mark, chosen))
    ? { x: 16, o: 8, b: 2 }[mark.toLowerCase()]
    : undefined
}

export function parseInBase(text: string, base: number): Positional {
  const [, sign = '', written = ''] = /^([-−+]?)(.*)$/.exec(text.replace(/[\s_]/g, ''))!
  const digits = ownBase(text) === base ? written.slice(2) : written
  const [, whole = '', fraction = ''] = /^([^.,]*)[.,]?(.*)$/.exec(withoutGroups(digits))!
  if (!whole && !fraction) throw new Error('Escribe un número.')
  const read = (digits: string) =>
    [...digits].reduce((value, digit) => {
      const worth = Number.parseInt(digit, base)
      if (Number.isNaN(worth)) throw new Error(`La cifra «${digit.toUpperCase()}» no existe en base ${base}.`)
      return value * BigInt(base) + BigInt(worth)
    }, 0n)
  const [int, fracNum] = [read(whole), read(fraction)]
  const neg = /[-−]/.test(sign) && int + fracNum > 0n
  return { neg, int, fracNum, fracDen: BigInt(base) ** BigInt(fraction.length) }
}

/** A fraction that ends in that base is written whole; one that does not, with `fracDigits` digits and "…". */
export function writeInBase(
  { neg, int, fracNum, fracDen }: Positional,
  to: number,
  fracDigits = FRACTION_DIGITS,
) {
  const base = BigInt(to)
  // No prime stands in the denominator more often than it has bits.
  const exact = (fracNum * modPow(base, BigInt(bitLength(fracDen)), fracDen)) % fracDen === 0n
  const whole = digitsOf(int, to)
  let fraction = ''
  for (let rest = fracNum; rest && (exact || fraction.length < fracDigits); rest = (rest * base) % fracDen) {
    fraction += digitsOf((rest * base) / fracDen, to)
  }
  const result = `${neg ? '−' : ''}${whole}${fraction && '.'}${fraction}${exact ? '' : '…'}`
  return { result, exact, whole, fraction }
}

/** The number in another base, with the divisions and the multiplications that give its digits. */
export function convertBase(number: Positional, to: number) {
  const { result, exact, whole, fraction } = writeInBase(number, to)
  const base = BigInt(to)
  const divisions: string[] = []
  for (let n = number.int; n && divisions.length < 64; n /= base) {
    divisions.push(say`${n} ÷ ${to} = ${n / base}  resto ${n % base} → ${digitsOf(n % base, to)}`)
  }
  const products = [...fraction.slice(0, 32)].map((digit) => `0,… × ${to} → cifra ${digit}`)
  return {
    result,
    exact,
    intSteps: withOmitted(divisions, whole.length - 64),
    fracSteps: withOmitted(products, fraction.length - 32),
  }
}

/** Of a number that is not negative, with capital letters and at least `width` digits. */
export const digitsOf = (n: bigint | number, base: number, width = 0): string =>
  n.toString(base).toUpperCase().padStart(width, '0')
