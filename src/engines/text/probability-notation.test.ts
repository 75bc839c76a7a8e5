/*
 * Checks which LaTeX counts as speaking of events or distributions, first with no names defined,
 * then with one that the user owns.
 */
import { expect, test } from 'vitest'
import { isProbabilityNotation } from './probability-notation.ts'

test.each([
  ['P\\left(A\\right)', true],
  ['P\\left(A\\mid B\\right)', true],
  ['P(X<2)', true],
  ['1-P\\left(A\\cup B\\right)', true],
  ['X\\sim\\mathcal{N}\\left(0,1\\right)', true],
  ['\\operatorname{Po}\\left(3\\right)', true],
  ['B\\left(10;0.5\\right)', true],
  // Permutations, functions and matrices of the user's, and a chi that is a letter.
  ['P\\left(5\\right)', false],
  ['P\\left(n\\right)=120', false],
  ['P\\left(x\\right)=x^2-1', false],
  ['\\operatorname{P}_{5}', false],
  ['M\\left(1,2\\right)', false],
  ['\\chi+1', false],
])('%s speaks of probabilities: %s', (latex, expected) => {
  expect(isProbabilityNotation(latex, [])).toBe(expected)
})

test('a name that the user has defined is the user’s', () => {
  // The pattern for B matches (10,2) and captures B; as B is in the list, that match is dropped,
  // and no other pattern fits.
  expect(isProbabilityNotation('B\\left(10,2\\right)', ['B'])).toBe(false)
})
