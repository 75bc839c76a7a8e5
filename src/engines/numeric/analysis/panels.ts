/** Integration over a finite stretch, by panels that are halved where the function asks for it. */

/** A function with the number of values that may still be asked of it. */
export interface Integrand {
  f: (x: number) => number
  left: number
}

export interface Sum {
  value: number
  error: number
  /** The integral of |f|, which errors are judged against. */
  size: number
}

/** A point where the function has no finite value, or that no panel is narrow enough for. */
export interface Obstacle {
  obstacle: number
}

/**
 * The integral from the first to the last of `cuts`. The worst panel is halved until the error is below `tol` times the
 * size (or times `floor`, if that is larger), or `most` values are spent: the caller judges the error that is left.
 */
export function* sumPanels(
  integrand: Integrand,
  cuts: number[],
  tol: number,
  { floor = 0, most = Number.POSITIVE_INFINITY } = {},
): Generator<void, Sum | Obstacle> {
  const reserve = Math.max(0, integrand.left - most)
  const finest = (cuts.at(-1)! - cuts[0]!) * 2 ** -100
  let panels: Panel[] = []
  for (let k = 1; k < cuts.length; k++) {
    const panel = measure(integrand, cuts[k - 1]!, cuts[k]!)
    if ('obstacle' in panel) return panel
    panels.push(panel)
  }
  let halved = 0
  for (;;) {
    const sum = total(panels)
    const open = panels.filter((panel) => !panel.isNoise)
    if (total(open).error <= tol * Math.max(sum.size, floor) || integrand.left <= reserve) return sum
    // All that are about as bad as the worst go in one round, which spares a priority queue.
    const bad = open.reduce((worst, panel) => Math.max(worst, panel.error), 0) / 4
    const next: Panel[] = []
    for (const panel of panels) {
      const { lo, hi } = panel
      if (panel.isNoise || panel.error < bad || integrand.left <= reserve) {
        next.push(panel)
        continue
      }
      if (hi - lo <= Math.max(finest, Math.abs(lo) * 2 ** -50)) return { obstacle: panel.peak }
      const middle = lo + (hi - lo) / 2
      for (const half of [measure(integrand, lo, middle), measure(integrand, middle, hi)]) {
        if ('obstacle' in half) return half
        next.push(half)
      }
      if (++halved % 16 === 0) yield
    }
    panels = next
  }
}

export function total(sums: Sum[]): Sum {
  const all = { value: 0, error: 0, size: 0 }
  for (const { value, error, size } of sums) {
    all.value += value
    all.error += error
    all.size += size
  }
  return all
}

/** The ends of `count` panels of unequal widths, so that no period and no symmetry of a function fits them. */
export function unequalCuts(lo: number, hi: number, count: number): number[] {
  const inner = Array.from({ length: count - 1 }, (_, k) => k + 0.75 + (((k + 1) ** 2 * GOLDEN) % 1) / 2)
  return [lo, ...inner.map((place) => lo + ((hi - lo) * place) / count), hi]
}

const GOLDEN = (Math.sqrt(5) - 1) / 2

interface Panel extends Sum {
  lo: number
  hi: number
  /** Where |f| is largest. */
  peak: number
  /** Its error is only the rounding of x: halving gains nothing. */
  isNoise: boolean
}

// The Clenshaw–Curtis rule. Unlike a Gauss rule it samples the panel's ends, so no jump can hide beside them.
const DEGREE = 16
const orders = Array.from({ length: DEGREE + 1 }, (_, k) => k)
const halvedAtEnds = (k: number) => (k % DEGREE ? 1 : 0.5)
const NODES = orders.map((j) => (1 - Math.cos((Math.PI * j) / DEGREE)) / 2)
/** Row k turns the values at the nodes into the coefficient of the Chebyshev polynomial of degree k. */
const COEFFICIENTS = orders.map((k) =>
  orders.map((j) => (2 / DEGREE) * halvedAtEnds(j) * halvedAtEnds(k) * Math.cos((Math.PI * j * k) / DEGREE)),
)
const WEIGHTS = orders.map((j) =>
  orders.reduce((sum, k) => (k % 2 ? sum : sum + COEFFICIENTS[k]![j]! / (1 - k * k)), 0),
)
const HIGHEST = COEFFICIENTS.slice(-4)
function measure(integrand: Integrand, lo: number, hi: number): Panel | Obstacle {
  const width = hi - lo
  const ys: number[] = []
  let [value, size, variation, largest, peak] = [0, 0, 0, -1, lo]
  integrand.left -= NODES.length
  for (let j = 0; j <= DEGREE; j++) {
    const x = j === DEGREE ? hi : lo + width * NODES[j]!
    const y = integrand.f(x)
    if (!Number.isFinite(y)) return { obstacle: x }
    value += WEIGHTS[j]! * y
    size += WEIGHTS[j]! * Math.abs(y)
    variation += Math.abs(y - (ys[j - 1] ?? y))
    if (Math.abs(y) > largest) [largest, peak] = [Math.abs(y), x]
    ys.push(y)
  }
  let error = 0
  for (const row of HIGHEST) error += width * Math.abs(row.reduce((sum, c, j) => sum + c * ys[j]!, 0))
  if (!Number.isFinite(error + size * width)) return { obstacle: peak }
  const reach = Math.max(Math.abs(lo), Math.abs(hi))
  const isNoise = width > reach * 2 ** -42 && error <= Number.EPSILON * reach * variation
  return { lo, hi, value: value * width, size: size * width, error, peak, isNoise }
}
