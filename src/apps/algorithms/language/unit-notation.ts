import { factorsOf } from '../../../domain/quantities/calculator/names.ts'
import { SINGLE_LETTER_UNITS } from '../../../domain/quantities/calculator/readings.ts'
import { findUnit } from '../../../domain/quantities/units/unit.ts'
import { builtinConstantNames } from '../../../engines/tree/names.ts'
import { groupsWith } from '../../../engines/tree/plain-numeral.ts'
import { plainLogic } from './logic-words.ts'
import { type KnownNames, LETTER, NAME, NO_NAMES } from './names.ts'
import { outsideQuotes } from './scanning.ts'

/** Takes a unit out of a text, behind a number or alone, and gives what stands in its place. */
type SetAside = (unit: string, isAmount: boolean) => string

const SYMBOL = `(?:°[CF](?![${LETTER}])|µ?${NAME})`
const tokens = new RegExp(
  `${SYMBOL}|(?:${groupsWith(' ')}(?!\\d)(?:\\.\\d+)?|\\d+(?:,\\d+|\\.\\d*)?|\\.\\d+)(?:[eE][+-]?\\d+)?|[^]`,
  'g',
)
const symbolHere = new RegExp(`^${SYMBOL}`)
const exponentHere = /^(?:\^(?:-?\d+|\(-?\d+(?:\/\d+)?\))|⁻?[⁰¹²³⁴-⁹]+)/
/** A power of ten or a fraction: a formula field writes a product sign between such a number and its unit. */
const builtNumber = /(?:10\^(?:\d+|\(-?\d+\))|(?<![\p{L}\d_])[\d.]+\/[\d.]+)$/u

const belowNumber = /(?<![\p{L}\d_.^)\]]\s*)[\d.]+\s*\/\s*$/u

/** A field stores Greek letters by their names: 3 Omega and 10 mu F, unless these are variables. */
const withUnitSigns = (text: string, { vars }: KnownNames): string =>
  text.replace(greekSign, (name, after) => (vars.includes(name.trim()) ? name : after ? 'µ' : 'Ω'))

const greekSign = new RegExp(`(?<=\\d *)(?:Omega(?![${LETTER}\\d])|mu (?=([${LETTER}])))`, 'g')

const byTheHour = new RegExp(`^/ *h(?![${LETTER}\\d])`)

/** 330 mL·6 a L: where the program has no a, it stands for the arrow before a unit that ends the text. */
export const withArrow = (text: string, names: KnownNames): string =>
  names.vars.includes('a')
    ? text
    : text.replace(/(?<=[\p{L}\p{N}°)])\*? +a +(?=[\p{L}°][^\s+=→]*$)/u, (word, at) =>
        unitEnd(text, at + word.length, names) === text.length ? ' → ' : word,
      )

/**
 * Finds the units of a text. A symbol is a unit only when it follows a number, at once (10 m/s) or in the product that such a
 * unit began, as a formula field writes it: (10 m)/(s). Only the h of 60/h stands below one.
 */
export function setUnitsAside(written: string, names: KnownNames, setAside: SetAside): string {
  const text = withUnitSigns(written, names)
  const hasMeasures = isMeasured(text, names)
  let result = ''
  let follows: 'number' | 'unit' | null = null
  for (let at = 0; at < text.length; ) {
    tokens.lastIndex = at
    const token = tokens.exec(text)![0]
    const isNumber = /^\.?\d/.test(token)
    // 1/2 h is half an hour, but 100 m/4 s a speed.
    const isPlainNumber = isNumber && !/\^\s*[-+]?$/.test(result) && !belowNumber.test(result)
    const start = isNumber ? at + token.length : at
    const mayBeUnit = isPlainNumber || (follows !== null && symbolHere.test(token))
    const end = mayBeUnit ? unitEnd(text, start, names, text[start] === ' ' && hasMeasures) : null
    // Not the g of 1/2*g*t^2.
    const isFormula =
      end === at + 1 && /\/[\d.]+[*\s]*$/.test(result) && /^\s*[*·]?\s*[\p{L}(]/u.test(text.slice(end))
    if (end !== null && !isFormula) {
      const unit = text
        .slice(start, end)
        .trim()
        .replace(/\(([^()*/·\s]+)\)/g, (group, inside) => (/^[-\d]/.test(inside) ? group : inside))
      result += (isNumber ? token : '') + setAside(unit, isNumber)
      follows = 'unit'
      at = end
      continue
    }
    const joins: boolean =
      follows === 'unit'
        ? /[*/·⋅×∙]/.test(token)
        : (token === '*' && builtNumber.test(result)) || byTheHour.test(text.slice(at))
    if (isNumber) follows = 'number'
    else if (!joins && !/[()\s€$£¥]/.test(token)) follows = null
    result += token
    at += token.length
  }
  return result
}

/** The letter behind a number that could be a unit and a variable: the m of "20 m". `isUnit` tells how it is read. */
export function doubtfulLetter(
  text: string,
  names: KnownNames,
): { name: string; isUnit: boolean } | undefined {
  const units: string[] = []
  const others = setUnitsAside(plainLogic(outsideQuotes(text), names), names, (unit) => {
    units.push(unit)
    return '·'
  })
  const unit = units.map((unit) => unit.replace(/[^\p{L}]+$/u, '')).find((name) => names.vars.includes(name))
  if (unit) return { name: unit, isUnit: true }
  const name = others
    .match(new RegExp(`(?<=\\d )${NAME}`, 'g'))
    ?.find((name) => names.vars.includes(name) && isUnit(name, NO_NAMES))
  return name ? { name, isUnit: false } : undefined
}

/** Whether a text has a unit that is nobody's variable, or converts to one. */
export const hasUnits = (text: string, names: KnownNames) =>
  /→|->/.test(outsideQuotes(text)) ||
  setUnitsAside(outsideQuotes(text), names, () => '') !== outsideQuotes(text)

/**
 * Whether a line has a unit that is nobody's variable, as 5 m + 20 cm has, or has one measure alone, as h > 3 m, in a program with units: then the
 * letters behind its numbers are units, whatever they hold.
 */
function isMeasured(text: string, names: KnownNames): boolean {
  const isForeign = [...text.matchAll(behindNumber)].some(
    ([symbol]) => isUnit(symbol, names) || names.ownUnits?.includes(symbol),
  )
  const [, unit = ''] = (names.measures && oneMeasure.exec(text)) || []
  return isForeign || isUnit(unit, NO_NAMES)
}

const behindNumber = new RegExp(`(?<=(?<![${LETTER}\\d])[\\d.,]+ *)${SYMBOL}`, 'g')
/** Between the signs of a definition, a relation or a list: no term and no factor. */
const oneMeasure = new RegExp(
  `(?:^|[=←<>≤≥≠(,;[]|and|or) *[-+]?[\\d.,]+ (${SYMBOL})[²³]? *(?:$|→|->|[=!<>≤≥≠),;\\]]|and|or)`,
)

/**
 * Where the unit that begins at `start` ends; null when none begins there. Beside a unit that is nobody's variable, a letter
 * with a value is one, too: 90 km/h is a speed whatever h holds.
 */
function unitEnd(text: string, start: number, names: KnownNames, isOwnUnit = false): number | null {
  const end = parseUnitProduct(text, start, { names, isOwnUnit: true })
  const symbols = text.slice(start, end ?? start).match(new RegExp(NAME, 'g')) ?? []
  return isOwnUnit || symbols.some((symbol) => isUnit(symbol, names))
    ? end
    : parseUnitProduct(text, start, { names, isOwnUnit: false })
}

interface UnitPlace {
  names: KnownNames
  /** Whether a letter with a value may be a unit here. */
  isOwnUnit: boolean
}

function parseUnitProduct(text: string, start: number, { names, isOwnUnit }: UnitPlace): number | null {
  let end: number | null = null
  for (;;) {
    const from: number = end ?? start
    const gap: string = (end === null ? /^\s*/ : /^\s*[*/·⋅×∙]?\s*/).exec(text.slice(from))![0]
    // In 2 kg·g a factor begins.
    const place = { names, isOwnUnit: isOwnUnit && (end === null || gap.includes('/')) }
    const next = factorEnd(text, from + gap.length, place)
    if (next === null) return end
    end = next + (exponentHere.exec(text.slice(next))?.[0].length ?? 0)
  }
}

function factorEnd(text: string, at: number, place: UnitPlace): number | null {
  const { names, isOwnUnit } = place
  if (text[at] === '(') {
    const end = parseUnitProduct(text, at + 1, place)
    const closing = end === null ? null : /^\s*\)/.exec(text.slice(end))
    return closing && end! + closing[0].length
  }
  const symbol = symbolHere.exec(text.slice(at))?.[0]
  if (
    !symbol ||
    !isUnit(symbol, isOwnUnit ? NO_NAMES : names) ||
    /^\s*\(/.test(text.slice(at + symbol.length))
  )
    return null
  // With m and g among the variables, 2mg is their product and 2 mg a mass.
  const isProduct = /[\d*]/.test(text[at - 1] ?? '') && factorsOf(symbol, new Set(names.vars))
  return isProduct ? null : at + symbol.length
}

function isUnit(symbol: string, { vars, functions }: KnownNames): boolean {
  if (vars.includes(symbol) || functions.includes(symbol) || builtinConstantNames.has(symbol)) return false
  return symbol.length === 1 ? SINGLE_LETTER_UNITS.has(symbol) : symbol !== 'deg' && findUnit(symbol) !== null
}
