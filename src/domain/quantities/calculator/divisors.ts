import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { OPERAND } from '../../../engines/text/text-to-latex.ts'
import { sameDimension } from '../dimensions.ts'
import { unsaidUnit } from '../language/parser.ts'
import { findUnit, parseUnit, type Unit } from '../units/unit.ts'
import { SINGLE_LETTER_UNITS } from './readings.ts'

/**
 * A typed line in which a quantity is divided by all that stands for one, 100 m/(9,58 s): were its units letters, the
 * divisor of 100 m/9,58 s would end with the number. The last answer may be a quantity, too.
 */
export function withWholeDivisors(line: string, hasUnitAns = false, defined: DefinedNames = []): string {
  const words = line.match(/[\p{L}°]+/gu) ?? []
  // Beside a unit that is nobody's letter, the others behind numbers are units, too.
  const own = words.some((word) => isUnit(word, defined)) ? [] : defined
  let text = line
  for (const { index } of [...line.matchAll(/\//g)].reverse()) {
    const start = index + 1
    const before = text.slice(0, index)
    const isQuantity =
      isUnit(DIVIDED.exec(before)?.[1], own) ||
      ENDS_IN_MONEY.test(before) ||
      (hasUnitAns && ENDS_IN_ANS.test(before))
    const end = isQuantity ? quantityEnd(text, start, own) : start
    if (end > start) text = `${text.slice(0, start)}(${text.slice(start, end)})${text.slice(end)}`
  }
  return text
}

/** Where the quantity that begins here ends, with its smaller units as in 1 h 30 min; `start` when there is none. */
function quantityEnd(text: string, start: number, own: DefinedNames): number {
  const price = endOf(PRICE, text, start, own)
  if (price > start) return price
  let end = start
  for (let larger: Unit | undefined; ; ) {
    const from = endOf(NUMBER, text, end, own)
    let to = from > end ? endOf(UNIT, text, from, own) : from
    if (to === from) return larger && unsaidUnit(larger.text, text.slice(end)) ? from : end
    for (let next = endOf(FACTOR, text, to, own); next > to; next = endOf(FACTOR, text, to, own)) to = next
    const unit = parseUnit(text.slice(from, to))
    if (larger && !(sameDimension(larger.dim, unit.dim) && unit.factor < larger.factor)) return end
    larger = unit
    end = to
  }
}

/** Where a pattern ends that is found at `start`, and whose letters are a unit. */
function endOf(pattern: RegExp, text: string, start: number, own: DefinedNames): number {
  pattern.lastIndex = start
  const found = pattern.exec(text)
  return found && (pattern === NUMBER || isUnit(found[1], own)) ? pattern.lastIndex : start
}

const isUnit = (word = '', own: DefinedNames): boolean =>
  (word.length > 1 || SINGLE_LETTER_UNITS.has(word)) &&
  !own.some(({ name }) => name === word) &&
  findUnit(word) !== null

const POWER = String.raw`(?:\^(?:-?\d+|\(-?\d+\))|⁻?[¹²³])?`
/** Behind a number: F/2l is a formula. */
const DIVIDED = new RegExp(
  String.raw`[\d)]\s*(?:[\p{L}°]+${POWER}(?:\s*[·*/]\s*|\s+))*([\p{L}°]+)${POWER}\)?\s*$`,
  'u',
)
const ENDS_IN_ANS = new RegExp(`(?:(?<!\\p{L})ans|${OPERAND})\\s*$`, 'u')
const ENDS_IN_MONEY = /[$€£¥]\s*(?:[\d.,]+\s*)?$/
const NUMBER = /\s*\d[\d ]*(?:[.,]\d+)?(?:[eE]-?\d+)?\s*/y
const UNIT = new RegExp(String.raw`([\p{L}°]+)(?![\p{L}\d_(])${POWER}`, 'uy')
/** The 15 €/h of 120 €/15 €/h. */
const PRICE = new RegExp(
  String.raw`(?:\s*[$€£¥]${NUMBER.source}|${NUMBER.source}[$€£¥])\s*/\s*${UNIT.source}`,
  'uy',
)
const FACTOR = new RegExp(String.raw`(?:\s*[·*/]\s*|\s+)${UNIT.source}`, 'uy')
