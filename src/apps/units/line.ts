/** A line of the tab Calcular: what it gives, and what may be written into it. */

import { isPureUnit } from '../../domain/quantities/calculator/names.ts'
import { undefinedLetter } from '../../domain/quantities/calculator/units-line.ts'
import { unitsNumerals, unitsText } from '../../domain/quantities/language/typed-text.ts'
import { makeQuantity, numberQuantity, type Quantity } from '../../domain/quantities/quantity.ts'
import { searchUnits } from '../../domain/quantities/units/search.ts'
import {
  evaluateUnits,
  splitConversion,
  type UnitsOptions,
  type UnitsResult,
} from '../../domain/quantities/units-engine.ts'
import type { AngleUnit } from '../../engines/engine.ts'
import { withLastBrackets } from '../../engines/text/brackets.ts'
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
  typed: string,
  { ans, sig, notation }: Settings,
  angle: AngleUnit,
): [UnitsCalcEntry, Settings['ans']] {
  const input = typed
    .split(/(→|->)/)
    .map(withLastBrackets)
    .join('')
  const result = evaluateTyped(input, { vars: variablesOf(ans), digits: sig, notation, angle })
  if (result.kind === 'error') return [{ kind: 'error', input, error: result.error }, ans]
  if (result.kind === 'check') {
    const { ok, homogeneous, message, assumed } = result.check
    if (!ok) return [{ kind: 'error', input, error: message }, ans]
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
      notes: [...notes, ...unitsNumerals(input)],
    },
    { value, unit },
  ]
}

/** Answers a typed line. Never throws. */
export function evaluateTyped(text: string, options?: UnitsOptions): UnitsResult {
  try {
    const written = unitsText(text)
    const [expression] = splitConversion(written)
    // m → cm is about the unit; in F·2 mol, F is no farad.
    const letter = isPureUnit(expression, NO_NAMES)
      ? undefined
      : undefinedLetter(written, options?.vars ?? {})
    if (letter) throw new Error(`«${letter}» no tiene valor. Si es la unidad, escribe 1 ${letter}.`)
    return evaluateUnits(written, options)
  } catch (error) {
    return { ok: false, kind: 'error', error: (error as Error).message }
  }
}

const NO_NAMES: ReadonlySet<string> = new Set()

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
    // g_n before g_electron, and m_e before m_W_Z.
    .toSorted((one, other) => one.id.length - other.id.length)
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
