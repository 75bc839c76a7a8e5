/*
 * Draws the bench for two stars seen through one opening: rays from two point sources pass the
 * barrier and land on the screen at the centres of their images. The spacing of the stars on the
 * left is schematic and follows `state.sep`, while the landing points go through `imageCentre` and
 * `bench.Y`, the scale of the screen. A pill then sums up the verdict and the depth of the valley.
 */
import { rayleighDip } from '../../../../../domain/physics/diffraction/factors.ts'
import { imageCentre } from '../../../../../domain/physics/diffraction/setup.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { formatFixed, formatMeasure } from '../../../kit/format.ts'
import { fillDisc, fillGlow } from '../../../kit/painters/bodies.ts'
import { drawDimension } from '../../../kit/painters/dimension.ts'
import { drawPill } from '../../../kit/painters/pill.ts'
import { rayleighVerdict } from '../verdicts.ts'
import { type Bench, drawBarrier, drawRay } from './parts.ts'

/** Two stars, each imaged on the other side of the axis. */
export function drawStars(bench: Bench): void {
  const { ctx, vp, palette, state, light, xP, xS, cy, say } = bench
  const opening = Math.min(30, 0.12 * vp.height)
  // `sep` counts multiples of θ_R, drawn at 34 px each: 1 gives 34 px and 1.8 gives 61.2 px,
  // unless 36 % of the height is less.
  const apart = Math.min(0.36 * vp.height, 34 * state.sep)
  drawBarrier(bench, [cy], 2 * opening)
  for (const [at, side] of [-1, 1].entries()) {
    const [y, color] = [cy + (side * apart) / 2, palette[at ? 'rayo-2' : 'rayo-1']]
    for (const edge of [cy - 0.8 * opening, cy + 0.8 * opening]) {
      drawRay(bench, [26, y], [xP, edge], color, 0.55, 0.9)
      drawRay(bench, [xP, edge], [xS - 7, bench.Y(side * imageCentre(state))], color, 0.55, 0.9)
    }
    fillGlow(ctx, 26, y, 14, light)
    fillDisc(ctx, [26, y], 2.5, palette.tinta)
    say(`estrella ${at + 1}`, [6, y + (at ? 24 : -17)], color, 'left')
  }
  ctx.beginPath()
  ctx.ellipse(xP, cy, 5, opening, 0, 0, 2 * Math.PI)
  strokePath(ctx, palette.laton, 1.6)
  drawDimension(ctx, [xP + 13, cy - opening], [xP + 13, cy + opening], palette.suave)
  say(`D = ${state.D} µm`, [xP + 10, cy - opening - 7], palette.tinta, 'left')

  const { text, tone } = rayleighVerdict(state)
  const dip = rayleighDip(state.sep)
  // A null dip means that the sum has a single peak, so the pill names no valley.
  const valley = dip === null ? '' : ` · valle ${formatMeasure(100 * dip, '%', 3)}`
  drawPill(bench, `α = ${formatFixed(state.sep, 2)}·θ_R · ${text}${valley}`, [4, 4], {
    color: palette.tinta,
    dot: palette[tone],
    size: 10,
  })
}
