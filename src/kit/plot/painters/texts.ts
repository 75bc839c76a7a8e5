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
): void {
  ctx.strokeStyle = haloColor
  ctx.lineJoin = 'round'
  ctx.strokeText(text, x, y)
  ctx.fillText(text, x, y)
}

export type LabelRoom = ReturnType<typeof createLabelRoom>

/** Keeps the texts of one drawing apart: what would touch another one, or leave the sheet, finds no room. */
export function createLabelRoom(ctx: CanvasRenderingContext2D, width: number, height: number) {
  const taken: { left: number; top: number; right: number; bottom: number }[] = []

  /** Where the text would stand with the context's font and alignment; true, and its place is taken, when that is free. */
  function take(text: string, x: number, y: number, gap = 3): boolean {
    const size = ctx.measureText(text)
    const box = {
      left: x - size.actualBoundingBoxLeft,
      right: x + size.actualBoundingBoxRight,
      top: y - size.actualBoundingBoxAscent,
      bottom: y + size.actualBoundingBoxDescent,
    }
    if (box.left < 1 || box.top < 1 || box.right > width - 1 || box.bottom > height - 1) return false
    for (const other of taken) {
      const apart =
        box.left >= other.right + gap ||
        other.left >= box.right + gap ||
        box.top >= other.bottom + gap ||
        other.top >= box.bottom + gap
      if (!apart) return false
    }
    taken.push(box)
    return true
  }
  return { take }
}
