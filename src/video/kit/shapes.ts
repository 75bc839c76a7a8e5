import { type Ctx, type Faded, layer, type Point, type Rect, setShadow, vtRoundRect } from './canvas.ts'
import { VIDEO_COLORS } from './palette.ts'
import { stamped } from './stamp.ts'

export interface BoxOptions extends Faded {
  /** Radius of the corners: 12. */
  r?: number
  /** Blur of its shadow. */
  sombra?: number
  /** A fill from top to bottom. */
  grad?: readonly [top: string, bottom: string]
  fill?: string
  stroke?: string
  /** Width of the stroke: 2. */
  lw?: number
  dash?: readonly number[]
}

export function vtBox(ctx: Ctx, x: number, y: number, w: number, h: number, options: BoxOptions = {}): void {
  const { a = 1, r = 12, sombra, grad, fill, stroke, lw = 2, dash } = options
  layer(ctx, a, () => {
    if (sombra) castShadow(ctx, [x, y, w, h], r, sombra)
    vtRoundRect(ctx, x, y, w, h, r)
    if (grad) {
      const gradient = ctx.createLinearGradient(0, y, 0, y + h)
      gradient.addColorStop(0, grad[0])
      gradient.addColorStop(1, grad[1])
      ctx.fillStyle = gradient
      ctx.fill()
    } else if (fill) {
      ctx.fillStyle = fill
      ctx.fill()
    }
    if (stroke) strokePath(ctx, stroke, lw, dash)
  })
}

function castShadow(ctx: Ctx, [x, y, w, h]: Rect, r: number, blur: number) {
  // Whole units: a box that grows keeps its shadow for a few frames.
  const rect: Rect = [x, y + blur / 3, Math.round(w), Math.round(h)]
  stamped(ctx, ['shadow', r, blur], rect, 1.5 * blur, (ctx, [, , w, h]) => {
    // The box itself lies out of sight.
    const away = w + 2 * blur
    setShadow(ctx, VIDEO_COLORS.sombra, blur)
    ctx.shadowOffsetX = away * ctx.getTransform().a
    ctx.fillStyle = VIDEO_COLORS.negro
    vtRoundRect(ctx, -away, 0, w, h, r)
    ctx.fill()
  })
}

/** A disc, filled with the accent unless it is given a fill or a stroke. */
export function vtDot(
  ctx: Ctx,
  x: number,
  y: number,
  r: number,
  { a = 1, stroke, fill = stroke ? undefined : VIDEO_COLORS.acento, lw = 2, glow }: DotOptions = {},
): void {
  layer(ctx, a, () => {
    ctx.beginPath()
    ctx.arc(x, y, Math.max(0, r), 0, 2 * Math.PI)
    if (glow) setShadow(ctx, (fill ?? stroke)!, glow)
    if (fill) {
      ctx.fillStyle = fill
      ctx.fill()
      ctx.shadowColor = 'transparent'
    }
    if (stroke) strokePath(ctx, stroke, lw)
  })
}

export interface DotOptions extends Pick<BoxOptions, 'a' | 'fill' | 'stroke' | 'lw'> {
  glow?: number
}

export interface LineOptions extends Faded {
  color?: string
  /** Width: 3. */
  w?: number
  glow?: number
  dash?: readonly number[]
}

/** A polyline's points; at a `null` the pen is lifted. */
export type Trace = readonly (Point | null)[]

/** A polyline, drawn up to the fraction `p` of its length. */
export function trazo(ctx: Ctx, points: Trace, p = 1, options: LineOptions = {}): void {
  const { a = 1, color = VIDEO_COLORS.acento, w = 3, glow, dash } = options
  if (p <= 0 || points.length < 2) return
  layer(ctx, a, () => {
    const lengths = points.map((to, i) => {
      const from = points[i - 1]
      return from && to ? Math.hypot(to[0] - from[0], to[1] - from[1]) : 0
    })
    let left = p >= 1 ? Number.POSITIVE_INFINITY : p * lengths.reduce((sum, length) => sum + length)
    ctx.beginPath()
    for (const [i, to] of points.entries()) {
      if (left <= 0) break
      if (!to) continue
      const from = points[i - 1]
      const part = Math.min(1, left / lengths[i]!)
      if (from) ctx.lineTo(from[0] + (to[0] - from[0]) * part, from[1] + (to[1] - from[1]) * part)
      else ctx.moveTo(...to)
      left -= lengths[i]!
    }
    ctx.lineCap = ctx.lineJoin = 'round'
    if (glow) setShadow(ctx, color, glow)
    strokePath(ctx, color, w, dash)
  })
}

/** A straight line; a rule of width 1 unless told otherwise. */
export function vtLine(
  ctx: Ctx,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  options: LineOptions = {},
): void {
  const ends: Point[] = [
    [x1, y1],
    [x2, y2],
  ]
  trazo(ctx, ends, 1, { color: VIDEO_COLORS.linea, w: 1, ...options })
}

export function vtPolygon(
  ctx: Ctx,
  points: readonly Point[],
  { a = 1, fill, stroke, lw = 2, dash }: Omit<BoxOptions, 'r' | 'sombra' | 'grad'>,
): void {
  layer(ctx, a, () => {
    ctx.beginPath()
    for (const point of points) ctx.lineTo(...point)
    ctx.closePath()
    if (fill) {
      ctx.fillStyle = fill
      ctx.fill()
    }
    ctx.lineJoin = 'round'
    if (stroke) strokePath(ctx, stroke, lw, dash)
  })
}

/** An arrow that has grown to the fraction `p` from its start; `punta` is the length of its head. */
export function vtArrow(
  ctx: Ctx,
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  {
    p = 1,
    a = 1,
    color = VIDEO_COLORS.ink,
    w = 3,
    punta = 13,
    dash,
  }: LineOptions & { p?: number; punta?: number } = {},
): void {
  if (p <= 0 || Math.hypot(x2 - x1, y2 - y1) < 2) return
  const angle = Math.atan2(y2 - y1, x2 - x1)
  const tip: Point = [x1 + (x2 - x1) * p, y1 + (y2 - y1) * p]
  const back = (by: number, turn: number): Point => [
    tip[0] - by * Math.cos(angle + turn),
    tip[1] - by * Math.sin(angle + turn),
  ]
  trazo(ctx, [[x1, y1], back(0.6 * punta, 0)], 1, { a, color, w, dash })
  vtPolygon(ctx, [tip, back(punta, 0.42), back(punta, -0.42)], { a, fill: color })
}

function strokePath(ctx: Ctx, color: string, width: number, dash?: readonly number[]) {
  ctx.strokeStyle = color
  ctx.lineWidth = width
  if (dash) ctx.setLineDash(dash)
  ctx.stroke()
}
