import { writeLabel } from '../labels/labels.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { formatPiTick, type TickSpec } from '../ticks.ts'
import type { Viewport } from '../viewport.ts'

import { type Crisp, crispLines } from './crisp.ts'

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
      const ray = isMajor === (k % 3 === 0) && rayInBox(vp, k, 0)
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

/** The part of the ray at k · 15° that lies inside the view, so far from its edges. */
function rayInBox(vp: Viewport, k: number, margin: number) {
  const [x0, y0] = [vp.toScreenX(0), vp.toScreenY(0)]
  const angle = (k * Math.PI) / 12
  // Along the axes exactly: a rounded zero would lead astray over long ways.
  const dx = k % 12 === 6 ? 0 : Math.cos(angle)
  const dy = k % 12 === 0 ? 0 : (-Math.sin(angle) * vp.sy) / vp.sx
  let [enter, leave] = [0, Number.POSITIVE_INFINITY]
  for (const [start, slope, lo, hi] of [
    [x0, dx, margin, vp.width - margin],
    [y0, dy, margin, vp.height - margin],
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

/** The angles near the ends of their rays, clear of the numbers of the axes. */
function labelRays(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors, degrees: boolean) {
  const line = 16 * colors.textScale
  const angles = Array.from({ length: 23 }, (_, k) => k + 1).filter((k) => k !== 12)
  // Where there is no room for all of them, those at 45° stay, then those at 30°.
  for (const keeps of [3, 2, 1]) {
    for (const k of angles) {
      const rank = k % 3 === 0 ? 3 : k % 2 === 0 ? 2 : 1
      const ray = rank === keeps && rayInBox(vp, k, line)
      if (!ray) continue
      const { from, to } = ray
      const length = Math.hypot(to[0] - from[0], to[1] - from[1])
      const inwards = (steps: number) =>
        [0, 1].map((i) => to[i]! + ((from[i]! - to[i]!) * steps * line) / length) as [number, number]
      writeLabel(ctx, {
        text: degrees ? `${15 * k}°` : formatPiTick((k * Math.PI) / 12),
        at: [0, 1, 2].filter((steps) => steps * line <= length).map(inwards),
        // The upright rays lie under the y axis.
        side: k % 12 === 6 ? [1, 0] : [0, 0],
        gap: 8,
        reach: 0,
        minor: true,
        color: colors.label,
        size: 11,
        weight: 500,
      })
    }
  }
}
