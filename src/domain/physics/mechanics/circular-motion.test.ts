/*
 * Checks circular motion against numerical derivatives, then its speed and period in the limiting
 * cases.
 */
import { expect, test } from 'vitest'
import { circularMotionAt } from './circular-motion.ts'

test('velocity and acceleration are the derivatives of the position', () => {
  const [before, now, after] = [0.9999, 1, 1.0001].map((t) => circularMotionAt(2, -3, 0.5, t))
  for (const axis of [0, 1] as const) {
    expect(now!.v[axis]).toBeCloseTo((after!.pos[axis] - before!.pos[axis]) / 2e-4, 5)
    expect(now!.acVec[axis] + now!.atVec[axis]).toBeCloseTo((after!.v[axis] - before!.v[axis]) / 2e-4, 5)
  }
})

test('speed and period are positive when it turns clockwise, and only an even motion has a period', () => {
  expect(circularMotionAt(2, -Math.PI, 0, 1)).toMatchObject({ speed: 2 * Math.PI, T: 2 })
  expect(circularMotionAt(2, 0, 0, 3)).toMatchObject({ speed: 0, T: Infinity })
  // In doubles 0.1 · 3 is slightly more than 0.3, so a speed of exactly 0 needs a sum that absorbs
  // the rounding.
  expect(circularMotionAt(2, 0.3, -0.1, 3)).toMatchObject({ speed: 0, T: Number.NaN })
})
