/** The sampled versions of a design: IIR by the bilinear transform, FIR by a window. */

import { demand } from '../../../../../domain/physics/checks.ts'
import { ComplexNumber, complex } from '../../../../../engines/complex/number.ts'
import { formatMeasure } from '../../../kit/format.ts'
import { evaluate, fromRoots, type Polynomial } from './polynomials.ts'
import { approximationPrototype, edgesAt, type FilterSpec } from './requirements.ts'
import { evaluateTransfer, type FilterZpk, TURN } from './transfer.ts'
import { FilterTypeTable } from './transformations.ts'

/** Each is a sum of cosines, with these weights. */
export const FIR_WINDOWS = {
  hamming: { nombre: 'Hamming', weights: [0.54, -0.46] },
  hann: { nombre: 'Hann', weights: [0.5, -0.5] },
  blackman: { nombre: 'Blackman', weights: [0.42, -0.5, 0.08] },
  boxcar: { nombre: 'Rectangular', weights: [1] },
}
export type WindowId = keyof typeof FIR_WINDOWS

const hertz = (f: number) => formatMeasure(f, 'Hz')

/** In the z plane, with as many zeros as poles. The edges are prewarped, and so stay in their place. */
export function designIirBilinear(spec: FilterSpec, fs: number): FilterZpk {
  const edges = edgesAt(spec)
  demand(
    edges.at(-1)! < fs / 2,
    `Con fs = ${hertz(fs)} el límite de Nyquist es ${hertz(fs / 2)}: el borde del filtro (${hertz(edges.at(-1)!)}) debe quedar por debajo.`,
  )
  // In units of 2·fs, s = (z − 1)/(z + 1).
  const [low, high = low] = edges.map((f) => Math.tan((Math.PI * f) / fs)) as [number, number?]
  const analog = FilterTypeTable[spec.tipo].transform(
    approximationPrototype(spec),
    Math.sqrt(low * high),
    high - low,
  )
  // The zero of an all-pass at s = 1 would go to infinity.
  const one = complex(analog.z.some((zero) => zero.equals(complex(1), 0)) ? 1 + Number.EPSILON : 1)
  const mapped = (root: ComplexNumber) => one.add(root).div(one.sub(root))
  const p = analog.p.map(mapped)
  demand(
    p.every((pole) => pole.abs() < 1 - 1e-13),
    'Con esa fs los polos del filtro digital no se distinguen de la circunferencia unidad: acerca fs a las frecuencias del filtro.',
  )
  return {
    z: p.map((_, at) => (analog.z[at] ? mapped(analog.z[at]) : complex(-1))),
    p,
    k: evaluateTransfer(analog, one).re,
  }
}

export const iirResponse = (iir: FilterZpk, f: number, fs: number) =>
  evaluateTransfer(iir, ComplexNumber.polar(1, (TURN * f) / fs))

/** Of z⁻ᵏ, with a₀ = 1. */
export const iirCoefficients = ({ z, p, k }: FilterZpk): Record<'b' | 'a', Polynomial> => ({
  b: fromRoots(z)
    .map((coefficient) => k * coefficient)
    .reverse(),
  a: fromRoots(p).toReversed(),
})

/**
 * Whether a recursion with these very doubles is stable, by the Schur-Cohn test. In whole numbers of 600 bits: doubles
 * would lose in the test the same digits that it asks about.
 */
export function isStableDenominator(a: Polynomial): boolean {
  let row = a.map((coefficient) => BigInt(Math.round(coefficient * 2 ** 600)))
  while (row.length > 1) {
    const [first, last, mirrored] = [row[0]!, row.at(-1)!, row.toReversed()]
    if (last >= first || -last >= first) return false
    row = row.slice(0, -1).map((coefficient, k) => coefficient - (last * mirrored[k]!) / first)
  }
  return true
}

/** The ideal response cut by the window, with gain 1 in its first passband. */
export function designFir(spec: FilterSpec, N: number, window: WindowId, fs: number): number[] {
  demand(spec.tipo !== 'allpass', 'Un FIR pasa todo es solo un retardo: no tiene sentido aquí.')
  demand(Number.isInteger(N) && N >= 3 && N <= 401, 'El FIR debe tener entre 3 y 401 coeficientes.')
  const edges = edgesAt(spec).map((f) => (2 * f) / fs)
  demand(
    edges.every((edge) => edge > 0 && edge < 1),
    `Los bordes deben quedar entre 0 y fs/2 = ${hertz(fs / 2)}.`,
  )
  if (FilterTypeTable[spec.tipo].passesDc) edges.unshift(0)
  if (edges.length % 2) {
    demand(
      N % 2 === 1,
      'Un FIR que deja pasar fs/2 (pasa altos, rechaza banda) necesita un número IMPAR de coeficientes.',
    )
    edges.push(1)
  }
  const centre = (N - 1) / 2
  const taps = Array.from({ length: N }, (_, n) => {
    const weight = FIR_WINDOWS[window].weights.reduce(
      (sum, w, k) => sum + w * Math.cos((Math.PI * k * n) / centre),
      0,
    )
    const ideal = edges.reduce(
      (sum, edge, at) => sum + (at % 2 ? edge : -edge) * sinc(edge * (n - centre)),
      0,
    )
    return weight * ideal
  })
  const [lo, hi] = edges as [number, number]
  const reference = lo === 0 ? 0 : hi === 1 ? 1 : (lo + hi) / 2
  const gain = taps.reduce((sum, tap, n) => sum + tap * Math.cos(Math.PI * (n - centre) * reference), 0)
  const largest = Math.max(...taps.map(Math.abs))
  return taps.map((tap) => (Math.abs(tap) < 1e-14 * largest ? 0 : tap / gain))
}

export const firResponse = (taps: Polynomial, f: number, fs: number) =>
  evaluate(taps, ComplexNumber.polar(1, (-TURN * f) / fs))

/** What a frequency looks like after sampling. */
export const aliasFrequency = (f: number, fs: number) => Math.min(f % fs, fs - (f % fs))

const sinc = (x: number) => (x ? Math.sin(Math.PI * x) / (Math.PI * x) : 1)
