/*
 * Runs a small form from saved or loaded texts through its field readers to the values for the
 * engine, and checks the refusals and notes on the way. The readers of integrands, pieces and
 * sides are also called alone.
 */
import { expect, test } from 'vitest'
import { createFormRecord } from './form-record.ts'
import { asBound, asFormula, asIntegrand, asList, asPieces, asSide } from './reading.ts'

/**
 * Saved texts go by key, but `load` takes them in this order.
 */
const LIMIT = {
  id: 'limit',
  fields: [
    { key: 'expr', label: 'f(x) =', def: '(x^2-4)/(x-2)', w: 'f', read: asFormula('x') },
    { key: 'point', label: 'x →', def: '2', w: 's', read: asBound },
    {
      key: 'dir',
      label: 'lado',
      options: [
        ['+-', 'los dos lados'],
        ['+', 'por la derecha'],
      ],
    },
    { key: 'h', label: 'h', w: 's', when: ({ dir }) => dir === '+' },
  ],
} satisfies Parameters<typeof createFormRecord>[0]

test('the texts are read by their fields; a hidden one gives nothing, and a refused one no values', () => {
  // 'gone' is no option, so dir falls back to '+-'; that hides h, whose saved 7 then gives an
  // empty value.
  const form = createFormRecord(LIMIT, { limit: { expr: 'sen 2x', point: '-oo', dir: 'gone', h: '7' } })
  const refused: [string, number, string[]][] = []
  const read = () => form.read((...fault) => refused.push(fault))
  expect(read()?.values).toEqual({ expr: 'sin(2*x)', point: '-oo', dir: '+-', h: '' })
  form.load(['x+', '0', '+'])
  expect(read()).toBeUndefined()
  // Reading stops at the first field that throws, here the one at index 0.
  expect(refused).toEqual([[expect.any(String), 0, []]])
  // Beside 2,5 the point of 1.500 parts thousands; that of an example is a decimal one.
  form.load(['x/1.25', '1.125', '+-'])
  form.state.expr = '2,5x'
  expect(read()?.values).toMatchObject({ expr: '2.5*x', point: '1.125' })
  // No longer the example's text, so it counts as typed and is read together with 2,5.
  form.state.point = '1.500'
  expect(read()).toMatchObject({ values: { point: '1500' }, notes: [expect.stringContaining('1500')] })
})

test.each(['x*e^x', '∫ x e^x dx', 'x·e^x·dx', 'x e^x dx ', 'x*e^xdx'])('the integrand %s', (typed) => {
  expect(asIntegrand(typed, '')).toBe('x*e^x')
})

// A bare dx leaves 1 as the numerator. With dθ the text becomes F(θ) = sen²θ, and its θ is then
// renamed x.
test.each([
  ['dx/(x² + 4)', '1/(x^2 + 4)'],
  ['2x dx/(x² + 1)', '2*x/(x^2 + 1)'],
  ['∫ sen²θ dθ', 'sin(x)^2'],
  ['v(t) = 2,5t', '2.5*x'],
])('the integrand %s is one of x', (typed, sent) => {
  expect(asIntegrand(typed, '')).toBe(sent)
})

// Rows without a third entry must pass. In the last one the 30 is refused by the formula's own
// reader, before the point is looked at.
test.each([
  ['sen x/x', '90', '¿90° o'],
  ['sen x/x', '90°'],
  ['sen x/x', '90.0'],
  ['sen 2x', '90', '¿90° o'],
  ['cos²(x/2)', '90', '¿90° o'],
  ['sen(πx/12)', '90'],
  ['x cos 30', '2', '¿30° o'],
])('%s at %s may have lost a °', (expr, point, asked?: string) => {
  const refused: string[] = []
  createFormRecord(LIMIT, { limit: { expr, point } }).read((message) => refused.push(message))
  expect(refused).toEqual(asked ? [expect.stringContaining(asked)] : [])
})

test('a function with a letter of its own is one of x, and a note says so', () => {
  const form = createFormRecord(LIMIT, { limit: { expr: 'C(q) = 5q + 100', point: '2' } })
  expect(form.read(() => {})).toMatchObject({
    values: { expr: '5*x + 100' },
    notes: ['En la respuesta, x es q.'],
  })
  form.state.expr = 'C(x) = 5x + 100'
  expect(form.read(() => {})?.notes).toEqual([])
})

// The brace alone is enough, as the third row has no condition.
test.each(['{x<1: x^2+1; x>=1: 3-x}', 'x^2+1 si x<1; 3-x si x>=1', '{x^2+1; 3-x}'])(
  'who writes the pieces as %s is told where their ends go',
  (typed) => {
    expect(() => asPieces(typed, '')).toThrow('«empalmes»')
  },
)

test('a semicolon in brackets parts no pieces', () => {
  expect(asPieces('max(x; 1); 3-x', '')).toBe('max(x, 1); 3 - x')
})

// Case is ignored, and the entries are joined again with '; '.
test.each([
  ['≥', 'R'],
  ['der; >=; derecha', 'R; R; R'],
  ['izq; ≤; <=; Izquierda', 'L; L; L; L'],
])('the sides %s', (typed, sides) => {
  expect(asList(asSide)(typed, '')).toBe(sides)
})

// The whole entry must match, so two sides without a semicolon are refused.
test.each(['>', 'centro', 'izq der', '1'])('%s is no side of a joint', (typed) => {
  expect(() => asSide(typed, '')).toThrow(`«${typed}» no es un lado`)
})
