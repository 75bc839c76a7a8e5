import { meanGratingFactor, meanSincSquared, sincSquared } from './factors.ts'
import { type SpectralLine, VISIBLE } from './light.ts'
import { principalMaxima } from './orders.ts'
import {
  type DiffractionSetup,
  gratingOf,
  imageCentre,
  isRound,
  lineIntensity,
  phaseRate,
  sineAt,
  sourceLines,
  sourceOf,
} from './setup.ts'

/**
 * I/I₀ at `count` even steps and at the peaks that these would miss, with each line's share of it. Where the peaks are too
 * close to be drawn it `isBand`, and gives the height that they reach.
 */
export function sampleIntensityCurve(setup: DiffractionSetup, x0: number, x1: number, count: number) {
  const lines = sourceLines(setup)
  const isWhite = sourceOf(setup) === 'blanca'
  const step = (x1 - x0) / count
  const { period, N } = gratingOf(setup)
  const shortest = Math.min(...lines.map(({ nm }) => nm))
  const orders = ((sineAt(setup, x1) - sineAt(setup, x0)) * period) / shortest
  const isBand = !isWhite && N > 1 && setup.mode !== 'spectro' && orders > count / 5

  const peaks = isWhite
    ? principalMaxima(setup, 550, x0, x1, 0)
    : lines.flatMap(({ nm }) => (isBand ? [] : principalMaxima(setup, nm, x0, x1)))
  const x = [
    ...Array.from({ length: count + 1 }, (_, k) => x0 + k * step),
    ...[-imageCentre(setup), imageCentre(setup)],
    ...peaks.flatMap(({ x, hw }) =>
      hw > 6 * step ? [] : (hw < step ? NEEDLE : PEAK).map((part) => x + part * hw),
    ),
  ]
    .filter((at) => at >= x0 && at <= x1)
    .sort((one, other) => one - other)

  if (isWhite && setup.mode === 'spectro') {
    const straight = lineIntensity(setup, 550)
    const I = x.map((at) => {
      const spread = continuumAt(setup, at).reduce(
        (sum, { nm, strength }) => sum + strength * visibility(nm),
        0,
      )
      return spread + (Math.abs(sineAt(setup, at)) * period < 275 ? straight(at) : 0)
    })
    return { x, I, shares: [], lines, isBand }
  }

  const sines = x.map((at) => sineAt(setup, at))
  const meanLight = createMeanLight(setup)
  const weight = lines.reduce((sum, { w }) => sum + w, 0)
  const shares = lines.map((line) => {
    const intensity = lineIntensity(setup, line.nm)
    return sines.map((sine, k) => {
      if (isBand) return (line.w / weight) * sincSquared(phaseRate(setup.a, line.nm) * sine)
      return (
        (line.w / weight) * (line.band && !isRound(setup) ? meanLight(line, sine, sine) : intensity(x[k]!))
      )
    })
  })
  const I = x.map((_, k) => shares.reduce((sum, share) => sum + share[k]!, 0))
  return { x, I, shares: isWhite || lines.length === 1 ? [] : shares, lines, isBand }
}

/** The mean I/I₀ behind the slits between two sines: what a pixel gathers of a line, or of a band of a continuum. */
export function createMeanLight(setup: DiffractionSetup) {
  const { period, N } = gratingOf(setup)
  const meanFactor = N > 1 ? meanGratingFactor(N) : () => 1
  const path = Math.PI * period
  return ({ nm, band }: SpectralLine, from: number, to: number): number => {
    const rate = phaseRate(setup.a, nm)
    const pieces = Math.max(1, Math.min(4, Math.ceil(2 * rate * (to - from))))
    let sum = 0
    for (let piece = 0; piece < pieces; piece++) {
      const low = from + ((to - from) * piece) / pieces
      const high = low + (to - from) / pieces
      // Away from order 0, which has no colours, a band's peak is as wide as the band: it ends where the next begins.
      const middle = (path * Math.abs(low + high)) / 2
      const isSpread = band && Math.max(low, -high) * period > nm / 2
      const factor = isSpread
        ? meanFactor(middle / band[1], middle / band[0])
        : meanFactor((path * low) / nm, (path * high) / nm)
      sum += factor * meanSincSquared(rate * low, rate * high)
    }
    return sum / pieces
  }
}

/**
 * White light in the spectroscope: order m shows λ = d·sin θ/m. Spread out, it is thousands of times fainter than order 0;
 * the strengths are raised to be seen beside that.
 */
export function continuumAt(setup: DiffractionSetup, degrees: number): { nm: number; strength: number }[] {
  const path = Math.abs(degrees) < 90 ? gratingOf(setup).period * Math.abs(sineAt(setup, degrees)) : 0
  const shown = []
  for (let m = Math.max(1, Math.ceil(path / VISIBLE[1])); m <= path / VISIBLE[0]; m++) {
    shown.push({ nm: path / m, strength: 0.6 / m })
  }
  return shown
}

/** A spectrum fades at its ends. Cut off square, two that overlap a little would add up to a line that is not there. */
const visibility = (nm: number) => Math.min(1, (nm - VISIBLE[0]) / 40, (VISIBLE[1] - nm) / 80)

/** Samples around a peak, in its half-widths. */
const NEEDLE = [-1, 0, 1]
const PEAK = [-2, -1.43, -1, -0.6, -0.3, 0, 0.3, 0.6, 1, 1.43, 2]
