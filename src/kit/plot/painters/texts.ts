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

type Point = readonly [x: number, y: number]

export type LabelRoom = ReturnType<typeof createLabelRoom>

/** Keeps the texts of one drawing apart: what would touch another one, or leave the sheet, finds no room. */
export function createLabelRoom(ctx: CanvasRenderingContext2D, width: number, height: number) {
  const taken: { left: number; top: number; right: number; bottom: number }[] = []

  /** With the context's font and alignment. */
  function boxOf(text: string, x: number, y: number) {
    const size = ctx.measureText(text)
    return {
      left: x - size.actualBoundingBoxLeft,
      right: x + size.actualBoundingBoxRight,
      top: y - size.actualBoundingBoxAscent,
      bottom: y + size.actualBoundingBoxDescent,
    }
  }
  /** The text's box, or nothing when that place is not free. */
  function placeFor(text: string, x: number, y: number, gap = 3) {
    const box = boxOf(text, x, y)
    if (box.left < 1 || box.top < 1 || box.right > width - 1 || box.bottom > height - 1) return
    for (const other of taken) {
      const apart =
        box.left >= other.right + gap ||
        other.left >= box.right + gap ||
        box.top >= other.bottom + gap ||
        other.top >= box.bottom + gap
      if (!apart) return
    }
    return box
  }
  return {
    isFree: (text: string, x: number, y: number) => placeFor(text, x, y) !== undefined,
    /** True, and the place is taken, when it is free. */
    take(text: string, x: number, y: number, gap?: number): boolean {
      const box = placeFor(text, x, y, gap)
      if (box) taken.push(box)
      return box !== undefined
    },
    /** For a text that stands there in any case, even over others or past the edge. */
    occupy: (text: string, x: number, y: number) => void taken.push(boxOf(text, x, y)),
    /** Keeps texts off a line as well. */
    keepOff([x0, y0]: Point, [x1, y1]: Point) {
      const steps = Math.ceil(Math.hypot(x1 - x0, y1 - y0) / 6)
      for (let step = 0; step <= steps; step++) {
        const [x, y] = [x0 + ((x1 - x0) * step) / (steps || 1), y0 + ((y1 - y0) * step) / (steps || 1)]
        taken.push({ left: x, right: x, top: y, bottom: y })
      }
    },
  }
}
