/*
 * These tests drive the scene engine without a graphics stage or a worker. A fake stage records
 * what is drawn and which tickers run, and a fake client holds each extraction until the test ends
 * it. A test edits the live state through `change`, ends jobs by hand, then compares drawings,
 * statuses and the number of jobs.
 */
import { expect, test } from 'vitest'
import { createSceneEngine } from './engine.ts'
import type { ImplicitMesh } from './implicit/marching-cubes.ts'
import type { ImplicitJob } from './implicit/sampling.ts'
import type { Drawable } from './scene/drawings.ts'
import type { Ticker } from './scene/frame-loop.ts'
import { type Graph3dItem, normalizeGraph3dState } from './state.ts'

const TRIANGLE: ImplicitMesh = { positions: new Float32Array(9), indices: new Uint32Array([0, 1, 2]) }

/** An engine whose worker answers, and whose frames pass, when the test says so. */
function sceneOf(...lines: string[]) {
  const state = normalizeGraph3dState({ items: lines.map((src) => ({ src })), sliders: { a: { value: 1 } } })
  // Setting a known key again keeps its place in a Map, so the values stay in the order of first
  // drawing and can be compared by index.
  const drawn = new Map<Graph3dItem, Drawable | undefined>()
  const tickers = new Set<Ticker>()
  const jobs: (ImplicitJob & { end(result: ImplicitMesh | Error): Promise<void> })[] = []
  const run = (_key: string, job: ImplicitJob) =>
    new Promise<ImplicitMesh>((resolve, reject) => {
      const end = (result: ImplicitMesh | Error) => {
        result instanceof Error ? reject(result) : resolve(result)
        // The engine goes on in promise callbacks, which all run before `setImmediate` fires;
        // awaiting `end` therefore means the result has been dealt with.
        return new Promise<void>((done) => setImmediate(done))
      }
      jobs.push({ ...job, end })
    })
  const addTicker = (ticker: Ticker) => {
    tickers.add(ticker)
    return () => void tickers.delete(ticker)
  }
  const engine = createSceneEngine(
    { draw: (item, geo) => void drawn.set(item, geo), addTicker },
    { state, client: { run }, isPlaying: () => false, onStatus() {} },
  )
  function change(how: () => unknown) {
    how()
    // Removed items are forgotten first, then the rest are updated; unchanged ones return early on
    // their key.
    engine.prune()
    state.items.forEach(engine.update)
  }
  change(() => {})
  const slide = (value: number) => change(() => Object.assign(state.sliders.a!, { value }))
  return { state, engine, drawn, tickers, jobs, change, slide, item: state.items[0]! }
}

test('a slider rebuilds only what uses it, a new quality everything', () => {
  const { state, drawn, slide, change } = sceneOf('z = a x', 'z = y')
  function rebuiltBy(action: () => void) {
    const before = [...drawn.values()]
    action()
    return [...drawn.values()].map((geo, at) => geo !== before[at])
  }
  // The key of `z = y` holds no slider value, so it stays equal and the same geometry object
  // remains.
  expect(rebuiltBy(() => slide(2))).toEqual([true, false])
  expect(rebuiltBy(() => change(() => Object.assign(state.settings, { quality: 'alta' })))).toEqual([
    true,
    true,
  ])
})

test.each([
  [{ src: 'z = x' }, 'mesh', { label: 'Superficie z = f(x,y)' }],
  [{ src: 'x = y = 2' }, undefined, { error: 'Una ecuación lleva un solo signo «=».' }],
  [{ visible: false }, undefined, { label: 'Superficie implícita' }],
])('a late surface or failure does not undo %o', async (patch, type, status) => {
  for (const result of [TRIANGLE, new Error('late')]) {
    const { engine, drawn, jobs, change, item } = sceneOf('x^2+y^2+z^2=9')
    expect(engine.statusOf(item).busy).toBe(true)
    change(() => Object.assign(item, patch))
    await jobs[0]!.end(result)
    // `toEqual` skips undefined properties, so the `error: undefined` of a successful status does
    // not matter.
    expect([drawn.get(item)?.type, engine.statusOf(item)]).toEqual([type, status])
  }
})

test('a moving slider keeps one job in flight, draws it, and goes on with the newest value; a new box does not wait', async () => {
  const { state, drawn, jobs, slide, change, item } = sceneOf('x^2+y^2+z^2=a')
  // The job for 1 is running and its frame holds no slider values, so 2, 3 and 4 start nothing;
  // the update after its end asks for 4.
  for (const value of [2, 3, 4]) slide(value)
  await jobs[0]!.end(TRIANGLE)
  expect(drawn.get(item)?.type).toBe('implicitMesh')
  expect(jobs.map(({ pv }) => pv.a)).toEqual([1, 4])
  change(() => Object.assign(state.settings.box, { x: [0, 1] }))
  expect(jobs).toHaveLength(3)
})

test('a failed job is told once and not tried over and over', async () => {
  const { engine, jobs, item } = sceneOf('x^2+y^2+z^2=9')
  // The key outlives the failure, so the update that follows returns at once.
  await jobs[0]!.end(new Error('falló'))
  expect([jobs.length, engine.statusOf(item).error, engine.statusOf(item).busy]).toEqual([
    1,
    'falló',
    undefined,
  ])
})

test('what was removed while it was computed or swept is never drawn', async () => {
  const { state, engine, drawn, tickers, jobs, change } = sceneOf('x^2+y^2+z^2=9', 'rev(x, 0, 1)')
  // The second sweep of the same item stops the first, which leaves one ticker.
  expect([0, 1, 1].map((at) => engine.animateRevolution(state.items[at]!))).toEqual([false, true, true])
  expect(tickers.size).toBe(1)
  change(() => state.items.splice(0))
  await jobs[0]!.end(TRIANGLE)
  expect([tickers.size, ...drawn.values()]).toEqual([0, undefined, undefined])
})
