import { expect, test, vi } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { liveLine } from './readings.ts'
import { startSession } from './session.ts'
import { OPAMP_FIELDS, readExperiment, type Settings } from './settings.ts'

async function start(changes: Partial<Settings> = {}, isStill = false) {
  const settings = Object.assign(saved.record(OPAMP_FIELDS).defaults(), changes) as Settings
  const session = await startSession(readExperiment(settings), new AbortController().signal, isStill)
  const read = () => liveLine(session).replaceAll('\u00A0', ' ')
  const sweepOn = () => vi.waitFor(() => expect(session.step(0)).toBe(true))
  return { session, read, sweepOn }
}

test('the beam waits for the next sweep, and the readings are those of its place', async () => {
  const { session, read, sweepOn } = await start({ modo: 'ideal' })
  expect(read()).toBe('t = 2 ms · Vi = 0 V · Vo = 0 V')
  expect(session.step(0.1)).toBe(false)
  expect(session.beam()).toBe(1)
  const first = session.sweep
  await sweepOn()
  expect(session.previous).toBe(first)
  // An eighth of the screen is a quarter of the first of two cycles.
  expect(session.step(0.5)).toBe(false)
  expect(read()).toBe('t = 249 µs · Vi = 1 V · Vo = −4,7 V')
})

test('without motion every sweep is shown whole', async () => {
  const { session, sweepOn } = await start({ modo: 'ideal' }, true)
  await sweepOn()
  session.step(0.5)
  expect(session.beam()).toBe(1)
})
