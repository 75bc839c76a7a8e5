/*
 * Checks dragging on the plane with a real model and viewport. A helper takes places in units,
 * converts the start to pixels for the hit test, and then drags and drops what was hit. The tests
 * read the outcome from the model's items and selection.
 */
import { expect, test } from 'vitest'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { VectorObjectModel } from '../objects/model.ts'
import { buildVectorScene } from '../scene/scene.ts'
import { schema } from '../state.ts'
import { createGrips } from './grips.ts'

/** The default u = (3, 2) and v = (1, −4), at 40 pixels per unit. */
function plane(...lines: string[]) {
  const nothing = () => {}
  const model = new VectorObjectModel(schema.defaults(), nothing, () => 'deg', nothing)
  for (const line of lines) model.command(line)
  const explained: string[] = []
  const grips = createGrips({
    model,
    // Built anew at each call, so a second drag finds the tip where the first one left it.
    scene: () => buildVectorScene(model, undefined, 1),
    explain: ({ name }) => explained.push(name),
  })
  const vp = new Viewport()
  type Place = [x: number, y: number]
  function drag(from: Place, to: Place, isDrawing = false) {
    const grip = grips.hit(vp, vp.toScreenX(from[0]), vp.toScreenY(from[1]), isDrawing)
    if (grip) grips.drag(grip, ...to, vp.sx)
    if (grip) grips.drop(grip)
    return grip
  }
  const item = (name: string) => model.state.items.find((each) => each.name === name)!
  return { model, grips, drag, item, explained }
}

test('a tip snaps to whole units, and a body moves where it is applied', () => {
  const { model, drag, item } = plane()
  drag([3, 2], [4.3, 1.6])
  expect(item('u').comps).toEqual(['4', '2'])
  model.state.snap = false
  drag([4, 2], [4.31, 1.6])
  expect(item('u').comps).toEqual(['4.3', '1.6'])
  model.state.snap = true
  // (0.5, −2) is the middle of v. The move by (1.1, 1) rounds to (1, 1) and changes the tail, not
  // the components.
  drag([0.5, -2], [1.6, -1])
  expect(item('v')).toMatchObject({ comps: ['1', '-4'], tail: ['1', '1'] })
})

test('a tap only selects, a defined vector says why it stays, and nothing is there to hold elsewhere', () => {
  const { model, drag, item, explained } = plane('w = 2u - v')
  // At 40 pixels per unit this is a move of 2 pixels.
  drag([1, -4], [1.05, -4])
  expect([item('v').comps, model.selected().map(({ name }) => name)]).toEqual([['1', '-4'], ['v']])
  // The tip of w is 2·(3, 2) − (1, −4) = (5, 8).
  drag([5, 8], [6, 9])
  expect([explained, item('w').def]).toEqual([['w'], '2u - v'])
  expect(drag([-5, -5], [0, 0])).toBeNull()
})

test('the pencil makes a vector where it moves, and none where it ends at its start', () => {
  const { model, grips, drag } = plane()
  // The end rounds back to (−2, 1), which is the start.
  drag([-2, 1], [-2.2, 1.1], true)
  expect(model.state.items).toHaveLength(2)
  drag([-2, 1], [0, 2], true)
  expect(model.selected()).toMatchObject([{ name: 'w', comps: ['2', '1'], tail: ['-2', '1'] }])
  // The first argument picks the component, counted from 0, so y goes from 1 to 0.
  expect(grips.nudge(1, -1)).toBe(true)
  expect(model.selected()[0]!.comps).toEqual(['2', '0'])
})
