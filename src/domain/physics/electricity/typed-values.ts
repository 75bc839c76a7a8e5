import { splitItems } from '../../../engines/text/items.ts'
import { settleText } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { PREFIX_POWERS } from '../../../engines/typed/prefixes.ts'
import { demand } from '../checks.ts'

/** A value as it is printed on parts and in schematics: 4,7k, 4k7, 470R, 100nF; also 10/3 k or 230√2. It may be zero or negative. */
export function parseElectricValue(input: string): number {
  const value = readNumber(input, { unit: 'prefix' }) ?? prefixedSum(input)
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
      return parseElectricValue(settleText(item, items).text)
    } catch (error) {
      throw new Error(`${place}: ${(error as Error).message}`)
    }
  })
}

const MOST_VALUES = 200
/** One value, and not two: 4,7 k. */
const LONE_DECIMAL = /^\s*\d+,\d+\s*\p{L}*\s*$/u

/** What is computed, and a prefix or a unit behind it. */
function prefixedSum(input: string): number | null {
  const [, sum = '', unit = ''] = /^(.*[\d)π²³]) *(\p{L}+) *$/u.exec(input) ?? []
  if (plainNumeral(sum) !== null) return null
  const [value, one] = [readNumber(sum), readNumeral(`1${unit}`, { unit: 'prefix' })]
  return value === null || one === null ? null : value * one
}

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
