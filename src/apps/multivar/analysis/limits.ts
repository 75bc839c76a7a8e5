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
  // A wave that dies away, as √h·sin(1/h) does.
  const [far, near, nearest] = [1e-2, 1e-4, 1e-6].map((h) => Math.max(...valuesNear(g, h).map(Math.abs))) as [
    number,
    number,
    number,
  ]
  if (nearest > 0 && nearest < near / 5 && near < far / 5) return { value: 0, error: nearest, stable: true }
  return { value: values.at(-1) ?? Number.NaN, error: Number.POSITIVE_INFINITY, stable: false }
}

export function analyzeLimitPaths(f: Differentiable, [x0, y0]: Point) {
  const there = f.value([x0!, y0!])
  // A formula that is smooth at the point is continuous, however steep it is around it.
  const isSmooth = f.isExact && [there, ...f.gradient([x0!, y0!])].every(Number.isFinite)
  const at = (path: Path, h: number, aside = 0) => {
    const [dx, dy] = path.offset(h)
    return f.value([x0! + dx * (1 + aside), y0! + dy * (1 - aside)])
  }
  function follow(path: Path) {
    if (isSmooth) return { ...path, value: there, error: 0, stable: true }
    // (x² − y²)/(x² + y²) is 0 along y = x, and ever smaller towards it.
    const vanishes = SIGHTS.every(
      (h) => at(path, h) === 0 && Math.abs(at(path, h, BESIDE / 2)) < 0.8 * Math.abs(at(path, h, BESIDE)),
    )
    if (vanishes) return { ...path, value: 0, error: 0, stable: true }
    // Along y = x², sin(x² − y)/(x² − y) has values only by rounding, and others right beside.
    const isOnGap = SIGHTS.every((h) => {
      const [value, beside] = [at(path, h), at(path, h, BESIDE)]
      return !(
        Number.isFinite(value) && Math.abs(value - beside) <= 0.3 * (Math.abs(value) + Math.abs(beside))
      )
    })
    return { ...path, ...pathLimit(isOnGap ? () => Number.NaN : (h) => at(path, h)) }
  }
  type Followed = ReturnType<typeof follow>

  /** Nearer to the point, lost digits can look like another limit: what differs in truth does so here too. */
  const isSeen = (path: Followed, other: Followed) =>
    SIGHTS.every((h) =>
      [0, BESIDE].every((aside) => {
        const value = at(path, h, aside)
        return Number.isFinite(path.value)
          ? Math.abs(value - path.value) < 0.3 * Math.abs(path.value - other.value)
          : value * Math.sign(path.value) > 10 * Math.abs(Number.isFinite(other.value) ? other.value : 0)
      }),
    )
  function areApart(a: Followed, b: Followed, least = 1e-4): boolean {
    const size = Math.max(
      ...[a.value, b.value].map((value) => (Number.isFinite(value) ? Math.abs(value) : 0)),
    )
    return a.stable && b.stable && Math.abs(a.value - b.value) > 30 * (a.error + b.error) + least * size
  }
  const differ = (a: Followed, b: Followed, least?: number) =>
    areApart(a, b, least) && isSeen(a, b) && isSeen(b, a)
  const paths = PATHS.map(follow)
  if (paths.some((a) => paths.some((b) => differ(a, b)))) return { paths, verdict: 'no-existe' as const }
  const others = OTHER_PATHS.map(follow).filter((path) => paths.some((known) => differ(path, known, 0.2)))
  if (others.length) return { paths: [...paths, ...others], verdict: 'no-existe' as const }
  const stable = paths.filter((path) => path.stable)
  const finite = stable.filter(({ value }) => Number.isFinite(value)).sort((a, b) => a.error - b.error)
  const isAgreed =
    finite.length >= paths.length / 2 &&
    paths.every((path) => path.stable || Number.isNaN(path.value)) &&
    !stable.some((path) => areApart(path, finite[0]!))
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

/** So near the point the values of a path are looked at again, and beside it by so much of its coordinates. */
const SIGHTS = [0.02, 0.01, 0.005]
const BESIDE = 2e-4

interface Path {
  name: string
  /** Counted, but not listed. */
  isHidden?: boolean
  /** h is the coordinate that shrinks fastest: where it is small, digits are lost. */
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
    { name: `y − y₀ = ${signed(k)}(x − x₀)²`, offset: (h) => [Math.sqrt(h), k * h] },
    { name: `x − x₀ = ${signed(k)}(y − y₀)²`, offset: (h) => [k * h, Math.sqrt(h)] },
  ]),
  ...[0.3, 1.1, 2.2, 3.7, 5.1].map((angle): Path => {
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
    const smallest = Math.min(Math.abs(cos), Math.abs(sin))
    return { name: `polar θ = ${angle}`, offset: (h) => [(h * cos) / smallest, (h * sin) / smallest] }
  }),
]

/** These can only refute: they count, and are listed, where xy³/(x² + y⁶) or x²/(x − y) betrays itself on them alone. */
const OTHER_PATHS = [1, -1].flatMap((k): Path[] => [
  { name: `y − y₀ = ${signed(k)}(x − x₀)³`, offset: (h) => [Math.cbrt(h), k * h] },
  { name: `x − x₀ = ${signed(k)}(y − y₀)³`, offset: (h) => [k * h, Math.cbrt(h)] },
  { name: `y − y₀ = ${signed(k)}(x − x₀) + (x − x₀)²`, offset: (h) => [h, k * h + h * h] },
])
