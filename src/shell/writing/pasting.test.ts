import { expect, test } from 'vitest'
import { inOneLine } from './pasting.ts'

test.each([
  ['1,5\t2\r\n3\t-4,5\r\n', '1,5, 2; 3, -4,5'],
  ['100\n220\n4,7k', '100; 220; 4,7k'],
  ['x^2 +\n3x', 'x^2 +\n3x'],
  ['2x\n+ 3', '2x\n+ 3'],
])('%j is pasted as %j', (text, line) => expect(inOneLine(text)).toBe(line))
