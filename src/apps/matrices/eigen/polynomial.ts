import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { withoutCommonFactor } from '../algebra/vectors.ts'

/** Whole coefficients by increasing degree, the last not 0. Only its roots matter here: multiples are as good. */
export type Polynomial = readonly bigint[]

export const degree = (p: Polynomial) => p.length - 1

/** Factors without repeated or common roots, each with how often it divides p. */
export function squareFreeFactors(p: Polynomial): { f: Polynomial; m: number }[] {
  const factors = []
  let repeated = commonFactor(p, derivative(p))
  let distinct = quotient(p, repeated)
  for (let m = 1; degree(distinct) > 0; m++) {
    const lasting = commonFactor(distinct, repeated)
    const f = quotient(distinct, lasting)
    if (degree(f) > 0) factors.push({ f, m })
    repeated = quotient(repeated, lasting)
    distinct = lasting
  }
  return factors
}

/** The roots of a square-free p that are multiples of 1/`denominator`, and what is left of p without them. */
export function rationalRoots(
  p: Polynomial,
  denominator: bigint,
): { roots: ExactFraction[]; rest: Polynomial } {
  const roots = [...new Set(rootCeilings(p, denominator))]
    .filter((k) => valueAt(p, k, denominator) === 0n)
    .map((k) => new ExactFraction(k, denominator))
  return { roots, rest: roots.reduce((rest, { n, d }) => quotient(rest, [-n, d]), p) }
}

/** The real roots of a square-free p with p(0) ≠ 0, increasing, each to the full precision of a double. */
export function realRoots(p: Polynomial): number[] {
  // The roots of the reversed polynomial are the reciprocals: its bound tells how small a root can be.
  const denominator = rootBound(p.toReversed()) << 56n
  return rootCeilings(p, denominator).map((k) => new ExactFraction(k, denominator).toNumber())
}

/** ⌈root·denominator⌉ for each real root of a square-free p, by bisection on Sturm's count: none is missed. */
function rootCeilings(p: Polynomial, denominator: bigint): bigint[] {
  const chain = remainders(p, derivative(p))
  const changes = (k: bigint) => {
    const signs = chain.map((q) => valueAt(q, k, denominator)).flatMap((value) => (value ? [value > 0n] : []))
    return signs.filter((sign, i) => i > 0 && sign !== signs[i - 1]).length
  }
  /** The only root in (low, high]: p's own sign finds it. */
  const narrow = (low: bigint, high: bigint) => {
    const last = valueAt(p, high, denominator)
    while (last && high - low > 1n) {
      const middle = (low + high) >> 1n
      const value = valueAt(p, middle, denominator)
      if (!value) return middle
      if (value > 0n === last > 0n) high = middle
      else low = middle
    }
    return high
  }
  const bound = rootBound(p) * denominator
  const found: bigint[] = []
  const pending = [{ low: -bound, high: bound, before: changes(-bound), after: changes(bound) }]
  for (let span = pending.pop(); span; span = pending.pop()) {
    const { low, high, before, after } = span
    if (before - after === 1) found.push(narrow(low, high))
    else if (high - low === 1n) found.push(...Array(before - after).fill(high))
    else if (before > after) {
      const middle = (low + high) >> 1n
      const there = changes(middle)
      pending.push({ low: middle, high, before: there, after }, { low, high: middle, before, after: there })
    }
  }
  return found
}

/** A power of two above the magnitude of every root (Fujiwara's bound). */
function rootBound(p: Polynomial): bigint {
  const bits = p.map((c) => (c < 0n ? -c : c).toString(2).length)
  const n = degree(p)
  const exponents = bits.slice(0, n).map((length, k) => Math.ceil((length - bits[n]! + 1) / (n - k)))
  return 4n << BigInt(Math.max(0, ...exponents))
}

/** A positive multiple of p(k/denominator). */
function valueAt(p: Polynomial, k: bigint, denominator: bigint): bigint {
  let value = 0n
  let power = 1n
  for (let i = degree(p); i >= 0; i--) {
    value = value * k + p[i]! * power
    power *= denominator
  }
  return value
}

const derivative = (p: Polynomial) => p.slice(1).map((c, k) => c * BigInt(k + 1))

const commonFactor = (p: Polynomial, q: Polynomial) => remainders(p, q).at(-1)!

/** Euclid's algorithm with each remainder negated, which makes it a Sturm chain when q is p′. */
function remainders(p: Polynomial, q: Polynomial): Polynomial[] {
  const chain = [p]
  for (let next = q; next.length; next = divide(chain.at(-2)!, next).remainder.map((c) => -c))
    chain.push(next)
  return chain
}

const quotient = (p: Polynomial, q: Polynomial) => divide(p, q).quotient

/** Long division in whole numbers: quotient and remainder up to positive factors. */
function divide(p: Polynomial, q: Polynomial): { quotient: Polynomial; remainder: Polynomial } {
  const lead = q.at(-1)!
  const times = Math.max(0, p.length - degree(q))
  const remainder = p.map((c) => c * (lead < 0n ? -lead : lead) ** BigInt(times))
  const quotient: bigint[] = []
  for (let k = times - 1; k >= 0; k--) {
    const c = remainder[k + degree(q)]! / lead
    quotient.unshift(c)
    for (const [i, factor] of q.entries()) remainder[k + i]! -= c * factor
  }
  while (remainder.at(-1) === 0n) remainder.pop()
  return { quotient: withoutCommonFactor(quotient), remainder: withoutCommonFactor(remainder) }
}
