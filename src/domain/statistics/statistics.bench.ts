/*
 * Offers a table of labelled functions, each running one statistical calculation on prepared data.
 * The shared inputs are built once, as the module loads, from a single seeded generator, so they
 * are the same in every run. Since the lists draw on that generator in turn, adding or moving one
 * changes the numbers of those after it.
 */
import { summarize } from './descriptive/summary.ts'
import { oneWayAnova } from './inference/analysis-of-variance.ts'
import { correlationTest } from './inference/correlation.ts'
import { pairedTTest } from './inference/means.ts'
import { powerCurve } from './inference/power.ts'
import { ksOneSampleTest, ksTwoSampleTest } from './nonparametric/kolmogorov-smirnov.ts'
import { kruskalWallisTest } from './nonparametric/kruskal-wallis.ts'
import { shapiroWilkTest } from './nonparametric/normality.ts'
import { mannWhitneyTest, signedRankTest } from './nonparametric/signs-and-ranks.ts'
import { compareModels } from './regression/compare-models.ts'
import { fitModel } from './regression/fit-model.ts'
import { bootstrap } from './sampling/bootstrap.ts'
import { samplingOfMean } from './sampling/sampling-of-mean.ts'
import { seededRandom } from './sampling/seeded-random.ts'

const random = seededRandom(7)
/**
 * A sum of three uniform numbers lies between 0 and 3, is roughly bell-shaped and has mean 1.5,
 * the value the Wilcoxon entry tests against.
 */
const noise = (count: number) => Array.from({ length: count }, () => random() + random() + random())

/**
 * Uses up 600 000 random numbers before x and y are drawn.
 */
const many = noise(200_000)
const [x, y] = [noise(1000), noise(1000)]
const [a, b] = [noise(49), noise(49)]

/**
 * Sixty points from 0 to 14.75, a quarter apart.
 */
const time = Array.from({ length: 60 }, (_, i) => i / 4)
/**
 * A logistic curve of height 20 with its midpoint at t = 8. The noise is not centred: it lifts the
 * curve by about 1.5.
 */
const growth = time.map((t, i) => 20 / (1 + Math.exp(-0.7 * (t - 8))) + x[i]!)
/**
 * A sine of amplitude 3, with the noise cut to a quarter.
 */
const wave = time.map((t, i) => 3 * Math.sin(1.9 * t + 1) + x[i]! / 4)
/**
 * Fitted to the undragged points, so that the refit entry has earlier results to pass as `from`.
 */
const fits = [fitModel('logistic', time, growth), fitModel('sinusoidal', time, wave)]
/**
 * Moves one point, at t = 7.5 near the steepest part, up by 1. The map makes a new list, so growth
 * stays as it was for the other entries.
 */
const dragged = growth.map((value, i) => (i === 30 ? value + 1 : value))
/**
 * Ranked models of the undragged data, handed to the refit of all the models.
 */
const comparison = compareModels(time, growth).ranked

/** Two hundred thousand values: under 100 ms. A test of a thousand: under 50 ms. A dragged point: under 16 ms. */
export default {
  'summary of 200 000 values': () => summarize(many),
  'paired t test of 1000': () => pairedTTest(x, y),
  'correlation of 1000, Spearman': () => correlationTest(x, y, { method: 'spearman' }),
  'analysis of variance of 1000 in 5 groups, with Tukey': () =>
    oneWayAnova(Array.from({ length: 5 }, (_, i) => x.slice(200 * i, 200 * i + 200))),
  'Mann–Whitney of 1000 and 1000': () => mannWhitneyTest(x, y),
  'Mann–Whitney of 49 and 49, exact': () => mannWhitneyTest(a, b),
  'Wilcoxon of 1000': () => signedRankTest(x, { m0: 1.5 }),
  'Kruskal–Wallis of 1000 and 1000': () => kruskalWallisTest([x, y]),
  'Shapiro–Wilk of 1000': () => shapiroWilkTest(x),
  'Kolmogorov–Smirnov of 1000, exact': () => ksOneSampleTest(x, { estimate: true }),
  'Kolmogorov–Smirnov of 1000 and 1000, exact': () => ksTwoSampleTest(x, y),
  'power curve of a t test': () =>
    powerCurve({ test: 't', mu0: 100, mu1: 105, sigma: 10, n: 25 }, 80, 120, 100),
  'logistic fit of 60 points': () => fitModel('logistic', time, growth),
  'sinusoidal fit of 60 points': () => fitModel('sinusoidal', time, wave),
  'sinusoidal fit of 1000 points': () => fitModel('sinusoidal', x, y),
  'logistic refit while a point is dragged': () => fitModel('logistic', time, dragged, { from: fits }),
  'refit of the eight models while a point is dragged': () =>
    compareModels(time, dragged, { from: comparison }),
  'bootstrap of 1000 values, 2000 times': () => bootstrap(x, 'median'),
  '400 means of 1000 exponential values': () => samplingOfMean('exponential', {}, { n: 1000, m: 400 }),
  '400 means of 1000 values of F': () => samplingOfMean('f', {}, { n: 1000, m: 400 }),
}
