import { expect, test } from 'vitest'
import { robustRange } from './data.ts'

test.each([
  ['a steep end hides nothing', (x: number) => x * Math.exp(-x), [-6, -1], [0.3, 0.4]],
  ['nor do poles', (x: number) => Math.tan(x) ** 3, [-60, -1], [1, 60]],
  ['a wave is whole', Math.sin, [-1, -0.95], [0.95, 1]],
  ['a parabola too', (x: number) => x * x, [0, 0.1], [17, 21]],
  ['a step is no flat line', (x: number) => (x > 3 ? 8 : 0), [0, 0], [8, 8]],
  ['where nothing is defined', () => Number.NaN, [-1, -1], [1, 1]],
])('%s', (_, f, low, high) => {
  const [from, to] = robustRange(f, -4.5, 4.5)
  expect([from >= low[0]!, from <= low[1]!, to >= high[0]!, to <= high[1]!]).toEqual([true, true, true, true])
})
