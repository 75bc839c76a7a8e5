import { labelRoom, writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { plotFont } from '../../../../kit/plot/painters/texts.ts'
import type { Point, Sheet } from './lines.ts'

/** A text of a crowded scene, and the place of the canvas where it would best stand. */
export interface Caption {
  text: string
  at: Point
  color: string
  align?: CanvasTextAlign
  size?: number
  /** Another painter writes it there: it only keeps the others away. */
  isDrawn?: boolean
  /** What is written where there is no room nearby for the whole text. */
  short?: string
}

/** Writes each caption in the nearest place where it touches no other text, and is whole on the canvas. */
export function drawCaptions({ ctx, colors, labels }: Sheet, captions: readonly Caption[], reach = 80): void {
  if (!labels) return
  for (const { text, at, color, align = 'left', size = 12, isDrawn, short } of captions) {
    const [x, y] = at
    const line = size * colors.textScale
    const side = { left: 1, start: 1, center: 0, right: -1, end: -1 }[align]
    if (isDrawn) {
      ctx.font = plotFont(colors, size, 700)
      const { width } = ctx.measureText(text)
      const left = x + ((side - 1) * width) / 2
      labelRoom(ctx)?.occupy({ left, right: left + width, top: y - 0.8 * line, bottom: y + 0.2 * line })
    } else {
      const look = { color, size, weight: 700, short, paper: colors.bg }
      writeLabel(ctx, {
        text,
        at: [x, y - 0.35 * line],
        side: [side, 0],
        gap: 0,
        reach: Math.max(reach, 5),
        ...look,
      })
    }
  }
}
