import { expect, test } from 'vitest'
import { compileTree } from './compile.ts'
import NumericEngine from './engine.ts'
import { mathNumber } from './library.ts'
import { preprocess } from './preprocess.ts'

const compile = (text: string, variables = ['x']) =>
  compileTree(mathNumber.parse(preprocess(text, { vars: variables })), variables)

test.each([
  ['sqrt(x)', 4, 2],
  ['sqrt(x)', -4, Number.NaN],
  ['sqrt(x)^2', -4, -4], // complex on the way, real at the end
  ['re(e^(i x))', Math.PI, -1],
  ['det([[x,1],[1,x]])', 3, 8],
  ['ln(x)+log(x)', Math.E, 2], // a formula's log is natural
  ['x<0 ? -x : x^2', -3, 3],
  ['(x>1)*x', 3, 3],
  ['x mod 3', -1, 2],
  ['x!', 4, 24],
  ['tan(x)', Math.PI / 2, Number.NaN], // 1.6e16 in doubles
  ['sin(x)', Math.PI, 0],
  ['sin(x)', 1e-20, 1e-20],
  ['sin(x°)', 90, 1],
  ['x > 1', 3, Number.NaN], // true is no height
])('%s at %d is %d', (text, x, expected) => {
  const value = compile(text)(x)
  if (Number.isNaN(expected)) expect(value).toBeNaN()
  else expect(value).toBeCloseTo(expected, 12)
})

test('variables are given in their order', () => {
  expect(compile('x^y', ['y', 'x'])(3, 2)).toBe(8)
  expect(compile('xyz', ['x', 'y', 'z'])(2, 3, 4)).toBe(24)
})

test('the engine compiles in an angle unit, with a decimal logarithm', async () => {
  const compiled = await new NumericEngine().compile('sin(x)+log(x)', ['x'], { angle: 'deg' })
  expect(compiled.ok && compiled.fn(90)).toBeCloseTo(1 + Math.log10(90), 12)
})
