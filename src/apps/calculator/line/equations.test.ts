/*
 * Checks which letters of a formula count as names, and which, behind a number or bracket, as
 * units.
 */
import { expect, test } from 'vitest'
import { lettersApart } from './equations.ts'

test.each([
  ['(b h)/(2)', 'b h'],
  ['((B+b) h)/2', 'B b h'],
  ['CF+CV', 'CF CV'],
  ['2 kg c^2', 'c'],
  ['3 km + 20 m', ''],
  ['(2+3) km', ''],
])('%s: the letters are «%s», and the others units', (formula, letters) => {
  expect(lettersApart(formula).join(' ')).toBe(letters)
})
