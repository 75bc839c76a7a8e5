import { demand } from '../../../../domain/physics/checks.ts'
import {
  applyGasLaw,
  type GasState,
  molesFromState,
  pressureFromMoles,
  volumeFromMoles,
} from '../../../../domain/physics/heat/ideal-gas.ts'
import { makeQuantity, Quantity } from '../../../../domain/quantities/quantity.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { formatMeasure, measureLatex, typedNumber } from '../../kit/format.ts'
import { type Settings, UNITS } from './settings.ts'

export type Variable = keyof GasState
export type Process = ReturnType<typeof solveProcess>

/** How far the final values can be slid or dragged, in SI units. */
export type Ranges = Record<'V' | 'T', readonly [low: number, high: number]>

/** A unit of the lists, with the ways from the SI to what is shown in it. */
export function displayUnit(id: string) {
  const symbol = id === 'C' || id === 'F' ? `°${id}` : id
  const unit = makeQuantity(1, symbol).unit!
  const of = (si: number) => (symbol === 'K' ? si : new Quantity(si, unit.dim).valueIn(unit))
  const toSI = (value: number) => makeQuantity(value, unit).si
  /** Four digits, or all of the whole part: 101325 Pa is not to be read as 101300 Pa. */
  function digitsOf(si: number) {
    const whole = Math.floor(Math.log10(Math.abs(of(si)))) + 1
    return whole > 4 && whole <= 9 ? whole : 4
  }
  return {
    symbol,
    of,
    toSI,
    /** The shortest text for a field that still is the value: 1 atm comes back from any other unit as 1. */
    fieldText(si: number) {
      const shortened = [0, ...Array.from({ length: 13 }, (_, at) => Number(of(si).toPrecision(at + 1)))]
      const found = shortened.find((short) => Math.abs(toSI(short) - si) <= 1e-11 * Math.abs(si))
      return typedNumber(found ?? of(si), 15)
    },
    text: (si: number, digits = digitsOf(si)) => formatMeasure(of(si), symbol, digits),
    latex: (si: number, digits = digitsOf(si)) => measureLatex(of(si), symbol, digits),
  }
}

/** What is typed in a field of the initial state, in SI units. */
export function readInitial(settings: Settings, variable: Variable): number {
  const value = readMeasure(settings, variable, settings[`${variable}1`])
  demand(value !== null, MISSING[variable])
  return value
}

/** A typed value, in SI units: in the unit that follows it, else in the one of the list. */
export function readMeasure(settings: Settings, variable: Variable, text: string): number | null {
  const [number, unit = settings[`u${variable}`]] = splitUnit(variable, text)
  const value = readNumber(number)
  return value === null ? null : displayUnit(unit).toSI(value)
}

/** "300 K", "2atm", "500 ml" or "25 ºC" as a number and a unit of the lists. */
function splitUnit(variable: Variable, text: string): [number: string, unit?: string] {
  const [, number, symbol] = /^(.*?[^\s°º])\s*[°º]?(\p{L}+(?:³|\^?3)?)$/u.exec(text.trim()) ?? []
  const plain = (unit = '') => unit.toLowerCase().replace(/³|\^3/, '3')
  const unit = UNITS[variable].find((id) => plain(id) === plain(symbol))
  return number && unit ? [number, unit] : [text]
}

/** The process that the settings describe. It keeps the ranges that it is given: they must not follow a drag. */
export function solveProcess(settings: Settings, kept?: Ranges) {
  const { law } = settings
  const s1 = { P: readInitial(settings, 'P'), V: readInitial(settings, 'V'), T: readInitial(settings, 'T') }
  const s2 = applyGasLaw(law, s1, { V: settings.V2, T: settings.T2 })
  const ranges: Ranges = kept ?? {
    V: [Math.min(0.25 * s1.V, s2.V), Math.max(3 * s1.V, s2.V)],
    T: [Math.min(0.2 * s1.T, s2.T), Math.max(3 * s1.T, s2.T)],
  }
  const units = { P: displayUnit(settings.uP), V: displayUnit(settings.uV), T: displayUnit(settings.uT) }
  return { law, s1, s2, n: molesFromState(s1), ranges, units, found: settings.isFound && settings.unknown }
}

/** The changes when a value of the initial state is written, perhaps with its unit: V₂ keeps its ratio to V₁. */
export function withInitial(settings: Settings, variable: Variable, text: string): Partial<Settings> {
  const [number, unit = settings[`u${variable}`]] = splitUnit(variable, text)
  const changes = { [`${variable}1`]: number, [`u${variable}`]: unit, isFound: false }
  if (variable === 'T') return changes
  const volume = (typed: string) => readMeasure(settings, 'V', typed) ?? 0
  const [before, after] = [volume(settings.V1), volume(text)]
  const V2 = variable === 'V' && before > 0 && after > 0 ? settings.V2 * (after / before) : settings.V2
  return { ...changes, V2, unknown: variable === 'V' ? 'P' : 'V' }
}

/** The changes when the amount of gas is written: what is unknown of its initial state follows. */
export function withMoles(settings: Settings, n: number): Partial<Settings> {
  const { unknown } = settings
  const T = readInitial(settings, 'T')
  const value =
    unknown === 'P'
      ? pressureFromMoles(n, readInitial(settings, 'V'), T)
      : volumeFromMoles(n, readInitial(settings, 'P'), T)
  const text = typedNumber(displayUnit(settings[`u${unknown}`]).of(value))
  return { ...withInitial(settings, unknown, text), unknown, isFound: true }
}

/** The changes when a value of the initial state is to be given in another unit. */
export function withInitialUnit(settings: Settings, variable: Variable, unit: string): Partial<Settings> {
  const isNumber = readNumber(settings[`${variable}1`]) !== null
  const text = isNumber && displayUnit(unit).fieldText(readInitial(settings, variable))
  return { [`u${variable}`]: unit, ...(text && { [`${variable}1`]: text }) }
}

/** The changes that make the final state the initial one of the next process. */
export const continueFrom = ({ s2, units }: Process): Partial<Settings> => ({
  P1: units.P.fieldText(s2.P),
  V1: units.V.fieldText(s2.V),
  T1: units.T.fieldText(s2.T),
  isFound: false,
})

const MISSING = {
  P: 'Escribe la presión inicial P₁ (un número, por ejemplo 1 o 101,3).',
  V: 'Escribe el volumen inicial V₁ (un número, por ejemplo 10).',
  T: 'Escribe la temperatura inicial T₁ (un número, por ejemplo 25).',
}
