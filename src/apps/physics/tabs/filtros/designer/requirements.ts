/*
 * Turns the typed texts of the design form into checked numbers and then into the zeros and poles
 * of a filter. A spec is read first, and each bad value is refused with a message in the user's
 * language; the approximation then yields a prototype, which the filter type moves to the asked
 * frequency. The band helpers turn a centre and a width into edges.
 */
import { demand, isPositive } from '../../../../../domain/physics/checks.ts'
import { readFilterValue } from '../numbers.ts'
import { type ApproximationId, ApproximationTable, type PrototypeSpec } from './approximations.ts'
import { demandComputable, type FilterZpk, TURN } from './transfer.ts'
import { type FilterTypeId, FilterTypeTable } from './transformations.ts'

/** What the user asks for, as typed. */
export interface TypedRequirements extends Record<'fc' | 'f0' | 'B' | 'Q' | 'rp' | 'rs', string> {
  tipo: FilterTypeId
  aprox: ApproximationId
  n: number
  ancho: 'B' | 'Q'
}

/** What the user asks for, checked. */
export interface FilterSpec extends PrototypeSpec {
  tipo: FilterTypeId
  aprox: ApproximationId
  /** The cut-off, or the geometric centre of the band, in Hz. */
  f: number
  /** The width of the band; NaN for the other types. */
  B: number
}

/**
 * Passing `aprox` reads the same texts under another approximation than the chosen one.
 */
export function readFilterSpec(state: TypedRequirements, aprox = state.aprox): FilterSpec {
  const { tipo, n } = state
  const uses = ApproximationTable[aprox]
  // A ripple or attenuation that the approximation does not use is not even parsed, so leftover
  // text in its field cannot block the design. The fixed 1 and 40 dB pass every check below.
  const rp = uses.rp ? readFilterValue(state.rp, 'el rizado Ap (dB)', 'dB') : 1
  const rs = uses.rs ? readFilterValue(state.rs, 'la atenuación As (dB)', 'dB') : 40
  const [f, B] = FilterTypeTable[tipo].banda ? readBand(state) : [readCutoff(state), Number.NaN]
  demand(
    rp > 0,
    'El rizado de la banda de paso Ap debe ser mayor que 0 dB (con 0 dB no hay Chebyshev: sería Butterworth).',
  )
  demand(rs > 0, 'La atenuación de la banda de rechazo As debe ser mayor que 0 dB.')
  demand(aprox !== 'ellip' || rs > rp, 'En el elíptico la atenuación As debe ser mayor que el rizado Ap.')
  demand(rp <= 30 && rs <= 200, 'Rizado o atenuación fuera de lo razonable (Ap ≤ 30 dB, As ≤ 200 dB).')
  return { tipo, aprox, n, f, B, rp, rs }
}

/**
 * A notch goes by Q whatever `ancho` says.
 */
export const isGivenByQ = ({ tipo, ancho }: TypedRequirements) => ancho === 'Q' || tipo === 'notch'

/** Completes "fc es …". The gain of an all-pass falls nowhere. */
export const cutoffMeaning = ({ tipo, aprox }: Pick<FilterSpec, 'tipo' | 'aprox'>): string =>
  tipo === 'allpass' ? 'el corte del pasa bajos del que toma sus polos' : ApproximationTable[aprox].corte

export const approximationPrototype = (spec: FilterSpec) => ApproximationTable[spec.aprox].prototype(spec)

export function designFilterZpk(spec: FilterSpec): FilterZpk {
  // Hz become rad/s here. Where B is NaN the width is NaN too, which is harmless: the transforms
  // of those types take no width.
  const zpk = FilterTypeTable[spec.tipo].transform(approximationPrototype(spec), TURN * spec.f, TURN * spec.B)
  demandComputable(zpk)
  // The margin is relative to the pole's size, so it judges low and high frequencies alike: a pole
  // of modulus 1000 rad/s needs a real part below −1e-8.
  demand(
    zpk.p.every((pole) => pole.re < -1e-11 * pole.abs()),
    'Con esos valores no sale un filtro estable: sus polos quedan pegados al eje jω. Ensancha la banda o baja el orden.',
  )
  return zpk
}

/** f₁·f₂ = f₀² and f₂ − f₁ = B. */
export function bandEdges(f0: number, B: number): [f1: number, f2: number] {
  // With f0 = 1000 and B = 1500, hypot(750, 1000) = 1250 gives f₂ = 2000 and f₁ = 500. Dividing
  // for f₁, instead of subtracting B, keeps its digits when the band is very wide.
  const f2 = Math.hypot(B / 2, f0) + B / 2
  return [(f0 / f2) * f0, f2]
}

/** The one or two frequencies at which the filter does what its prototype does at Ω. */
export function edgesAt({ tipo, f, B }: FilterSpec, omega = 1): number[] {
  // A high-pass or band-stop runs its prototype backwards: at Ω = 2 a 1000 Hz high-pass gives 500
  // Hz, a low-pass 2000 Hz.
  const stretch = tipo === 'lpf' || tipo === 'bpf' ? omega : 1 / omega
  return FilterTypeTable[tipo].banda ? bandEdges(f, B * stretch) : [f * stretch]
}

function readCutoff({ fc }: TypedRequirements): number {
  const f = readFilterValue(fc, 'la frecuencia de corte fc', 'Hz')
  demand(f > 0, 'La frecuencia de corte fc debe ser positiva.')
  return f
}

function readBand(state: TypedRequirements): [f0: number, B: number] {
  const f0 = readFilterValue(state.f0, 'la frecuencia central f₀', 'Hz')
  const Q = isGivenByQ(state) ? readFilterValue(state.Q, 'el factor de calidad Q') : null
  demand(Q === null || Q > 0, 'Q debe ser positivo.')
  // Zero was refused above, so a falsy Q can only be null, meaning the width was typed. A centre
  // of 50 Hz with Q = 5 gives B = 10 Hz.
  const B = Q ? f0 / Q : readFilterValue(state.B, 'el ancho de banda B', 'Hz')
  demand(f0 > 0, 'La frecuencia central f₀ debe ser positiva.')
  demand(isPositive(B), 'El ancho de banda B debe ser positivo (o un Q positivo).')
  return [f0, B]
}
