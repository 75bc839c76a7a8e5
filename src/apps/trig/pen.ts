/*
 * Lets a tool draw in world coordinates on a canvas: points go through the viewport to the screen,
 * while widths, dashes and radii of dots are passed on as they come. A pen holds one context,
 * viewport and style, so it serves a single painting and the next one needs a new pen.
 */
import type { Point } from '../../domain/geometry/points.ts'
import { type Label, labelRoom, writeLabel } from '../../kit/plot/labels/labels.ts'
import { strokePath } from '../../kit/plot/painters/stroke.ts'
import type { ThemeColors } from '../../kit/plot/theme-colors.ts'
import { drawDot, drawPath, type PlaneStyle } from '../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../kit/plot/viewport.ts'

export type Pen = ReturnType<typeof createPen>

/** Draws in world coordinates, during one painting of a plane. */
export function createPen(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  style: PlaneStyle,
) {
  const text = (words: string, [x, y]: Point, options: Omit<Label, 'text' | 'at'> = {}) =>
    writeLabel(ctx, { text: words, at: [vp.toScreenX(x), vp.toScreenY(y)], ...options })

  return {
    ctx,
    vp,
    colors,
    width: style.width,
    hasLabels: style.labels,
    text,
    /** A text that the user can switch off. */
    label: style.labels ? text : () => {},
    dot: (at: Point, color: string, radius: number) => drawDot(ctx, vp, at, color, radius),
    segment(from: Point, to: Point, stroke: string, width: number, dash?: number[]) {
      drawPath(ctx, vp, [from, to], { stroke, width, dash })
    },
    /** An ellipse on the screen where the axes have different scales. */
    circle([x, y]: Point, radius: number, color: string, width: number, dash?: number[]) {
      // The path must be begun afresh, or the stroke would also repaint what was traced before.
      ctx.beginPath()
      ctx.ellipse(vp.toScreenX(x), vp.toScreenY(y), radius * vp.sx, radius * vp.sy, 0, 0, 2 * Math.PI)
      strokePath(ctx, color, width, dash)
      // 49 points in steps of 7.5°: the last is at 48·π/24 = 2π, so the outline closes on its
      // first point. It follows the same ellipse as the stroke, in screen coordinates.
      const rim = Array.from({ length: 49 }, (_, i) => (i * Math.PI) / 24)
      labelRoom(ctx)?.path(
        rim.map((turn) => [
          vp.toScreenX(x + radius * Math.cos(turn)),
          vp.toScreenY(y + radius * Math.sin(turn)),
        ]),
      )
    },
  }
}
