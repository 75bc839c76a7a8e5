/*
 * Works out the window of a chart and paints it. chartBounds turns the points into axis ranges
 * with margins; drawChart paints the series one by one, then the fitted curve, then the labels, so
 * that later layers lie on top. Neither keeps state.
 */
import { extent } from '../../../domain/statistics/lists.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawFunction } from '../../../kit/plot/painters/data.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { Column, DataPoint } from '../book/columns.ts'
import type { SheetAppState } from '../state.ts'
import type { Fit } from './fit.ts'

export interface Series {
  column: Column
  points: DataPoint[]
}

/** All the points, and the origin when it is near them. */
export function chartBounds(series: readonly Series[]): [x0: number, x1: number, y0: number, y1: number] {
  const points = series.flatMap(({ points }) => points)
  if (!points.length) return [-1, 10, -1, 10]
  const span = (axis: 0 | 1, below: number, above: number) => {
    const [min, max] = extent(points.map((point) => point[axis]))
    // Equal values have no width, and 1 stands in so that the window does not collapse: a lone x =
    // 3 gives 2.92 to 3.08.
    const width = max - min || 1
    // For x from 1 to 5 the width is 4, and 1 < 2.4 moves the start to 0, giving −0.32 to 5.32.
    // From 10 to 12 the start stays: 9.84 to 12.16.
    return [(min > 0 && min < 0.6 * width ? 0 : min) - below * width, max + above * width] as const
  }
  return [...span(0, 0.08, 0.08), ...span(1, 0.1, 0.12)]
}

export function drawChart(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  { style, plane }: SheetAppState['chart'],
  series: readonly Series[],
  fit: Fit | null,
): void {
  const colorOf = (i: number) => colors.series[i % colors.series.length]!
  for (const [i, { points }] of series.entries()) {
    const stroke = colorOf(i)
    const line = (width: number, ...through: [number, number][]) =>
      drawPath(ctx, vp, through, { stroke, width })
    // The line joins points from left to right whatever their order in the sheet; toSorted leaves
    // the series itself untouched.
    const sorted = points.toSorted(([a], [b]) => a - b)
    if (style !== 'points') line(plane.width, ...sorted.map(([x, y]): [number, number] => [x, y]))
    for (const [x, y, ux, uy] of sorted) {
      if (uy > 0) line(1.4, [x, y - uy], [x, y + uy])
      if (ux > 0) line(1.4, [x - ux, y], [x + ux, y])
      if (style !== 'lines') drawDot(ctx, vp, [x, y], stroke, 4.5)
    }
  }
  if (fit) drawFunction(ctx, vp, fit.f, colors.ink, 1.6, undefined, [6, 4])
  if (!plane.labels) return
  for (const [i, { column, points }] of series.entries()) {
    // Places for the label, in screen coordinates, begin with the rightmost point.
    const at = points
      .toSorted(([a], [b]) => b - a)
      .map(([x, y]) => [vp.toScreenX(x), vp.toScreenY(y)] as const)
    if (at.length) writeLabel(ctx, { text: column.label, at: at.slice(0, 12), gap: 8, color: colorOf(i) })
  }
}
