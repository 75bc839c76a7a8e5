import { createLabelRoom, plotFont } from '../../../../kit/plot/painters/texts.ts'
import { drawLabel, type Point, type Sheet } from './lines.ts'

/** A text of a crowded scene, and the place of the canvas where it would best stand. */
export interface Caption {
  text: string
  at: Point
  color: string
  align?: CanvasTextAlign
  size?: number
  /** Another painter writes it there: it only keeps the others away. */
  isDrawn?: boolean
}

/**
 * Writes each caption in the nearest place where it touches no earlier one and is whole on the canvas: off the
 * texts of the axes, if it can. One that finds no place within `reach` pixels is left out.
 */
export function drawCaptions(
  { ctx, vp, colors, labels, room }: Sheet,
  captions: readonly Caption[],
  reach = 80,
): void {
  if (!labels) return
  const written = createLabelRoom(ctx, vp.width, vp.height)
  ctx.save()
  ctx.textBaseline = 'alphabetic'
  for (const { text, at, color, align = 'left', size = 12, isDrawn } of captions) {
    const [x, y] = at
    if (x < -reach || y < -reach || x > vp.width + reach || y > vp.height + reach) continue
    ctx.font = plotFont(colors, size, 700)
    ctx.textAlign = align
    const freeIn = (...rooms: (typeof written)[]) =>
      SHIFTS.find(
        ({ dx, dy, length }) => length <= reach && rooms.every(({ take }) => take(text, x + dx, y + dy)),
      )
    const shift = (room && !isDrawn && freeIn(room, written)) || freeIn(written)
    if (shift && !isDrawn)
      drawLabel(ctx, text, [x + shift.dx, y + shift.dy], colors, { color, size, weight: 700, align })
  }
  ctx.restore()
}

/** The shortest first. */
const SHIFTS = [0, 5, 10, 16, 24, 34, 46, 60, 80].flatMap((length) =>
  (length ? [2, 6, 0, 4, 1, 3, 5, 7] : [0]).map((eighths) => {
    const angle = (eighths * Math.PI) / 4
    return { length, dx: length * Math.cos(angle), dy: length * Math.sin(angle) }
  }),
)
