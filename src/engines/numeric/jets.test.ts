import { expect, test } from 'vitest'
import { compileJet, derivativeOf } from './jets.ts'
import { mathNumber } from './library.ts'

const derivative = (text: string, x: number, n: number) =>
  derivativeOf(compileJet(mathNumber.parse(text), 'x')(x, n), n)

// The values are SymPy's.
test.each([
  ['tan(x)', 0, 11, 353792],
  ['exp(-x^2)', 0.5, 10, 17593.88849037],
  ['atan(x)/(1+x)', 2, 6, -0.9093752369402],
  ['x^x', 2, 4, 64.50134182737],
  ['asin(x)*acosh(2+x)', 0.3, 5, 39.59552404401],
  ['sqrt(1+sinh(x))*log(x)', 1.5, 5, 2.569097312582],
  ['erf(x)*sec(x)', 1, 4, 386.2299740834],
  ['x^(2/3)', -8, 1, -1 / 3],
  ['abs(x^2)', 0, 2, 2],
  ['tvDerivative(tvU^4, 2, x^2)', 2, 1, 384],
])('%s at %d, derivative %d', (text, x, n, expected) => {
  expect(derivative(text, x, n) / expected).toBeCloseTo(1, 10)
})

test.each([
  ['abs(x)', 0],
  ['log(x)', -1],
  ['floor(x)', 2],
  ['sqrt(x)', 0],
])('%s has no slope at %d', (text, x) => {
  expect(derivative(text, x, 1)).toBeNaN()
})
