import type { CircularMotionState } from '../../../../domain/physics/mechanics/circular-motion.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawShadedBall, fillDisc } from '../../kit/painters/bodies.ts'
import { drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { type Tone, toneColor } from '../../kit/tones.ts'

type Motion = { R: number; w: number; alpha: number; vecs: boolean }

export function drawScene(sheet: Sheet, state: CircularMotionState, motion: Motion): void {
  const { ctx, vp, colors } = sheet
  const { pos } = state
  // Further turns would only cover the first.
  const swept = Math.max(-2 * Math.PI, Math.min(2 * Math.PI, state.phi))
  drawPath(ctx, vp, arc(motion.R, 2 * Math.PI), { stroke: colors.muted, width: 1.2 })
  drawPath(ctx, vp, arc(0.18 * motion.R, swept), { stroke: colors.series[3], width: 1.5 })
  drawPath(ctx, vp, [[0, 0], pos], { stroke: colors.ink, width: 1.4 })
  for (const axis of [0, 1]) {
    const foot: Point = axis ? [0, pos[1]] : [pos[0], 0]
    const color = colors.series[axis]!
    drawSegment(ctx, toScreen(vp, pos), toScreen(vp, foot), withAlpha(color, 0.45), 1, [3, 3])
    // No mark: a name that the feet pass under keeps its place.
    fillDisc(ctx, toScreen(vp, foot), 3.5, color)
  }
  if (motion.vecs) drawVectors(sheet, state, motion)
  drawDot(ctx, vp, [0, 0], colors.ink, 3)
  drawShadedBall(ctx, vp, pos, 11, colors.series[0]!, colors)
}

/** Their scales give way when the motion outgrows its start, so that no arrow is longer than half the radius. */
function drawVectors(sheet: Sheet, state: CircularMotionState, { w, alpha }: Motion) {
  const { ctx, vp, colors, labels } = sheet
  const { pos, v, acVec, atVec } = state
  const perVelocity = 0.45 / Math.max(1, Math.abs(w), Math.abs(state.w))
  const perAcceleration = 0.4 / Math.max(1, w * w, Math.hypot(state.w ** 2, alpha))
  function arrow([x, y]: Point, scale: number, tone: Tone, width: number, text: string) {
    const label = labels && text
    drawVectorArrow(ctx, vp, pos, [x * scale, y * scale], toneColor(colors, tone), colors, { width, label })
  }
  arrow(v, perVelocity, 'plot-3', 3, 'v')
  arrow(acVec, perAcceleration, 'bad', 2.5, 'a_c')
  if (alpha !== 0) {
    arrow(atVec, perAcceleration, 'warn', 2.5, 'a_t')
    arrow([acVec[0] + atVec[0], acVec[1] + atVec[1]], perAcceleration, 'plot-4', 2, 'a')
  }
}

const arc = (radius: number, angle: number) =>
  Array.from(
    { length: 181 },
    (_, i): Point => [radius * Math.cos((angle * i) / 180), radius * Math.sin((angle * i) / 180)],
  )
