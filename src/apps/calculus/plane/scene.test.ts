/*
 * Checks the box that `fitScene` chooses for a compiled plot, one table row per case: a name, the
 * plot and the expected x0, x1, y0, y1.
 */
import { expect, test } from 'vitest'
import type { CasPlotSpec } from '../../../engines/engine.ts'
import { compileScene, fitScene } from './scene.ts'

// In the first row the range [3, 3] has no width, so −6 to 6 is used; the flat height 3 widens to
// 2 and 4, and the x axis pulls the bottom to 0.
test.each<[string, CasPlotSpec, number[]]>([
  ['a constant, and a range without width', { curves: [{ expr: '3' }], xrange: [3, 3] }, [-6, 6, 0, 4]],
  [
    'only inside the domain',
    { curves: [{ expr: 'exp(-5*x)', domain: [0, null] }], xrange: [-1, 8] },
    [-1, 8, 0, 1],
  ],
  ['a join far from 0', { curves: [{ expr: '1' }], points: [{ x: 10, y: 7 }] }, [-6, 12, 0, 7]],
  [
    'an extreme at an end',
    { curves: [{ expr: 'x^9' }], points: [{ x: 1, y: 1 }], xrange: [0, 1] },
    [0, 1, 0, 1],
  ],
  ['a parametric curve alone', { params: [{ x: '10+cos(t)', y: 'sin(t)' }] }, [9, 11, -1, 1]],
  [
    'an area up to a steep end',
    { curves: [{ expr: 'exp(x)' }], shade: { expr: 'exp(x)', a: 0, b: 3 }, xrange: [-1, 4] },
    [-1, 4, 0, 20.1],
  ],
  ['a steep end', { curves: [{ expr: 'exp(x)' }, { expr: '((' }], ylimits: [-5, 5] }, [-6, 6, 0, 5]],
])('the view of %s', (_, spec, box) => {
  expect(fitScene(compileScene(spec))).toEqual(box.map((end) => expect.closeTo(end, 1)))
})
