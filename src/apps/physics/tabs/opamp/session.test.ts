/*
 * Drives the tab's logic without a page: typed texts become an experiment, the experiment becomes
 * a session, and the session is stepped by hand. The first tests follow the beam and the readings
 * under it, and another checks how phases are read. The last walks through each configuration and
 * variant, checking that its figures, formulas and drawn circuit agree with the simulated
 * channels.
 */
import katex from 'katex'
import { expect, test, vi } from 'vitest'
import { OpAmpConfigTable } from '../../../../domain/physics/op-amp/configurations.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { opAmpFormulaSteps } from './formulas.ts'
import { LAYOUTS } from './layouts.ts'
import { figuresOf, liveLine } from './readings.ts'
import { startSession } from './session.ts'
import { CONFIG_IDS, OPAMP_FIELDS, readExperiment, type Settings } from './settings.ts'

/**
 * `changes` replaces whole top-level settings, so a test that alters one configuration passes a
 * complete `datos`. `sweepOn` polls with `step(0)`, which asks for the next sweep without moving
 * the beam. It can turn true only once progress has reached 1.
 */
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

test.each([
  ['90º', 90],
  ['90 grados', 90],
  ['π/2', 90],
  ["30°15'", 30.25],
])('a phase of %s is %d degrees', (fase, degrees) => {
  const settings = saved.record(OPAMP_FIELDS).defaults() as Settings
  // Only the chosen configuration's texts are read, so this relies on `inversor` being the default
  // `cfg`.
  settings.datos.inversor!.e.Vi!.fase = fase
  expect(readExperiment(settings).signals[0]!.fase).toBe(degrees)
})

/**
 * The second variant is the one that `other: true` selects, hence `at === 1`. A configuration
 * without variants still yields one case.
 */
const CIRCUITS = CONFIG_IDS.flatMap((id) =>
  (OpAmpConfigTable[id].variants ?? ['']).map((variant, at) => [id, variant, at === 1] as const),
)

test.each(CIRCUITS)('%s %s is simulated, explained and wired', async (cfg, _, other) => {
  const datos = saved.record(OPAMP_FIELDS).defaults().datos as Settings['datos']
  datos[cfg]!.other = other
  const { session } = await start({ cfg, datos })
  expect(JSON.stringify(figuresOf(session))).not.toContain('—')
  const steps = opAmpFormulaSteps(session.experiment, session.simulator.circuit.noiseGain)
  for (const { latex } of steps) katex.renderToString(latex!, { throwOnError: true, strict: 'ignore' })

  const channels = session.channels.map(({ key }) => key)
  const probed: string[] = []
  // Neighbouring points must share x or y, so wires run only straight across or up: "0,0 4,0 4,3"
  // passes and "0,0 4,3" fails. A leading ~ or _ is dropped before the numbers are read.
  const isWired = (path: string) =>
    path
      .split(' ')
      .map((point) => point.replace(/^[~_]/, '').split(',').map(Number))
      .every(([x, y], k, points) => !k || x === points[k - 1]![0] || y === points[k - 1]![1])
  const none = () => {}
  LAYOUTS[cfg](
    {
      wire: (path) => expect(isWired(path), path).toBe(true),
      branch: (_, path) => expect(isWired(path), path).toBe(true),
      source: (input) => void (typeof input === 'number' && probed.push(`u${input}`)),
      probe: (channel) => void probed.push(channel),
      ...{ junctions: none, ground: none, opAmp: none, terminal: none },
    },
    other,
  )
  // Both lists are sorted because drawing order is free, but a channel probed twice or left out
  // still fails.
  expect(probed.sort()).toEqual(channels.sort())
})
