/*
 * Checks the random numbers, the bootstrap and the simulated means against theory, then the
 * refusals and the sliced runs. Seeds are fixed where a statistical tolerance is tested, so an
 * outcome does not change from run to run.
 */
import { expect, test } from 'vitest'
import { runInSlices } from '../../../engines/slices.ts'
import { bootstrap, bootstrapSteps } from './bootstrap.ts'
import { samplingOfMean } from './sampling-of-mean.ts'
import { seededRandom } from './seeded-random.ts'

/**
 * 37 and 61 share no factor, so these are 60 different values: 0 to 60 without 24, in scrambled
 * order, with mean 30.1.
 */
const data = Array.from({ length: 60 }, (_, i) => (i * 37) % 61)

test('random numbers are uniform, and the same for the same seed', () => {
  const draw = (seed: number, count: number) => Array.from({ length: count }, seededRandom(seed))
  expect(draw(3, 5)).toEqual(draw(3, 5))
  expect(draw(3, 5)).not.toEqual(draw(4, 5))
  // Twenty bins of 5000 expected counts each; chi-squared sums their squared misses.
  const bins = new Array(20).fill(0)
  for (const u of draw(1, 100_000)) bins[Math.floor(u * 20)]++
  const chi2 = bins.reduce((sum, count) => sum + (count - 5000) ** 2 / 5000, 0)
  expect(chi2).toBeLessThan(43.8) // the 0.999 quantile for 19 degrees of freedom
})

test('the bootstrap of a mean finds its standard error', () => {
  const result = bootstrap(data, 'mean', { B: 5000, seed: 1 })
  expect(result.est).toBeCloseTo(30.5, 0)
  expect(result.se).toBeCloseTo(17.6 / Math.sqrt(60), 0)
  expect(result.ci[0]).toBeLessThan(result.est)
  // The basic interval mirrors the percentile one about the estimate, so its lower end comes from
  // the other's upper end.
  expect(result.ciBasic[0]).toBeCloseTo(2 * result.est - result.ci[1], 12)
  expect(bootstrap(data, 'mean', { B: 5000, seed: 1 }).ci).toEqual(result.ci)
})

test('paired lists are drawn row by row', () => {
  // y falls exactly on a line in x, so a resample that keeps the pairs has correlation −1; drawing
  // the lists separately would break this. The trailing null has no partner and must not cause a
  // warning.
  const { reps, warnings } = bootstrap([...data, null], 'pearson', { y: data.map((x) => 3 - 2 * x), B: 200 })
  expect(new Set(reps)).toEqual(new Set([-1]))
  expect(warnings).toEqual([])
})

// The limits are met closely: 10 000 · 41 is 410 000, one sample too many, and Student's t with nu
// = 2 has a mean but no finite variance.
test.each([
  ['Estadístico desconocido: moda', () => bootstrap(data, 'moda')],
  ['entre 100 y 200 000', () => bootstrap(data, 'mean', { B: 50 })],
  ['necesita dos listas', () => bootstrap(data, 'pearson')],
  ['hay 2', () => bootstrap([1, 2, null], 'mean')],
  ['Demasiadas remuestras degeneradas', () => bootstrap([1, 1, 1, 1], (x) => 1 / (x[0]! - 1))],
  ['n·m debe ser como mucho 400 000', () => samplingOfMean('exponential', {}, { n: 10_000, m: 41 })],
  ['no tiene media o varianza finitas', () => samplingOfMean('t', { nu: 2 }, { n: 20 })],
])('refused: %s', (message, run) => {
  expect(run).toThrow(message)
})

test('a long simulation leaves room for others, and stops when it is told to', async () => {
  const sliced = await runInSlices(bootstrapSteps(data, 'median', { seed: 5 }))
  expect(sliced.ci).toEqual(bootstrap(data, 'median', { seed: 5 }).ci)

  const stop = new AbortController()
  const endless = runInSlices(bootstrapSteps(data, 'median', { B: 200_000 }), stop.signal)
  // The timer can fire only if the sliced run gives control back to the event loop, so the
  // rejection proves the pauses too.
  setTimeout(() => stop.abort())
  await expect(endless).rejects.toThrow('aborted')
})

// The binomial goes through the cumulative table, the other two through direct quantiles.
test.each([
  ['exponential', { lambda: 0.5 }],
  ['binomial', { n: 1e6, p: 0.3 }],
  ['chi2', { k: 3 }],
])('means of samples from %s %o spread as σ/√n', (id, params) => {
  const { mu, se, simMean, simSd, means } = samplingOfMean(id, params, { n: 50, m: 2000, seed: 1 })
  expect(means).toHaveLength(2000)
  // The mean of 2000 means has standard error se/√2000; four of these are allowed.
  expect(Math.abs(simMean - mu)).toBeLessThan((4 * se) / Math.sqrt(2000))
  expect(simSd / se).toBeCloseTo(1, 1)
})

test('the normal approximation of a mean', () => {
  // Mean and σ are 1, so se is 1/√25 = 0.2 and the bounds lie one se either side. Both decimal
  // marks are read.
  const { prob, warnings } = samplingOfMean('exponential', {}, { n: 25, a: '0,8', b: '1.2' })
  // Φ(1) − Φ(−1).
  expect(prob).toEqual({ a: 0.8, b: 1.2, p: expect.closeTo(0.682689492137086, 12) })
  // n = 25 is below 30 and the population is not normal.
  expect(warnings).toHaveLength(1)
})
