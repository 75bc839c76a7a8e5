/**
 * A polynomial from the constant term up, and beside each coefficient the size of the terms that were added to make it.
 * Against those sizes a zero is told from a small number, and so a touch from a near miss.
 */
export interface RoundedPolynomial {
  values: number[]
  sizes: number[]
}

export const polynomialOf = (...values: number[]): RoundedPolynomial => ({
  values,
  sizes: values.map(Math.abs),
})

/** The sum of the products factor·p·q, in which q may be left out. */
export function sumOfProducts(
  ...terms: [factor: number, p: RoundedPolynomial, q?: RoundedPolynomial][]
): RoundedPolynomial {
  const values: number[] = []
  const sizes: number[] = []
  for (const [factor, p, q = polynomialOf(1)] of terms) {
    for (const i of p.values.keys()) {
      for (const j of q.values.keys()) {
        values[i + j] = (values[i + j] ?? 0) + factor * p.values[i]! * q.values[j]!
        sizes[i + j] = (sizes[i + j] ?? 0) + Math.abs(factor) * p.sizes[i]! * q.sizes[j]!
      }
    }
  }
  const cleaned = values.map((value, i) => (Math.abs(value) <= ROUNDING * sizes[i]! ? 0 : value))
  return { values: cleaned, sizes: sizes.map((size, i) => (cleaned[i] ? size : 0)) }
}

/** In rising order, a multiple one once. Between two roots of the derivative there is at most one. */
export function realRootsOf({ values, sizes }: RoundedPolynomial): number[] {
  const degree = values.findLastIndex(Boolean)
  if (degree < 1) return []
  if (degree === 1) return [-values[0]! / values[1]!]
  const derived = (list: number[]) => list.slice(1).map((value, i) => value * (i + 1))
  const turns = realRootsOf({ values: derived(values), sizes: derived(sizes) })
  const bound = 2 + 2 * Math.max(...values.map((value) => Math.abs(value / values[degree]!)))
  const places = [-bound, ...turns, bound]
  const signs = places.map((t) => {
    const value = valueAt(values, t)
    return turns.includes(t) && Math.abs(value) <= ROUNDING * valueAt(sizes, Math.abs(t))
      ? 0
      : Math.sign(value)
  })
  return places.flatMap((t, i) => {
    if (!signs[i]) return signs[i - 1] === 0 ? [] : [t]
    return signs[i + 1] === -signs[i]! ? [bisect(values, t, places[i + 1]!)] : []
  })
}

export const valueAt = (values: readonly number[], t: number): number =>
  values.reduceRight((sum, value) => sum * t + value, 0)

const ROUNDING = 2e-14

function bisect(values: number[], from: number, to: number): number {
  if (!values[0] && from < 0 && to > 0) return 0
  const sign = Math.sign(valueAt(values, from))
  for (let [lo, hi] = [from, to]; ; ) {
    const middle = lo / 2 + hi / 2
    const side = sign * valueAt(values, middle)
    if (!side || !(middle > lo && middle < hi)) return middle
    if (side > 0) lo = middle
    else hi = middle
  }
}
