import { expect, test } from 'vitest'
import { equationToCasText } from './cas-text.ts'

test.each([
  ['y″ + xy′ = xe^x·log(x)', "y'' + x*y' = x*e^x*log10(x)"],
  ['2xydx + x²dy = 0', '2*x*y dx + x^2* dy = 0'],
  ['dP/dt = λP, P(0)=2', 'dP/ dt = lambda P, P(0)=2'],
])('a differential equation keeps its differentials and conditions: %s', (typed, expected) => {
  expect(equationToCasText(typed)).toBe(expected)
})
