import { gaussLegendreNodes } from '../../../engines/numeric/quadrature.ts'
import type { JumpPoint } from './breaks.ts'
import type { SeriesKind } from './pieces.ts'

export const MOST_HARMONICS = 100

/** The series a₀/2 + Σ aₙ cos(nπx/L) + bₙ sin(nπx/L). The lists go by n, and their entry 0 is 0. */
export interface FourierCoefficients {
  a0: number
  a: number[]
  b: number[]
  L: number
}

/** The points of a quadrature, and f times the weight of each. */
export interface Samples {
  xs: number[]
  weighted: number[]
}

/**
 * Gauss–Legendre between the cuts, on panels no longer than half the shortest wave. A panel is halved until its halves
 * agree with it within `tolerance`, which closes in on integrable poles.
 */
export function sampleBetween(
  f: (x: number) => number,
  cuts: number[],
  L: number,
  tolerance: number,
): Samples {
  const samples: Samples = { xs: [], weighted: [] }
  let halvings = 0
  function panel(a: number, b: number) {
    const xs = GAUSS.t.map((t) => (a + b) / 2 + ((b - a) / 2) * t)
    const weighted = xs
      .map((x, i) => ((b - a) / 2) * GAUSS.w[i]! * f(x))
      .map((y) => (Number.isFinite(y) ? y : 0))
    return { a, b, xs, weighted, sum: weighted.reduce((sum, y) => sum + y) }
  }
  function refine(whole: ReturnType<typeof panel>) {
    const middle = (whole.a + whole.b) / 2
    const halves = [panel(whole.a, middle), panel(middle, whole.b)] as const
    const canHalve = whole.b - whole.a > 1e-14 * Math.abs(middle) && halvings < 1500
    if (canHalve && Math.abs(halves[0].sum + halves[1].sum - whole.sum) > tolerance) {
      halvings++
      halves.forEach(refine)
    } else {
      samples.xs.push(...whole.xs)
      samples.weighted.push(...whole.weighted)
    }
  }
  for (const [i, b] of cuts.slice(1).entries()) {
    const a = cuts[i]!
    const count = Math.ceil((MOST_HARMONICS * (b - a)) / L) + 4
    const edge = (k: number) => (k === count ? b : a + ((b - a) * k) / count)
    for (let k = 0; k < count; k++) refine(panel(edge(k), edge(k + 1)))
  }
  return samples
}

/** All hundred harmonics, so that none moves when more are shown. An integral within `noise` of 0 is 0. */
export function fourierCoefficients(
  { xs, weighted }: Samples,
  L: number,
  kind: SeriesKind,
  noise: number,
): FourierCoefficients {
  const [cosines, sines] = [new Float64Array(MOST_HARMONICS + 1), new Float64Array(MOST_HARMONICS + 1)]
  for (const [i, x] of xs.entries()) {
    const [turnCos, turnSin] = [Math.cos((Math.PI * x) / L), Math.sin((Math.PI * x) / L)]
    let cos = weighted[i]!
    let sin = 0
    for (let n = 0; n <= MOST_HARMONICS; n++) {
      cosines[n]! += cos
      sines[n]! += sin
      const next = cos * turnCos - sin * turnSin
      sin = sin * turnCos + cos * turnSin
      cos = next
    }
  }
  const scaled = (sums: Float64Array, isUsed: boolean) =>
    Array.from(sums, (sum) => (isUsed && Math.abs(sum) > noise ? (sum * (kind === 'full' ? 1 : 2)) / L : 0))
  const [a0, ...a] = scaled(cosines, kind !== 'sin')
  return { a0: a0!, a: [0, ...a], b: scaled(sines, kind !== 'cos'), L }
}

/** Each harmonic as Aₙ cos(nπx/L − φₙ), from the mean up to N. */
export function amplitudePhase({ a0, a, b }: FourierCoefficients, N: number): { A: number[]; phi: number[] } {
  const cosines = [a0 / 2, ...a.slice(1, N + 1)]
  return {
    A: cosines.map((cos, n) => Math.hypot(cos, b[n]!)),
    phi: cosines.map((cos, n) => Math.atan2(b[n]!, cos)),
  }
}

/** The shares of Parseval's sum: a₀²/2, then aₙ² + bₙ². */
export const harmonicEnergies = ({ a0, a, b }: FourierCoefficients, N: number) =>
  a.slice(0, N + 1).map((cos, n) => (n ? cos ** 2 + b[n]! ** 2 : a0 ** 2 / 2))

export function harmonicValue({ a, b, L }: FourierCoefficients, n: number, x: number): number {
  const angle = (n * Math.PI * x) / L
  return a[n]! * Math.cos(angle) + b[n]! * Math.sin(angle)
}

/** S_N(x), by Horner's rule in e^(iπx/L). */
export function partialSumValue({ a0, a, b, L }: FourierCoefficients, x: number, N: number): number {
  const [cos, sin] = [Math.cos((Math.PI * x) / L), Math.sin((Math.PI * x) / L)]
  let re = 0
  let im = 0
  for (let n = N; n >= 1; n--) {
    const [u, v] = [re + a[n]!, im - b[n]!]
    re = u * cos - v * sin
    im = u * sin + v * cos
  }
  return a0 / 2 + re
}

/** How far the first ripple of S_N beside a jump goes beyond what f reaches up to there, in percent of the jump. */
export function gibbsOvershoot(
  c: FourierCoefficients,
  f: (x: number) => number,
  { x, left, right }: JumpPoint,
  N: number,
): number {
  const rise = Math.sign(right - left)
  let [top, bottom] = [rise * right, rise * left]
  let beyond = 0
  for (let i = 1; i <= 600; i++) {
    const d = (i / 400) * (c.L / (N + 1))
    top = Math.max(top, rise * f(x + d))
    bottom = Math.min(bottom, rise * f(x - d))
    beyond = Math.max(
      beyond,
      rise * partialSumValue(c, x + d, N) - top,
      bottom - rise * partialSumValue(c, x - d, N),
    )
  }
  return (100 * beyond) / Math.abs(right - left)
}

const GAUSS = gaussLegendreNodes(10)
