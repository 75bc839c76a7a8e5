/** A line of the tab Calcular: what it gives, and what may be written into it. */

import { LETTER_MEANINGS } from '../../domain/quantities/analysis/default-symbols.ts'
import { isConstantName } from '../../domain/quantities/language/evaluate.ts'
import { makeQuantity, numberQuantity, type Quantity } from '../../domain/quantities/quantity.ts'
import { searchUnits } from '../../domain/quantities/units/search.ts'
import { findUnit, normalizeUnitText } from '../../domain/quantities/units/unit.ts'
import {
  evaluateUnits,
  splitConversion,
  type UnitsOptions,
  type UnitsResult,
} from '../../domain/quantities/units-engine.ts'
import type { AngleUnit } from '../../engines/engine.ts'
import { type Dialect, readTokens } from '../../engines/tree/grammar.ts'
import type { Token } from '../../engines/tree/token.ts'
import { asideSign, tokensOf } from '../../engines/tree/tokens.ts'
import { grouped } from '../../engines/tree/tree.ts'
import { Words } from '../../engines/tree/words.ts'
import { type Spelling, writeText } from '../../engines/tree/write-text.ts'
import { thousandsDoubts } from '../../engines/typed/doubtful-numerals.ts'
import { constantText, findConstants } from './constants.ts'
import type { UnitsCalcEntry, UnitsState } from './state.ts'

type Settings = Pick<UnitsState['calc'], 'ans' | 'sig' | 'notation'>

export const CALCULATION_EXAMPLES = [
  '72 km/h → m/s',
  '9.8 m/s^2 * 70 kg',
  '5 kN·m → J',
  '100 °C → °F',
  '30 °C - 10 °C',
  '1/2 * 1200 kg * (25 m/s)^2 → kJ',
  'm_e*c^2 → MeV',
  'h*c/(500 nm) → eV',
  '3 kWh → MJ',
  '1 atm → mmHg',
  'k_B*300 K → meV',
  'F = m*a',
]

/** The history's entry for a line, and `ans` after it. */
export function evaluateLine(
  input: string,
  { ans, sig, notation }: Settings,
  angle: AngleUnit,
): [UnitsCalcEntry, Settings['ans']] {
  const result = evaluateTyped(input, { vars: variablesOf(ans), digits: sig, notation, angle })
  if (result.kind === 'error') return [{ kind: 'error', input, error: result.error }, ans]
  if (result.kind === 'check') {
    const { homogeneous, message, assumed } = result.check
    return [{ kind: 'check', input, homogeneous, message, assumed }, ans]
  }
  const { display, simplified, natural, dimension, formula, notes } = result
  const { text, latex, value, unit } = display
  const forms = { simplified: simplified?.text, natural: natural?.text }
  return [
    {
      kind: 'value',
      input,
      text,
      latex,
      ...forms,
      dimension,
      formula,
      notes: [...notes, ...thousandsDoubts(input)],
    },
    { value, unit },
  ]
}

/**
 * A typed text in the one spelling that the language of quantities reads: `sen 30°`, `max(1,5; 2,5)`, `10 000 m`. Units and
 * constants win over functions of the same name, until they are called. A formula has letters of its own, such as Ec, and
 * those that were `declared`.
 */
export function unitsText(text: string, declared: Readonly<Record<string, string>> = {}): string {
  const [expression, target] = splitConversion(text)
  if (!expression) return text
  const isLetter = (word: string) => LETTER_MEANINGS.has(word) || Object.hasOwn(declared, word)
  const names = expression.includes('=')
    ? (word: string) => isLetter(word) || isQuantityName(word)
    : isQuantityName
  const dialect: Dialect = { names, functions: OF_QUANTITIES, keepsUnknown: true }
  const aside: Token[] = []
  const line = normalizeUnitText(expression.replace(LETTER_TIMES, '*')).replace(UNIT_SIGNS, (sign) =>
    asideSign(aside.push({ kind: 'name', text: sign, isOwn: true }) - 1),
  )
  const written = writeText(
    readTokens(tokensOf(line, new Words(dialect), aside), dialect),
    unitsBesideNumbers,
  )
    .replaceAll("''", '″')
    .replaceAll("'", '′')
  return target === null ? written : `${written} → ${target}`
}

/** The x of 3 m x 4 m. */
const LETTER_TIMES = /(?<=[\p{L}\p{N}°%)]\s+)x(?=\s+[\d.,(√])/giu

/** What is an operand among units alone: the °C of J/°C, and the 1 of "5 1/h", which is how results are shown. */
const UNIT_SIGNS = /Δ?°[CFR](?!\p{L})|(?<=[*/(]\s*)°(?!\p{L})|‰|(?<=[\d)]\s+)1(?=\s*\/\s*\(?[\p{L}°])/gu

/** 5 km/h stays as it was written: there a unit belongs to its number. */
const unitsBesideNumbers: Spelling = (tree, write) => {
  if (tree.kind === 'call' && tree.name === 'nthRoot') return `root(${tree.parts.map(write).join(', ')})`
  const inside = grouped(tree)
  if (inside && tree.kind === 'bracket') {
    if (tree.open === '|') return `abs(${write(inside)})`
    // 1½ h are hours, where (1+1/2) h would have Planck's constant.
    const [, whole = 0, top, bottom] = /^(?:(\d+)\+)?(\d+)\/(\d+)$/.exec(write(inside)) ?? []
    if (top) return String(Number(whole) + Number(top) / Number(bottom))
  }
  if (tree.kind !== 'operation' || tree.sign) return undefined
  const [left, right] = tree.parts.map(write) as [string, string]
  // °C is one unit.
  return left + (left.endsWith('°') && !tree.isApart ? '' : ' ') + right
}

/** Answers a typed line. Never throws. */
export function evaluateTyped(text: string, options?: UnitsOptions): UnitsResult {
  try {
    return evaluateUnits(unitsText(text), options)
  } catch (error) {
    return { ok: false, kind: 'error', error: (error as Error).message }
  }
}

const OF_QUANTITIES: Dialect['functions'] = { min: 'list', max: 'list', hypot: 'list', root: [2] }

/** A letter that is not of this alphabet is one of the user's, like x0; m3 is a cubic metre. */
const isQuantityName = (word: string) =>
  !word.startsWith('π') &&
  (/^[^\x20-\x7e]|^\p{L}\d+$/u.test(word) ||
    findUnit(word.replace(/[23]$/, '')) !== null ||
    isConstantName(word))

/** The text as one more factor, where something that it could run into stands before it. */
export const asFactor = (text: string, before: string) =>
  /[\p{L}\p{N}_)°%‰′″]\s*$/u.test(before) && !/\s(to|en)\s+$/.test(before) && /^[\w(]/.test(text)
    ? `*${text}`
    : text

export interface Suggestion {
  label: string
  title: string
  isConstant: boolean
  /** What takes the place of the word. */
  text: string
}

/** The word that ends `before`, and the constants and units that it may begin. */
export function suggest(before: string): { word: string; suggestions: Suggestion[] } {
  const word = /[A-Za-zµμΩ°Δ_][\wµμΩ°Δ]*$/.exec(before)?.[0]
  if (!word) return { word: '', suggestions: [] }
  const rest = before.slice(0, -word.length)
  const constants = findConstants(word)
    .filter(({ id }) => id.toLowerCase().startsWith(word.toLowerCase()))
    .slice(0, 3)
    .map((constant) => {
      const text = constantText(constant, rest)
      return { label: constant.id, title: constant.name, isConstant: true, text: asFactor(text, rest) }
    })
  const units = searchUnits(word, 6).map(({ show, name, family }) => ({
    label: show,
    title: family ? `${name} · ${family}` : name,
    isConstant: false,
    text: show,
  }))
  const all = [...constants, ...units]
  return {
    word,
    suggestions: all.filter(({ text }, at) => all.findIndex((one) => one.text === text) === at).slice(0, 7),
  }
}

function variablesOf(ans: Settings['ans']): Record<string, Quantity> {
  try {
    return ans ? { ans: ans.unit ? makeQuantity(ans.value, ans.unit) : numberQuantity(ans.value) } : {}
  } catch {
    return {}
  }
}
