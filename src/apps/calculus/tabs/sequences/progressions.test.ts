/*
 * Checks the progression solvers against worked numbers: each triple of the five data, cases with
 * a second solution or a second rule, refusals, and the two helpers for two terms and for means.
 */
import { expect, test } from 'vitest'
import type { Data } from './progression-rules.ts'
import {
  solveArithmeticProgression as arithmetic,
  solveGeometricProgression as geometric,
  interpolateMeans,
  progressionFromTwoTerms,
} from './progressions.ts'

const NAMES = ['a1', 'step', 'n', 'an', 'Sn'] as const
/**
 * The ten choices of three names in order: `r` starts after `q`, which stands at i + j + 1, so no
 * triple repeats a name.
 */
const TRIPLES = NAMES.flatMap((p, i) =>
  NAMES.slice(i + 1).flatMap((q, j) => NAMES.slice(i + j + 2).map((r) => [p, q, r])),
)
/**
 * `closeTo` allows half of 10 to the minus digits, so digits that drop with the size of the value
 * give a relative tolerance of 5e-9. The expected value must not be 0, whose logarithm is
 * infinite.
 */
const near = (data: Data) =>
  Object.fromEntries(
    NAMES.map((name) => [name, expect.closeTo(data[name], 8 - Math.log10(Math.abs(data[name])))]),
  )

test.each([1, 1e9, 1e-9])('any three data give the other two, at the scale %d', (scale) => {
  // 2 + 12·4 = 50 and 13·(2 + 50)/2 = 338; below, 3·(−2)⁵ = −96. Neither n nor the ratio is
  // scaled.
  const sum = { a1: 2 * scale, step: 4 * scale, n: 13, an: 50 * scale, Sn: 338 * scale }
  const product = { a1: 3 * scale, step: -2, n: 6, an: -96 * scale, Sn: -63 * scale }
  for (const names of TRIPLES) {
    const only = (data: Data) => Object.fromEntries(names.map((name) => [name, data[name]]))
    expect(arithmetic(only(sum)), `${names}`).toMatchObject(near(sum))
    expect(geometric(only(product)), `${names}`).toMatchObject(near(product))
  }
})

// An even root is ambiguous: 2, 6, 18 and 2, −6, 18 share a₁, n and aₙ, and the sum 14 picks r =
// −3.
test.each([
  [geometric, { a1: 2, n: 3, an: 18, Sn: 14 }, { step: -3 }],
  [geometric, { a1: 2, n: 3, an: 18 }, { step: 3, note: 'También vale r = −3 (raíz de índice par).' }],
  [geometric, { a1: 1, step: -2, Sn: 11 }, { n: 5 }],
  [geometric, { a1: 5, an: 5, Sn: 20 }, { n: 4, step: 1 }],
  [geometric, { a1: 2, n: 3, Sn: 26 }, { step: 3, note: 'También vale r = −4.' }],
  [geometric, { a1: 12, step: 0.75, n: 10 }, { Sinf: 48 }],
  [arithmetic, { a1: 5, an: 5, Sn: 20 }, { n: 4, step: 0 }],
  [arithmetic, { a1: 5, step: 0, Sn: 20 }, { n: 4 }],
  [arithmetic, { a1: 10, step: -2, Sn: 28 }, { n: 4, note: 'También vale n = 7.' }],
])('the other sign or the next rule is tried (%#)', (solve, given, found) => {
  expect(solve(given)).toMatchObject(found)
})

test.each([
  [() => arithmetic({ a1: 1, step: 2, n: 4, Sn: 20 }), 'incompatibles con Sₙ'],
  [() => arithmetic({ a1: 1e-9, step: 2e-9, n: 4, Sn: 2e-8 }), 'incompatibles con Sₙ'],
  [() => arithmetic({ a1: 1, step: 2, an: 4 }), 'n = 2.5 no es un número natural'],
  [() => geometric({ a1: 1, step: -2, an: 2 }), 'incompatibles'],
  [() => geometric({ step: 2, an: 8, Sn: 16 }), 'a₁ = 0'],
  [() => geometric({ a1: 1, step: 2, n: 5000 }), 'demasiado grandes'],
  [() => interpolateMeans('arit', 0, 1, 1e9), 'como mucho 198'],
  [() => interpolateMeans('geom', 1, -8, 1), 'imposible con 1 medios'],
])('data that fit no progression are refused (%#)', (solve, said) => {
  expect(solve).toThrow(said)
})

test('two terms, and means', () => {
  expect(progressionFromTwoTerms('arit', 10, 29, 4, 11)).toMatchObject({ a1: 2, step: 3 })
  expect(progressionFromTwoTerms('geom', 2, 6, 4, 54)).toMatchObject({
    a1: 2,
    note: expect.stringContaining('−3'),
  })
  expect(interpolateMeans('geom', 2, 162, 3).terms).toEqual([2, 6, 18, 54, 162])
})
