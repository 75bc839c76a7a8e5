import {
  analyzeDoppler,
  computeMachNumber,
  findUnshiftedArrival,
  listHeardSounds,
  listWavefronts,
  measureFrontSpacing,
  traceLateralPass,
} from '../../../../domain/physics/waves/doppler.ts'
import type { DopplerState } from './settings.ts'

/** Half the diagonal of the scene, in wavelengths. */
export const SCENE_RADIUS = Math.hypot(14, 8)

export type DopplerScene = ReturnType<typeof planPass>

/** All that follows from the settings and does not change as the source goes by. */
export function planPass({ f, v, vs, vo, dL }: DopplerState) {
  const [lam, T, s, M] = [v / f, 1 / f, vs < 0 ? -1 : 1, computeMachNumber(vs, v)]
  const xs0 = -s * Math.min(11, 60 * M) * lam
  const tEnd = vs === 0 ? 60 * T : Math.min(240 * T, (13 * lam + Math.abs(xs0)) / Math.abs(vs))
  const base = { f, v, us: vs, xs0 }
  const d = dL * lam
  return {
    ...{ lam, T, s, M, tEnd, base, d, vo },
    analysis: analyzeDoppler({ ...base, uo: vo }),
    /** The instant shown after a change, while paused. */
    tSnap: Math.min(0.45 * tEnd, 18 * T),
    curva: traceLateralPass({ ...base, xo0: 0, d, t0: 0, t1: tEnd, n: 500 }),
    propia: findUnshiftedArrival({ ...base, xo0: 0, d }),
    /** What the lateral observer hears long before the pass and long after it. */
    far: [M < 1 ? (f * v) / (v - Math.abs(vs)) : NaN, (f * v) / (v + Math.abs(vs))] as const,
  }
}

export type Moment = ReturnType<typeof momentOf>

export function momentOf({ base, lam }: DopplerScene, { xA, xB, dL, vo }: DopplerState, t: number) {
  const x = base.xs0 + base.us * t
  const fronts = listWavefronts({ ...base, t, rMax: 2.2 * SCENE_RADIUS * lam, max: 120 })
  const observer = (name: 'A' | 'B' | 'L', series: number, xo0: number, yo: number, uo: number) => ({
    name,
    series,
    speed: uo,
    at: [xo0, yo] as const,
    heard: listHeardSounds({ ...base, xo0, yo, uo }, t).map(({ f }) => f),
  })
  const observers = [
    observer('A', 2, xA * lam + vo * t, 0, vo),
    observer('B', 3, xB * lam + vo * t, 0, vo),
    observer('L', 5, 0, dL * lam, 0),
  ] as const
  return { t, x, fronts, observers, spacing: measureFrontSpacing(fronts.lista, x, base.us) }
}
