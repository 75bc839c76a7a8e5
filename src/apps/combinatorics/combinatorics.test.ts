import { expect, test } from 'vitest'
import { countAndList } from './calculate/count.ts'
import { parseCustomElements } from './elements.ts'
import { PATTERNS } from './patterns.ts'
import { combinatoricsSchema } from './state.ts'

const count = (fields: object) => countAndList(combinatoricsSchema.restore(fields))

test('a word is listed with its own letters, and repetitions must match the elements', () => {
  const { count: result, listing } = count({ type: 'PR', word: 'MISSISSIPPI' })
  expect([result.value, listing.cases[0]]).toEqual([34650n, [...'MIIIISSSSPP']])
  expect(() => count({ type: 'PR' })).toThrow('Has elegido 5 elementos pero escribiste 4 repeticiones')
})

test('long cases are few', () => {
  expect(count({ type: 'cat', n: '5000' }).listing.cases.length).toBeLessThan(200)
  expect(count({ type: 'cat', n: '3' }).listing.cases).toEqual([
    '((()))',
    '(()())',
    '(())()',
    '()(())',
    '()()()',
  ])
})

test.each([
  ['a, b; b, c', ['a', 'b', 'c']],
  ['sol luna', ['sol', 'luna']],
  ['🍎🌶️👍🏽', ['🍎', '🌶️', '👍🏽']],
])('the elements of %s', (text, elements) => {
  expect(parseCustomElements(text)).toEqual(elements)
})

test.each([
  ['hockey', 5, 2, '= 1 + 2 + 3 + 4 = \\binom{5}{2} = 10'],
  ['fib', 6, 5, '1 + 10 + 36 + 56 + 35 + 6 = 144 = F_{12}'],
  ['fib', 30, 30, '= 2504730781961 = F_{61}'],
  ['mod', 4, 2, '\\equiv 0 \\pmod{2};\\quad 29'],
] as const)('%s at (%d, %d)', (pattern, n, k, part) => {
  expect(PATTERNS[pattern].identity({ rows: 10, n, k, mod: 2 })).toContain(part)
})
