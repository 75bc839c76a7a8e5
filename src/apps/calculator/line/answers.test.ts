import { expect, test } from 'vitest'
import type { CalcModes } from '../modes.ts'
import { plainAnswer, symbolicEntry } from './answers.ts'

const answer = (text: string, numeric?: string) => ({
  ok: true as const,
  text,
  latex: text,
  ...(numeric && { numeric }),
})
const fix2: CalcModes = { angle: 'rad', mode: 'exact', notation: 'fix', digits: 2 }

test.each([
  // Fixed notation counts decimals, not digits: 123.456 is no 120.
  [answer('15432/125', '123.456'), 'exact', { text: '15432/125', numeric: '123.46', approx: false }],
  [
    answer('15432/125', '123.456'),
    'decimal',
    { text: '123.46', numeric: '', approx: true, store: '15432/125' },
  ],
  [answer('sqrt(2)*I', '1.41421356237i'), 'decimal', { text: '1.41i', approx: true }],
  [answer('{-sqrt(2), sqrt(2)}', '-1.41421356237, 1.41421356237'), 'decimal', { text: '-1.41, 1.41' }],
  [answer('6', '6'), 'decimal', { text: '6.00', approx: false }],
  [answer('x^2/2'), 'decimal', { text: 'x^2/2', numeric: '', approx: false }],
] as const)('%o in %s mode, with two decimals', (result, mode, expected) => {
  expect(symbolicEntry(result, mode, fix2)).toMatchObject(expected)
})

test.each([
  [answer('{2}', '2'), '2'],
  [answer('{-sqrt(2), sqrt(2)}', '-1.41, 1.41'), '[-sqrt(2), sqrt(2)]'],
  [{ ...answer('{1.16730397826}'), precise: '{1.167303978261419}' }, '1.167303978261419'],
  [answer('Matrix([[1, 2, 3]])'), '[1, 2, 3]'],
  [answer('Matrix([[-2, e], [3/2, -1/2]])'), '[[-2, e], [3/2, -1/2]]'],
  [answer('Integral(exp(-x^2), (x, 0, 1))', '0.746824132812'), '0.746824132812'],
  [answer('{x = 2, y = 1}'), '{x = 2, y = 1}'],
])('after %o, ans is %s', (result, ans) => {
  expect(plainAnswer(result)).toBe(ans)
})
