import { type Ctx, layer, type Point } from '../canvas.ts'
import { RAYOS, VIDEO_COLORS as V } from '../palette.ts'
import { trazo, vtPolygon } from '../shapes.ts'
import { vtLerp, vtRamp } from '../timing.ts'

/**
 * The film's emblem: a white beam enters a glass triangle of side `r`, and six coloured rays leave it for `target`,
 * as `p` goes to 1. `spectrum` is the opacity of the rays.
 */
export function drawLogoBeam(
  ctx: Ctx,
  cx: number,
  cy: number,
  r: number,
  p: number,
  a: number,
  target: (ray: number) => Point,
  spectrum = 1,
): void {
  const [top, bottom] = [cy - 0.537 * r, cy + 0.329 * r]
  const entry: Point = [cx - 0.275 * r, vtLerp(top, bottom, 0.55)]
  const exit: Point = [cx + 0.25 * r, (top + bottom) / 2]
  const w = r / 40
  /** A wide faint stroke is its halo: a shadow along a diagonal blurs half of the frame. */
  const light = (from: Point, to: Point, q: number, color: string, a = 1) => {
    trazo(ctx, [from, to], q, { color, w: 3.2 * w, a: 0.13 * a })
    trazo(ctx, [from, to], q, { color, w, a })
  }
  layer(ctx, a, () => {
    light([entry[0] - 1.6 * r, entry[1] + 0.3 * r], entry, vtRamp(p, 0, 0.3), V.blanco)
    light(entry, exit, vtRamp(p, 0.28, 0.4), V.blanco, 0.7)
    for (const [i, color] of RAYOS.entries())
      light(exit, target(i), vtRamp(p, 0.38 + 0.02 * i, 0.9 + 0.016 * i), color, spectrum)
    const corners: Point[] = [
      [cx, top],
      [cx + r / 2, bottom],
      [cx - r / 2, bottom],
    ]
    vtPolygon(ctx, corners, { fill: 'rgba(190,225,255,.12)', stroke: V.ink, lw: w / 2 })
  })
}
