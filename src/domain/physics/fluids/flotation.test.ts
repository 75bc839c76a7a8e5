/*
 * Checks the floating-cube, dynamometer and crown formulas against hand-worked figures, and the
 * step-by-step motion against the closed-form equilibrium. One tank, changed field by field,
 * serves the statics; the motion runs over every pairing of cube and liquid.
 */
import { expect, test } from 'vitest'
import {
  CubeMaterials,
  dynamometerReading,
  flotationEquilibrium,
  solveCrown,
  stepFloatingCube,
  tankHeight,
} from './flotation.ts'
import { HydroLiquids } from './hydrostatics.ts'

const TANK = { a: 0.1, L: 0.2, H0: 0.2, rhoc: 500, rhof: 1000 }

// In the first row the bottom rests at 0.2 − 0.05 · (1 − 0.25) = 0.1625, because the cube's share
// of the tank's area, 0.25, raises the level as it sinks in.
test.each([
  [{}, { estado: 'flota', y: 0.1625, H: 0.2125, N: 0 }],
  [{ H0: 0.015 }, { estado: 'apoyado', y: 0, H: 0.02, N: 0.3 * 9.80665 }],
  [{ rhoc: 2700 }, { estado: 'hunde', y: 0, H: 0.225, N: 1.7 * 9.80665 }],
  [{ rhoc: 1000 }, { estado: 'indiferente', y: 0.0625, H: 0.225, N: 0 }],
])('a litre cube with %o rests as %o', (changes, { estado, y, H, N }) => {
  const close = { y: expect.closeTo(y, 9), H: expect.closeTo(H, 9), N: expect.closeTo(N, 9) }
  expect(flotationEquilibrium({ ...TANK, ...changes })).toMatchObject({ estado, ...close })
})

test.each([
  { a: 0.02, L: 0.6, H0: 0.4 },
  { a: 0.15, L: 0.16, H0: 0.2 },
])('every cube settles in every liquid without leaping out, in %o', (sizes) => {
  for (const cube of CubeMaterials) {
    for (const liquid of HydroLiquids) {
      const tank = { ...sizes, rhoc: cube.rho, rhof: liquid.rho }
      const rest = flotationEquilibrium(tank)
      for (const start of [0, tankHeight(tank) - tank.a]) {
        let [motion, highest, still] = [{ y: start, v: 0 }, 0, 0]
        // At most 120 s of motion; 240 slow steps in a row, one second, count as rest, so a
        // turning point does not.
        for (let i = 0; i < 240 * 120 && still < 240; i++) {
          motion = stepFloatingCube(tank, motion, 1 / 240)
          highest = Math.max(highest, motion.y)
          still = Math.abs(motion.v) < 1e-5 ? still + 1 : 0
        }
        const name = `${cube.name} in ${liquid.name} from ${start}`
        expect(still, name).toBe(240)
        // Strictly less: the step clamps y to this height, so a cube that leapt out would equal
        // it.
        expect(highest, name).toBeLessThan(tankHeight(tank))
        // A neutral cube has no single resting height, so only its staying on the floor is
        // checked.
        if (rest.estado !== 'indiferente') expect(motion.y, name).toBeCloseTo(rest.y, 4)
        else if (start === 0) expect(motion.y, name).toBe(0)
      }
    }
  }
})

test('the dynamometer reads the apparent weight, and nothing once the cube floats', () => {
  // Lowered 0.03, it is 0.03 / 0.75 = 0.04 deep: 2.7 kg less 0.4 kg of water.
  expect(dynamometerReading({ ...TANK, rhoc: 2700 }, 0.03).T).toBeCloseTo(2.3 * 9.80665)
  expect(dynamometerReading(TANK, 0.1)).toMatchObject({ T: 0, flojo: true, s: expect.closeTo(0.05) })
})

test('two weighings give away the silver, unless the crown floats', () => {
  const { V, measured } = solveCrown({ m: 1, f: 0.7, rhof: 998 })
  expect(V * 1e6).toBeCloseTo(64.868, 3)
  expect(measured!.f).toBeCloseTo(0.7, 9)
  expect(solveCrown({ m: 1, f: 0, rhof: 13534 })).toMatchObject({ T: 0, measured: null })
})
