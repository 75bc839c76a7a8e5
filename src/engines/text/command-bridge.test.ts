import { expect, test } from 'vitest'
import {
  buildCasRequest,
  casTextToPlain,
  normalizeCasResult,
  normalizeCasText,
  parseDefinition,
} from './command-bridge.ts'

test.each([
  ['|x-1|+|y|', 'Abs(x-1)+Abs(y)'],
  ['||x|-1|', 'Abs(Abs(x)-1)'],
  ['log_2(8)', 'log(8, 2)'],
  ['log_(a+1)(x(x+1))', 'log(x(x+1), a+1)'],
  ['root(3)(root(2)(64))', 'root(root(64, 2), 3)'],
  ['πr²', 'pi r^2'],
  ['2θ·x³y', '2 theta*x^3*y'],
  ['√2x−√(x+1)', 'sqrt(2)x-sqrt(x+1)'],
  ['x xx y', 'x*y'],
  ['f″(x) ≤ ∞', "f''(x) <= oo"],
])('%s is cleaned to %s', (typed, text) => {
  expect(normalizeCasText(typed)).toBe(text)
})

test.each([
  ['log(x)+log(Abs(E*x))', 'ln(x)+ln(abs(e*x))'], // the calculator's own log is decimal
  ['ceiling(x)**2 + I*oo', 'ceil(x)^2 + i*Infinity'],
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
  ['DEFINIR g(t) = t = 2', { name: 'g', params: ['t'], body: 't = 2' }],
  ['a = 5', null],
  ['f(2) := 3', null],
  ['define a == 5', null],
])('definition %s', (text, definition) => {
  expect(parseDefinition(text)).toEqual(definition)
})

test('requests leave out what says nothing', () => {
  const fields = { expr: 'π·x', var: 'x', lower: '', upper: null, order: Number.NaN, point: ['√2', '0'] }
  expect(buildCasRequest('limit', fields)).toEqual({
    op: 'limit',
    expr: 'pi*x',
    var: 'x',
    point: ['sqrt(2)', '0'],
  })
})

test('answers become records that callers can rely on', () => {
  expect(normalizeCasResult('{"ok":true}')).toEqual({
    ok: true,
    text: '',
    latex: '',
    steps: [],
    warnings: [],
  })
  const answer = {
    ok: true,
    text: 5,
    numeric: false,
    steps: [{ title: 'a', why: '' }, 'no'],
    warnings: ['w', null, ''],
    plot: {},
  }
  expect(normalizeCasResult(answer)).toEqual({
    ok: true,
    text: '5',
    latex: '',
    numeric: undefined, // false means that there is no decimal value
    steps: [{ title: 'a', latex: '' }],
    warnings: ['w'],
    plot: {},
  })
  const failed = { ok: false, error: 'No existe.', steps: [{ title: 'a' }], warnings: ['w'] }
  expect(normalizeCasResult(failed)).toEqual({ ok: false, error: 'No existe.', steps: [], warnings: ['w'] })
  expect(normalizeCasResult('{"ok":')).toMatchObject({
    ok: false,
    error: 'Respuesta inválida del motor CAS.',
  })
  expect(normalizeCasResult(null)).toMatchObject({ ok: false, error: 'Respuesta vacía del motor CAS.' })
})

test('a small number as the tables show it keeps the sign of its power', () => {
  expect(normalizeCasText('−1.5×10⁻⁷')).toBe('-1.5*10^-7')
})
