import { type Ctx, type Faded, layer, type Point } from '../canvas.ts'
import { VIDEO_COLORS as V } from '../palette.ts'
import { trazo } from '../shapes.ts'
import { vtText } from '../text.ts'
import { vtLerp, vtRamp } from '../timing.ts'
import type { GraphFrame } from './graph.ts'

/** The values at `n` + 1 even steps, both ends among them: a parametric curve's points. */
export const sampled = <Value>(at: (s: number) => Value, from: number, to: number, n: number): Value[] =>
  Array.from({ length: n + 1 }, (_, i) => at(vtLerp(from, to, i / n)))

export const polarPoint = (r: number, angle: number): Point => [r * Math.cos(angle), r * Math.sin(angle)]

/** A circle round the origin, anticlockwise from the x axis, or an arc of it. */
export const circleTrace = (r: number, from = 0, to = 2 * Math.PI): Point[] =>
  sampled((angle) => polarPoint(r, angle), from, to, 96)

export interface AngleOptions extends Faded {
  color?: string
  /** The fraction that has been drawn. */
  p?: number
  /** A label, `dr` beyond the middle of the arc. */
  texto?: string
  dr?: number
}

/** The arc of the smaller angle between the rays from a vertex to two points of a plot; `radius` is in the frame's units. */
export function drawVertexAngle(
  ctx: Ctx,
  g: GraphFrame,
  vertex: Point,
  from: Point,
  to: Point,
  radius: number,
  { a = 1, color = V.oro, p = 1, texto, dr = 14 }: AngleOptions = {},
): void {
  const [x, y] = [g.X(vertex[0]), g.Y(vertex[1])]
  const direction = (point: Point) => Math.atan2(g.Y(point[1]) - y, g.X(point[0]) - x)
  const start = direction(from)
  const turn = direction(to) - start
  const sweep = Math.atan2(Math.sin(turn), Math.cos(turn))
  layer(ctx, a, () => {
    ctx.translate(x, y)
    trazo(ctx, circleTrace(radius, start, start + sweep), p, { color, w: 2.5 })
    const look = { size: 16, w: 600, color, align: 'center', a: vtRamp(p, 0.6, 1) } as const
    if (texto) vtText(ctx, texto, ...polarPoint(radius + dr, start + sweep / 2), look)
  })
}
