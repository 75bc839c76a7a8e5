/*
 * Checks the special functions against reference values, their answers outside the domain, and the
 * levels of a finite well. Functions that return a number signal bad input with NaN, while
 * finiteWellLevels returns an empty list.
 */
import { expect, test } from 'vitest'
import {
  airyAi,
  airyBi,
  besselJ,
  besselJZero,
  besselY,
  finiteWellLevels,
  hermiteFunction,
} from './special-functions.ts'

// Reference values: SciPy 1.10 (scipy.special), the levels with brentq.
test.each<[string, (...args: number[]) => number, number[], number]>([
  ['J', besselJ, [0, 1], 0.7651976865579666],
  ['J', besselJ, [5, 0.3], 6.304432633771069e-7],
  ['J', besselJ, [-3, 4], -0.43017147387562193],
  ['J', besselJ, [10, 100], -0.05473217693547202],
  ['Y', besselY, [0, 0.01], -3.0054556370836463],
  ['Y', besselY, [-1, 4], -0.3979257105570999],
  ['Y', besselY, [5, 10], 0.13540304768936226],
  ['zero of J', besselJZero, [0, 1], 2.404825557695773],
  ['zero of J', besselJZero, [10, 3], 22.0469853646978],
  ['zero of J', besselJZero, [50, 1], 57.116899160119175],
  ['zero of J', besselJZero, [80, 4], 105.2210769061956],
  ['Ai', airyAi, [-20], -0.1764061270779843],
  ['Ai', airyAi, [1.99], 0.03545853857066805],
  ['Ai', airyAi, [2.5], 0.015725923380470484],
  ['Ai', airyAi, [10], 1.1047532552898654e-10],
  ['Bi', airyBi, [-1], 0.10399738949694468],
  ['Bi', airyBi, [10], 455641153.54822654],
  ['ψ', hermiteFunction, [0, 0], 0.7511255444649425],
  ['ψ', hermiteFunction, [60, 2], -0.24106350651472633],
])('%s %o %j', (_, f, args, expected) => {
  // The tolerance is absolute up to 1 and relative above it: Bi(10), near 4.6e8, may be off by
  // about 4.6e-5.
  expect(Math.abs(f(...args) - expected)).toBeLessThan(1e-13 * Math.max(1, Math.abs(expected)))
})

test('outside the domain there is no value, and no endless computation', () => {
  // A fractional order, Y at or below 0, and arguments past the limits that bound the work.
  const outside = [
    besselJ(0.5, 1),
    besselY(0, 0),
    besselY(0, -1),
    besselJ(0, 1e300),
    airyAi(Infinity),
    airyBi(61),
  ]
  expect([...outside, hermiteFunction(-1, 0), besselJZero(0, 0)].every(Number.isNaN)).toBe(true)
  expect([finiteWellLevels(0), finiteWellLevels(1e300)]).toEqual([[], []])
})

test('the levels of a finite well alternate in parity', () => {
  // A level is sought in each stretch of π/2 that starts below z0 = 4: from 0, π/2 and π, the last
  // cut off at 4. Hence three levels.
  const levels = finiteWellLevels(4)
  expect(levels.map(({ parity }) => parity)).toEqual(['par', 'impar', 'par'])
  const roots = [1.2523532340025887, 2.4745767873698292, 3.595304867161548]
  for (const [i, root] of roots.entries()) {
    expect(levels[i]!.z).toBeCloseTo(root, 13)
    // The energy is a fraction of the depth: (1.2523 / 4)² ≈ 0.098 for the lowest.
    expect(levels[i]!.E).toBeCloseTo((root / 4) ** 2, 13)
  }
})
