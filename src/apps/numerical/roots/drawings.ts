/** How each root-finding method shows what it did. */
import { nxFormatNumber } from '../../../kit/frames/numeric/numeric-frame.ts'
import { finiteRange } from '../../../kit/plot/auto-fit-canvas.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { boxWithAxis, type Chart, type Ink, type Pen } from '../chart.ts'
import type { RealFunction } from '../real-function.ts'
import type { Cut } from './bracketing.ts'
import type { RootResult } from './iteration.ts'

export interface Drawing<Mark> {
  legend: Chart['legend']
  /** The abscissas that an iteration needs to have in view. */
  places(mark: Mark): number[]
  /** Where the lines of an iteration begin on the curve. The first of them are seen; later ones may be flung far off. */
  onCurve?(mark: Mark): number[]
  /** `isLast` marks the newest of the iterations shown. */
  paint(pen: Pen, mark: Mark, turn: { f: RealFunction; index: number; isLast: boolean }): void
}

/** `f` is the curve to draw: for the cobweb, g. */
export function rootChart<Mark>(result: RootResult<Mark>, f: RealFunction, drawing: Drawing<Mark>): Chart {
  const { root, trace } = result
  // Told by identity, so the cobweb has to be passed as `COBWEB` itself; a spread copy would be
  // framed as an ordinary curve.
  const isCobweb = drawing === (COBWEB as Drawing<unknown>)
  // Of a run that never ends, the first turns and the last: all of them would hold the page.
  const seen =
    trace.length > 2 * MOST_SEEN ? [...trace.slice(0, MOST_SEEN), ...trace.slice(-MOST_SEEN)] : trace
  const [lo, hi] = finiteRange([root, ...seen.flatMap(drawing.places)])
  // The floor of 0.5 keeps a width when all points coincide: at 2 alone the margin is 0.35 · 0.5 =
  // 0.175, while points from 1 to 3 give 0.7. A NaN root counts as 0 here.
  const margin = 0.35 * Math.max(hi - lo, 0.001 * Math.abs(root) || 0, 0.5)
  const begun = trace[0] && drawing.onCurve?.(trace[0])
  const [x0, x1, y0, y1] = boxWithAxis(f, lo - margin, hi + margin, begun)
  // A fixed point lies on y = x, at height `root`; a root of f lies on the axis.
  const [name, height] = [result.converged ? 'raíz' : 'última aproximación', isCobweb ? root : 0]
  return {
    box: isCobweb ? [x0, x1, Math.min(x0, y0), Math.max(x1, y1)] : [x0, x1, y0, y1],
    legend: [[1, isCobweb ? 'y = g(x)' : 'y = f(x)'], ['equals', name], ...drawing.legend],
    iterations: trace.length,
    paint(pen, shown) {
      if (isCobweb) pen.curve((x) => x, 'muted', 1.2, [5, 4])
      pen.curve(f, 1)
      // Only the newest hundred are painted: with 250 shown, indices 150 to 249. The indices
      // remain those of the whole trace, so the first turn is still recognised as 0.
      for (let index = Math.max(0, shown - MOST_DRAWN); index < shown; index++) {
        drawing.paint(pen, trace[index]!, { f, index, isLast: index === shown - 1 })
      }
      pen.dots([root], [height], 'equals', 5)
      const label = `${result.converged ? 'raíz' : 'x'} ≈ ${nxFormatNumber(root, 8)}`
      const at = [pen.vp.toScreenX(root), pen.vp.toScreenY(height)] as const
      writeLabel(pen.ctx, { text: label, at, gap: 8 })
    },
  }
}

const MOST_DRAWN = 100
const MOST_SEEN = 1000

const inkOf = (isLast: boolean): [Ink, number] => (isLast ? [2, 1.8] : ['muted', 1])

export const BRACKETS: Drawing<Cut> = {
  legend: [[2, 'intervalo [a, b] actual (abajo)']],
  places: ({ a, b }) => [a, b],
  onCurve: ({ a, b }) => [a, b],
  paint(pen, { a, b, c }, { index, isLast }) {
    // The intervals are stacked from the bottom edge, at heights in pixels that `sy` turns into
    // units of y. Index 0 sits 8 pixels up and index 11 sits 63; index 12 starts again at 8, so
    // the stack never climbs into the curve.
    const y = pen.vp.ymin + (8 + 5 * (index % 12)) / pen.vp.sy
    pen.path([a, b], [y, y], inkOf(isLast)[0], 3)
    pen.dots([c], [0], 'muted', 2.5)
  },
}

export const CHORDS: Drawing<Cut> = {
  ...BRACKETS,
  paint(pen, cut, turn) {
    BRACKETS.paint(pen, cut, turn)
    // The mark holds the bracket before the cut, so this chord meets the axis at the c painted
    // above.
    if (turn.isLast) pen.path([cut.a, cut.b], [cut.fa, cut.fb], 2)
  },
}

export const BEST_POINTS: Drawing<Record<'b' | 'c', number>> = {
  legend: [],
  places: ({ b, c }) => [b, c],
  paint: (pen, { b }, { f, isLast }) => pen.dots([b], [f(b)], inkOf(isLast)[0], 3.5),
}

export const COBWEB: Drawing<Record<'x' | 'gx', number>> = {
  legend: [
    ['muted', 'y = x'],
    [2, 'telaraña xₙ₊₁ = g(xₙ)'],
  ],
  places: ({ x, gx }) => [x, gx],
  // Goes up or down to the curve at (x, g(x)), then across to the diagonal at (g(x), g(x)), where
  // the next turn starts. Only the first turn rises from the axis: for cos x from 1, (1, 0), (1,
  // 0.54), (0.54, 0.54).
  paint: (pen, { x, gx }, { index }) => pen.path([x, x, gx], [index ? x : 0, gx, gx], 2, 1.4),
}

export const TANGENTS: Drawing<Record<'x' | 'fx' | 'dfx' | 'xn', number>> = {
  legend: [[2, 'tangente de la última iteración']],
  places: ({ x, xn }) => [x, xn],
  // xn is left out, as a nearly flat tangent can throw it far away, where the height of the curve
  // would spoil the scale.
  onCurve: ({ x }) => [x],
  paint(pen, { x, fx, dfx, xn }, { f, isLast }) {
    const [ink, width] = inkOf(isLast)
    // Between the edges of the drawing: a hundred lines as curves would hold the page.
    const { xmin, xmax, ymin, ymax } = pen.vp
    // Where the tangent meets the bottom and top edges, sorted because a falling line meets them
    // in reverse. For x² − 2 at x = 2, with fx = 2, dfx = 4 and y from −2 to 6, these are 1 and 3.
    // A flat tangent inside the view gives −∞ and ∞, which the next line clips to the sides.
    const [left, right] = [ymin, ymax].map((y) => x + (y - fx) / dfx).sort((a, b) => a - b)
    const ends = [Math.max(xmin, left!), Math.min(xmax, right!)]
    const heights = ends.map((end) => fx + dfx * (end - x))
    pen.path(ends, heights, ink, width, [4, 3])
    pen.path([xn, xn], [0, f(xn)], 'muted', 1)
    pen.dots([x], [fx], ink, 3.5)
  },
}

export const SECANTS: Drawing<Record<'x0' | 'x1' | 'f0' | 'f1' | 'x2', number>> = {
  legend: [[2, 'secante']],
  places: ({ x0, x1, x2 }) => [x0, x1, x2],
  onCurve: ({ x0, x1 }) => [x0, x1],
  paint(pen, { x0, x1, f0, f1, x2 }, { isLast }) {
    // x2 is where the secant crosses the axis, so the three points lie on one line.
    pen.path([x0, x1, x2], [f0, f1, 0], ...inkOf(isLast))
    if (isLast) pen.dots([x0, x1], [f0, f1], 2, 3.5)
  },
}

export const PARABOLAS: Drawing<Record<'x0' | 'x1' | 'x2' | 'x3' | 'a' | 'b' | 'c', number>> = {
  legend: [[2, 'parábola de Müller']],
  places: ({ x0, x1, x2, x3 }) => [x0, x1, x2, x3],
  onCurve: ({ x0, x1, x2 }) => [x0, x1, x2],
  paint(pen, { x0, x1, x2, a, b, c }, { f, isLast }) {
    if (!isLast) return
    // The coefficients belong to powers of x − x2, not of x: at x2 the parabola has the value c.
    pen.curve((x) => a * (x - x2) ** 2 + b * (x - x2) + c, 2, 1.8, [4, 3])
    pen.dots([x0, x1, x2], [f(x0), f(x1), f(x2)], 2, 3.5)
  },
}
