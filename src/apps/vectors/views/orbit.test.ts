/*
 * Runs the orbit on a real model and a freshly built scene, with no canvas at all. Each test
 * projects a known point through the current camera to learn where to press, drags from there, and
 * reads the result back from the component texts or the camera.
 */
import { expect, test } from 'vitest'
import { VectorObjectModel } from '../objects/model.ts'
import { buildVectorScene } from '../scene/scene.ts'
import { schema } from '../state.ts'
import { createOrbit } from './orbit.ts'

/** Space with u = (1/3, 2, 3), as it is first seen. */
function space() {
  const nothing = () => {}
  const model = new VectorObjectModel(schema.restore({ dim: 3 }), nothing, () => 'deg', nothing)
  model.command('u = (1/3, 2, 3)')
  const explained: string[] = []
  const orbit = createOrbit({
    model,
    scene: () => buildVectorScene(model, undefined, 1),
    size: { width: 300, height: 220 },
    redraw: nothing,
    explain: ({ name }) => explained.push(name),
  })
  const u = () => model.state.items[0]!.comps!
  // Holds for the first sight only: once the view has been refitted, the tip must be projected
  // anew.
  const [x, y] = orbit.sight().camera.project([1 / 3, 2, 3])
  return { model, orbit, explained, u, x, y }
}

test('a tip moves along its floor or upright, and the other components keep their text', () => {
  const { orbit, u, x, y } = space()
  const grip = orbit.dragTip(orbit.tipAt(x, y)!, x, y, () => true)
  grip.move(x, y + 1)
  // One pixel is within the 2 pixels that a press may wander, so even 3 is not yet rounded.
  expect(u()).toEqual(['1/3', '2', '3'])
  grip.move(x, y + 60)
  grip.end?.()
  expect(u()).toEqual(['1/3', '2', expect.stringMatching(/^(-?[0-2]|-\d)$/)])
  const [, , z] = u()
  // The press is given as (0, 0), far from the pointer, so the first move already counts as a
  // drag.
  const level = orbit.dragTip(orbit.tipAt(...tip(orbit, u()))!, 0, 0, () => false)
  level.move(x + 40, y + 60)
  expect(u()[2]).toBe(z)
  expect(u()[0]).not.toBe('1/3')
})

const tip = (orbit: ReturnType<typeof createOrbit>, comps: string[]) => {
  const [x, y] = orbit.sight().camera.project([1 / 3, Number(comps[1]), Number(comps[2])])
  return [x, y] as const
}

test('the view waits for the end of a drag, or a tip that is held at its edge would run away', () => {
  const { orbit, u, x, y } = space()
  const grip = orbit.dragTip(orbit.tipAt(x, y)!, x, y, () => true)
  const heights = new Set<string>()
  for (let shake = 0; shake < 6; shake++) {
    grip.move(x + shake, 4)
    orbit.sight()
    heights.add(u()[2]!)
  }
  // The pointer keeps to y = 4, so one camera gives one height. A refit in sight() between the
  // moves would add further heights to the set.
  expect([...heights]).toEqual([expect.not.stringMatching(/^3$/)])
  grip.end?.()
  expect(orbit.sight().camera.project([1 / 3, 2, Number(u()[2])])[1]).toBeGreaterThan(4)
})

test('turning and zooming are kept until the scene outgrows the view', () => {
  const { model, orbit } = space()
  orbit.zoom(3)
  const scale = () => orbit.sight().camera.pixelsPerUnit
  const near = scale()
  orbit.rotate(1, 0.2)
  expect(scale()).toBe(near)
  model.command('w = (90, 0, 0)')
  // The point at 90 falls outside the canvas, which makes the scene outgrow the view and forces a
  // new fit.
  expect(scale()).toBeLessThan(near / 5)
})

test('a defined vector says why it stays', () => {
  const { model, orbit, explained } = space()
  model.command('w = 2u')
  const { project } = orbit.sight().camera
  const [x, y] = project([2 / 3, 4, 6])
  orbit.dragTip(orbit.tipAt(x, y)!, x, y, () => false).move(x + 30, y)
  expect([explained, model.state.items.at(-1)!.def]).toEqual([['w'], '2u'])
})
