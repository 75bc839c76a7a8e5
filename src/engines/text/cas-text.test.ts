import { expect, test } from 'vitest'
import { decimalBeside } from './cas-text.ts'

test.each([
  ['5/2', '2.5', '= 2.5'],
  ['{-5/2, 5/2}', '2.5, -2.5', '= 2.5, -2.5'],
  ['1/3', '0.333333333333', '≈ 0.333333333333'],
  ['sqrt(2)', '1.41421356237', '≈ 1.41421356237'],
  ['4', '4', undefined],
])('beside %s stands %s as %s', (text, numeric, shown) => {
  expect(decimalBeside({ text, numeric })).toBe(shown)
})
