import { expect, test } from 'vitest'
import type { CasRequest } from '../../../engines/engine.ts'
import { requestFromText } from './request.ts'

test.each<[string, CasRequest, string[]?]>([
  ['f(x)=x^2', { op: 'define', name: 'f', params: ['x'], body: 'x^2' }],
  ['f(x)=0', { op: 'solve', expr: 'f(x)=0' }],
  ['f(x)=g(x)', { op: 'solve', expr: 'f(x)=g(x)' }, ['f', 'g']],
  ['h(x)=f(x)+1', { op: 'define', name: 'h', params: ['x'], body: 'f(x)+1' }, ['f', 'g']],
  ['a(n)=2a(n-1), a(0)=1', { op: 'discrete', sub: 'recurrence', expr: 'a(n)=2*a(n-1), a(0)=1' }],
  ['2x^2-5x+3=0', { op: 'solve', expr: '2*x^2-5*x+3=0' }],
  ['2+2=4', { op: 'evaluate', expr: '2+2=4' }],
  ['a+1=4', { op: 'evaluate', expr: 'a+1=4' }, ['a']],
  ['resolver 2x^2-5x+3=0', { op: 'solve', expr: '2*x^2-5*x+3=0' }],
  ['derivar (x+1)^2', { op: 'diff', expr: '(x+1)^2' }],
  ['derivar(x^2)+1', { op: 'evaluate', expr: 'derivar(x^2)+1' }],
  ['derivar (x^2, x)', { op: 'diff', expr: 'x^2', var: 'x' }],
  ['det A + 1', { op: 'evaluate', expr: 'det(A)+1' }],
  ['integrar x^2 dx', { op: 'integrate', expr: 'x^2', var: 'x' }],
  ['integrar(x^2,0,1)', { op: 'integrate', expr: 'x^2', lower: '0', upper: '1' }],
  ['integrar(0,5x,x,0,2)', { op: 'integrate', expr: '0.5*x', var: 'x', lower: '0', upper: '2' }],
  ['binomio (x+1)^5', { op: 'comb', sub: 'binom', expr: '(x+1)^5' }],
  ['C(10,3)', { op: 'comb', sub: 'count', expr: 'C', n: '10', r: '3' }],
  ['C(10,3)', { op: 'evaluate', expr: 'C(10.3)' }, ['C']],
  ['3C(n,2)=30', { op: 'comb', sub: 'solve', expr: '3*C(n, 2)=30', var: 'n' }],
  ['P(5)+C(x+1)', { op: 'evaluate', expr: 'factorial(5)+C(x+1)' }],
  ['3,5x=7', { op: 'solve', expr: '3.5*x=7' }],
  ['resolver 0,5x=2', { op: 'solve', expr: '0.5*x=2' }],
  ['y" + y = 0', { op: 'dsolve', expr: "y''+y=0" }],
  ['5nCr2', { op: 'comb', sub: 'count', expr: 'C', n: '5', r: '2' }],
  ['15% de 80', { op: 'evaluate', expr: '(15/100)*80' }],
  ['lim(x->2) (x^2-4)/(x-2)', { op: 'limit', expr: '(x^2-4)/(x-2)', var: 'x', point: '2' }],
  ['lim x->2+ 1/(x-2)', { op: 'limit', expr: '1/(x-2)', var: 'x', point: '2', dir: '+' }],
  ['int(x^2) dx', { op: 'integrate', expr: '(x^2)', var: 'x' }],
  ['int 0 to 1 x^2 dx', { op: 'integrate', expr: 'x^2', var: 'x', lower: '0', upper: '1' }],
  ['sum k=1 to 10 k', { op: 'summation', expr: 'k', var: 'k', lower: '1', upper: '10' }],
  ['derivada de x^2', { op: 'diff', expr: 'x^2' }],
  ['5 → a', { op: 'define', name: 'a', params: [], body: '5' }],
  ['(1,2)+(3,4)', { op: 'evaluate', expr: '(1.2)+(3.4)' }],
  ['log(x)+log(8; 2)', { op: 'evaluate', expr: 'log10(x)+log(8, 2)' }],
  ['f(x) := x^2', { op: 'define', name: 'f', params: ['x'], body: 'x^2' }],
  ['Define a=3', { op: 'define', name: 'a', params: [], body: '3' }],
  ["y''+y=0, y(0)=1, y'(0)=0", { op: 'dsolve', expr: "y''+y=0, y(0)=1, y'(0)=0" }],
  ['dy/dx = x·y', { op: 'dsolve', expr: 'dy/dx=x*y' }],
  ['d^2y/dx^2 = -y', { op: 'dsolve', expr: 'd^2y/dx^2=-y' }],
  ['(2x*y+3)dx+(x^2-2y)dy=0', { op: 'dsolve', expr: '(2*x*y+3) dx+(x^2-2*y) dy=0' }],
  ['dx + dy', { op: 'evaluate', expr: 'dx+dy' }],
  ['sin(x)=1/2, 0<=x<=2pi', { op: 'solve', expr: 'sin(x)=1/2, 0 <= x <= 2*pi' }],
  ['2x+y=5, x-y=1', { op: 'solve', expr: '2*x+y=5, x-y=1' }],
  ['derivar(x², x)', { op: 'diff', expr: 'x^2', var: 'x' }],
  ['contar(C, 10, 3)', { op: 'comb', sub: 'count', expr: 'C', n: '10', r: '3' }],
  ['solve(x+y=3, x-y=1, x, y)', { op: 'solve', expr: 'x+y=3, x-y=1', var: 'x, y' }],
])('%s', (text, request, names = []) => {
  expect(
    requestFromText(
      text,
      names.map((name) => ({ name, params: name === 'a' ? [] : ['x'], body: '' })),
    ),
  ).toEqual(request)
})

test('what has two meanings is refused with both', () => {
  expect(requestFromText('derivar(x+1)^2').invalid).toContain('derivar((x+1)^2) o (derivar(x+1))^2')
  expect(requestFromText('log(2,5)').invalid).toContain('log(2.5) o log(2; 5)')
})
