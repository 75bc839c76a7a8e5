/*
 * Checks the power series of formulas against reference numbers: high derivatives at ordinary
 * points, first and second ones at corners and jumps, and single coefficients near zeros that a
 * quotient's two sides share. Formulas are parsed from text, so the parser takes part too.
 */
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
  // Dividing makes the tolerance relative, which values from 1/3 to hundreds of thousands need. In
  // the last row the inner second derivative is 12u², so with u = x² the slope is 48x³, or 384 at
  // 2.
  expect(derivative(text, x, n) / expected).toBeCloseTo(1, 10)
})

// By hand, from the quotient (f(h) − f(0))/h on both sides.
test.each([
  ['x*abs(x)', 0, 0, Number.NaN],
  ['abs(x)^3', 0, 0, 0],
  ['cos(abs(x))', 0, 0, -1],
  ['cbrt(x^4)', 0, 0, Number.NaN],
  ['x*cbrt(x)', 0, 0, Number.NaN],
  ['x*abs(x)/(1 + abs(x))', 0, 0, Number.NaN],
  ['sqrt((x - 3)^4)', 3, 0, 2],
  ['(x - 2)^2*floor(x)', 2, 0, Number.NaN],
  ['max(x, 0)^2', 0, 0, Number.NaN],
  ['x < 1 ? x^2 : 2*x - 1', 1, 2, Number.NaN],
])('%s at %d, from both sides', (text, x, slope, bend) => {
  // A zero or NaN passes through `&&` unchanged and must match exactly, because closeTo never
  // accepts NaN. In the last row both sides have slope 2 at 1, but their second derivatives are 2
  // and 0, hence NaN.
  expect([derivative(text, x, 1), derivative(text, x, 2)]).toEqual(
    [slope, bend].map((value) => value && expect.closeTo(value, 10)),
  )
})

test.each([
  ['abs(x)', 0],
  ['sin(abs(x))', 0],
  ['x*floor(x)', 0],
  ['cbrt(x^2)', 0],
  ['log(x)', -1],
  ['floor(x)', 2],
  ['sqrt(x)', 0],
  ['sin(x)/x^2', 0],
  ['abs(x)/x', 0],
  ['x < 1 ? x : x^2', 1],
])('%s has no slope at %d', (text, x) => {
  expect(derivative(text, x, 1)).toBeNaN()
})

// The values are mpmath's, with 200 digits.
test.each([
  ['sin(x)/x', 0, 20, 1.95729410634e-20],
  ['sin(x)/x', 0.1, 20, 1.94836548166e-20],
  ['sin(x)/x', 5, 40, 4.99565523237e-51],
  ['sin(x)/x', 15, 2, -0.0181071927362],
  ['(1-cos(x))/x^2', 1e-9, 0, 0.5],
  ['x^2/(1-cos(x))', 0.3, 24, 1.24498920941e-17],
  ['log(1+x)/x', 0.4, 40, 3.45155179146e-8],
  ['log(1+x)/x', -0.7, 30, 1.60257797416e14],
  ['sin(x)/(x-pi)', 3, 20, -1.93940735947e-20],
  ['(abs(x-1)-1)/x', 3, 5, 0.00274348422497],
  ['x < 0 ? -x : exp(x)', 1, 3, 0.45304697141],
])('%s at %d, coefficient %d', (text, x, k, expected) => {
  // This reads the coefficient itself, without the factorial. An absolute tolerance would let 0
  // pass for 5e-51.
  expect(compileJet(mathNumber.parse(text), 'x')(x, k)[k]! / expected).toBeCloseTo(1, 7)
})
