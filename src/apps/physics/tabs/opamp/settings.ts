/** What the tab keeps, which is texts as they were typed, and the experiment that they describe. */
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { longestPeriod, type Signal } from '../../../../domain/physics/electricity/signal.ts'
import { type ElectricUnit, parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import {
  activeInputs,
  activeParams,
  type ConfigId,
  mayBeInfinite,
  OpAmpConfigTable,
  OpAmpModelPresets,
  objectionTo,
  PARAMS,
  type ParamKey,
  type Values,
  validateOpAmpModel,
} from '../../../../domain/physics/op-amp/configurations.ts'
import type { Experiment } from '../../../../domain/physics/op-amp/simulator.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { readValue } from '../../../../kit/written-value.ts'
import { named, type SettingsOf } from '../../kit/fields.ts'
import { scopeTimeDivision } from '../../kit/oscilloscope.ts'

export const CONFIG_IDS = Object.keys(OpAmpConfigTable) as ConfigId[]
export const MOST_ZOOM = 9

/** 4,7k */
export const formatCompactValue = (value: number) => formatEngineering(value, '', 6).replace(/\s/g, '')

/**
 * The keys are what is stored and compared, as with `continua` in `readSignal`; the values are
 * only what the user sees.
 */
export const SHAPES = { seno: 'Seno', cuadrada: 'Cuadrada', triangular: 'Triangular', continua: 'Continua' }

/**
 * Turns a default signal into the texts a user might have typed. From 0.01 up the number is
 * written plainly with a decimal comma, so 0.5 gives "0,5"; smaller ones, and zero or negative
 * offsets, take the compact engineering form.
 */
const signalFields = ({ forma, A, f, offset, fase, ruido }: Signal) => ({
  forma: named(SHAPES, forma),
  A: String(A >= 0.01 ? A : formatCompactValue(A)).replace('.', ','),
  f: formatCompactValue(f),
  offset: String(offset >= 0.01 ? offset : formatCompactValue(offset)).replace('.', ','),
  fase: String(fase),
  ruido: String(ruido).replace('.', ','),
})
export type SignalTexts = SettingsOf<ReturnType<typeof signalFields>>

/**
 * The result is keyed by plain strings, which is why lookups in `datos`, `p` and `e` carry a `!`.
 */
const mapped = <From, To>(record: Record<string, From>, change: (value: From) => To) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]))

/**
 * Quantities stay as texts here and become numbers only in `readExperiment`, so a half-typed value
 * can be kept. Each configuration has its own entry in `datos`, and changing `cfg` leaves the
 * others as they were.
 */
export const OPAMP_FIELDS = {
  cfg: named(OpAmpConfigTable),
  /** By configuration: its parts, its form and its inputs. */
  datos: mapped(OpAmpConfigTable, ({ params, inputs }) => ({
    p: mapped(params, formatCompactValue),
    other: false,
    e: mapped(inputs, signalFields),
  })),
  modo: named({ ideal: 'Op-amp ideal', real: 'Op-amp real' }, 'real'),
  modelo: named({ ...OpAmpModelPresets, propio: 'Valores propios' }),
  A0: '200k',
  GBW: '1M',
  SR: '0,5',
  Vcc: '15',
  caida: '1,5',
  zoomT: saved.whole(0, -MOST_ZOOM, MOST_ZOOM),
  fantasma: true,
  corrientes: true,
  xy: false,
  /** By "configuration:channel", where the user has chosen. */
  ocultos: saved.dictionary(false, 100),
}
export type Settings = SettingsOf<typeof OPAMP_FIELDS>

/**
 * `other` is stored per configuration, so it has to be looked up under the current `cfg`.
 */
export const choiceOf = ({ cfg, datos }: Settings) => ({ id: cfg, other: datos[cfg]!.other })

export const inputUnit = (name: string) => (name.startsWith('I') ? 'A' : 'V')

/** The unit of each kind of value, and its slider: from, to, and whether those are powers of ten. Volts go from rail to rail. */
export const KINDS = {
  R: ['Ω', 1, 7, true],
  C: ['F', -12, -3, true],
  Is: ['A', -16, -6, true],
  T: ['°C', -40, 125, false],
  V: ['V', -13.5, 13.5, false],
} as const

/** Throws the sentence that says what is wrong with the part's text. */
export function readParam({ cfg, datos }: Settings, key: ParamKey): number {
  const [[name, kind], text] = [PARAMS[key], datos[cfg]!.p[key]!]
  // The whole group is optional, so a blank text also means an open part, as do "∞", "inf" or
  // "abierto". Where the part may not be infinite, the same text goes to the parser instead.
  const isOpen = mayBeInfinite(cfg, key) && /^\s*(∞|oo|inf|infinito|abiert[ao]?)?\s*$/i.test(text)
  const value = isOpen ? Number.POSITIVE_INFINITY : parseOpAmpValue(text, name, KINDS[kind][0])
  const objection = objectionTo(cfg, key, value)
  if (objection) throw new Error(objection)
  return value
}

/** Throws the sentence of the first text that cannot be used. */
export function readExperiment(settings: Settings): Experiment {
  const choice = choiceOf(settings)
  const { params } = OpAmpConfigTable[choice.id]
  // The table's own numbers fill in the parts that this form of the circuit doesn't use. Their
  // texts are never parsed, so a bad one cannot stop the experiment.
  const values = {
    ...params,
    ...Object.fromEntries(activeParams(choice).map((key) => [key, readParam(settings, key)])),
  } as Values
  const signals = activeInputs(choice).map((name) => readSignal(name, settings.datos[choice.id]!.e[name]!))
  const real = settings.modo === 'real'
  // An ideal experiment takes fixed figures and skips these three texts, so a mistake in them
  // matters only in real mode. Vcc and the drop are read in both, since Vsat is needed either way.
  const [A0, GBW, SR] = real
    ? [
        parseOpAmpValue(settings.A0, 'A₀'),
        parseOpAmpValue(settings.GBW, 'GBW', 'Hz'),
        parseOpAmpValue(settings.SR, 'SR', 'V/µs'),
      ]
    : [2e5, 1e6, 0.5]
  // SR is typed in V/µs and kept in V/s: 0.5 becomes 500 000. With the default texts Vsat is 15 −
  // 1.5 = 13.5 V.
  const opamp = {
    A0,
    GBW,
    SR: SR * 1e6,
    Vsat: parseOpAmpValue(settings.Vcc, 'Vcc', 'V') - parseOpAmpValue(settings.caida, 'la caída', 'V'),
  }
  const objection = validateOpAmpModel(opamp)
  if (objection) throw new Error(objection)

  const { R, C, Rf } = values
  // Time for a constant input to carry the integrator to 1.5 Vsat, or five time constants Rf·C if
  // that is sooner. With RC = 1 ms, Vsat = 13.5 V and 1 V at the input it is 20.25 ms. An open Rf
  // makes the second term infinite, so the first decides; `|| 1` avoids dividing by a zero offset.
  const ramp = Math.min((1.5 * opamp.Vsat * R * C) / (Math.abs(signals[0]!.offset) || 1), 5 * Rf * C)
  const period = longestPeriod(signals)
  // Two of the longest period when something oscillates, so 1 kHz asks for 2 ms. Constant inputs
  // have no finite period and get the ramp or 10 ms. The request is then split into ten scope
  // divisions, where the zoom applies.
  const wanted = Number.isFinite(period) ? 2 * period : choice.id === 'integrador' ? ramp : 0.01
  return {
    ...choice,
    values,
    signals,
    opamp,
    real,
    window: 10 * scopeTimeDivision(wanted / 10, settings.zoomT),
  }
}

/**
 * A blank text counts as 0, which suits every quantity but the frequency: that one then fails the
 * check for a positive value.
 */
function readSignal(name: string, texts: SignalTexts): Signal {
  // For a constant signal the amplitude, frequency and phase texts are not parsed at all. Its
  // frequency of 1 is a filler that passes the range checks.
  const isConstant = texts.forma === 'continua'
  const read = (text: string, what: string, unit: ElectricUnit = inputUnit(name)) =>
    text.trim() ? parseOpAmpValue(text, `${what} de ${name}`, unit) : 0
  const signal = {
    forma: texts.forma,
    A: isConstant ? 0 : read(texts.A, 'la amplitud'),
    f: isConstant ? 1 : read(texts.f, 'la frecuencia', 'Hz'),
    offset: read(texts.offset, isConstant ? 'el valor' : 'el offset'),
    fase: isConstant ? 0 : readPhase(name, texts.fase),
    ruido: read(texts.ruido, 'el ruido'),
  }
  if (signal.A < 0 || signal.ruido < 0)
    throw new Error(`La amplitud y el ruido de ${name} no pueden ser negativos.`)
  if (signal.f <= 0) throw new Error(`La frecuencia de ${name} debe ser positiva (o elige «Continua»).`)
  // Negative amplitude and noise have been refused by now, so the sum is the largest size the
  // signal is allowed to claim. The limits themselves are accepted.
  if (signal.f < 1e-6 || signal.f > 1e10 || signal.A + Math.abs(signal.offset) + signal.ruido > 1e6) {
    throw new Error(`La señal ${name} está fuera de lo que se puede simular.`)
  }
  return signal
}

/**
 * Blank means 0°. Otherwise `readValue` gives degrees, so "π/2" becomes 90, and its null becomes a
 * sentence that names the input.
 */
function readPhase(name: string, text: string): number {
  const degrees = text.trim() ? readValue(text, '°') : 0
  if (degrees === null)
    throw new Error(`Revisa la fase de ${name}: «${text}» no es un ángulo. Ejemplos: 90, π/2.`)
  return degrees
}

function parseOpAmpValue(text: string, name: string, unit?: ElectricUnit): number {
  try {
    return parseElectricValue(text, unit)
  } catch (error) {
    // The parser's message continues a sentence after the colon, so a leading "No" is put in lower
    // case.
    throw new Error(`Revisa ${name}: ${(error as Error).message.replace(/^No/, 'no')}`)
  }
}
