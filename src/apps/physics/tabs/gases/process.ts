import { demand } from '../../../../domain/physics/checks.ts'
import {
  applyGasLaw,
  demandAmount,
  freeVariables,
  type GasState,
  type IdealGas,
  solveIdealGas,
} from '../../../../domain/physics/heat/ideal-gas.ts'
import { makeQuantity, Quantity } from '../../../../domain/quantities/quantity.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { readValue } from '../../../../kit/written-value.ts'
import { formatMeasure, measureLatex, typedNumber } from '../../kit/format.ts'
import { type Settings, UNITS } from './settings.ts'

export type Variable = keyof IdealGas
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

/** A typed value, in SI units: in the unit that follows it, else in the one of the list. */
export function readMeasure(settings: Settings, variable: Variable, text: string): number {
  const [number, unit = settings[`u${variable}`]] = splitUnit(variable, text)
  const value = readNumber(number)
  return value === null ? Number.NaN : displayUnit(unit).toSI(value)
}

/**
 * "300 K", "2atm", "500 ml" or "25 ºC" as a number and a unit of the lists. What is in any other, such as 1013 hPa, is told in the
 * one in which it is shortest.
 */
function splitUnit(variable: Variable, text: string): [number: string, unit?: string] {
  const [, number, symbol] = /^(.*?[^\s°º])\s*[°º]?(\p{L}+(?:³|\^?3)?)$/u.exec(text.trim()) ?? []
  const plain = (unit = '') => unit.toLowerCase().replace(/³|\^3/, '3')
  const unit = UNITS[variable].find((id) => plain(id) === plain(symbol))
  if (number && unit) return [number, unit]
  const [first] = UNITS[variable].map(displayUnit)
  const value = /\d/.test(text) && readNumber(text) === null ? readValue(text, first!.symbol) : null
  if (value === null) return [text]
  const readings = UNITS[variable].map((id): [string, string] => [
    displayUnit(id).fieldText(first!.toSI(value)),
    id,
  ])
  return readings.reduce((short, reading) => (reading[0].length < short[0].length ? reading : short))
}

/** Of the variables of a state, the one written longest ago, or the first that never was: it follows from the others. */
function oldest<Name extends Variable>(
  names: readonly Name[],
  state: 1 | 2,
  written: readonly string[],
): Name {
  const age = (name: Name) => written.indexOf(name + state)
  return names.reduce((old, name) => (age(name) < age(old) ? name : old))
}

/**
 * The value of the initial state that is not given. An amount alone fills the volume that it needs; at a temperature that
 * was given too, it has the pressure that it takes in the volume that stands there.
 */
export function unknownOf({ written }: Settings): Variable {
  const isInVessel = written.includes('n1') && written.includes('T1')
  return oldest(isInVessel ? ['n', 'P', 'V', 'T'] : INITIAL, 1, written)
}

/** The final value that follows from the others. */
export const resultOf = ({ law, written }: Settings): keyof GasState => oldest(freeVariables(law), 2, written)

function solveInitial(settings: Settings) {
  const follows = unknownOf(settings)
  const given = INITIAL.filter((variable) => variable !== follows).map((variable) => {
    const value = readMeasure(settings, variable, settings[`${variable}1`])
    demand(!Number.isNaN(value), MISSING[variable])
    return [variable, value]
  })
  return { follows, ...solveIdealGas(follows, Object.fromEntries(given)) }
}

/** The process that the settings describe. It keeps the ranges that it is given: they must not follow a drag. */
export function solveProcess(settings: Settings, kept?: Ranges) {
  const { law, P2: P, V2: V, T2: T } = settings
  const { n, follows, ...s1 } = solveInitial(settings)
  const result = resultOf(settings)
  const s2 = applyGasLaw(law, s1, { P, V, T }, result)
  const ranges: Ranges = kept ?? {
    V: [Math.min(0.25 * s1.V, s2.V), Math.max(3 * s1.V, s2.V)],
    T: [Math.min(0.2 * s1.T, s2.T), Math.max(3 * s1.T, s2.T)],
  }
  const units = { P: displayUnit(settings.uP), V: displayUnit(settings.uV), T: displayUnit(settings.uT) }
  // The state that the answer speaks of is the one that the cylinder shows.
  const seen: 1 | 2 = askedStates(settings).includes(2) ? 2 : 1
  return { law, s1, s2, n, ranges, units, follows, result, seen }
}

/**
 * The states whose computed value is the answer, the one asked for first. Who writes an amount, or a whole state, after the final
 * values asks for the initial one; else it is named only where the final one rests on it.
 */
export function askedStates(settings: Settings): (1 | 2)[] {
  const { law, written } = settings
  const isFinal = (value: string) => value.endsWith('2')
  const since = written.slice(written.findLastIndex(isFinal) + 1)
  const isStateAsked =
    since.includes('n1') || (['P1', 'V1', 'T1'] as const).every((one) => since.includes(one))
  if (isStateAsked) return written.some(isFinal) ? [1, 2] : [1]
  const follows = unknownOf(settings)
  return freeVariables(law).some((free) => free === follows) ? [2, 1] : [2]
}

/** The changes when a value of the initial state is written, perhaps with its unit. */
export function withInitial(settings: Settings, variable: Variable, text: string): Partial<Settings> {
  // What is emptied is not given, and follows from the others.
  if (!text.trim())
    return { [`${variable}1`]: '', written: settings.written.filter((value) => value !== `${variable}1`) }
  if (variable === 'n') {
    const n = readMeasure(settings, 'n', text)
    demand(!Number.isNaN(n), MISSING.n)
    demandAmount(n)
  }
  const [number, unit = settings[`u${variable}`]] = splitUnit(variable, text)
  const changes = {
    [`${variable}1`]: number,
    [`u${variable}`]: unit,
    written: writtenLast(settings, `${variable}1`),
  }
  return withVolume(settings, changes)
}

/** The changes when a final value is chosen, in SI units. */
export const withFinal = (
  settings: Settings,
  variable: keyof GasState,
  value: number,
): Partial<Settings> => ({
  [`${variable}2`]: value,
  written: writtenLast(settings, `${variable}2`),
})

/** The changes when another unit is chosen: all values keep their size, and are told in it. */
export function withUnit(settings: Settings, variable: 'P' | 'V' | 'T', unit: string): Partial<Settings> {
  const initial = `${variable}1` as const
  const value = readMeasure(settings, variable, settings[initial])
  return {
    [`u${variable}`]: unit,
    ...(!Number.isNaN(value) && { [initial]: displayUnit(unit).fieldText(value) }),
  }
}

/** The changes that make the final state the initial one of the next process. */
export const continueFrom = ({ s2, units }: Process): Partial<Settings> => ({
  P1: units.P.fieldText(s2.P),
  V1: units.V.fieldText(s2.V),
  T1: units.T.fieldText(s2.T),
  V2: s2.V,
  T2: s2.T,
  written: [],
})

const writtenLast = ({ written }: Settings, value: Settings['written'][number]) => [
  ...written.filter((other) => other !== value),
  value,
]

/** Until V₂ is written, it keeps its ratio to V₁. */
function withVolume(settings: Settings, changes: Partial<Settings>): Partial<Settings> {
  const growth = initialVolume({ ...settings, ...changes }) / initialVolume(settings)
  return growth > 0 && !settings.written.includes('V2') ? { ...changes, V2: settings.V2 * growth } : changes
}

function initialVolume(settings: Settings): number {
  try {
    return solveInitial(settings).V
  } catch {
    return Number.NaN
  }
}

const INITIAL = ['n', 'V', 'P', 'T'] as const
const MISSING = {
  P: 'Escribe la presión inicial P₁ (un número, por ejemplo 1 o 101,3).',
  V: 'Escribe el volumen inicial V₁ (un número, por ejemplo 10).',
  T: 'Escribe la temperatura inicial T₁ (un número, por ejemplo 25).',
  n: 'Escribe la cantidad de gas n en moles.',
}
