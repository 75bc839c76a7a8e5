// How the film points at things: a mouse pointer, a finger, a callout, a pulsing frame.
import { type Ctx, layer, type Point, type Rect } from './canvas.ts'
import { vtChip } from './cards.ts'
import { VIDEO_COLORS as V } from './palette.ts'
import { trazo, vtBox, vtDot, vtLine, vtPolygon } from './shapes.ts'
import { type SceneTime, vtEase, vtLerp, vtPointerPath, vtTapAt } from './timing.ts'

// biome-ignore format: a polyline
const CURSOR: Point[] = [[0, 0], [0, 28], [7, 21], [12, 32], [17, 30], [12, 19], [21, 19]]

/** The mouse pointer with its tip at (x, y); a ring spreads while `click` runs from 0 to 1. */
export function vtPointer(ctx: Ctx, x: number, y: number, click = -1, a = 1): void {
  layer(ctx, a, () => {
    if (click >= 0) vtDot(ctx, x, y, 8 + 30 * click, { stroke: V.oro, lw: 3, a: 1 - click })
    ctx.translate(x, y)
    vtPolygon(ctx, CURSOR, { fill: V.blanco, stroke: V.bg })
  })
}

/** The pointer reaches each point at its time and clicks on those marked 1. A point that is missing is passed over. */
export function vtPointerTour(
  ctx: Ctx,
  p: number,
  stops: readonly (readonly [time: number, at: Point | undefined, click?: 0 | 1])[],
  a = 1,
): void {
  const path = stops.flatMap(([time, at]) => (at ? [[time, ...at] as const] : []))
  if (!path.length) return
  const clicks = stops.flatMap(([time, , click]) => (click ? [time] : []))
  vtPointer(ctx, ...vtPointerPath(p, path, 0.025), vtTapAt(p, clicks), a)
}

/** A fingertip; a ring spreads while `ripple` runs from 0 to 1. */
export function vtTouch(ctx: Ctx, x: number, y: number, ripple = -1, a = 1): void {
  if (ripple >= 0) vtDot(ctx, x, y, 16 + 26 * ripple, { stroke: V.oro, lw: 3, a: a * (1 - ripple) })
  vtDot(ctx, x, y, 15, { fill: 'rgba(242,165,65,.45)', stroke: V.blanco, a })
}

/** A tap, a double tap or a swipe, seen while `p` is between 0 and 1. */
export function vtGesture(
  ctx: Ctx,
  kind: 'toque' | 'doble-toque' | 'desliza',
  p: number,
  from: Point,
  to = from,
  a = 1,
): void {
  if (p <= 0 || p >= 1) return
  if (kind === 'desliza') {
    const finger: Point = [vtLerp(from[0], to[0], vtEase(p)), vtLerp(from[1], to[1], vtEase(p))]
    trazo(ctx, [from, finger], 1, { color: V.blanco, w: 6, a: 0.35 * a })
    vtTouch(ctx, ...finger, -1, a)
  } else vtTouch(ctx, ...from, kind === 'toque' ? p : (2 * p) % 1, a)
}

/** A callout at (x, y), with a line to the point that it speaks of. */
export function etiqueta(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  anchorX: number,
  anchorY: number,
  a = 1,
  color = V.acento,
  {
    size = 17,
    center,
    right,
    colorTxt,
  }: { size?: number; center?: boolean; right?: boolean; colorTxt?: string } = {},
): void {
  layer(ctx, a, () => {
    vtLine(ctx, anchorX, anchorY, x, y, { color, w: 2 })
    vtDot(ctx, anchorX, anchorY, 5, { fill: color })
    vtChip(ctx, text, x, y, { size, center, right, stroke: color, fill: V.bg, color: colorTxt })
  })
}

/** An outline just outside the rectangle, whose halo breathes with the seconds `lt`. */
export function vtPulseFrame(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  a = 1,
  color = V.oro,
  lt = 0,
): void {
  const pulse = 0.5 + 0.5 * Math.sin(5 * lt)
  const frame = [x - 4, y - 4, w + 8, h + 8] as const
  vtBox(ctx, ...frame, { r: 10, stroke: color, lw: 6 + 5 * pulse, a: 0.25 * a })
  vtBox(ctx, ...frame, { r: 10, stroke: color, lw: 2.5, a })
}

/** That outline in gold, round what the narration speaks of; nothing where that is not on the screen. */
export function highlight(ctx: Ctx, { lt }: SceneTime, rect: Rect | undefined, a: number): void {
  if (rect) vtPulseFrame(ctx, ...rect, a, V.oro, lt)
}
