/*
 * Tests the counting from the form's state to the finished blocks, along with the wizard, the
 * patterns and the parser of custom elements, without building the form. States come from the
 * schema's restore, which fills in what a test leaves out, so several expected numbers rest on
 * those defaults. Listings are generators, and runAtOnce takes them to their end.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import { COUNT_TYPES, type CountTypeId } from '../../domain/counting/count-types.ts'
import { runAtOnce } from '../../engines/slices.ts'
import { textOf } from '../../kit/frames/kit/blocks-text.ts'
import { join } from '../../shell/records/join.ts'
import { countAndList } from './calculate/count.ts'
import { createCounting } from './calculate/counting.ts'
import { caseBlocks, resultBlocks } from './calculate/result.ts'
import { parseCustomElements } from './elements.ts'
import { PATTERNS } from './patterns.ts'
import { combinatoricsSchema } from './state.ts'
import { after } from './wizard.ts'

/**
 * Only the fields that matter to a test are given; the rest are the defaults.
 */
const count = (fields: object) => countAndList(combinatoricsSchema.restore(fields))

test('a word is listed with its own letters, and repetitions must match the elements', () => {
  const { count: result, listing } = count({ type: 'PR', word: 'MISSISSIPPI' })
  // 11! / (1! · 4! · 4! · 2!) = 39916800 / 1152 = 34650.
  expect([result.value, runAtOnce(listing).cases[0]]).toEqual([34650n, [...'MIIIISSSSPP']])
  expect(() => count({ type: 'PR' })).toThrow('Has elegido 5 elementos pero escribiste 4 repeticiones')
  // The word's 1, 3, 2 differ from the repetitions in the field, so the word is ignored with a
  // remark and the four selected elements are counted.
  expect(count({ type: 'PR', word: 'banana', selected: [...'ABCD'] })).toMatchObject({
    count: { value: 34650n },
    remark: '«banana» no cuenta: sus repeticiones son 1, 3, 2.',
  })
})

test('every type counts its defaults, and its formulas can be typeset', () => {
  // One state passes through all the types, so each also has to cope with what the type before it
  // left behind.
  const state = combinatoricsSchema.restore({})
  const counting = createCounting(state)
  for (const { id } of COUNT_TYPES) {
    counting.setType(id)
    const { count, listing } = countAndList(state)
    const value = count.fraction ?? { num: count.value!, den: 1n }
    // An empty context and null steps are enough, since the text is read without drawing anything.
    const blocks = [
      ...resultBlocks({} as never, value, count, () => null as never),
      ...caseBlocks(value, runAtOnce(listing)),
    ]
    expect(textOf(blocks), id).not.toMatch(/undefined|NaN/)
    // KaTeX throws on a formula that it can't parse, and the id names the type that failed.
    for (const latex of [count.latexFormula, count.latexSubstituted])
      expect(() => katex.renderToString(latex), id).not.toThrow()
  }
})

test('n follows the chosen elements, and they follow an n or the repetitions that are typed', () => {
  const state = combinatoricsSchema.restore({ type: 'C', n: '5' })
  const counting = createCounting(state)
  // The x is not in the category and is dropped, and the order becomes the category's.
  counting.select(['C', 'A', 'x'])
  expect([state.selected, state.n]).toEqual([['A', 'C'], '2'])
  state.n = '3'
  counting.written('n')
  expect([state.selected, state.n]).toEqual([['A', 'B', 'C'], '3'])
  // More than the category has, so nothing is selected; n stays as typed, because an empty
  // selection doesn't set it.
  state.n = '52'
  counting.written('n')
  expect([state.selected, state.n, counting.followsElements()]).toEqual([[], '52', false])
  state.n = '3'
  counting.written('n')
  expect(state.selected).toEqual(['A', 'B', 'C'])

  counting.select([...'ABCDE'])
  // Four repetitions by default, so the first four of the five chosen elements remain.
  counting.setType('PR')
  expect(state.selected).toEqual([...'ABCD'])
  state.word = 'banana'
  counting.written('word')
  expect(state.reps).toBe('1, 3, 2')
  // Emptying the word keeps the repetitions it wrote, and three numbers ask for three elements.
  state.word = ''
  counting.written('word')
  expect(state.selected).toEqual(['A', 'B', 'C'])
  state.reps = '2, 2'
  counting.written('reps')
  expect(state.selected).toEqual(['A', 'B'])
  counting.select(['B', 'D', 'F'])
  // The loop assigns each text to state.reps. The first narrows the selection to B, and the
  // second, with three numbers, brings back B, D and F, because what was chosen by hand is
  // remembered apart from what is shown.
  for (state.reps of ['2', '2, 1 y 1']) counting.written('reps')
  expect(state.selected).toEqual(['B', 'D', 'F'])
  expect([counting.labelOf('word'), counting.labelOf('n')]).toEqual(['o una palabra', undefined])
})

test.each<
  [string, (counting: ReturnType<typeof createCounting>, state: { reps: string; n: string }) => void]
>([
  [
    'a list of repetitions',
    (counting, state) => {
      counting.setType('PR')
      state.reps = '2, 1'
      counting.written('reps')
    },
  ],
  ['another category', (counting) => counting.setCategory('animals')],
])('%s leaves the n of combinations alone', (_, act) => {
  const state = combinatoricsSchema.restore({ type: 'C' })
  const counting = createCounting(state)
  state.n = '6'
  counting.written('n')
  act(counting, state)
  // Back at combinations, the selection has to grow to n again. If n had followed the smaller
  // selection in between, it would no longer be 6.
  counting.setType('C')
  counting.refresh()
  expect([state.n, state.selected.length, counting.followsElements()]).toEqual(['6', 6, true])
})

test('of two windows that have typed an n, the later one keeps its own', () => {
  const [before, theirs, ours] = ['5', '3', '7'].map((n) => {
    const state = combinatoricsSchema.restore({})
    state.n = n
    createCounting(state).written('n')
    return state
  })
  // The whole state is compared, so the selection that came with the later n must survive as well,
  // not only n itself.
  expect(join(before, theirs, ours, combinatoricsSchema.roles)).toEqual(ours)
})

test.each([
  ['122', '60'],
  ['112', '125'],
  ['1212', '120'],
  ['1211', '24'],
  ['22', '10'],
  ['21', '35'],
  ['1112', '34650'],
  ['1111', '3150'],
])('the answers %s of the wizard lead to a count of %s', (answers, value) => {
  // The counts fit n = 5 and r = 3: 5·4·3 = 60, 5³ = 125, 5! = 120, 4! = 24, C(5,3) = 10 and
  // C(7,3) = 35. The last is 34650 / 11 = 3150.
  const state = combinatoricsSchema.restore({})
  createCounting(state).setType(after(answers) as CountTypeId)
  expect(String(countAndList(state).count.value)).toBe(value)
})

test('long cases are few', () => {
  // A case has 2n signs, here 10000, so the listing must stop early. With n = 3 all five cases
  // come.
  expect(runAtOnce(count({ type: 'cat', n: '5000' }).listing).cases.length).toBeLessThan(200)
  expect(runAtOnce(count({ type: 'cat', n: '3' }).listing).cases).toEqual([
    '((()))',
    '(()())',
    '(())()',
    '()(())',
    '()()()',
  ])
})

// Repeated elements are kept once, and an emoji stays whole with its variation selector or skin
// tone.
test.each([
  ['a, b; b, c', ['a', 'b', 'c']],
  ['sol luna', ['sol', 'luna']],
  ['🍎🌶️👍🏽', ['🍎', '🌶️', '👍🏽']],
])('the elements of %s', (text, elements) => {
  expect(parseCustomElements(text)).toEqual(elements)
})

// The sums can be checked by hand: 1 + 2 + 3 + 4 = C(5,2), and the Fibonacci index is n + k + 1,
// so 6 + 5 + 1 = 12 and 30 + 30 + 1 = 61.
test.each([
  ['hockey', 5, 2, '= 1 + 2 + 3 + 4 = \\binom{5}{2} = 10'],
  ['fib', 6, 5, '1 + 10 + 36 + 56 + 35 + 6 = 144 = F_{12}'],
  ['fib', 30, 30, '= 2504730781961 = F_{61}'],
  ['mod', 4, 2, '\\equiv 0 \\pmod{2};\\quad\\allowbreak 29'],
] as const)('%s at (%d, %d)', (pattern, n, k, part) => {
  expect(PATTERNS[pattern].identity({ rows: 10, n, k, mod: 2 })).toContain(part)
})
