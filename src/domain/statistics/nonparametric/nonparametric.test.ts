/*
 * Checks the rank, sign and distance tests in three ways: against reference p-values, against
 * small cases that can be counted by hand, and against each other where two functions must agree.
 * The data sets at the top serve several cases, and the expected digits belong to exactly these
 * values. The rest covers the edges: tied or constant data, rescaled data, size limits and refused
 * input.
 */
import { expect, test } from 'vitest'
import { expectDigits } from '../expect-digits.ts'
import { binomialPmf } from '../functions/gamma.ts'
import { exactRegion, mannWhitneyPmf, signedRankCounts } from './exact-distributions.ts'
import { kolmogorovAsymptotic, kolmogorovCdf } from './kolmogorov.ts'
import { ksOneSampleTest, ksOneSidedP, ksTwoSampleTest } from './kolmogorov-smirnov.ts'
import { kruskalWallisTest } from './kruskal-wallis.ts'
import { normalQq, shapiroWilk, shapiroWilkTest } from './normality.ts'
import { mannWhitneyTest, signedRankTest, signTest } from './signs-and-ranks.ts'

/**
 * With `y` this gives the awkward cases: −0.1, 0.8 and 3.4 stand in both lists and tie in the
 * pooled ranking; the fifth pair differs by 0, and the third and fourth both by −1.3.
 */
const x = [0.7, -1.6, -0.2, -1.2, -0.1, 3.4, 3.7, 0.8, 0, 2]
const y = [1.9, 0.8, 1.1, 0.1, -0.1, 4.4, 5.5, 1.6, 4.6, 3.4]
const plants = [
  [4.17, 5.58, 5.18, 6.11, 4.5, 4.61, 5.17, 4.53, 5.33, 5.14],
  [4.81, 4.17, 4.41, 3.59, 5.87, 3.83, 6.03, 4.89, 4.32, 4.69],
  [6.31, 5.12, 5.54, 5.5, 5.37, 5.29, 4.92, 6.15, 5.8, 5.26],
]

// From R, with the same data.
test.each([
  ['Mann–Whitney with ties', () => mannWhitneyTest(x, y), 0.0693275754336266],
  ['Wilcoxon with ties and a zero', () => signedRankTest(x, { y }), 0.00909069801592506],
  ['Kruskal–Wallis', () => kruskalWallisTest(plants), 0.018423755731472],
  ['Shapiro–Wilk of 30', () => shapiroWilkTest(plants.flat()), 0.891507368227399],
  ['Shapiro–Wilk of 10', () => shapiroWilkTest(x), 0.407928796429989],
  ['Kolmogorov–Smirnov', () => ksOneSampleTest(x, { params: { mu: 0.5, sigma: 2 } }), 0.915222139154443],
  [
    'Kolmogorov–Smirnov of two samples',
    () => ksTwoSampleTest([0.12, 0.61, 0.93, 1.7, 2.4], [0.3, 1.1, 2.9, 3.3, 4.1, 5.2, 6]),
    0.065656565656565,
  ],
  ['with equal values', () => ksTwoSampleTest([1, 2, 2, 3, 3, 4], [3, 4, 4, 5, 5, 5]), 37 / 462],
] as const)('%s', (_, run, p) => {
  // The table holds functions, so each test is computed inside its own case and an error is
  // reported there.
  expectDigits([run().p], [p])
})

// One of the 20 orders of three and three values puts the whole first sample lowest: W = 0 and p =
// 1/20. Rejection at exactly 0.05 also guards the comparison at the border.
test('small samples are counted out, and say so', () => {
  const result = mannWhitneyTest([1, 2, 3], [4, 5, 6], { tail: 'less' })
  expect(result).toMatchObject({ p: 0.05, reject: true, W: 0, statSym: 'W', region: { type: 'le', a: 0 } })
  expect(result.rows).toContainEqual(['Método', 'exacto'])
  // Of 2¹⁰ patterns of signs, one has all of them positive.
  expectDigits(
    [signedRankTest([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]).p, signTest([1, 2, 3, 4, 5, 6, 7, 8, 9, 10]).p],
    [2 / 1024, 2 / 1024],
  )
  expect(signedRankTest([0, 1, 2, 3, -4]).warnings[0]).toBe('Se descartaron 1 diferencias nulas.')
})

test('the exact distributions count every arrangement', () => {
  // Sixteen patterns of signs spread over the sums 0 to 10; a sum of 3, for instance, comes from
  // rank 3 alone or from 1 and 2.
  expect(signedRankCounts(4)).toEqual([1, 1, 1, 2, 2, 2, 2, 2, 1, 1, 1])
  expectDigits(
    mannWhitneyPmf(2, 2),
    [1, 1, 2, 1, 1].map((count) => count / 6),
  )
  // Of 1024 outcomes, 0 and 1 heads take 11, or 0.011, within the 0.025 of one side; 2 heads would
  // raise that to 56, or 0.055. So the region ends at 1 and, by symmetry, at 9.
  const coins = Array.from({ length: 11 }, (_, k) => binomialPmf(k, 10, 0.5))
  expect(exactRegion(coins, 'two', 0.05)).toEqual({
    critical: [1, 9],
    region: { type: 'outside', a: 1, b: 9, inclusive: true },
  })
  // Each value already weighs more than 0.025, so no result can be critical.
  expect(exactRegion([0.5, 0.5], 'two', 0.05)).toEqual({ critical: [], region: null })
})

test('the distribution of Kolmogorov', () => {
  // Marsaglia, Tsang and Wang's own example, and one whose powers need an exponent; the limit is 1 near 0.
  expectDigits([kolmogorovCdf(10, 0.274)], [0.6284796154565049])
  expect(kolmogorovCdf(600, 0.05)).toBeCloseTo(0.9038, 4)
  expect(kolmogorovAsymptotic(0.1)).toBe(1)
  // For n = 1, D⁺ is uniform; for d > 1/2 a sample cannot stray to both sides.
  expectDigits([ksOneSidedP(1, 0.3), 1 - kolmogorovCdf(20, 0.55)], [0.7, 2 * ksOneSidedP(20, 0.55)], 8)
})

test('Shapiro–Wilk at the edges', () => {
  // Charges in coulombs.
  const charges = shapiroWilk(x.map((value) => 1.6e-19 * value))
  // A change of unit must leave p as it was, even with squares around 1e-38.
  expect(charges.p).toBeCloseTo(0.407928796429989, 9)
  // 0.1 + 0.2 exceeds 0.3 by a rounding error only, which must count as equal.
  expect(() => shapiroWilk([0.1 + 0.2, 0.3, 0.3])).toThrow('iguales')
  // Three evenly spaced values lie exactly on the line of scores, so nothing is left over.
  expect(shapiroWilk([1, 2, 3])).toMatchObject({ W: 1, p: expect.closeTo(1, 12) })
  expect(() => shapiroWilk(Array.from({ length: 5001 }, (_, i) => i))).toThrow('como máximo 5000 datos')
})

test.each([
  ['no hay signos que contar', () => signTest([3, 3], { m0: 3 })],
  ['Todos los datos son iguales', () => kruskalWallisTest([[1, 1], [1]])],
  ['el estadístico no está definido', () => ksOneSampleTest([2, 2, 2], { estimate: true })],
  ['exige una distribución continua', () => ksOneSampleTest([2, 3], { dist: 'poisson' })],
  ['Cada muestra necesita al menos un dato.', () => mannWhitneyTest([], [1])],
] as [string, () => unknown][])('refused: %s', (message, run) => {
  expect(run).toThrow(message)
})

// The scores depend on the number of data alone, so any twelve distinct values supply them. The
// slope is held only loosely, because the quartiles of twelve scores are not those of the normal
// curve; the intercept is their midpoint, which symmetry makes exact.
test('the points of a Q-Q plot lie on its line when the data are normal scores', () => {
  const { theo } = normalQq(Array.from({ length: 12 }, (_, i) => i))
  const { line, sample } = normalQq(theo.map((z) => 10 + 3 * z))
  expect(sample[0]).toBeLessThan(sample[11]!)
  expect([line.slope, line.intercept]).toEqual([expect.closeTo(3, 0), expect.closeTo(10, 12)])
})
