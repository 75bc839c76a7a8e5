import { expect, test } from 'vitest'
import {
  buildCasRequest,
  casCommandWords,
  casTextToPlain,
  cleanMathFieldAscii,
  groupChainedPowers,
  normalizeCasResult,
  normalizeCasText,
  parseCasCommand,
  parseDefinition,
} from './command-bridge.ts'

test.each<[string, object | null]>([
  ['derivar(sin(x)^2, x)', { op: 'diff', expr: 'sin(x)^2', var: 'x' }],
  ['diff(x^3, x, 2)', { op: 'diff', expr: 'x^3', var: 'x', order: 2 }],
  [
    'integral(f(x, 1), x, 0, [1, 2])',
    { op: 'integrate', expr: 'f(x, 1)', var: 'x', lower: '0', upper: '[1, 2]' },
  ],
  ['solve(x+y=3, x-y=1, x, y)', { op: 'solve', expr: 'x+y=3, x-y=1', var: 'x, y' }],
  ['solve(x+y=3, x-y=1, [x, y])', { op: 'solve', expr: 'x+y=3, x-y=1', var: 'x, y' }],
  ['solve(x^2=4)', { op: 'solve', expr: 'x^2=4' }],
  ['solve(A, b)', { op: 'evaluate', expr: 'resolver(A, b)' }],
  ['solve([[1,2],[3,4]], [5,6])', { op: 'evaluate', expr: 'resolver([[1,2],[3,4]], [5,6])' }],
  ['solve(V^2-4, V)', { op: 'solve', expr: 'V^2-4', var: 'V' }], // V is an unknown, not a matrix
  ['csolve(A, b)', { op: 'solve', domain: 'complex', expr: 'A', var: 'b' }],
  ['limit(1/x, x, 0+)', { op: 'limit', expr: '1/x', var: 'x', point: '0', dir: '+' }],
  ['limite(1/x, x, 0, +-)', { op: 'limit', expr: '1/x', var: 'x', point: '0', dir: '+-' }],
  ["edo(y' = y, y(0) = 1)", { op: 'dsolve', expr: "y' = y, y(0) = 1" }],
  ['mcd(12, 18)', { op: 'gcd', expr: '12, 18' }],
  ['ztrans(n, n)', { op: 'transform', kind: 'z', expr: 'n', var: 'n' }],
  ['factor(x^2-1, x)', { op: 'factor', expr: 'x^2-1' }],
  // Nothing that was typed may be lost in silence: these are evaluated whole.
  ['diff(x^2*y, x, y)', null],
  ['integrate(x*y, x, 0, 1, y, 0, 1)', null],
  ['factor()', null],
  ['Diff(x)', null],
  ['toString(x)', null],
  ['diff(x)(2)', null],
])('%s', (text, request) => {
  expect(parseCasCommand(text)).toEqual(request)
})

test('there are 87 command words, and each starts a command', () => {
  expect(new Set(casCommandWords).size).toBe(87)
  for (const word of casCommandWords) expect(parseCasCommand(`${word}(x, x)`), word).not.toBeNull()
})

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

// The left column is what the formula field really exports.
test.each([
  ['D e f i n e f(x)=x^2', 'Define f(x)=x^2'],
  ['s i n(x)', 'sin(x)'],
  ['f^(′′)(x)+y^′', "f''(x)+y'"],
  ['x^2y+x^ab', 'x^2*y+x^a*b'],
  ['x^pi', 'x^pi'],
  ['sin ^2x', 'sin ^2 x'],
  ['2^3^2', '(2^3)^2'],
  ['diff(x^2/(x, 1))', 'diff(x^2/(x),1)'],
  ['"TVSYM0" +2', 'TVSYM0 +2'],
])('field text %s is %s', (ascii, text) => {
  expect(cleanMathFieldAscii(ascii)).toBe(text)
})

test('a power that is raised again keeps its function and leaves its factor', () => {
  expect(groupChainedPowers('2sin(x)^2^3')).toBe('2(sin(x)^2)^3')
  expect(groupChainedPowers('x1^2^3')).toBe('(x1^2)^3')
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
