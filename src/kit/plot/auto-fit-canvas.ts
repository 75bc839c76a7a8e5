import { attachGestures } from './gestures.ts'
import { type AxesOptions, drawAxes } from './painters/axes.ts'
import { drawGrid } from './painters/grid.ts'
import type { PlotPainter } from './plot-canvas.ts'
import { createSurface } from './surface.ts'
import type { ThemeColors } from './theme-colors.ts'
import { makeTicks, upwardTicks } from './ticks.ts'
import { Viewport } from './viewport.ts'

export {
  drawFunction,
  drawPoints,
  drawPolyline,
  finiteRange,
  robustRange,
  wholeRange,
} from './painters/data.ts'

/** A chart that shows its data whole until the reader moves it, and again after a double click. */
export interface AutoFitPlotCanvas {
  vp: Viewport
  canvas: HTMLCanvasElement
  resize(): boolean
  colors(): ThemeColors
  refreshColors(): void
  /** Whether the reader has moved or zoomed the view. */
  isUser(): boolean
  resetUser(): void
  /** Shows the data box with room for the numbers. A view that the reader chose stays, unless `force` is true. */
  fit(x0: number, x1: number, y0: number, y1: number, margin?: number, force?: boolean): void
  /** Paints now, and remembers how: the chart repaints itself from then on. */
  draw(painter: PlotPainter, options?: Axes): void
  /** Repeats the last drawing in the next frame. */
  redraw(): void
}

/** `letters` name the axes of one drawing, in place of the chart's own. */
type Axes = { grid?: boolean; numbers?: boolean; letters?: AxesOptions['letters'] }

export function createAutoFitPlotCanvas(
  canvas: HTMLCanvasElement,
  /** `onView` is told when the reader has moved the view or asked for the whole. */
  { onView, letters }: { onView?: () => void; letters?: AxesOptions['letters'] } = {},
): AutoFitPlotCanvas {
  const vp = new Viewport({ width: 300, height: 200 })
  let drawn: (Axes & { painter: PlotPainter }) | null = null
  let data: [x0: number, x1: number, y0: number, y1: number, margin: number] | null = null
  let isUser = false

  function showData() {
    if (!data) return
    const [x0, x1, y0, y1, margin] = data
    const left = x0 - ((x1 - x0) * 44) / Math.max(80, vp.width)
    const bottom = y0 - ((y1 - y0) * 22) / Math.max(80, vp.height)
    vp.fit(left, x1, bottom, y1, margin)
  }

  function paint(ctx: CanvasRenderingContext2D, colors: ThemeColors) {
    if (!drawn) return
    const { painter, grid = true, numbers = true } = drawn
    const xTicks = makeTicks(vp.xmin, vp.xmax, vp.sx, { targetPx: 70 })
    const yTicks = upwardTicks(vp, 46)
    if (grid) drawGrid(ctx, vp, xTicks, yTicks, colors)
    ctx.save()
    painter(ctx, vp, colors)
    ctx.restore()
    drawAxes(ctx, vp, xTicks, yTicks, colors, { showNumbers: numbers, letters: drawn.letters ?? letters })
  }
  const {
    resize,
    colors,
    refreshColors,
    redraw,
    paint: paintNow,
  } = createSurface(canvas, vp, paint, {
    least: [50, 50],
    onResize: () => !isUser && showData(),
  })

  function moved(byUser: boolean) {
    isUser = byUser
    redraw()
    onView?.()
  }
  attachGestures(canvas, {
    pan(dx, dy) {
      vp.pan(dx, dy)
      moved(true)
    },
    zoom(x, y, factor) {
      vp.zoomAt(x, y, factor)
      moved(true)
    },
  })
  canvas.addEventListener('dblclick', () => {
    showData()
    moved(false)
  })

  return {
    vp,
    canvas,
    resize,
    colors,
    refreshColors,
    redraw,
    isUser: () => isUser,
    resetUser() {
      isUser = false
    },
    fit(x0, x1, y0, y1, margin = 0.06, force = false) {
      const [left, right] = x0 < x1 && Number.isFinite(x1 - x0) ? [x0, x1] : [-5, 5]
      const middle = Number.isFinite(y0) ? y0 : 0
      const [bottom, top] = y0 < y1 && Number.isFinite(y1 - y0) ? [y0, y1] : [middle - 1, middle + 1]
      data = [left, right, bottom, top, margin]
      resize()
      if (!isUser || force) showData()
    },
    draw(painter, axes) {
      drawn = { ...axes, painter }
      paintNow()
    },
  }
}
