import type { ThemeColors } from '../theme-colors.ts'

/** A canvas font of the theme, at the reader's text size. */
export function plotFont(colors: ThemeColors, px: number, weight = 500, family = colors.font): string {
  return `${weight} ${px * colors.textScale}px ${family}`
}

/** Writes with an outline of the current line width, so that the text is read over lines and fields. */
export function drawHaloText(
  ctx: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  haloColor: string,
  maxWidth?: number,
): void {
  ctx.strokeStyle = haloColor
  ctx.lineJoin = 'round'
  ctx.strokeText(text, x, y, maxWidth)
  ctx.fillText(text, x, y, maxWidth)
}
