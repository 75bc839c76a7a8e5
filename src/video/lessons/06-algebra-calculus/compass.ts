// The modulus of 3 + 4i taken with a compass, and its argument with a protractor.
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { circleTrace, polarPoint, sampled } from '../../kit/figures/curves.ts'
import { drawSquarePlane, vtGraphPoint, vtPlotPath } from '../../kit/figures/graph.ts'
import { vtTypeTex } from '../../kit/math/draw.ts'
import { VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { trazo, vtArrow, vtDot, vtLine, vtPolygon } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtRamp } from '../../kit/timing.ts'

/**
 * About 0.927 rad. The formulas and the protractor's label hold 53.13° as text, so another number
 * has to be changed there too.
 */
const ARGUMENT = Math.atan2(4, 3)

export function drawMeasuredNumber(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, [720, 166, 500, 340], [2.1, 2.1], 3, {
    oscuro: true,
    ejeX: 'Re',
    ejeY: 'Im',
  })
  /** A point of the frame by its polar coordinates in the plane. */
  const at: Polar = (r, angle) => [g.X(r * Math.cos(angle)), g.Y(r * Math.sin(angle))]
  const [swept, measured] = [t.ramp(2, 0.48, 0.62), t.ramp(2, 0.74, 0.86)]

  // Drawn before the arrow, which its nearly opaque fill would otherwise cover in part.
  layer(ctx, t.cue(2, 0.66), () => drawProtractor(ctx, at, measured))
  vtArrow(ctx, ...at(0, 0), ...at(5, ARGUMENT), { color: V.p1, w: 4, p: t.cue(2, 0.28) })
  vtGraphPoint(ctx, g, 3, 4, { color: V.p1, r: 4, texto: '3 + 4i', size: 19, a: t.cue(2, 0.34, 0.04) })
  vtPlotPath(ctx, g, circleTrace(5, ARGUMENT, 0), swept, { color: V.p5, w: 2.5 })
  vtGraphPoint(ctx, g, 5, 0, { color: V.p5, texto: '5', size: 22, colorTxt: V.p5, a: vtRamp(swept, 0.85, 1) })
  // The compass opens along the arrow until the pencil is 5 away, then turns down to the real
  // axis. The same `swept` traces the arc, so the pencil stays at its end. It starts to fade at
  // 0.64, just before the protractor comes in.
  const opening = t.ramp(2, 0.38, 0.46)
  layer(ctx, opening * (1 - t.cue(2, 0.64, 0.04)), () =>
    drawCompass(ctx, at(0, 0), at(5 * opening, ARGUMENT * (1 - swept))),
  )

  vtTypeTex(ctx, '|z|=\\sqrt{3^2+4^2}=\\col{p5}{5}', t.linear(2, 0.5, 0.62), 722, 558, { size: 22 })
  const argument = '\\theta=\\arctan\\frac{4}{3}\\approx\\col{oro}{53.13^{\\circ}}'
  vtTypeTex(ctx, argument, t.linear(2, 0.74, 0.86), 1218, 558, { size: 22, align: 'right' })
}

type Polar = (r: number, angle: number) => Point

function drawProtractor(ctx: Ctx, at: Polar, measured: number) {
  // In units of the plane, not pixels, because `at` does the scaling.
  const rim = 2.1
  const arc = (r: number, until: number) => sampled((angle) => at(r, angle), 0, until, 36)
  vtPolygon(ctx, arc(rim, Math.PI), { fill: withAlpha(V.panel2, 0.92), stroke: V.acento, lw: 1.5 })
  // The origin has to be among the points; without it the fill would be the sliver between arc and
  // chord, not a wedge.
  vtPolygon(ctx, [at(0, 0), ...arc(rim, ARGUMENT * measured)], { fill: V.oro, a: 0.4 })
  for (let degrees = 10; degrees < 180; degrees += 10) {
    const angle = (degrees * Math.PI) / 180
    const isNamed = degrees % 30 === 0
    vtLine(ctx, ...at(rim, angle), ...at(rim - (isNamed ? 0.24 : 0.13), angle), { color: V.acento, w: 1.5 })
    if (isNamed) vtText(ctx, degrees, ...at(rim - 0.52, angle), { size: 15, align: 'center' })
  }
  vtText(ctx, '53.13°', ...at(rim + 0.15, 0.55), {
    size: 19,
    w: 600,
    color: V.oro,
    a: vtRamp(measured, 0.8, 1),
  })
}

function drawCompass(ctx: Ctx, needle: Point, pencil: Point) {
  // With y growing downwards, a quarter turn back points up on the screen: a pencil straight to
  // the right gives −90°. When both points coincide, atan2(0, 0) is 0 and the hinge stands right
  // above them.
  const upwards = Math.atan2(pencil[1] - needle[1], pencil[0] - needle[0]) - Math.PI / 2
  // Measured from the midpoint of the two feet, so the hinge keeps its distance of 74 and the legs
  // lengthen as the compass opens.
  const above = (height: number): Point => {
    const [dx, dy] = polarPoint(height, upwards)
    return [(needle[0] + pencil[0]) / 2 + dx, (needle[1] + pencil[1]) / 2 + dy]
  }
  trazo(ctx, [needle, above(74), pencil], 1, { color: V.ink, w: 5 })
  trazo(ctx, [above(74), above(98)], 1, { color: V.mut, w: 8 })
  vtDot(ctx, ...above(74), 8, { fill: V.panel2, stroke: V.ink })
  vtDot(ctx, ...pencil, 5, { fill: V.p5 })
}
