import {
  drawFunction,
  drawPoints,
  drawPolyline,
  finiteRange,
  robustRange,
} from '../../../kit/plot/auto-fit-canvas.ts'
import { marchingSquares } from '../../../kit/plot/field/contours.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { Objective } from './derivatives.ts'

export interface PathChart {
  box: [x0: number, x1: number, y0: number, y1: number]
  /** What lies under the path. */
  label: string
  letters: [x: string, y: string]
  paint: PlotPainter
}

/**
 * A method's points over the curve of f, or over its level lines in the first two variables, the others held at the
 * last point. `inView` holds the ends of an interval to be shown whole.
 */
export function pathChart(
  f: Objective,
  names: string[],
  points: number[][],
  inView: number[] = [],
): PathChart {
  const xs = points.map(([x]) => x!)
  const [x0, x1] = padded([...xs, ...inView])
  // The height comes from the stretch that was walked: a pole in the margin would flatten it.
  const [lo, hi] = finiteRange([...xs, ...inView])
  const [from, to] = lo < hi ? [lo, hi] : [x0, x1]
  const rest = points.at(-1)!.slice(2)
  const isCurve = names.length === 1
  const ys = points.map(([x, y]) => y ?? f(x!))
  const held = rest.length ? `, con ${names.slice(2).join(', ')} en su último valor` : ''
  return {
    box: [x0, x1, ...(isCurve ? finiteRange([...robustRange(f, from, to), ...ys]) : padded(ys))],
    label: isCurve ? `f(${names[0]})` : `curvas de nivel en (${names[0]}, ${names[1]})${held}`,
    letters: [names[0]!, names[1] ?? 'f'],
    paint(ctx, vp, colors) {
      if (isCurve) drawFunction(ctx, vp, f, colors.series[0]!)
      else paintContours((x, y) => f(x, y, ...rest))(ctx, vp, colors)
      drawPolyline(ctx, vp, xs, ys, colors.series[1]!, 1.5)
      drawPoints(ctx, vp, xs.slice(0, MOST_DOTS), ys, colors.series[1]!, 3)
      drawPoints(ctx, vp, xs.slice(-1), ys.slice(-1), colors.ink, 5, colors.bg)
    },
  }
}

const MOST_DOTS = 200
const GRID = 70
const LEVELS = 12

function padded(values: number[]): [number, number] {
  const [lo, hi] = finiteRange(values)
  const margin = (hi - lo) / 4 || Math.abs(lo) || 1
  return [lo - margin, hi + margin]
}

/** The levels are quantiles of what is in view, closer at both ends: evenly spaced ones would miss a narrow valley. */
function paintContours(f: (x: number, y: number) => number): PlotPainter {
  return (ctx, vp, colors) => {
    const across = (lo: number, hi: number) =>
      Array.from({ length: GRID + 1 }, (_, i) => lo + ((hi - lo) * i) / GRID)
    const [xs, ys] = [across(vp.xmin, vp.xmax), across(vp.ymin, vp.ymax)]
    const values = ys.flatMap((y) => xs.map((x) => f(x, y)))
    const sorted = Float64Array.from(values.filter(Number.isFinite)).sort()
    ctx.beginPath()
    for (let k = 1; k <= LEVELS && sorted.length; k++) {
      const share = Math.sin((Math.PI * k) / (2 * LEVELS + 2)) ** 2
      const ends = marchingSquares(xs, ys, values, sorted[Math.floor(share * sorted.length)]!)
      for (let i = 0; i < ends.length; i += 4) {
        ctx.moveTo(vp.toScreenX(ends[i]!), vp.toScreenY(ends[i + 1]!))
        ctx.lineTo(vp.toScreenX(ends[i + 2]!), vp.toScreenY(ends[i + 3]!))
      }
    }
    ctx.strokeStyle = withAlpha(colors.series[0]!, 0.55)
    ctx.lineWidth = 1
    ctx.stroke()
  }
}
