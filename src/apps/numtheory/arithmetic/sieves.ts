import { isPrime } from './primality.ts'

/** The largest number that is sieved for: the sieve takes a byte for each. */
export const SIEVE_LIMIT = 50_000_000

/** The sieve of Eratosthenes as it goes: what each prime is the first to cross out. */
export interface SieveRecord {
  N: number
  steps: { p: number; crossed: number[] }[]
  primes: number[]
}

export function sieveSteps(N: number): SieveRecord {
  if (N < 2 || N > 2000) throw new Error('La criba visual admite 2 ≤ N ≤ 2000.')
  const standing = new Set(Array.from({ length: N - 1 }, (_, i) => i + 2))
  const steps: SieveRecord['steps'] = []
  for (const p of standing) {
    if (p * p > N) break
    const crossed: number[] = []
    for (let multiple = p * p; multiple <= N; multiple += p) {
      if (standing.delete(multiple)) crossed.push(multiple)
    }
    steps.push({ p, crossed })
  }
  return { N, steps, primes: [...standing] }
}

export function nthPrime(n: number): number {
  if (n < 1) throw new Error('n debe ser ≥ 1.')
  // Rosser's theorem: the n-th prime is below this.
  const flags = primeFlags(n < 6 ? 15 : Math.ceil(n * (Math.log(n) + Math.log(Math.log(n)))))
  let at = 0
  for (let found = 0; found < n; ) found += flags[++at]!
  return at
}

export function primePi(x: number): number {
  const flags = primeFlags(x)
  let count = 0
  for (let i = 2; i <= x; i++) count += flags[i]!
  return count
}

/** How many primes lie between the two ends, and the first `max` of them. */
export function primesBetween(a: bigint, b: bigint, max = 5000): { primes: bigint[]; count: number } {
  if (b < a) return primesBetween(b, a, max)
  const from = a < 2n ? 2n : a
  const width = Number(b - from)
  if (width > 1e7) throw new Error('El intervalo es demasiado ancho (máximo 10⁷ números).')
  if (b > SIEVE_LIMIT && width > 1e5) {
    throw new Error('Para números grandes el intervalo admite como máximo 10⁵ números.')
  }
  const flags = b >= 2n && b <= SIEVE_LIMIT && primeFlags(Number(b)).subarray(Number(from))
  const primes: bigint[] = []
  let count = 0
  for (let offset = 0; offset <= width; offset++) {
    const prime = flags ? flags[offset] : isPrime(from + BigInt(offset))
    if (prime && ++count <= max) primes.push(from + BigInt(offset))
  }
  return { primes, count }
}

/** The perfect numbers and the amicable pairs, both members, up to N. */
export function perfectAndAmicable(N: number): { perfect: number[]; pairs: [number, number][] } {
  const aliquot = new Uint32Array(N + 1)
  for (let d = 1; d <= N / 2; d++) {
    for (let multiple = 2 * d; multiple <= N; multiple += d) aliquot[multiple]! += d
  }
  const perfect: number[] = []
  const pairs: [number, number][] = []
  for (let a = 2; a <= N; a++) {
    const b = aliquot[a]!
    if (b === a) perfect.push(a)
    else if (b > a && aliquot[b] === a) pairs.push([a, b])
  }
  return { perfect, pairs }
}

/** A 1 at the place of each prime up to N. */
function primeFlags(N: number): Uint8Array {
  const flags = new Uint8Array(N + 1)
  if (N >= 2) flags[2] = 1
  for (let odd = 3; odd <= N; odd += 2) flags[odd] = 1
  for (let p = 3; p * p <= N; p += 2) {
    if (flags[p]) for (let multiple = p * p; multiple <= N; multiple += 2 * p) flags[multiple] = 0
  }
  return flags
}
