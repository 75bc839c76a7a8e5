import { expect, test } from 'vitest'
import { latexToEngineText } from '../text/engine-text.ts'
import { listItems } from '../text/items.ts'
import { withOwnPoints, withoutDoubt } from '../text/own-numbers.ts'
import { readNumber } from '../typed/numbers.ts'
import { numeralsRead } from '../typed/readings.ts'
import { settleFields, settleNumerals, shownMark } from './number-marks.ts'
import { readTogether } from './one-writer.ts'

test.each([
  ['2,5', ','],
  ['0.250', '.'],
  ['5,97e24', ','],
  ['1,234e5', ','],
  ['1.234,50', ','],
  ['1.234.567', ','],
  ['1,234,567', '.'],
  ['1.250', undefined],
  ['850', undefined],
  ['1.2.3', undefined],
])('%s shows the decimal mark %s', (numeral, mark) => expect(shownMark(numeral)).toBe(mark))

test.each([
  // Nobody has told: the field does.
  ['1.234', [], '1.234'],
  ['1.250', ['1.380'], '1.250'],
  // One other numeral tells, in either way of writing.
  ['1.234', ['9,8'], '1234'],
  ['1,234', ['9.8'], '1234'],
  ['1,234', ['9,8'], '1.234'],
  ['1.234', ['2.345.678'], '1234'],
  ['1.234', ['5,678'], '1234'],
  ['5,678', ['1.234'], '5.678'],
  // Two writers in one text.
  ['1.234', ['9,8', '0.5'], '1.234'],
])('%s beside %j is %s', (numeral, others, read) => {
  expect(settleNumerals([numeral, ...others])(numeral).read).toBe(read)
})

test.each([
  ['2,5*1.234', 3085, 'como 1234'],
  ['1.234/2,5', 493.6, 'como 1234'],
  ['1,250*0.16', 200, 'como 1250'],
  ['√(1.234)^2+0,5', 1234.5, 'como 1234'],
  ['2*1.235', 2.47, undefined],
  ['2*1.230', 2.46, 'como 1.23'],
  ['2.5*1.235', 3.0875, undefined],
  ['max(2; 5)*1.235', 6.175, undefined],
  // A comma that parts items is no decimal one.
  ['gcd(10,4)*1.235', 2.47, undefined],
])('%s is %d, and says «%s»', (formula, value, note) => {
  expect(readNumber(formula)).toBeCloseTo(value, 9)
  expect(numeralsRead(formula)).toEqual(note === undefined ? [] : [expect.stringContaining(note)])
})

test('the numbers of a drawn fraction tell of one another', () => {
  expect(numeralsRead(String.raw`\frac{1.234}{2,5}`)).toEqual([expect.stringContaining('como 1234')])
})

test.each([
  ['3.125', String.raw`\cdot2,5`, 7.8125],
  ['12.25', String.raw`\cdot1,125`, 13.78125],
  [String.raw`\frac{3.125}{4}`, '+2,5', 3.28125],
  ['3.125', '5+2,5', 5.6255],
])(
  'the answer %s keeps its value, and tells nothing, in a line that goes on with %s',
  (answer, more, value) => {
    const line = withOwnPoints(answer) + more
    expect(readNumber(latexToEngineText(line))).toBeCloseTo(value, 9)
    expect(numeralsRead(line)).toEqual([])
  },
)

test('in a plain field an answer is written without doubt', () => {
  expect(withoutDoubt('3.125*x + 12.25 - 1.5e3')).toBe('3.1250*x + 12.25 - 1.5e3')
  expect(readNumber(`${withoutDoubt('3.125')}*2,5`)).toBeCloseTo(7.8125, 9)
  expect(withoutDoubt('12.25', '2,5')).toBe('12.25')
})

test.each([
  ['1,234+', '12.25', 13.484],
  ['2*(1,234)+', '0.5', 2.968],
  ['2,5*1.234+', '12.25', 3097.25],
  ['2.5*1,234+', '1.5e-3', 3085.0015],
])('after %s the answer %s tells nothing of who writes', (typed, answer, value) => {
  expect(readNumber(typed + withoutDoubt(answer, typed))).toBeCloseTo(value, 9)
})

test.each<[fields: Record<string, string>, note: string | undefined]>([
  [{ a: '1.250', f: '2,5x + 1' }, 'como 1250'],
  [{ a: '1.250', f: 'C(10,4)x' }, 'como 1.25'],
  [{ a: '1.235', y: '1,0' }, undefined],
  [{ a: '1.234', y: '1; 0,5' }, 'como 1234'],
  [{ a: '1.235', h: '0,1' }, undefined],
  [{ a: '1.234', f: 'x1 = 2,5x2; x2 = 3' }, 'como 1234'],
  [{ a: '1.234', f: 'P(2,5; 3); 4' }, 'como 1234'],
  [{ a: '1.235', f: '2,5 &', y: ',' }, undefined],
])('in a form with %o, a note says «%s»', (fields, note) => {
  const { notes } = readTogether(fields, [{ h: '0,1' }], { y: listItems })
  expect(notes).toEqual(note === undefined ? [] : [expect.stringContaining(note)])
})

test('the thousands of a form are settled in its texts, but not the items of a function', () => {
  const form = { f: 'max(10,250) + 1,250x', a: '0.5', points: '(1,250); (1,250; 3)', h: '1,125' }
  const { settled } = readTogether(form, [{ h: '1,125' }], { points: listItems })
  expect(settled).toEqual({ ...form, f: 'max(10,250) + 1250x', points: '(1,250); (1250; 3)' })
})

test('what was told as thousands is told again when nothing settles it any more', () => {
  expect(settleFields({ mean: '9.845', sd: '212' }).notes).toEqual([])
  expect(settleFields({ mean: '9.845', sd: '212,5' }).notes).toEqual([expect.stringContaining('como 9845')])
  expect(settleFields({ mean: '9.845', sd: '212' }).notes).toEqual([expect.stringContaining('como 9.845,')])
  // The note named only the first of several.
  settleFields({ first: '9.846', second: '9.912', sd: '212,5' })
  expect(settleFields({ second: '9.912' }).notes).toEqual([expect.stringContaining('como 9.912,')])
})

test('an example that nobody has changed tells nothing, and is told nothing', () => {
  const examples = { mean: '5.844', sd: '0.95', n: '30' }
  expect(settleFields({ ...examples, n: '2,5' }, examples)).toEqual({
    fields: { ...examples, n: '2,5' },
    notes: [],
  })
  const { fields, notes } = settleFields({ mean: '1.845', sd: '212,5', level: '0.95' }, { level: '0.95' })
  expect(fields).toEqual({ mean: '1845', sd: '212,5', level: '0.95' })
  expect(notes).toEqual([expect.stringContaining('«1.845» se lee como 1845')])
  // 1.200 households are more than one.
  expect(settleFields({ mean: '1.845', sd: '212' }, {}, ['1.200']).fields.mean).toBe('1845')
  expect(settleFields({ mean: '1.845', sd: '0.212' }, {}, ['1.200']).fields.mean).toBe('1.845')
  expect(settleFields({ mean: '1.845*2,5', sd: '0.212' }).fields.mean).toBe('1845*2,5')
})
