import type { ThemeColors } from '../theme-colors.ts'
import { formatPiTick, type TickSpec } from '../ticks.ts'
import type { Viewport } from '../viewport.ts'
import { placeYLabels, xLabelTop } from './axes.ts'
import { type Crisp, crispLines } from './crisp.ts'
import { createLabelRoom, drawHaloText, plotFont } from './texts.ts'

/** The squared paper behind a drawing. Minor lines closer than 5 px are left out. */
export function drawGrid(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  xTicks: TickSpec,
  yTicks: TickSpec,
  colors: ThemeColors,
  { showMinor = true, showMajor = true } = {},
): void {
  const crisp = crispLines(ctx)
  const upright = (places: number[]) => places.map((x) => crisp.x(vp.toScreenX(x)))
  const level = (places: number[]) => places.map((y) => crisp.y(vp.toScreenY(y)))
  ctx.save()
  if (showMinor) {
    const columns = xTicks.minorStep * vp.sx >= 5 ? upright(xTicks.minors) : []
    const rows = yTicks.minorStep * vp.sy >= 5 ? level(yTicks.minors) : []
    if (!showMajor) {
      columns.push(...upright(xTicks.majors))
      rows.push(...level(yTicks.majors))
    }
    strokeLines(ctx, vp, crisp, columns, rows, colors.minor)
  }
  if (showMajor) strokeLines(ctx, vp, crisp, upright(xTicks.majors), level(yTicks.majors), colors.major)
  ctx.restore()
}

/** Rings about the origin at the steps of the x axis, and a ray every 15°. */
export function drawPolarGrid(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  ticks: TickSpec,
  colors: ThemeColors,
  { showMinor = true, showMajor = true, degrees = false } = {},
): void {
  const { lineWidth } = crispLines(ctx)
  const seen = seenFromOrigin(vp)
  ctx.save()
  ctx.setLineDash([])
  ctx.lineWidth = lineWidth
  if (showMinor && ticks.minorStep * Math.min(vp.sx, vp.sy) >= 6) {
    strokeRings(ctx, vp, seen, ticks.minorStep, colors.minor)
  }
  if (showMajor || showMinor) {
    strokeRings(ctx, vp, seen, ticks.step, showMajor ? colors.major : colors.minor)
  }
  // The multiples of 45° last, over the others.
  for (const isMajor of [false, true]) {
    ctx.beginPath()
    for (let k = 0; k < 24; k++) {
      const ray = isMajor === (k % 3 === 0) && rayInBox(vp, k, { left: 0, top: 0, right: 0, bottom: 0 })
      if (!ray) continue
      ctx.moveTo(...ray.from)
      ctx.lineTo(...ray.to)
    }
    ctx.strokeStyle = isMajor ? colors.major : colors.minor
    ctx.stroke()
  }
  labelRays(ctx, vp, colors, degrees)
  ctx.restore()
}

function strokeLines(
  ctx: CanvasRenderingContext2D,
  { width, height }: Viewport,
  { lineWidth }: Crisp,
  columns: number[],
  rows: number[],
  color: string,
) {
  ctx.setLineDash([])
  ctx.lineWidth = lineWidth
  ctx.strokeStyle = color
  ctx.beginPath()
  for (const x of columns) {
    ctx.moveTo(x, 0)
    ctx.lineTo(x, height)
  }
  for (const y of rows) {
    ctx.moveTo(0, y)
    ctx.lineTo(width, y)
  }
  ctx.stroke()
}

/** The nearest and farthest point of the view, in world units, and the angles between which it lies. */
function seenFromOrigin({ xmin, xmax, ymin, ymax }: Viewport) {
  const corners = [xmin, xmax].flatMap((x) => [ymin, ymax].map((y) => [x, y] as const))
  const far = Math.max(...corners.map(([x, y]) => Math.hypot(x, y)))
  const [x, y] = [Math.max(xmin, Math.min(xmax, 0)), Math.max(ymin, Math.min(ymax, 0))]
  if (x === 0 && y === 0) return { near: 0, far, from: 0, to: 2 * Math.PI }
  const middle = Math.atan2(ymin + ymax, xmin + xmax)
  const turns = corners.map(([x, y]) => Math.atan2(y, x) - middle)
  const around = turns.map((turn) => turn - 2 * Math.PI * Math.round(turn / (2 * Math.PI)))
  return { near: Math.hypot(x, y), far, from: middle + Math.min(...around), to: middle + Math.max(...around) }
}

/**
 * Only the arcs that the view sees, as chords that leave them by a tenth of a pixel at most: the canvas counts in
 * single precision, and would draw a ring of a million pixels as a polygon.
 */
function strokeRings(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  { near, far, from, to }: ReturnType<typeof seenFromOrigin>,
  step: number,
  color: string,
) {
  const first = Math.max(1, Math.floor(near / step))
  const count = Math.ceil(far / step) - first + 1
  if (!(count <= 601)) return
  ctx.beginPath()
  for (let i = 0; i < count; i++) {
    const [rx, ry] = [(first + i) * step * vp.sx, (first + i) * step * vp.sy]
    const chords = Math.min(2000, Math.ceil((to - from) * Math.sqrt(Math.max(rx, ry) / 0.8)) + 1)
    for (let k = 0; k <= chords; k++) {
      const angle = from + ((to - from) * k) / chords
      const [x, y] = [vp.toScreenX(0) + rx * Math.cos(angle), vp.toScreenY(0) - ry * Math.sin(angle)]
      if (k === 0) ctx.moveTo(x, y)
      else ctx.lineTo(x, y)
    }
  }
  ctx.strokeStyle = color
  ctx.stroke()
}

type Inset = Record<'left' | 'top' | 'right' | 'bottom', number>

/** The part of the ray at k · 15° that lies inside the view less the insets. */
function rayInBox(vp: Viewport, k: number, inset: Inset) {
  const [x0, y0] = [vp.toScreenX(0), vp.toScreenY(0)]
  const angle = (k * Math.PI) / 12
  // Along the axes exactly: a rounded zero would lead astray over long ways.
  const dx = k % 12 === 6 ? 0 : Math.cos(angle)
  const dy = k % 12 === 0 ? 0 : (-Math.sin(angle) * vp.sy) / vp.sx
  let [enter, leave] = [0, Number.POSITIVE_INFINITY]
  for (const [start, slope, lo, hi] of [
    [x0, dx, inset.left, vp.width - inset.right],
    [y0, dy, inset.top, vp.height - inset.bottom],
  ] as const) {
    if (slope === 0) {
      if (start < lo || start > hi) return null
      continue
    }
    const [a, b] = [(lo - start) / slope, (hi - start) / slope]
    enter = Math.max(enter, Math.min(a, b))
    leave = Math.min(leave, Math.max(a, b))
  }
  if (!(enter < leave)) return null
  const at = (t: number): [number, number] => [x0 + dx * t, y0 + dy * t]
  return { from: at(enter), to: at(leave) }
}

/** The angles at the ends of their rays, clear of the numbers that the axes keep at the edges. */
function labelRays(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors, degrees: boolean) {
  const { width, height } = vp
  const [x0, y0] = [vp.toScreenX(0), vp.toScreenY(0)]
  const line = 16 * colors.textScale
  const inset: Inset = { left: line, top: line, right: line, bottom: line }
  const row = xLabelTop(y0, height, colors.textScale)
  if (row < line * 1.5) inset.top = row + 2 * line
  if (row > height - line * 2.5) inset.bottom = height - row + line
  const column = placeYLabels(x0, width, 2 * line)
  if (column.x < line * 2.5) inset.left = column.x + (column.align === 'left' ? 3 * line : line)
  if (column.x > width - line * 2.5) inset.right = width - column.x + 3 * line

  ctx.font = plotFont(colors, 11)
  ctx.textBaseline = 'middle'
  ctx.fillStyle = colors.label
  ctx.lineWidth = 3
  const room = createLabelRoom(ctx, width, height)
  const angles = Array.from({ length: 23 }, (_, k) => k + 1).filter((k) => k !== 12)
  // Where there is no room for all of them, those at 45° stay, then those at 30°.
  for (const keeps of [3, 2, 1]) {
    for (const k of angles) {
      const rank = k % 3 === 0 ? 3 : k % 2 === 0 ? 2 : 1
      const ray = rank === keeps && rayInBox(vp, k, inset)
      if (!ray) continue
      const text = degrees ? `${15 * k}°` : formatPiTick((k * Math.PI) / 12)
      // The upright rays lie under the y axis, whose letter stands at the top.
      const isUpright = k % 12 === 6
      ctx.textAlign = isUpright ? 'left' : 'center'
      const x = ray.to[0] + (isUpright ? 8 : 0)
      const y = ray.to[1] + (k === 6 ? line : 0)
      if (room.take(text, x, y)) drawHaloText(ctx, text, x, y, colors.bg)
    }
  }
}
