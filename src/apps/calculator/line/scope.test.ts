/*
 * Checks how stored names and the last answer become definitions for a notebook line or for the
 * algebra engine.
 */
import { expect, test } from 'vitest'
import { casDefinitions, casLine } from './scope.ts'

test('a line takes its names to the notebook, and its last answer in writing', () => {
  const scope = { k: '3', b: '5', 'f(x)': 'k*x^2', ans: '8' }
  const known = [
    { name: 'k', params: [], body: '3' },
    { name: 'f', params: ['x'], body: 'k*x^2' },
  ]
  // f brings in k through its body, while b, which neither mentions, stays out.
  expect(casLine('f(x)=12', 'f(x)=12', scope)).toEqual({ expr: 'f(x)=12', latex: 'f(x)=12', defs: known })
  expect(casLine('ans*x=2', 'ansx=2', scope)).toEqual({ expr: '(8)*x=2', defs: [] })
})

test('after 3 > 2, ans is 1 for the algebra engine, too', () => {
  expect(casDefinitions({ ans: 'true' })).toEqual([{ name: 'ans', params: [], body: '1' }])
})
