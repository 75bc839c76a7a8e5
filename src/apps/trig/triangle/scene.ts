/*
 * Paints a solved triangle, with its names, angle marks and whichever notable lines, circles and
 * centres are switched on. Geometry stays in the coordinates of the plane until something needs a
 * size or direction on screen, which `screenDirection` and the viewport supply. Order matters
 * twice: later strokes cover earlier ones, and labels placed first get the room. The small helpers
 * at the end are shared by the outline, the marks and the notable lines.
 */
import { distance, type Point } from '../../../domain/geometry/points.ts'
import { RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { namedText } from '../../../engines/text/write-number.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../kit/plot/tool-plane.ts'
import { degreesText } from '../numbers.ts'
import type { Pen } from '../pen.ts'
import type { Figure, TriangleState } from './figure.ts'
import { ANGLES, isRight, othersOf, sideOpposite, type Vertex } from './solver.ts'

export function drawTriangleScene(pen: Pen, figure: Figure, show: TriangleState['show']): void {
  const { ctx, vp, colors, width } = pen
  const { points, triangle, measures } = figure
  const { series, accent } = colors
  const { G } = measures.notable

  // The alternative triangle goes first so that the current one is painted over it, and the vertex
  // dots later cover the ends of the notable lines.
  drawOtherSolution(pen, figure)
  drawPath(ctx, vp, Object.values(points), {
    close: true,
    fill: withAlpha(accent, 0.12),
    stroke: series[0],
    width,
  })
  drawNotableLines(pen, figure, show)

  /** Away from the centroid. */
  const outwards = (at: Point) => ({ side: towards(screenDirection(pen, G, at)) })
  for (const vertex of ANGLES) {
    pen.dot(points[vertex], accent, 6)
    pen.text(vertex, points[vertex], { ...outwards(points[vertex]), gap: 8, color: accent, size: 13 })
  }
  // The angles choose first: inside a small triangle there is room for them alone.
  for (const vertex of ANGLES) drawAngleMark(pen, points[vertex], ...ends(figure, vertex), triangle[vertex])
  for (const vertex of ANGLES) {
    const [side, middle] = [sideOpposite(vertex), between(...ends(figure, vertex), 0.5)]
    pen.label(namedText(side, triangle[side], 3), middle, {
      ...outwards(middle),
      italic: true,
      short: side,
    })
  }

  // A centre appears with the construction that produces it, in the same colour as its lines; O
  // belongs both to the perpendicular bisectors and to the circumcircle.
  const centres = [
    ['G', series[1]!, show.medians],
    ['H', series[4]!, show.altitudes],
    ['O', series[2]!, show.mediatrices || show.circum],
    ['I', series[5]!, show.bisectors || show.incircle],
    ['N', colors.muted, show.nine],
  ] as const
  for (const [name, color, isShown] of centres) {
    if (!isShown) continue
    pen.dot(measures.notable[name], color, 3.5)
    pen.label(name, measures.notable[name], { color, gap: 6 })
  }
}

function drawOtherSolution(pen: Pen, { other, points, index, measures }: Figure) {
  if (!other) return
  const color = pen.colors.series[3]!
  const outline = {
    close: true,
    fill: withAlpha(color, 0.06),
    stroke: color,
    width: 0.8 * pen.width,
    dash: [6, 4],
  }
  drawPath(pen.ctx, pen.vp, Object.values(other), outline)
  for (const vertex of ANGLES) {
    // Vertices that the two solutions share are already drawn and named. The tolerance follows the
    // perimeter, so it works at any scale.
    if (distance(other[vertex], points[vertex]) <= 1e-9 * measures.perimeter) continue
    pen.dot(other[vertex], color, 4)
    // `index` counts from 0 and the label from 1: when solution 1 is shown (index 0) the other is
    // 2 − 0 = 2, and when solution 2 is shown it is 1.
    pen.label(`${vertex}' (solución ${2 - index})`, other[vertex], { color, gap: 7, minor: true })
  }
}

function drawNotableLines(pen: Pen, figure: Figure, show: TriangleState['show']) {
  const { series, muted, bad } = pen.colors
  const { notable, inradius, circumradius, type } = figure.measures
  const thin = Math.max(1, 0.6 * pen.width)
  for (const vertex of ANGLES) {
    const v = figure.points[vertex]
    const [p, q] = ends(figure, vertex)
    const middle = between(p, q, 0.5)
    if (show.medians) pen.segment(v, middle, series[1]!, thin, [8, 3, 2, 3])
    if (show.altitudes) {
      // In an obtuse triangle the foot can fall outside the side, so a faint line from p to the
      // foot shows the side prolonged.
      const foot = footOf(v, p, q)
      pen.segment(v, foot, series[4]!, thin, [5, 4])
      pen.segment(p, foot, withAlpha(series[4]!, 0.5), 1, [2, 3])
    }
    if (show.bisectors) {
      // A bisector cuts the opposite side in proportion to the adjacent sides: with lengths 3 to p
      // and 6 to q, the cut is 3/9 = 1/3 of the way from p.
      const share = distance(v, p) / (distance(v, p) + distance(v, q))
      pen.segment(v, between(p, q, share), series[5]!, thin, [2, 3])
    }
    if (show.mediatrices)
      drawLine(pen, middle, [q[0] - p[0], q[1] - p[1]], withAlpha(series[2]!, 0.8), 1, [6, 4])
  }
  if (show.circum) pen.circle(notable.O, circumradius, series[2]!, thin)
  if (show.incircle) pen.circle(notable.I, inradius, series[5]!, thin)
  if (show.nine) pen.circle(notable.N, circumradius / 2, muted, 1, [4, 3])
  const { O, H } = notable
  // In an equilateral triangle O and H coincide and give no direction. Otherwise the vector passed
  // is OH turned by 90°, the normal that `drawLine` expects.
  if (show.euler && type.bySides !== 'equilátero')
    drawLine(pen, O, [O[1] - H[1], H[0] - O[0]], bad, 1.2 * thin)
}

/** The whole line through a point that has that normal. */
function drawLine(
  { ctx, vp }: Pen,
  [x, y]: Point,
  [A, B]: Point,
  color: string,
  width: number,
  dash?: number[],
) {
  // C is chosen so that Ax + By + C is zero at the point: through (1, 2) with normal (3, 4) it is
  // −11.
  drawLineABC(ctx, vp, { A, B, C: -(A * x + B * y) }, color, { width, dash })
}

function drawAngleMark(pen: Pen, vertex: Point, p: Point, q: Point, angle: number) {
  const { ctx, vp } = pen
  const color = pen.colors.series[2]!
  const [x, y] = [vp.toScreenX(vertex[0]), vp.toScreenY(vertex[1])]
  const [from, to] = [screenDirection(pen, vertex, p), screenDirection(pen, vertex, q)]
  // Sine and cosine bring the difference into −π to π, so the arc takes the short way: from 170°
  // to −170° the raw difference is −340°, but the sweep is 20°. Its sign later tells `arc` which
  // way to turn.
  const sweep = Math.atan2(Math.sin(to - from), Math.cos(to - from))
  ctx.beginPath()
  if (isRight(angle)) {
    const [ux, uy, vx, vy] = [Math.cos(from), Math.sin(from), Math.cos(to), Math.sin(to)]
    ctx.moveTo(x + 11 * ux, y + 11 * uy)
    ctx.lineTo(x + 11 * (ux + vx), y + 11 * (uy + vy))
    ctx.lineTo(x + 11 * vx, y + 11 * vy)
  } else ctx.arc(x, y, 20, from, from + sweep, sweep < 0)
  strokePath(ctx, color, 1.5)
  // Between very short sides it would push their names away.
  const minor = Math.min(distance(vertex, p), distance(vertex, q)) * vp.sx < 55
  const look = { color, size: 11, reach: 11, minor }
  pen.label(degreesText(angle * RAD_TO_DEG, 1), vertex, { side: towards(from + sweep / 2), gap: 23, ...look })
}

const towards = (angle: number): Point => [Math.cos(angle), Math.sin(angle)]

/** The ends of the side opposite a vertex. */
const ends = ({ points }: Figure, vertex: Vertex) =>
  othersOf(vertex).map((name) => points[name]) as [Point, Point]

/**
 * Shares below 0 or above 1 land on the prolonged line, which `footOf` needs for obtuse triangles.
 */
const between = (p: Point, q: Point, share: number): Point => [
  p[0] + share * (q[0] - p[0]),
  p[1] + share * (q[1] - p[1]),
]

/** The point of the line through p and q that is nearest to v. */
const footOf = (v: Point, p: Point, q: Point) =>
  between(p, q, ((v[0] - p[0]) * (q[0] - p[0]) + (v[1] - p[1]) * (q[1] - p[1])) / distance(p, q) ** 2)

/**
 * Screen y grows downwards, hence the swapped order in the first term. The two scales are applied
 * separately so that the angle is the one seen, even when the axes differ.
 */
const screenDirection = ({ vp }: Pen, from: Point, to: Point) =>
  Math.atan2((from[1] - to[1]) * vp.sy, (to[0] - from[0]) * vp.sx)
