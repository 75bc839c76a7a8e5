/*
 * Finds where the line Ax + By + C = 0 meets two opposite edges of the view and strokes the path
 * between them.
 */
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Viewport } from '../viewport.ts'
import { drawPath } from './plane.ts'

/** A whole straight line, from edge to edge of the view. */
export function drawLineABC(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  { A, B, C }: LineABC,
  color: string,
  { dash, width = 2 }: { dash?: number[]; width?: number } = {},
): void {
  if (!A && !B) return
  // Compared in pixels, the larger coefficient becomes the divisor, which is never zero here.
  const isFlat = Math.abs(A / vp.sx) < Math.abs(B / vp.sy)
  const ends = isFlat
    ? [vp.xmin, vp.xmax].map((x) => [x, -(A * x + C) / B] as const)
    : [vp.ymin, vp.ymax].map((y) => [-(B * y + C) / A, y] as const)
  drawPath(ctx, vp, ends, { stroke: color, width, dash })
}
