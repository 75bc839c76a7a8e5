import { lissajousPoint } from '../../../../domain/physics/waves/lissajous.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { FIELDS, type LissajousState, modelOf } from './settings.ts'

export type Run = ReturnType<typeof startRun>

/** The spot's way through time, the trail that it leaves, and a phase that may drift. It follows the live settings. */
export function startRun(settings: LissajousState) {
  const run = {
    t: 0,
    /** Of the screen: the trail fades in it, however slowly the clock goes. */
    realTime: 0,
    /** The spot's places, the oldest first, each with the real time at which it was lit. */
    trail: [] as { at: Point; lit: number }[],
    /** The phase is that of the settings at `since`, and gains `speed` degrees a second. */
    drift: { since: 0, speed: 0 },
    phaseAt: (t: number) => settings.delta + run.drift.speed * (t - run.drift.since),
    modelAt: (t: number) => modelOf(settings, run.phaseAt(t)),
    spotAt: (t: number): Point => lissajousPoint(run.modelAt(t), t),
    step(dt: number) {
      run.t += dt
      run.trail.push({ at: run.spotAt(run.t), lit: run.realTime })
    },
    fade(seconds: number) {
      run.realTime += seconds
      const { tau } = settings
      const isLit = ({ lit }: { lit: number }) => tau === FIELDS.tau.max || run.realTime - lit < 4.6 * tau
      run.trail.splice(0, Math.max(run.trail.findIndex(isLit) - 1, run.trail.length - MOST_TRAIL_POINTS))
    },
    /** From now on the phase is that of the settings, and drifts as they say. */
    startDrift() {
      run.drift = { since: run.t, speed: settings.deriva ? settings.vDeriva : 0 }
    },
  }
  return run
}

/** Thirty seconds of the clock. */
const MOST_TRAIL_POINTS = 7200
