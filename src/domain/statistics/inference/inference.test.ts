/*
 * Checks the tests, intervals, sample sizes and power calculations through their public functions,
 * mostly against reference figures. Shared samples at the top feed several cases, and one table
 * runs the different tests through the same comparison of statistic, p-value and interval. Other
 * cases pin down the edges: samples without variation, refused input and its messages, bounds of
 * proportions, and agreement between intervals and their tests.
 */
import { expect, test } from 'vitest'
import { expectDigits } from '../expect-digits.ts'
import { sampleSummary } from '../lists.ts'
import { oneWayAnova, twoWayAnova } from './analysis-of-variance.ts'
import { contingencyTest, goodnessOfFitTest } from './chi-square.ts'
import { correlationTest } from './correlation.ts'
import {
  meanInterval,
  pairedInterval,
  proportionInterval,
  twoMeansInterval,
  twoProportionsInterval,
  varianceInterval,
} from './intervals.ts'
import { pairedTTest, tTestMean, twoMeansTest, zTestMean } from './means.ts'
import { powerAnalysis, powerCurve } from './power.ts'
import { proportionTest, twoProportionsTest } from './proportions.ts'
import { sampleSizeMean, sampleSizeProportion } from './sample-sizes.ts'
import type { TestResult } from './test-result.ts'
import { twoVariancesTest, varianceTest } from './variances.ts'

// Student's sleep data (1908), plant weights (Dobson 1983) and tooth lengths (Crampton 1947); expected values from R.
const x = [0.7, -1.6, -0.2, -1.2, -0.1, 3.4, 3.7, 0.8, 0, 2]
/**
 * Paired with `x` by position, which the paired and correlation cases rely on.
 */
const y = [1.9, 0.8, 1.1, 0.1, -0.1, 4.4, 5.5, 1.6, 4.6, 3.4]
/**
 * Three groups of ten, named ctrl, trt1 and trt2 in the test of the pairwise comparisons.
 */
const plants = [
  [4.17, 5.58, 5.18, 6.11, 4.5, 4.61, 5.17, 4.53, 5.33, 5.14],
  [4.81, 4.17, 4.41, 3.59, 5.87, 3.83, 6.03, 4.89, 4.32, 4.69],
  [6.31, 5.12, 5.54, 5.5, 5.37, 5.29, 4.92, 6.15, 5.8, 5.26],
]
/**
 * The order carries the design: the first 30 are supplement VC and the rest OJ, each with ten
 * values for doses 0.5, 1 and 2 in turn. The two-factor test rebuilds both factors from the
 * positions.
 */
const teeth = [
  4.2, 11.5, 7.3, 5.8, 6.4, 10, 11.2, 11.2, 5.2, 7, 16.5, 16.5, 15.2, 17.3, 22.5, 17.3, 13.6, 14.5, 18.8,
  15.5, 23.6, 18.5, 33.9, 25.5, 26.4, 32.5, 26.7, 21.5, 23.3, 29.5, 15.2, 21.5, 17.6, 9.7, 14.5, 10, 8.2, 9.4,
  16.5, 9.7, 19.7, 23.3, 23.6, 26.4, 20, 25.2, 25.8, 21.2, 14.5, 27.3, 25.5, 26.4, 22.4, 24.5, 24.8, 30.9,
  26.4, 27.3, 29.4, 23,
]
/**
 * Summaries for the functions that take n, mean and deviation instead of the data.
 */
const [a, b] = [sampleSummary(x), sampleSummary(y)]
/**
 * The ends of the interval are added only if the test has one, so a case expects either two or
 * four figures.
 */
const numbers = ({ stat, p, ci }: TestResult) => [stat, p, ...(ci ? [ci.lo, ci.hi] : [])]

// Each case gives a title, a function to run and the expected statistic, p-value and, where there
// is one, interval. One-sided tests expect an infinite end. The paired case adds a pair with null,
// which must be dropped without changing the result; one table mixes counts as text and as
// numbers. For goodness of fit the p-value has a closed form: with 2 degrees of freedom the upper
// tail at 10 is e^(−10/2).
test.each([
  [
    'one mean, against less',
    () => tTestMean({ ...a, mu0: 1.5, tail: 'less' }),
    [-1.32571014071382, 0.108798890034224, -Infinity, 1.78705527872926],
  ],
  [
    'two means, Welch',
    () => twoMeansTest({ a, b }),
    [-1.86081346748685, 0.0793941401873582, -3.36548323071171, 0.20548323071171],
  ],
  [
    'two means, pooled',
    () => twoMeansTest({ a, b, pooled: true, tail: 'less' }),
    [-1.86081346748685, 0.0395933571079691, -Infinity, -0.107622168300398],
  ],
  [
    'paired',
    () => pairedTTest([...x, 5], [...y, null]),
    [-4.06212768338204, 0.00283289019738427, -2.45988576327698, -0.700114236723018],
  ],
  [
    'two variances',
    () => twoVariancesTest({ a, b, tail: 'greater' }),
    [0.798342617998392, 0.628640034136977],
  ],
  [
    'correlation',
    () => correlationTest(x, y),
    [3.70899042780411, 0.00596499579691846, 0.331525474164337, 0.949446533611364],
  ],
  ['analysis of variance', () => oneWayAnova(plants), [4.846087862380136, 0.0159099583256229]],
  [
    'contingency table',
    () =>
      contingencyTest([
        [32, 11, 10, 3],
        [53, 50, 25, 15],
        [10, 10, 7, 7],
        [3, 30, 5, 8],
      ]),
    [41.2802887910493, 4.44727947368525e-6],
  ],
  [
    'contingency table with the correction of Yates',
    () =>
      contingencyTest(
        [
          ['10', '20'],
          [30, 40],
        ],
        { yates: true },
      ),
    [0.446428571428571, 0.504035866452505],
  ],
  [
    'differences that the correction of Yates takes off whole',
    () =>
      contingencyTest(
        [
          [10, 20],
          [30, 61],
        ],
        { yates: true },
      ),
    [0, 1],
  ],
  ['goodness of fit', () => goodnessOfFitTest([30, 20, 10]), [10, Math.exp(-5)]],
] as [string, () => TestResult, number[]][])('%s', (_, run, expected) => {
  expectDigits(numbers(run()), expected)
})

// Counted out over all orders of the ranks.
test.each([
  [[1, 2, 3, 4, 5], [1, 2, 3, 5, 4], 'two', 1 / 12],
  [[1, 2, 3, 4], [4, 6, 8, 9], 'two', 1 / 12],
  [[1, 2, 3, 4], [4, 6, 8, 9], 'less', 1],
  [[3, 1, 4, 1, 5, 9, 2], [2, 7, 1, 8, 2, 8, 1], 'less', 3 / 7],
])('the correlation of the ranks of %j and %j, %s: p = %d', (x, y, tail, p) => {
  // Four pairs in perfect order are matched by 1 of 24 orders, and the two-sided p doubles that to
  // 1/12. With five pairs and one swap of neighbours, 5 of 120 orders are at least as extreme: the
  // perfect one and four such swaps, again 1/12 when doubled.
  expect(correlationTest(x, y, { method: 'spearman', tail }).p).toBeCloseTo(p, 12)
})

test('an interval of a proportion stays among the proportions', () => {
  // The open side of a one-sided interval ends at 0 and not at −∞. The upper end is 0.4 + 1.645 ·
  // √(0.4 · 0.6 / 50) ≈ 0.514.
  expect(proportionTest({ n: 50, x: 20, p0: 0.5, tail: 'less' }).ci).toMatchObject({
    lo: 0,
    hi: expect.closeTo(0.51396, 4),
  })
  // Uncut, 0.98 + 1.96 · 0.0198 would reach about 1.019.
  expect(proportionTest({ n: 50, x: 49, p0: 0.5 }).ci).toMatchObject({ hi: 1 })
})

test('a test says what it found', () => {
  // The input is text, with a decimal comma in alpha, as a user would type it. The statistic is
  // (103 − 100) / (10 / √25) = 1.5.
  expect(zTestMean({ n: '25', mean: '103', sigma: '10', mu0: '100', alpha: '0,05' })).toMatchObject({
    h0: '\\mu = 100',
    h1: '\\mu \\neq 100',
    stat: 1.5,
    reject: false,
    decision: 'No se rechaza H₀',
    reason: 'p = 0.1336 > α = 0.05',
    conclusion:
      'Con un nivel de significación α = 0.05, no hay evidencia suficiente para afirmar que la media poblacional μ es distinta de 100.',
  })
  const { dist, region, ci } = zTestMean({ n: 25, mean: 103, sigma: 10, mu0: 100, tail: 'greater' })
  expect(dist).toEqual({ id: 'normal', params: { mu: 0, sigma: 1 } })
  // With the tail 'greater' the whole 5 % lies on one side, so the region starts at 1.645 and not
  // at 1.96.
  expect(region).toEqual({ type: 'ge', a: expect.closeTo(1.6448536, 7) })
  // The interval is open towards the same side as the alternative; its lower end is 103 − 1.645 ·
  // 2 ≈ 99.71.
  expect(ci).toEqual({ lo: expect.closeTo(99.7102927, 6), hi: Infinity, conf: 0.95 })
})

test('a confidence of 99 is 99 %', () => {
  // Both ways of typing the confidence must give the same complete result, not just the same n.
  const sizeFor = (conf: string) => sampleSizeMean({ sigma: 15, E: 5, conf })
  expect(sizeFor('99')).toEqual(sizeFor('0,99'))
})

test('without variation a statistic is infinite or undefined, and never "p = NaN > α"', () => {
  // A difference of 1 over a standard error of 0 is infinite, which still allows a decision.
  expect(tTestMean({ n: 5, mean: 3, sd: 0, mu0: 2 })).toMatchObject({ stat: Infinity, p: 0, reject: true })
  // Here the numerator is 0 as well, so the statistic would be 0/0 and the test must refuse.
  const undefinedTests = [
    () => tTestMean({ n: 5, mean: 3, sd: 0, mu0: 3 }),
    () => twoMeansTest({ a: sampleSummary([1, 1]), b: sampleSummary([1, 1]) }),
    () => correlationTest([1, 2, 3], [2, 2, 2]),
  ]
  for (const run of undefinedTests) expect(run).toThrow('el estadístico no está definido')
  // These decimals aren't exact in binary, so r could miss 1 by the last digit; pearsonR rounds it
  // to 1 and the statistic becomes infinite instead of just huge.
  expect(correlationTest([0.1, 0.2, 0.3], [0.2, 0.4, 0.6])).toMatchObject({ r: 1, stat: Infinity, p: 0 })
})

test.each([
  ['s: escribe la desviación típica muestral.', () => tTestMean({ n: 5, mean: 3, mu0: 3 })],
  ['n debe ser al menos 2.', () => tTestMean({ ...sampleSummary([4]), mu0: 3 })],
  ['x̄: escribe un número.', () => tTestMean({ n: 5, mean: '', sd: 1, mu0: 3 })],
  ['Escribe las desviaciones típicas s₁ y s₂.', () => twoMeansTest({ a: { n: 5, mean: 1 }, b })],
  ['σ debe ser mayor que 0.', () => zTestMean({ n: 5, mean: 1, sigma: 0, mu0: 1 })],
  ['α (significación) debe ser menor que 1.', () => zTestMean({ n: 5, mean: 1, sigma: 1, mu0: 1, alpha: 5 })],
  [
    'La proporción combinada es 0 o 1: el estadístico z no está definido.',
    () => twoProportionsTest({ n1: 10, x1: 0, n2: 10, x2: 0 }),
  ],
  ['suman 0.900000; deben sumar 1.', () => goodnessOfFitTest([3, 2, 1], { probs: [0.5, 0.3, 0.1] })],
  ['No quedan grados de libertad', () => goodnessOfFitTest([3, 2, 1], { ddof: 2 })],
  [
    'Hay una fila o una columna con total 0: elimínala.',
    () =>
      contingencyTest([
        [1, 0],
        [2, 0],
      ]),
  ],
  [
    'No hay variación dentro de los grupos',
    () =>
      oneWayAnova([
        [0.1, 0.1, 0.1],
        [0.3, 0.3],
      ]),
  ],
  ['El diseño no está balanceado', () => twoWayAnova([1, 1, 2], [1, 2, 1], [3, 4, 5])],
  ['El error es nulo', () => twoWayAnova([1, 1, 2, 2], [1, 2, 1, 2], [0.1, 0.2, 0.3, 0.4])],
  ['Con σ desconocida hacen falta al menos 2 datos.', () => meanInterval({ n: 1, mean: 3 })],
] as [string, () => unknown][])('refused: %s', (message, run) => {
  // A text given to toThrow need only occur within the message, so some cases quote just a part of
  // it. An alpha of 5 is refused, not read as 5 %, unlike a confidence of 99.
  expect(run).toThrow(message)
})

test('proportions: the exact p-value beside the approximation, and three intervals', () => {
  const { stat, rows, warnings } = proportionTest({ n: 50, x: 15, p0: 0.2 })
  // (0.3 − 0.2) / √(0.2 · 0.8 / 50) = 0.1 / 0.05657. The deviation uses the proposed proportion,
  // not the observed one.
  expect(stat).toBeCloseTo(1.767767, 6)
  // From R: twice the upper tail of the binomial distribution.
  expectDigits([rows.at(-1)![1] as number], [0.121444159263899])
  expect(warnings).toEqual([])
  // With p0 = 0.1 only 5 successes are expected among 50, against 10 with 0.2, and the
  // approximation gets its warning.
  expect(proportionTest({ n: 50, x: 15, p0: 0.1 }).warnings).toHaveLength(1)

  // Brings the three methods to plain pairs of ends, all for samples of 50.
  const ends = (successes: number, method: 'wald' | 'wilson' | 'exact') => {
    const { lo, hi } = proportionInterval({ n: 50, x: successes, method })
    return [lo, hi]
  }
  expectDigits(ends(15, 'exact'), [0.178617845664147, 0.446082325661178])
  expectDigits(ends(15, 'wilson'), [0.191035535008809, 0.437503504644534])
  // Without any success the Wald interval shrinks to a point. The other two ends must be exactly 0
  // and 1, as toEqual allows no rounding error.
  expect([ends(0, 'wald'), ends(0, 'wilson')[0], ends(50, 'exact')[1]]).toEqual([[0, 0], 0, 1])
})

test('intervals agree with the tests that they belong to', () => {
  const ends = ({ lo, hi }: { lo: number; hi: number }) => [lo, hi]
  // The interval doesn't depend on the mean proposed, so any mu0 would do here.
  expectDigits(ends(meanInterval({ ...a })), ends(tTestMean({ ...a, mu0: 0 }).ci!))
  expectDigits(ends(twoMeansInterval({ a, b })), ends(twoMeansTest({ a, b }).ci!))
  expectDigits(ends(pairedInterval(x, y)), ends(pairedTTest(x, y).ci!))
  const counts = { n1: 100, x1: 45, n2: 100, x2: 30 }
  expectDigits(ends(twoProportionsInterval(counts)), ends(twoProportionsTest(counts).ci!))
  // At an end of the interval for σ², the test for that variance is on the point of rejecting.
  const { sdLo } = varianceInterval({ n: 20, sd: 3 })
  // The lower end for the deviation serves as the proposed value, and the two-sided p must then
  // equal the default alpha.
  expectDigits([varianceTest({ n: 20, sd: 3, sigma0: sdLo }).p], [0.05], 9)
})

test('sample sizes are rounded up, but not for a hair', () => {
  // The first size is (1.96 · 15 / 5)² ≈ 34.6, rounded up to 35; a population of 100 lowers it to
  // 26. For the proportion, 1.96² · 0.25 / 0.03² ≈ 1067.1 gives 1068. In the last case sigma is
  // chosen so that the formula gives 100 but for rounding, which must not push it to 101.
  expect([
    sampleSizeMean({ sigma: 15, E: 5 }).n,
    sampleSizeMean({ sigma: 15, E: 5, N: 100 }).n,
    sampleSizeProportion({ E: '0,03' }).n,
    sampleSizeMean({ sigma: 10 / 1.959963984540054, E: 1 }).n,
  ]).toEqual([35, 26, 1068, 100])
})

test('power agrees with R, and is 1 far away', () => {
  const input = { mu0: 100, mu1: 105, sigma: 10, n: 25 }
  // When mu1 equals mu0 the power is alpha itself, 0.05. In the last case the means lie 50
  // standard errors apart, and the power must come out as 1 instead of failing.
  expectDigits(
    [
      powerAnalysis({ ...input, test: 't', tail: 'greater' }).power,
      powerAnalysis({ ...input, test: 't' }).power,
      powerAnalysis({ ...input, test: 'z', tail: 'greater', mu1: 100 }).power,
      powerAnalysis({ ...input, test: 't', n: 100, mu1: 150 }).power,
    ],
    [0.783386118571126, 0.669707704179833, 0.05, 1],
  )
  const curve = powerCurve({ ...input, test: 'z' }, 96, 104, 5)
  // Five points include both ends, so the step is (104 − 96) / 4 = 2.
  expect(curve.map(({ mu }) => mu)).toEqual([96, 98, 100, 102, 104])
  // 96 and 104 are equally far from mu0 = 100, and a two-sided test has the same power on either
  // side.
  expect(curve[0]!.power).toBeCloseTo(curve[4]!.power, 12)
})

test('Tukey compares every pair', () => {
  const { qcrit, pairs } = oneWayAnova(plants, { names: ['ctrl', 'trt1', 'trt2'] }).tukey
  // Pairs come in the order of the groups. The means are 5.032, 4.661 and 5.526, and a difference
  // must exceed about 0.69 to be significant: 0.865 between the treatments does, 0.371 and 0.494
  // against the control don't.
  expect(pairs.map((pair) => [pair.a, pair.b, pair.reject])).toEqual([
    ['ctrl', 'trt1', false],
    ['ctrl', 'trt2', false],
    ['trt1', 'trt2', true],
  ])
  expectDigits(
    pairs.map(({ p }) => p),
    [0.3908711442021, 0.1979959912997, 0.0120064239795],
    10,
  )
  expect(qcrit).toBeCloseTo(3.506426, 5)
})

test('two factors, with and without repetition', () => {
  const supplement = teeth.map((_, i) => (i < 30 ? 'VC' : 'OJ'))
  // The index within a supplement, divided by ten, picks the dose: i = 45 gives ⌊15 / 10⌋ = 1,
  // which is dose 1.
  const dose = teeth.map((_, i) => [0.5, 1, 2][Math.floor((i % 30) / 10)])
  const result = twoWayAnova(supplement, dose, teeth)
  // The sums follow the rows of the table: both factors, interaction, error and total. The first
  // four add up to the last.
  expectDigits(
    result.anova.map((row) => row.ss),
    [205.35, 2426.43433333333, 108.319, 712.106, 3452.20933333333],
  )
  // Three tests, as error and total have none. The reference 4.046e-18 has only four digits, hence
  // the coarser comparison.
  expectDigits(
    result.tests.map(({ p }) => p),
    [0.000231182827, 4.046e-18, 0.021860269],
    3,
  )
  // Levels come back as sorted texts, so OJ precedes VC although the data start with VC.
  expect(result).toMatchObject({ replicates: 10, levelsA: ['OJ', 'VC'], levelsB: ['0.5', '1', '2'] })

  // One value for each of 3 × 2 cells, so the interaction has no row of its own and a warning
  // takes its place. The codes 1, 10 and 2 must be sorted by value, not as texts.
  const single = twoWayAnova([1, 1, 10, 10, 2, 2], [1, 2, 1, 2, 1, 2], [3, 4, 5, 7.5, 6, 6])
  expect(single.levelsA).toEqual(['1', '2', '10'])
  expect(single.anova.map((row) => row.source)).toEqual(['Factor A', 'Factor B', 'Error (residual)', 'Total'])
  expect(single.warnings).toHaveLength(1)
})
