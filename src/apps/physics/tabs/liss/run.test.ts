/*
 * Drives a run by hand, 240 steps a second, to check its drifting phase and the length of its
 * trail.
 */
import { expect, test } from 'vitest'
import { record } from '../../../../kit/frames/schema.ts'
import { startRun } from './run.ts'
import { FIELDS } from './settings.ts'

test('the phase drifts on from where it is, and the trail keeps what still glows', () => {
  const settings = { ...record(FIELDS).defaults(), delta: 30, deriva: true, vDeriva: 20, tau: 1 }
  const run = startRun(settings)
  run.startDrift()
  for (let step = 0; step < 240 * 10; step++) {
    run.step(1 / 240)
    run.fade(1 / 240)
  }
  // Ten seconds at 20°/s add 200° to the initial 30°.
  expect(run.phaseAt(run.t)).toBeCloseTo(230)
  // After 4.6 time constants, 1 % of the glow is left.
  expect(run.trail.length / 240).toBeCloseTo(4.6, 1)
  Object.assign(settings, { delta: 230, vDeriva: 5 })
  // Anchored again at 230°, two seconds at 5°/s add 10°.
  run.startDrift()
  expect(run.phaseAt(run.t + 2)).toBeCloseTo(240)
})
