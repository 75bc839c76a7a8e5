/** A function looked at from very near: how much of its value is rounding, and where it heads at a point. */

/** Values beyond this have overflowed, or are about to. */
export const HUGE = 1e300

export type Span = [from: number, to: number]

/** Where a function heads on one side of a point: `value` is infinite at a pole, NaN where it is undefined. */
export interface Limit {
  value: number
  doubt: number
}

/** The function f, or f − g, to be sampled from the given places on, with a count of the values taken. */
export class Probe {
  evaluations = 0
  /** The distance between first samples. */
  readonly cell: number
  /** How large the function gets, its poles aside; when it is all rounding, how large the terms that cancelled are. */
  readonly typical: number
  /** Where all that is tiny counts as rounding. */
  readonly blurs: Span[] = []
  private readonly width: number

  constructor(
    private readonly f: (x: number) => number,
    private readonly g: ((x: number) => number) | undefined,
    places: number[],
  ) {
    this.width = places.at(-1)! - places[0]!
    this.cell = this.width / places.length
    const some = places.filter((_, k) => k % 16 === 1).map((x) => ({ x, size: Math.abs(this.difference(x)) }))
    const sizes = some.map(({ size }) => size)
    const sorted = Float64Array.from(sizes.filter(Number.isFinite)).sort()
    this.typical = sorted[Math.floor(sorted.length * 0.97)] ?? 0
    const tried = some.filter(({ size }) => size > 0).slice(0, 20)
    const noisy = tried.filter(({ x, size }) => this.isNoise(size, x))
    if (noisy.length > 0.75 * tried.length) this.typical /= Number.EPSILON
  }

  /** NaN where there is no value. A stretch that overflows has the value ±HUGE: it is in the domain. */
  at(x: number): number {
    const y = this.difference(x)
    // Numbers about to underflow have few digits: they slide to 0 without a step.
    if (!(Math.abs(y) > HUGE)) return Math.sign(y) * Math.max(0, Math.abs(y) - 1 / HUGE)
    const overflows = (side: number) => Math.abs(this.difference(x + side * this.finest(x))) > HUGE
    return Number.isFinite(y) || (overflows(-1) && overflows(1)) ? Math.sign(y) * HUGE : Number.NaN
  }

  /** Whether an amount is next to nothing beside the whole function. */
  isTiny(amount: number): boolean {
    return Math.abs(amount) <= 1e-14 * this.typical
  }

  /** Points nearer to each other than this are one point. */
  finest(x: number): number {
    const size = Math.abs(x)
    return Math.max(Math.min(size * 2 ** -36, this.width * 2 ** -26), size * 2 ** -48, this.width * 2 ** -70)
  }

  /** The size of the two sides that are compared; 0 when there is only one. */
  terms(x: number): number {
    return this.g ? Math.abs(this.f(x)) + Math.abs(this.g(x)) : 0
  }

  /** Whether an amount is lost in the rounding of the values around x. Both sides must say so: a jump roughens one. */
  isNoise(amount: number, x: number): boolean {
    if (amount <= 4 * Number.EPSILON * Math.min(this.terms(x), HUGE)) return true
    if (this.isTiny(amount) && this.blurs.some(([from, to]) => x >= from && x <= to)) return true
    const right = this.isRough(amount / 8, x, 1)
    return right !== false && (this.isRough(amount / 8, x, -1) ?? right ?? false)
  }

  /** Read from a few values, the nearest at `distance` (negative for the left side): exact for a power of it. */
  limit(x: number, distance: number): Limit {
    const values = [1, 4, 16, 64, 256].map((k) => this.at(x + k * distance))
    const steps = differences(values)
    const ratios = steps.slice(1).map((farther, k) => steps[k]! / farther)
    const [near, step, ratio] = [values[0]!, -steps[0]!, ratios[0]!]
    const grows = ratios.every((each) => each > 0.97) && step / near > 1e-4
    if (grows) return { value: near * Number.POSITIVE_INFINITY, doubt: 0 }
    const rest = ratio > 0 && ratio <= 0.97 ? (step * ratio) / (1 - ratio) : 0
    return { value: near + rest, doubt: Math.abs(step) || 0 }
  }

  private difference(x: number): number {
    this.evaluations++
    return this.g ? this.f(x) - this.g(x) : this.f(x)
  }

  /**
   * Whether the fourth differences on one side of x reach an amount; null where that side has no values. Rounding shows
   * at the least spacings that change the value at all. Where terms have cancelled it may show only at wider ones, as a
   * saw: small, and as rough at one spacing as at a finer one, which no smooth function and no corner is.
   */
  private isRough(amount: number, x: number, side: number): boolean | null {
    const y = this.difference(x)
    const sawLimit = Math.max(1e-9 * this.typical, 1e-3 * Math.abs(y))
    let [rung, changed, before] = [0, 0, 0]
    const least = Math.max(this.finest(x) / 5939, Math.abs(x) * 2 ** -51)
    for (let step = least; step < this.cell / 4; step *= 31.7, rung++) {
      const values = [y, ...[1, 2, 3, 4, 5, 6].map((k) => this.difference(x + side * k * step))]
      const change = largest(differences(values))
      if (!Number.isFinite(change)) return changed ? false : null
      if (!change) continue
      const rough = largest(differences(differences(differences(differences(values)))))
      // After a spacing that changed nothing, the values are a staircase whose steps cannot be much lower than this.
      const grain = rung && !changed ? change / 8 : ((change / step) * Math.abs(x) * Number.EPSILON) / 4
      const isSaw = rough < sawLimit && rough < 6 * before
      if ((!changed || rung === 1 || isSaw) && amount <= Math.max(rough, grain)) return true
      if (amount > sawLimit && (changed || amount > 1e3 * Math.max(rough, grain))) return false
      changed++
      before = Math.max(before, rough)
    }
    return false
  }
}

const differences = (values: number[]) => values.slice(1).map((y, k) => y - values[k]!)
const largest = (values: number[]) => Math.max(...values.map(Math.abs))

/** The plainest number of an interval: 0, a short decimal or a simple multiple of π; failing those, `otherwise`. */
export function plainestIn(lo: number, hi: number, otherwise = lo + (hi - lo) / 2): number {
  if (lo <= 0 && hi >= 0) return 0
  const middle = lo + (hi - lo) / 2
  const decimal = (digits: number) => Number(middle.toPrecision(digits))
  const twelfths = Math.abs(middle) < 1e3 ? Math.round((middle * 12) / Math.PI) : 0
  const candidates = [decimal(1), decimal(2), (twelfths / 12) * Math.PI, ...[3, 4, 5, 6].map(decimal)]
  return candidates.find((x) => x >= lo && x <= hi) ?? otherwise
}
