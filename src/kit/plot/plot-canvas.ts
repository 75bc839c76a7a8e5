import { toSuperscript } from '../../engines/tree/scripts.ts'
import { attachGestures } from './gestures.ts'
import { writeLabel } from './labels/labels.ts'
import { type AxesOptions, drawAxes } from './painters/axes.ts'
import { drawGrid } from './painters/grid.ts'
import { createSurface } from './surface.ts'
import type { ThemeColors } from './theme-colors.ts'
import { makeTicks, type TickSpec, upwardTicks } from './ticks.ts'
import { createOwnView, Viewport } from './viewport.ts'

/** Paints what a plot is about, between the grid and the axes. It may change the context's styles freely. */
export type PlotPainter = (ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors) => void

export interface PlotDrawOptions {
  /** Marks the x axis in multiples of π. */
  pi?: boolean
  /** The world's y is a logarithm to base 10, written as powers of ten. */
  logY?: boolean
  xNumbers?: boolean
  yNumbers?: boolean
  letters?: AxesOptions['letters']
  /** Plain paper, without grid or axes. */
  bare?: boolean
}

export interface PlotCanvas {
  vp: Viewport
  ctx: CanvasRenderingContext2D
  resize(): boolean
  colors(): ThemeColors
  refreshColors(): void
  /** Shows the box; again after a change of size, unless the view has been moved since. */
  fit(x0: number, x1: number, y0: number, y1: number, margin?: number): void
  /** Paints one frame now. The plot repeats it by itself when its size or the theme changes. */
  draw(painter: PlotPainter, options?: PlotDrawOptions): void
}

export function createPlotCanvas(canvas: HTMLCanvasElement): PlotCanvas {
  const vp = new Viewport({ width: 300, height: 200 })
  let drawn: { painter: PlotPainter; options: PlotDrawOptions } | null = null
  const { show, showAgain } = createOwnView(vp)
  const surface = createSurface(
    canvas,
    vp,
    (ctx, colors) => drawn && drawPlot(ctx, vp, colors, drawn.painter, drawn.options),
    {
      least: [50, 40],
      onResize: showAgain,
    },
  )
  const { ctx, resize, colors, refreshColors } = surface
  return {
    vp,
    ctx,
    resize,
    colors,
    refreshColors,
    fit(x0, x1, y0, y1, margin = 0.06) {
      resize()
      show(() => vp.fit(x0, x1, y0, y1, margin))
    },
    draw(painter, options = {}) {
      drawn = { painter, options }
      surface.paint()
    },
  }
}

export interface PanZoomOptions {
  /** Called in the next frame after the view has changed. */
  redraw(): void
  /** Leaves the y axis as it is. */
  lockY?: boolean
  /** Asked when a first finger goes down: true takes hold of a handle there, and the view stays. */
  onHandle?(px: number, py: number): boolean
  onHandleMove?(px: number, py: number): void
  onHandleEnd?(): void
}

/** Dragging moves the view, a pinch and the wheel zoom. The returned function takes that away. */
export function attachPanZoom(canvas: HTMLCanvasElement, vp: Viewport, options: PanZoomOptions): () => void {
  const { lockY, onHandle, onHandleMove, onHandleEnd } = options
  let frame = 0
  const redraw = () => {
    frame ||= requestAnimationFrame(() => {
      frame = 0
      options.redraw()
    })
  }
  const detach = attachGestures(canvas, {
    pan(dx, dy) {
      vp.pan(dx, lockY ? 0 : dy)
      redraw()
    },
    zoom(x, y, factor) {
      vp.zoomAt(x, y, factor, lockY ? 1 : factor)
      redraw()
    },
    press: (x, y) =>
      onHandle?.(x, y) ? { move: (px, py) => onHandleMove?.(px, py), end: onHandleEnd } : null,
  })
  return () => {
    detach()
    cancelAnimationFrame(frame)
  }
}

function drawPlot(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  painter: PlotPainter,
  { pi = false, logY = false, xNumbers = true, yNumbers = true, bare = false, letters }: PlotDrawOptions,
) {
  if (bare) return painter(ctx, vp, colors)
  const xTicks = makeTicks(vp.xmin, vp.xmax, vp.sx, { targetPx: Math.min(70, vp.width / 4), pi })
  const yTicks = logY ? decades(vp) : upwardTicks(vp, 40, letters?.[1])
  drawGrid(ctx, vp, xTicks, yTicks, colors)
  ctx.save()
  painter(ctx, vp, colors)
  ctx.restore()
  const hidden = { majors: [], minors: [] }
  const axes = vp.clone()
  // Where the world's y is a logarithm, 0 is no place for an axis: the x numbers stand at the lower edge.
  if (logY) axes.cy = vp.height / vp.sy
  drawAxes(
    ctx,
    axes,
    xNumbers ? xTicks : { ...xTicks, ...hidden },
    yNumbers && !logY ? yTicks : { ...yTicks, ...hidden },
    colors,
    { showAxes: !logY, originLabel: xNumbers && yNumbers ? '0' : '', letters },
  )
  if (logY && yNumbers) writeDecades(ctx, vp, colors, yTicks.majors)
}

/** A mark at every power of ten, or at every second, third… where they lie close. */
function decades(vp: Viewport): TickSpec {
  const step = Math.max(1, Math.ceil(40 / vp.sy))
  const { majors } = makeTicks(vp.ymin / step, vp.ymax / step, 1, { targetPx: 1 })
  return { step, minorStep: step, minorCount: 1, majors: majors.map((k) => k * step), minors: [], pi: false }
}

function writeDecades(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors, exponents: number[]) {
  const look = { size: 11, weight: 500, color: colors.label, side: [1, 0] as const, gap: 4, reach: 0 }
  for (const exponent of exponents) {
    const y = vp.toScreenY(exponent)
    const text = exponent ? `10${toSuperscript(exponent)}` : '1'
    if (y >= 8 && y <= vp.height - 8) writeLabel(ctx, { ...look, text, at: [0, y] })
  }
}
