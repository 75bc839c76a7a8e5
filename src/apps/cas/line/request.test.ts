import { expect, test } from 'vitest'
import type { CasRequest } from '../../../engines/engine.ts'
import { requestFromText } from './request.ts'

test.each<[string, CasRequest]>([
  ['f(x)=x^2', { op: 'evaluate', expr: 'f(x)=x^2' }], // a relation, no definition and no differential equation
  ['f(x) := x^2', { op: 'define', name: 'f', params: ['x'], body: 'x^2' }],
  ['Define a=3', { op: 'define', name: 'a', params: [], body: '3' }],
  ["y''+y=0, y(0)=1, y'(0)=0", { op: 'dsolve', expr: "y''+y=0, y(0)=1, y'(0)=0" }],
  ['dy/dx = x·y', { op: 'dsolve', expr: 'dy/dx = x*y' }],
  ['d^2y/dx^2 = -y', { op: 'dsolve', expr: 'd^2y/dx^2 = -y' }],
  ['(2x*y+3)dx+(x^2-2y)dy=0', { op: 'dsolve', expr: '(2x*y+3)dx+(x^2-2y)dy=0' }],
  ['dx + dy', { op: 'evaluate', expr: 'dx + dy' }],
  ['sin(x)=1/2, 0<=x<=2pi', { op: 'solve', expr: 'sin(x)=1/2, 0<=x<=2pi' }],
  ['2x+y=5, x-y=1', { op: 'solve', expr: '2x+y=5, x-y=1' }],
  ["y'(0)=1", { op: 'evaluate', expr: "y'(0)=1" }],
  ['derivar(x², x)', { op: 'diff', expr: 'x^2', var: 'x' }],
  ['contar(C, 10, 3)', { op: 'comb', sub: 'count', expr: 'C', n: '10', r: '3' }],
  ['solve(x+y=3, x-y=1, x, y)', { op: 'solve', expr: 'x+y=3, x-y=1', var: 'x, y' }],
])('%s', (text, request) => {
  expect(requestFromText(text)).toEqual(request)
})
