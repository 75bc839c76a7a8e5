import { attachGestures } from '../gestures.ts'
import { labelRoom, writeLabel } from '../labels/labels.ts'
import { crispLines } from '../painters/crisp.ts'
import { plotFont } from '../painters/texts.ts'
import { createSurface } from '../surface.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { formatTick } from '../ticks.ts'
import { fieldTicks } from './contours.ts'
import { FieldExtent } from './extent.ts'
import type { FieldLayer, FieldView } from './layers.ts'
import { createFieldPainter, type FieldSheet } from './painters.ts'
import { createPictureTaker } from './pictures.ts'

export interface FieldPlot {
  /** Replaces everything that is drawn. Functions are sampled anew only when they are others. */
  draw(layers: readonly FieldLayer[]): void
  setView(view: FieldView): void
  getView(): FieldView
  /** Shows more (above 1) or less about the centre. */
  zoom(factor: number): void
  refresh(): void
  /** The plot as a PNG image. */
  toDataURL(): string
  dispose(): void
}

/**
 * A plane for functions of two variables that is dragged and zoomed: heat maps, contours, implicit curves, regions,
 * and lines, arrows and points over them. It is drawn roughly while it moves, and finely when it rests.
 */
export function createFieldPlot(
  canvas: HTMLCanvasElement,
  {
    view: firstView = { x: [-3, 3], y: [-3, 3] },
    equal = false,
    onView,
  }: {
    view?: FieldView
    /** Keeps one scale on both axes: the view then shows more on one of them. */
    equal?: boolean
    /** Told of every view that the reader or `zoom` has chosen. */
    onView?: (view: FieldView) => void
  } = {},
): FieldPlot {
  const extent = new FieldExtent(firstView, equal)
  let layers: readonly FieldLayer[] = []
  let isStale = true
  let timer = 0
  let frame = 0
  const taker = createPictureTaker()
  const painter = createFieldPainter(taker.pictureOf)
  const surface = createSurface(canvas, extent, paint, { onResize: () => (isStale = true) })

  function paint(ctx: CanvasRenderingContext2D, colors: ThemeColors) {
    const view = extent.shown()
    if (isStale) taker.begin(layers, view, [extent.width, extent.height])
    isStale = false
    if (taker.pending() === 'rough') taker.advance(SLICE)
    continueLater()
    const sheet = sheetFor(ctx, view, extent, colors)
    painter.paintHeat(sheet, layers)
    paintAxes(sheet)
    painter.paintLayers(sheet, layers)
  }

  /** Rough pictures go on in the next frame; fine ones wait until the view has rested, and begin anew with each move. */
  function continueLater() {
    clearTimeout(timer)
    cancelAnimationFrame(frame)
    if (taker.pending() === 'rough') frame = requestAnimationFrame(work)
    else if (taker.pending()) timer = window.setTimeout(work, REST)
  }
  function work() {
    // Hidden, it stops here; the paint that follows being shown takes it up again.
    if (!canvas.clientWidth) return
    if (taker.advance(SLICE)) surface.redraw()
    else frame = requestAnimationFrame(work)
  }

  function renew() {
    isStale = true
    surface.redraw()
  }
  function move(hasMoved: boolean) {
    if (!hasMoved) return
    renew()
    onView?.(extent.shown())
  }

  const leaveGestures = attachGestures(canvas, {
    pan: (dx, dy) => move(extent.pan(dx, dy)),
    zoom: (px, py, factor) => move(extent.zoom(1 / factor, px, py)),
  })

  return {
    draw(newLayers) {
      layers = newLayers
      renew()
    },
    setView(view) {
      if (extent.show(view)) renew()
    },
    getView: () => extent.shown(),
    zoom: (factor) => move(extent.zoom(factor)),
    refresh: surface.refreshColors,
    toDataURL() {
      surface.paint()
      return canvas.toDataURL('image/png')
    },
    dispose() {
      clearTimeout(timer)
      cancelAnimationFrame(frame)
      leaveGestures()
      surface.dispose()
    },
  }
}

/** Milliseconds of sampling in one frame. */
const SLICE = 8
/** Milliseconds without a move after which the view rests. */
const REST = 120

function sheetFor(
  ctx: CanvasRenderingContext2D,
  { x: [left, right], y: [bottom, top] }: FieldView,
  { width, height }: { width: number; height: number },
  colors: ThemeColors,
): FieldSheet {
  return {
    ctx,
    colors,
    width,
    height,
    view: { x: [left, right], y: [bottom, top] },
    x: (x) => ((x - left) / (right - left)) * width,
    y: (y) => height - ((y - bottom) / (top - bottom)) * height,
  }
}

/** Grid and axes; an axis outside the view runs along the nearer edge. */
function paintAxes({ ctx, colors, width, height, view, x, y }: FieldSheet): void {
  const scale = colors.textScale
  const across = fieldTicks(...view.x, Math.max(3, width / (70 * scale)))
  const up = fieldTicks(...view.y, Math.max(3, height / (60 * scale)))
  const lines = (lineWidth: number, color: string, columns: number[], rows: number[]) => {
    const crisp = crispLines(ctx, lineWidth)
    ctx.beginPath()
    for (const px of columns) {
      ctx.moveTo(crisp.x(px), 0)
      ctx.lineTo(crisp.x(px), height)
    }
    for (const py of rows) {
      ctx.moveTo(0, crisp.y(py))
      ctx.lineTo(width, crisp.y(py))
    }
    ctx.lineWidth = crisp.lineWidth
    ctx.strokeStyle = color
    ctx.stroke()
  }
  const axisX = Math.max(0, Math.min(width - 1, x(0)))
  const axisY = Math.max(0, Math.min(height - 1, y(0)))
  lines(1, colors.major, across.values.map(x), up.values.map(y))
  lines(1.3, colors.axis, [axisX], [axisY])
  labelRoom(ctx)?.line([axisX, 0], [axisX, height])
  labelRoom(ctx)?.line([0, axisY], [width, axisY])

  ctx.font = plotFont(colors, 11, 400, colors.mono)
  const texts = up.values.map((value) => formatTick(value, up.step))
  const column = Math.max(axisX - 5, 4 + Math.max(0, ...texts.map((text) => ctx.measureText(text).width)))
  const row = Math.min(height - 7 * scale, axisY + 10 * scale)
  const look = { size: 11, weight: 400, mono: true, color: colors.label, gap: 0, reach: 0 }
  for (const value of across.values) {
    if (value)
      writeLabel(ctx, { ...look, text: formatTick(value, across.step), at: [x(value), row], side: [0, 0] })
  }
  for (const [i, value] of up.values.entries()) {
    if (value) writeLabel(ctx, { ...look, text: texts[i]!, at: [column, y(value)], side: [-1, 0] })
  }
}
