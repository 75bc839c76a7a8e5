import { traceConic } from '../../../domain/geometry/conic-shape.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { boundsAround, drawConicShape, farthestInView } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawNamedDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { directrixText, type FocalConic, focalConicElements, focalConicPoint } from '../models/focal-conic.ts'
import type { ConicsState } from '../state.ts'

const POLE: Point = [0, 0]

export function polarBounds(conic: FocalConic) {
  const { shape, vertices, central, directrix } = focalConicElements(conic)
  const points = [POLE, ...vertices]
  if (central) points.push(central.focus2)
  if (directrix) points.push([conic.p * directrix.A, conic.p * directrix.B])
  if (shape.kind === 'ellipse') points.push(...traceConic(shape).flat())
  for (const degrees of [0, 90, 180, 270]) {
    const P = focalConicPoint(conic, degrees * DEG_TO_RAD)
    if (P && P.pf < 40 * conic.ep) points.push(P.point)
  }
  return boundsAround(points)
}

/** The conic with its elements and the point P; without one, the pole alone. */
export function drawPolarConic(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  conic: FocalConic | null,
  { style, show, th }: ConicsState['polar'],
): void {
  const [first = '', second = '', third, fourth = ''] = colors.series
  const mark = (name: string, point: Point, color: string, radius: number, isHandle = false) =>
    drawNamedDot(ctx, vp, colors, [style.labels ? name : '', point], { color, radius, isHandle })
  if (!conic) {
    mark('F', POLE, second, 5)
    return
  }
  const { shape, directrix, asymptotes, central, vertices } = focalConicElements(conic)
  if (directrix) {
    drawLineABC(ctx, vp, directrix, second, { dash: [6, 5], width: 1.6 })
    const [isUpright, at] = [conic.trig === 'cos', conic.sign * conic.p]
    // At one end, however the point moves. There is room on the pole's side of an upright line, and beyond a level one.
    if (style.labels)
      writeLabel(ctx, {
        text: `directriz ${directrixText(conic)}`,
        at: isUpright ? [vp.toScreenX(at), 0.9 * vp.height] : [0.1 * vp.width, vp.toScreenY(at)],
        side: isUpright ? [-conic.sign, 0] : [0, -conic.sign],
        color: second,
        isFixed: true,
      })
  }
  if (show.asym)
    for (const line of asymptotes) drawLineABC(ctx, vp, line, colors.muted, { dash: [3, 4], width: 1.2 })
  drawConicShape(ctx, vp, shape, first, style.width)
  if (central) {
    mark('C', central.center, colors.ink, 3.5)
    mark('F′', central.focus2, second, 4.5)
  }
  for (const [i, vertex] of vertices.entries()) mark(central ? `V${'₁₂'[i]}` : 'V', vertex, first, 4)
  mark(conic.circle ? 'polo' : 'F (polo)', POLE, second, 5.5, true)
  if (!show.def) return

  const [angle, reach] = [th * DEG_TO_RAD, farthestInView(vp, POLE)]
  const far: Point = [1.5 * reach * Math.cos(angle), 1.5 * reach * Math.sin(angle)]
  drawPath(ctx, vp, [POLE, far], { stroke: withAlpha(colors.accent, 0.35), width: 1.2, dash: [2, 4] })
  const P = focalConicPoint(conic, angle)
  if (!P || P.pf > 4 * reach) return
  drawPath(ctx, vp, [POLE, P.point], { stroke: third, width: 2.4 })
  if (P.foot) {
    drawPath(ctx, vp, [P.point, P.foot], { stroke: fourth, width: 2.2, dash: [5, 3] })
    mark('D', P.foot, fourth, 3.5)
  }
  mark('P', P.point, colors.accent, 6.5, true)
}
