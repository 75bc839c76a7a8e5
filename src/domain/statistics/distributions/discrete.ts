/*
 * Describes seven discrete distributions as rows of one table, with probabilities, cumulative
 * tails, moments and support. None has a quantile of its own: `distQuantile` searches the cdf for
 * the least whole number that reaches the level, so a cdf must not fall as x grows. Binomial,
 * Poisson and negative binomial sums are read off incomplete beta and gamma functions, whatever
 * the number of terms, while the hypergeometric tails are added up term by term in `drawnTails`.
 * Rows without an `sf` fall back on 1 − cdf.
 */
import { betaRegularized, betaTails, binomialPmf, gammaP, gammaQ, poissonTerm } from '../functions/gamma.ts'
import type { DistributionParam, DistributionParams, DistributionSpec } from './distribution.ts'

/**
 * Shared by several rows. Those that spread it with `open: true` shut out p = 0, where their means
 * would divide by zero, and also p = 1, where `log1p(-p)` is −∞.
 */
const success: DistributionParam<'p'> = { key: 'p', label: 'p (éxito)', value: 0.5, min: 0, max: 1 }

const bernoulli: DistributionSpec<'p'> = {
  id: 'bernoulli',
  name: 'Bernoulli',
  kind: 'discrete',
  params: [success],
  latex: 'P(X=k) = p^k(1-p)^{1-k},\\ k\\in\\{0,1\\}',
  pdf: (x, { p }) => (x === 0 ? 1 - p : x === 1 ? p : 0),
  cdf: (x, { p }) => (x < 0 ? 0 : x < 1 ? 1 - p : 1),
  mean: ({ p }) => p,
  variance: ({ p }) => p * (1 - p),
  support: () => [0, 1],
}

const binomial: DistributionSpec<'n' | 'p'> = {
  id: 'binomial',
  name: 'Binomial',
  kind: 'discrete',
  params: [{ key: 'n', label: 'n (ensayos)', value: 10, min: 0, max: 1e7, integer: true }, success],
  latex: 'P(X=k) = \\binom{n}{k}p^k(1-p)^{n-k}',
  pdf: (x, { n, p }) => binomialPmf(x, n, p),
  cdf: (x, { n, p }) => {
    const k = Math.floor(x)
    // More than k successes has the probability I_p(k + 1, n − k), and this is its complement. For
    // n = 1 and k = 0 both shapes are 1 and the result is 1 − p. Outside 0 ≤ k < n a shape would
    // not be positive, so those cases return first.
    return k < 0 ? 0 : k >= n ? 1 : betaTails(p, 1 - p, k + 1, n - k).upper
  },
  sf: (x, { n, p }) => {
    const k = Math.floor(x)
    return k < 0 ? 1 : k >= n ? 0 : betaRegularized(p, k + 1, n - k)
  },
  mean: ({ n, p }) => n * p,
  variance: ({ n, p }) => n * p * (1 - p),
  support: ({ n }) => [0, n],
}

const poisson: DistributionSpec<'lambda'> = {
  id: 'poisson',
  name: 'Poisson',
  kind: 'discrete',
  params: [{ key: 'lambda', label: 'λ (media)', value: 3, min: 0, max: 1e8, open: true }],
  latex: 'P(X=k) = \\frac{e^{-\\lambda}\\lambda^k}{k!}',
  pdf: (x, { lambda }) => (Number.isInteger(x) && x >= 0 ? poissonTerm(x, lambda) : 0),
  // At most k events has the probability Q(k + 1, λ): for k = 0 that is e^(−λ).
  cdf: (x, { lambda }) => (x < 0 ? 0 : gammaQ(Math.floor(x) + 1, lambda)),
  sf: (x, { lambda }) => (x < 0 ? 1 : gammaP(Math.floor(x) + 1, lambda)),
  mean: ({ lambda }) => lambda,
  variance: ({ lambda }) => lambda,
  support: () => [0, Infinity],
}

const geometric: DistributionSpec<'p'> = {
  id: 'geometric',
  name: 'Geométrica',
  kind: 'discrete',
  params: [{ ...success, value: 0.3, open: true }],
  latex: 'P(X=k) = (1-p)^{k-1}p,\\ k = 1, 2, \\ldots',
  pdf: (x, { p }) => (Number.isInteger(x) && x >= 1 ? p * Math.exp((x - 1) * Math.log1p(-p)) : 0),
  // X > k means that the first k trials all failed, with probability (1 − p)^k. `log1p` and
  // `expm1` keep the digits when p is tiny.
  cdf: (x, { p }) => (x < 1 ? 0 : -Math.expm1(Math.floor(x) * Math.log1p(-p))),
  sf: (x, { p }) => (x < 1 ? 1 : Math.exp(Math.floor(x) * Math.log1p(-p))),
  mean: ({ p }) => 1 / p,
  variance: ({ p }) => (1 - p) / p / p,
  support: () => [1, Infinity],
}

const negbinomial: DistributionSpec<'r' | 'p'> = {
  id: 'negbinomial',
  name: 'Binomial negativa',
  kind: 'discrete',
  params: [
    { key: 'r', label: 'r (éxitos)', value: 3, min: 1, max: 1e6, integer: true },
    { ...success, value: 0.4, open: true },
  ],
  latex: 'P(X=k) = \\binom{k-1}{r-1}p^r(1-p)^{k-r},\\ k = r, r+1, \\ldots',
  // The last trial is a success, and the r − 1 others fall anywhere before it.
  pdf: (x, { r, p }) => p * binomialPmf(r - 1, x - 1, p),
  // X ≤ k means at least r successes in the first k trials. For r = 3 and k = 3 the shapes are 3
  // and 1, which gives p³.
  cdf: (x, { r, p }) => (x < r ? 0 : betaRegularized(p, r, Math.floor(x) - r + 1)),
  sf: (x, { r, p }) => (x < r ? 1 : betaTails(p, 1 - p, r, Math.floor(x) - r + 1).upper),
  mean: ({ r, p }) => r / p,
  variance: ({ r, p }) => (r * (1 - p)) / p / p,
  support: ({ r }) => [r, Infinity],
}

const hypergeometric: DistributionSpec<'N' | 'K' | 'n'> = {
  id: 'hypergeometric',
  name: 'Hipergeométrica',
  kind: 'discrete',
  params: [
    { key: 'N', label: 'N (población)', value: 20, min: 1, max: 1e7, integer: true },
    { key: 'K', label: 'K (éxitos en N)', value: 7, min: 0, max: 1e7, integer: true },
    { key: 'n', label: 'n (extracciones)', value: 5, min: 0, max: 1e7, integer: true },
  ],
  latex: 'P(X=k) = \\frac{\\binom{K}{k}\\binom{N-K}{n-k}}{\\binom{N}{n}}',
  pdf: (x, { N, K, n }) => {
    // The same for any p: at this one the three terms are of like size.
    const p = n / N
    // p and 1 − p occur to the powers n and N − n both above and below, so they cancel and leave
    // the quotient of binomial coefficients.
    return (binomialPmf(x, K, p) * binomialPmf(n - x, N - K, p)) / binomialPmf(n, N, p)
  },
  cdf: (x, params) => drawnTails(Math.floor(x), params).lower,
  sf: (x, params) => drawnTails(Math.floor(x), params).upper,
  mean: ({ N, K, n }) => (n * K) / N,
  // A population of one has no variance, and the formula would divide by N − 1 = 0.
  variance: ({ N, K, n }) => (N > 1 ? ((K / N) * n * (1 - K / N) * (N - n)) / (N - 1) : 0),
  // When the draws outnumber the failures, some successes are certain: N = 10, K = 7 and n = 5
  // give 2 to 5.
  support: ({ N, K, n }) => [Math.max(0, n + K - N), Math.min(n, K)],
  check: ({ N, K, n }) => {
    if (K > N) return 'K no puede superar a N (no hay más éxitos que elementos).'
    if (n > N) return 'n no puede superar a N: sin reposición no se extraen más elementos de los que hay.'
    return null
  },
}

const udiscrete: DistributionSpec<'a' | 'b'> = {
  id: 'udiscrete',
  name: 'Uniforme discreta',
  kind: 'discrete',
  params: [
    { key: 'a', label: 'a (mínimo)', value: 1, min: -1e9, max: 1e9, integer: true },
    { key: 'b', label: 'b (máximo)', value: 6, min: -1e9, max: 1e9, integer: true },
  ],
  latex: 'P(X=k) = \\frac{1}{b-a+1},\\ k = a, \\ldots, b',
  pdf: (x, { a, b }) => (Number.isInteger(x) && x >= a && x <= b ? 1 / (b - a + 1) : 0),
  // Both ends count, hence the + 1: for 1 to 6 an x of 2.5 gives 2/6. With a = b there is a single
  // value, which `check` allows.
  cdf: (x, { a, b }) => (x < a ? 0 : x >= b ? 1 : (Math.floor(x) - a + 1) / (b - a + 1)),
  mean: ({ a, b }) => (a + b) / 2,
  variance: ({ a, b }) => ((b - a + 1) ** 2 - 1) / 12,
  support: ({ a, b }) => [a, b],
  check: ({ a, b }) => (b < a ? 'b tiene que ser mayor o igual que a.' : null),
}

export const DiscreteDistributionTable = {
  bernoulli,
  binomial,
  poisson,
  geometric,
  negbinomial,
  hypergeometric,
  udiscrete,
}

/** Sums the tail on the near side of the mean, each probability from its neighbour, until nothing is added. */
function drawnTails(k: number, params: DistributionParams<'N' | 'K' | 'n'>) {
  const { N, K, n } = params
  const [bottom, top] = hypergeometric.support(params)
  // With k outside the support settled here, the sum below starts from a value that can occur.
  if (k < bottom) return { lower: 0, upper: 1 }
  if (k >= top) return { lower: 1, upper: 0 }
  const isLower = k < (n * K) / N
  // The upper tail is P(X > k), so it starts one above k.
  let i = isLower ? k : k + 1
  let term = hypergeometric.pdf(i, params)
  let sum = term
  // Terms stop counting once they are too small to change the sum. At the end of the support a
  // factor of the numerator is 0, which also ends the loop.
  while (term > sum * 1e-17) {
    // The quotient of neighbouring probabilities, taken at the old i, so i may move only
    // afterwards. For N = 20, K = 7, n = 5 and k = 1 the step from P(1) to P(0) is 1·9 / (7·5) =
    // 9/35.
    if (isLower) term *= (i * (N - K - n + i)) / ((K - i + 1) * (n - i + 1))
    else term *= ((K - i) * (n - i)) / ((i + 1) * (N - K - n + i + 1))
    i += isLower ? -1 : 1
    sum += term
  }
  // Rounding can carry the sum just past 1, which would make the other tail negative.
  const tail = Math.min(1, sum)
  return isLower ? { lower: tail, upper: 1 - tail } : { lower: 1 - tail, upper: tail }
}
