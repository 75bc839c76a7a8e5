/*
 * Paints one frame of the unit circle: the sector of the angle, its point P and the chosen ratios
 * as segments. It keeps no state: the angle and the choice come in as arguments, and the pen
 * brings the scale and colours. What is painted later lies on top, so the point and its labels
 * come last. Lengths are in units of the plane, apart from the sector, whose radius is in pixels.
 */
import { normalizeDegrees, referenceAngle } from '../../../domain/geometry/angles.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { degreesText, numberText } from '../numbers.ts'
import type { Pen } from '../pen.ts'
import { type RatioName, TRIG_RATIO_NAMES, trigRatioValues } from './ratios.ts'

const QUADRANTS: [string, Point][] = [
  ['I: todas +', [1.1, 1.1]],
  ['II: sen +', [-1.1, 1.1]],
  ['III: tan +', [-1.1, -1.1]],
  ['IV: cos +', [1.1, -1.1]],
]

const ORIGIN: Point = [0, 0]

/** The circle with its angle, and each chosen ratio as a segment in the plot colour of its place in the list. */
export function drawUnitCircle(pen: Pen, degrees: number, show: Record<RatioName, boolean>): void {
  const { ctx, vp, colors, width } = pen
  const values = trigRatioValues(degrees)
  const { sin, cos, tan, cot, sec, csc } = values
  const turned = normalizeDegrees(degrees)
  const P: Point = [cos, sin]

  // When zoomed out to 60 pixels per unit or fewer, the quadrant names are dropped for lack of
  // room.
  if (vp.sx > 60)
    for (const [text, at] of QUADRANTS)
      pen.label(text, at, { color: colors.muted, size: 11, side: [0, 0], reach: 5, minor: true })
  pen.circle(ORIGIN, 1, colors.ink, 1.4)
  ctx.beginPath()
  ctx.moveTo(vp.toScreenX(0), vp.toScreenY(0))
  // The canvas has y pointing down, so the angle is negated and swept anticlockwise: 90° ends at
  // −π/2, straight up. The angle is normalized first, so −30° is painted as a sector of 330°.
  ctx.arc(vp.toScreenX(0), vp.toScreenY(0), 26, 0, -turned * DEG_TO_RAD, true)
  ctx.fillStyle = withAlpha(colors.accent, 0.18)
  ctx.fill()
  pen.segment(ORIGIN, P, colors.accent, width)

  // Tangent and cotangent lie on the lines x = 1 and y = 1. Secant and cosecant lie on the axes,
  // where the secant can cover the cosine, and are therefore dashed.
  const segments: Record<RatioName, [Point, Point, dash?: number[]]> = {
    sin: [[cos, 0], P],
    cos: [ORIGIN, [cos, 0]],
    tan: [
      [1, 0],
      [1, tan],
    ],
    cot: [
      [0, 1],
      [cot, 1],
    ],
    sec: [ORIGIN, [sec, 0], [6, 3]],
    csc: [ORIGIN, [0, csc], [6, 3]],
  }
  // Comparing with 50 also rejects infinity and NaN, so a ratio that is undefined gets no segment.
  // The tangent is still drawn at 88°, about 28.6, but not at 89°, about 57.3.
  const isDrawn = (name: RatioName) => show[name] && Math.abs(values[name]) < 50
  if (isDrawn('tan')) pen.segment([-3, 0], [1, 0], withAlpha(colors.series[2]!, 0.3), 1, [3, 3])
  // The colour goes by the place in the full list, so hiding one ratio doesn't recolour the
  // others.
  for (const [index, name] of TRIG_RATIO_NAMES.entries()) {
    const [from, to, dash] = segments[name]
    if (isDrawn(name)) pen.segment(from, to, colors.series[index]!, width + 0.5, dash)
  }
  // Joins the centre to the end of the tangent. An infinite tangent is replaced by 0 to keep the
  // coordinates finite.
  if (show.tan || show.sec) {
    pen.segment(ORIGIN, [1, Number.isFinite(tan) ? tan : 0], withAlpha(colors.ink, 0.25), 1, [2, 3])
  }

  // The label of the angle sits on the bisector of the sector: at 30° for an angle of 60°.
  const half = 0.5 * turned * DEG_TO_RAD
  const reference = `(ref. ${degreesText(referenceAngle(degrees), 2)})`
  const angle = degreesText(turned, 2)
  pen.dot(P, colors.accent, 7)
  pen.label(`P = (${numberText(cos, 3)}, ${numberText(sin, 3)})`, P, {
    side: [cos, -sin],
    gap: 10,
    short: 'P',
  })
  // Dividing 26 pixels by the scale keeps the label at the rim of the sector at any zoom.
  pen.label(`θ = ${angle} ${reference}`, [(26 / vp.sx) * Math.cos(half), (26 / vp.sy) * Math.sin(half)], {
    side: [Math.cos(half), -Math.sin(half)],
    gap: 3,
    color: colors.accent,
    short: angle,
  })
}
