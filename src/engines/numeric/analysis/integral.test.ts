/*
 * Checks `integrate` against integrals whose answer is known, against functions that must end in a
 * given verdict, and against a limit on its work. Rows of the first table run on stretched copies
 * of the function and compare values; rows of the second run once and compare the fields of the
 * result.
 */
import { expect, test } from 'vitest'
import { integrate } from './integral.ts'

const { PI, SQRT2, abs, cos, exp, floor, log, sin, sqrt, tan } = Math
const oo = Number.POSITIVE_INFINITY
type Case<Expected> = [name: string, f: (x: number) => number, a: number, b: number, expected: Expected]

// Closed forms, or mpmath at 30 digits.
const values: Case<number>[] = [
  ['sin²x, whose period fits equal panels', (x) => sin(x) ** 2, 0, 4 * PI, 2 * PI],
  ['x·e^(−x²), flat nearly everywhere', (x) => x * exp(-x * x), 0, 30, 0.5],
  ['the same on a huge interval', (x) => x * exp(-x * x), 0, 1e9, 0.5],
  ['limits in reverse', (x) => x * x, 3, 0, -9],
  ['a semicircle whose ends round outside', (x) => sqrt(2 - x * x), -SQRT2, SQRT2, PI],
  ['the arc of a semicircle', (x) => 1 / sqrt(1 - x * x), -1, 1, PI],
  ['ln x', log, 0, 1, -1],
  ['ln x/√x', (x) => log(x) / sqrt(x), 0, 1, -4],
  ['x^−0.99', (x) => x ** -0.99, 0, 1, 100],
  ['√tan x, singular at no double', (x) => sqrt(tan(x)), 0, PI / 2, PI / SQRT2],
  ['nearly singular', (x) => 1 / sqrt(x + 1e-10), 0, 1, 2 * sqrt(1 + 1e-10) - 2e-5],
  ['singular inside', (x) => 1 / sqrt(abs(x - 0.3)), 0, 1, 2 * sqrt(0.3) + 2 * sqrt(0.7)],
  ['1/∛x across 0', (x) => 1 / Math.cbrt(x), -1, 8, 4.5],
  ['ten logarithmic points', (x) => log(abs(sin(x))), 0, 10 * PI, -10 * PI * log(2)],
  ['a hole', (x) => sin(x) / x, -1, 1, 1.892166140734366],
  ['a hole amid cancellation', (x) => (1 - cos(x)) / (x * x), 0, 1, 0.4863853762353227],
  ['steps', floor, 0, 20.5, 200],
  ['a jump next to an end', (x) => Number(x > 1e-4), 0, 1, 0.9999],
  ['a tall peak that is no pole', (x) => 1e-6 / ((x - 0.3) ** 2 + 1e-12), 0, 1, 3.141587891685031],
  ['a thousand waves', (x) => x * sin(1000 * x), 0, 2 * PI, -2 * PI * 1e-3],
  ['the bell', (x) => exp(-x * x), -oo, oo, sqrt(PI)],
  ['a bell far away', (x) => exp(-((x - 100) ** 2)), 0, oo, sqrt(PI)],
  ['a slow tail', (x) => x ** -1.1, 1, oo, 10],
  ['singular and infinite', (x) => exp(-x) / sqrt(x), 0, oo, sqrt(PI)],
]

test.each(values)('%s, at every scale', (_, f, a, b, expected) => {
  // Stretching x by `wide` and heights by `tall` multiplies the integral by both: x² from 3 to 0
  // at [1e-9, 1e-9] must give −9 · 1e-18. A fixed threshold in the integrator would show up here.
  for (const [wide, tall] of [
    [1, 1],
    [1e9, 1e-9],
    [1e-9, 1e9],
    [1e-9, 1e-9],
  ] as const) {
    // Without a larger finite limit, `bodyOf` starts from [−2, 2] whatever the scale, and a bell
    // 1e9 times wider would look flat there.
    if (wide !== 1 && !Number.isFinite(b)) continue
    const result = integrate((x) => tall * f(x / wide), a * wide, b * wide)
    if (result.kind !== 'value') return expect.fail(`${result.kind} at ${wide} × ${tall}`)
    // A ratio makes the tolerance relative, about 5e-9, but needs a nonzero `expected`; so sin x
    // over [−π, π] stands among the verdicts.
    expect(result.value / (expected * wide * tall)).toBeCloseTo(1, 8)
  }
})

test.each<Case<object>>([
  ['what cancels is 0', sin, -PI, PI, { kind: 'value', value: 0 }],
  ['1/x', (x) => 1 / x, -1, 2, { kind: 'diverges', at: 0 }],
  ['a principal value', (x) => 1 / (x - 1), 0, 2, { kind: 'diverges', at: expect.closeTo(1, 12) }],
  ['tan x', tan, 0, 2, { kind: 'diverges', at: expect.closeTo(PI / 2, 12) }],
  ['tan x up to its pole', tan, 0, PI / 2, { kind: 'diverges' }],
  ['a pole blurred by cancellation', (x) => 1 / (1 - sin(x)), 0, 2, { kind: 'diverges' }],
  ['a faint pole', (x) => 1 / sqrt(x) + 1e-9 / x ** 2, 0, 1, { kind: 'diverges' }],
  ['e^(1/x), which overflows', (x) => exp(1 / x), -1, 1, { kind: 'diverges', at: 0 }],
  ['the harmonic tail', (x) => 1 / x, 1, oo, { kind: 'diverges', at: oo }],
  ['1/(x ln x)', (x) => 1 / (x * log(x)), 2, oo, { kind: 'diverges' }],
  ['√x', sqrt, -4, 4, { kind: 'undefined' }],
  ['√x, a sliver outside', sqrt, -1e-5, 4, { kind: 'undefined' }],
  ['a gap inside', (x) => sqrt(x * x - 1e-4), -1, 2, { kind: 'undefined' }],
  ['a tail too slow to sum', (x) => 1 / (x * log(x) ** 2), 2, oo, { kind: 'unreliable' }],
  ['waves without end', sin, 0, oo, { kind: 'unreliable' }],
  ['too large for doubles', (x) => exp(x * x), 0, 30, { kind: 'unreliable' }],
])('verdict: %s', (_, f, a, b, expected) => {
  // Fields that a row leaves out are not compared, so a row without `at` accepts a pole reported
  // anywhere.
  expect(integrate(f, a, b)).toMatchObject(expected)
})

test('the work is bounded', () => {
  let calls = 0
  // Adding `0 * calls++` counts evaluations without changing the argument. Some 1.6e8 waves fit
  // into [0, 1], far more than 20,000 values can follow.
  const result = integrate((x) => sin(1e9 * x * x + 0 * calls++), 0, 1, { maxEvaluations: 20_000 })
  expect(result.kind).toBe('unreliable')
  // The margin of 1,000 is needed because `sumAround` calls the function without lowering `left`.
  expect(calls).toBeLessThan(21_000)
})
