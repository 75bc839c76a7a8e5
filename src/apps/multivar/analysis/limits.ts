/** Evidence about a limit in two variables, from paths that lead to the point. It never proves that one exists. */
import type { Differentiable, Point } from './derivatives.ts'

/** `value` is NaN where g has none, and is known to within `error` when it is `stable`. */
export interface PathEstimate {
  value: number
  error: number
  stable: boolean
}

/**
 * The limit of g(h) as h → 0⁺. It extrapolates from large h and stops once the estimates get worse again, for from
 * there on cancellation would decide.
 */
function pathLimit(g: (h: number) => number): PathEstimate {
  const values: number[] = []
  let best = { value: Number.NaN, error: Number.POSITIVE_INFINITY, h: 0 }
  let [scale, growing] = [0, 0]
  const infinite = (sign: number) => ({ value: sign * Number.POSITIVE_INFINITY, error: 0, stable: true })
  const isSettled = () => best.error <= 1e-4 * scale
  for (let h = 0.4; h > 1e-12; h /= 2) {
    const value = g(h)
    if (Math.abs(value) === Number.POSITIVE_INFINITY && growing) return infinite(Math.sign(value))
    if (!Number.isFinite(value)) continue
    // A sudden zero is all that cancellation has left.
    if (value === 0 && h < 0.01 && Math.abs(values.at(-1) ?? 0) > 1e-6 * scale) break
    values.push(value)
    // The scale is that of the last few values, or a large start would make anything look settled.
    if (!isSettled()) scale = Math.max(...values.slice(-8).map(Math.abs))
    if (values.length < 3) continue
    const [a, b, c] = values.slice(-3) as [number, number, number]
    const isLevel = Math.abs(c - b) <= 1e-13 * scale
    const ratio = (c - b) / (b - a)
    growing = !isLevel && ratio > 0.99 ? growing + 1 : 0
    if (growing >= 14 && !isSettled()) return infinite(Math.sign(c - b))
    if (values.length < 6) continue
    const now = isLevel || Math.abs(ratio) < 0.95 ? extrapolated(values) : undefined
    if (now && now.error < best.error) best = { ...now, h }
    else if (isSettled() && !(now && now.error < 30 * best.error)) break
    if (best.error <= 1e-12 * scale) break
  }
  const error = 4 * best.error + 1e-11 * scale + wavering(g, best.h)
  if (isSettled() && error <= 1e-3 * scale)
    return { value: Math.abs(best.value) <= error ? 0 : best.value, error, stable: true }
  // A wave that dies away, as h·sin(1/h) does.
  const [far, near, nearest] = [1e-2, 1e-4, 1e-6].map((h) => Math.max(...valuesNear(g, h).map(Math.abs))) as [
    number,
    number,
    number,
  ]
  if (nearest > 0 && nearest < near / 10 && near < far / 10) return { value: 0, error: nearest, stable: true }
  return { value: values.at(-1) ?? Number.NaN, error: Number.POSITIVE_INFINITY, stable: false }
}

export function analyzeLimitPaths(f: Differentiable, [x0, y0]: Point) {
  const there = f.value([x0!, y0!])
  // A formula that is smooth at the point is continuous, however steep it is around it.
  const isSmooth = f.isExact && [there, ...f.gradient([x0!, y0!])].every(Number.isFinite)
  const paths = PATHS.map(({ offset, ...path }) => {
    const along = (h: number) => f.value([x0! + offset(h)[0], y0! + offset(h)[1]])
    return { ...path, ...(isSmooth ? { value: there, error: 0, stable: true } : pathLimit(along)) }
  })
  const stable = paths.filter((path) => path.stable)
  const differ = (a: PathEstimate, b: PathEstimate) => Math.abs(a.value - b.value) > 30 * (a.error + b.error)
  if (stable.some((a) => stable.some((b) => differ(a, b)))) return { paths, verdict: 'no-existe' as const }
  const finite = stable.filter(({ value }) => Number.isFinite(value)).sort((a, b) => a.error - b.error)
  const isAgreed =
    finite.length >= paths.length / 2 && paths.every((path) => path.stable || Number.isNaN(path.value))
  return isAgreed
    ? { paths, verdict: 'probable' as const, common: finite[0]! }
    : { paths, verdict: 'indeterminado' as const }
}

/** How far g goes to and fro between h and 2h. Its values at the halvings alone may seem to settle by chance. */
function wavering(g: (h: number) => number, h: number): number {
  const values = valuesNear(g, h)
  const way = values.slice(1).reduce((sum, value, k) => sum + Math.abs(value - values[k]!), 0)
  return Math.max(0, way - Math.abs(values.at(-1)! - values[0]!)) || 0
}

const valuesNear = (g: (h: number) => number, h: number) =>
  Array.from({ length: 12 }, (_, k) => g(h * 2 ** (k / 11)))

/** The best of the sequence and of Aitken's repeated accelerations of it, each judged by its last two changes. */
function extrapolated(values: number[]) {
  let best = { value: Number.NaN, error: Number.POSITIVE_INFINITY }
  for (let column = values.slice(-11); column.length >= 3; column = accelerated(column)) {
    const [a, b, c] = column.slice(-3) as [number, number, number]
    const error = Math.max(Math.abs(c - b), Math.abs(b - a))
    if (error < best.error) best = { value: c, error }
  }
  return best
}

const accelerated = (values: number[]) =>
  values.slice(2).map((c, k) => {
    const [first, second] = [values[k + 1]! - values[k]!, c - values[k + 1]!]
    return first === second ? c : c - (second * second) / (second - first)
  })

interface Path {
  name: string
  /** Counted, but not listed. */
  isHidden?: boolean
  offset(h: number): [number, number]
}

const signed = (k: number) => String(k).replace('-', '−')
const PATHS: Path[] = [
  ...[0, 1, -1, 2, 0.5].flatMap((m): Path[] => [
    { name: `y − y₀ = ${signed(m)}(x − x₀)`, offset: (h) => [h, m * h] },
    { name: `y − y₀ = ${signed(m)}(x − x₀), x < x₀`, isHidden: m !== 0, offset: (h) => [-h, -m * h] },
  ]),
  { name: 'x = x₀', offset: (h) => [0, h] },
  ...[1, -1, 2].flatMap((k): Path[] => [
    { name: `y − y₀ = ${signed(k)}(x − x₀)²`, offset: (h) => [h, k * h * h] },
    { name: `x − x₀ = ${signed(k)}(y − y₀)²`, offset: (h) => [k * h * h, h] },
  ]),
  ...[0.3, 1.1, 2.2, 3.7, 5.1].map(
    (angle): Path => ({
      name: `polar θ = ${angle}`,
      offset: (h) => [h * Math.cos(angle), h * Math.sin(angle)],
    }),
  ),
]
