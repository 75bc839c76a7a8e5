import { type OdeField, stepRk4 } from '../../../../domain/ode/runge-kutta.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import type { Point, Sheet } from '../../kit/painters/lines.ts'
import type { Settings } from './settings.ts'

/** One release of a pendulum, simple or double, from t = 0: all that the tab asks of it. */
export interface Swing {
  step(dt: number): void
  time(): number
  /** How far from the pivot it can get, and how high above it; negative when it stays below. */
  reach: number
  top: number
  /** The bobs, from the pivot outwards. */
  bobs(): Point[]
  /** The settings that release it with a bob pulled towards a point. */
  pulled(bob: number, to: Point): Partial<Settings>
  draw(sheet: Sheet): void
  charted(): number[]
  energies(): [kinetic: number, potential: number]
  readouts(): ([name: string, value: string] | false)[]
  workedSteps(): StepRecord[]
}

/**
 * One step of the clock. In a single Runge–Kutta step, a light bob whipped by a heavy one would lose most of its energy: `pace` is
 * how fast that may go, in radians per second.
 */
export function advance(field: OdeField, state: number[], dt: number, pace = 0): number[] {
  const substeps = clamp(Math.ceil(240 * dt * pace), 16, 200)
  let next = state
  for (let i = 0; i < substeps; i++) next = stepRk4(field, 0, next, dt / substeps)
  return next
}

export const PIVOT: Point = [0, 0]
export const DEGREE = Math.PI / 180

export const hangFrom = ([x, y]: Point, length: number, angle: number): Point => [
  x + length * Math.sin(angle),
  y - length * Math.cos(angle),
]

/** In degrees. */
export const angleBetween = (from: Point, to: Point): number =>
  Math.atan2(to[0] - from[0], from[1] - to[1]) / DEGREE

/** In pixels: a ball of that mass. */
export const bobRadius = (mass: number): number => 5 + 6 * Math.cbrt(mass)
