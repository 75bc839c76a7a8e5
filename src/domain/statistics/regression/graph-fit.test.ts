/*
 * Checks curve fitting for graphs from two sides. Points made from a known curve must give back a
 * formula whose text, read again as an expression, passes through them, and input that a model
 * cannot take must be refused with a message that says why.
 */
import { expect, test } from 'vitest'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { leastSquaresFit } from './graph-fit.ts'

const years = Array.from({ length: 11 }, (_, k) => 2010 + k)

test.each<[string, number[], (x: number) => number]>([
  ['lineal', [1e-9, 2e-9, 3e-9, 4e-9], (x) => 2e9 * x + 1],
  ['cuadratica', [1e-4, 2e-4, 3e-4, 4e-4, 5e-4], (x) => 1e8 * x * x - 3],
  ['cubica', years, (x) => (x - 2014.3) ** 3 / 7 - x / 3],
  ['exponencial', [0, 1, 2, 3], (x) => 3 * Math.exp(-x / 2)],
  ['potencial', [1, 2, 3, 4], (x) => 2 * x ** 1.5],
  ['logaritmica', [1, 2, 3, 4], (x) => 1 - 2 * Math.log(x)],
])('the written %s curve runs through exact data', (model, xs, f) => {
  const { expr, r2 } = leastSquaresFit(
    xs.map((x) => [x, f(x)]),
    model,
  )
  const written = readFormula(expr, ['x'])
  if (!written.ok) throw new Error(written.error)
  // The tolerance is 0.00005 in y, so coefficients written with too few digits would fail here.
  for (const x of xs) expect(written.fn(x)).toBeCloseTo(f(x), 4)
  expect(r2).toBeCloseTo(1, 9)
})

test.each([
  ['1 2; 2 4', 'cubica', 'al menos 4 puntos'],
  ['0 1; 1 -2', 'exponencial', 'y > 0'],
  ['0 1; 1 2', 'logaritmica', 'x > 0'],
  ['1 1; 1 2; 2 2', 'cuadratica', 'x repetidas'],
  ['1 2; 2 4', 'constructor', 'Modelo: lineal'],
])('%s has no %s fit', (points, model, message) => {
  // '1 2; 2 4' becomes [[1, 2], [2, 4]], one pair of x and y per point.
  const pairs = points.split('; ').map((pair) => pair.split(' ').map(Number))
  expect(() => leastSquaresFit(pairs, model)).toThrow(message)
})
