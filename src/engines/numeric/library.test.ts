/*
 * Checks that typed text cannot reach the library's own machinery, while program code that holds
 * the instance still can.
 */
import { expect, test } from 'vitest'
import NumericEngine from './engine.ts'
import { readFormula } from './formula.ts'
import { mathNumber } from './library.ts'

const forbidden = [
  'import({sin: 1})',
  'config({number: "BigNumber"})',
  'createUnit("foo")',
  'evaluate("1+1")',
  'parse("x")',
  'compile("1")',
  'parser()',
  'resolve("x")',
  'reviver("a", 1)',
  'simplify("x+x")',
  'derivative("x^2", "x")',
  'rationalize("x")',
  'help("sin")',
  'tvTrig("import", 1, "rad")',
  'tvAtrig("evaluate", "1+1", "rad")',
  'sin.constructor("return 1")',
  '[1, 2].map(f)',
  '"a"["constructor"]',
  '(2 i)["re"]',
  '{a: 1}',
  'constructor',
  '__proto__',
  'hasOwnProperty("sin")',
]

test.each(forbidden)('no text reaches %s', async (text) => {
  const answer = await new NumericEngine().evaluate(text, { scope: { f: '1' } })
  expect(answer.ok).toBe(false)
  const formula = readFormula(text, ['x'])
  // Reading may succeed, as long as the resulting function has no value.
  if (formula.ok) expect(formula.fn(1)).toBeNaN()
  expect(() => mathNumber.evaluate(text)).toThrow()
})

test('an index that is a text reads no property', () => {
  // The parser sees only a symbol as the index here, so the refusal has to come at evaluation,
  // when `name` turns out to be a string.
  expect(() =>
    mathNumber.evaluate(
      'z[name]',
      new Map<string, unknown>([
        ['z', mathNumber.complex(1, 2)],
        ['name', 're'],
      ]),
    ),
  ).toThrow()
})

test('the library stays whole for the program', () => {
  expect(mathNumber.derivative('x^2', 'x').toString()).toBe('2 * x')
  // The terms are 0 + 1 + 10 + 2: indices count from 1, so the slice is [2, 3] and its first
  // element 2.
  expect(mathNumber.evaluate('sen(0) + ln(e) + nCr(5, 2) + [1, 2, 3][2:3][1]')).toBe(13)
})
