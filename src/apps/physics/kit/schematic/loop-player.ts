import type { LoopUpdate } from './series-loop.ts'
import type { SwitchPosition } from './symbols.ts'

/** A series circuit in motion, from t = 0. */
export interface LoopRun {
  /** Of the switch, where there is one. */
  pos?: SwitchPosition
  at(t: number): { i: number; vC: number }
  /** The simulated seconds in a real one. */
  k: number
  /** The greatest current and voltage of the capacitor. */
  imax: number
  vCmax: number
  /** What the ammeter shows. */
  lectura(i: number): string
}

/** Plays the runs of a circuit; `build` makes the first one, or throws the sentence that says what is wrong with the data. */
export function createLoopPlayer<Run extends LoopRun>(build: () => Run, dotSpeed: number) {
  /** How far the dots have still to be moved. */
  let drift = 0
  const player = {
    run: undefined as Run | undefined,
    /** Why there is no run. */
    refusal: '',
    t: 0,
    restart(t = 0) {
      Object.assign(player, { run: undefined, refusal: '', t })
      try {
        player.run = build()
      } catch (error) {
        player.refusal = (error as Error).message
      }
    },
    /** Goes on with another run, such as the one that follows a flip of the switch. */
    follow(run: Run) {
      Object.assign(player, { run, t: 0 })
    },
    step(dt: number) {
      const { run } = player
      if (!run) return
      player.t += dt * run.k
      drift += (dotSpeed * dt * run.at(player.t).i) / run.imax
    },
    /** What the schematic shows now, with the way of its dots since it was last asked. */
    picture(): LoopUpdate | undefined {
      const { run, t } = player
      if (!run) return undefined
      const { i, vC } = run.at(t)
      const ds = drift
      drift = 0
      return { pos: run.pos ?? 'A', ds, frac: i / run.imax, carga: vC / run.vCmax, lectura: run.lectura(i) }
    },
  }
  return player
}
