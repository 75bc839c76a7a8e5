import {
  composeInstantField,
  locateScreenFringes,
  sampleInterferenceField,
  screenIntensityProfile,
} from '../../../../domain/physics/waves/interference.ts'
import { type RippleTankState, TANK } from './settings.ts'

export type TankRun = ReturnType<typeof startRun>

/** The tank's time, the phases of its sources, and the screen that gathers ψ². It follows the live state. */
export function startRun(state: RippleTankState, random = Math.random) {
  let [t, jump, sinceJump] = [0, 0, 0]
  let screen = blankScreen(state)
  const phases = () => [OMEGA * t, OMEGA * t + state.fase + (state.coh ? 0 : jump)] as const

  return {
    phases,
    step(dt: number) {
      t += dt
      sinceJump += dt
      if (sinceJump > COHERENCE_S) [jump, sinceJump] = [2 * Math.PI * random(), 0]
      if (state.vista === 'int') return
      const { column, heights, gathered } = screen
      composeInstantField(column, phases(), heights)
      for (let row = 0; row < ROWS; row++) gathered[row]! += heights[row]! ** 2 * dt
      screen.seconds += dt
    },
    /** Also after any change of the state. */
    borraPantalla() {
      screen = blankScreen(state)
    },
    /** Intensities by rows from the top, as parts of the panel's width. The measure grows until the screen has filled. */
    readScreen() {
      const { gathered, seconds, theory, scale, fringes } = screen
      const measured = Array.from(gathered, (sum) => sum / (scale * Math.max(seconds, FILLING_S)))
      return { measured, theory, fringes, seconds, filled: Math.min(1, seconds / FILLING_S) }
    },
  }
}

function blankScreen(state: RippleTankState) {
  const { x1, y0, y1 } = TANK
  const ys = Array.from({ length: ROWS }, (_, row) => y1 - ((row + 0.5) * (y1 - y0)) / ROWS)
  const scale = 1.12 * Math.max(...screenIntensityProfile(state, x1, ys, true)) || 1
  return {
    column: sampleInterferenceField(state, { ...TANK, x0: x1, nx: 1, ny: ROWS }),
    heights: new Float32Array(ROWS),
    gathered: new Float64Array(ROWS),
    seconds: 0,
    scale,
    theory: screenIntensityProfile(state, x1, ys, state.coh).map((intensity) => intensity / scale),
    fringes: state.coh ? locateScreenFringes(state, x1, y0, y1) : [],
  }
}

const OMEGA = 2 * Math.PI * 1.2
const COHERENCE_S = 0.08
const FILLING_S = 2.5
const ROWS = 200
