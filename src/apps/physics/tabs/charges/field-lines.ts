import type { PointCharge } from '../../../../domain/physics/electricity/electrostatics.ts'
import { type FieldLine, traceFieldLines } from '../../../../domain/physics/electricity/field-lines.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { withStops } from '../../kit/painters/bodies.ts'
import { signColor } from '../../kit/painters/charges.ts'
import { type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'

type View = Pick<Viewport, 'xmin' | 'xmax' | 'ymin' | 'ymax'>

/** The lines that a view shows. Rough ones are fewer and less exact, and quick enough to follow a drag. */
export function linesInView(list: readonly PointCharge[], view: View, density: number, roughness: number) {
  // A line that crosses the view may begin at any charge, and may leave and come back.
  const [xs, ys] = [
    [view.xmin, view.xmax, ...list.map(({ x }) => x)],
    [view.ymin, view.ymax, ...list.map(({ y }) => y)],
  ]
  const room = (Math.max(...xs) - Math.min(...xs)) / 4
  const box = [
    Math.min(...xs) - room,
    Math.max(...xs) + room,
    Math.min(...ys) - room,
    Math.max(...ys) + room,
  ] as const
  // Charges on one spot, or too close for a line to be traced between them, act as their sum.
  const charges: PointCharge[] = []
  for (const { q, x, y } of list) {
    const same = charges.find((other) => Math.hypot(other.x - x, other.y - y) < 1e-4 * room)
    if (same) same.q += q
    else charges.push({ q, x, y })
  }
  const perCharge = Math.min(density, Math.max(4, Math.floor(160 / charges.length)))
  const few = Math.max(roughness > 1 ? 1 : 2, Math.min(perCharge, Math.floor(64 / charges.length)))
  return traceFieldLines(
    charges,
    roughness
      ? { box, perCharge: few, maxSteps: 400 / roughness, hMax: (roughness * room) / 15 }
      : { box, perCharge, hMax: room / 40 },
  )
}

export function drawFieldLine(
  { ctx, vp, colors }: Sheet,
  { pts, from, to }: FieldLine,
  isCoarse: boolean,
): void {
  const points = pts.map((point) => toScreen(vp, point))
  const [first, last] = [signColor(colors, from === null ? -1 : 1), signColor(colors, to === null ? 1 : -1)]
  ctx.beginPath()
  for (const point of points) ctx.lineTo(...point)
  if (!isCoarse) strokePath(ctx, withAlpha(colors.bg, 0.55), 3.4)
  ctx.lineWidth = isCoarse ? 1 : 1.5
  ctx.strokeStyle =
    first === last
      ? withAlpha(first, 0.72)
      : withStops(ctx.createLinearGradient(...points[0]!, ...points.at(-1)!), [
          [0, withAlpha(first, 0.8)],
          [1, withAlpha(last, 0.8)],
        ])
  ctx.stroke()

  const isSeen = ([x, y]: Point) => x >= 0 && y >= 0 && x <= vp.width && y <= vp.height
  let seen = 0
  const legs = points.slice(1).flatMap((end, at) => {
    const start = points[at]!
    if (!isSeen(start) && !isSeen(end)) return []
    const length = Math.hypot(end[0] - start[0], end[1] - start[1])
    seen += length
    return { start, end, length, reached: seen, at }
  })
  const places = seen > 320 ? [0.25, 0.5, 0.75] : seen > 160 ? [0.33, 0.67] : seen >= 40 ? [0.5] : []
  for (const place of places) {
    const { start, end, length, reached, at } = legs.find(({ reached }) => reached >= place * seen)!
    const [ux, uy] = [(end[0] - start[0]) / length, (end[1] - start[1]) / length]
    const back = reached - place * seen
    ctx.beginPath()
    for (const [along, across] of HEAD)
      ctx.lineTo(end[0] + (along - back) * ux - across * uy, end[1] + (along - back) * uy + across * ux)
    ctx.fillStyle = mixColors(first, last, at / points.length, 0.95)
    ctx.fill()
  }
}

const HEAD: Point[] = [
  [5, 0],
  [-4, 3.6],
  [-4, -3.6],
]
