import { clamp } from '../../../../engines/numeric/clamp.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath, nearestNamedPoint, type ToolPlaneOptions } from '../../../../kit/plot/tool-plane.ts'
import { drawGlowPoint } from '../painters/bodies.ts'
import { type Caption, drawCaptions } from '../painters/captions.ts'
import { type Point, type Sheet, toScreen } from '../painters/lines.ts'
import { type Tone, toneColor } from '../tones.ts'
import { polyline, sample } from './pen.ts'

/** A graph of one quantity against another, in the units that its axes name. */
export interface Plot {
  axes: readonly [x: string, y: string]
  bounds: readonly [x0: number, x1: number, y0: number, y1: number]
  curves: readonly Curve[]
  /** Dashed lines across the whole view. */
  levels?: readonly { y: number; name: string; tone?: Tone }[]
  /** The present state; with `onDrag` it is a handle. */
  point?: Point
  onDrag?(x: number): void
  onDragEnd?(): void
  /** Whatever else there is, under the curves; it gives its texts. */
  draw?(sheet: Sheet, width: number): Caption[]
}

interface Curve {
  points: readonly Point[]
  tone?: Tone
  dash?: number[]
  /** Written over the curve, so far along it. */
  name?: string
  along?: number
}

export const graphOf = (f: (x: number) => number, from: number, to: number): Point[] =>
  sample(200, (s) => {
    const x = from + (to - from) * s
    return [x, f(x)]
  })

/** The plane that shows whichever plot is the present one. */
export function pointGraph(label: string, current: () => Plot | undefined): ToolPlaneOptions {
  return {
    label,
    equal: false,
    margin: 0.02,
    letters: ['', ''],
    bounds() {
      const [x0, x1, y0, y1] = current()?.bounds ?? [-1, 10, -1, 10]
      // Room for the numbers of the axes, on the other side from their names.
      return [x0 - 0.1 * (x1 - x0), x1, y0 - 0.1 * (y1 - y0), y1 + 0.03 * (y1 - y0)]
    },
    hit(px, py, vp) {
      const { point, onDrag } = current() ?? {}
      return point && onDrag ? nearestNamedPoint(vp, { point }, px, py, 18) : null
    },
    onDrag: (_, x) => current()?.onDrag?.(x),
    onDragEnd: () => current()?.onDragEnd?.(),
    draw(ctx, vp, colors, { width, labels }) {
      const plot = current()
      if (plot) drawPlot({ ctx, vp, colors, labels }, plot, width)
    },
  }
}

function drawPlot(sheet: Sheet, plot: Plot, width: number) {
  const { ctx, vp, colors } = sheet
  const [left, floor] = [
    clamp(vp.toScreenX(0), 36, vp.width - 70),
    clamp(vp.toScreenY(0), 30, vp.height - 22),
  ]
  const axisNames: Caption[] = [
    { text: plot.axes[0], at: [vp.width - 8, floor - 8], color: colors.ink, align: 'right' },
    { text: plot.axes[1], at: [left + 8, 16], color: colors.ink },
  ]
  const captions = plot.draw?.(sheet, width) ?? []
  for (const { y, name, tone = 'muted' } of plot.levels ?? []) {
    const color = toneColor(colors, tone)
    drawPath(ctx, vp, polyline(vp.xmin, y, vp.xmax, y), { stroke: color, width: 1.2, dash: [5, 4] })
    // Along its line, from the left, to where no curve runs.
    const at = sample(8, (s) => [left + 8 + 0.7 * s * (vp.width - left), vp.toScreenY(y) - 5])
    captions.push({ text: name, at, color })
  }
  for (const { points, tone = 'accent', dash, name, along = 0.12 } of plot.curves) {
    const color = toneColor(colors, tone)
    drawPath(ctx, vp, points, { stroke: color, width: width + 0.4, dash })
    const [x, y] = toScreen(vp, points[Math.round(along * (points.length - 1))]!)
    if (name) captions.push({ text: name, at: [x, y - 7], color, align: along > 0.5 ? 'right' : 'left' })
  }
  if (plot.point) {
    const [x, y] = plot.point
    const guide = polyline(x, Math.max(0, vp.ymin), x, y, 0, y)
    drawPath(ctx, vp, guide, { stroke: withAlpha(colors.accent, 0.55), width: 1.2, dash: [4, 4] })
    drawGlowPoint(ctx, ...toScreen(vp, plot.point), colors.accent, colors, 6)
  }
  // Without their names and units the axes could not be read, so these stay when the labels are off.
  drawCaptions({ ...sheet, labels: true }, sheet.labels ? [...axisNames, ...captions] : axisNames)
}
