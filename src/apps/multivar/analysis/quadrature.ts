import { gaussLegendreNodes } from '../../../engines/numeric/quadrature.ts'

/** The limits of a variable, as functions of the variables outside it, outermost first. */
export interface Bounds {
  lo(...outer: number[]): number
  hi(...outer: number[]): number
}

/** A value known to within `error`; null when refining did not settle it. */
export type Settled = { value: number; error: number } | null

/**
 * The iterated integrals of the components of g, on finer and finer Gauss–Legendre grids. `bounds` and the point that g
 * gets are outermost first. Throws where g or a limit has no value.
 */
export function* nestedQuadrature(
  g: (at: number[]) => number[],
  count: number,
  bounds: Bounds[],
): Generator<void, Settled[]> {
  const history: Sums[] = []
  for (const nodes of bounds.length === 2 ? [8, 16, 32, 64, 128, 256, 512] : [6, 12, 24, 48, 96]) {
    const sums = { values: new Float64Array(count), sizes: new Float64Array(count) }
    const rule = easedRule(nodes)
    const at: number[] = []
    function* over(level: number, weight: number): Generator<void> {
      const outer = at.slice(0, level)
      const lo = bounds[level]!.lo(...outer)
      const width = bounds[level]!.hi(...outer) - lo
      if (!Number.isFinite(width))
        throw new Error('Algún límite de integración no tiene un valor real y finito.')
      for (const { share, w } of width ? rule : []) {
        at[level] = lo + width * share
        if (level < bounds.length - 1) yield* over(level + 1, weight * w * width)
        else accumulate(sums, g(at), weight * w * width)
      }
      yield
    }
    yield* over(0, 1)
    history.push(sums)
    const isDone = (k: number) =>
      sums.sizes[k]! > 0 && (settled(history, k)?.error ?? Number.NaN) <= 1e-10 * sums.sizes[k]!
    if (history.length > 2 && [...sums.values.keys()].every(isDone)) break
  }
  return Array.from({ length: count }, (_, k) => settled(history, k))
}

/** Of each component, and of its absolute value. */
type Sums = { values: Float64Array; sizes: Float64Array }

function accumulate({ values, sizes }: Sums, terms: number[], weight: number) {
  for (let k = 0; k < terms.length; k++) {
    if (Number.isNaN(terms[k])) throw new Error('La función no está definida en toda la región.')
    values[k]! += weight * terms[k]!
    sizes[k]! += Math.abs(weight * terms[k]!)
  }
}

/** The integral of |g| must settle too: the two sides of a pole cancel on a symmetric grid. */
function settled(history: Sums[], k: number): Settled {
  const [a, b, c] = history.slice(-3).map(({ values }) => values[k]!) as [number, number, number]
  const [before, size] = history.slice(-2).map(({ sizes }) => sizes[k]!) as [number, number]
  const [earlier, last] = [Math.abs(b - a), Math.abs(c - b)]
  const isAtRounding = last <= 1e-11 * size
  const error = isAtRounding ? 1e-11 * size : Math.max(2 * last, last < earlier / 100 ? 0 : earlier / 2)
  const isShrinking = isAtRounding || last < 0.8 * earlier
  if (
    !(Number.isFinite(size) && isShrinking && error <= 5e-3 * size && Math.abs(size - before) <= 0.02 * size)
  )
    return null
  return { value: Math.abs(c) <= error ? 0 : c, error }
}

/** A rule on [0, 1] that lingers at the ends, where the square roots of round regions become smooth. */
function easedRule(count: number) {
  const panels = Math.ceil(count / 64)
  const { t, w } = gaussLegendreNodes(count / panels)
  return Array.from({ length: count }, (_, i) => {
    const k = i % t.length
    const s = (Math.floor(i / t.length) + (t[k]! + 1) / 2) / panels
    return { share: s * s * (3 - 2 * s), w: (3 * s * (1 - s) * w[k]!) / panels }
  })
}
