/**
 * The convergence tests, by numbers. Each decides only when its quantity has settled, from one power of ten to the next
 * and between neighbouring indices: "no decide" is always allowed, a false verdict never.
 */
import { logSize, type Term } from './term.ts'

export type Verdict = 'conv' | 'div' | 'none'
export type TestId = 'nth' | 'ratio' | 'root' | 'compare' | 'absolute' | 'integral' | 'leibniz'

export interface SeriesTestResult {
  id: TestId
  verdict: Verdict
  /** What the test measures: a far term, L or p. NaN when that has not settled. */
  measured: number
}

/** The tests that can be put to the series. Its terms must all have a value. */
export function convergenceTests(term: Term, n0 = 1): SeriesTestResult[] {
  const stretches = SCALES.map((from) => Array.from({ length: NEIGHBOURS }, (_, i) => term(from + i)))
  const logs = stretches.map((stretch) => stretch.map(logSize))
  const signs = [Array.from({ length: 40 }, (_, i) => term(n0 + i)), ...stretches].map((stretch) =>
    stretch.map(({ sign }) => sign),
  )
  // Negative terms are compared by their sizes, like positive ones.
  const sign = [1, -1].find((side) => signs.flat().every((other) => other * side >= 0))
  const alternates = signs.every((row) => row.every((sign, i) => i === 0 || sign * row[i - 1]! < 0))
  const tops = logs.map((row) => Math.max(...row.filter(Number.isFinite)))
  const trend = trendOf(term, tops)
  const farTerm = stretches.at(-1)![0]!.value
  const powerLike = Math.abs(tops[2]! - tops[3]!) < 50 * Math.LN10
  const bySize = comparison(term, logs, tops)

  const results: (SeriesTestResult | false)[] = [
    {
      id: 'nth',
      verdict: trend === 'stays' ? 'div' : 'none',
      measured: trend === 'unknown' ? Number.NaN : farTerm,
    },
    {
      id: 'ratio',
      ...againstOne(
        logs.map((row) => row.slice(1).map((log, i) => log - row[i]!)),
        0.02,
      ),
    },
    {
      id: 'root',
      ...againstOne(
        logs.map((row, s) => row.map((log, i) => log / (SCALES[s]! + i))),
        0.03,
      ),
    },
    powerLike &&
      (sign
        ? { id: 'compare', ...bySize }
        : { id: 'absolute', ...bySize, verdict: bySize.verdict === 'conv' ? 'conv' : 'none' }),
    sign !== undefined &&
      SCALES.every((from) => falls(term, from, 20, 0.5, sign)) && { id: 'integral', ...integralTest(term) },
    alternates && {
      id: 'leibniz',
      verdict:
        trend === 'vanishes' && falls(term, n0 + 100, 300) && SCALES.every((from) => falls(term, from, 20))
          ? 'conv'
          : 'none',
      measured: Math.abs(farTerm),
    },
  ]
  return results.filter((result) => result !== false)
}

/** What the tests say together; nothing when two of them disagree. */
export function overallVerdict(results: SeriesTestResult[]): { verdict: Verdict; by: TestId[] } {
  const deciding = results.filter(({ verdict }) => verdict !== 'none')
  const verdicts = [...new Set(deciding.map(({ verdict }) => verdict))]
  return verdicts.length === 1
    ? { verdict: verdicts[0]!, by: deciding.map(({ id }) => id) }
    : { verdict: 'none', by: [] }
}

const SCALES = [1e3, 1e4, 1e5, 1e6]
const NEIGHBOURS = 60

type Outcome = Omit<SeriesTestResult, 'id'>
const UNSETTLED: Outcome = { verdict: 'none', measured: Number.NaN }

/** By how much ln |aₙ| falls from n = 10⁵⁰ to 10¹⁰⁰; NaN where the formula keeps no digits so far out, as sin n does. */
const farDrop = (term: Term) => logSize(term(1e50)) - logSize(term(1e100))

/** `tops` are the logarithms of the largest terms at each scale. */
function trendOf(term: Term, tops: number[]): 'vanishes' | 'stays' | 'unknown' {
  const [first, second, last] = tops.slice(1).map((top, s) => tops[s]! - top) as [number, number, number]
  const far = farDrop(term)
  if (far > 0.01) return 'vanishes'
  if (far < 1e-9) return 'stays'
  if (last < 0.002 && second < 0.01 && first < 0.1) return 'stays'
  return second > 0.1 && last > 0.95 * second ? 'vanishes' : 'unknown'
}

/** The ratio or the root test, from the logarithms of its quantity at each scale. It may be on its way to 0 or to ∞. */
function againstOne(logs: number[][], margin: number): Outcome {
  const [before, last] = logs
    .slice(-2)
    .map((row) =>
      Math.max(...row) - Math.min(...row) < 0.002 + 0.02 * Math.abs(row[0]!) ? row[0]! : Number.NaN,
    )
  const move = last! - before!
  const L = Math.exp(last!)
  if (Math.abs(move) < 0.002) {
    // The 0.99 of a geometric series stands still; a quantity on its way to 1 does not.
    const isApart = Math.abs(L - 1) > (Math.abs(move) < 0.05 * Math.abs(last!) ? 1e-4 : margin)
    return {
      verdict: !isApart ? 'none' : L < 1 ? 'conv' : 'div',
      measured: Number(L.toPrecision(4)),
    }
  }
  const runsOn = Math.abs(move) > 0.8 * Math.abs(before! - logs.at(-3)![0]!)
  if (runsOn && move < 0 && L < 1 - margin) return { verdict: 'conv', measured: 0 }
  if (runsOn && move > 0 && L > 1 + margin) return { verdict: 'div', measured: Infinity }
  return UNSETTLED
}

/** With Σ 1/nᵖ: the largest terms must fall fast enough to converge, the smallest slowly enough to diverge. */
function comparison(term: Term, logs: number[][], tops: number[]): Outcome {
  const far = farDrop(term) / Math.log(1e50)
  const exponents = (sizes: number[]) => {
    const [before, last] = [2, 3].map((s) => (sizes[s - 1]! - sizes[s]!) / Math.LN10) as [number, number]
    // A factor lnᵏ n moves the measured p by k/ln n.
    return [before, last, Number.isNaN(far) ? last + 4.5 * (last - before) : far]
  }
  const margin = Number.isNaN(far) ? 0.2 : 0.05
  const [above, below] = [exponents(tops), exponents(logs.map((row) => Math.min(...row)))]
  const p = (found: number[]) => Number((Math.abs(far - found[1]!) < 0.5 ? far : found[1]!).toFixed(2))
  const isRough = Number.isNaN(far) && !(tops[3]! - Math.min(...logs[3]!) < 0.01)
  if (above.every((exponent) => exponent > 1 + margin) && (!isRough || isEnvelope(term, tops))) {
    return { verdict: 'conv', measured: p(above) }
  }
  if (below.every((exponent) => exponent < 1 - margin)) return { verdict: 'div', measured: p(below) }
  return Math.abs(above[2]! - 1) <= margin ? { verdict: 'none', measured: p(above) } : UNSETTLED
}

/**
 * Whether the largest terms bound an oscillating series. Those of 1/(n² sin² n) are a matter of luck, and those of
 * sin(n)/n² + 10⁻⁹/n are overtaken far out, where a sine has lost its digits but not its size.
 */
function isEnvelope(term: Term, tops: number[]): boolean {
  const exponents = tops.slice(1).map((top, s) => (tops[s]! - top) / Math.LN10)
  const isOvertaken = tops[3]! - term(1e100).log < 1.1 * Math.log(1e94)
  return Math.max(...exponents) - Math.min(...exponents) < 0.2 && !isOvertaken
}

/** With x = eᵘ the integral of f is that of f(eᵘ)·eᵘ, which is compared with 1/uᵠ up to u = 640. */
function integralTest(term: Term): Outcome {
  const logs = [80, 160, 320, 640].map((u) => logSize(term(Math.exp(u))) + u)
  if (logs.some(Number.isNaN)) return isHarmonic(term) ? { verdict: 'div', measured: 0 } : UNSETTLED
  const [first, before, q] = logs.slice(1).map((log, i) => (logs[i]! - log) / Math.LN2) as [
    number,
    number,
    number,
  ]
  const isSteady = Math.abs(q - first) < 1e-9
  const measured = isSteady ? Number(q.toFixed(6)) : Number.NaN
  if (q < 1 + 1e-9 && q < before + 1e-9 && before < first + 1e-9) return { verdict: 'div', measured }
  // A factor ln u moves the measured q by 1/ln u, which is not small yet.
  if (isSteady ? q > 1.001 : q > 1.5 && q + 8 * (q - before) > 1.5) return { verdict: 'conv', measured }
  return UNSETTLED
}

/** Whether n·aₙ settles, ever faster: for a formula such as ln(1 + 1/n), which keeps no digits far out. */
function isHarmonic(term: Term): boolean {
  const logs = SCALES.map((n) => logSize(term(n)) + Math.log(n))
  const moves = logs.slice(1).map((log, i) => Math.abs(log - logs[i]!))
  return moves.every((move, i) => move < (i ? 0.35 * moves[i - 1]! + 1e-9 : 0.1))
}

/** Whether |aₙ| does not grow over so many steps; with `sign`, the terms must also have that one. */
function falls(term: Term, from: number, steps: number, step = 1, sign?: number): boolean {
  const terms = Array.from({ length: steps + 1 }, (_, i) => term(from + i * step))
  return terms.every((now, i) => {
    const before = terms[i - 1] ?? now
    const rounding = before.doubt + now.doubt + 1e-15 * Math.abs(now.log)
    return (!sign || now.sign === sign) && logSize(now) <= logSize(before) + rounding
  })
}
