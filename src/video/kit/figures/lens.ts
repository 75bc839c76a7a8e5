import type { traceLensRays } from '../../../domain/physics/waves/optics.ts'
import { type Ctx, clipped, type Point, type Rect } from '../canvas.ts'
import { DEVICE_COLORS as D } from '../palette.ts'
import { trazo, vtArrow, vtDot, vtLine } from '../shapes.ts'
import { vtText } from '../text.ts'
import { vtRamp } from '../timing.ts'

/** The centimetres that the figure reaches to each side of the lens, and above and below its axis. */
const [REACH, HEIGHT] = [28, 9]

/** A converging lens, its object and its real image, with the three principal rays traced up to the fraction `p`. */
export function drawLensRays(
  ctx: Ctx,
  rect: Rect,
  { gauss, rays, F, Fp }: ReturnType<typeof traceLensRays>,
  p = 1,
): void {
  const [x, y, w, h] = rect
  const at = ([along, up]: Point): Point => [
    x + (w / 2) * (1 + along / REACH),
    y + (h / 2) * (1 - up / HEIGHT),
  ]
  const arrow = (tip: Point, color: string, w: number, a = 1) =>
    vtArrow(ctx, ...at([tip[0], 0]), ...at(tip), { color, w, punta: 14, a })

  vtLine(ctx, ...at([-REACH, 0]), ...at([REACH, 0]), { color: D.ejes })
  for (const end of [-8, 8]) arrow([0, end], D.curvas[5], 3)
  clipped(ctx, rect, () => {
    for (const { n, from, hit, dir } of rays) {
      if (!hit || !dir) continue
      const far: Point = [REACH, hit[1] + (REACH * dir[1]) / dir[0]]
      trazo(ctx, [from, hit, far].map(at), p, { color: D.curvas[n + 1], w: 2 })
    }
  })
  for (const [name, focus, side] of [
    ['F', F, 1],
    ['F′', Fp, -1],
  ] as const) {
    const [fx, fy] = at(focus)
    vtDot(ctx, fx, fy, 4, { fill: D.tinta })
    vtText(ctx, name, fx - 6 * side, fy + 17 * side, { size: 16, w: 600, color: D.tinta2, align: 'center' })
  }
  arrow(rays[0]!.from, D.curvas[0], 4.5)
  arrow([gauss.q, gauss.hi], D.curvas[1], 4.5, vtRamp(p, 0.8, 1))
}
