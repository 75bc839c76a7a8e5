import { type SpectralLine, spectralLine } from './light.ts'
import {
  type DiffractionSetup,
  gratingOf,
  placeOfSine,
  representativeWavelength,
  sineAt,
  sourceLines,
} from './setup.ts'

/** Its place, and from there to the first zero beside it. */
export interface PrincipalMaximum {
  m: number
  x: number
  hw: number
}

/** Null when m·λ/d reaches 1. */
export function gratingOrder(setup: DiffractionSetup, nm: number, m: number): PrincipalMaximum | null {
  const { period, N } = gratingOf(setup)
  const sine = (m * nm) / period
  if (Math.abs(sine) >= 1 - 1e-12) return null
  const cosine = Math.sqrt(1 - sine * sine)
  const stretch = setup.mode === 'spectro' ? 180 / Math.PI : (1000 * setup.L) / cosine ** 2
  return { m, x: placeOfSine(setup, sine), hw: (stretch * nm) / (N * period * cosine) }
}

/** Where the name of an order stands: at the main line, or at the nearest that has this order. Null when none has. */
export function namedOrder(setup: DiffractionSetup, m: number): PrincipalMaximum | null {
  const main = representativeWavelength(setup)
  const wavelengths = [main, ...sourceLines(setup).map(({ nm }) => nm)]
  wavelengths.sort((one, other) => Math.abs(one - main) - Math.abs(other - main))
  return wavelengths.map((nm) => gratingOrder(setup, nm, m)).find((order) => order !== null) ?? null
}

/** Those from x0 to x1 and the next on either side, up to the order `highest`. */
export function principalMaxima(
  setup: DiffractionSetup,
  nm: number,
  x0: number,
  x1: number,
  highest = Infinity,
) {
  const { period, N } = gratingOf(setup)
  const maxima: PrincipalMaximum[] = []
  const orderAt = (x: number) => (period * sineAt(setup, x)) / nm
  const last = N > 1 ? Math.min(highest, Math.ceil(orderAt(x1))) : -Infinity
  for (let m = Math.max(-highest, Math.floor(orderAt(x0))); m <= last; m++) {
    const maximum = gratingOrder(setup, nm, m)
    if (maximum) maxima.push(maximum)
  }
  return maxima
}

/** The maximum falls on a zero of each slit's own pattern. */
export function isMissingOrder({ a, d }: DiffractionSetup, m: number): boolean {
  const zero = (Math.abs(m) * a) / d
  return zero > 0.5 && Math.abs(zero - Math.round(zero)) < 1e-9
}

/** The two lines that are hardest to tell apart; of one line or a continuum, one. */
export function closestLinePair(setup: DiffractionSetup): SpectralLine[] {
  const lines = sourceLines(setup).sort((one, other) => one.nm - other.nm)
  if (lines[0]!.band) return [spectralLine(550)]
  const pairs = lines.slice(1).map((line, at) => [lines[at]!, line] as const)
  return [...(pairs.sort(([a, b], [c, d]) => b.nm - a.nm - (d.nm - c.nm))[0] ?? lines)]
}

/** What the closest pair asks of the spectroscope, λ/Δλ, and what that gives, m·N. Null without a pair. */
export function resolvingPower(setup: DiffractionSetup) {
  const [one, other] = closestLinePair(setup)
  if (!one || !other || one.nm === other.nm) return null
  const [mean, gap] = [(one.nm + other.nm) / 2, other.nm - one.nm]
  const [needed, given] = [mean / gap, setup.ms * setup.Nsp]
  return { mean, gap, needed, given, isResolved: given >= needed }
}

/** The angles that the magnifier shows; null when a line of the pair has no such order. */
export function lupaRange(setup: DiffractionSetup): [number, number] | null {
  const orders = closestLinePair(setup).map(({ nm }) => gratingOrder(setup, nm, setup.ms))
  const [first, last] = [orders[0], orders.at(-1)]
  if (!first || !last) return null
  const [middle, half] = [(first.x + last.x) / 2, Math.max(6 * first.hw, 1.8 * (last.x - first.x))]
  return [middle - half, middle + half]
}
