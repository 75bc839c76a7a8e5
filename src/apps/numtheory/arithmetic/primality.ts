/*
 * Decides whether a number is prime and keeps the working that led to the verdict. `millerRabin`
 * settles tiny and even numbers outright, then writes n − 1 as 2^s · d and runs strong rounds
 * until one base fails or all have passed. `isPrime` keeps only its yes or no, after a cheap
 * screen by the 13 small primes, and the two neighbour searches step through candidates with it.
 * The Fermat test and trial division are separate routes that don't use the rounds.
 */
import { modPow } from '../../../domain/whole-numbers/modular.ts'
import { integerSquareRoot } from '../../../engines/exact/fraction.ts'
import { bitLength, divideOut } from './integers.ts'
import { say } from './writing.ts'

const BASES = [2n, 3n, 5n, 7n, 11n, 13n, 17n, 19n, 23n, 29n, 31n, 37n, 41n]
/** The least composite number that passes with all of those bases (Sorenson and Webster). */
const DETERMINISTIC_BOUND = 3317044064679887385961981n
const RANDOM_ROUNDS = 24
const MOST_VALUES = 24

interface Round {
  a: bigint
  /** a^d, a^(2d)… mod n. Of a long run, the first values and the last. */
  seq: bigint[]
  omitted: number
  passes: boolean
}

export interface Primality {
  prime: boolean
  /**
   * False only for a prime verdict that rests on random bases; a failed base proves n composite,
   * however it was drawn.
   */
  deterministic: boolean
  reason: string
  /** n − 1 = 2^s · d, when there are rounds. */
  s: number
  d: bigint
  rounds: Round[]
}

export function millerRabin(n: bigint): Primality {
  const evident = { deterministic: true, s: 0, d: 0n, rounds: [] }
  if (n < 2n) return { ...evident, prime: false, reason: 'n < 2 no es primo.' }
  // A base equal to n would be 0 mod n and fail its round, so these primes must leave before the
  // rounds.
  if (BASES.includes(n)) return { ...evident, prime: true, reason: `${n} es un primo pequeño.` }
  if (n % 2n === 0n) return { ...evident, prime: false, reason: 'Es par.' }

  const { rest: d, times: s } = divideOut(n - 1n, 2n)
  const deterministic = n < DETERMINISTIC_BOUND
  const rounds: Round[] = []
  while (rounds.length < (deterministic ? BASES.length : RANDOM_ROUNDS)) {
    const round = strongRound(n, deterministic ? BASES[rounds.length]! : randomBase(n), s, d)
    rounds.push(round)
    if (!round.passes) {
      const reason = say`La base ${round.a} es testigo de que n es compuesto.`
      return { prime: false, deterministic: true, reason, s, d, rounds }
    }
  }
  const reason = deterministic
    ? 'Pasa las 13 bases deterministas (2…41).'
    : `Probable primo: pasa ${RANDOM_ROUNDS} bases (error < 4^−${RANDOM_ROUNDS}).`
  return { prime: true, deterministic, reason, s, d, rounds }
}

/**
 * A zero remainder is falsy, so a multiple of a small prime stops here without any modular power.
 */
export const isPrime = (n: bigint): boolean => BASES.every((p) => n === p || n % p) && millerRabin(n).prime

/**
 * Passing proves nothing: 561 = 3 · 11 · 17 gives 1 for base 2.
 */
export function fermatTest(n: bigint, base: bigint): { value: bigint; passes: boolean } {
  const value = modPow(base, n - 1n, n)
  return { value, passes: value === 1n }
}

/** Divides by 2, 3 and 6k ± 1 up to √n. `prime` is null when `limit` divisions were not enough. */
export function trialDivision(n: bigint, limit = 2_000_000) {
  if (n < 2n) return { prime: false, tried: 0, msg: 'n < 2 no es primo.' }
  const root = integerSquareRoot(n)
  let tried = 0
  // After 2 and 3 the steps alternate between 2 and 4: 5, 7, 11, 13, 17.
  for (let t = 2; t <= root; t += t === 2 ? 1 : t % 6 === 1 ? 4 : 2) {
    if (tried === limit) {
      const msg = `Se detuvo tras ${limit} divisiones sin hallar divisor (usa Miller-Rabin).`
      return { prime: null, tried, msg }
    }
    tried++
    if (n % BigInt(t) === 0n) return { prime: false, tried, msg: say`${n} = ${t} · ${n / BigInt(t)}` }
  }
  return { prime: true, tried, msg: say`Ningún primo ≤ ⌊√n⌋ = ${root} divide a n.` }
}

export function nextPrime(n: bigint): bigint {
  let candidate = n < 2n ? 2n : n + 1n
  while (!isPrime(candidate)) candidate++
  return candidate
}

/**
 * Null for n ≤ 2; from 3 upwards the descent stops at 2 at the latest.
 */
export function prevPrime(n: bigint): bigint | null {
  if (n <= 2n) return null
  let candidate = n - 1n
  while (!isPrime(candidate)) candidate--
  return candidate
}

/**
 * Squares a^d up to s − 1 times, looking for −1. For n = 561 and a = 2, with s = 4 and d = 35, the
 * values are 263, 166, 67, 1: a 1 reached without −1, so the base fails.
 */
function strongRound(n: bigint, a: bigint, s: number, d: bigint): Round {
  let x = modPow(a, d, n)
  const round = { a, seq: [x], omitted: 0, passes: x === 1n || x === n - 1n }
  // After a 1 every square is 1: no −1 can follow.
  for (let i = 1; i < s && !round.passes && x !== 1n; i++) {
    x = (x * x) % n
    if (round.seq.length === MOST_VALUES) {
      // The first 23 values stay and the last place is overwritten, so the value that decided the
      // round is still shown.
      round.seq.pop()
      round.omitted++
    }
    round.seq.push(x)
    round.passes = x === n - 1n
  }
  return round
}

/** From 2 to n − 2. */
function randomBase(n: bigint): bigint {
  // A fractional length is cut down, which still leaves at least 61 bits more than n has, so the
  // remainder below is almost evenly spread.
  const digits = Array.from({ length: bitLength(n) / 4 + 16 }, () =>
    Math.floor(Math.random() * 16).toString(16),
  )
  return 2n + (BigInt(`0x${digits.join('')}`) % (n - 3n))
}
