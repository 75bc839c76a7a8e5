/*
 * Checks the heights that `robustRange` picks for a function over an interval. Bounded curves and
 * logarithms must come back nearly whole, while poles and steep ends must be cut without losing
 * the turns and branches beside them. Since the result comes from samples, the tables give bands
 * or tolerances, and the later ones repeat each function over several widths.
 */
import { expect, test } from 'vitest'
import { robustRange } from './data.ts'

// Each row gives two bands: the lower height must fall in the first, the upper in the second. For
// x² the top is at most 4.5² = 20.25, within 17 to 21.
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

/**
 * A peak of height 1 at x = 0.3, down to half at `width` to either side. With 0.05 that is just
 * two samples away, as 10 / 400 = 0.025.
 */
const bell = (width: number) => (x: number) => 1 / (1 + ((x - 0.3) / width) ** 2)

// The logarithm is expected from its first sample beside the pole: 10 / 400 = 0.025 on [0, 10],
// and 2 / 400 = 0.005 on the rounded views.
test.each<[string, (x: number) => number, [number, number], [number, number]]>([
  ['1/(1+x²)', (x) => 1 / (1 + x * x), [-10, 10], [0, 1]],
  ['e^(−|x|)', (x) => Math.exp(-Math.abs(x)), [-10, 10], [0, 1]],
  ["Gauss's curve", (x) => Math.exp(-x * x), [-10, 10], [0, 1]],
  ['a narrow peak', bell(0.05), [-5, 5], [0, 1]],
  ['a half-life', (x) => 100 * 0.5 ** (x / 8), [0, 40], [3.125, 100]],
  ['a fast decay', (x) => Math.exp(-5 * x), [0, 8], [0, 1]],
  ['x¹⁰', (x) => x ** 10, [-10, 10], [0, 1e10]],
  ['a logarithm', Math.log, [0, 10], [Math.log(0.025), Math.log(10)]],
  ['one whose view is rounded', Math.log, [3e-16 - 1, 1 + 3e-16], [Math.log(0.005), 0]],
  ['ln(x−1) there', (x) => Math.log(x - 1), [1e-15, 2 + 2e-15], [Math.log(0.005), 0]],
  ['a parabola with its vertex near the edge', (x) => 18 * x - x * x, [-10, 10], [-280, 81]],
  ['x ln x', (x) => x * Math.log(x), [-10, 10], [-1 / Math.E, 10 * Math.log(10)]],
  ['steps', Math.floor, [-3, 3], [-3, 3]],
  ['sin(1/x)', (x) => Math.sin(1 / x), [-1, 1], [-1, 1]],
])('%s has no pole, and is seen whole', (_, f, [a, b], range) => {
  const heights = robustRange(f, a, b)
  // The tolerance is 3% of the expected height, so x¹⁰ may be off by 3e8.
  const height = range[1] - range[0]
  expect(heights.map((y, i) => Math.abs(y - range[i]!) < 0.03 * height)).toEqual([true, true])
})

test.each<[string, (x: number) => number, number]>([
  ['1/x', (x) => 1 / x, 5],
  ['1/(x−0,3)²', (x) => 1 / (x - 0.3) ** 2, 20],
  ['tan x', Math.tan, 20],
  ['1/√x', (x) => 1 / Math.sqrt(x), 4],
])('%s is seen without the ends of its poles', (_, f, most) => {
  const [low, high] = robustRange(f, -10, 10)
  // The last condition keeps a nearly flat range from passing. Uncut, 1/x would reach 20 at its
  // nearest sample, x = 0.05.
  expect([Math.abs(low) < most, Math.abs(high) < most, high - low > 0.05]).toEqual([true, true, true])
})

test.each<[string, (x: number) => number, [number, number]]>([
  ['eˣ about the y axis', Math.exp, [0.001, 1]],
  ['the extremes of x²e⁻ˣ', (x) => x * x * Math.exp(-x), [0, 4 / Math.E ** 2]],
  ['those of x³ − 3x', (x) => x ** 3 - 3 * x, [-2, 2]],
  ['both branches of 1/(x−1)', (x) => 1 / (x - 1), [-0.67, 0.67]],
  ['those of eˣ/x, and its least value', (x) => Math.exp(x) / x, [-0.16, Math.E]],
])('no steep end hides %s, seen from near or far', (_, f, [from, to]) => {
  for (const reach of [10, 22.5]) {
    const [low, high] = robustRange(f, -reach, reach)
    // Containing the part is not enough: it must also fill over a tenth of the height. The whole
    // of eˣ up to x = 10 would be about 22026 high, and fail.
    const isSeen = [low <= from + 0.01, high >= to - 0.01, (to - from) / (high - low) > 0.1]
    expect(isSeen, `±${reach}`).toEqual([true, true, true])
  }
})

test.each<[string, (x: number) => number, [number, number]]>([
  ['both branches of e^(1/x)', (x) => Math.exp(1 / x), [0.75, 1.35]],
  ['those of 2^(1/(x−1))', (x) => 2 ** (1 / (x - 1)), [0.8, 1.25]],
  ['those of e^(−1/x)', (x) => Math.exp(-1 / x), [0.75, 1.35]],
  ['e^(1/√x), which has but one', (x) => Math.exp(1 / Math.sqrt(x)), [2, 3]],
  ['ln(x)/x', (x) => Math.log(x) / x, [0, Math.exp(-1)]],
  ['its mirror image', (x) => Math.log(-x) / x, [-Math.exp(-1), 0]],
])('%s: seen from near too', (_, f, [from, to]) => {
  // The widths move the samples against a pole at x = 1: it lies about 67.5 spacings from the
  // middle, so between two samples, then 60.06, so close beside one, then 20, right on one.
  for (const reach of [2.963, 3.33, 10]) {
    const [low, high] = robustRange(f, -reach, reach)
    const isSeen = [low <= from + 1e-3, high >= to - 1e-3, high - low < 20]
    expect(isSeen, `±${reach}`).toEqual([true, true, true])
  }
})
