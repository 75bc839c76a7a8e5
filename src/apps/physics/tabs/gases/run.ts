import {
  type GasState,
  GasTable,
  rmsSpeed,
  seedMolecules,
  stepMolecules,
} from '../../../../domain/physics/heat/ideal-gas.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import type { Process } from './process.ts'

export type Run = ReturnType<typeof startRun>

/** The height of the full cylinder, in widths. */
export const CYLINDER_HEIGHT = 1.6
export const FLASH_SECONDS = 0.3

/** The gas as it is seen: its state glides to the final one, and its molecules fly. */
export function startRun({ law, s1, s2, n, ranges, seen }: Process) {
  const largest =
    law === 'gaylussac' ? 1.9 * s1.V : law === 'charles' ? (s1.V * ranges.T[1]) / s1.T : ranges.V[1]
  const capacity = 1.05 * largest
  const shown = { ...(seen === 1 ? s1 : s2) }
  const fill = () => clamp(shown.V / capacity, 0.02, 1)
  let [hits, counted] = [0, 0]

  const run = {
    shown,
    /** The volume under the piston at the top of its travel. */
    capacity,
    fill,
    molecules: seedMolecules(clamp(Math.round(36 * Math.cbrt(n / 0.4)), 14, 90), CYLINDER_HEIGHT * fill()),
    flashes: [] as { x: number; age: number }[],
    /** Hits on the piston in a second, smoothed. */
    hitRate: 0,
    jumpTo(state: GasState) {
      const before = fill()
      Object.assign(shown, state)
      for (const molecule of run.molecules) molecule.y *= fill() / before
    },
    step(dt: number, target: GasState, molarMass: number) {
      shown.V += ((target.V - shown.V) * dt) / 0.12
      shown.P += ((target.P - shown.P) * dt) / 0.12
      shown.T += ((target.T - shown.T) * dt) / 0.25
      const speed = clamp((0.9 * rmsSpeed(shown.T, molarMass)) / AIR_SPEED, 0.06, 4)
      stepMolecules(run.molecules, speed * dt, CYLINDER_HEIGHT * fill(), (x) => {
        hits++
        if (run.flashes.length < 40) run.flashes.push({ x, age: 0 })
      })
      for (const flash of run.flashes) flash.age += dt
      run.flashes = run.flashes.filter(({ age }) => age < FLASH_SECONDS)
      counted += dt
      if (counted < 0.5) return
      run.hitRate = run.hitRate ? 0.65 * run.hitRate + (0.35 * hits) / counted : hits / counted
      hits = counted = 0
    },
  }
  return run
}

const AIR_SPEED = rmsSpeed(300, GasTable[0]!.M)
