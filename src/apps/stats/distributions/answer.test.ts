/*
 * Feeds partial settings through the state schema, which fills in what they omit, and compares the
 * resulting LaTeX or refusal message. The test of computed parameters needs the expression library
 * to be still unloaded when it starts, so the cases before it must not load it.
 */
import { expect, test } from 'vitest'
import { readSums } from '../../../domain/statistics/readers.ts'
import { barPlaces } from '../plot/distribution.ts'
import { statsSchema } from '../state.ts'
import { distributionAnswer } from './answer.ts'

const answerTo = (dist: object) => distributionAnswer(statsSchema.restore({ lists: {}, dist }).dist)

// Blank fields still count: an empty bound is 0, hence P(X ≤ 0) = 0.5, and an empty binomial p
// takes its default. With n = 10 and p = 0.5, P(X < 2) = (1 + 10)/1024 = 0.0107421875.
test.each([
  [{}, 'P(-1.96 \\le X \\le 1.96) = 0.9500042097'],
  [{ mode: 'le', a: '' }, 'P(X \\le 0) = 0.5'],
  [{ mode: 'quantile', p: '0,975' }, 'x = 1.959963985'],
  [{ id: 'binomial', mode: 'lt', a: '2', params: { binomial: { p: '' } } }, 'P(X < 2) = 0.0107421875'],
  [{ id: 'binomial', mode: 'eq', a: '2', params: { binomial: { p: '1/6' } } }, 'P(X = 2) = 0.2907100492'],
  [{ id: 'multinomial', ks: '1 1 1', ps: '1/3, 1/3, 1/3' }, '= 0.2222222222'],
  [{ id: 'multinomial', ps: '0,5; 0,25; 0,25' }, '= 0.1875'],
])('%j gives %s', (settings, latex) => {
  expect(answerTo(settings).latex).toContain(latex)
})

test.each([
  [{ id: 'negbinomial', params: { negbinomial: { p: '1e-300' } } }, 'parámetros tan extremos'],
  [{ id: 'chi2', params: { chi2: { k: '1e12' } } }, 'como mucho 100000000'],
  [{ a: 'x' }, 'Escribe los valores de a (y b).'],
  [{ mode: 'outside', a: '2', b: '1' }, 'hace falta que a ≤ b'],
  [{ mode: 'quantile', p: '1' }, 'estrictamente entre 0 y 1'],
])('%j is refused', (settings, message) => {
  expect(() => answerTo(settings)).toThrow(message)
})

test('a parameter may be computed, once the expression library is here', async () => {
  // Once readable, 15/√9 makes σ = 5 and 100+5 makes a = 105, one σ above μ, so the answer is P(Z
  // ≥ 1).
  const question = { mode: 'ge', a: '100+5', params: { normal: { mu: '100', sigma: '15/√9' } } }
  expect(() => answerTo(question)).toThrow('escribe un número')
  await readSums(() => {})
  expect(answerTo(question).latex).toContain('= 0.1586552539')
})

test('the bars of a wide distribution reach across its peak', () => {
  // The range holds 2081 whole numbers, so at most 600 places must skip some and still end near
  // the upper bound.
  const places = barPlaces([98_960, 101_040])
  expect(places.length).toBeLessThanOrEqual(600)
  expect(places.at(-1)).toBeGreaterThan(101_035)
})
