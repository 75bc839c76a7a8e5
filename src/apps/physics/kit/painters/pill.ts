import { clamp } from '../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { plotFont } from '../../../../kit/plot/painters/texts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { fillDisc } from './bodies.ts'
import type { Point, Sheet } from './lines.ts'

/** The size of a pill's plate, and where its corner comes to lie when it is wanted `at` a place. */
export function measurePill(
  { ctx, vp, colors }: Sheet,
  text: string,
  { dot, size = PILL_SIZE, right = vp.width }: PillOptions,
) {
  ctx.save()
  ctx.font = plotFont(colors, size, 700)
  const width = Math.min(right - 8, ctx.measureText(text).width + 1.4 * size + (dot ? 12 : 0))
  ctx.restore()
  const height = Math.round(size * 1.8)
  const cornerFor = ([x, y]: Point): Point => [
    clamp(x, 4, right - 4 - width),
    clamp(y, 2, vp.height - 2 - height),
  ]
  return { width, height, cornerFor }
}

/** A text on a rounded plate whose top left corner is at `at`, moved and shrunk to stay left of `right`. */
export function drawPill(sheet: Sheet, text: string, at: Point, options: PillOptions): void {
  const { ctx, colors } = sheet
  const { size = PILL_SIZE } = options
  const { width, height, cornerFor } = measurePill(sheet, text, options)
  ctx.save()
  ctx.font = plotFont(colors, size, 700)
  fillPill(ctx, text, [...cornerFor(at), width, height], 0.7 * size, withAlpha(colors.bg, 0.78), options)
  ctx.restore()
}

/** The same in the context's font, for one who has found its place. */
export function fillPill(
  ctx: CanvasRenderingContext2D,
  text: string,
  [x, y, width, height]: readonly [number, number, number, number],
  padding: number,
  ground: string,
  { color, border, dot }: PillOptions,
): void {
  const lead = dot ? 12 : 0
  ctx.beginPath()
  ctx.roundRect(x, y, width, height, height / 2)
  ctx.fillStyle = ground
  ctx.fill()
  if (border) strokePath(ctx, border, 1.1)
  if (dot) fillDisc(ctx, [x + padding + 3, y + height / 2], 3.5, dot)
  Object.assign(ctx, { fillStyle: color, textAlign: 'left', textBaseline: 'middle' })
  ctx.fillText(text, x + padding + lead, y + height / 2 + 0.5, width - 2 * padding - lead)
}

const PILL_SIZE = 11.5

export interface PillOptions {
  color: string
  border?: string
  dot?: string
  size?: number
  right?: number
}
