/*
 * Paints the optical elements and the arrowheads of the rays on a canvas. Heights and curvature
 * are scaled from the bench to pixels, while line widths, hatching and arrowheads are set or
 * bounded in pixels, so they stay legible at any zoom. The functions share no state. Those that
 * move the canvas origin restore it before returning.
 */
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { withStops } from '../../kit/painters/bodies.ts'
import { drawSegment, type Point, type Sheet, toScreen, visiblePart } from '../../kit/painters/lines.ts'
import { isDarkTheme } from '../../kit/tones.ts'

/** Its vertex is the origin and it faces +x; `Hh` is half its height. */
export function drawSphericalMirror({ ctx, vp, colors }: Sheet, f: number, Hh: number): void {
  const r = Math.abs(2 * f)
  // The half-angle that the mirror spans. The cap keeps `asin` defined when the half-height
  // exceeds the radius: f = 10 and Hh = 25 give 0.999, about 87°, nearly a half circle.
  const reach = Math.asin(Math.min(0.999, Hh / r))
  // A point on the arc, from the lower rim at part 0 to the upper at 1, moved `px` pixels away
  // from the reflecting face. The sign of f turns the vertical shift because the centre lies in
  // front of a concave mirror and behind a convex one.
  function behind(part: number, px: number): Point {
    const angle = reach * (2 * part - 1)
    const [x, y] = toScreen(vp, [2 * f * (1 - Math.cos(angle)), r * Math.sin(angle)])
    return [x - px * Math.cos(angle), y - px * Math.sign(f) * Math.sin(angle)]
  }
  function arc(px: number) {
    ctx.beginPath()
    for (let k = 0; k <= 96; k++) ctx.lineTo(...behind(k / 96, px))
  }
  // Band first, hatching next and the face last, so that the reflecting line stays on top.
  arc(3.2)
  strokePath(ctx, withAlpha(colors.accent, isDarkTheme(colors) ? 0.22 : 0.14), 6)
  // About one stroke for every 11 pixels of arc, so 440 pixels get 40. Starting k at 0.5 puts each
  // in the middle of its share, and none lands on a rim.
  const strokes = clamp(Math.round((2 * reach * r * vp.sy) / 11), 8, 72)
  const depth = 1.5 + clamp(0.055 * r * vp.sy, 5, 9)
  for (let k = 0.5; k < strokes; k++) {
    drawSegment(
      ctx,
      behind(k / strokes, 1.5),
      behind(k / strokes, depth),
      withAlpha(colors.accent, 0.78),
      1.5,
    )
  }
  arc(0)
  strokePath(ctx, colors.accent, 3.2)
}

export function drawPlaneMirror({ ctx, vp, colors }: Sheet, Hh: number): void {
  const [x, top] = toScreen(vp, [0, Hh])
  const length = 2 * Hh * vp.sy
  ctx.fillStyle = withAlpha(colors.accent, isDarkTheme(colors) ? 0.2 : 0.12)
  // The band covers x − 6 to x − 1, behind the face, which looks towards +x.
  ctx.fillRect(x - 6, top, 5, length)
  const strokes = clamp(Math.round(length / 11), 6, 80)
  for (let k = 0.5; k < strokes; k++) {
    const y = top + (k * length) / strokes
    drawSegment(ctx, [x - 1.5, y], [x - 8, y + 6.5], withAlpha(colors.accent, 0.78), 1.5)
  }
  drawSegment(ctx, [x, top], [x, top + length], colors.accent, 3.2)
}

/** The glass, and over it the textbook's sign: arrowheads outwards when it converges, inwards when not. */
export function drawThinLens({ ctx, vp, colors }: Sheet, Hh: number, conv: boolean): void {
  const half = Hh * vp.sy
  const thick = clamp(0.11 * half, 5, 16)
  // A quadratic curve passes halfway between its ends and its control point. Converging, the
  // half-width goes from 0 at the rim to `thick` at the middle; diverging, from `thick` to 0.32 of
  // it.
  const [rim, waist] = conv ? [0, 2 * thick] : [thick, -0.36 * thick]
  const [edge, middle] = conv ? [0.04, 0.2] : [0.18, 0.04]
  const head = clamp(0.17 * half, 7, 16)
  ctx.save()
  ctx.translate(...toScreen(vp, [0, 0]))
  ctx.beginPath()
  // Down the right side and then up the left, so that the two curves make one closed outline.
  for (const side of [1, -1]) {
    ctx.lineTo(side * rim, -side * half)
    ctx.quadraticCurveTo(side * waist, 0, side * rim, side * half)
  }
  ctx.closePath()
  ctx.fillStyle = withStops(
    ctx.createLinearGradient(-1.2 * thick, 0, 1.2 * thick, 0),
    [edge, middle, edge].map((alpha, at) => [at / 2, withAlpha(colors.accent, alpha)]),
  )
  ctx.fill()
  strokePath(ctx, withAlpha(colors.accent, 0.85), 1.6)

  // Swapping the two heights is what turns the arrowheads inwards for a diverging lens.
  const [tip, barb] = conv ? [half, half - head] : [half - head, half]
  ctx.beginPath()
  ctx.moveTo(0, -tip)
  ctx.lineTo(0, tip)
  for (const side of [1, -1]) {
    ctx.moveTo(-0.62 * head, side * barb)
    ctx.lineTo(0, side * tip)
    ctx.lineTo(0.62 * head, side * barb)
  }
  strokePath(ctx, colors.accent, 2.6)
  ctx.restore()
}

/** An arrowhead in the middle of what is seen of a ray between two places of the canvas. */
export function drawRayArrow(ctx: CanvasRenderingContext2D, start: Point, end: Point, color: string): void {
  const { from, to, at } = visiblePart(ctx, start, end)
  // Too short a visible stretch gets no arrow. Written as a negation, the test also rejects NaN.
  if (!(to - from >= 21.25)) return
  ctx.save()
  ctx.translate(...at((from + to) / 2))
  ctx.rotate(Math.atan2(end[1] - start[1], end[0] - start[0]))
  ctx.fillStyle = color
  // The shape is drawn around the origin pointing to +x, so the rotation above is the ray's own
  // direction.
  ctx.fill(new Path2D('M5.1 0L-5.1 4.25L-2.1 0L-5.1-4.25Z'))
  ctx.restore()
}
