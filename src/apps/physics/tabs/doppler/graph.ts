/*
 * Plots the frequency heard by the lateral observer against time, with level lines, the two sounds
 * and a cursor at the present instant. Bounds and drawing share one cap on the frequency, so what
 * is left out of the range is also left out of the curves. Texts are collected along the way and
 * drawn last, over the lines.
 */
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawGlowPoint } from '../../kit/painters/bodies.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawSegment, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import type { DopplerScene, Moment } from './pass.ts'

export function graphBounds(scene: DopplerScene) {
  const { base, curva, far, tEnd } = scene
  // Infinite levels are left out of the cap, which keeps it finite: a source of 500 with far
  // values of 800 and 364 gives 2400.
  const cap = highestShown(scene)
  const shown = [base.f, ...far, ...curva.f1, ...curva.f2].filter((f) => f <= cap)
  const [low, high] = [Math.min(...shown), Math.max(...shown)]
  // The margin is 12 percent of the span, so 500 to 600 is shown as 488 to 612. A flat curve has
  // no span, and 5 percent of f is used to keep the range from collapsing.
  const room = high - low > 1e-9 * high ? 0.12 * (high - low) : 0.05 * base.f
  return [0, tEnd, low - room, high + room] as const
}

/** What the lateral observer hears during the whole pass, and now. */
export function drawGraph(sheet: Sheet, scene: DopplerScene, moment: Moment, width: number): void {
  const { ctx, vp, colors } = sheet
  const { base, curva, far, propia, tEnd } = scene
  const cap = highestShown(scene)
  const [first, second] = [colors.series[5]!, colors.series[4]!]
  const captions: Caption[] = []

  function drawLevel(f: number, text: string, color: string) {
    if (!Number.isFinite(f)) return
    const y = vp.toScreenY(f)
    drawSegment(ctx, [0, y], [vp.width, y], withAlpha(color, 0.75), 1.2, [6, 5])
    captions.push({ text, at: [vp.width - 6, y - 5], color, align: 'right', size: 11 })
  }
  function drawCurve(heard: readonly number[], color: string, width: number, dash?: number[]) {
    ctx.beginPath()
    for (const [at, f] of heard.entries()) {
      // A point above the cap breaks the line, and the next one shown starts a new piece. The
      // first point has no predecessor, and comparing undefined gives false, so it starts a piece
      // too.
      if (f <= cap) ctx[heard[at - 1]! <= cap ? 'lineTo' : 'moveTo'](...toScreen(vp, [curva.t[at]!, f]))
    }
    // The same path is stroked twice, wide and faint for a halo and then at its proper width.
    strokePath(ctx, withAlpha(color, 0.25), width + 5)
    strokePath(ctx, color, width, dash)
  }

  drawLevel(base.f, `f = ${formatMeasure(base.f, 'Hz')}`, colors.muted)
  // With the source at rest there is no approach or retreat to tell apart, so the far levels are
  // left out.
  if (base.us) {
    drawLevel(far[0], 'lejos, acercándose', colors.series[0]!)
    drawLevel(far[1], 'lejos, alejándose', colors.series[1]!)
  }
  drawCurve(curva.f1, first, width + 0.6)
  drawCurve(curva.f2, second, width, [7, 5])
  if (propia && propia.t <= tEnd) {
    const [x, y] = toScreen(vp, [propia.t, base.f])
    drawGlowPoint(ctx, x, y, first, colors, 4.5)
    captions.push({ text: 'f′ = f', at: [x - 9, y + 15], color: first, align: 'right' })
  }
  const now = vp.toScreenX(moment.t)
  drawSegment(ctx, [now, 0], [now, vp.height], withAlpha(colors.accent, 0.8), 1.4)
  // The place in the list picks the colour: the first sound heard matches the solid curve, a later
  // one the dashed curve.
  for (const [at, f] of moment.observers[2].heard.entries()) {
    if (f <= cap) drawGlowPoint(ctx, now, vp.toScreenY(f), at ? second : first, colors, 4)
  }
  drawCaptions(sheet, captions, 24)
}

/** On the cone the frequency is infinite. */
const highestShown = ({ base, far }: DopplerScene) => 3 * Math.max(base.f, ...far.filter(Number.isFinite))
