/*
 * Plays sequences of down, move and up into a finger reader wired to a real viewport, and checks
 * what the plane then shows and which callbacks came. `touch` builds a new pair for each test, so
 * no finger or view carries over. Pans and zooms are judged by the world coordinates under a
 * pixel, drags and clicks by a log of words.
 */
import { expect, test } from 'vitest'
import { createFingerReader, type Drag } from './fingers.ts'
import { Viewport } from './viewport.ts'

/** Fingers on a plane of which one part, left of 20, can be dragged. */
function touch({ clicks = false } = {}) {
  const vp = new Viewport({ width: 400, height: 300 })
  const said: string[] = []
  const drag: Drag = { clicks, move: (x, y) => said.push(`drag ${x} ${y}`), end: () => said.push('end') }
  const fingers = createFingerReader({
    pan: (dx, dy) => vp.pan(dx, dy),
    zoom: (x, y, factor) => vp.zoomAt(x, y, factor),
    press: (x) => (x < 20 ? drag : null),
    click: (x, y) => said.push(`click ${x} ${y}`),
  })
  const worldAt = (x: number, y: number) => [vp.toWorldX(x), vp.toWorldY(y)]
  // Reading the log empties it, so an expectation sees only what came since the last reading.
  return { ...fingers, worldAt, said: () => said.splice(0).join(', ') }
}

const near = (point: number[]) => point.map((value) => expect.closeTo(value, 9))

test('what lies under two fingers stays there, and the one that is left goes on without a jump', () => {
  const { down, move, up, worldAt, said } = touch()
  down(1, { x: 100, y: 100 })
  down(2, { x: 140, y: 130 })
  const held = [worldAt(100, 100), worldAt(140, 130)]
  // The fingers stay on one line, so there is no turn to lose; their distance goes from 50 to 75
  // to 100 px.
  move(1, { x: 80, y: 85 })
  move(2, { x: 160, y: 145 })
  expect([worldAt(80, 85), worldAt(160, 145)]).toEqual(held.map(near))
  up(1, { x: 80, y: 85 })
  move(2, { x: 190, y: 145 })
  expect(worldAt(190, 145)).toEqual(near(held[1]!))
  up(2, { x: 190, y: 145 })
  expect(said()).toBe('')
})

test('a press is a click unless it moves away, is joined by a finger or is taken by the system', () => {
  const { down, move, up, said } = touch()
  const at = { x: 50, y: 50 }
  down(1, at)
  move(1, { x: 52, y: 52 })
  up(1, { x: 52, y: 52 })
  expect(said()).toBe('click 52 52')

  // Going 10 px away passes the reach of 4 px, and coming back does not restore the click.
  down(1, at)
  move(1, { x: 60, y: 50 })
  move(1, at)
  up(1, at)
  down(1, at)
  down(2, { x: 90, y: 50 })
  up(2, { x: 90, y: 50 })
  up(1, at)
  down(1, at)
  up(1)
  expect(said()).toBe('')
})

test('a press on an axis is a click when it lets go at once, and none when it begins a pinch', () => {
  const { down, move, up, said } = touch({ clicks: true })
  down(1, { x: 10, y: 50 })
  // The drag is ended before the click is told, hence this order in the log.
  up(1, { x: 11, y: 50 })
  expect(said()).toBe('end, click 11 50')
  down(1, { x: 10, y: 50 })
  move(1, { x: 30, y: 50 })
  up(1, { x: 30, y: 50 })
  expect(said()).toBe('drag 30 50, end')
  down(1, { x: 10, y: 50 })
  down(2, { x: 90, y: 50 })
  up(1, { x: 10, y: 50 })
  up(2, { x: 90, y: 50 })
  expect(said()).toBe('end')
})

test('a drag of the canvas’s own ends when a second finger comes, which then zooms', () => {
  const { down, move, up, worldAt, areBusy, said } = touch()
  const before = worldAt(10, 50)
  down(1, { x: 10, y: 50 })
  move(1, { x: 30, y: 60 })
  expect([worldAt(10, 50), areBusy()]).toEqual([before, true])
  down(2, { x: 130, y: 60 })
  expect(said()).toBe('drag 30 60, end')
  move(2, { x: 230, y: 60 })
  // The distance has doubled from 100 to 200 px, so 200 px now span the 2.5 units that 100 px did
  // at 40 px per unit.
  expect(worldAt(230, 60)[0]! - worldAt(30, 60)[0]!).toBeCloseTo(100 / 40, 9)
  up(1)
  up(2)
  expect([said(), areBusy()]).toEqual(['', false])
})
