/*
 * Paints a vector scene on the plane by dropping the third coordinate and sending x and y through
 * the viewport. Shapes go first, in the order of the scene, and one later pass writes the names,
 * so no shape covers a text. That pass takes the projection as a parameter, which lets the view of
 * space share it.
 */
import { drawArrow } from '../../../kit/complex/arrow.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath, type PlaneStyle } from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { type Arrow, colorOf, type VectorScene } from '../scene/primitives.ts'
import type { Point } from '../scene/space.ts'

/** The scene seen from above, with all names over all shapes. */
export function paintPlane(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  style: PlaneStyle,
  scene: VectorScene,
) {
  for (const prim of scene.prims) {
    const color = colorOf(prim.col, colors)
    // A polygon carries its alpha in its fill colour; setting it here too would apply it twice and
    // fade the rim.
    ctx.globalAlpha = prim.k === 'poly' ? 1 : (prim.alpha ?? 1)
    if (prim.k === 'arrow') paintVectorArrow(ctx, vp, prim, color, arrowWidth(prim, style))
    else if (prim.k === 'dot') drawDot(ctx, vp, flat(prim.p), color)
    else if (prim.k === 'line')
      drawPath(ctx, vp, prim.pts.map(flat), { stroke: color, width: prim.w ?? 1.5, dash: prim.dash })
    else if (prim.k === 'poly') {
      const [fill, stroke] = [withAlpha(color, prim.alpha ?? 0.15), withAlpha(color, 0.6)]
      drawPath(ctx, vp, prim.pts.map(flat), { close: true, fill, stroke, width: 1 })
    }
  }
  writeNames(ctx, colors, style, scene, (p) => onCanvas(vp, p))
}

/** The names of a scene, in the plane or in space, each in a place of its own. */
export function writeNames(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  style: PlaneStyle,
  { prims, isGrowing }: VectorScene,
  project: (p: Point) => readonly [x: number, y: number, ...rest: number[]],
) {
  for (const prim of prims) {
    // Lines and polygons get no name here. Switching labels off silences the arrows only: dots
    // keep theirs.
    if (!prim.label || 'pts' in prim || (prim.k === 'arrow' && !style.labels)) continue
    ctx.globalAlpha = prim.alpha ?? 1
    const look = { text: prim.label, color: colorOf(prim.col, colors), size: 13 }
    if ('p' in prim) {
      writeLabel(ctx, { ...look, at: project(prim.p).slice(0, 2) as [number, number], gap: 7 })
      continue
    }
    // Beside its middle, on its right hand.
    const [[x0, y0], [x1, y1]] = [project(prim.a), project(prim.b)]
    // Places to choose from, as parts of the arrow's length: on one from x = 0 to 100 they lie at
    // 50, 65, 35 and 80.
    const at = [0.5, 0.65, 0.35, 0.8].map((part) => [x0 + part * (x1 - x0), y0 + part * (y1 - y0)] as const)
    writeLabel(ctx, { ...look, at, side: [y0 - y1, x1 - x0], gap: 6, steady: isGrowing ? 3 : undefined })
  }
  // The context outlives this pass, and a faint last name would leave later painting faint.
  ctx.globalAlpha = 1
}

/**
 * With a style width of 2 an arrow is 2.5 wide, and 3.5 when selected; a width of its own replaces
 * the 2.5.
 */
export const arrowWidth = ({ w, sel }: Arrow, style: PlaneStyle) => (w ?? style.width + 0.5) + (sel ? 1 : 0)

export const onCanvas = (vp: Viewport, [x, y]: Point): [number, number] => [vp.toScreenX(x), vp.toScreenY(y)]

const flat = ([x, y]: Point) => [x, y] as const

function paintVectorArrow(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  arrow: Arrow,
  color: string,
  width: number,
) {
  const [[x0, y0], [x1, y1]] = [onCanvas(vp, arrow.a), onCanvas(vp, arrow.b)]
  // An arrow this short on the screen has no usable direction for a head, so a dot marks its tail.
  if (Math.hypot(x1 - x0, y1 - y0) <= 0.5) return drawDot(ctx, vp, flat(arrow.a), color, 3)
  // The wide, pale halo goes down first, so that the arrow lies on top of it.
  if (arrow.sel)
    drawPath(ctx, vp, [arrow.a, arrow.b].map(flat), { stroke: withAlpha(color, 0.25), width: width + 6 })
  drawArrow(ctx, x0, y0, x1, y1, { color, width, head: 9 + 2 * width, dash: arrow.dash })
  if (!arrow.sel || arrow.dep) return
  ctx.beginPath()
  ctx.arc(x1, y1, 5.5, 0, 2 * Math.PI)
  ctx.strokeStyle = color
  ctx.lineWidth = 2
  ctx.stroke()
}
