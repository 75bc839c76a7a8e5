import { expect, test } from 'vitest'
import { compileInVariable, normalizeMathText, normalizeRoots, parseNumberText } from './math-text.ts'

test.each([
  ['sen(θ)·π', 'sin(x)*pi'],
  ['2sen(x) − 3tg(x)', '2sin(x) - 3tan(x)'], // a number before a function's name
  ['senh(arctg(x))', 'sinh(atan(x))'],
  ['sense + tgx + xsen', 'sense + tgx + xsen'],
])('typed mathematics: %s', (typed, text) => {
  expect(normalizeMathText(typed)).toBe(text)
})

test.each([
  ['√2', 'sqrt(2)'],
  ['√1.5x', 'sqrt(1.5)x'],
  ['√x^2', 'sqrt(x)^2'],
  ['√ (x+1)/2', 'sqrt(x+1)/2'],
  ['√π/2', 'sqrt(pi)/2'],
  ['√sen(2(x+1))^2', 'sqrt(sin(2(x+1)))^2'],
  ['√log10(x)', 'sqrt(log10(x))'],
  ['√x(x+1)', 'sqrt(x)(x+1)'], // a product, not a call
  ['√π(x+1)', 'sqrt(pi)(x+1)'],
  ['√√16', 'sqrt(sqrt(16))'],
  ['√(1+√x)', 'sqrt(1+sqrt(x))'],
  ['√', 'sqrt'], // still being written
])('roots: %s', (typed, text) => {
  expect(normalizeRoots(typed)).toBe(text)
})

test.each([
  ['1,5', 1.5],
  [' −2e3 ', -2000],
  ['pi/2', Math.PI / 2],
  ['2sen(π/6)', 1],
  ['log(1000) + ln(e)', 4], // log is decimal, as in the calculator
  ['x+1', null],
  ['1/0', null],
  ['1..2', null],
  ['', null],
])('a typed number: "%s"', (typed, value) => {
  const read = parseNumberText(typed)
  if (value === null) expect(read).toBeNull()
  else expect(read).toBeCloseTo(value, 14)
})

test('a function of one variable names the letter that is too much', () => {
  expect(compileInVariable('t^2 + a')).toEqual({
    ok: false,
    error: 'Sobra la letra «a»: usa solo x.',
  })
  const square = compileInVariable('t^2', 't')
  expect(square.ok && square.fn(3)).toBe(9)
  expect(compileInVariable('2)').ok).toBe(false)
  const logarithms = compileInVariable('log(x, 2) + log(max(x, 1)) + log x')
  expect(logarithms.ok && logarithms.fn(100)).toBeCloseTo(Math.log2(100) + 4, 14)
})
