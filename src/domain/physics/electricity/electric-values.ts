import { splitItems } from '../../../engines/text/items.ts'
import { asOperand, digitsFor, writeNumber } from '../../../engines/text/write-number.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { PREFIX_POWERS, PREFIXES } from '../../../engines/typed/prefixes.ts'
import { unitLatex } from '../../quantities/format.ts'
import { demand } from '../checks.ts'

/** A value as it is printed on parts and in schematics: 4,7k, 4k7, 470R, 100nF. It may be zero or negative. */
export function parseElectricValue(input: string): number {
  const value = readNumeral(input, { unit: 'prefix' })
  if (value !== null) return value
  const [, digits = '', letters = ''] =
    /^\s*([-−+\d.,\s]*\d)(?:e[-+]?\d+)?\s*([A-Za-zµμ]*)\s*$/i.exec(input) ?? []
  demand(digits !== '', `No entiendo «${input}». Ejemplos: 4,7k, 4k7, 220, 1M, 100n, 2,2µ.`)
  demand(
    readNumeral(digits) !== null,
    `«${input}» no es un solo número. Escríbelo con coma o con punto decimal; para varios valores, sepáralos con «;».`,
  )
  demand(!PREFIX_POWERS.has(letters), `«${input}» es demasiado grande.`)
  throw notPrefixError(input, letters)
}

/**
 * Values parted by «;», by lines, by a comma and a space or by one behind a unit. A comma next to a digit is the decimal
 * one, unless it cannot be: no decimal ends in 0.
 */
export function parseElectricList(text: string): number[] {
  const parted = text.replace(/(?<=\p{L}),/gu, ';')
  const items = (LONE_DECIMAL.test(text) ? [text] : splitItems(parted)).filter(Boolean)
  demand(
    items.length > 0,
    'Escribe los valores separados por «;» o por coma y espacio, por ejemplo 100; 220; 4,7k.',
  )
  demand(items.length <= MOST_VALUES, `La lista admite como mucho ${MOST_VALUES} valores.`)
  return items.map((item, at) => {
    const place = `La ${at + 1}.ª de la lista`
    demand(
      !/\d\S*(?:\s+\D+)?\s+[.,]?\d/.test(item),
      `${place}, «${item}», tiene un espacio entre dos números. Separa los valores con «;» o con coma y espacio.`,
    )
    const [, whole, other] = /([1-9]\d*),(\d{3}|\d+0)(?!\d)/.exec(item) ?? []
    demand(
      !other,
      `${place}, «${item}», es ambigua: ¿${whole},${other?.replace(/0+$/, '') || '0'} o los valores ${whole} y ${other}? Separa los valores con «;» o con coma y espacio («${whole}, ${other}»): la coma pegada a una cifra es la coma decimal.`,
    )
    try {
      return parseElectricValue(item)
    } catch (error) {
      throw new Error(`${place}: ${(error as Error).message}`)
    }
  })
}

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

const MOST_VALUES = 200
/** One value, and not two: 4,7 k. */
const LONE_DECIMAL = /^\s*\d+,\d+\s*\p{L}*\s*$/u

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

function notPrefixError(input: string, letters: string): Error {
  const meant = [letters.toLowerCase(), letters.toUpperCase()].find((other) => PREFIX_POWERS.has(other))
  const hint = meant ? ` (¿quisiste decir «${meant}»?)` : (HINTS.get(letters) ?? '')
  return new Error(
    `«${input}»: «${letters}» no es un prefijo${hint}. Usa p, n, µ (o u), m (mili), k, M (mega) o G.`,
  )
}

const HINTS = new Map([
  ['a', ' (los amperios se escriben con «A» mayúscula)'],
  ['R', ' detrás de un decimal: la R hace de coma (4R7 = 4,7 Ω; 470R = 470 Ω; R47 = 0,47 Ω)'],
])
