/*
 * Runs project texts through the parser and the scheduler together and compares durations,
 * predecessors, critical paths and messages with values worked out by hand. Most cases concern
 * text that could be read in two ways, such as numbers that are also names, or commas that may be
 * decimal. The last ones test the scheduler against a huge number of critical paths and against
 * floating-point rounding.
 */
import { expect, test } from 'vitest'
import { PERT_EXAMPLES } from '../examples.ts'
import { parsePertActivities } from './activities.ts'
import { chanceInTime, deadlineMargin, schedulePert } from './schedule.ts'

const plan = (text: string) => schedulePert(parsePertActivities(text.replaceAll('|', '\n')).activities)

test('the examples have the times that are found by hand', () => {
  const [simple, estimated, house] = PERT_EXAMPLES.map(({ text }) => plan(text))
  expect(simple).toMatchObject({ duration: 14, criticalPaths: [['A', 'B', 'D', 'F']], riskiest: null })
  expect(simple!.rows[2]).toMatchObject({ id: 'C', name: 'Permisos', ES: 3, EF: 5, LS: 9, LF: 11, slack: 6 })
  expect(chanceInTime(deadlineMargin(estimated!, 18), estimated!.riskiest!.variance)).toBeCloseTo(0.1207, 4)
  expect(house!.criticalPaths.map((path) => path.join(''))).toEqual(['ABDE', 'ACDE'])
})

// The number after the id is always a time, even when it names an activity. In 4 5 2 3 the numbers
// do not ascend, so 2 and 3 are predecessors; in 4 1 2 3 - the dash makes them estimates, (1 + 8 +
// 3) / 6 = 2.
test.each([
  ['4 1 2,3', 1, ['2', '3']],
  ['4 4 1', 4, ['1']],
  ['4 3/2 1', 1.5, ['1']],
  ['4 5 2 3', 5, ['2', '3']],
  ['4 1 2 3 -', 2, []],
  ['4 1 2 3 - 1', 2, ['1']],
  ['4 1 2 3 1,2', 2, ['1', '2']],
  ['4 2 5 8 1', 5, ['1']],
  ['4 7 1,1;__proto__', 7, ['1', '__proto__']],
  ['4 2,5 2,3', 2.5, ['2', '3']],
  ['4 1,5 2,5 3,5 1', 2.5, ['1']],
])('among activities named by numbers, %j', (line, dur, preds) => {
  expect(parsePertActivities(`${line}\n1 1 −\n2 1\n3 1\n__proto__ 1`).activities[0]).toMatchObject({
    dur,
    preds,
  })
})

test('the predecessors may stand before the times, as in most books', () => {
  const { duration, rows } = plan('A ninguna 4|B; -; 1; 2,5; 4|C: A 5|D A, B y C 1/2')
  // B takes (1 + 4 × 2.5 + 4) / 6 = 2.5, but the longest chain is A, C, D: 4 + 5 + 0.5 = 9.5.
  expect([duration, rows.at(-1)!.preds, rows[1]!.dur]).toEqual([9.5, ['A', 'B', 'C'], 2.5])
})

test.each(['A; 2,5; -|B; 4; A|C; 1; A, B', 'A, 2,5, -|B, 4, A|C,1,A,B'])(
  'rows of a table are activities: %j',
  (table) => {
    const { duration, rows } = plan(table)
    expect([duration, rows.at(-1)!.preds]).toEqual([7.5, ['A', 'B']])
  },
)

test('activities may stand in one line, and predecessors between semicolons', () => {
  const { duration, rows } = plan('A 3 -; B "Compras" 4 A; C 2 A; D 5 B; C')
  // The last semicolon has no activity with times behind it, so C stays a predecessor of D. A, B
  // and D give 3 + 4 + 5 = 12.
  expect([duration, rows.length, rows.at(-1)!.preds]).toEqual([12, 4, ['B', 'C']])
})

// 1.200 is 1200 beside 2,5 or a deadline of 1.500,5, and 1.2 beside 2.5. The comma of the list 2,3
// has no say, since only times and the deadline are settled together.
test.each([
  ['A 1.200 -|B 2,5 A', '', 1202.5],
  ['A 1.200 -|B 100 A', '1.500,5', 1300],
  ['A 1.200 -|B 2.5 A', '1.500', 3.7],
  ['2 1.200|3 1|4 1.5 2,3', '', 2.7],
])('one person has written the times %j and the deadline %j', (text, deadline, duration) => {
  const project = parsePertActivities(text.replaceAll('|', '\n'), deadline)
  expect(schedulePert(project.activities).duration).toBe(duration)
  expect(project.notes.join()).toContain('«1.200» se lee como')
})

test.each([
  ['1 1|2 1|3 1|4 1 2 3', '«4 1 2,3» si son predecesoras, o «4 1 2 3 -»'],
  ['A 1 2', 'escribe la duración'],
  ['A 2,5,1', 'se escriben con punto'],
  ['2 1|3 1|A 1,5 2,3 3,5', 'se lee de dos maneras'],
  ['A 5 4 3', 'o ≤ m ≤ p'],
  ['A 3 Z', 'que no existe'],
  ['A 1|A 2', 'repetida'],
  ['A 3 B|B 2 A|C 1', 'ciclo de dependencias entre: A, B.'],
  [Array.from({ length: 201 }, (_, at) => `A${at} 1`).join('|'), '200 actividades'],
])('a project is refused: %#', (text, message) => {
  expect(() => plan(text)).toThrow(message)
})

// Each stage offers A or B, both lasting 4, so every choice is critical. Only B varies, by ((7 −
// 1) / 6)² = 1, and the riskiest path takes it 50 times. The list of paths stops at 21.
test('the variance is that of the riskiest critical path, among 2⁵⁰ of them too', () => {
  const stages = Array.from({ length: 50 }, (_, at) => {
    const preds = at ? `A${at - 1},B${at - 1}` : '-'
    return `A${at} 4 4 4 ${preds}|B${at} 1 4 7 ${preds}`
  })
  const { riskiest, criticalPaths, hasMorePaths } = plan(stages.join('|'))
  expect([riskiest!.variance, criticalPaths.length, hasMorePaths]).toEqual([50, 21, true])
})

// In floating point 1.1 + 2.2 exceeds 3.3 and 0.1 + 0.7 falls short of 0.8. The last case rules
// out a fixed tolerance such as 1e-9, which would make C critical too, though it has 3e-10 of
// slack.
test.each([
  ['A 1.1|B 2.2 A|C 3', 3.3],
  ['A 0.1|B 0.7 A|C 0.5', 0.8],
  ['A 1100000000.1|B 2200000000.2 A|C 3300000000', 3300000000.3],
  ['A 0.0000000001|B 0.0000000007 A|C 0.0000000005', 8e-10],
])('rounding makes neither slack nor delay: %j', (text, deadline) => {
  const schedule = plan(text)
  expect(schedule.criticalPaths).toEqual([['A', 'B']])
  expect([schedule.rows[0]!.slack, deadlineMargin(schedule, deadline)]).toEqual([0, 0])
})
