/*
 * Chooses the window and paints one frame of the flight at time `t`. Nothing is kept between
 * frames: the paths come from the computed flights, while the ball, its arrows and the strobe dots
 * are worked out from `t` each time. Later strokes cover earlier ones, so the comparison paths lie
 * under the active one and the ball lies on top.
 */
import { projectileStateAt } from '../../../../domain/physics/mechanics/projectile.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawShadedBall } from '../../kit/painters/bodies.ts'
import { drawSegment, type Point, type Sheet } from '../../kit/painters/lines.ts'
import { drawPill } from '../../kit/painters/pill.ts'
import type { Flights, Settings } from './settings.ts'

export function sceneBounds({ ideal, complementary }: Flights, { comp }: Settings) {
  // With the option off, the ideal flight stands in for the other and leaves the maxima unchanged.
  const other = comp ? complementary : ideal
  // The floor of 1 m keeps the window from collapsing when a vertical shot has no range or a flat
  // one no height.
  const [range, height] = [Math.max(ideal.R, other.R, 1), Math.max(ideal.H, other.H, 1)]
  return [-0.05 * range, 1.08 * range, -0.08 * height, 1.25 * height] as const
}

export function drawScene(sheet: Sheet, flights: Flights, t: number, settings: Settings): void {
  const { ctx, vp, colors, labels } = sheet
  const { ideal, inAir, complementary, active } = flights
  const color = colors.series[0]!
  const ground = vp.toScreenY(0)
  drawSegment(ctx, [0, ground], [vp.width, ground], colors.muted, 1)
  if (settings.comp) {
    drawPath(ctx, vp, complementary.pts, {
      stroke: withAlpha(colors.series[3]!, 0.55),
      width: 1.4,
      dash: [4, 4],
    })
  }
  // Without drag the active flight is the ideal one, so a dashed copy would only lie under it.
  if (inAir)
    drawPath(ctx, vp, ideal.pts, { stroke: withAlpha(colors.series[1]!, 0.6), width: 1.5, dash: [6, 4] })
  drawPath(ctx, vp, active.pts, { stroke: color, width: settings.style.width })
  drawDot(ctx, vp, [active.R, 0], colors.ink)
  // With T = 2.8 the flashes are 0.2 s apart, so at t = 0.5 there are dots for 0.2 and 0.4. The
  // strict comparison leaves out a flash at the ball's own place, including the last one at T.
  for (let flash = 1; active.T * (flash / FLASHES) < t; flash++) {
    drawDot(ctx, vp, projectileStateAt(active, active.T * (flash / FLASHES)).pos, color)
  }

  const { pos, vel, acc } = projectileStateAt(active, t)
  if (settings.vecs) {
    // Each is measured against the greatest that it gets: after a fall, or in thick air, that is many times v₀ or g.
    const fastest = Math.max(settings.v0, active.vImpact)
    const hardest = Math.max(settings.g, Math.hypot(...projectileStateAt(active, 0).acc))
    // Arrow lengths are shares of the window's width, so they survive a change of zoom. In a
    // window 40 m wide at scale 1, with a greatest speed of 20 m/s, a velocity of 10 m/s is drawn
    // 10 · 40 · 0.24 / 20 = 4.8 m long.
    const span = (vp.xmax - vp.xmin) * settings.vscale
    const scaled = ([x, y]: Point, by: number): Point => [x * span * by, y * span * by]
    drawVectorArrow(ctx, vp, pos, scaled(vel, 0.24 / fastest), colors.series[2]!, colors, {
      comps: settings.comps,
      label: labels && 'v',
    })
    drawVectorArrow(ctx, vp, pos, scaled(acc, 0.14 / hardest), colors.bad, colors, {
      width: 2.5,
      label: labels && 'a',
    })
  }
  drawShadedBall(ctx, vp, pos, 8, color, colors)
  if (labels) drawPill(sheet, `R = ${formatMeasure(active.R, 'm')}`, [vp.width, 2], { color })
}

/** The strobe parts the flight in so many equal times. */
const FLASHES = 14
