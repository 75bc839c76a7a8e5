/*
 * Checks that recurrences in several notations are read and give the expected terms, that the
 * request carries the same reading, and that others are refused with a sentence.
 */
import { expect, test } from 'vitest'
import { iterateRecurrence, readRecurrence } from './recurrence.ts'

// The terms run from the first given index to 5, so the lists differ in length: a(3) = 6 leaves
// only a(3), a(4) and a(5).
test.each([
  ['a(n) = a(n-1) + a(n-2) + a( n - 3 )', 'a(1)=1, a(2)=1, a(3)=2', [1, 1, 2, 4, 7]],
  ['a(n+2) = a(n+1) + a(n) + n', 'a(0)=0, a(1)=1', [0, 1, 1, 3, 6, 12]],
  ['n a(n-1)', 'a(0)=1', [1, 1, 2, 6, 24, 120]],
  ['a_{n+1} = 3a_n − 2', 'a_0 = 2', [2, 4, 10, 28, 82, 244]],
  ['aₙ₊₂ = aₙ₊₁ + aₙ', 'a₀ = 0; a₁ = 1', [0, 1, 1, 2, 3, 5]],
  ['a_n = n·a_(n-1)', 'a_(3) = 6', [6, 24, 120]],
  ['C(n) = 1,5C(n−1) + 1', 'C(0) = 2', [2, 4, 7, 11.5, 18.25, 28.375]],
  ['xₙ₊₁ = (xₙ + 9/xₙ)/2', 'x₄ = 9', [9, 5]],
  ['a(n) = 0,5a(n-1) + a(n-2)', 'a(3)=1,5, a(4)=2', [1.5, 2, 2.5]],
])('%s from %s', (text, ics, terms) => {
  expect(iterateRecurrence(readRecurrence(text, ics), 5).map(({ a }) => a)).toEqual(terms)
})

test('the engine gets what the page has read', () => {
  expect(readRecurrence('0,5a(n-1)', 'a(1)=1,5').request).toEqual({
    expr: 'a(n) = 0.5*a(n-1)',
    ics: 'a(1)=1.5',
  })
})

test.each([
  ['a(n) = a(n-4)', 'a(1)=1', 'Usa solo'],
  ['a(n+1) = a(n+1) + 1', 'a(1)=1', 'Usa solo'],
  ['aₙ₊₁ − aₙ = 2', 'a₁ = 1', 'Despeja'],
  ['a(n) = a(n-1)', '', 'condiciones iniciales'],
])('%s from "%s" is refused', (text, ics, said) => {
  expect(() => readRecurrence(text, ics)).toThrow(said)
})
