import { attachGestures } from '../gestures.ts'
import { crispLines } from '../painters/crisp.ts'
import { createLabelRoom, drawHaloText, plotFont } from '../painters/texts.ts'
import { createSurface } from '../surface.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { formatTick } from '../ticks.ts'
import { fieldTicks } from './contours.ts'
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
  /** What was asked for; what is shown follows from it and the size, so that turning a phone to and fro widens nothing. */
  let asked = copy(firstView)
  let layers: readonly FieldLayer[] = []
  let isStale = true
  let timer = 0
  let frame = 0
  const taker = createPictureTaker()
  const painter = createFieldPainter(taker.pictureOf)
  const size = {
    width: 300,
    height: 200,
    setSize(width: number, height: number) {
      Object.assign(size, { width, height })
      isStale = true
    },
  }
  const surface = createSurface(canvas, size, paint)

  const shown = () => (equal ? withOneScale(asked, size) : copy(asked))

  function paint(ctx: CanvasRenderingContext2D, colors: ThemeColors) {
    const view = shown()
    if (isStale) taker.begin(layers, view, [size.width, size.height])
    isStale = false
    if (taker.pending() === 'rough') taker.advance(SLICE)
    continueLater()
    const sheet = sheetFor(ctx, view, size, colors)
    painter.paintHeat(sheet, layers)
    const writeNumbers = paintAxes(sheet)
    painter.paintLayers(sheet, layers)
    writeNumbers()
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

  function change(next: FieldView) {
    if (!isUsable(next)) return false
    asked = next
    isStale = true
    surface.redraw()
    return true
  }
  /** Scales the view about a world point. */
  function zoomAbout([x, y]: [number, number], factor: number) {
    const scale = ([from, to]: [number, number], centre: number): [number, number] => [
      centre + (from - centre) * factor,
      centre + (to - centre) * factor,
    ]
    if (change({ x: scale(asked.x, x), y: scale(asked.y, y) })) onView?.(shown())
  }

  const leaveGestures = attachGestures(canvas, {
    pan(dx, dy) {
      const { x, y } = shown()
      const [right, up] = [(-dx * (x[1] - x[0])) / size.width, (dy * (y[1] - y[0])) / size.height]
      const moved = { x: shift(asked.x, right), y: shift(asked.y, up) }
      if (change(moved)) onView?.(shown())
    },
    zoom(px, py, factor) {
      const { x, y } = shown()
      const about = [x[0] + ((x[1] - x[0]) * px) / size.width, y[1] - ((y[1] - y[0]) * py) / size.height]
      zoomAbout(about as [number, number], 1 / factor)
    },
  })

  return {
    draw(newLayers) {
      layers = newLayers
      isStale = true
      surface.redraw()
    },
    setView: (view) => void change(copy(view)),
    getView: shown,
    zoom: (factor) => zoomAbout([middle(asked.x), middle(asked.y)], factor),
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

const copy = ({ x, y }: FieldView): FieldView => ({ x: [x[0], x[1]], y: [y[0], y[1]] })
const middle = ([from, to]: [number, number]) => (from + to) / 2
const shift = ([from, to]: [number, number], by: number): [number, number] => [from + by, to + by]

/** Doubles end where a span is too small beside its centre; far beyond 10¹² there is nothing to see. */
const isUsable = (view: FieldView) =>
  [view.x, view.y].every((span) => {
    const width = span[1] - span[0]
    return width >= 1e-12 * Math.max(1, Math.abs(middle(span))) && width <= 1e12
  })

/** The wider of the two scales for both axes, about the same centre. */
function withOneScale({ x, y }: FieldView, { width, height }: { width: number; height: number }): FieldView {
  const perPixel = Math.max((x[1] - x[0]) / width, (y[1] - y[0]) / height)
  const about = (span: [number, number], px: number): [number, number] => [
    middle(span) - (perPixel * px) / 2,
    middle(span) + (perPixel * px) / 2,
  ]
  return { x: about(x, width), y: about(y, height) }
}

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
    room: createLabelRoom(ctx, width, height),
    view: { x: [left, right], y: [bottom, top] },
    x: (x) => ((x - left) / (right - left)) * width,
    y: (y) => height - ((y - bottom) / (top - bottom)) * height,
  }
}

/**
 * Grid and axes; an axis outside the view runs along the nearer edge. Their numbers take their places first, and are
 * written last, with the function that this returns.
 */
function paintAxes({ ctx, colors, width, height, room, view, x, y }: FieldSheet): () => void {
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

  const writings: (() => void)[] = []
  const write = (
    text: string,
    px: number,
    py: number,
    align: CanvasTextAlign,
    baseline: CanvasTextBaseline,
  ) => {
    const style = () => Object.assign(ctx, { font, textAlign: align, textBaseline: baseline })
    style()
    if (!room.take(text, px, py)) return
    writings.push(() => {
      style()
      drawHaloText(ctx, text, px, py, colors.bg)
    })
  }
  const font = plotFont(colors, 11, 400, colors.mono)
  ctx.font = font
  const texts = up.values.map((value) => formatTick(value, up.step))
  const column = Math.max(axisX - 5, 4 + Math.max(0, ...texts.map((text) => ctx.measureText(text).width)))
  const row = Math.min(height - 13 * scale, axisY + 4)
  for (const value of across.values) {
    if (value) write(formatTick(value, across.step), x(value), row, 'center', 'top')
  }
  for (const [i, value] of up.values.entries()) {
    if (value) write(texts[i]!, column, y(value), 'right', 'middle')
  }
  return () => {
    ctx.fillStyle = colors.label
    ctx.lineWidth = 3
    for (const writing of writings) writing()
  }
}
