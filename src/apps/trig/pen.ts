import type { Point } from '../../domain/geometry/points.ts'
import { strokePath } from '../../kit/plot/painters/stroke.ts'
import { plotFont } from '../../kit/plot/painters/texts.ts'
import type { ThemeColors } from '../../kit/plot/theme-colors.ts'
import { drawDot, drawOutlinedText, drawPath, type PlaneStyle } from '../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../kit/plot/viewport.ts'

export type Pen = ReturnType<typeof createPen>

interface TextOptions {
  /** Pixels to the right and down from the point. */
  dx?: number
  dy?: number
  color?: string
  size?: number
  centred?: boolean
  italic?: boolean
}

/** Draws in world coordinates, during one painting of a plane. */
export function createPen(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  style: PlaneStyle,
) {
  /** A text that would be cut by a side of the plane moves in, as long as its point is in view. */
  function text(
    words: string,
    [x, y]: Point,
    { dx = 0, dy = 0, color, size = 12, centred, italic }: TextOptions = {},
  ) {
    ctx.save()
    ctx.font = `${italic ? 'italic ' : ''}${plotFont(colors, size, 600)}`
    ctx.textAlign = 'left'
    ctx.textBaseline = centred ? 'middle' : 'alphabetic'
    const { width } = ctx.measureText(words)
    const left = vp.toScreenX(x) + dx - (centred ? width / 2 : 0)
    const inside = x >= vp.xmin && x <= vp.xmax ? Math.max(2, Math.min(left, vp.width - width - 2)) : left
    drawOutlinedText(ctx, words, inside, vp.toScreenY(y) + dy, colors, color, ctx.font)
    ctx.restore()
  }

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
      ctx.beginPath()
      ctx.ellipse(vp.toScreenX(x), vp.toScreenY(y), radius * vp.sx, radius * vp.sy, 0, 0, 2 * Math.PI)
      strokePath(ctx, color, width, dash)
    },
  }
}
