import { ContinuousDistributionTable } from '../distributions/continuous.ts'
import { noncentralTCdf, noncentralTTail } from '../distributions/noncentral-t.ts'
import { normalCdf, normalTail } from '../functions/normal.ts'
import { readAlpha, readNumber, readTail, type Tail, type TestOptions, type Typed } from '../readers.ts'

/** The errors of types I and II of the z and t tests for one mean. */

export interface PowerInput extends TestOptions {
  test: string
  mu0: Typed
  mu1: Typed
  sigma: Typed
  n: Typed
}

export interface PowerAnalysis {
  power: number
  beta: number
  alpha: number
  /** How far the true mean lies from μ₀, in standard errors. */
  delta: number
  crit: number[]
  /** Of the t test only. */
  df?: number
  test: 'z' | 't'
  tail: Tail
}

export function powerAnalysis(input: PowerInput): PowerAnalysis {
  const test = input.test === 't' ? 't' : 'z'
  const n = readNumber(input.n, 'n', { integer: true, min: 2 })
  const sigma = readNumber(input.sigma, 'σ', { min: 0, open: true })
  const mu0 = readNumber(input.mu0, 'μ₀')
  const mu1 = readNumber(input.mu1, 'μ₁ (media real)')
  const [tail, alpha] = [readTail(input.tail), readAlpha(input.alpha)]
  const delta = ((mu1 - mu0) / sigma) * Math.sqrt(n)
  const nu = n - 1

  const side = tail === 'two' ? alpha / 2 : alpha
  const { normal, t } = ContinuousDistributionTable
  const c = test === 't' ? -t.quantile!(side, { nu }) : -normal.quantile!(side, { mu: 0, sigma: 1 })
  const below = test === 't' ? noncentralTCdf(-c, nu, delta) : normalCdf(-c - delta)
  const above = test === 't' ? noncentralTTail(c, nu, delta) : normalTail(c - delta)
  const power = Math.min(1, { two: below + above, less: below, greater: above }[tail])
  return {
    power,
    beta: 1 - power,
    alpha,
    delta,
    crit: { two: [-c, c], less: [-c], greater: [c] }[tail],
    ...(test === 't' && { df: nu }),
    test,
    tail,
  }
}

/** The power at `count` even true means from `low` to `high`, both included. */
export function powerCurve(
  input: PowerInput,
  low: number,
  high: number,
  count: number,
): { mu: number; power: number }[] {
  return Array.from({ length: count }, (_, i) => {
    const mu = low + ((high - low) * i) / (count - 1)
    return { mu, power: powerAnalysis({ ...input, mu1: mu }).power }
  })
}
