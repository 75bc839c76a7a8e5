/*
 * Runs the player without a clock for one time constant, flips to discharge and checks that the
 * charge carries over, for either polarity and for no battery.
 */
import { expect, test } from 'vitest'
import { createLoopPlayer } from '../../kit/schematic/loop-player.ts'
import { energyRows, startPhase } from './rc.ts'

test.each([12, -12, 0])('with %d V, a flip after one time constant goes on from the charge it finds', (E) => {
  const circuit = { kind: 'rc', R: 10_000, C: 1e-4, L: 0 } as const
  const player = createLoopPlayer(() => startPhase({ circuit, E }), 60)
  player.restart()
  // One time constant takes 1.2 s.
  for (let step = 0; step < 288; step++) player.step(1 / 240)
  expect(player.t).toBeCloseTo(1)
  const charging = player.run!
  expect(charging.at(player.t).vC).toBeCloseTo(E * (1 - 1 / Math.E))
  player.follow(startPhase(charging, false, charging.at(player.t).q))
  const carga = expect.closeTo(Math.sign(E) * (1 - 1 / Math.E))
  expect(player.picture()).toMatchObject({ pos: 'B', carga })
  // The target is 0 on discharge, so the battery's energy is 0 whatever charge flows.
  expect(energyRows(player.run!, 1).find(([name]) => name.includes('pila'))![1]).toMatch(/^0\sJ$/)
})
