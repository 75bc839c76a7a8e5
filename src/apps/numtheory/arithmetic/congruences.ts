import { modPos, modPow } from '../../../domain/whole-numbers/modular.ts'
import { gcdBig } from '../../../engines/exact/divisors.ts'
import { modInverse } from './euclid.ts'
import { arithmeticProfile, primePowersOf } from './factors.ts'
import { lcmBig } from './integers.ts'
import { formatBig, say, Trace } from './writing.ts'

const MOST_SQUARINGS = 200
const MOST_ROOTS = 200
export const LARGEST_LISTED_GROUP = 2_000_000

/** Null stands for what does not exist. */
export function modArithmetic(a: bigint, b: bigint, m: bigint) {
  const inv = modInverse(b, m)
  const base = b < 0n ? modInverse(a, m) : a
  return {
    sum: modPos(a + b, m),
    diff: modPos(a - b, m),
    prod: modPos(a * b, m),
    pow: base === null ? null : modPow(base, b < 0n ? -b : b, m),
    inv,
    quot: inv === null ? null : modPos(a * inv, m),
  }
}

/** b^e mod m for m > 0, with the first squarings, from the lowest bit of the exponent. */
export function modPowTable(b: bigint, e: bigint, m: bigint) {
  if (e < 0n) throw new Error('Exponente negativo: calcula primero el inverso.')
  const bits = e.toString(2)
  let [base, acc] = [modPos(b, m), 1n % m]
  const rows = [...bits.slice(-MOST_SQUARINGS)].reverse().map((bit, k) => {
    if (k) base = (base * base) % m
    if (bit === '1') acc = (acc * base) % m
    return { bit, base, acc }
  })
  return { value: modPow(b, e, m), bits, rows }
}

/** The least k ≥ 1 with a^k ≡ 1, with the two numbers that it divides; null when a and n have a common factor. */
export function multiplicativeOrder(a: bigint, n: bigint) {
  if (gcdBig(a, n) !== 1n) return null
  const { phi, lambda } = arithmeticProfile(n)
  let order = lambda
  for (const [q] of primePowersOf(lambda)) {
    while (order % q === 0n && modPow(a, order / q, n) === 1n) order /= q
  }
  return { order, phi, lambda }
}

export interface PrimitiveRoots {
  why: string
  /** Absent when there are none. `roots` are the first ones, and none in a group too large to go through. */
  found?: { smallest: bigint; count: bigint; roots: bigint[] }
}

export function primitiveRoots(n: bigint): PrimitiveRoots {
  if (n <= 2n) return { why: 'Caso trivial.', found: { smallest: n - 1n, count: 1n, roots: [n - 1n] } }
  const { phi, lambda } = arithmeticProfile(n)
  // λ(n) is the largest order of all.
  if (lambda < phi) return { why: 'Solo existen para n = 1, 2, 4, pᵏ y 2pᵏ (p primo impar).' }
  const { factors, phi: count } = arithmeticProfile(phi)
  const primes = factors.map(([q]) => q)
  const wanted = phi > LARGEST_LISTED_GROUP ? 1 : Math.min(MOST_ROOTS, Number(count))
  const roots: bigint[] = []
  for (let g = 2n; roots.length < wanted; g++) {
    if (gcdBig(g, n) === 1n && primes.every((q) => modPow(g, phi / q, n) !== 1n)) roots.push(g)
  }
  return {
    why: say`g es raíz primitiva si g^(φ/q) ≢ 1 para todo primo q | φ(n) = ${phi} (q ∈ {${primes.map(formatBig).join(', ')}}).`,
    found: { smallest: roots[0]!, count, roots: phi > LARGEST_LISTED_GROUP ? [] : roots },
  }
}

export interface CongruenceSystem {
  /** x modulo M; absent when the congruences contradict each other. */
  solution?: { x: bigint; M: bigint }
  /** Only for moduli that are coprime in pairs. */
  table?: Record<'a' | 'm' | 'Mi' | 'yi' | 'term', bigint>[]
  steps: string[]
}

/** The Chinese remainder theorem, for any moduli. */
export function solveCongruences(residues: readonly bigint[], moduli: readonly bigint[]): CongruenceSystem {
  if (residues.length !== moduli.length) throw new Error('Debe haber tantos restos como módulos.')
  if (moduli.some((m) => m <= 0n)) throw new Error('Los módulos deben ser positivos.')
  const system = moduli.map((m, i) => ({ a: modPos(residues[i]!, m), m }))
  const M = moduli.reduce((product, m) => product * m)
  if (moduli.reduce(lcmBig) !== M) return mergeInTurn(system)

  const trace = new Trace()
  trace.add(() => say`Módulos coprimos dos a dos: M = ${moduli.map(formatBig).join(' · ')} = ${M}`)
  const table = system.map(({ a, m }, at) => {
    const [i, Mi] = [at + 1, M / m]
    const yi = modInverse(Mi, m)!
    const term = a * Mi * yi
    trace.add(() => say`M${i} = M/${m} = ${Mi};  y${i} = M${i}⁻¹ mod ${m} = ${yi};  a·M·y = ${term}`)
    return { a, m, Mi, yi, term }
  })
  const sum = table.reduce((soFar, { term }) => soFar + term, 0n)
  const x = sum % M
  return { solution: { x, M }, table, steps: [...trace.lines, say`x = Σ aᵢMᵢyᵢ = ${sum} ≡ ${x} (mod ${M})`] }
}

function mergeInTurn(system: readonly { a: bigint; m: bigint }[]): CongruenceSystem {
  const trace = new Trace()
  trace.add(() => 'Módulos no coprimos: se combinan las congruencias de dos en dos.')
  let { a: x, m: M } = system[0]!
  for (const { a, m } of system.slice(1)) {
    const g = gcdBig(M, m)
    if ((a - x) % g) {
      const clash = say`x ≡ ${x} (mod ${M}) y x ≡ ${a} (mod ${m}): mcd = ${g} no divide a ${a - x} ⇒ sin solución.`
      return { steps: [...trace.lines, clash] }
    }
    const merged = x + M * modPos(((a - x) / g) * modInverse(M / g, m / g)!, m / g)
    const modulus = (M / g) * m
    trace.add(() => say`x ≡ ${x} (mod ${M}) ∧ x ≡ ${a} (mod ${m}) ⇒ x ≡ ${merged} (mod ${modulus})`)
    ;[x, M] = [merged, modulus]
  }
  return { solution: { x, M }, steps: trace.lines }
}
