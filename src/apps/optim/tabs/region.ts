/** The picture of the graphical method. */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { nxLegend } from '../../../kit/frames/numeric/numeric-frame.ts'
import { drawPoints, finiteRange } from '../../../kit/plot/auto-fit-canvas.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { drawPath } from '../../../kit/plot/painters/plane.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { writeExpression } from '../linear/expression.ts'
import { clipRegionToView, type GraphicalResult } from '../linear/graphical.ts'
import { type LpModel, RELATION_SIGNS } from '../linear/model.ts'
import { formatLpValue } from '../linear/values.ts'

/**
 * Letters start again after 26 vertices: index 0 gives A, 25 gives Z and 26 gives A once more.
 */
export const vertexLetter = (at: number) => String.fromCharCode(65 + (at % 26))

/** Round the origin, the vertices, and where the lines meet the axes. */
export function regionBox({ vertices, halfplanes }: GraphicalResult): [number, number, number, number] {
  // A line parallel to an axis has a zero coefficient there, so its quotient is Infinity or NaN;
  // the range relies on finiteRange to cope with such values.
  const rangeOf = (axis: 'x' | 'y', j: number) =>
    finiteRange([
      0,
      ...vertices.map((vertex) => vertex[axis].toNumber()),
      ...halfplanes.map(({ a, b }) => b.toNumber() / a[j]!.toNumber()),
    ])
  const [[x0, x1], [y0, y1]] = [rangeOf('x', 0), rangeOf('y', 1)]
  // Fifteen percent of the wider span, or 1 when both spans are zero. With spans of 1000 and 2 the
  // margin is 150; the wider axis keeps it, while the narrower one is held to half its own span,
  // which is 1.
  const margin = 0.15 * (Math.max(x1 - x0, y1 - y0) || 1)
  // Where one variable is counted in thousands and the other in units, the same margin would flatten the region.
  const [dx, dy] = [x1 - x0, y1 - y0].map((span) => Math.min(margin, span / 2 || margin)) as [number, number]
  const box = { xmin: x0 - dx, xmax: x1 + dx, ymin: y0 - dy, ymax: y1 + dy }
  const seen = clipRegionToView(halfplanes, box)
  // A region without end may show but a strip of itself: there the view goes on.
  function reach(j: 0 | 1, low: number, high: number) {
    // For a view from −1 to 11 the span is 12. A region seen between 9 and 11 covers 2, less than
    // a third, and touches the upper edge, so the view becomes −1 to 23. A region that touches
    // neither edge leaves the view as it was.
    const span = high - low
    const [least, most] = finiteRange(seen.map((corner) => corner[j]))
    if (!seen.length || most - least > span / 3) return [low, high] as const
    return [
      least < low + 1e-6 * span ? low - span : low,
      most > high - 1e-6 * span ? high + span : high,
    ] as const
  }
  // Both axes are judged from the same first clipping, so widening x has no influence on the
  // decision about y.
  return [...reach(0, box.xmin, box.xmax), ...reach(1, box.ymin, box.ymax)]
}

/**
 * The painter keeps the level it was made with, so another level needs another painter. The region
 * is clipped afresh to the viewport of each painting, and the order puts the fill lowest and the
 * labels on top.
 */
export function paintRegion(
  model: LpModel,
  { halfplanes, vertices }: GraphicalResult,
  level: number,
): PlotPainter {
  // Moves the value to the left side: 2x + 3y = 12 becomes A = 2, B = 3, C = −12.
  const lineOf = (a: ExactFraction[], value: number) => ({
    A: a[0]!.toNumber(),
    B: a[1]!.toNumber(),
    C: -value,
  })
  return (ctx, vp, colors) => {
    const polygon = clipRegionToView(halfplanes, vp)
    // Fewer than three corners enclose no area. A feasible set that is a segment or a point still
    // shows through its lines and vertices.
    if (polygon.length > 2) drawPath(ctx, vp, polygon, { close: true, fill: withAlpha(colors.accent, 0.2) })
    for (const [i, { a, op, b }] of model.cons.entries()) {
      drawLineABC(ctx, vp, lineOf(a, b.toNumber()), colors.series[i % 6]!, { width: op === '=' ? 2.6 : 1.8 })
    }
    drawLineABC(ctx, vp, lineOf(model.c, level), colors.ink, { dash: [7, 5] })
    for (const vertex of vertices) {
      const [x, y] = [vertex.x.toNumber(), vertex.y.toNumber()]
      const color = vertex.optimal ? colors.equals : colors.ink
      drawPoints(ctx, vp, [x], [y], color, vertex.optimal ? 6 : 3.5, colors.bg)
    }
    labelVertices(ctx, vp, colors, vertices)
  }
}

/** Each beside its point, the optimum first. What finds no room is in the table too. */
function labelVertices(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  vertices: GraphicalResult['vertices'],
) {
  for (const [index, { x, y, optimal }] of vertices.entries()) {
    const letter = vertexLetter(index)
    writeLabel(ctx, {
      text: `${letter}(${formatLpValue(x, 'dec')}, ${formatLpValue(y, 'dec')})`,
      short: letter,
      at: [vp.toScreenX(x.toNumber()), vp.toScreenY(y.toNumber())],
      gap: 8,
      size: 11,
      color: optimal ? colors.equals : colors.ink,
      minor: !optimal,
    })
  }
}

export function regionLegend({ cons, vars }: LpModel): HTMLElement {
  // Parentheses keep a fraction such as 3/2 in one piece within the written expression.
  const write = (size: ExactFraction) => (size.isInt() ? `${size}` : `(${size})`)
  return nxLegend([
    ...cons.map(({ label, a, op, b }, i) => {
      const left = writeExpression(a, vars, write).replaceAll('-', '−')
      // The same index modulo 6 picks the line colour in paintRegion; here 1 is added because the
      // style variables count from 1. The seventh constraint shares the colour of the first.
      return [
        `var(--plot-${(i % 6) + 1})`,
        `${label}: ${left} ${RELATION_SIGNS[op]} ${formatLpValue(b)}`,
      ] as const
    }),
    ['var(--ink)', 'recta de nivel (arrastra el deslizador)'],
    ['var(--accent)', 'región factible'],
  ])
}
