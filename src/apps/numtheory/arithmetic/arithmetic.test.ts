/*
 * Checks the integer tools mostly against answers found by brute force, so that the expected
 * values do not depend on the clever algorithms under test. The small helpers at the top list
 * ranges, divisors and primes by plain trial, and `draw` supplies repeatable pseudo-random cases.
 * Parsing is checked first, with tables of accepted and refused texts; then come primes, factors,
 * orders, residues, congruences and linear equations. The last tests deal with numbers far too
 * large for trial: known pseudoprimes, and a composite left unsplit.
 */
import { describe, expect, test } from 'vitest'
import { divisorsFrom } from '../../../domain/whole-numbers/divisors.ts'
import { modPos } from '../../../domain/whole-numbers/modular.ts'
import { fibonacciLucas, fibonacciLucasTerms, polygonalIndex, pythagoreanTriples } from './classics.ts'
import { multiplicativeOrder, primitiveRoots, solveCongruences } from './congruences.ts'
import { extendedEuclid, solveDiophantine } from './euclid.ts'
import { parseIntExpr, parseIntList } from './expression.ts'
import { arithmeticProfile, factorize, primePowersOf } from './factors.ts'
import { isPrime, millerRabin, trialDivision } from './primality.ts'
import { jacobiSymbol, tonelliShanks } from './residues.ts'
import { nthPrime, primePi, primesBetween, sieveSteps } from './sieves.ts'
import { formatInFull } from './writing.ts'

/**
 * Both ends are included: range(0, 2) has three entries. Callers that want n items from 0 must
 * stop at n − 1.
 */
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => BigInt(from + i))
const divisors = (n: bigint) => range(1, Number(n)).filter((d) => n % d === 0n)
/**
 * Exactly two divisors, which leaves out 1. There are 168 of them.
 */
const PRIMES = range(2, 1000).filter((n) => divisors(n).length === 2)

/**
 * A fixed start makes every run draw the same cases. The state is shared by the tests, so adding
 * or moving a draw changes the cases that come after it.
 */
let seed = 2024
function draw(from: number, to: number): bigint {
  // The product stays below 2³¹ · 48271, about 10¹⁴, so it is exact in a double. From 2024 the
  // first step gives 97700504, and draw(0, 3) makes 0 of it.
  seed = (seed * 48271) % 2147483647
  return BigInt(from + (seed % (to - from + 1)))
}

describe('integer expressions', () => {
  // The table fixes the grammar. Powers bind tighter than a sign (−2² = −4) and group from the
  // right (2^3^2 = 2⁹ = 512), 3!! is (3!)! = 720, and a remainder is not negative. Spaces, points
  // and commas may group thousands, as in 10.000.019.
  test.each([
    ['nCr(5,2)+10nPr3', 730n],
    ['abs(3-10)', 7n],
    ['2^89−1', 618970019642690137449562111n],
    ['10!+1', 3628801n],
    ['-2^2', -4n],
    ['2^3^2', 512n],
    ['2**10', 1024n],
    ['3!!', 720n],
    ['-7 mod 3', 2n],
    ['12 ÷ 4 × 3 - 1 - 1', 7n],
    ['2_5e2', 2500n],
    ['10 000 − 1', 9999n],
    ['10.000.019', 10000019n],
    ['1.071 − 462', 609n],
    ['1,000,000', 1000000n],
    ['0x1e3 + 0b11 + 0o7', 493n],
    ['(-1)^999999', -1n],
    [formatInFull(-1234567n), -1234567n],
  ])('%s', (text, value) => expect(parseIntExpr(text)).toBe(value))

  // `toThrow` with a string asks only that the message contain it, so many rows give just the
  // telling part.
  test.each([
    [' ', 'Falta un número.'],
    ['2+', 'Expresión incompleta: «2+».'],
    ['(2', 'Se esperaba «)» en «(2».'],
    ['1,5', 'Sobra «,» en «1,5».'],
    ['1,009', 'para los miles, escribe 1009'],
    ['0.125', 'Aquí van números enteros.'],
    ['2 3', 'Sobra «3»'],
    ['x', 'Símbolo inesperado «x»'],
    ['6000/7', '6000 / 7 no es entero.'],
    ['5 mod 0', 'División entre cero.'],
    ['5 mod -3', 'El módulo debe ser positivo.'],
    ['5001!', 'Factorial solo'],
    ['2^-1', 'Exponente negativo'],
    ['999^999999', 'Potencia demasiado grande.'],
    ['1e999999999', 'Número demasiado grande.'],
    ['2^1000000*2^1000000', 'Número demasiado grande.'],
    ['1e-3', '«1e-3» no es un número entero.'],
    ["5'3", "Sobra «'»"],
    ['100,200,300', 'para los miles, escribe 100200300'],
    ['mcd(12,18)', 'Para «mcd» elige'],
    ['φ(12)', 'Para φ elige «Divisores'],
    ['raiz(16)', '«raiz» no se calcula aquí con números enteros, sino en la Calculadora.'],
  ])('%s is refused', (text, message) => expect(() => parseIntExpr(text)).toThrow(message))
})

test('lists of integers', () => {
  expect(parseIntList('84, 126 y 210')).toEqual([84n, 126n, 210n])
  expect(parseIntList('{12 18 -30}')).toEqual([12n, 18n, -30n])
  expect(parseIntList('10 000; 5,')).toEqual([10000n, 5n])
  expect(parseIntList('nCr(5,2), 4')).toEqual([10n, 4n])
  expect(() => parseIntList('84 126 210')).toThrow('¿Un número, 84126210, o varios: 84, 126, 210?')
  // The flag lets spaces separate numbers where the same text is otherwise refused as ambiguous.
  // The cases below show its limit: texts that also read naturally as grouped thousands, such as
  // 12 000 000, are still refused.
  expect(parseIntList('84 126 210', true)).toEqual([84n, 126n, 210n])
  expect(() => parseIntList('12 000 000', true)).toThrow('¿Un número, 12000000,')
  expect(() => parseIntList('2 000 3 000', true)).toThrow('¿2000; 3000, o 2; 000; 3; 000?')
  expect(() => parseIntList('1 200 1 500', true)).toThrow('¿1200; 1500, o 1; 200; 1; 500?')
  expect(() => parseIntList('2 500 3 500', true)).toThrow('¿2500; 3500, o 2; 500; 3; 500?')
  expect(() => parseIntList('12 180 15 240', true)).toThrow('¿12180; 15240, o 12; 180; 15; 240?')
  expect(parseIntList('12 18 120 150', true)).toEqual([12n, 18n, 120n, 150n])
  expect(parseIntList('120 180 24 360', true)).toEqual([120n, 180n, 24n, 360n])
  expect(() => parseIntList('1,000,000')).toThrow('¿Un número, 1000000,')
  expect(parseIntList('1.000, 2.000')).toEqual([1000n, 2000n])
})

describe('against brute force', () => {
  test('every way to find primes finds the same ones', () => {
    // Starts below zero so that negatives, 0 and 1 have to be turned away as well.
    const all = range(-5, 1000)
    expect(all.filter(isPrime)).toEqual(PRIMES)
    expect(all.filter((n) => millerRabin(n).prime)).toEqual(PRIMES)
    expect(all.filter((n) => trialDivision(n).prime)).toEqual(PRIMES)
    expect(sieveSteps(1000).primes.map(BigInt)).toEqual(PRIMES)
    // The bounds are given backwards and one is negative: the order must not matter.
    expect(primesBetween(1000n, -5n).primes).toEqual(PRIMES)
    // `nthPrime` counts from 1, while the index of the list counts from 0.
    expect(PRIMES.map((_, at) => BigInt(nthPrime(at + 1)))).toEqual(PRIMES)
    expect([0, 1, 2, 997, 1e6].map(primePi)).toEqual([0, 0, 1, 168, 78498])
  })

  test('products of large primes and their powers come apart again', () => {
    // More than 5000 primes lie in this range, so the largest index drawn below, 4999, exists.
    const large = primesBetween(9900n, 70_000n).primes
    for (let round = 0; round < 200; round++) {
      // One to four picks, as `range` includes both ends; the set drops repeats, which would
      // otherwise split one exponent over two entries.
      const primes = new Set(range(0, Number(draw(0, 3))).map(() => large[Number(draw(0, 4999))]!))
      const powers = [...primes].sort((p, q) => Number(p - q)).map((p) => [p, Number(draw(1, 4))] as const)
      // The product starts at −1, so each n is negative and the sign must not show up among the
      // factors.
      const n = powers.reduce((product, [p, k]) => product * p ** BigInt(k), -1n)
      expect(factorize(n)).toMatchObject({ factors: powers, unsplit: [] })
    }
  })

  test('divisors, orders and primitive roots', () => {
    for (const n of range(1, 100)) {
      // Position a holds the smallest k with aᵏ ≡ 1, or undefined when a shares a factor with n.
      // Searching up to n is enough, as an order never exceeds φ(n). Writing 1n % n covers n = 1,
      // where every remainder is 0.
      const orders = range(0, Number(n) - 1).map((a) =>
        range(1, Number(n)).find((k) => a ** k % n === 1n % n),
      )
      // Only units have an order, so their number is φ(n), and the largest order among them is
      // λ(n).
      const units = orders.filter((order) => order !== undefined)
      const profile = arithmeticProfile(n)
      expect(divisorsFrom(profile.factors)).toEqual(divisors(n))
      expect(profile).toMatchObject({
        tau: BigInt(divisors(n).length),
        sigma: divisors(n).reduce((sum, d) => sum + d),
        phi: BigInt(units.length),
        lambda: BigInt(Math.max(...units.map(Number))),
      })
      // a − n is congruent to a but negative, so this also checks that the base is reduced first.
      expect(orders.map((_, a) => multiplicativeOrder(BigInt(a) - n, n)?.order)).toEqual(orders)
      // A primitive root has order φ(n). For n = 8 the orders are 1, 2, 2, 2 and φ is 4, so there
      // is none and `found` must be undefined.
      const roots = orders.flatMap((order, a) => (order === profile.phi ? [BigInt(a)] : []))
      expect(primitiveRoots(n).found).toEqual(
        roots.length ? { roots, smallest: roots[0], count: BigInt(roots.length) } : undefined,
      )
    }
  })

  test('square roots, and the Jacobi symbol as a product of Legendre symbols', () => {
    // Finds the smallest root, so `tonelliShanks` must answer the smaller of the two, and null
    // when there is none.
    const rootOf = (a: bigint, p: bigint) => range(0, Number(p)).find((x) => (x * x - a) % p === 0n) ?? null
    // Multiples of p are settled first because their root 0n is falsy and would count as no root.
    const legendre = (a: bigint, p: bigint) => (a % p === 0n ? 0n : rootOf(a, p) ? 1n : -1n)
    for (let round = 0; round < 600; round++) {
      // n is odd, from 1 to 401, and the index into the primes starts at 1 to skip 2: both symbols
      // need odd moduli.
      const [a, n, p] = [draw(-300, 300), 2n * draw(0, 200) + 1n, PRIMES[Number(draw(1, 60))]!]
      const symbol = factorize(n).factors.reduce((value, [q, k]) => value * legendre(a, q) ** BigInt(k), 1n)
      expect(jacobiSymbol(a, n).value).toBe(Number(symbol))
      expect(tonelliShanks(a, p)).toBe(rootOf(a, p))
    }
  })

  test('systems of congruences', () => {
    for (let round = 0; round < 400; round++) {
      const moduli = range(0, Number(draw(0, 2))).map(() => draw(1, 10))
      const residues = moduli.map(() => draw(-20, 20))
      // Up to three moduli of at most 10 have a common multiple of at most 630, so this range
      // holds two solutions whenever there is one. Their difference is the combined modulus; with
      // no solution both are undefined.
      const [x, next] = range(0, 1300).filter((x) => moduli.every((m, i) => (x - residues[i]!) % m === 0n))
      expect(solveCongruences(residues, moduli).solution).toEqual(next && { x, M: next - x! })
    }
  })

  test('Bézout and Diophantine equations, with negative numbers and zeros', () => {
    const grid = range(-16, 16).flatMap((x) => range(-16, 16).map((y) => [x, y] as const))
    for (let round = 0; round < 600; round++) {
      const [a, b, c] = [draw(-6, 6), draw(-6, 6), draw(-15, 15)]
      const { gcd, s, t } = extendedEuclid(a, b)
      expect([a * s + b * t, gcd >= 0n]).toEqual([gcd, true])
      const solutions = grid.filter(([x, y]) => a * x + b * y === c)
      const { solvable, general, positive, steps } = solveDiophantine(a, b, c)
      expect(solvable).toBe(solutions.length > 0)
      // No operator may be followed directly by a minus sign, so negative numbers have to be
      // bracketed in the written steps.
      expect(steps.join()).not.toMatch(/[-+−·] ?[-−]/)
      if (!general) continue
      const { x0, y0, dx, dy } = general
      // x and y move in opposite senses, which keeps a·x + b·y constant when a·dx = b·dy.
      const family = range(-40, 40).map((k) => [x0 + dx * k, y0 - dy * k] as const)
      expect(family.every(([x, y]) => a * x + b * y === c)).toBe(true)
      // The line before shows that the family holds only solutions; this one shows that it misses
      // none of those on the grid.
      expect(family.map(String)).toEqual(expect.arrayContaining(solutions.map(String)))
      // x₀ must be the least non-negative choice. A zero dx gives nothing to reduce by, so it is
      // passed over.
      if (dx) expect(x0).toBe(modPos(x0, dx < 0n ? -dx : dx))
      // With a and b at least 1 and c at most 15, no non-negative solution leaves the grid, so the
      // comparison is complete.
      if (a > 0n && b > 0n)
        expect(positive?.first ?? []).toEqual(solutions.filter(([x, y]) => x >= 0n && y >= 0n))
    }
  })

  test('triples, polygonal numbers and Fibonacci by doubling', () => {
    const sides = range(1, 100).map(Number)
    // Ordered by c and then by a, with a < b to count each triple once. Multiples such as 6, 8, 10
    // are in the list too.
    const triples = sides.flatMap((c) =>
      sides
        .map((a) => ({ a, b: Math.sqrt(c * c - a * a), c }))
        .filter(({ a, b }) => a < b && Number.isInteger(b)),
    )
    expect(pythagoreanTriples(100, false)).toMatchObject(triples)
    expect(range(0, 60).filter((n) => polygonalIndex(n, 5n))).toEqual([1n, 5n, 12n, 22n, 35n, 51n])
    const doubled = range(0, 99).map((n) => fibonacciLucas(Number(n)))
    expect(doubled.map(({ F }) => F)).toEqual(fibonacciLucasTerms(100, 'F'))
    expect(doubled.map(({ L }) => L)).toEqual(fibonacciLucasTerms(100, 'L'))
  })
})

test('strong pseudoprimes are found out', () => {
  // Each passes the strong test for several small bases or, like 2047 = 23 · 89, for base 2, so a
  // test with too few bases would call it prime.
  const liars = [2047n, 3215031751n, 318665857834031151167461n, 3317044064679887385961981n]
  expect(liars.filter(isPrime)).toEqual([])
})

test('a composite that could not be split is not taken for a prime', () => {
  // Composite, but its smallest factor has 17 digits, so a small effort of 100 leaves it whole.
  // The 6 comes apart, and the rest must be reported as unsplit.
  const hard = 2n ** 128n + 1n
  expect(factorize(6n * hard, 100).unsplit).toEqual([hard])
  expect(() => primePowersOf(6n * hard, 100)).toThrow('Hace falta la factorización completa')
})
