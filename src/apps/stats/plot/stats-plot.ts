import { createPlotCanvas, type PlotDrawOptions, type PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export type Span = readonly [low: number, high: number]

/** A chart: what must be seen of each axis, and how it is painted. */
export interface Picture extends PlotDrawOptions {
  x: Span
  y: Span
  margin?: number
  paint: PlotPainter
}

export type StatsPlot = ReturnType<typeof StatsPlot>

/** A canvas that shows a picture whole, in any size and theme. `label` is its accessible name. */
export function StatsPlot(label: string) {
  const canvas = h('canvas', { role: 'img', 'aria-label': label })
  const plot = createPlotCanvas(canvas)
  let shown: Picture | undefined

  /** With `keepView` the axes stay as they are. */
  function show(picture: Picture, keepView = false) {
    shown = picture
    if (!keepView) {
      plot.resize()
      const { x, y, margin } = picture
      const { width, height } = plot.vp
      const room = ([low, high]: Span, px: number, side: number) =>
        ((high - low || Math.abs(low) || 1) * px) / Math.max(80, side)
      // For the numbers, on the left and at the bottom, and for the name of the x axis.
      plot.fit(x[0] - room(x, 34, width), x[1] + room(x, 14, width), y[0] - room(y, 22, height), y[1], margin)
    }
    plot.draw(picture.paint, picture)
  }
  new ResizeObserver(() => shown && canvas.clientWidth && show(shown)).observe(canvas)

  return { el: h('.plot.sta-canvas-box', {}, canvas), canvas, vp: plot.vp, show }
}

/** The span with a share of its length added at each end; a single value gets room on both sides. */
export function widened([low, high]: Span, share = 0): Span {
  const room = high > low ? (high - low) * share : Math.max(1, Math.abs(low) * 1e-3)
  return [low - room, high + room]
}

/** `count` even values from one end of the span to the other. */
export const evenly = ([low, high]: Span, count: number) =>
  Array.from({ length: count }, (_, i) => low + ((high - low) * i) / (count - 1))
