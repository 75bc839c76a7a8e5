import { findLandmarks } from '../../../../engines/numeric/analysis/landmarks.ts'
import type { Formula } from '../../../../engines/numeric/formula.ts'
import { compileJet, derivativeOf } from '../../../../engines/numeric/jets.ts'
import { withoutResidue } from '../../tools/numbers.ts'

type Real = (x: number) => number
export type Goal = 'max' | 'min'

/** x ↦ [f(x), f′(x), f″(x)]. NaN where one of them does not exist, and 0 where only the rounding of x keeps it from 0. */
export function compileDerivatives(
  { tree, fn }: Formula,
  variable = 'x',
): (x: number) => [number, number, number] {
  const jetAt = compileJet(tree, variable)
  return (x) => {
    if (!Number.isFinite(fn(x))) return [Number.NaN, Number.NaN, Number.NaN]
    const jet = jetAt(x, 3)
    const clean = (k: number) => withoutResidue(derivativeOf(jet, k), 0.01 * x * derivativeOf(jet, k + 1))
    return [clean(0), clean(1), clean(2)]
  }
}

export interface NewtonRun {
  rows: { n: number; x: number; fx: number; dfx: number; next: number }[]
  /** Null when the method did not converge. */
  root: number | null
  status: string
}

/** Newton's method; `fd` gives f and f′. */
export function newtonIterate(
  fd: (x: number) => readonly [number, number, ...number[]],
  x0: number,
  maxIter = 12,
): NewtonRun {
  const rows: NewtonRun['rows'] = []
  const stop = (status: string, root: number | null = null) => ({ rows, root, status })
  for (let n = 0, x = x0; n < maxIter; n++) {
    const [fx, dfx] = fd(x)
    if (!Number.isFinite(fx)) return stop('f no está definida en xₙ.')
    if (!Number.isFinite(dfx)) return fx === 0 ? stop('Convergió.', x) : stop('f no es derivable en xₙ.')
    if (dfx === 0) return stop("f'(xₙ) = 0: la tangente es horizontal y el método se detiene.")
    const next = x - fx / dfx
    rows.push({ n, x, fx, dfx, next })
    // A root of 2·10⁻¹² is looked for among numbers of its own size.
    if (Math.abs(next - x) <= 1e-12 * Math.max(Math.abs(x), Math.abs(x0))) return stop('Convergió.', next)
    if (Math.abs(next) > 1e12 * Math.max(1, Math.abs(x0))) return stop('Diverge (las iteraciones se alejan).')
    x = next
  }
  return stop('No convergió en el máximo de iteraciones.')
}

/** The best of 2001 samples of [a, b], refined between its neighbours. */
function goldenSectionSearch(f: Real, a: number, b: number, goal: Goal = 'max'): { x: number; y: number } {
  const cost = (x: number) => (Number.isFinite(f(x)) ? (goal === 'max' ? -f(x) : f(x)) : Infinity)
  const step = (b - a) / SAMPLES
  let best = a
  for (let i = 1, least = cost(a); i <= SAMPLES; i++) {
    const x = a + step * i
    if (cost(x) < least) [best, least] = [x, cost(x)]
  }
  let [lo, hi] = [Math.max(a, best - step), Math.min(b, best + step)]
  for (let round = 0; round < 100; round++) {
    const [c, d] = [hi - GOLDEN * (hi - lo), lo + GOLDEN * (hi - lo)]
    if (cost(c) < cost(d) || cost(d) === Infinity) hi = d
    else lo = c
  }
  const x = cost(best) <= cost((lo + hi) / 2) ? best : (lo + hi) / 2
  // Near the best value f changes so little that the place has only half of the digits.
  return { x: withoutResidue(x, 1e6 * (b - a)), y: f(x) }
}

/** What numbers say of the best value in an open interval: it is `reached` at x, only `approached` there, or there is none. */
export type Optimum =
  | { kind: 'reached' | 'approached'; x: number; y: number }
  | { kind: 'unbounded'; x: number }
  | { kind: 'undefined' }

export function findOptimum(f: Real, a: number, b: number, goal: Goal): Optimum {
  const width = b - a
  const within = (margin: number) => goldenSectionSearch(f, a + margin * width, b - margin * width, goal)
  const isNear = (x: number, place: number, share: number) => Math.abs(x - place) <= share * width
  const best = within(1e-9)
  if (!Number.isFinite(best.y)) return { kind: 'undefined' }

  const { poles, holes } = findLandmarks(f, a, b, { samples: 500 })
  const sign = goal === 'max' ? 1 : -1
  const runsAway = (x: number, side: number) => {
    // Towards a finite value the gains shrink with the distance.
    const [far, near, nearest] = [1e-6, 1e-9, 1e-12].map((gap) => sign * f(x + side * gap * width)) as [
      number,
      number,
      number,
    ]
    return nearest === Infinity || (near - far > 1e-9 * Math.abs(far) && nearest - near >= 0.9 * (near - far))
  }
  const pole = [a, ...poles, b].find((x) => (x > a && runsAway(x, -1)) || (x < b && runsAway(x, 1)))
  if (pole !== undefined) return { kind: 'unbounded', x: pole }

  const missed = [a, b, ...holes].find((x) => isNear(best.x, x, 1e-6))
  if (missed === undefined) return { kind: 'reached', ...best }
  // cos x on (0, 3π) takes inside what it nears at an end; so does a constant.
  const ties = ({ y }: { y: number }) => Math.abs(y - best.y) <= 1e-13 * Math.abs(best.y)
  const inner = [within(0.01), { x: a + width / 2, y: f(a + width / 2) }].find(
    (point) => ties(point) && ![a, b, ...holes].some((x) => isNear(point.x, x, 0.012)),
  )
  return inner
    ? { kind: 'reached', ...inner }
    : { kind: 'approached', x: missed, y: withoutResidue(best.y, 1e6 * f(a + width / 2)) }
}

const SAMPLES = 2000
const GOLDEN = (Math.sqrt(5) - 1) / 2
