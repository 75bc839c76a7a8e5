import type { Point } from '../../../domain/geometry/points.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import { nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { ShapeItem } from '../plane/shapes.ts'

/** In order: a part that is taken away covers what was painted before it. */
export function paintShapes(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  items: readonly ShapeItem[],
  width: number,
): void {
  for (const { shape, fill } of items) {
    ctx.beginPath()
    for (const outline of shape) {
      for (const [i, [x, y]] of outline.entries())
        ctx[i ? 'lineTo' : 'moveTo'](vp.toScreenX(x), vp.toScreenY(y))
      ctx.closePath()
    }
    ctx.fillStyle = fill === '+' ? withAlpha(colors.accent, 0.35) : colors.bg
    if (fill !== 'o') ctx.fill('evenodd')
    if (fill === '+') strokePath(ctx, colors.series[0]!, width)
    else if (fill === '-') strokePath(ctx, colors.series[3]!, width, [6, 4])
    else strokePath(ctx, colors.muted, 1.2, [4, 3])
  }
}

/** The index of the vertex under a place of the canvas. */
export function vertexAt(vp: Viewport, vertices: readonly Point[], px: number, py: number): number | null {
  const name = nearestNamedPoint(vp, Object.fromEntries(vertices.entries()), px, py)
  return name === null ? null : Number(name)
}

export const snapped = (x: number, y: number, step: number): [number, number] => [
  Math.round(x / step) * step + 0,
  Math.round(y / step) * step + 0,
]
