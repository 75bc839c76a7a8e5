import { labelRoom, writeLabel } from '../labels/labels.ts'
import type { Point } from '../labels/room.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { formatPiTick, formatTick, type TickSpec } from '../ticks.ts'
import type { Viewport } from '../viewport.ts'
import { crispLines } from './crisp.ts'
import { plotFont } from './texts.ts'

export interface AxesOptions {
  /** Lines, marks, arrow heads and letters. */
  showAxes?: boolean
  showNumbers?: boolean
  letters?: readonly [x: string, y: string]
  fmtX?: (value: number) => string
  fmtY?: (value: number) => string
  /** Labels every n-th major mark; without one, as many as there is room for. */
  strideX?: number
  strideY?: number
  /** What stands at the origin; nothing when empty. */
  originLabel?: string
}

/** Where the axes lie on the screen. A press inside a band takes hold of that axis. */
export interface AxesLayout {
  x0: number
  y0: number
  /** From top to bottom, the x axis with its numbers. */
  xBand: [number, number]
  /** From left to right, the y axis with its numbers. */
  yBand: [number, number]
}

/** Axes with arrows, marks and numbers. An axis outside the view leaves its numbers at the nearer edge. */
export function drawAxes(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  xTicks: TickSpec,
  yTicks: TickSpec,
  colors: ThemeColors,
  options: AxesOptions = {},
): AxesLayout {
  const { width, height } = vp
  const { showAxes = true, showNumbers = true } = options
  const [x0, y0] = [vp.toScreenX(0), vp.toScreenY(0)]
  const hasX = y0 >= 0 && y0 <= height
  const hasY = x0 >= 0 && x0 <= width
  const top = xLabelTop(y0, height, colors.textScale)
  const frame: Frame = { ctx, vp, xTicks, yTicks, colors, x0, y0, hasX, hasY, top }

  ctx.save()
  ctx.setLineDash([])
  if (showAxes) {
    strokeAxes(frame)
    writeLetters(frame, options.letters ?? ['x', 'y'])
  }
  let column = { x: x0 - 7, align: 'right' as 'left' | 'right' }
  if (showNumbers) column = writeNumbers(frame, options)
  ctx.restore()

  const [left, right] = column.align === 'right' ? [column.x - 40, column.x] : [column.x, column.x + 40]
  return {
    x0,
    y0,
    xBand: [Math.min(hasX ? y0 : top, top) - 8, Math.max(hasX ? y0 : top + 12, top + 12) + 6],
    yBand: [Math.min(hasY ? x0 : left, left) - 6, Math.max(hasY ? x0 : right, right) + 8],
  }
}

/** The upper edge of the row of x numbers: under the axis, over it at the bottom of the view. */
export function xLabelTop(y0: number, height: number, textScale: number): number {
  const lowest = height - 16 * textScale
  const under = y0 + 7
  const top = under <= lowest ? under : y0 <= height - 2 ? y0 - 7 - 12 * textScale : lowest
  return Math.max(4, Math.min(lowest, top))
}

/** The column of y numbers: left of the axis where the widest one fits there. */
export function placeYLabels(
  x0: number,
  width: number,
  widest: number,
): { x: number; align: 'left' | 'right' } {
  if (x0 - 7 - widest >= 4) return { x: x0 > width - 6 ? width - 6 : x0 - 7, align: 'right' }
  return { x: x0 >= 2 ? x0 + 7 : 4, align: 'left' }
}

interface Frame {
  ctx: CanvasRenderingContext2D
  vp: Viewport
  xTicks: TickSpec
  yTicks: TickSpec
  colors: ThemeColors
  x0: number
  y0: number
  hasX: boolean
  hasY: boolean
  /** Of the row of x numbers. */
  top: number
}

function strokeAxes({ ctx, vp, xTicks, yTicks, colors, x0, y0, hasX, hasY, top }: Frame) {
  const { width, height } = vp
  const axis = crispLines(ctx, 1.25)
  const mark = crispLines(ctx)
  const [X, Y] = [axis.x(x0), axis.y(y0)]
  const lines = (color: string, lineWidth: number, draw: () => void) => {
    ctx.beginPath()
    draw()
    ctx.strokeStyle = color
    ctx.lineWidth = lineWidth
    ctx.stroke()
  }
  const line = (x: number, y: number, toX: number, toY: number) => {
    ctx.moveTo(x, y)
    ctx.lineTo(toX, toY)
  }
  lines(colors.axis, axis.lineWidth, () => {
    if (hasX) line(0, Y, width - 9, Y)
    if (hasY) line(X, height, X, 9)
  })
  const room = labelRoom(ctx)
  if (hasX) room?.line([0, y0], [width, y0])
  if (hasY) room?.line([x0, 0], [x0, height])
  // A caption at the top leaves the arrow head free.
  if (hasY) room?.keep({ left: x0 - 3, right: x0 + 3, top: 0, bottom: ARROW }, 18)
  lines(colors.axis, mark.lineWidth, () => {
    const down = top > y0 ? 1 : -1
    const markX = (value: number, from: number, to: number) => {
      const x = mark.x(vp.toScreenX(value))
      if (x < width - ARROW) line(x, Y - down * from, x, Y + down * to)
    }
    const markY = (value: number, from: number, to: number) => {
      const y = mark.y(vp.toScreenY(value))
      if (y > ARROW) line(X + from, y, X - to, y)
    }
    if (hasX) {
      for (const value of xTicks.majors) markX(value, 2, 5)
      if (xTicks.minorStep * vp.sx >= 4) for (const value of xTicks.minors) markX(value, 0, 3)
    }
    if (hasY) {
      for (const value of yTicks.majors) markY(value, 2, 5)
      if (yTicks.minorStep * vp.sy >= 4) for (const value of yTicks.minors) markY(value, 0, 3)
    }
  })

  ctx.fillStyle = colors.axis
  const head = (tipX: number, tipY: number, along: (back: number, aside: number) => [number, number]) => {
    ctx.beginPath()
    ctx.moveTo(tipX, tipY)
    ctx.lineTo(...along(10, -4.5))
    ctx.lineTo(...along(8, 0))
    ctx.lineTo(...along(10, 4.5))
    ctx.fill()
  }
  if (hasX) head(width - 1, Y, (back, aside) => [width - 1 - back, Y + aside])
  if (hasY) head(X, 1, (back, aside) => [X + aside, 1 + back])
}

/** At their arrow heads, on the side that is free. */
function writeLetters(
  { ctx, vp, colors, x0, y0, hasX, hasY }: Frame,
  [across, up]: readonly [string, string],
) {
  const look = { size: 15, italic: true, color: colors.axis, gap: 5, reach: 11 }
  // Further in, where controls lie over the end of the axis.
  const free = (at: (inset: number) => Point) =>
    [8, 32, 56, 80].find((inset) => labelRoom(ctx)?.isFree(at(inset))) ?? 8
  const right = vp.width - free((inset) => [vp.width - inset, y0 - 10])
  const top = 2 + free((inset) => [x0 + 10, 2 + inset])
  if (hasX) writeLabel(ctx, { ...look, text: across, at: [right, y0], side: [0, -1] })
  if (hasY) writeLabel(ctx, { ...look, text: up, at: [x0, top < y0 - 12 ? top : 10], side: [1, 0] })
}

function writeNumbers(frame: Frame, options: AxesOptions) {
  const { ctx, vp, xTicks, yTicks, colors, x0, hasX, hasY, top } = frame
  const { width, height } = vp
  const line = 12 * colors.textScale
  const {
    fmtX = (value) => (xTicks.pi ? formatPiTick : formatTick)(value, xTicks.step),
    fmtY = (value) => formatTick(value, yTicks.step),
    originLabel = '0',
  } = options
  ctx.font = plotFont(colors, 12)
  const widest = (texts: Map<number, string>) =>
    Math.max(0, ...[...texts.values()].map((label) => ctx.measureText(label).width))
  const look = { color: colors.label, weight: 500, gap: 0, reach: 0 }

  const row = top + line / 2
  if (hasX && hasY && originLabel)
    writeLabel(ctx, { ...look, text: originLabel, at: [x0 - 5, row], side: [-1, 0] })
  const xLabels = labelsOf(xTicks, fmtX)
  const strideX = options.strideX ?? strideFor(xTicks.step * vp.sx, widest(xLabels) + 14)
  for (const [value, text] of every(xLabels, xTicks.step, strideX)) {
    const x = vp.toScreenX(value)
    if (x >= 8 && x <= width - 8 && !(hasY && Math.abs(x - x0) < 10))
      writeLabel(ctx, { ...look, text, at: [x, row], side: [0, 0] })
  }

  const yLabels = labelsOf(yTicks, fmtY)
  const column = placeYLabels(x0, width, widest(yLabels))
  const strideY = options.strideY ?? strideFor(yTicks.step * vp.sy, 20 * colors.textScale)
  for (const [value, text] of every(yLabels, yTicks.step, strideY)) {
    const y = vp.toScreenY(value)
    // At the top, the letter stands on the right.
    const isBelowLetter = hasY && options.letters?.[1] !== '' && column.align === 'left'
    const highest = (isBelowLetter ? 2.2 : 0.8) * line
    if (y >= highest && y <= height - 0.7 * line && Math.abs(y - row) >= line)
      writeLabel(ctx, { ...look, text, at: [column.x, y], side: [column.align === 'right' ? -1 : 1, 0] })
  }
  return column
}

const labelsOf = (ticks: TickSpec, format: (value: number) => string) =>
  new Map(ticks.majors.filter((value) => value !== 0).map((value) => [value, format(value)]))

const strideFor = (stepPx: number, needed: number) =>
  [1, 2, 5, 10, 20, 50, 100].find((stride) => stride * stepPx >= needed) ?? 200

const every = (labels: Map<number, string>, step: number, stride: number) =>
  [...labels].filter(([value]) => Math.round(value / step) % stride === 0)

/** The length of an arrow head, which no mark crosses. */
const ARROW = 12
