import { expect, test } from 'vitest'
import { casDefinitions, unknownsIn } from './scope.ts'

const stored = { x: '3', y: '5', t: '2', a: '2', ab: '3', 'f(x)': 'x^2' }

test.each([
  ['x^2=4', ['x']],
  ['ab*x=6', ['x']],
  ['x+y=3, x-y=1', ['x', 'y']],
  ['t^2=4', ['t']],
  ['a*v=6', []], // v is open: a has its value
  ['a*t=6', ['t']],
  ['vf=vo+a*t', []],
  ['x^2+z=9', []],
  ['2x+y=7', ['x']],
  ['f(t)=9', ['t']],
  ["y'=a*x", ['t', 'x', 'y']],
  ["a'=2*a", ['t', 'x', 'y', 'a']],
  ['y*dx+a*x*dy=0', ['t', 'x', 'y']],
])('what %s asks for has no value', (equations, unknowns) => {
  expect(unknownsIn(equations, stored)).toEqual(unknowns)
})

test('after 3 > 2, ans is 1 for the algebra engine, too', () => {
  expect(casDefinitions({ ans: 'true' }, new Set())).toEqual([{ name: 'ans', params: [], body: '1' }])
})
