/*
 * Checks summaries, quartiles, percentiles and frequency tables against worked values. Several
 * cases exist for floating point: large offsets, tiny magnitudes and decimals that do not cancel
 * exactly. The class tests follow the data from the choice of a width, through the bounds and
 * counts, to the grouped statistics.
 */
import { expect, test } from 'vitest'
import { expectDigits } from '../expect-digits.ts'
import { classCount, frequencyClasses, frequencyTable, groupedStats } from './frequency-tables.ts'
import { percentile, quartiles } from './quartiles.ts'
import { summarize } from './summary.ts'

const data = [2, 31, 4, 9, 4, 10, 5, 7]

test('the summary of a list agrees with R', () => {
  // The null, the text and the NaN are dropped, so n stays 8.
  const summary = summarize([null, ...data, 'x', Number.NaN], { method: 'r7' })
  expectDigits(
    [summary.varianceSample, summary.q1, summary.q3, summary.skewnessPopulation, summary.kurtosisPopulation],
    [86.2857142857143, 4, 9.25, 1.90236636128543, 2.22301653436253],
  )
  expect(summary).toMatchObject({ n: 8, sum: 72, sumSq: 1252, mean: 9, median: 6, modes: [4], frequency: 2 })
  expect(summary.outliers).toEqual([31])
})

// For seven values, r7 puts q1 at place 1 + 6/4 = 2.5 and r6 at place 8/4 = 2.
test.each([
  ['mitades', 2, 6],
  ['r7', 2.5, 5.5],
  ['r6', 2, 6],
] as const)('the quartiles of 1 … 7 by the method %s', (method, q1, q3) => {
  expect(quartiles([7, 1, 6, 2, 5, 3, 4], method)).toEqual({ q1, q2: 4, q3 })
})

test('means that suit large, constant and single data', () => {
  // A sum divided by 10 gives 0.09999999999999999, and then a skewness.
  const constant = summarize(new Array(10).fill(0.1))
  expect(constant).toMatchObject({ mean: 0.1, variancePopulation: 0, modes: [0.1], range: 0 })
  expect(constant.skewnessPopulation).toBeNaN()
  // The squares are near 1e18, beyond exact integers in a double, so a variance taken from their
  // sum would lose the 1.
  const far = summarize([1e9 + 1, 1e9 + 2, 1e9 + 3])
  expect([far.mean, far.varianceSample]).toEqual([1e9 + 2, 1])
  const single = summarize([5])
  expect(single).toMatchObject({ n: 1, median: 5, q1: 5, q3: 5, modes: [], variancePopulation: 0 })
  // With one value, n − 1 is 0 and the sample spread is undefined.
  expect([single.varianceSample, single.cv, single.sem]).toEqual([Number.NaN, Number.NaN, Number.NaN])
  expect(summarize([0, 1]).geometricMean).toBeNull()
  // Values that all occur equally often have no mode, yet the constant list above keeps its one
  // value.
  expect(summarize([1, 1, 2, 2]).modes).toEqual([])
  expect(() => summarize([])).toThrow('el resumen')
})

test('frequencies repeat the values', () => {
  // The sum is 2 · 1 + 3 · 3 = 11, and the 2 with frequency 0 adds nothing.
  expect(summarize([1, 2, 3], { freq: [2, 0, 3] })).toMatchObject({ n: 5, sum: 11, modes: [3] })
  expect(() => summarize([1, 2], { freq: [1.5, 1] })).toThrow(
    'Frecuencia no válida en la fila 1: deben ser enteros ≥ 0.',
  )
  expect(() => summarize([1, 2], { freq: [1] })).toThrow('la misma longitud')
  expect(() => summarize([1, 2], { freq: [1e9, 1] })).toThrow('máximo 2 000 000')
})

test('distinct values with their frequencies', () => {
  expect(frequencyTable([3, 1, 3, 3]).rows).toEqual([
    { value: 1, f: 1, F: 1, h: 0.25, H: 0.25 },
    { value: 3, f: 3, F: 4, h: 0.75, H: 1 },
  ])
})

test('classes have widths that suit the data, and the largest value lies in the last one', () => {
  // Sturges gives 1 + log2(10) ≈ 4.3, so 5 classes, and 9 / 5 = 1.8 is rounded up to the width 2.
  const table = frequencyClasses([0, 1, 2, 3, 4, 5, 6, 7, 8, 9])
  expect(table).toMatchObject({ k: 5, width: 2, rule: 'sturges' })
  expect(table.rows.map((row) => row.f)).toEqual([2, 2, 2, 2, 2])
  // 0.3 / 0.1 falls just below 3 in a double. The small tolerance still puts 0.3 on the upper
  // bound, and the closed last class takes it in beside 0.2.
  const exact = frequencyClasses([0, 0.1, 0.2, 0.3], { width: 0.1, start: 0 })
  expect(exact.rows.map(({ lower, upper, f }) => [lower, upper, f])).toEqual([
    [0, 0.1, 1],
    [0.1, 0.2, 1],
    [0.2, 0.3, 2],
  ])
  // Decimal places must be counted down to 1e-20 here, or the width of 2e-19 would round away.
  const charges = frequencyClasses([1.6e-19, 3.2e-19, 4.8e-19, 9.6e-19], { k: 4 })
  expect(charges.rows.map((row) => row.f)).toEqual([2, 1, 0, 1])
  expect(() => frequencyClasses([3, 9], { start: 5 })).toThrow(
    'El inicio (5) no puede ser mayor que el dato mínimo (3).',
  )
  expect(() => frequencyClasses([0, 1], { width: 1e-6 })).toThrow('máximo 1000')
})

test.each<[string, number[], number | undefined, number[], number]>([
  ['a fair die', [1, 2, 3, 4, 5, 6], undefined, [1, 2, 3, 4, 5, 6], 3.5],
  ['class marks', [55, 65, 75, 85, 95], undefined, [55, 65, 75, 85, 95], 75],
  ['class marks with their width', [55, 65, 95], 10, [55, 65, 75, 85, 95], 215 / 3],
  ['equal values', [5], undefined, [5], 5],
  ['equal values and a width', [5], 2, [5], 5],
  ['half marks', [4.5, 5, 5.5, 6.5], undefined, [4.5, 5, 5.5, 6, 6.5], 5.375],
])('%s: each value stands in the middle of its class', (_, once, width, marks, mean) => {
  // Repeating the list raises n, and so the number of classes wanted, but leaves the mean as it
  // was.
  const table = frequencyClasses([...once, ...once, ...once], { width })
  expect(table.rows.map(({ value }) => value)).toEqual(marks)
  // Marks missing from the data, such as 75 and 85, still get a class, with frequency 0.
  expect(table.rows.map(({ f }) => f)).toEqual(marks.map((mark) => (once.includes(mark) ? 3 : 0)))
  expect(groupedStats(table).mean).toBeCloseTo(mean, 12)
})

test('no class holds more places than the others', () => {
  const marks = Array.from({ length: 11 }, (_, i) => i)
  // A closed [8, 10] would hold three marks, so 10 opens a sixth class.
  expect(frequencyClasses(marks, { width: 2 }).rows.map(({ f }) => f)).toEqual([2, 2, 2, 2, 2, 1])
})

test.each([
  ['sturges', 5],
  ['scott', 2],
  ['fd', 6],
  ['rice', 4],
  ['sqrt', 3],
] as const)('%s gives %d classes for eight data', (rule, k) => {
  // Eight data give Sturges exactly 4. The ninth makes it 4.17, which shows the rounding up to 5.
  expect(classCount(rule === 'sturges' ? [...data, 1] : data, rule).k).toBe(k)
})

test('grouped data still give their statistics', () => {
  const rows = [
    { lower: 0, upper: 10, value: 5, f: 4, F: 4, h: 0.2, H: 0.2 },
    { lower: 10, upper: 20, value: 15, f: 10, F: 14, h: 0.5, H: 0.7 },
    { lower: 20, upper: 30, value: 25, f: 6, F: 20, h: 0.3, H: 1 },
  ]
  // The median is 10 + (10 − 4) / 10 · 10 = 16. For the mode, the middle class exceeds its
  // neighbours by 6 and 4, giving 10 + 0.6 · 10 = 16.
  const { mean, median, mode, variance } = groupedStats({ rows, n: 20, width: 10 })
  expectDigits([mean, median, mode, variance], [16, 16, 16, 980 / 19])
})

test('percentiles need no order', () => {
  // Sorted, the place is 1 + 0.1 · 4 = 1.4.
  expect(percentile([5, 1, 4, 2, 3], 10)).toBeCloseTo(1.4, 12)
})

test('decimals that cancel have mean 0 and no coefficient of variation, and symmetric ones no skewness', () => {
  expect(summarize([0.1, 0.2, -0.3])).toMatchObject({ sum: 0, mean: 0, cv: Number.NaN })
  // What counts as zero must depend on the size of the data: a fixed threshold would swallow this
  // true mean of about 3.3e-21.
  expect(summarize([1e-20, 2e-20, -2e-20]).mean).toBeGreaterThan(3e-21)
  expect(summarize([0.1, 0.2, 0.3]).skewnessSample).toBe(0)
})
