import { gcdBig } from '../../../engines/exact/divisors.ts'
import { integerSquareRoot } from '../../../engines/exact/fraction.ts'
import { say } from './writing.ts'

const LONGEST_PERIOD = 20_000
const MOST_CONVERGENTS = 40

/** x² − Dy² = 1 by the continued fraction of √D: the first `count` solutions, and the first convergents on the way. */
export function solvePell(D: bigint, count: number) {
  if (D <= 0n) throw new Error('D debe ser positivo.')
  const { a0, period } = sqrtContinuedFraction(D)
  const quotients = [a0, ...period, ...(period.length % 2 ? period : [])].slice(0, -1)
  const convergents: { p: bigint; q: bigint; v: bigint }[] = []
  let [pBefore, qBefore, p, q] = [0n, 1n, 1n, 0n]
  for (const a of quotients) {
    ;[pBefore, qBefore, p, q] = [p, q, a * p + pBefore, a * q + qBefore]
    if (convergents.length < MOST_CONVERGENTS) convergents.push({ p, q, v: p * p - D * q * q })
  }
  const fundamental = { x: p, y: q }
  const solutions = [fundamental]
  while (solutions.length < count) {
    const { x, y } = solutions.at(-1)!
    solutions.push({ x: p * x + D * q * y, y: p * y + q * x })
  }
  return { a0, period, fundamental, solutions, convergents, convergentCount: quotients.length }
}

/** By Euclid's formula: k times the primitive triple of m and n. Sorted by c, then by a < b. */
export function pythagoreanTriples(maxC: number, primitiveOnly: boolean) {
  const triples: Record<'a' | 'b' | 'c' | 'm' | 'n' | 'k', number>[] = []
  for (let m = 2; m * m < maxC; m++) {
    for (let n = 1 + (m % 2); n < m; n += 2) {
      if (gcdBig(BigInt(m), BigInt(n)) !== 1n) continue
      const [odd, even, c] = [m * m - n * n, 2 * m * n, m * m + n * n]
      for (let k = 1; k * c <= maxC && (k === 1 || !primitiveOnly); k++) {
        triples.push({ a: k * Math.min(odd, even), b: k * Math.max(odd, even), c: k * c, m, n, k })
      }
    }
  }
  return triples.sort((one, other) => one.c - other.c || one.a - other.a)
}

/** By doubling: F(2k) and F(2k + 1) follow from F(k) and F(k + 1). */
export function fibonacciLucas(n: number): { F: bigint; L: bigint } {
  let [F, next] = [0n, 1n]
  for (const bit of n.toString(2)) {
    ;[F, next] = [F * (2n * next - F), F * F + next * next]
    if (bit === '1') [F, next] = [next, F + next]
  }
  return { F, L: 2n * next - F }
}

/** The first terms, from index 0. */
export function fibonacciLucasTerms(count: number, which: 'F' | 'L'): bigint[] {
  const terms = [which === 'F' ? 0n : 2n, 1n]
  while (terms.length < count) terms.push(terms.at(-1)! + terms.at(-2)!)
  return terms.slice(0, count)
}

/** Which of the polygonal numbers with so many sides n ≥ 0 is, counted from 1; null when it is none. */
export function polygonalIndex(n: bigint, sides: bigint): bigint | null {
  const j = (integerSquareRoot(8n * (sides - 2n) * n + (sides - 4n) ** 2n) + sides - 4n) / (2n * (sides - 2n))
  return j >= 1n && (sides - 2n) * j * j - (sides - 4n) * j === 2n * n ? j : null
}

function sqrtContinuedFraction(D: bigint): { a0: bigint; period: bigint[] } {
  const a0 = integerSquareRoot(D)
  if (a0 * a0 === D)
    throw new Error(say`D = ${a0}² es un cuadrado: solo hay la solución trivial x = ±1, y = 0.`)
  const period: bigint[] = []
  for (let [m, d, a] = [0n, 1n, a0]; a !== 2n * a0; period.push(a)) {
    if (period.length === LONGEST_PERIOD) {
      throw new Error(
        say`El periodo de √D pasa de ${LONGEST_PERIOD} términos: la solución es demasiado grande.`,
      )
    }
    m = d * a - m
    d = (D - m * m) / d
    a = (a0 + m) / d
  }
  return { a0, period }
}
