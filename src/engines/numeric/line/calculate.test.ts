/*
 * Checks whole lines of text through the numeric engine, from what is typed to the answer or the
 * error. The tables cover hyperbolic functions far from zero, inputs too large to compute, and
 * commas that may be decimal marks or separators.
 */
import { expect, test } from 'vitest'
import NumericEngine from '../engine.ts'

/**
 * A new engine for each line, so no case sees what another one defined.
 */
const evaluate = (text: string) => new NumericEngine().evaluate(text)

/** Values from mpmath. The large ones would never end if they went through the library's series. */
test.each([
  ['sinh(-3)', '-10.0178749274'],
  ['cosh(-3)', '10.0676619958'],
  ['tanh(-3)', '-0.995054753687'],
  ['coth(3)', '1.00496982331'],
  ['sech(-3)', '0.0993279274194'],
  ['csch(-3)', '-0.0998215696688'],
  ['tanh(1000000)', '1'],
  ['coth(-10^9)', '-1'],
  ['ln(cosh(10^6))', '999999.306853'],
  ['[3,4]!', '[6, 24]'],
])('%s is %s', async (text, value) => {
  expect(await evaluate(text)).toMatchObject({ ok: true, text: value })
})

test.each([
  'cosh(10^6)',
  'cosh(1e300)+1',
  '[10^9]!',
  '(10^(10^15))!',
  'asinh(10^(10^6))',
  'lcm(10^(10^6),7)',
])('%s is refused, and at once', async (text) => {
  // Only the refusal is asserted; slowness would show as a test that times out.
  expect(await evaluate(text)).toMatchObject({ ok: false })
})

test.each([
  ['3,5+2,25', '5.75'],
  ['sen(0,5)^2+cos(0,5)^2', '1'],
  ['floor(2,5)', '2'],
  ['max(1,5; 2,5)', '2.5'],
  ['max(1,5, 2,5)', '2.5'],
  ['max(1,2,3)', '3'],
  ['nCr(10,3)', '120'],
  ['log(8; 2)', '3'],
  ['1.234,50+10 000', '11234.5'],
])('commas: %s is %s', async (text, value) => {
  expect(await evaluate(text)).toMatchObject({ ok: true, text: value })
})

// A comma with two possible readings must give an error that names both, not a guess.
test.each([
  ['log(2,5)', '¿2.5, o 2 y 5? Escribe log(2.5) o log(2; 5).'],
  ['round(2,5)', 'Escribe round(2.5) o round(2; 5).'],
  ['log(2,5,10)', '¿5.10, o 5 y 10? Escribe log(2; 5.10) o log(2.5; 10).'],
  ['1,2,3', 'Aquí va un solo valor'],
  ['norm(3,4)', 'un solo argumento'],
  ['ln(2; 5)', 'un solo argumento'],
])('%s has no single reading', async (text, error) => {
  expect(await evaluate(text)).toMatchObject({ error: expect.stringContaining(error) })
})
