/** The fifteen circuits: their parts, their inputs and what can be seen of them. All values are in SI units. */
import type { Signal, Waveform } from '../electricity/signal.ts'

/**
 * The keys are what a configuration's `group` may hold, since `OpAmpConfig` takes its type from
 * this object.
 */
export const OPAMP_GROUPS = {
  amp: 'Amplificadores lineales',
  din: 'Con condensador',
  comp: 'Comparadores',
  conv: 'Convertidores',
  nolin: 'No lineales',
}

/** `T` is in °C. Only the integrator's Rf and the load RL may be infinite, and only Rs zero. */
export const PARAMS = {
  R: ['R', 'R'],
  R1: ['R₁', 'R'],
  R2: ['R₂', 'R'],
  R3: ['R₃', 'R'],
  R4: ['R₄', 'R'],
  Rf: ['R_f', 'R'],
  RG: ['R_G', 'R'],
  Rs: ['R_s', 'R'],
  RL: ['R_L', 'R'],
  C: ['C', 'C'],
  Vref: ['V_ref', 'V'],
  Is: ['Is', 'Is'],
  T: ['T', 'T'],
} as const
export type ParamKey = keyof typeof PARAMS
/**
 * Each key is required here, although a circuit has just some of the parts; the table therefore
 * holds a `Partial`.
 */
export type Values = Record<ParamKey, number>

export interface OpAmpConfig {
  name: string
  group: keyof typeof OPAMP_GROUPS
  /**
   * The default values. The keys also say which parts the circuit has, and in which order
   * `activeParams` lists them.
   */
  params: Partial<Values>
  /** By name, with their default signals. */
  inputs: Record<string, Signal>
  /** What else has a channel: `y`, `y1` and `y2` are outputs of op-amps. */
  extras?: ('y' | 'y1' | 'y2' | 'vL' | 'comp')[]
  /** The labels of the circuit's two forms, where it has two. */
  variants?: [usual: string, other: string]
}

/**
 * `more` is spread last, so it replaces the zeros: `fase: 180` is what sets the two inputs of
 * `instrumentacion` against each other.
 */
const wave = (forma: Waveform, A: number, f: number, more: Partial<Signal> = {}): Signal => ({
  forma,
  A,
  f,
  offset: 0,
  fase: 0,
  ruido: 0,
  ...more,
})
/**
 * Several circuits share this one object, so a caller that wants another signal must copy it and
 * not write into it.
 */
const SINE = { Vi: wave('seno', 1, 1e3) }
/**
 * The level of a constant lies in `offset`, not in its amplitude.
 */
const TWO_VOLTS = wave('continua', 0, 1e3, { offset: 2 })

/**
 * `satisfies` checks the entries and yet keeps their literal keys, from which `ConfigId` is made.
 * The order of `inputs` matters: `activeInputs` cuts from the end, so V3 must stay last in
 * `sumador`.
 */
const TABLE = {
  inversor: { name: 'Inversor', group: 'amp', params: { R1: 1e3, R2: 4.7e3 }, inputs: SINE },
  noinversor: { name: 'No inversor', group: 'amp', params: { R1: 1e3, R2: 2.2e3 }, inputs: SINE },
  seguidor: {
    name: 'Seguidor de voltaje (buffer)',
    group: 'amp',
    params: {},
    inputs: { Vi: wave('seno', 2, 1e3) },
  },
  sumador: {
    name: 'Sumador inversor',
    group: 'amp',
    params: { R1: 1e4, R2: 1e4, R3: 1e4, Rf: 1e4 },
    inputs: { V1: SINE.Vi, V2: TWO_VOLTS, V3: wave('cuadrada', 0.5, 3e3) },
    variants: ['2 entradas', '3 entradas'],
  },
  restador: {
    name: 'Restador (diferencial)',
    group: 'amp',
    params: { R1: 1e4, R2: 22e3, R3: 1e4, R4: 22e3 },
    inputs: { V1: wave('seno', 1, 1e3, { offset: 2 }), V2: TWO_VOLTS },
  },
  instrumentacion: {
    name: 'Amplificador de instrumentación',
    group: 'amp',
    params: { R: 1e4, RG: 1e3, R2: 1e4, R3: 1e4 },
    inputs: {
      V1: wave('seno', 0.1, 1e3, { offset: 2 }),
      V2: wave('seno', 0.1, 1e3, { offset: 2, fase: 180 }),
    },
    extras: ['y1', 'y2'],
  },
  integrador: {
    name: 'Integrador',
    group: 'din',
    params: { R: 1e4, C: 1e-8, Rf: 1e6 },
    inputs: { Vi: wave('cuadrada', 1, 1e3) },
  },
  derivador: {
    name: 'Derivador',
    group: 'din',
    params: { C: 1e-7, R: 1e4, Rs: 0 },
    inputs: { Vi: wave('triangular', 1, 500) },
  },
  comparador: {
    name: 'Comparador de voltaje',
    group: 'comp',
    params: { Vref: 0.5 },
    inputs: { Vi: wave('seno', 2, 1e3) },
  },
  schmitt: {
    name: 'Comparador con histéresis (Schmitt)',
    group: 'comp',
    params: { R1: 1e4, R2: 47e3, Vref: 0 },
    inputs: { Vi: wave('seno', 4, 500, { ruido: 0.5 }) },
    extras: ['comp'],
    variants: ['Comparar con un comparador simple (CH3)', 'Solo el Schmitt'],
  },
  transimpedancia: {
    name: 'Corriente → voltaje (transimpedancia)',
    group: 'conv',
    params: { Rf: 1e4 },
    inputs: { Ii: wave('seno', 1e-4, 1e3, { offset: 1.5e-4 }) },
  },
  howland: {
    name: 'Voltaje → corriente (Howland)',
    group: 'conv',
    params: { R1: 1e4, R2: 1e4, R3: 1e4, R4: 1e4, RL: 1e3 },
    inputs: SINE,
    extras: ['y', 'vL'],
    variants: ['Howland (carga a tierra)', 'Carga flotante'],
  },
  log: {
    name: 'Logarítmico',
    group: 'nolin',
    params: { R: 1e4, Is: 1e-12, T: 27 },
    inputs: { Vi: wave('triangular', 2.45, 500, { offset: 2.5 }) },
  },
  antilog: {
    name: 'Antilogarítmico (exponencial)',
    group: 'nolin',
    params: { R: 1e4, Is: 1e-12, T: 27 },
    inputs: { Vi: wave('triangular', 0.07, 500, { offset: 0.45 }) },
  },
  rectificador: {
    name: 'Rectificador de precisión',
    group: 'nolin',
    params: { R1: 1e4, R2: 1e4, Rf: 1e4, Is: 1e-14 },
    inputs: SINE,
    extras: ['y'],
    variants: ['Media onda', 'Onda completa'],
  },
} satisfies Record<string, OpAmpConfig>
export type ConfigId = keyof typeof TABLE
/**
 * The same object under a wider type, so that `extras` can be read for any id, even one whose
 * entry does not have it.
 */
export const OpAmpConfigTable: Record<ConfigId, OpAmpConfig> = TABLE

/** A configuration in one of its forms. */
export interface Choice {
  id: ConfigId
  /** The second of its `variants`. */
  other: boolean
}

/**
 * Takes the circuit's parts in table order and drops those that play no role in the chosen form.
 * The usual `sumador` gives R1, R2 and Rf; its other form adds R3.
 */
export function activeParams({ id, other }: Choice): ParamKey[] {
  // An id that is not listed for its form yields undefined below, and then keeps its whole set of
  // parts.
  const unused: Partial<Record<ConfigId, string[]>> = other
    ? { howland: ['R2', 'R3', 'R4'], rectificador: ['R2'] }
    : { sumador: ['R3'], rectificador: ['Rf'] }
  return (Object.keys(TABLE[id].params) as ParamKey[]).filter((key) => !unused[id]?.includes(key))
}

/**
 * Just the usual `sumador` loses an input, V3. The 3 cuts nothing, as no circuit has more than
 * three.
 */
export const activeInputs = ({ id, other }: Choice) =>
  Object.keys(TABLE[id].inputs).slice(0, id === 'sumador' && !other ? 2 : 3)

/**
 * The second form of `schmitt` is the one without the plain comparator, so its `comp` channel
 * goes. Elsewhere both forms have the same extras.
 */
export const extraChannels = ({ id, other }: Choice) =>
  id === 'schmitt' && other ? [] : (OpAmpConfigTable[id].extras ?? [])

/**
 * Decides both whether `objectionTo` accepts infinity and whether its message offers it. Rf must
 * stay finite outside the integrator, as in `sumador`.
 */
export const mayBeInfinite = (id: ConfigId, key: ParamKey) =>
  key === 'RL' || (id === 'integrador' && key === 'Rf')

/** Why a part cannot have that value; null when it can. */
export function objectionTo(id: ConfigId, key: ParamKey, value: number): string | null {
  const [name, kind] = PARAMS[key]
  // A voltage may be zero or negative. NaN fails the comparison and is objected to as well.
  if (kind === 'V') return Math.abs(value) <= 1e6 ? null : `Revisa ${name}.`
  if (kind === 'T') {
    if (value > 1000) return 'La temperatura no puede pasar de 1000 °C.'
    // Absolute zero itself is refused: the thermal voltage would be 0 there, and the diode's law
    // divides by it.
    return value > -273.15 ? null : 'La temperatura debe estar por encima del cero absoluto (−273,15 °C).'
  }
  // These exceptions must come before the general tests, because zero is not positive and infinity
  // lies above 1e15.
  if ((key === 'Rs' && value === 0) || (mayBeInfinite(id, key) && value === Number.POSITIVE_INFINITY))
    return null
  // One range serves ohms, farads and amperes. An infinite R1 ends here too, with the message
  // about what can be simulated.
  if (value > 0)
    return value >= 1e-20 && value <= 1e15 ? null : `${name} está fuera de lo que se puede simular.`
  // From here on the value is zero, negative or NaN, and what differs is how the message explains
  // it.
  if (kind === 'Is') return 'La corriente de saturación Is del diodo debe ser positiva (p. ej. 1p).'
  // Just `integrador` and `derivador` have a C, so two verbs are enough.
  if (kind === 'C')
    return `${name} debe ser una capacidad positiva: con C = 0 no hay nada que ${id === 'integrador' ? 'integre' : 'derive'}.`
  // What is left is a resistance. A zero Rf brings the hint about ∞ in the integrator, but not in
  // `sumador`.
  return `${name} debe ser una resistencia positiva${mayBeInfinite(id, key) ? ' (o ∞ para quitarla)' : ''}: con ${name} = ${value} el circuito no está definido.`
}

/** A single pole, a greatest speed in V/s, and two rails. */
export interface OpAmpModel {
  /**
   * A plain ratio, not decibels.
   */
  A0: number
  /**
   * In Hz. The pole lies at GBW / A0: for the 741, 1e6 / 2e5 = 5 Hz.
   */
  GBW: number
  /**
   * In V/s, unlike the presets: their 0.5 has to be multiplied by 1e6, which gives 5e5.
   */
  SR: number
  /**
   * The rails are symmetric, at +Vsat and −Vsat.
   */
  Vsat: number
}

/** SR is in V/µs here, as data sheets give it. */
export const OpAmpModelPresets = {
  '741': { name: 'µA741', A0: 2e5, GBW: 1e6, SR: 0.5 },
  TL081: { name: 'TL081 (JFET)', A0: 2e5, GBW: 3e6, SR: 13 },
  LM358: { name: 'LM358', A0: 1e5, GBW: 1e6, SR: 0.3 },
  OPA134: { name: 'OPA134 (audio)', A0: 1e6, GBW: 8e6, SR: 20 },
}

/**
 * Returns the first objection found, or null. SR must already be in V/s.
 */
export function validateOpAmpModel({ A0, GBW, SR, Vsat }: OpAmpModel): string | null {
  // Written as a negated range, so that NaN is refused too; the same holds for the next two
  // checks.
  if (!(Vsat > 0 && Vsat <= 1e6))
    return 'La alimentación Vcc debe ser mayor que la caída hasta la saturación (Vsat = Vcc − caída > 0).'
  // In decibels the bounds are 20·log10(10) = 20 and 20·log10(1e9) = 180.
  if (!(A0 >= 10 && A0 <= 1e9))
    return 'La ganancia en lazo abierto A₀ debe estar entre 10 y 10⁹ (20 a 180 dB).'
  if (!(GBW >= 1e3 && GBW <= 1e10))
    return 'El producto ganancia-ancho de banda GBW debe estar entre 1 kHz y 10 GHz.'
  // The message speaks in V/µs: 1e3 V/s is 0.001 V/µs, and 1e11 V/s is 1e5 V/µs.
  return SR >= 1e3 && SR <= 1e11 ? null : 'El slew rate SR debe estar entre 0,001 y 10⁵ V/µs.'
}
