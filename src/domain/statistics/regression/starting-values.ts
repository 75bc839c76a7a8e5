import { solveLinearSystem } from '../../linear-algebra/lu.ts'
import { type Numbers, sortedCopy } from '../lists.ts'
import { seededRandom } from '../sampling/seeded-random.ts'
import { simpleRegression } from './least-squares.ts'
import { levenbergMarquardt, sumSquaredErrors } from './levenberg-marquardt.ts'

/**
 * Where to begin fitting the curves whose squared errors have many valleys.
 * Both searches look at no more than 500 points; the fit itself then takes all of them.
 */

/** L / (1 + e^(−k(x − x₀))), with params [L, k, x₀]. */
export function logistic(x: number, params: Numbers): number {
  return params[0]! / (1 + Math.exp(-params[1]! * (x - params[2]!)))
}

/** A·sin(ωx + φ) + C, with params [A, ω, φ, C]. */
export function sinusoid(x: number, params: Numbers): number {
  return params[0]! * Math.sin(params[1]! * x + params[2]!) + params[3]!
}

/** The best parameters that short fits from all over the plane have found, and up to two other valleys. */
export function logisticStart(allX: Numbers, allY: Numbers): { params: number[]; extraStarts: number[][] } {
  const { xs, ys } = thinned(allX, allY)
  const sorted = sortedCopy(xs)
  const [low, high] = [sorted[0]!, sorted.at(-1)!]
  const span = high - low || 1

  const errorOf = (params: Numbers) => {
    const sse = sumSquaredErrors(logistic, xs, ys, params)
    return Number.isFinite(sse) ? sse : Infinity
  }
  // For each steepness the best place: the best of all would come from one valley.
  const starts = [0.5, 1, 3, 10, 30, 100].flatMap((steepness) =>
    [steepness / span, -steepness / span].map((k) => {
      const places = Array.from({ length: 17 }, (_, step) => low + (span * (step - 4)) / 8)
      return leastBy(
        places.map((x0) => [bestHeight(xs, ys, k, x0), k, x0]),
        errorOf,
      )
    }),
  )
  const valleys: { params: number[]; sse: number }[] = []
  for (const params of [...linearizedStarts(xs, ys), ...starts]) {
    const found = levenbergMarquardt(logistic, xs, ys, params, 25)
    if (!valleys.some(({ sse }) => Math.abs(sse - found.sse) <= 1e-6 * sse)) valleys.push(found)
  }
  const [best, ...others] = valleys.sort((one, other) => one.sse - other.sse)
  return {
    params: best?.params ?? [1, 1, (low + high) / 2],
    extraStarts: others.slice(0, 2).map(({ params }) => params),
  }
}

/** `wMax` is the highest frequency that the spacing of x can tell apart. */
export function sinusoidStart(allX: Numbers, allY: Numbers): { params: number[]; wMax: number } {
  const distinct = sortedCopy(allX).filter((x, i, sorted) => x !== sorted[i - 1])
  const gaps = sortedCopy(distinct.slice(1).map((x, i) => x - distinct[i]!))
  const wMax = Math.PI / (gaps[Math.floor(gaps.length / 2)] ?? 1)
  const wMin = Math.PI / 2 / (distinct.at(-1)! - distinct[0]! || 1)

  const { xs, ys } = thinned(allX, allY)
  // A peak is eight times as wide as the lowest frequency: evenly spaced steps of it miss none.
  const count = Math.min(20_000, Math.max(1, Math.ceil(wMax / wMin)))
  const step = (wMax - wMin) / count
  const waves = wavesAt(xs, wMin)
  const turn = wavesAt(xs, step)
  let best = wMin
  let least = Infinity
  for (let j = 0; j <= count; j++) {
    const { sse } = fitWaves(waves, ys)
    if (sse < least) [best, least] = [wMin + j * step, sse]
    rotate(waves, turn)
  }

  const ratio = (Math.sqrt(5) - 1) / 2
  let [from, to] = [Math.max(wMin / 2, best - step), Math.min(wMax, best + step)]
  for (let round = 0; round < 40; round++) {
    const [left, right] = [to - ratio * (to - from), from + ratio * (to - from)]
    if (sinusoidAtFrequency(xs, ys, left).sse < sinusoidAtFrequency(xs, ys, right).sse) to = right
    else from = left
  }
  const refined = sinusoidAtFrequency(xs, ys, (from + to) / 2)
  const [w, { c }] =
    refined.sse <= least ? [(from + to) / 2, refined] : [best, sinusoidAtFrequency(xs, ys, best)]
  const [a, b, C] = c
  return { params: [Math.hypot(a, b), w, Math.atan2(b, a), C], wMax }
}

/** The best a·sin ωx + b·cos ωx + c for one frequency, and its squared errors; +∞ when there is none. */
function sinusoidAtFrequency(xs: Numbers, ys: Numbers, w: number): WaveFit {
  return fitWaves(wavesAt(xs, w), ys)
}

interface WaveFit {
  sse: number
  c: [a: number, b: number, c: number]
}

/** sin ωx and cos ωx at every x. */
interface Waves {
  sin: Float64Array
  cos: Float64Array
}

const MOST_POINTS = 500

function wavesAt(xs: Numbers, w: number): Waves {
  return {
    sin: Float64Array.from(xs, (x) => Math.sin(w * x)),
    cos: Float64Array.from(xs, (x) => Math.cos(w * x)),
  }
}

/** Adds the frequency of `turn` to that of `waves`: five times as fast as new sines. */
function rotate({ sin, cos }: Waves, turn: Waves) {
  for (let i = 0; i < sin.length; i++) {
    const [s, c] = [sin[i]!, cos[i]!]
    sin[i] = s * turn.cos[i]! + c * turn.sin[i]!
    cos[i] = c * turn.cos[i]! - s * turn.sin[i]!
  }
}

function fitWaves({ sin, cos }: Waves, ys: Numbers): WaveFit {
  const n = ys.length
  const first = ys[0]!
  let [s, c, y, ss, sc, sy, cy, yy] = [0, 0, 0, 0, 0, 0, 0, 0]
  for (let i = 0; i < n; i++) {
    const [si, ci, yi] = [sin[i]!, cos[i]!, ys[i]! - first]
    s += si
    c += ci
    y += yi
    ss += si * si
    sc += si * ci
    sy += si * yi
    cy += ci * yi
    yy += yi * yi
  }
  const solution = solveLinearSystem(
    [
      [ss, sc, s],
      [sc, n - ss, c],
      [s, c, n],
    ],
    [sy, cy, y],
  )
  if (!solution) return { sse: Infinity, c: [0, 0, 0] }
  const [a, b, level] = solution as [number, number, number]
  return { sse: Math.max(0, yy - a * sy - b * cy - level * y), c: [a, b, level + first] }
}

/** Points from all over the data; at uneven places, or a regular sample would hide the high frequencies. */
function thinned(xs: Numbers, ys: Numbers): { xs: Numbers; ys: Numbers } {
  const n = xs.length
  if (n <= MOST_POINTS) return { xs, ys }
  const random = seededRandom(1)
  const rows = Array.from({ length: MOST_POINTS }, (_, i) => Math.floor(((i + random()) * n) / MOST_POINTS))
  return { xs: rows.map((i) => xs[i]!), ys: rows.map((i) => ys[i]!) }
}

/** For a supposed height L, the logistic curve is a line in ln(y/(L − y)). */
function linearizedStarts(xs: Numbers, ys: Numbers): number[][] {
  const top = ys.reduce((most, y) => (Math.abs(y) > Math.abs(most) ? y : most), 0)
  const starts: number[][] = []
  for (const factor of [1.01, 1.05, 1.2, 1.5, 3]) {
    const L = top * factor
    const rows = xs.map((_, i) => i).filter((i) => ys[i]! / L > 0)
    const [a, b] = simpleRegression(
      rows.map((i) => xs[i]!),
      rows.map((i) => Math.log(ys[i]! / (L - ys[i]!))),
    )
    if (Number.isFinite(b) && b !== 0) starts.push([L, b, -a / b])
  }
  return starts
}

function leastBy<Item>(items: readonly Item[], size: (item: Item) => number): Item {
  const sizes = items.map(size)
  return items[sizes.indexOf(Math.min(...sizes))]!
}

/** The height L of the logistic curve that fits best with k and x₀ given: it enters linearly. */
function bestHeight(xs: Numbers, ys: Numbers, k: number, x0: number): number {
  let [product, square] = [0, 0]
  for (let i = 0; i < xs.length; i++) {
    const share = logistic(xs[i]!, [1, k, x0])
    product += share * ys[i]!
    square += share * share
  }
  return product / square
}
