import type { PrimePower } from '../../../domain/whole-numbers/divisors.ts'
import { absBig } from '../../../domain/whole-numbers/modular.ts'
import { gcdBig } from '../../../engines/exact/divisors.ts'
import { integerSquareRoot } from '../../../engines/exact/fraction.ts'
import { divideOut, integerCubeRoot, lcmBig } from './integers.ts'
import { isPrime } from './primality.ts'
import { say, Trace } from './writing.ts'

const TRIAL_BOUND = 10_000n
const RHO_ITERATIONS = 3_000_000
const RHO_CONSTANTS = [1n, 2n, 3n, 4n, 5n, 6n]
/** One gcd is taken of the product of so many differences. */
const RHO_BATCH = 64

export interface Factorization {
  /** Of |n|, in rising order. */
  factors: PrimePower[]
  /** Those of the factors that are composite, and that Pollard's rho could not split. */
  unsplit: bigint[]
  steps: string[]
}

export function factorize(n: bigint, maxIter = RHO_ITERATIONS): Factorization {
  if (!n) throw new Error('0 no tiene factorización en primos.')
  const exponents = new Map<bigint, number>()
  const record = (p: bigint, k: number) => exponents.set(p, (exponents.get(p) ?? 0) + k)
  const unsplit: bigint[] = []
  const trace = new Trace()

  let cofactor = absBig(n)
  for (let p = 2n; p <= TRIAL_BOUND && p * p <= cofactor; p += p === 2n ? 1n : 2n) {
    const { rest, times } = divideOut(cofactor, p)
    if (!times) continue
    record(p, times)
    trace.add(() => say`División: ${times > 1 ? `${p}^${times}` : `${p}`} divide; queda ${rest}`)
    cofactor = rest
  }

  function split(m: bigint, times: number): PrimePower[] {
    if (isPrime(m)) {
      trace.add(() => say`Miller-Rabin: ${m} es primo`)
      return [[m, times]]
    }
    const square = integerSquareRoot(m)
    if (square ** 2n === m) {
      trace.add(() => say`${m} es un cuadrado perfecto: ${square}²`)
      return split(square, 2 * times)
    }
    const cube = integerCubeRoot(m)
    if (cube ** 3n === m) {
      trace.add(() => say`${m} es un cubo perfecto: ${cube}³`)
      return split(cube, 3 * times)
    }
    for (const c of RHO_CONSTANTS) {
      trace.add(() => say`Pollard rho sobre ${m} con f(x) = x² + ${c}:`)
      const log = new Trace(12)
      const d = pollardBrent(m, c, maxIter, log)
      for (const line of log.lines) trace.add(() => line)
      if (!d) continue
      trace.add(() => say`  → factor encontrado: ${d} · ${m / d}`)
      return [...split(m / d, times), ...split(d, times)]
    }
    trace.add(() => say`No se pudo factorizar ${m} en el tiempo previsto (es compuesto).`)
    unsplit.push(m)
    return [[m, times]]
  }

  if (cofactor > TRIAL_BOUND ** 2n) {
    for (const [p, k] of split(cofactor, 1)) record(p, k)
  } else if (cofactor > 1n) {
    record(cofactor, 1)
    trace.add(() => say`${cofactor} es primo (no tiene divisores ≤ √)`)
  }
  return { factors: [...exponents].sort(([p], [q]) => (p < q ? -1 : 1)), unsplit, steps: trace.lines }
}

export class IncompleteFactorization extends Error {}

/** For whatever stands on all the primes of a number: it is refused when some of them could not be found. */
export function primePowersOf(n: bigint, maxIter = RHO_ITERATIONS): PrimePower[] {
  const { factors, unsplit } = factorize(n, maxIter)
  if (unsplit[0]) {
    throw new IncompleteFactorization(
      say`Hace falta la factorización completa de ${n}, y no se pudo romper el factor compuesto ${unsplit[0]}.`,
    )
  }
  return factors
}

/** τ, σ, φ, μ, λ and their kin, of n ≥ 1. */
export function arithmeticProfile(n: bigint) {
  const factors = primePowersOf(n)
  const product = (part: (p: bigint, k: bigint) => bigint) =>
    factors.reduce((soFar, [p, k]) => soFar * part(p, BigInt(k)), 1n)
  const units = (p: bigint, k: bigint) => (p - 1n) * p ** (k - 1n)
  const sigma = product((p, k) => (p ** (k + 1n) - 1n) / (p - 1n))
  const aliquot = sigma - n
  return {
    factors,
    tau: product((_, k) => k + 1n),
    sigma,
    phi: product(units),
    mu: product((_, k) => (k > 1n ? 0n : -1n)),
    lambda: factors.map(([p, k]) => units(p, BigInt(k)) / (p === 2n && k >= 3 ? 2n : 1n)).reduce(lcmBig, 1n),
    radical: product((p) => p),
    omega: factors.length,
    Omega: factors.reduce((sum, [, k]) => sum + k, 0),
    aliquot,
    kind: aliquot === n ? 'perfecto' : aliquot > n ? 'abundante' : 'deficiente',
  }
}

/** The other number of an amicable pair, if n is in one. */
export function amicablePartner(n: bigint): bigint | null {
  const partner = arithmeticProfile(n).aliquot
  return partner > 0n && partner !== n && arithmeticProfile(partner).aliquot === n ? partner : null
}

/** A proper factor of an odd composite number, by Pollard's rho with Brent's cycles; null when none turned up. */
function pollardBrent(n: bigint, c: bigint, maxIter: number, log: Trace): bigint | null {
  const f = (v: bigint) => (v * v + c) % n
  let [x, y, batchStart, product, g] = [2n, 2n, 2n, 1n, 1n]
  let iterations = 0
  for (let r = 1; g === 1n; r *= 2) {
    if (iterations > maxIter) return null
    x = y
    for (let i = 0; i < r; i++) y = f(y)
    const batch = Math.min(RHO_BATCH, r)
    for (let done = 0; done < r && g === 1n; done += batch) {
      batchStart = y
      for (let i = 0; i < batch; i++) {
        y = f(y)
        product = (product * (x - y)) % n
      }
      g = gcdBig(product, n)
      iterations += batch
      log.add(() => say`  ciclo r = ${r}: x = ${x}, y = ${y}, mcd(∏|x−y|, n) = ${g}`)
    }
  }
  // The last batch has caught every factor at once: its steps are taken again one by one.
  if (g === n) {
    y = batchStart
    do {
      y = f(y)
      g = gcdBig(x - y, n)
    } while (g === 1n)
  }
  return g === n ? null : g
}
