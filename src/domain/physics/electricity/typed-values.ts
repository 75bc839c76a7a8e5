import { splitItems } from '../../../engines/text/items.ts'
import { settleText } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { withoutLookAlikes } from '../../../engines/tree/signs.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { PREFIX_POWERS } from '../../../engines/typed/prefixes.ts'
import { convertTo } from '../../quantities/convert.ts'
import { makeQuantity } from '../../quantities/quantity.ts'
import { findUnit } from '../../quantities/units/unit.ts'
import { demand } from '../checks.ts'

/**
 * A value as it is printed on parts and in schematics: 4,7k, 4k7, 470R, 100nF; also 10/3 k or 230√2. It may be zero or negative.
 * The unit of its field may stand behind it, or another of the same quantity. A refusal quotes what was `typed`.
 */
export function parseElectricValue(input: string, unit?: ElectricUnit, typed = input): number {
  const whole = withoutLookAlikes(input).trim()
  const text = withoutUnit(whole, unit)
  // 45° would be read as its number of radians, and 300 K as thousands of °C.
  const isMisread = /^\P{L}*°/u.test(text) || (unit === '°C' && text.endsWith('K'))
  const value = (isMisread ? null : readPrefixed(text)) ?? (unit ? convertedValue(whole, unit) : null)
  if (value !== null) return value
  const [other = ''] = /(?<=[\d)π²³] *)[\p{L}°]+$/u.exec(text) ?? []
  // The R of 470R stands for ohms; a g may be meant for a G.
  const isUnit = other === 'R' ? unit !== 'Ω' : !prefixMeantBy(other) && findUnit(other)
  demand(!unit || !isUnit, `«${typed}»: el valor va en ${unit}, no en ${other}.`)
  const [, digits = '', letters = ''] = /^([-+\d.,\s]*\d)(?:e[-+]?\d+)?\s*([A-Za-zμ]*)$/i.exec(text) ?? []
  demand(digits !== '', `No entiendo «${typed}». Ejemplos: 4,7k, 4k7, 220, 1M, 100n, 2,2µ.`)
  demand(
    readNumeral(digits) !== null,
    `«${typed}» no es un solo número. Escríbelo con coma o con punto decimal; para varios valores, sepáralos con «;».`,
  )
  demand(!PREFIX_POWERS.has(letters), `«${typed}» es demasiado grande.`)
  throw notPrefixError(typed, letters)
}

/** Units that fields of electric values have, as they are written behind a number. */
const UNITS = {
  Ω: /(?:Ω|\u2126|ohms?|ohmios?)$/i,
  F: /F$|(?<=[pnuμmkKMG])f$/,
  H: /H$/i,
  V: /(?<!e)V$/i, // 5 eV are an energy
  A: /A$/,
  C: /C$/,
  Hz: /Hz$|(?<!m)hz$|HZ$/, // mhz may be meant for MHz
  dB: /dB$/i,
  'V/µs': /V\/[μu]s$/i,
  '°C': /(?:°|grados?) *C?$/i,
  m: /(?<=[nμmk])m$/, // 1m is a millimetre
}
export type ElectricUnit = keyof typeof UNITS

function withoutUnit(text: string, unit?: ElectricUnit): string {
  if (!unit) return text
  const value = text.replace(UNITS[unit], '').trim()
  // In 4R7, an R for ohms stands in the place of the decimal point.
  return unit === 'Ω' ? value.replace(/^(?!R$)(\d*)R(\d*)$/, (_, whole, part) => `0${whole}.${part}0`) : value
}

/**
 * Values parted by «;», by lines, by a comma and a space or by one behind a unit. A comma next to a digit is the decimal
 * one, unless it cannot be: no decimal ends in 0.
 */
export function parseElectricList(text: string, unit?: ElectricUnit): number[] {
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
      return parseElectricValue(settleText(item, items).text, unit, item)
    } catch (error) {
      throw new Error(`${place}: ${(error as Error).message}`)
    }
  })
}

const MOST_VALUES = 200
/** One value, and not two: 4,7 k. */
const LONE_DECIMAL = /^\s*\d+,\d+\s*\p{L}*\s*$/u

const readPrefixed = (text: string) => readNumber(text, { unit: 'prefix' }) ?? prefixedSum(text)

/** 220 voltios, 10 fA, or 300 K in °C. Two capitals, as in PF, are no unit of a part: it would be 10¹⁵ F. */
function convertedValue(text: string, unit: ElectricUnit): number | null {
  const [, size = '', other = ''] = /^(.*[\d)π²³]) *(?!\p{Lu}{2}$)([\p{L}°][\p{L}°/ ]*)$/u.exec(text) ?? []
  const value = readPrefixed(size)
  try {
    return value === null ? null : convertTo(makeQuantity(value, other), unit).value
  } catch {
    return null
  }
}

/** What is computed, and a prefix behind it. */
function prefixedSum(input: string): number | null {
  const [, sum = '', prefix = ''] = /^(.*[\d)π²³]) *(\p{L}+)$/u.exec(input) ?? []
  if (plainNumeral(sum) !== null) return null
  const [value, one] = [readNumber(sum), readNumeral(`1${prefix}`, { unit: 'prefix' })]
  return value === null || one === null ? null : value * one
}

const prefixMeantBy = (letters: string) =>
  [letters.toLowerCase(), letters.toUpperCase()].find((other) => PREFIX_POWERS.has(other))

function notPrefixError(input: string, letters: string): Error {
  const meant = prefixMeantBy(letters)
  const hint = meant ? ` (¿quisiste decir «${meant}»?)` : letters === 'R' ? R_HINT : ''
  return new Error(
    `«${input}»: «${letters}» no es un prefijo${hint}. Usa p, n, µ (o u), m (mili), k, M (mega) o G.`,
  )
}

const R_HINT = ' detrás de un decimal: la R hace de coma (4R7 = 4,7 Ω; 470R = 470 Ω; R47 = 0,47 Ω)'
