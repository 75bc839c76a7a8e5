/*
 * Draws one chart onto a canvas from its spec and the visible stretch of the x axis. The frame is
 * worked out first, as it holds the plot's rectangle and the two functions that turn data into
 * pixels, and the layers and captions are placed through it. Painting then goes from back to
 * front: grid and border, the layers clipped to the plot, the axis numbers, and last the captions.
 * Nothing is remembered between calls, so the same arguments give the same picture.
 */
import { labelRoom, linePen, writeLabel } from '../../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../../kit/plot/viewport.ts'
import { type Caption, drawCaptions } from '../../../kit/painters/captions.ts'
import type { Point } from '../../../kit/painters/lines.ts'
import { toneColor } from '../../../kit/tones.ts'
import { hasAxisNames, linearTicks, logTicks, phaseTicks, plotArea, type Stretch, valueAt } from './axes.ts'
import type { Axis, ChartLayer, ChartSpec, Line } from './spec.ts'
import { thinned } from './thinning.ts'

export function paintChart(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  vp: Viewport,
  spec: ChartSpec,
  stretch: Stretch,
) {
  const frame = frameOf(ctx, vp, spec, stretch)
  const { left, top, width, height, xOf, yOf, from, to } = frame
  const { x, y, y2 } = spec
  // The x ticks follow the visible stretch, while the y ticks cover the whole axis, because only x
  // zooms.
  const across = x.log ? logTicks(from, to, width) : linearTicks({ ...x, min: from, max: to }, width, 48)
  const up = y.fase ? phaseTicks(y, height) : linearTicks(y, height, 22)
  // Minor lines go first, so that a major one covers a minor one at the same place.
  for (const [kind, color] of [
    ['minors', colors.minor],
    ['majors', colors.major],
  ] as const) {
    ctx.fillStyle = color
    // Rounded down to a whole pixel, or a line one pixel wide would smear over two.
    for (const value of across[kind]) ctx.fillRect(Math.floor(xOf(value)), top, 1, height)
    for (const value of up[kind]) ctx.fillRect(left, Math.floor(yOf(value)), width, 1)
  }
  ctx.strokeStyle = withAlpha(colors.ink, 0.45)
  // A stroke is centred on its path, so the half pixel makes it fill one row or column.
  ctx.strokeRect(left + 0.5, top + 0.5, width, height)

  // The clip must be undone before the numbers are written, since they stand outside the plot.
  ctx.save()
  ctx.beginPath()
  ctx.rect(left, top, width, height)
  ctx.clip()
  for (const layer of spec.capas) paintLayer(frame, layer, colors)
  ctx.restore()

  function write(text: string, px: number, py: number, align: CanvasTextAlign, color = colors.label) {
    // The direction in which the text runs from its point: 1 to the right, −1 to the left, 0 for
    // both ways.
    const side = { left: 1, start: 1, center: 0, right: -1, end: -1 }[align]
    writeLabel(ctx, { text, at: [px, py], side: [side, 0], gap: 0, reach: 0, size: 10.5, color })
  }
  if (hasAxisNames(vp)) {
    write(y.titulo, 4, 9, 'left', colors.ink)
    write(x.titulo, left + width, vp.height - 9, 'right', colors.ink)
  }
  for (const value of across.labelled) {
    const px = xOf(value)
    // Near the right edge a centred number would run off the canvas, so it ends at its tick
    // instead.
    write(across.format(value), px, top + height + 10, px > vp.width - 20 ? 'right' : 'center')
  }
  for (const value of up.labelled) write(up.format(value), left - 4, yOf(value), 'right')
  if (y2) {
    if (hasAxisNames(vp)) write(y2.titulo, vp.width - 4, 9, 'right', colors.accent)
    const { labelled, format } = linearTicks(y2, height, 30)
    for (const value of labelled)
      write(format(value), left + width + 4, yOf(value, y2), 'left', colors.accent)
  }
  // The strip with the x numbers is handed over before the captions are drawn, not after.
  labelRoom(ctx)?.keep({ left: 0, right: vp.width, top: top + height, bottom: vp.height })
  const captions = spec.capas.flatMap((layer) => captionOf(frame, layer, toneColor(colors, layer.tone)))
  drawCaptions({ ctx, vp, colors, labels: true }, captions)
}

type Frame = ReturnType<typeof frameOf>

/** Places far outside the plot, and infinite ones, are brought to where a canvas still draws them well. */
function frameOf(ctx: CanvasRenderingContext2D, vp: Viewport, spec: ChartSpec, stretch: Stretch) {
  const area = plotArea(vp, spec)
  const [from, to] = [valueAt(spec.x, stretch, 0), valueAt(spec.x, stretch, 1)]
  // Counted in plot widths or heights. On a linear axis from 0 to 10, x = Infinity lands at 200
  // widths instead of at no usable pixel. A NaN passes through.
  const near = (part: number) => Math.max(-200, Math.min(200, part))
  return {
    ...area,
    ctx,
    spec,
    from,
    to,
    xOf: (x: number) =>
      area.left +
      area.width * near(spec.x.log ? Math.log(x / from) / Math.log(to / from) : (x - from) / (to - from)),
    // Pixels grow downwards, so `max` lies at the top and `min` at the bottom.
    yOf: (y: number, { min, max }: Axis = spec.y) => area.top + area.height * near((max - y) / (max - min)),
  }
}

/**
 * Cases that fill return early; those that leave the switch have only built a path, which is
 * stroked at the end with the layer's width and dashes.
 */
function paintLayer(frame: Frame, layer: ChartLayer, colors: ThemeColors) {
  const { ctx, left, top, width, height, xOf, yOf } = frame
  const { tone, alpha = 1, ancho = 1.3, trazos } = layer
  const color = withAlpha(toneColor(colors, tone), alpha)
  ctx.fillStyle = color
  ctx.beginPath()
  const pen = linePen(ctx)
  const segment = (x1: number, y1: number, x2: number, y2: number) => {
    pen.moveTo(x1, y1)
    pen.lineTo(x2, y2)
  }
  switch (layer.tipo) {
    case 'banda': {
      const [x, y] = [xOf(layer.x[0]), yOf(layer.y[0])]
      // Width and height may be negative, which a canvas accepts, so either end of a range may
      // come first.
      return ctx.fillRect(x, y, xOf(layer.x[1]) - x, yOf(layer.y[1]) - y)
    }
    case 'barras':
      // Each bar is 6 pixels wide, centred `dx` pixels from its x, and reaches from its value to
      // zero, downwards for a negative one.
      for (const [x, y] of layer.pts) ctx.rect(xOf(x) + layer.dx - 3, yOf(y), 6, yOf(0) - yOf(y))
      return ctx.fill()
    case 'punto':
      // Without a shape the point is only a place for its caption.
      if (!layer.forma) return
      ctx.arc(xOf(layer.at[0]), yOf(layer.at[1]), layer.forma === 'ring' ? 4.5 : 2.5, 0, 2 * Math.PI)
      // A ring is filled with the background, so that the curve under it does not show through.
      if (layer.forma === 'ring') ctx.fillStyle = colors.bg
      ctx.fill()
      return strokePath(ctx, color, 2.2)
    case 'flecha': {
      const [x, y] = [xOf(layer.at[0]) + 6, yOf(layer.at[1])]
      // The head opens towards zero: for a value of 2 it ends 9 pixels below the tip, for −2 as
      // many above.
      const back = y + 9 * Math.sign(layer.at[1])
      segment(x, yOf(0), x, y)
      for (const side of [-4, 4]) segment(x + side, back, x, y)
      break
    }
    case 'vline':
      segment(xOf(layer.x), top, xOf(layer.x), top + height)
      break
    case 'hline':
      segment(left, yOf(layer.y), left + width, yOf(layer.y))
      break
    case 'linea':
      traceLine(frame, layer)
  }
  strokePath(ctx, color, ancho, trazos)
}

function traceLine({ ctx, spec, from, to, width, xOf, yOf }: Frame, { pts, saltoY = Infinity, eje2 }: Line) {
  const points = typeof pts === 'function' ? pts(from, to, width) : pts
  const axis = eje2 ? spec.y2! : spec.y
  // Heights are cut one axis length beyond the plot. On an axis from 0 to 10, a value of 500
  // becomes 20, still well out of sight.
  const margin = axis.max - axis.min
  const pieces: Point[][] = []
  let before = Number.NaN
  for (const [at, [x, value]] of points.entries()) {
    // Keeps the last point before the view, so that the line enters from the edge: with `from` at
    // 2.5 and points at 1, 2 and 3, only the first is skipped.
    if ((points[at + 1]?.[0] ?? x) < from) continue
    // A straight line keeps its slope; a curve has points enough to be cut short.
    const y = points.length > 2 ? Math.max(axis.min - margin, Math.min(axis.max + margin, value)) : value
    // Negated so that a NaN on either side also starts a new piece. With a `saltoY` of 180, going
    // from 170 to −170 is a step of 340 and is not joined. Pieces left empty draw nothing.
    if (!(Math.abs(y - before) <= saltoY)) pieces.push([])
    if (!Number.isNaN(y)) pieces.at(-1)!.push([xOf(x), yOf(y, axis)])
    before = y
    // Stops only after the first point beyond the view is in, so that the line runs out through
    // the edge.
    if (x > to) break
  }
  const pen = linePen(ctx)
  for (const piece of pieces) {
    for (const [at, [x, y]] of thinned(piece).entries()) at ? pen.lineTo(x, y) : pen.moveTo(x, y)
  }
}

/** None for what is out of view. A label that would leave the plot is pushed back in. */
function captionOf(
  { ctx, left, top, width, height, xOf, yOf }: Frame,
  layer: ChartLayer,
  color: string,
): Caption[] {
  if (!('rotulo' in layer && layer.rotulo)) return []
  const [right, bottom] = [left + width, top + height]
  // The anchor and the shift of the text from it: a vertical line is labelled at its foot, a
  // horizontal one at its right end.
  const [x, y, dx, dy] =
    layer.tipo === 'vline'
      ? [xOf(layer.x), bottom, 4, -6]
      : layer.tipo === 'hline'
        ? [right, yOf(layer.y), -4, -5]
        : [
            xOf(layer.at[0]),
            yOf(layer.at[1]),
            ...(layer.tipo === 'punto' ? layer.offset : ([14, 8] as const)),
          ]
  // Two pixels of tolerance keep the labels of things right on the border. A NaN fails the test
  // and gets none.
  if (!(x > left - 2 && x < right + 2 && y > top - 2 && y < bottom + 2)) return []
  const length = 1.04 * ctx.measureText(layer.rotulo).width
  // With a negative `dx` the text ends at its point instead of starting there. In a plot from 40
  // to 340, a text 60 long that would start at 334 is moved to 278. One too long for the plot
  // keeps its start in view.
  const start = Math.max(left + 3, Math.min(right - 2 - length, x + dx - (dx < 0 ? length : 0)))
  return [
    { text: layer.rotulo, color, size: 10.5, at: [start, Math.max(top + 11, Math.min(bottom - 4, y + dy))] },
  ]
}
