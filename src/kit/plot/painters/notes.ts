/** What is laid over a plot to read it by: bands, guide lines, the names of curves and a caption. */
import { labelRoom, writeLabel } from '../labels/labels.ts'
import type { ThemeColors } from '../theme-colors.ts'
import type { Viewport } from '../viewport.ts'
import { strokePath } from './stroke.ts'

/** Fills the view between two values of x, which may be infinite. */
export function fillBand(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  from: number,
  to: number,
  color: string,
): void {
  const [left, right] = [from, to].map((x) => Math.max(0, Math.min(vp.width, vp.toScreenX(x))))
  ctx.fillStyle = color
  ctx.fillRect(left!, 0, right! - left!, vp.height)
}

/** A line across the whole view, upright at `x` or level at `y`. */
export function drawGuide(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  at: { x: number } | { y: number },
  color: string,
  dash: number[] = [],
  width = 1,
): void {
  const [x, y] = 'x' in at ? [vp.toScreenX(at.x), 0] : [0, vp.toScreenY(at.y)]
  const end = 'x' in at ? ([x, vp.height] as const) : ([vp.width, y] as const)
  ctx.beginPath()
  ctx.moveTo(x, y)
  ctx.lineTo(...end)
  strokePath(ctx, color, width, dash)
  labelRoom(ctx)?.line([x, y], end)
}

/** Writes a curve's name beside it, from the right on where it runs free. */
export function nameCurve(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  f: (x: number) => number,
  text: string,
  color: string,
  minor = false,
): void {
  const at = Array.from({ length: 16 }, (_, i) => {
    const px = vp.width * (0.94 - 0.058 * i)
    return [px, vp.toScreenY(f(vp.toWorldX(px)))] as const
  }).filter(([, py]) => py > 6 && py < vp.height - 6)
  if (at.length) writeLabel(ctx, { text, at, color, side: [0, -1], gap: 6, reach: 11, minor })
}

/** Says at the top what the plot shows. */
export function drawCaption(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  text: string,
  short?: string,
): void {
  const at = [vp.width - 6, 4 + 6 * colors.textScale] as const
  const look = { size: 11, weight: 500, color: colors.label }
  writeLabel(ctx, { text, short, at, side: [-1, 0], gap: 0, reach: 18, ...look })
}
