import { expect, test } from 'vitest'
import { keypadText } from './graph-parts.ts'

test.each([
  ['a', 'sin(', 'a sin('],
  ['x', 'mod', 'x mod'],
  ['sen x', 'pi', 'sen xpi'], // of both, and not π sen x
  ['x', '!', 'x!'],
  ['a', 'x', 'ax'],
  ['2', 'sin(', '2sin('],
])('%s, then the key of %s: %s', (value, ascii, line) => {
  const field = { value, selectionStart: value.length } as HTMLInputElement
  expect(value + keypadText({ id: 'text', ascii, shift: false, alpha: false }, field)).toBe(line)
})
