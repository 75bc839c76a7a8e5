import { expect, test } from 'vitest'
import { unknownsIn } from './scope.ts'

const stored = { x: '3', y: '5', t: '2', a: '2', ab: '3', 'f(x)': 'x^2' }

test.each([
  ['x^2=4', ['x']],
  ['ab*x=6', ['x']],
  ['x+y=3, x-y=1', ['x', 'y']],
  ['t^2=4', ['t']],
  ['a*v=6', []], // v is open: a has its value
  ['f(t)=9', ['t']],
])('what %s asks for has no value', (equations, unknowns) => {
  expect(unknownsIn(equations, stored)).toEqual(unknowns)
})
