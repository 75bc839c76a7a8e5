/**
 * The last stretch of an improper integral, towards a singular point or towards infinity. It is cut into shells, each half
 * or twice as wide as the one before, and their integrals are a series: that is summed, or seen to diverge.
 */
import { type Integrand, type Obstacle, type Sum, sumPanels, total, unequalCuts } from './panels.ts'

/** The integral between `from` and `end`, taken from left to right. `floor` is the size of the rest of the integral. */
export function* sumTowards(
  integrand: Integrand,
  from: number,
  end: number,
  tol: number,
  floor: number,
): Generator<void, Sum | Obstacle | 'diverges'> {
  const isFar = !Number.isFinite(end)
  const border = (k: number) => (isFar ? from * 2 ** k : k ? end + (from - end) / 2 ** k : from)
  const shells: Sum[] = []
  let size = floor
  let cost = 0
  for (let k = 0; k < MOST_SHELLS && integrand.left > 0; k++) {
    const [outer, inner] = [border(k), border(k + 1)]
    // Any nearer, the distance to the end has too few digits.
    if (!isFar && Math.abs(inner - end) < Math.abs(end) * 2 ** -38) break
    const cuts = unequalCuts(Math.min(outer, inner), Math.max(outer, inner), isFar ? 4 : 1)
    const { left } = integrand
    const most = Math.min(left / 3, 4000 + 4 * cost)
    const shell = yield* sumPanels(integrand, cuts, tol / 10, { floor: size, most })
    cost = left - integrand.left
    if ('obstacle' in shell) {
      const overflows = [shell.obstacle, inner].every((x) => Math.abs(integrand.f(x)) > 1e300)
      return overflows && k > 1 && shells[k - 1]!.size > shells[k - 2]!.size ? 'diverges' : shell
    }
    shells.push(shell)
    size += shell.size
    const isNegligible = (last: Sum) => last.size < 1e-3 * tol * size
    if (k > 2 && shells.slice(-3).every(isNegligible)) return withGeometricRest(shells)
    // Amid cancellation or ever faster waves nothing more can be learnt, unless it is that the terms keep growing.
    if (cost < most) continue
    const stillGrows = shell.size > 0.99 * (shells.at(-2)?.size ?? 0) && shell.error < 1e-7 * shell.size
    if (!stillGrows) break
    cost = 0
  }
  return diverges(shells) ? 'diverges' : extrapolate(shells)
}

const MOST_SHELLS = 120

/** Whether the last terms keep their sign and fall no faster than those of the harmonic series. */
function diverges(shells: Sum[]): boolean {
  const step = Math.min(8, Math.floor((shells.length - 1) / 3))
  if (step < 2) return false
  const last = shells.slice(-2 * step - 1)
  const sign = Math.sign(last[0]!.value)
  if (!last.every(({ value, size }) => value * sign > size / 2)) return false
  const [first, middle, final] = [0, step, 2 * step].map((k) => sign / last[k]!.value) as [
    number,
    number,
    number,
  ]
  const doubt = last.reduce((worst, { error, size }) => Math.max(worst, error / size), 1e-12)
  return doubt < 1e-3 && final - middle <= Math.max(0, middle - first) + 4 * doubt * final
}

function withGeometricRest(shells: Sum[]): Sum {
  const [before, last] = shells.slice(-2) as [Sum, Sum]
  const ratio = last.value / before.value
  const rest = ratio > 0 && ratio < 1 ? (last.value * ratio) / (1 - ratio) : 0
  return total([...shells, { value: rest, error: last.size + Math.abs(rest), size: 0 }])
}

/** The deepest shells are the noisiest: an earlier limit is preferred when it is steadier and the later ones agree. */
function extrapolate(shells: Sum[]): Sum {
  const sum = total(shells)
  const ratio = shells.length < 8 ? 1 : (shells.at(-1)!.size / shells.at(-5)!.size) ** 0.25
  if (shells.length >= 8 && !sum.size) return sum
  if (!(ratio < 1)) return { ...sum, error: Number.POSITIVE_INFINITY }
  const partials = shells.map((_, k) => total(shells.slice(0, k + 1)))
  const limits = partials.map((_, k) =>
    wynnLimit(partials.slice(Math.max(0, k - 8), k + 1).map(({ value }) => value)),
  )
  let best = { ...sum, error: Number.POSITIVE_INFINITY }
  for (let k = limits.length - 1; k >= 5; k--) {
    const value = limits[k]!
    const spread = limits.slice(k - 3, k).reduce((all, other) => all + Math.abs(other - value), 0)
    const error = spread / (1 - ratio) + partials[k]!.error
    if (error < best.error && Math.abs(value - best.value) <= best.error) best = { ...sum, value, error }
  }
  return best
}

/** Wynn's epsilon algorithm: exact for the partial sums of a few geometric series, as powers and logarithms give. */
function wynnLimit(sums: number[]): number {
  let [before, column] = [sums.map(() => 0), sums]
  let limit = sums.at(-1)!
  for (let order = 1; column.length > 1; order++) {
    const steps = column.slice(1).map((entry, k) => entry - column[k]!)
    if (steps.some((step, k) => !(Math.abs(step) > 1e-14 * Math.abs(column[k]!)))) break
    ;[before, column] = [column, steps.map((step, k) => before[k + 1]! + 1 / step)]
    if (order % 2 === 0) limit = column.at(-1)!
  }
  return limit
}
