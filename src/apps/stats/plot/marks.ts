import type { Numbers } from '../../../domain/statistics/lists.ts'
import { labelRoom, writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawPoints } from '../../../kit/plot/painters/data.ts'
import { drawPath } from '../../../kit/plot/painters/plane.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'

/** The marks that several charts are made of. */

type Context = CanvasRenderingContext2D

/** Discs with a rim of the paper's colour. Of a crowd, smaller ones, and only one in each spot. */
export function paintPoints(
  ctx: Context,
  vp: Viewport,
  colors: ThemeColors,
  { x, y }: { x: Numbers; y: Numbers },
  color: string,
  radius = 4,
): void {
  if (x.length <= 1000) {
    drawPoints(ctx, vp, x, y, color, radius, colors.bg)
    return
  }
  const taken = new Set<number>()
  ctx.fillStyle = color
  for (let i = 0; i < x.length; i++) {
    const [px, py] = [vp.toScreenX(x[i]!), vp.toScreenY(y[i]!)]
    const spot = Math.round(px / 2) * 8192 + Math.round(py / 2)
    if (!taken.has(spot)) ctx.fillRect(px - 1.25, py - 1.25, 2.5, 2.5)
    taken.add(spot)
  }
}

/** A bar from the x axis up, at least a pixel wide, with a pixel between neighbours. */
export function paintBar(
  ctx: Context,
  vp: Viewport,
  from: number,
  to: number,
  height: number,
  color: string,
) {
  const [left, top] = [vp.toScreenX(from), vp.toScreenY(height)]
  ctx.fillStyle = color
  ctx.fillRect(left + 0.5, top, Math.max(1, vp.toScreenX(to) - left - 1), vp.toScreenY(0) - top)
}

/** Fills the area under f, column by column, wherever `holds`. */
export function paintArea(
  ctx: Context,
  vp: Viewport,
  f: (x: number) => number,
  holds: (x: number) => boolean,
  color: string,
): void {
  ctx.beginPath()
  for (let px = 0; px < vp.width; px++) {
    const x = vp.toWorldX(px + 0.5)
    const top = holds(x) ? vp.toScreenY(f(x)) : Number.NaN
    if (Number.isFinite(top)) ctx.rect(px, top, 1, vp.toScreenY(0) - top)
  }
  ctx.fillStyle = color
  ctx.fill()
}

export function drawLevel(ctx: Context, vp: Viewport, y: number, color: string, dash?: number[]): void {
  const ends = [vp.xmin, vp.xmax].map((x) => [x, y] as const)
  drawPath(ctx, vp, ends, { stroke: color, width: 1.2, dash })
}

/** An upright line with a label. Outside the view it stands dashed at the edge. */
export function drawMarker(
  ctx: Context,
  vp: Viewport,
  colors: ThemeColors,
  { x, color, label }: { x: number; color: string; label: string },
): void {
  const px = Math.min(vp.width - 2, Math.max(2, vp.toScreenX(x)))
  const text = x > vp.xmax ? `${label} →` : x < vp.xmin ? `${label} ←` : label
  ctx.beginPath()
  ctx.moveTo(px, vp.height)
  ctx.lineTo(px, 3)
  strokePath(ctx, color, 2, text === label ? [] : [4, 3])
  labelRoom(ctx)?.line([px, vp.height], [px, 3])
  const at = [9, 23, 37, 51].map((line) => [px, line * colors.textScale] as const)
  writeLabel(ctx, { text, at, side: [1, 0], gap: 4, color })
}
