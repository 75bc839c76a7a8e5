/*
 * Runs lines of graph text through `graphWith` and checks the geometry that comes out: curves
 * against points they must hit or miss, dots, filled areas, strips and traced solutions. Points
 * are given in the plane's coordinates, but the distance to a curve is judged in pixels, so one
 * tolerance serves both view sizes. The axis marks are tested directly through `logTicks`, and the
 * last test draws the whole gallery.
 */
import { expect, test } from 'vitest'
import { graphWith } from '../control/test-graph.ts'
import { GALLERY } from '../gallery.ts'
import { linesOf } from '../objects/geometry.ts'
import { logTicks } from './log-axes.ts'
import { nearestOnPolylines } from './polylines.ts'

/** A phone and a desktop; only the even width has samples exactly on the axes. */
const SIZES = [
  { width: 333, height: 291 },
  { width: 1200, height: 800 },
]

// biome-ignore format: a table
test.each<[string, on: number[][], off: number[][]]>([
  ['tan x', [[Math.atan(6), 6]], [[Math.PI / 2, 0], [-2.5 * Math.PI, 1]]],
  ['1/(x - 0.013)', [[0.163, 1 / 0.15]], [[0.013, 0]]],
  ['floor x', [[0.999, 0], [1, 1]], [[1, 0.5], [-3, -3.5]]],
  ['sign(x)', [[0.001, 1]], [[0, 0.5]]],
  ['√(1 - x²)', [[1, 0], [-1, 0]], [[1.3, 0]]],
  ['ln x', [[0, -6]], []],
  ['x^(1/3)', [[-8, -2], [0, 0.1]], []],
  ['sin(1/x)', [[0.01, 0.5], [0.0909, -1]], [[0, 1.5]]],
  ['(1 - cos x)/x^2', [[0, 0.5]], [[0, 0]]],
  ['sin(300x)', [[-7, 0.98], [0, 0], [7, 0.98], [7, -0.98]], [[0, 1.2], [7, -1.2]]],
  ['(t, sin(4000t)), 0 <= t <= 7', [[1, 0.98], [3, 0], [6.9, -0.98]], [[3, 1.2], [-1, 0]]],
  ['1e6 (x - 0.013)^2', [[0.013, 0]], []],
  ['If(x<0, -x, If(x<1, x^2, 2))', [[-2, 2], [3, 2]], [[-2, 4], [-4, 2]]],
  ['{sin x > 0: 1, -1}', [[-5, 1], [1, 1], [7, 1], [4, -1]], [[4, 1], [1, -1]]],
  ['(tan t, t), -3 <= t <= 3', [[1, Math.PI / 4]], [[0, Math.PI / 2]]],
  ['r = sqrt(9cos(2θ))', [[0, 0], [0.2, 0.198], [-3, 0]], [[0, 1]]],
  ['x^2 + y^2 = 0.01', [[0.1, 0], [0, -0.1]], []],
  ['(x - 1.23)^2 + (y - 2.34)^2 = 0.0004', [[1.23, 2.34]], []],
  ['x^2 = y^2', [[0, 0], [0.1, 0.1], [-0.1, 0.1], [3, -3]], [[1, 0]]],
  ['(y - x/3 - 0.1)^2 = 0', [[3, 1.1], [-6, -1.9]], []],
  ['x^2 + y^2 = -0.001', [], [[0, 0]]],
  ['x = sqrt(4.1 - y^2)', [[0.05, 2.024], [0.05, -2.024]], []],
  ['1/(x - 1.001) = y', [[2.001, 1]], [[1.001, 0], [1.001, 1]]],
  ['y > x^2 && y < 4', [[1, 1], [0, 4]], [[3, 4], [2.4, 5.76]]],
  ['normal(x^2, a - 1)', [[0, 3]], []],
])('%s is drawn where it is, and nowhere else', (line, on, off) => {
  for (const size of SIZES) {
    const { graph, last } = graphWith([line], size)
    // When there is no line at all the distance counts as 1e9, so a missing curve fails its `on`
    // points but passes its `off` points, as x² + y² = −0.001 must.
    const pixelsFrom = ([x = 0, y = 0]: number[]) =>
      nearestOnPolylines(linesOf(last.geometry), graph.vp, graph.vp.toScreenX(x), graph.vp.toScreenY(y))?.dist ?? 1e9
    for (const point of on) expect(pixelsFrom(point), `${point} at ${size.width}`).toBeLessThan(1.5)
    for (const point of off) expect(pixelsFrom(point), `${point} at ${size.width}`).toBeGreaterThan(2)
  }
})

// A hole needs a finite limit: (x−1)/(x²−1) is 1/(x+1) elsewhere, which gives 0.5 at x = 1, while
// its pole at −1 gets no dot.
test.each([
  ['(x^2-4)/(x-2)', [[2, 4]]],
  ['(x^2 - 2.89)/(x - 1.7)', [[1.7, 3.4]]],
  ['sin(x)/x + 1', [[0, 2]]],
  ['(x-1)/(x^2-1)', [[1, 0.5]]],
  ['1/(x-2)^2', []],
  ['abs(x)/x', []],
])('%s has its holes', (line, holes) => {
  const { dots = [] } = graphWith([line]).last.geometry
  // The whole list is compared, so a surplus dot or another order fails too.
  expect(dots.map(({ x, y, open }) => [x, y, open])).toEqual(
    holes.map(([x, y]) => [expect.closeTo(x!, 6), expect.closeTo(y!, 4), true]),
  )
})

test('a circle is one closed line, and its disc has its area', () => {
  const { segs, rects = [] } = graphWith(['x^2 + y^2 <= 9']).last.geometry
  expect(segs).toHaveLength(1)
  expect(segs![0]!.slice(0, 2)).toEqual(segs![0]!.slice(-2))
  let area = 0
  // Four numbers make a rectangle, two opposite corners. Overlapping rectangles would count twice
  // and push the sum above 9π ≈ 28.27.
  for (let k = 0; k < rects.length; k += 4)
    area += (rects[k + 2]! - rects[k]!) * (rects[k + 3]! - rects[k + 1]!)
  expect(area).toBeCloseTo(9 * Math.PI, 1)
})

test.each([
  ['piecewise(x^2, x<1, 3-x, x>=1)', '●1,2 ○1,1'],
  ['{x<0: -1, x>0: 1, 0}', '●0,0 ○0,-1 ○0,1'],
  ['{x<0: -x, x^2}', ''],
  ['sin(x)/x, 0 < x <= π', '○0,1 ●3.14,0'],
  ['1/x, x > 0', ''],
])('the end dots of %s', (line, dots) => {
  // The unary plus drops trailing zeros and lets a tiny negative print as 0, so π reads 3.14 and
  // −0.001 reads 0.
  const written = graphWith([line]).last.geometry.dots!.map(
    ({ x, y, open }) => `${open ? '○' : '●'}${+x.toFixed(2)},${+y.toFixed(2)}`,
  )
  expect(written.join(' ')).toBe(dots)
})

test('a Riemann sum is so many rectangles, with no spike at its end', () => {
  const polys = graphWith(['riemann(x^2, 0, 2, 4, der)']).last.geometry.polys!
  // Odd places hold y, so each maximum is the top of a strip. Strips are 0.5 wide and take the
  // right end: 0.5² = 0.25 up to 2² = 4.
  expect(polys.map(({ pts }) => Math.max(...pts.filter((_, k) => k % 2)))).toEqual([0.25, 1, 2.25, 4])
})

// The vector field goes all the way round, down to −3. The slope form turns back at the x axis,
// where y is 0, and leaves only the upper half.
test.each([
  ['vectorfield(-y, x)', -3],
  ["y' = -x/y", 0],
])('the solution of %s through (0, 3) keeps to its circle', (line, lowest) => {
  const { graph, last } = graphWith([line])
  graph.setSeeds(last, [[0, 3]])
  // The curve is computed in portions, so the geometry is read only once this reports that it is
  // done.
  while (!graph.advanceGeometry(false));
  const curve = last.geometry.segs![0]!
  for (let k = 0; k < curve.length; k += 2) expect(Math.hypot(curve[k]!, curve[k + 1]!)).toBeCloseTo(3, 2)
  expect(Math.min(...curve.filter((_, k) => k % 2))).toBeCloseTo(lowest, 1)
  // Giving the line another equation must also drop its seeds.
  graph.edit(last, "y' = x/y", true)
  expect(graph.rts[0]!.model.seeds).toEqual([])
})

test('a logarithmic axis has the 1-2-5 series, or every few decades', () => {
  expect(logTicks(0, 1, 200).majors.map((exponent) => Math.round(10 ** exponent))).toEqual([1, 2, 5, 10])
  // At 20 pixels a decade, marks need at least 34 between them: a step of 1 gives 20, a step of 2
  // gives 40, hence the even exponents.
  expect(logTicks(-3, 3, 20).majors).toEqual([-2, 0, 2])
})

test('all 94 examples load, and each of their lines draws something', () => {
  const examples = Object.values(GALLERY).flat()
  // The count is fixed, so adding or removing an example means changing it here.
  expect(examples).toHaveLength(94)
  for (const [label, ...lines] of examples) {
    const { graph, error } = graphWith(lines, SIZES[0])
    expect(error, label).toBeUndefined()
    for (const rt of graph.rts) {
      expect(rt.note()?.warn && rt.info?.kind === 'region', label).toBeFalsy()
      // One part of the geometry with something in it is enough, since a line may yield only dots
      // or only polygons.
      expect(
        Object.values(rt.geometry).some((part) => part.length),
        label,
      ).toBe(true)
    }
  }
}, 30_000)
