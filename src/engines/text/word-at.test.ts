import { expect, test } from 'vitest'
import '../tree/words.ts'
import { wordAt } from './word-at.ts'

test.each([
  ['sen(2x)', ['sen', '2', 'x']],
  ['3,5x^2+1.234,5y', ['3,5', 'x', '2', '1.234,5', 'y']],
  ['3x1+2x_2', ['3', 'x1', '2', 'x_2']],
  ['2πx+1e5', ['2', 'πx', '1e5']],
  ['4k7+10', ['4k7', '10']],
  ['1F3A', ['1F3A']],
  ['C(10,3)+sen(0,5)+20(1,5)', ['C', '10', '3', 'sen', '0,5', '20', '1,5']],
  ['{1,22,3}+(2,5; 3)', ['1', '22', '3', '2,5', '3']],
  ['2H2O', ['2', 'H2O']],
  ['(2,3)', ['2', '3']],
  ['A = (2,3), (14,5)', ['A', '2', '3', '14', '5']],
  ['5-(1,5)+(2,5)x', ['5', '1,5', '2,5', 'x']],
  ['=(2,5)', ['2,5']],
  ['{1..12}+.5', ['1', '12', '.5']],
  ['2. p', ['2', 'p']],
])('a double click takes of %s one of %o', (text, words) => {
  const taken = Array.from(text, (_, at) => wordAt(text, at)).filter((word) => word !== undefined)
  expect([...new Map(taken.map((word) => [word.index, word[0]])).values()]).toEqual(words)
})

test.each([
  ['(2,3)+2(1,4)', ['2', '3', '2', '1', '4']],
  ['2,3', ['2', '3']],
  ['2,5; 3', ['2,5', '3']],
  ['sen(0,5)', ['sen', '0,5']],
])('and of %s, where points are written, one of %o', (text, words) => {
  const taken = Array.from(text, (_, at) => wordAt(text, at, true)).filter((word) => word !== undefined)
  expect([...new Map(taken.map((word) => [word.index, word[0]])).values()]).toEqual(words)
})
