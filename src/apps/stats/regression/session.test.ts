/*
 * Runs a regression session without any page around it. A saved record is restored into live
 * state, edits and fits are asked of the session, and the fits are read once `ready` has resolved.
 * Each fit that is started replaces that promise, so it has to be read after the last `fit` call.
 */
import { expect, test } from 'vitest'
import { statsSchema } from '../state.ts'
import { createSession } from './session.ts'

function sessionOf(saved: object) {
  const state = statsSchema.restore(saved)
  const shown: boolean[] = []
  const session = createSession({ state }, (quick) => shown.push(quick))
  return { state, session, shown }
}
const slopeOf = ({ fits }: ReturnType<typeof createSession>) => fits.ranked[0]?.params[1]?.value

test('a dragged point takes the fit along', async () => {
  // Row 1 has no x, so the points are (0, 1), (1, 3) and (2, 5), with slope 2. Index 2 is
  // therefore row 3, and raising it to y = 9 gives (9 − 1)/2 = 4.
  const line = { L1: [0, null, 1, 2], L2: [1, 7, 3, 5] }
  const { state, session, shown } = sessionOf({ lists: line })
  session.fit()
  await session.ready
  expect(slopeOf(session)).toBeCloseTo(2, 12)
  for (const y of [6, 8, 9]) {
    session.move(2, 2, y)
    session.fit(true)
  }
  await session.ready
  expect(slopeOf(session)).toBeCloseTo(4, 12)
  expect(shown.at(-1)).toBe(true)
  expect(state.lists.L2).toEqual([1, 7, 3, 9])
})

test('points that a model refuses leave no older fit', async () => {
  const { state, session } = sessionOf({ lists: { L1: [1, 2, 3], L2: [-1, 2, 4] } })
  session.fit()
  await session.ready
  expect(session.fits.ranked).toHaveLength(1)
  state.reg.model = 'exponential'
  session.fit()
  await session.ready
  expect(session.fits).toMatchObject({ ranked: [], error: { message: expect.stringContaining('signo') } })
})

test('edits reach the row of their point, past incomplete rows, and touch no other', () => {
  // Rows 0, 2 and 3 are complete, so index 1 writes to row 2. The new point goes below the longer
  // list, to row 5, and index 2 then takes out row 3.
  const { state, session } = sessionOf({ lists: { L1: [1 / 3, null, 3, 4], L2: [10, 20, 30, 40, 50] } })
  session.move(1, 3.5, 35)
  session.add(6, 60)
  session.remove(2)
  expect([state.lists.L1, state.lists.L2]).toEqual([
    [1 / 3, null, 3.5, null, 6],
    [10, 20, 35, 50, 60],
  ])
})
