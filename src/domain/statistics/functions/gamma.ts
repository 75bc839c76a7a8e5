/**
 * The gamma and beta functions and their regularized incomplete forms, on which the distributions stand.
 * Large arguments go through the saddle-point form of the density (Loader 2000): differences of logarithms of gamma
 * functions would lose eight digits at ten million trials.
 */

/** Both tails; the small one is never computed as 1 minus the large one. */
export interface Tails {
  lower: number
  upper: number
}

/** ln |Γ(x)|; +∞ at the poles. */
export function logGamma(x: number): number {
  if (Number.isInteger(x) && x <= 171) return x > 0 ? LOG_FACTORIALS[x - 1]! : Infinity
  if (x < 0.5) return Math.log(Math.PI / Math.abs(Math.sin(Math.PI * x))) - logGamma(1 - x)
  let sum = 0.9999999999999971
  for (const [j, c] of LANCZOS.entries()) sum += c / (x + j + 1)
  const t = x + 5.2421875
  return (x + 0.5) * Math.log(t) - t + Math.log((2.5066282746310007 * sum) / x)
}

export function logBeta(a: number, b: number): number {
  const [less, more] = a < b ? [a, b] : [b, a]
  const share = less / (less + more)
  return (
    stirlingError(less) +
    stirlingError(more) -
    stirlingError(less + more) +
    (less - 0.5) * Math.log(share) +
    more * Math.log1p(-share) +
    0.5 * Math.log((2 * Math.PI) / more)
  )
}

/** P(a, x), the lower regularized incomplete gamma function. */
export function gammaP(a: number, x: number): number {
  return gammaTails(a, x).lower
}

/** Q(a, x) = 1 − P(a, x). */
export function gammaQ(a: number, x: number): number {
  return gammaTails(a, x).upper
}

/** Iₓ(a, b). */
export function betaRegularized(x: number, a: number, b: number): number {
  return betaTails(x, 1 - x, a, b).lower
}

/** The tails of a beta distribution at x. `y` is 1 − x: a caller who knows it exactly keeps the digits near x = 1. */
export function betaTails(x: number, y: number, a: number, b: number): Tails {
  if (!(a > 0 && b > 0) || Number.isNaN(x)) return UNDEFINED
  if (x <= 0) return { lower: 0, upper: 1 }
  if (y <= 0) return { lower: 1, upper: 0 }
  const front = betaPower(x, y, a, b)
  if (x < (a + 1) / (a + b + 2)) {
    const lower = Math.min(1, front / betaFraction(x, y, a, b))
    return { lower, upper: 1 - lower }
  }
  const upper = Math.min(1, front / betaFraction(y, x, b, a))
  return { lower: 1 - upper, upper }
}

/** xᵃ·yᵇ / B(a, b), for x + y = 1. */
export function betaPower(x: number, y: number, a: number, b: number): number {
  return ((a * b) / (a + b)) * binomialTerm(a, b, x, y)
}

/** e^(−m)·mᵏ / Γ(k + 1): the probability of k when m are expected. */
export function poissonTerm(k: number, m: number): number {
  const exponent = -stirlingError(k) - deviance(k, m)
  return k === 0 ? Math.exp(-m) : Math.exp(exponent) / Math.sqrt(2 * Math.PI * k)
}

/** P(X = k) for X ~ Binomial(n, p). */
export function binomialPmf(k: number, n: number, p: number): number {
  return Number.isInteger(k) && k >= 0 && k <= n ? binomialTerm(k, n - k, p, 1 - p) : 0
}

const MOST_TERMS = 100_000
const TINY = 1e-300
/** Rounding can keep a converged fraction from standing quite still. */
const SETTLED = 1e-15
const UNDEFINED: Tails = { lower: Number.NaN, upper: Number.NaN }

/** ln k! for k = 0 … 170. */
const LOG_FACTORIALS = Array.from({ length: 171 }, (_, k) => {
  let factorial = 1
  for (let j = 2; j <= k; j++) factorial *= j
  return Math.log(factorial)
})

const LANCZOS = [
  57.15623566586292, -59.59796035547549, 14.136097974741746, -0.4919138160976202, 3.399464998481189e-5,
  4.652362892704858e-5, -9.837447530487956e-5, 1.580887032249125e-4, -2.1026444172410488e-4,
  2.1743961811521265e-4, -1.643181065367639e-4, 8.441822398385275e-5, -2.6190838401581408e-5,
  3.6899182659531625e-6,
]

/** ln Γ(n + 1) less Stirling's formula for it. */
function stirlingError(n: number): number {
  if (n === 0) return 0
  if (n < 16) return logGamma(n + 1) - (n + 0.5) * Math.log(n) + n - 0.5 * Math.log(2 * Math.PI)
  const square = n * n
  return (1 / 12 - (1 / 360 - (1 / 1260 - (1 / 1680 - 1 / 1188 / square) / square) / square) / square) / n
}

/** k·ln(k/m) + m − k, which is 0 where k = m, without cancellation there. */
function deviance(k: number, m: number): number {
  if (k === 0) return m
  const share = (k - m) / (k + m)
  if (!(Math.abs(share) < 0.1)) return k * Math.log(k / m) + m - k
  let sum = (k - m) * share
  let term = 2 * k * share
  for (let j = 3; ; j += 2) {
    term *= share * share
    const next = sum + term / j
    if (next === sum) return sum
    sum = next
  }
}

/** Γ(a + b + 1) / (Γ(a + 1)·Γ(b + 1)) · xᵃ·yᵇ, for x + y = 1. */
function binomialTerm(a: number, b: number, x: number, y: number): number {
  const n = a + b
  const fit = -deviance(a, n * x) - deviance(b, n * y)
  if (a === 0 || b === 0) return Math.exp(fit)
  const correction = stirlingError(n) - stirlingError(a) - stirlingError(b)
  return Math.exp(correction + fit) * Math.sqrt(n / (2 * Math.PI * a) / b)
}

function gammaTails(a: number, x: number): Tails {
  if (!(a > 0) || Number.isNaN(x)) return UNDEFINED
  if (x <= 0) return { lower: 0, upper: 1 }
  if (x === Infinity) return { lower: 1, upper: 0 }
  if (x < a + 1) {
    let term = 1
    let sum = 1
    for (let k = 1; k < MOST_TERMS && term > sum * 1e-17; k++) {
      term *= x / (a + k)
      sum += term
    }
    if (term > sum * 1e-12) return UNDEFINED
    const lower = Math.min(1, sum * poissonTerm(a, x))
    return { lower, upper: 1 - lower }
  }
  // Lentz's method for the continued fraction of Q.
  let b = x + 1 - a
  let c = 1 / TINY
  let d = 1 / b
  let h = d
  for (let i = 1; i < MOST_TERMS; i++) {
    const numerator = -i * (i - a)
    b += 2
    d = 1 / notZero(numerator * d + b)
    c = notZero(b + numerator / c)
    h *= d * c
    if (Math.abs(d * c - 1) < SETTLED) break
  }
  const upper = Math.min(1, h * a * poissonTerm(a, x))
  return { lower: 1 - upper, upper }
}

/**
 * The continued fraction under xᵃ·yᵇ / B(a, b) in Iₓ(a, b) (DiDonato and Morris 1992), by Lentz's method.
 * It takes x and y apart, and so bears x next to 1.
 */
function betaFraction(x: number, y: number, a: number, b: number): number {
  let fraction = (a * (a * y - b * x + 1)) / (a + 1)
  let c = fraction
  let d = 0
  for (let m = 1; m < MOST_TERMS; m++) {
    const s = a + 2 * m - 1
    const numerator = ((((a + m - 1) * (a + b + m - 1)) / s) * (m * (b - m) * x * x)) / s
    const denominator =
      m + (m * (b - m) * x) / s + ((a + m) * (a * y - b * x + 1 + m * (1 + y))) / (a + 2 * m + 1)
    d = 1 / notZero(denominator + numerator * d)
    c = notZero(denominator + numerator / c)
    fraction *= c * d
    if (Math.abs(c * d - 1) < SETTLED) break
  }
  return fraction
}

function notZero(x: number): number {
  return Math.abs(x) < TINY ? TINY : x
}
