/*
 * Checks which lines count as one counting operation and what is answered to them. There are three
 * outcomes, and `compute` tells them apart by type: an answer object, the message of a refusal as
 * a string, and null for a line that is left to others. Each table below covers one of these
 * outcomes.
 */
import { expect, test } from 'vitest'
import { answerCount } from './detect.ts'

/**
 * The scope is empty unless a case defines names, so letters stay letters by default.
 */
function compute(latex: string, scope: Record<string, string> = {}) {
  try {
    return answerCount(latex, scope)?.answer ?? null
  } catch (error) {
    return (error as Error).message
  }
}

// Nested counts are worked out from the inside: C_{4,2} = 6, and C_{6,2} = 15. In CR_{n+1,3} the
// top is (n+1) + 3 − 1 = n+3, already simplified.
test.each([
  ['C_{5,2}', '10'],
  ['\\binom52', '10'],
  ['\\binom{3}{5}', '0'],
  ['P_4^{2,1,1}', '12'],
  ['P_3^{0,3}', '1'],
  ['CR_{3,2}=', '6'],
  ['PC_5', '24'],
  ['C_{52,5}', '2598960'],
  ['C_{C_{4,2},2}', '15'],
  ['C_{m,2}', 'm!/((m-2)!*2!)'],
  ['C_{2n,n}', '(2n)!/(n!*n!)'],
  ['CR_{n+1,3}', '(n+3)!/(n!*3!)'],
  ['VR_{n+1,k}', '(n+1)^k'],
  ['P\\left(n,2\\right)', 'n!/(n-2)!'],
  ['C_{\\{a,b,c\\},2}', '{{a,b},{a,c},{b,c}}'],
  ['V_{\\{a,b,c\\},2}', '{{a,b},{b,a},{a,c},{c,a},{b,c},{c,b}}'],
  ['P_{3}^{\\{a,a,b\\}}', '{{a,a,b},{a,b,a},{b,a,a}}'],
  ['PC_{\\{1,2,3\\}}', '{{1,2,3},{1,3,2}}'],
])('%s is %s', (latex, text) => {
  expect(compute(latex)).toMatchObject({ text })
})

test.each([
  ['C_{3,5}', {}, /¿Querías combinaciones con repetición CR\(3, 5\)\?$/],
  ['P_5^{2,2}', {}, /deben sumar n: 2 \+ 2 = 4 ≠ 5\.$/],
  ['C_{m,2}', { m: '2.5' }, /^m: la variable m vale 2.5/],
  ['C_{\\frac72,2}', {}, /^m tiene que ser un número entero \(vale 7\/2\)\.$/],
  ['2\\cdot C_{\\{a,b\\},1}', {}, /con la operación sola en la línea/],
  [`P_{31}^{\\{${Array.from({ length: 31 }, (_, i) => i)}\\}}`, {}, /^Para listar, como mucho 30/],
])('%s with %o is refused', (latex, scope, message) => {
  expect(compute(latex, scope)).toEqual(expect.stringMatching(message))
})

// A name the user has defined goes before the notation: with C_1 or P in the scope, the same
// letters are no longer a count.
test.each([
  ['C\\left(5,2\\right)', {}], // the numeric engine computes calls
  ['2+C_{5,2}', {}],
  ['C_1', { C_1: '3' }],
  ['P\\left(x+1\\right)', { P: '3' }],
])('%s with %o is no counting line', (latex, scope) => {
  expect(compute(latex, scope)).toBeNull()
})

test('a variable takes the place of its letter', () => {
  expect(compute('C_{m,2}', { m: '5' })).toMatchObject({ text: '10' })
})

// Ten digits in four places give 10⁴ groupings. Only 200 are written out, but `store` keeps the
// full count.
test('a long list is cut, and says so', () => {
  const listed = compute('VR_{\\{0,1,2,3,4,5,6,7,8,9\\},4}')
  expect(listed).toMatchObject({
    store: '10000',
    warnings: ['Se muestran las primeras 200 de 10\u2009000 agrupaciones.'],
    latex: expect.stringMatching(/,\\ \\ldots\\end\{array\}\\right\\\}\\;\\text\{\(\}10\\,000/),
  })
})
