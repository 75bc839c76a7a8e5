/*
 * Checks the regression on the built-in examples: that the fits recover the laws behind the
 * simulated data, that quantities derived from the coefficients come out near known values, and
 * that a fit survives the trip between threads. Examples are looked up by name, and the first
 * match is used.
 */
import { expect, test } from 'vitest'
import { fitModel, withCurve } from '../../../domain/statistics/regression/fit-model.ts'
import { REGRESSION_MODEL_IDS } from '../../../domain/statistics/regression/models.ts'
import { EXAMPLE_LAWS } from './example-laws.ts'
import { REGRESSION_EXAMPLES } from './examples.ts'
import { derivedQuantity } from './uses.ts'

function fitOf(name: string) {
  const { m, g, x, y } = REGRESSION_EXAMPLES.find(({ n }) => n === name)!
  return fitModel(m, x, y, { degree: g })
}

test.each(REGRESSION_MODEL_IDS)(
  'the 13 examples of the model %s give their laws back, also between the points',
  (model) => {
    expect(new Set(EXAMPLE_LAWS[model]!.map(([name]) => name)).size).toBe(13)
    for (const [name, xs, law] of EXAMPLE_LAWS[model]!) {
      const fit = fitOf(name)
      const height = Math.max(...fit.y) - Math.min(...fit.y)
      // Midpoints of neighbouring x values: 1, 2 and 4 give 1.5 and 3. A curve that only passes
      // near the data but swings between the points fails here.
      const between = xs.slice(1).map((x, i) => (x + xs[i]!) / 2)
      expect(fit.r2, name).toBeGreaterThan(0.99)
      expect(Math.max(...between.map((x) => Math.abs(fit.f(x) - law(x)))), name).toBeLessThan(0.02 * height)
    }
  },
)

test.each([
  ['Masa en un muelle', '2*pi/ω', 0.9],
  ['Corriente alterna', 'A/sqrt(2)', 230],
  ['Caída libre', '2*a2', 9.81],
  ['Cero absoluto', '-a/b', -273.15],
  ['Yodo-131', '−ln(2)/b', 8.02],
  ['Ciervos en una isla', 'log(L) + 0,5', Math.log10(1800) + 0.5],
  ['Brote de gripe', 'x0', 21],
])('of «%s», %s is near %d', async (name, expression, expected) => {
  const { value, sigma } = await derivedQuantity(fitOf(name), expression)
  expect(Math.abs(value / expected - 1)).toBeLessThan(0.02)
  expect(sigma).toBeGreaterThan(0)
})

test.each(['Ley de Ohm', 'Caja sin tapa', 'Ley de Boyle', 'Mareas'])(
  'the fit of «%s» predicts the same after passing between threads',
  (name) => {
    // `structuredClone` throws on functions, so `f` and `predict` are left out and `withCurve` has
    // to rebuild them from the data alone.
    const { f, predict, ...data } = fitOf(name)
    expect(withCurve(structuredClone(data)).predict(3.3)).toEqual(predict(3.3))
  },
)
