/*
 * Checks fitPoints and fitEquationText together: points made from a known curve, or chosen to be
 * awkward, are fitted, and the equation's text or the fit's fields are compared. The cases cover
 * each listed model, large x values, the fallback to a line and rounding noise.
 */
import { expect, test } from 'vitest'
import type { GraphFitModel } from '../../../domain/statistics/regression/graph-fit.ts'
import type { DataPoint } from '../book/columns.ts'
import { type Fit, fitEquationText, fitPoints } from './fit.ts'

/**
 * Exact points at x = 1 to 5 without error bars, so the fit should return the curve's own
 * coefficients.
 */
const along = (f: (x: number) => number) => [1, 2, 3, 4, 5].map((x): DataPoint => [x, f(x), 0, 0])

test.each<[GraphFitModel, (x: number) => number, string]>([
  ['lineal', (x) => 2 * x - 0.5, '2·x − 0.5'],
  ['cubica', (x) => 1.2 + 0.5 * x - 3 * x ** 2 + 0.25 * x ** 3, '1.2 + 0.5·x − 3·x² + 0.25·x³'],
  ['exponencial', (x) => 2.5e-8 * Math.exp(0.3 * x), '2.5e-8·exp(0.3·x)'],
  ['potencial', (x) => 3 * x ** 2.5, '3·x^2.5'],
  ['logaritmica', (x) => 1.1 + 2 * Math.log(x), '1.1 + 2·ln x'],
])('the equation of a fit: %s', (model, f, text) => {
  expect(fitEquationText(fitPoints(along(f), model) as Fit)).toBe(text)
})

test('over years an equation has the digits that it takes to give the fitted values', () => {
  // With t = x − 2019 these are exactly 10 + 5t − t². Expanded in x, the constant is 10 − 5·2019 −
  // 2019² = −4086446 and the slope 5 + 2·2019 = 4043.
  const points = [10, 14, 16, 16, 14].map((y, i): DataPoint => [2019 + i, y, 0, 0])
  const text = (model: GraphFitModel) => fitEquationText(fitPoints(points, model) as Fit)
  expect(text('cuadratica')).toBe('−4086446 + 4043·x − 1·x²')
  expect(text('cubica'), 'no term made of rounding').toBe('−4086446 + 4043·x − 1·x² + 0·x³')
  expect(text('lineal')).toBe('1·x − 2007')
})

test('an equation gives the fitted values also where one coefficient is written with more digits', () => {
  const points = [41.4, 12.8, 41.9, 81.887, 89.8, 31.22, 33.827].map(
    (y, i): DataPoint => [1950 + 10 * i, y, 0, 0],
  )
  const fit = fitPoints(points, 'cuadratica') as Fit
  const text = fitEquationText(fit)
    .replaceAll('−', '-')
    .replace(/([+-]) /g, '$1')
  const [c, b, a] = text.split(' ').map(Number.parseFloat)
  // Zero decimals means a difference below 0.5, while the terms themselves run to millions of
  // times x².
  for (const [x] of points) expect(c! + b! * x + a! * x ** 2).toBeCloseTo(fit.f(x), 0)
})

test('a model that cannot take the readings gives way to a line, and says so', () => {
  // x = 0 rules out a power law, and the points lie on 1 + 2x.
  const points = [0, 1, 2].map((x): DataPoint => [x, 1 + 2 * x, 0, 0])
  const fit = fitPoints(points, 'potencial') as Fit
  expect(fitEquationText(fit)).toBe('2·x + 1')
  expect(fit.instead).toBe('El ajuste potencial necesita x > 0 e y > 0. Se ajusta una recta.')
})

test('points on a line have no uncertainty made of rounding', () => {
  expect(
    fitPoints(
      along((x) => 0.1 * x + 0.7),
      'lineal',
    ),
  ).toMatchObject({ lin: { um: 0, ub: 0 } })
})
