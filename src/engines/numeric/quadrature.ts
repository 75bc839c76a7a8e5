/**
 * Numerical integration and differentiation as they are taught: each rule with its nodes, weights, samples and error
 * estimate, ready to be laid out as a table. Each can be fooled: for a result to rely on, see `analysis/integral.ts`.
 * Those that take any number of nodes are for `runInSlices`.
 */

type RealFunction = (x: number) => number

export interface QuadratureResult {
  value: number
  /** One row for each node, under `columns`. */
  rows: number[][]
  columns: string[]
  /** The step; NaN where the nodes are not equally spaced. */
  h: number
  xs: number[]
  ys: number[]
  /** Null when the rule has no estimate for this number of nodes. */
  error: number | null
  note?: string
}

type QuadratureWork = Generator<void, QuadratureResult>

export function* trapezoidRule(f: RealFunction, a: number, b: number, n: number): QuadratureWork {
  if (!(n >= 1)) throw new Error('n debe ser ≥ 1.')
  const samples = yield* sample(f, a, b, n)
  const weights = samples.ys.map((_, i) => (i === 0 || i === n ? 1 : 2))
  const value = (samples.h / 2) * dot(weights, samples.ys)
  const coarse = n % 2 ? null : trapezoid(everySecond(samples.ys), 2 * samples.h)
  return yield* newtonCotes(samples, weights, value, coarse === null ? null : Math.abs(value - coarse) / 3)
}

export function* simpson13(f: RealFunction, a: number, b: number, n: number): QuadratureWork {
  if (!(n >= 2 && n % 2 === 0)) throw new Error('Simpson 1/3 necesita un número par de subintervalos.')
  const samples = yield* sample(f, a, b, n)
  const weights = simpsonWeights(n)
  const value = (samples.h / 3) * dot(weights, samples.ys)
  const coarse = n % 4 ? null : ((2 * samples.h) / 3) * dot(simpsonWeights(n / 2), everySecond(samples.ys))
  return yield* newtonCotes(samples, weights, value, coarse === null ? null : Math.abs(value - coarse) / 15)
}

export function* simpson38(f: RealFunction, a: number, b: number, n: number): QuadratureWork {
  if (!(n >= 3 && n % 3 === 0)) {
    throw new Error('Simpson 3/8 necesita un número de subintervalos múltiplo de 3.')
  }
  const samples = yield* sample(f, a, b, n)
  const weights = samples.ys.map((_, i) => (i === 0 || i === n ? 1 : i % 3 ? 3 : 2))
  return yield* newtonCotes(samples, weights, ((3 * samples.h) / 8) * dot(weights, samples.ys), null)
}

export function gaussLegendreRule(f: RealFunction, a: number, b: number, n: number): QuadratureResult {
  const { t, w } = gaussLegendreNodes(n)
  const half = (b - a) / 2
  const xs = t.map((node) => (a + b) / 2 + half * node)
  const ys = xs.map((x) => f(x))
  return {
    value: half * dot(w, ys),
    rows: t.map((node, i) => [i + 1, node, w[i]!, xs[i]!, ys[i]!]),
    columns: ['i', 'tᵢ', 'wᵢ', 'xᵢ', 'f(xᵢ)'],
    h: Number.NaN,
    xs,
    ys,
    error: null,
    note: `Exacta para polinomios de grado ≤ ${2 * n - 1}.`,
  }
}

/** The nodes on [−1, 1], in order, and their weights: the roots of the Legendre polynomial, by Newton's method. */
export function gaussLegendreNodes(n: number): { t: number[]; w: number[] } {
  if (!(Number.isInteger(n) && n >= 1 && n <= 64)) throw new Error('Gauss-Legendre: usa entre 1 y 64 puntos.')
  const nodes = Array.from({ length: n }, (_, i) => {
    let t = Math.cos((Math.PI * (i + 0.75)) / (n + 0.5))
    let slope = 0
    for (let round = 0, step = 1; round < 100 && Math.abs(step) >= 1e-16; round++) {
      let [before, p] = [1, t]
      for (let k = 2; k <= n; k++) [before, p] = [p, ((2 * k - 1) * t * p - (k - 1) * before) / k]
      slope = (n * (t * p - before)) / (t * t - 1)
      step = p / slope
      t -= step
    }
    return { t, w: 2 / ((1 - t * t) * slope * slope) }
  }).sort((one, other) => one.t - other.t)
  return { t: nodes.map((node) => node.t), w: nodes.map((node) => node.w) }
}

/** Trapezoids with ever smaller steps, extrapolated to a step of zero. Row k of `table` has k + 1 entries. */
export function rombergIntegrate(f: RealFunction, a: number, b: number, { levels = 8, tol = 1e-10 } = {}) {
  const table = [[((b - a) / 2) * (f(a) + f(b))]]
  let error = Number.NaN
  for (let r = 1; r < levels; r++) {
    const step = (b - a) / 2 ** r
    let sum = 0
    for (let k = 1; k < 2 ** r; k += 2) sum += f(a + k * step)
    table.push(extrapolated(table[r - 1]!, table[r - 1]![0]! / 2 + step * sum))
    error = Math.abs(table[r]![r]! - table[r - 1]![r - 1]!)
    const value = table[r]![r]!
    const isConfirmed = () =>
      Math.abs(onOtherNodes(f, a, b, 2 ** r / 2) - value) < 10 * tol + 1e-13 * Math.abs(value)
    if (error < tol && r > 2 && isConfirmed()) return { value, table, error, converged: true }
  }
  return { value: table.at(-1)!.at(-1)!, table, error, converged: false }
}

interface SimpsonInterval {
  a: number
  b: number
  S: number
  err: number
}

/**
 * Simpson's rule on intervals that are halved where the function asks for it.
 * `ok` is false when somewhere the tolerance was not reached; the value is then the best that was found. For `runInSlices`.
 */
export function* adaptiveSimpson(f: RealFunction, a: number, b: number, { tol = 1e-8, maxDepth = 40 } = {}) {
  const intervals: SimpsonInterval[] = []
  let evaluations = 0
  let ok = true
  const at = (x: number) => {
    evaluations++
    return f(x)
  }

  function* integrate(
    [from, to]: [number, number],
    [start, middle, end]: [number, number, number],
    whole: number,
    tolerance: number,
    depth: number,
  ): Generator<void, number> {
    const center = (from + to) / 2
    const [left, right] = [at((from + center) / 2), at((center + to) / 2)]
    const L = ((center - from) / 6) * (start + 4 * left + middle)
    const R = ((to - center) / 6) * (middle + 4 * right + end)
    const delta = L + R - whole
    // Below the rounding noise of the sum, halving gains nothing and would never end.
    const allowed = Math.max(15 * tolerance, 1e-14 * (Math.abs(L) + Math.abs(R)))
    const S = L + R + delta / 15
    const isFine = Math.abs(delta) <= allowed && Math.abs(onOtherNodes(at, from, to, 1) - S) <= allowed
    if (isFine || !Number.isFinite(delta) || depth >= maxDepth || evaluations >= MOST_EVALUATIONS) {
      if (!isFine || depth >= maxDepth) ok = false
      intervals.push({ a: from, b: to, S, err: Math.abs(delta) / 15 })
      if (intervals.length % 64 === 0) yield
      return S
    }
    const below = yield* integrate([from, center], [start, left, middle], L, tolerance / 2, depth + 1)
    return below + (yield* integrate([center, to], [middle, right, end], R, tolerance / 2, depth + 1))
  }

  const [start, end, middle] = [at(a), at(b), at((a + b) / 2)]
  const whole = ((b - a) / 6) * (start + 4 * middle + end)
  const value = yield* integrate([a, b], [start, middle, end], whole, tol, 0)
  return { value, intervals, evaluations, ok }
}

/** The first or second derivative: central differences with halved steps `hs`, extrapolated to a step of zero. */
export function richardsonDerivative(
  f: RealFunction,
  x: number,
  { levels = 5, h = 0.1, order = 1 }: { levels?: number; h?: number; order?: number } = {},
) {
  const quotient = (step: number) =>
    order === 2
      ? (f(x + step) - 2 * f(x) + f(x - step)) / (step * step)
      : (f(x + step) - f(x - step)) / (2 * step)
  const hs = Array.from({ length: levels }, (_, k) => h / 2 ** k)
  const table: number[][] = []
  for (const step of hs) table.push(extrapolated(table.at(-1) ?? [], quotient(step)))
  const value = table.at(-1)!.at(-1)!
  return { value, table, hs, error: levels > 1 ? Math.abs(value - table.at(-2)!.at(-1)!) : Number.NaN }
}

/** A hard integrand would otherwise keep the page busy for minutes. */
const MOST_EVALUATIONS = 1e5

const CHECKING_NODES = gaussLegendreNodes(4)

/** A second opinion, for a periodic function can take the same value at all the nodes that halving gives. */
function onOtherNodes(f: RealFunction, a: number, b: number, panels: number): number {
  const half = (b - a) / panels / 2
  let sum = 0
  for (let panel = 0; panel < panels; panel++) {
    const values = CHECKING_NODES.t.map((node) => f(a + half * (2 * panel + 1 + node)))
    sum += half * dot(CHECKING_NODES.w, values)
  }
  return sum
}

interface Samples {
  h: number
  xs: number[]
  ys: number[]
}

function* sample(f: RealFunction, a: number, b: number, n: number): Generator<void, Samples> {
  const h = (b - a) / n
  const xs: number[] = []
  const ys: number[] = []
  for (let i = 0; i <= n; i++) {
    const x = i === n ? b : a + i * h
    xs.push(x)
    ys.push(f(x))
    if (i % 1024 === 1023) yield
  }
  return { h, xs, ys }
}

function* newtonCotes(
  { h, xs, ys }: Samples,
  weights: number[],
  value: number,
  error: number | null,
): QuadratureWork {
  yield
  const rows = xs.map((x, i) => [i, x, ys[i]!, weights[i]!])
  return { value, rows, columns: ['i', 'xᵢ', 'f(xᵢ)', 'peso'], h, xs, ys, error }
}

function simpsonWeights(n: number): number[] {
  return Array.from({ length: n + 1 }, (_, i) => (i === 0 || i === n ? 1 : i % 2 ? 4 : 2))
}

function trapezoid(ys: number[], h: number): number {
  return (
    (h / 2) *
    dot(
      ys.map((_, i) => (i === 0 || i === ys.length - 1 ? 1 : 2)),
      ys,
    )
  )
}

function everySecond(values: number[]): number[] {
  return values.filter((_, i) => i % 2 === 0)
}

/** The next row of an extrapolation table, from the row before and the row's first entry. */
function extrapolated(before: number[], first: number): number[] {
  const row = [first]
  for (const [j, above] of before.entries()) row.push(row[j]! + (row[j]! - above) / (4 ** (j + 1) - 1))
  return row
}

function dot(weights: number[], values: number[]): number {
  return weights.reduce((sum, weight, i) => sum + weight * values[i]!, 0)
}
