/*
 * Checks samples from stored lists to chart notes: how frequencies weigh rows, how many digits
 * class bounds get, and what charts make of extreme data. States come from `statsSchema`, as
 * restored or default ones.
 */
import { expect, test } from 'vitest'
import { CHARTS } from '../charts/kinds.ts'
import { listValues } from '../data/lists.ts'
import { num } from '../parts/texts.ts'
import { statsSchema } from '../state.ts'
import { classDigits, classesOf } from './sample.ts'

// Row 1 counts twice and row 3 once. The empty cell ignores its 7, and the last two rows have no
// frequency, so they count 0 times. The 0.5 at index 2 is row 3 for the user.
test('frequencies stay with their rows across empty cells, and a bad one is named by its row', () => {
  const state = statsSchema.restore({
    lists: { L3: [1, null, 3, 4, 5], L4: [2, 7, 1, null] },
    desc: { freq: 'L4' },
  })
  expect(listValues(state, 'L3')).toEqual([1, 1, 3])
  state.lists.L4[2] = 0.5
  expect(() => listValues(state, 'L3')).toThrow('fila 3')
})

// With six digits 1000001 would read 1000000, an error of 1 where the classes are only 3 wide.
test('the bounds of classes far from 0 are told apart', () => {
  const classes = classesOf(
    Array.from({ length: 12 }, (_, i) => 1_000_001 + i),
    statsSchema.defaults(),
  )
  expect(classes.rows.map(({ lower }) => num(lower, classDigits(classes)))).toEqual([
    '1000001',
    '1000004',
    '1000007',
    '1000010',
  ])
})

test.each([[[5]], [[5, 5, 5]], [[0]], [[1.6e-19, 3.2e-19, 4.8e-19]]])(
  'every chart of %j has something to show',
  (L1) => {
    const state = statsSchema.restore({ lists: { L1 }, desc: { list: 'L1' } })
    for (const [kind, { make }] of Object.entries(CHARTS)) {
      const { x, y } = make(state)
      expect([x[1] > x[0], y[1] > y[0]], kind).toEqual([true, true])
    }
  },
)

// Q₃ + 1.5 · (6.5 − 2.5) = 12.5 is the upper fence, so the whisker stops at 7 and 30 is left
// outside.
test('a whisker ends at the last datum inside the fence', () => {
  const state = statsSchema.restore({ lists: { L3: [1, 2, 3, 4, 5, 6, 7, 30] } })
  expect(CHARTS.box.make(state).notes).toEqual([
    'L3: Q₁ = 2.5, mediana = 4.5, Q₃ = 6.5; bigotes [1, 7]; atípicos: 30.',
  ])
})
