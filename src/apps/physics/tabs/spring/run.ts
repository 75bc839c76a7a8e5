import { makeSpringModel, type SpringState } from '../../../../domain/physics/mechanics/oscillator.ts'
import type { Settings } from './settings.ts'

export type Run = ReturnType<typeof startRun>

/** One motion from t = 0, with the sizes by which it is drawn. */
export function startRun({ mode, m, k, b, x0, v0, forced, F0, w, g }: Settings) {
  const model = makeSpringModel({
    m,
    k,
    b,
    x0,
    v0,
    F0: forced ? F0 : 0,
    w: forced ? w : 0,
  })
  const peak = { x: 0, v: 0, a: 0 }
  function notePeaks(state: SpringState) {
    for (const name of ['x', 'v', 'a'] as const) peak[name] = Math.max(peak[name], Math.abs(state[name]))
  }
  const foreseen = Math.max(10, 6 * model.datos.T0)
  for (let i = 0; i < 900; i++) notePeaks(model.estado((foreseen * i) / 899))

  const run = {
    model,
    hanging: mode === 'vertical',
    weight: m * g,
    /** How far the weight stretches the spring at rest. */
    stretch: (m * g) / k,
    state: model.estado(0),
    /** Done by the external force so far. */
    work: 0,
    /** The largest magnitudes, foreseen or met: they scale the arrows. */
    peak,
    /** The length that all others of the scene are multiples of. It grows with a motion that outgrows it. */
    L: Math.max(peak.x, 0.02),
    step(dt: number) {
      const { t } = run.state
      if (forced) run.work += model.trabajo(t, t + dt)
      run.state = model.estado(t + dt)
      notePeaks(run.state)
      if (peak.x > 1.3 * run.L) run.L = 1.4 * peak.x
    },
  }
  return run
}
