import { isPrime } from './primality.ts'

/** The largest number that is sieved for. */
export const SIEVE_LIMIT = 50_000_000
/** So many numbers are sieved at a time: their flags stay in the processor's cache. */
const SEGMENT = 2 ** 17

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
  const bound = n < 6 ? 15 : Math.ceil(n * (Math.log(n) + Math.log(Math.log(n))))
  return primesUpTo(bound)[n - 1]!
}

export const primePi = (x: number): number => primesUpTo(x).length

/** How many primes lie between the two ends, and the first `max` of them. */
export function primesBetween(a: bigint, b: bigint, max = 5000): { primes: bigint[]; count: number } {
  if (b < a) return primesBetween(b, a, max)
  const from = a < 2n ? 2n : a
  const width = Number(b - from)
  if (width > 1e7) throw new Error('El intervalo es demasiado ancho (máximo 10⁷ números).')
  if (b <= SIEVE_LIMIT) {
    const least = Number(from)
    const found = primesUpTo(Number(b)).filter((p) => p >= least)
    return { primes: found.slice(0, max).map(BigInt), count: found.length }
  }
  if (width > 1e5) throw new Error('Para números grandes el intervalo admite como máximo 10⁵ números.')
  const found: bigint[] = []
  for (let n = from; n <= b; n++) if (isPrime(n)) found.push(n)
  return { primes: found.slice(0, max), count: found.length }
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

/** The sieve of Eratosthenes on the odd numbers, segment by segment. */
function primesUpTo(N: number): number[] {
  if (N < 2) return []
  const sieving = primesUpTo(Math.floor(Math.sqrt(N))).slice(1)
  const primes = [2]
  const crossed = new Uint8Array(SEGMENT / 2)
  for (let first = 3; first <= N; first += SEGMENT) {
    crossed.fill(0)
    for (const p of sieving) {
      const multiple = p * Math.max(p, Math.ceil(first / p) | 1)
      for (let at = (multiple - first) >> 1; at < crossed.length; at += p) crossed[at] = 1
    }
    for (let at = 0; at < crossed.length && first + 2 * at <= N; at++) {
      if (!crossed[at]) primes.push(first + 2 * at)
    }
  }
  return primes
}
