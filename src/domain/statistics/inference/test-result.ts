import { type DistributionParams, distQuantile, survivalProbability } from '../distributions/distribution.ts'
import { getDistribution } from '../distributions/tables.ts'
import { statNumberLatex, statNumberText } from '../number-text.ts'
import type { Tail } from '../readers.ts'
import { StatsError } from '../stats-error.ts'

/** What every hypothesis test answers, from the hypotheses to the conclusion in words. */

/** The distribution of a statistic under H₀: a row of the distribution tables and its parameters. */
export interface ReferenceDistribution {
  id: string
  params: DistributionParams
}

/** Where H₀ is rejected. */
export type Region =
  { type: 'le' | 'ge'; a: number } | { type: 'outside'; a: number; b: number; inclusive?: boolean }

interface TestInterval {
  lo: number
  hi: number
  conf: number
  note?: string
}

/** A label and its value, of the table "Datos del cálculo". */
export type ResultRow = [label: string, value: number | string]

export interface TestResult {
  kind: 'test'
  name: string
  /** As LaTeX, like `h1`. */
  h0: string
  h1: string
  tail: Tail
  alpha: number
  /** The test knows only one alternative. */
  fixedTail: boolean
  statSym: string
  stat: number
  dist: ReferenceDistribution | null
  p: number
  critical: number[]
  region: Region | null
  reject: boolean
  decision: string
  reason: string
  conclusion: string
  rows: ResultRow[]
  ci: TestInterval | null
  warnings: string[]
}

type Given = 'name' | 'h0' | 'h1' | 'tail' | 'alpha' | 'statSym' | 'stat' | 'rows'
type Optional = 'fixedTail' | 'dist' | 'p' | 'critical' | 'region' | 'ci' | 'warnings'

export type TestFields = Pick<TestResult, Given> &
  Partial<Pick<TestResult, Optional>> & {
    /** What H₁ claims; the conclusion says whether there is evidence for it. */
    claim: string
  }

export const STANDARD_NORMAL: ReferenceDistribution = { id: 'normal', params: { mu: 0, sigma: 1 } }

/** Completes a test: p-value, critical values, decision and conclusion, from whatever its author gives. */
export function buildTest(fields: TestFields): TestResult {
  const { name, tail, alpha, stat, dist = null, claim } = fields
  const p = fields.p ?? (dist ? pValue(dist, stat, tail) : Number.NaN)
  if (Number.isNaN(stat) || Number.isNaN(p)) {
    throw new StatsError(`${name}: el estadístico no está definido con estos datos (no hay variación).`)
  }
  const { critical = [], region = null } =
    fields.critical || !dist ? fields : criticalRegion(dist, tail, alpha)

  // An exact p-value that equals α must not miss it by rounding.
  const reject = p <= alpha * (1 + 1e-12)
  const digits = [4, 8].find((count) => statNumberText(p, count) !== statNumberText(alpha, count)) ?? 4
  const level = statNumberText(alpha, 4)
  return {
    kind: 'test',
    name,
    h0: fields.h0,
    h1: fields.h1,
    tail,
    alpha,
    fixedTail: fields.fixedTail ?? false,
    statSym: fields.statSym,
    stat,
    dist,
    p,
    critical,
    region,
    reject,
    decision: reject ? 'Se rechaza H₀' : 'No se rechaza H₀',
    reason: `p = ${statNumberText(p, digits)} ${reject ? '≤' : '>'} α = ${level}`,
    conclusion: `Con un nivel de significación α = ${level}, ${reject ? '' : 'no '}hay evidencia suficiente para afirmar que ${claim}.`,
    rows: fields.rows,
    ci: fields.ci ?? null,
    warnings: fields.warnings ?? [],
  }
}

/** The hypotheses that a parameter equals a value, and that it does not. */
export function hypothesisPair(symbol: string, value: number, tail: Tail) {
  const text = statNumberLatex(value, 8)
  const relation = { two: '\\neq', less: '<', greater: '>' }[tail]
  return { h0: `${symbol} = ${text}`, h1: `${symbol} ${relation} ${text}` }
}

/** H₁ in words, as in "la media poblacional μ es mayor que 100". */
export function claimSentence(subject: string, value: number, tail: Tail): string {
  const relation = { two: 'es distinta de', less: 'es menor que', greater: 'es mayor que' }[tail]
  return `${subject} ${relation} ${statNumberText(value, 8)}`
}

export function tailPValue(lower: number, upper: number, tail: Tail): number {
  if (tail === 'two') return Math.min(1, 2 * Math.min(lower, upper))
  return tail === 'less' ? lower : upper
}

/** For a continuous reference distribution. */
function pValue({ id, params }: ReferenceDistribution, stat: number, tail: Tail): number {
  const spec = getDistribution(id)
  return tailPValue(spec.cdf(stat, params), survivalProbability(spec, params, stat), tail)
}

function criticalRegion(
  { id, params }: ReferenceDistribution,
  tail: Tail,
  alpha: number,
): { critical: number[]; region: Region } {
  const quantile = (q: number) => distQuantile(getDistribution(id), params, q)
  if (tail === 'two') {
    const [a, b] = [quantile(alpha / 2), quantile(1 - alpha / 2)]
    return { critical: [a, b], region: { type: 'outside', a, b } }
  }
  const a = quantile(tail === 'less' ? alpha : 1 - alpha)
  return { critical: [a], region: { type: tail === 'less' ? 'le' : 'ge', a } }
}

/**
 * The interval that leaves out the value of H₀ exactly when the test rejects it.
 * `dist` is symmetric about 0: the standard normal or t.
 */
function testInterval(
  estimate: number,
  se: number,
  { id, params }: ReferenceDistribution,
  tail: Tail,
  alpha: number,
): TestInterval {
  const reach = -se * distQuantile(getDistribution(id), params, tail === 'two' ? alpha / 2 : alpha)
  return {
    lo: tail === 'less' ? -Infinity : estimate - reach,
    hi: tail === 'greater' ? Infinity : estimate + reach,
    conf: 1 - alpha,
  }
}

/** A test on the distance of an estimate from its value under H₀, in standard errors. */
export function standardizedTest({
  symbol,
  subject,
  estimate,
  value,
  se,
  intervalSe = se,
  range = [-Infinity, Infinity],
  dist,
  ...fields
}: Pick<TestFields, 'name' | 'tail' | 'alpha' | 'rows' | 'warnings'> & {
  /** Of the parameter, as LaTeX. */
  symbol: string
  /** The parameter in words. */
  subject: string
  estimate: number
  value: number
  se: number
  /** When H₀ fixes the standard error, the interval takes another. */
  intervalSe?: number
  /** What the parameter can be. */
  range?: readonly [number, number]
  dist: ReferenceDistribution
}): TestResult {
  const { tail, alpha } = fields
  const ci = testInterval(estimate, intervalSe, dist, tail, alpha)
  return buildTest({
    ...fields,
    ...hypothesisPair(symbol, value, tail),
    claim: claimSentence(subject, value, tail),
    statSym: dist.id === 't' ? 't' : 'z',
    stat: (estimate - value) / se,
    dist,
    ci: { ...ci, lo: Math.max(ci.lo, range[0]), hi: Math.min(ci.hi, range[1]) },
  })
}
