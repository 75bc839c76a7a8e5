import { factorsOf } from '../../../domain/quantities/calculator/names.ts'
import { SINGLE_LETTER_UNITS } from '../../../domain/quantities/calculator/readings.ts'
import { findUnit } from '../../../domain/quantities/units/unit.ts'
import { builtinConstantNames } from '../../../engines/tree/names.ts'
import { groupsWith } from '../../../engines/tree/plain-numeral.ts'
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

/**
 * Finds the units of a text. A symbol is a unit only when the program has no such name and it follows a number, at
 * once (10 m/s) or in the product that such a unit began, as a formula field writes it: (10 m)/(s).
 */
export function setUnitsAside(text: string, names: KnownNames, setAside: SetAside): string {
  let result = ''
  let follows: 'number' | 'unit' | null = null
  for (let at = 0; at < text.length; ) {
    tokens.lastIndex = at
    const token = tokens.exec(text)![0]
    const isNumber = /^\.?\d/.test(token)
    const isPlainNumber = isNumber && !/\^\s*[-+]?$/.test(result)
    const start = isNumber ? at + token.length : at
    const mayBeUnit = isPlainNumber || (follows !== null && symbolHere.test(token))
    const end = mayBeUnit ? parseUnitProduct(text, start, names) : null
    // 1/2*h is half an hour, but 1/2*g*t^2 a formula.
    const isFormula =
      end === at + 1 && /\/[\d.]+\*$/.test(result) && /^\s*[*·]?\s*[\p{L}(]/u.test(text.slice(end))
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
      follows === 'unit' ? /[*/·⋅×∙]/.test(token) : token === '*' && builtNumber.test(result)
    if (isNumber) follows = 'number'
    else if (!joins && !/[()\s]/.test(token)) follows = null
    result += token
    at += token.length
  }
  return result
}

/** The variable that stands in a text where a unit was perhaps meant: the m of "20 m". */
export function variableLikeUnit(text: string, { vars }: KnownNames): string | undefined {
  const afterNumbers = outsideQuotes(text).match(new RegExp(`(?<=\\d )${NAME}`, 'g'))
  return afterNumbers?.find((name) => vars.includes(name) && isUnit(name, NO_NAMES))
}

export const hasUnits = (text: string, names: KnownNames) =>
  setUnitsAside(outsideQuotes(text), names, () => '') !== outsideQuotes(text)

/** Where the product of units that begins at `start` ends; null when none begins there. */
function parseUnitProduct(text: string, start: number, names: KnownNames): number | null {
  let end: number | null = null
  for (;;) {
    const from: number = end ?? start
    const gap: string = (end === null ? /^\s*/ : /^\s*[*/·⋅×∙]?\s*/).exec(text.slice(from))![0]
    const next = factorEnd(text, from + gap.length, names)
    if (next === null) return end
    end = next + (exponentHere.exec(text.slice(next))?.[0].length ?? 0)
  }
}

function factorEnd(text: string, at: number, names: KnownNames): number | null {
  if (text[at] === '(') {
    const end = parseUnitProduct(text, at + 1, names)
    const closing = end === null ? null : /^\s*\)/.exec(text.slice(end))
    return closing && end! + closing[0].length
  }
  const symbol = symbolHere.exec(text.slice(at))?.[0]
  if (!symbol || !isUnit(symbol, names) || /^\s*\(/.test(text.slice(at + symbol.length))) return null
  // With m and g among the variables, 2mg is their product and 2 mg a mass.
  const isProduct = /[\d*]/.test(text[at - 1] ?? '') && factorsOf(symbol, new Set(names.vars))
  return isProduct ? null : at + symbol.length
}

function isUnit(symbol: string, { vars, functions }: KnownNames): boolean {
  if (vars.includes(symbol) || functions.includes(symbol) || builtinConstantNames.has(symbol)) return false
  return symbol.length === 1 ? SINGLE_LETTER_UNITS.has(symbol) : symbol !== 'deg' && findUnit(symbol) !== null
}
