/*
 * Describes ten continuous distributions as rows of one table, in the shape that the functions of
 * `distribution.ts` work with. A row keeps no state: its functions get x or q together with the
 * parameters on every call and do not check them, so `validateDistParams` has to come first. Both
 * tails have a function of their own, because 1 − cdf would lose the digits of a small upper tail.
 * Quantiles use a closed form where there is one, and otherwise invert the tails numerically from
 * a starting guess. The helpers at the end hold the incomplete beta and gamma work that several
 * rows share.
 */
import {
  betaPower,
  betaRegularized,
  betaTails,
  gammaP,
  gammaQ,
  logBeta,
  logGamma,
  poissonTerm,
} from '../functions/gamma.ts'
import { invertCdf, invertTail } from '../functions/invert-cdf.ts'
import { normalCdf, normalQuantile, normalTail } from '../functions/normal.ts'
import type { DistributionSpec } from './distribution.ts'

/** Beyond this size the series of the incomplete gamma and beta functions do not reach their sums. */
const SHAPE = { min: 0, max: 1e8, open: true }

const normal: DistributionSpec<'mu' | 'sigma'> = {
  id: 'normal',
  name: 'Normal',
  kind: 'continuous',
  params: [
    { key: 'mu', label: 'μ (media)', value: 0 },
    { key: 'sigma', label: 'σ (desviación)', value: 1, min: 0, open: true },
  ],
  latex: 'f(x) = \\frac{1}{\\sigma\\sqrt{2\\pi}}\\,e^{-\\frac{(x-\\mu)^2}{2\\sigma^2}}',
  pdf: (x, { mu, sigma }) => Math.exp(-0.5 * ((x - mu) / sigma) ** 2) / (sigma * Math.sqrt(2 * Math.PI)),
  cdf: (x, { mu, sigma }) => normalCdf((x - mu) / sigma),
  sf: (x, { mu, sigma }) => normalTail((x - mu) / sigma),
  mean: ({ mu }) => mu,
  variance: ({ sigma }) => sigma * sigma,
  support: () => [-Infinity, Infinity],
  quantile: (q, { mu, sigma }) => mu + sigma * normalQuantile(q),
}

const t: DistributionSpec<'nu'> = {
  id: 't',
  name: 't de Student',
  kind: 'continuous',
  params: [{ key: 'nu', label: 'ν (grados de libertad)', value: 10, min: 0, open: true }],
  latex:
    'f(x) = \\frac{\\Gamma\\left(\\frac{\\nu+1}{2}\\right)}{\\sqrt{\\nu\\pi}\\,\\Gamma\\left(\\frac{\\nu}{2}\\right)}\\left(1+\\frac{x^2}{\\nu}\\right)^{-\\frac{\\nu+1}{2}}',
  // Worked out in logarithms, so that the gamma functions of a large ν do not overflow, and with
  // `log1p`, which keeps an x²/ν far below 1.
  pdf: (x, { nu }) =>
    Math.exp(-logBeta(0.5, nu / 2) - ((nu + 1) / 2) * Math.log1p((x * x) / nu)) / Math.sqrt(nu),
  // By symmetry P(T ≤ x) = P(T > −x), which gives a small lower tail without a subtraction.
  cdf: (x, { nu }) => studentTail(-x, nu),
  sf: (x, { nu }) => studentTail(x, nu),
  mean: ({ nu }) => (nu > 1 ? 0 : Number.NaN),
  // The second moment diverges up to ν = 2, and up to ν = 1 there is no mean to measure it from.
  variance: ({ nu }) => (nu > 2 ? nu / (nu - 2) : nu > 1 ? Infinity : Number.NaN),
  support: () => [-Infinity, Infinity],
  quantile: (q, { nu }) => {
    if (q === 0.5) return 0
    // The search runs on the smaller tail and the positive side, and the sign returns at the end:
    // q = 0.025 with ν = 10 starts from the guess 1.96, finds about 2.228 and gives −2.228.
    const tail = Math.min(q, 1 - q)
    const guess = -normalQuantile(tail)
    const size = invertTail((x) => studentTail(x, nu), tail, 'falls', { lo: 0, guess })
    return q < 0.5 ? -size : size
  },
}

/**
 * A χ² variable is twice a gamma variable of shape k/2, hence the halved arguments, the halved
 * density and the doubled quantile.
 */
const chi2: DistributionSpec<'k'> = {
  id: 'chi2',
  name: 'χ² (chi cuadrado)',
  kind: 'continuous',
  params: [{ key: 'k', label: 'k (grados de libertad)', value: 5, ...SHAPE }],
  latex: 'f(x) = \\frac{x^{k/2-1}e^{-x/2}}{2^{k/2}\\,\\Gamma(k/2)},\\ x > 0',
  pdf: (x, { k }) => gammaDensity(x / 2, k / 2) / 2,
  cdf: (x, { k }) => gammaP(k / 2, x / 2),
  sf: (x, { k }) => gammaQ(k / 2, x / 2),
  mean: ({ k }) => k,
  variance: ({ k }) => 2 * k,
  support: () => [0, Infinity],
  quantile: (q, { k }) => 2 * gammaQuantile(q, k / 2),
}

const f: DistributionSpec<'d1' | 'd2'> = {
  id: 'f',
  name: 'F de Fisher–Snedecor',
  kind: 'continuous',
  params: [
    { key: 'd1', label: 'd₁ (gl del numerador)', value: 5, ...SHAPE },
    { key: 'd2', label: 'd₂ (gl del denominador)', value: 10, ...SHAPE },
  ],
  latex:
    'f(x) = \\frac{1}{x\\,B\\left(\\frac{d_1}{2},\\frac{d_2}{2}\\right)}\\sqrt{\\frac{(d_1x)^{d_1}\\,d_2^{\\,d_2}}{(d_1x+d_2)^{d_1+d_2}}},\\ x > 0',
  pdf: (x, { d1, d2 }) => {
    // The formula below divides by x. At 0 the density goes with x^(d₁/2 − 1): infinite for d₁ <
    // 2, 1 for d₁ = 2 and 0 beyond.
    if (x <= 0) return x < 0 ? 0 : edgeDensity(d1 / 2, 1)
    const ratio = (d1 * x) / d2
    // The first two arguments add up to 1, but each is formed from the ratio itself: taken as 1
    // minus the other, a tiny one would round to 0.
    return betaPower(1 / (1 + 1 / ratio), 1 / (1 + ratio), d1 / 2, d2 / 2) / x
  },
  cdf: (x, { d1, d2 }) => fisherTails(x, d1, d2).lower,
  sf: (x, { d1, d2 }) => fisherTails(x, d1, d2).upper,
  mean: ({ d2 }) => (d2 > 2 ? d2 / (d2 - 2) : Infinity),
  variance: ({ d1, d2 }) => {
    // Up to d₂ = 2 the mean is already infinite, so the variance is undefined; from there to 4
    // only the second moment diverges.
    if (d2 <= 4) return d2 > 2 ? Infinity : Number.NaN
    return (2 * d2 * d2 * (d1 + d2 - 2)) / (d1 * (d2 - 2) ** 2 * (d2 - 4))
  },
  support: () => [0, Infinity],
  // The row can name itself here because these functions run only after `f` has been assigned.
  quantile: (q, params) =>
    invertCdf((x) => f.cdf(x, params), q, { sf: (x) => f.sf!(x, params), lo: 0, guess: 1 }),
}

const exponential: DistributionSpec<'lambda'> = {
  id: 'exponential',
  name: 'Exponencial',
  kind: 'continuous',
  params: [{ key: 'lambda', label: 'λ (tasa)', value: 1, min: 0, open: true }],
  latex: 'f(x) = \\lambda e^{-\\lambda x},\\ x \\ge 0',
  pdf: (x, { lambda }) => (x < 0 ? 0 : lambda * Math.exp(-lambda * x)),
  // `expm1` keeps what 1 − e^(−λx) loses: for λx = 1e-20 the result is 1e-20 and not 0.
  cdf: (x, { lambda }) => (x < 0 ? 0 : -Math.expm1(-lambda * x)),
  sf: (x, { lambda }) => (x < 0 ? 1 : Math.exp(-lambda * x)),
  mean: ({ lambda }) => 1 / lambda,
  variance: ({ lambda }) => 1 / (lambda * lambda),
  support: () => [0, Infinity],
  quantile: (q, { lambda }) => -Math.log1p(-q) / lambda,
}

const uniform: DistributionSpec<'a' | 'b'> = {
  id: 'uniform',
  name: 'Uniforme',
  kind: 'continuous',
  params: [
    { key: 'a', label: 'a (mínimo)', value: 0 },
    { key: 'b', label: 'b (máximo)', value: 1 },
  ],
  latex: 'f(x) = \\frac{1}{b-a},\\ a \\le x \\le b',
  pdf: (x, { a, b }) => (x >= a && x <= b ? 1 / (b - a) : 0),
  // The clamp takes the place of branches below a and above b, and `check` has ruled out a width
  // of 0.
  cdf: (x, { a, b }) => Math.min(1, Math.max(0, (x - a) / (b - a))),
  sf: (x, { a, b }) => Math.min(1, Math.max(0, (b - x) / (b - a))),
  mean: ({ a, b }) => (a + b) / 2,
  variance: ({ a, b }) => (b - a) ** 2 / 12,
  support: ({ a, b }) => [a, b],
  check: ({ a, b }) => (b > a ? null : 'b tiene que ser mayor que a.'),
  quantile: (q, { a, b }) => a + q * (b - a),
}

const lognormal: DistributionSpec<'mu' | 'sigma'> = {
  id: 'lognormal',
  name: 'Lognormal',
  kind: 'continuous',
  params: [
    { key: 'mu', label: 'μ (media de ln X)', value: 0 },
    { key: 'sigma', label: 'σ (desviación de ln X)', value: 1, min: 0, open: true },
  ],
  latex: 'f(x) = \\frac{1}{x\\,\\sigma\\sqrt{2\\pi}}\\,e^{-\\frac{(\\ln x-\\mu)^2}{2\\sigma^2}},\\ x > 0',
  // X ≤ x exactly when ln X ≤ ln x, so both tails are those of the normal row at ln x. The density
  // gains the factor 1/x from the change of variable.
  pdf: (x, params) => (x > 0 ? normal.pdf(Math.log(x), params) / x : 0),
  cdf: (x, params) => (x > 0 ? normal.cdf(Math.log(x), params) : 0),
  sf: (x, params) => (x > 0 ? normal.sf!(Math.log(x), params) : 1),
  mean: ({ mu, sigma }) => Math.exp(mu + (sigma * sigma) / 2),
  variance: ({ mu, sigma }) => Math.expm1(sigma * sigma) * Math.exp(2 * mu + sigma * sigma),
  support: () => [0, Infinity],
  quantile: (q, params) => Math.exp(normal.quantile!(q, params)),
}

const gamma: DistributionSpec<'k' | 'theta'> = {
  id: 'gamma',
  name: 'Gamma',
  kind: 'continuous',
  params: [
    { key: 'k', label: 'k (forma)', value: 2, ...SHAPE },
    { key: 'theta', label: 'θ (escala)', value: 1, min: 0, open: true },
  ],
  latex: 'f(x) = \\frac{x^{k-1}e^{-x/\\theta}}{\\Gamma(k)\\,\\theta^k},\\ x > 0',
  pdf: (x, { k, theta }) => gammaDensity(x / theta, k) / theta,
  cdf: (x, { k, theta }) => gammaP(k, x / theta),
  sf: (x, { k, theta }) => gammaQ(k, x / theta),
  mean: ({ k, theta }) => k * theta,
  variance: ({ k, theta }) => k * theta * theta,
  support: () => [0, Infinity],
  quantile: (q, { k, theta }) => theta * gammaQuantile(q, k),
}

const beta: DistributionSpec<'a' | 'b'> = {
  id: 'beta',
  name: 'Beta',
  kind: 'continuous',
  params: [
    { key: 'a', label: 'a (forma)', value: 2, ...SHAPE },
    { key: 'b', label: 'b (forma)', value: 3, ...SHAPE },
  ],
  latex: 'f(x) = \\frac{x^{a-1}(1-x)^{b-1}}{B(a,b)},\\ 0 < x < 1',
  pdf: (x, { a, b }) => {
    // Both ends are settled before the division by x and 1 − x. With a = 1 the density at 0 is b,
    // since 1/B(1, b) = b; the end at 1 is the mirror image.
    if (x <= 0) return x < 0 ? 0 : edgeDensity(a, b)
    if (x >= 1) return x > 1 ? 0 : edgeDensity(b, a)
    return betaPower(x, 1 - x, a, b) / x / (1 - x)
  },
  cdf: (x, { a, b }) => betaRegularized(x, a, b),
  sf: (x, { a, b }) => betaTails(x, 1 - x, a, b).upper,
  mean: ({ a, b }) => a / (a + b),
  variance: ({ a, b }) => (a * b) / ((a + b) ** 2 * (a + b + 1)),
  support: () => [0, 1],
  quantile: (q, { a, b }) => betaQuantile(q, a, b),
}

/**
 * (X/λ)^k is exponential with rate 1, which gives the tails and the quantile in closed form. With
 * k = 1 the row is an exponential distribution of mean λ.
 */
const weibull: DistributionSpec<'k' | 'lambda'> = {
  id: 'weibull',
  name: 'Weibull',
  kind: 'continuous',
  params: [
    { key: 'k', label: 'k (forma)', value: 1.5, min: 0, open: true },
    { key: 'lambda', label: 'λ (escala)', value: 1, min: 0, open: true },
  ],
  latex: 'f(x) = \\frac{k}{\\lambda}\\left(\\frac{x}{\\lambda}\\right)^{k-1}e^{-(x/\\lambda)^k},\\ x \\ge 0',
  pdf: (x, { k, lambda }) =>
    x < 0 ? 0 : (k / lambda) * (x / lambda) ** (k - 1) * Math.exp(-((x / lambda) ** k)),
  cdf: (x, { k, lambda }) => (x < 0 ? 0 : -Math.expm1(-((x / lambda) ** k))),
  sf: (x, { k, lambda }) => (x < 0 ? 1 : Math.exp(-((x / lambda) ** k))),
  mean: ({ k, lambda }) => lambda * Math.exp(logGamma(1 + 1 / k)),
  variance: ({ k, lambda }) =>
    lambda ** 2 * (Math.exp(logGamma(1 + 2 / k)) - Math.exp(2 * logGamma(1 + 1 / k))),
  support: () => [0, Infinity],
  quantile: (q, { k, lambda }) => lambda * (-Math.log1p(-q)) ** (1 / k),
}

/**
 * The keys repeat the `id` of the rows, so a rename has to change both, and `LONG_TAILED` too for
 * the ids it names.
 */
export const ContinuousDistributionTable = {
  normal,
  t,
  chi2,
  f,
  exponential,
  uniform,
  lognormal,
  gamma,
  beta,
  weibull,
}

/** The x with Iₓ(a, b) = q. */
export function betaQuantile(q: number, a: number, b: number): number {
  const cdf = (x: number) => betaRegularized(x, a, b)
  const sf = (x: number) => betaTails(x, 1 - x, a, b).upper
  // The mean serves as the guess, as it lies inside (0, 1) for any positive a and b.
  return invertCdf(cdf, q, { sf, lo: 0, hi: 1, guess: a / (a + b) })
}

/** P(T > x). */
function studentTail(x: number, nu: number): number {
  // With so many degrees of freedom the distribution equals the normal one to double precision.
  if (nu > 1e15) return normalTail(x)
  const ratio = (x * x) / nu
  // The two-sided tail is the incomplete beta function at ν/(ν + x²), and half of it is one side.
  // For ν = 1 and x = 1 both arguments are 0.5, the lower part is 0.5 and the tail 0.25.
  const tail = betaTails(1 / (1 + ratio), 1 / (1 + 1 / ratio), nu / 2, 0.5).lower / 2
  // x went in squared, so the tail is that of |x|, and a negative x takes the complement.
  return x < 0 ? 1 - tail : tail
}

function fisherTails(x: number, d1: number, d2: number) {
  if (x <= 0) return { lower: 0, upper: 1 }
  const ratio = (d1 * x) / d2
  return betaTails(1 / (1 + 1 / ratio), 1 / (1 + ratio), d1 / 2, d2 / 2)
}

/** x^(a−1)·e^(−x) / Γ(a). */
function gammaDensity(x: number, a: number): number {
  if (x <= 0) return x < 0 ? 0 : edgeDensity(a, 1)
  // The Poisson term is x^a·e^(−x) / Γ(a + 1); the factor a/x turns it into the density without a
  // separate power or gamma function that could overflow.
  return (a / x) * poissonTerm(a, x)
}

/** What a density does at 0 that goes with x^(a−1) there. */
function edgeDensity(a: number, ifLevel: number): number {
  // The power x^(a−1) blows up at 0 for a < 1 and vanishes for a > 1; at a = 1 it is level, and
  // the constant of the density remains, which the caller supplies.
  return a < 1 ? Infinity : a === 1 ? ifLevel : 0
}

function gammaQuantile(q: number, a: number): number {
  // Wilson and Hilferty's cube; where it fails, the power law near 0.
  const root = 1 - 1 / (9 * a) + normalQuantile(q) / (3 * Math.sqrt(a))
  // Near 0, P(a, x) is about x^a / Γ(a + 1), and the second form solves that for x. For a = 5 and
  // q = 0.5 the root is 0.978 and the cube gives 4.674, close to the median 4.671.
  const guess = root > 0.2 ? a * root ** 3 : Math.exp((Math.log(q) + logGamma(a + 1)) / a)
  return invertCdf((x) => gammaP(a, x), q, { sf: (x) => gammaQ(a, x), lo: 0, guess })
}
