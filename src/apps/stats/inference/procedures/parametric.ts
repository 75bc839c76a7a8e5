/*
 * Declares the parametric tests a user can pick: means, proportions, variances, correlation and
 * power. An entry joins an id, a label, form fields with their typed defaults, and a callback that
 * does the computing. Where a test works on samples, the callback first takes them from the data
 * lists and then hands everything to the statistics engine. The power entry is the exception, as
 * it also samples a curve for the chart.
 */
import { correlationTest } from '../../../../domain/statistics/inference/correlation.ts'
import {
  pairedTTest,
  tTestMean,
  twoMeansTest,
  zTestMean,
} from '../../../../domain/statistics/inference/means.ts'
import { type PowerInput, powerAnalysis, powerCurve } from '../../../../domain/statistics/inference/power.ts'
import { proportionTest, twoProportionsTest } from '../../../../domain/statistics/inference/proportions.ts'
import { twoVariancesTest, varianceTest } from '../../../../domain/statistics/inference/variances.ts'
import { readNumber, typedWhole } from '../../../../domain/statistics/readers.ts'
import { filledList } from '../../data/lists.ts'
import {
  alpha,
  choice,
  count,
  number,
  pairedList,
  pairedLists,
  said,
  sampleFields,
  sampleOf,
  samplesOf,
  tail,
  twoProportions,
  twoSamples,
  varianceMode,
} from './fields.ts'
import { type PowerResult, procedure } from './procedure.ts'

/**
 * In the callbacks that spread both, the sample comes after the typed values, so its keys win
 * where names coincide. A function passed by name, such as proportionTest, is called with the
 * values, the data lists and the signal, so a second parameter added to it would receive the
 * lists.
 */
export const PARAMETRIC_TESTS = [
  procedure(
    't1',
    't para la media (σ desconocida)',
    { ...sampleFields('', 'L3'), mu0: number('μ₀ (valor de H₀)', '165'), tail, alpha },
    (v, data) => tTestMean({ ...v, ...sampleOf(v, data) }),
  ),
  procedure(
    'z1',
    'z para la media (σ conocida)',
    {
      ...sampleFields('', 'L3', 'sd'),
      sigma: number('σ (conocida)', '8'),
      mu0: number('μ₀', '165'),
      tail,
      alpha,
    },
    (v, data) => zTestMean({ ...v, ...sampleOf(v, data) }),
  ),
  procedure(
    't2',
    't para dos medias (independientes)',
    {
      ...twoSamples(),
      mode: varianceMode,
      delta0: said('Δ₀', number('Δ₀ = μ₁ − μ₂ en H₀', '0')),
      tail,
      alpha,
    },
    (v, data) => twoMeansTest({ ...v, ...samplesOf(v, data), pooled: v.mode === 'pooled' }),
  ),
  procedure(
    'z2',
    'z para dos medias (σ conocidas)',
    {
      ...twoSamples('sd'),
      sigma1: number('σ₁', '2'),
      sigma2: number('σ₂', '1'),
      delta0: number('Δ₀', '0'),
      tail,
      alpha,
    },
    // Without σ₁ the engine would take it for a t test.
    (v, data) => twoMeansTest({ ...v, ...samplesOf(v, data), sigma1: readNumber(v.sigma1, 'σ₁') }),
  ),
  procedure(
    'tpaired',
    't para muestras pareadas',
    { ...pairedLists, delta0: said('μ_d', number('μ_d en H₀', '0')), tail, alpha },
    ({ x, y, ...v }, data) => pairedTTest(filledList(data, x), filledList(data, y), v),
  ),
  procedure(
    'prop1',
    'z para una proporción',
    { x: count('x (éxitos)', '15'), n: count('n', '50'), p0: number('p₀', '0.2'), tail, alpha },
    proportionTest,
  ),
  procedure('prop2', 'z para dos proporciones', { ...twoProportions, tail, alpha }, twoProportionsTest),
  procedure(
    'var1',
    'χ² para la varianza',
    {
      ...sampleFields('', 'L3', 'mean'),
      sigma0: number('σ₀ (desviación en H₀)', '8'),
      tail,
      alpha,
    },
    (v, data) => varianceTest({ ...v, ...sampleOf(v, data) }),
  ),
  procedure('f2', 'F para dos varianzas', { ...twoSamples('mean'), tail, alpha }, (v, data) =>
    twoVariancesTest({ ...v, ...samplesOf(v, data) }),
  ),
  procedure(
    'corr',
    'Correlación (Pearson / Spearman)',
    {
      x: pairedList('Lista X', 'L1'),
      y: pairedList('Lista Y', 'L2'),
      method: choice('Coeficiente', { pearson: 'r de Pearson', spearman: 'ρₛ de Spearman' }),
      tail,
      alpha,
    },
    (v, data) => correlationTest(filledList(data, v.x), filledList(data, v.y), v),
  ),
  procedure(
    'power',
    'Errores tipo I/II y potencia',
    {
      test: choice('Prueba', { z: 'z (σ conocida)', t: 't (σ desconocida)' }),
      mu0: number('μ₀ (en H₀)', '100'),
      mu1: number('μ₁ (media real)', '105'),
      sigma: number('σ', '10'),
      n: count('n', '25'),
      tail,
      alpha,
    },
    powerWithCurve,
  ),
]

/**
 * Stays a function declaration because the array above names it while the module loads; a const
 * arrow down here would not be initialised yet.
 */
function powerWithCurve(input: PowerInput): PowerResult {
  const analysis = powerAnalysis(input)
  const read = (key: 'mu0' | 'mu1' | 'sigma') => readNumber(input[key], key)
  const [mu0, mu1, sigma, n] = [read('mu0'), read('mu1'), read('sigma'), typedWhole(input.n)]
  // The window must show both the step from μ₀ to μ₁ and the rise of the curve. With 100, 105, σ =
  // 10 and n = 25 both terms give 8. If μ₁ equals μ₀ the first term is 0 and the second still
  // keeps the window open.
  const span = Math.max(1.6 * Math.abs(mu1 - mu0), (4 * sigma) / Math.sqrt(n))
  // A one-sided test gets only a quarter of the span on the side away from its tail: with a span
  // of 8, 'greater' runs from 98 to 108, 'less' from 92 to 102, and two-sided from 92 to 108.
  const from = mu0 - (analysis.tail === 'greater' ? 0.25 : 1) * span
  const to = mu0 + (analysis.tail === 'less' ? 0.25 : 1) * span
  const curve = powerCurve(input, from, to, 100)
  // The four values come after the spread, so the result carries the numbers read here.
  return { kind: 'power', name: 'Errores de tipo I y II y potencia', ...analysis, mu0, mu1, sigma, n, curve }
}
