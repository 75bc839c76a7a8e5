/*
 * Checks which special points `findLandmarks` reports for single functions, for the two sides of
 * an equation and for formulas read from text. Rows go through `expectLandmarks`, which compares
 * whole results, so a landmark too many fails as surely as one too few. The last test reads the
 * result directly, because there the number of roots and the warning matter.
 */
import { expect, test } from 'vitest'
import { readFormula } from '../formula.ts'
import { findLandmarks } from './landmarks.ts'
import type { Landmarks } from './search.ts'

const { PI, SQRT2, abs, cos, exp, floor, log, sin, sqrt, tan } = Math
type Real = (x: number) => number
/**
 * Spread before a row's own lists, which replace these. A row of `{}`, as for √x on [−2, −1], thus
 * demands that nothing at all is found.
 */
const nothing = { roots: [], poles: [], jumps: [], holes: [], edges: [], zeroSpans: [] }

function expectLandmarks(found: Landmarks, expected: Partial<Landmarks>, scale = 1) {
  // The trip through JSON reaches numbers nested in spans and turns −0 into 0, which `toEqual`
  // would tell apart. Nine significant digits make the comparison relative: 1414213562.373 at the
  // scale 1e9 becomes 1.41421356. A root at 0 must be exactly 0, since 1e-17 would keep its
  // digits.
  const rounded = (value: unknown, unit: number) =>
    JSON.parse(JSON.stringify(value), (_, x) => (typeof x === 'number' ? +(x / unit).toPrecision(9) : x))
  expect(rounded(found, scale), `at the scale ${scale}`).toEqual(
    rounded({ ...nothing, zeroThroughout: false, complete: true, ...expected }, 1),
  )
}

// Lists are compared in order, so places are written from left to right. One place may stand in
// two lists, as 0 does for √x, both a root and an edge.
test.each<[string, Real, number, number, Partial<Landmarks>]>([
  ['roots at both ends', sin, 0, 2 * PI, { roots: [0, PI, 2 * PI] }],
  ['a touching root', (x) => x * x - 2 * x + 1, -9.7, 10.3, { roots: [1] }],
  ['irrational touching roots', (x) => x ** 4 - 4 * x * x + 4, -3, 3, { roots: [-SQRT2, SQRT2] }],
  ['nearly touching', (x) => x * x - 2 * x + 1 + 1e-11, -10, 10, {}],
  [
    'a fivefold root, expanded',
    (x) => x ** 5 - 5 * x ** 4 + 10 * x ** 3 - 10 * x * x + 5 * x - 1,
    -3,
    3,
    { roots: [1] },
  ],
  ['a touching root between two samples', (x) => sin(x) * (sin(x) - 1), 0, 4, { roots: [0, PI / 2, PI] }],
  ['fourfold roots', (x) => cos(x) ** 2 - 2 * cos(x) + 1, -1, 7, { roots: [0, 2 * PI] }],
  [
    'threefold roots, written as products',
    (x) => cos(x) * (1 - sin(x)),
    0,
    7,
    { roots: [PI / 2, (3 * PI) / 2] },
  ],
  ['a fourfold root beside a plain one', (x) => (cos(x) + 1) ** 2 * (x - 1), 0, 6, { roots: [1, PI] }],
  ['sixfold roots', (x) => (cos(x) - 1) ** 3, -4, 10, { roots: [0, 2 * PI] }],
  [
    'a threefold root at 0, where doubles are finest',
    (x) => (1 - cos(x)) * sin(x),
    -1,
    7,
    { roots: [0, PI, 2 * PI] },
  ],
  ['fourfold, at the end', (x) => x ** 4 - 4 * x ** 3 + 6 * x * x - 4 * x + 1, 1, 3, { roots: [1] }],
  [
    'three close roots',
    (x) => (x - 1.2341) * (x - 1.2342) * (x - 1.2343),
    -10,
    10,
    { roots: [1.2341, 1.2342, 1.2343] },
  ],
  ['a huge window', (x) => x ** 3 - 2 * x, -1e6, 1e6, { roots: [-SQRT2, 0, SQRT2] }],
  ['cusps', (x) => sqrt(abs(x * x - 2)), -3, 3, { roots: [-SQRT2, SQRT2] }],
  ['a vertical crossing', (x) => Math.cbrt(x * x - 2), 0, 3, { roots: [SQRT2] }],
  ['√x', sqrt, -4, 4, { roots: [0], edges: [0] }],
  ['a semicircle', (x) => sqrt(2 - x * x), -3, 3, { roots: [-SQRT2, SQRT2], edges: [-SQRT2, SQRT2] }],
  ['ln x', log, -1, 3, { roots: [1], poles: [0], edges: [0] }],
  ['x ln x has no value at 0', (x) => x * log(x), -1, 3, { roots: [1], edges: [0] }],
  ['tan x + cot x − 1', (x) => tan(x) + 1 / tan(x) - 1, 0, 4, { poles: [0, PI / 2, PI] }],
  ['poles without a change of sign', (x) => 1 / (x * x - 2) ** 2, -3, 3, { poles: [-SQRT2, SQRT2] }],
  ['a logarithmic pole', (x) => log(abs(x * x - 2)), 0, 3, { roots: [1, sqrt(3)], poles: [SQRT2] }],
  ['a root beside a pole', (x) => 1 / x - 1e6, -10, 10, { roots: [1e-6], poles: [0] }],
  ['a jump across zero', (x) => floor(x) - 0.5, -0.5, 2.5, { jumps: [0, 1, 2] }],
  ['a step on zero', floor, -0.5, 1.5, { jumps: [0, 1], zeroSpans: [[0, 1]] }],
  ['zero on a half line', (x) => abs(x) + x, -2, 2, { zeroSpans: [[-2, 0]] }],
  ['cancellation around a hole', (x) => (1 - cos(x)) / (x * x), -3, 3, { holes: [0] }],
  ['a hole where the root would be', (x) => (1 - cos(x)) / x, -3, 3, { holes: [0] }],
  ['an identity', (x) => sin(x) ** 2 + cos(x) ** 2 - 1, 0, 7, { zeroSpans: [[0, 7]], zeroThroughout: true }],
  ['underflow is no root', (x) => exp(-x * x), -100, 100, { complete: false }],
  ['nor is rounding to 1', (x) => 1 - Math.tanh(x), 0, 50, { complete: false }],
  ['overflow is no edge', (x) => exp(x) - 1, -5, 1000, { roots: [0] }],
  ['nowhere defined', sqrt, -2, -1, {}],
])('%s, at every scale', (_, f, a, b, expected) => {
  expectLandmarks(findLandmarks(f, a, b), expected)
  // Stretching both axes alike keeps the shape and multiplies each place by `scale`: the root of
  // sin x at π moves to π · 1e9. `expectLandmarks` divides it out again, so the same row serves
  // for three sizes.
  for (const scale of [1e9, 1e-9]) {
    expectLandmarks(
      findLandmarks((x) => scale * f(x / scale), a * scale, b * scale),
      expected,
      scale,
    )
  }
})

// Landmarks belong to the difference of the two sides. For sec x = tan x that is (1 − sin x)/cos
// x, which tends to 0 at π/2, a hole, but grows without bound at 3π/2, a pole.
test.each<[string, Real, Real, Partial<Landmarks>]>([
  ['sin x + cos x = √2', (x) => sin(x) + cos(x), () => SQRT2, { roots: [PI / 4] }],
  ['sec x = 1/2', (x) => 1 / cos(x), () => 0.5, { poles: [PI / 2, 1.5 * PI] }],
  ['sec x = tan x', (x) => 1 / cos(x), tan, { holes: [PI / 2], poles: [1.5 * PI] }],
  ['√x = x²', sqrt, (x) => x * x, { roots: [0, 1], edges: [0] }],
  [
    'sec² = 1 + tan²',
    (x) => cos(x) ** -2,
    (x) => 1 + tan(x) ** 2,
    { zeroSpans: [[0, 2 * PI]], zeroThroughout: true },
  ],
])('the equation %s', (_, f, minus, expected) => {
  expectLandmarks(findLandmarks(f, 0, 2 * PI, { minus }), expected)
})

// Near the first three gaps the function tends to 0, which invites a false root: tan x cos x − 1
// is sin x − 1 wherever it has a value, and x/ln x falls to 0 at its edge. The window from −1 to 3
// keeps out the neighbouring points at −π/2 and 3π/2.
test.each<[string, Partial<Landmarks>]>([
  ['sec x - tan x', { holes: [PI / 2] }],
  ['tan x cos x - 1', { holes: [PI / 2] }],
  ['x/ln x', { edges: [0], poles: [1] }],
  ['1/(1 - sin x)', { poles: [PI / 2] }],
])('no root where the typed %s has no value', (text, expected) => {
  const formula = readFormula(text)
  // Throwing shows the parser's own message, and lets the type checker accept `formula.fn` below.
  if (!formula.ok) throw new Error(formula.error)
  expectLandmarks(findLandmarks(formula.fn, -1, 3), expected)
})

test('a hole at a round number is seen', () => {
  // Only x = 1 itself gives 0/0; every other double has a value near x + 1, so the gap is one
  // point wide. The uneven ends keep 1 away from the middle of the window.
  expectLandmarks(
    findLandmarks((x) => (x * x - 1) / (x - 1), -7.3, 9.1),
    { roots: [-1], holes: [1] },
  )
})

test('waves finer than the samples are all found, or the first of them with a warning', () => {
  const wave = (x: number) => sin(50 * x)
  // Roots lie π/50 apart, and 100 · 50/π is 1591.5, so with the one at 0 there are 1592.
  expect(findLandmarks(wave, 0, 100)).toMatchObject({ roots: { length: 1592 }, complete: true })
  const { roots, complete } = findLandmarks(wave, 0, 1e4)
  expect(complete).toBe(false)
  // Of some 159,000 roots here only the first are required. Index 199 must hold 199π/50, about
  // 12.5: a root skipped or reported twice before it would shift the list and fail.
  expect(roots[199]).toBeCloseTo((199 * PI) / 50, 10)
})
