import { expect, test } from 'vitest'
import { casTextToPlain, parseDefinition } from './command-bridge.ts'

test.each([
  ['log(x)+log(Abs(e*x))', 'ln(x)+ln(abs(e*x))'], // the calculator's own log is decimal
  ['ceiling(x)**2 + i*oo', 'ceil(x)^2 + i*Infinity'],
  ['[1, 2]', null],
  ['x = 2', null],
  ['1, 2', null],
  ['Piecewise((x, True))', null],
  ['x + O(x^3)', null],
  ['2*Integral(f(x), x)', null],
  ['2*Si(1)', null], // only the algebra engine knows it
])('result %s as plain text: %s', (result, text) => {
  expect(casTextToPlain(result)).toBe(text)
})

test.each([
  ['define a = 5', { name: 'a', params: [], body: '5' }],
  ['f(x, y) := x*y', { name: 'f', params: ['x', 'y'], body: 'x*y' }],
  ['λ_1 := 5', { name: 'lambda_1', params: [], body: '5' }],
  ['DEFINIR g(t) = t = 2', { name: 'g', params: ['t'], body: 't = 2' }],
  ['a = 5', null],
  ['f(2) := 3', null],
  ['define a == 5', null],
])('definition %s', (text, definition) => {
  expect(parseDefinition(text)).toEqual(definition)
})
