/*
 * Checks when a typed text counts as the number shown, to the digits shown.
 */
import { expect, test, vi } from 'vitest'
import { isSameNumber, prepareToRead } from './same-number.ts'

test.each([
  ['2/3', '0.666667', true],
  ['7+2', '9', true],
  ['0,50', '0.5', true],
  ['√2', '1,414214', true],
  ['1,23456789', '1.234568', true],
  ['100.4', '100', false], // the app has brought it into its limits
  ['7+2', '7', false],
  ['x+1', '1', false],
  ['', '0', false],
])('«%s» stays where the app shows %s: %s', async (written, shown, stays) => {
  // 1+1 is no numeral, so it starts the import of the reader that 2/3 needs; until that arrives,
  // such texts compare as false.
  prepareToRead('1+1')
  await vi.waitFor(() => expect(isSameNumber('1+1', '2')).toBe(true), 100_000)
  expect(isSameNumber(written, shown)).toBe(stays)
})
