/*
 * Runs whole flights and compares their landing time, range, greatest height and impact speed with
 * known figures, then checks the reported acceleration against the change in velocity. Between
 * them the cases reach all three drag laws, and one asks for quadratic drag with k = 0, which must
 * fly as in a vacuum.
 */
import { expect, test } from 'vitest'
import { type DragLaw, projectileStateAt, simulateProjectile } from './projectile.ts'

// Those with air are from an integrator of order 8 at a tolerance of 10⁻¹³.
test.each<[number, number, number, number, DragLaw, number, number[]]>([
  [20, 45, 0, 10, 'none', 0.2, [Math.sqrt(8), 40, 10, 20]],
  [20, 30, 40, 10, 'quad', 0, [4, 40 * Math.sqrt(3), 45, Math.sqrt(1200)]],
  [20, 45, 0, 10, 'linear', 1e-12, [Math.sqrt(8), 40, 10, 20]],
  [1, 45, 100, 9.81, 'linear', 2, [20.95944, 0.353553391, 100.023273, 4.905]],
  [100, 1, 0, 1, 'quad', 0.1, [1.27575015, 26.2122503, 0.234168563, 7.28654039]],
  [100, 89, 100, 1, 'linear', 2, [300.48477, 0.872620322, 148.666596, 0.5]],
  [100, 89, 100, 1, 'quad', 0.1, [49.6031626, 0.997029937, 134.536997, 3.16227766]],
  [1, 1, 0, 25, 'linear', 0.01, [0.00139618927, 0.00139596687, 6.09170146e-6, 0.999986041]],
  [1, 1, 0, 25, 'quad', 0.001, [0.00139619219, 0.00139597857, 6.09172697e-6, 0.999998604]],
  [1, 89, 100, 25, 'quad', 0.1, [6.80414306, 0.0179991915, 100.019954, 15.8113883]],
  [20, 45, 0, 9.81, 'quad', 0.01, [2.67328857, 31.3229266, 8.78272287, 15.7176571]],
])('v₀ = %d, θ = %d°, h₀ = %d, g = %d, %s drag of %d lands right', (v0, deg, h0, g, drag, k, expected) => {
  const run = simulateProjectile({ v0, deg, h0, g, drag, k })
  // The expected figures run from about 6·10⁻⁶ to 300, so ratios are compared and not differences.
  for (const [at, figure] of [run.T, run.R, run.H, run.vImpact].entries()) {
    expect(figure / expected[at]!).toBeCloseTo(1, 7)
  }
  // The landing row is written with a height of exactly 0, so strict equality holds.
  expect(run.pts.at(-1)).toEqual([run.R, 0])
})

test.each(['linear', 'quad'] as const)('under %s drag the acceleration is that of the motion', (drag) => {
  const run = simulateProjectile({ v0: 30, deg: 50, h0: 0, g: 9.81, drag, k: 0.05 })
  // Three moments before the landing, for a central difference over 0.002 s.
  const [before, now, after] = [0.999, 1, 1.001].map((t) => projectileStateAt(run, t))
  for (const axis of [0, 1] as const) {
    expect(now!.acc[axis]).toBeCloseTo((after!.vel[axis] - before!.vel[axis]) / 0.002, 4)
  }
})
