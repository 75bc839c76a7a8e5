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
  /** What is written where there is no room nearby for the whole text. */
  short?: string
}

/**
 * Writes each caption in the nearest place where it touches no earlier one and is whole on the canvas: off the
 * texts of the axes and the given lines, if it can. One that finds no place within `reach` pixels is left out.
 */
export function drawCaptions(
  { ctx, vp, colors, labels, room }: Sheet,
  captions: readonly Caption[],
  reach = 80,
  lines: readonly (readonly [from: Point, to: Point])[] = [],
): void {
  if (!labels) return
  const written = createLabelRoom(ctx, vp.width, vp.height)
  const offLines = createLabelRoom(ctx, vp.width, vp.height)
  for (const line of lines) offLines.keepOff(...line)
  ctx.save()
  ctx.textBaseline = 'alphabetic'
  for (const { text, at, color, align = 'left', size = 12, isDrawn, short } of captions) {
    const [x, y] = at
    if (x < -reach || y < -reach || x > vp.width + reach || y > vp.height + reach) continue
    ctx.font = plotFont(colors, size, 700)
    ctx.textAlign = align
    if (isDrawn) {
      written.occupy(text, x, y)
      continue
    }
    const place = (text: string, within: number, rooms: (typeof written)[]) => {
      const shift = SHIFTS.find(
        ({ dx, dy, length }) => length <= within && rooms.every((room) => room.isFree(text, x + dx, y + dy)),
      )
      return shift && { text, at: [x + shift.dx, y + shift.dy] as const }
    }
    const all = [written, offLines, ...(room ? [room] : [])]
    const found =
      (short && (place(text, NEAR, all) ?? place(short, NEAR, all))) ||
      place(text, reach, all) ||
      place(text, reach, [written])
    if (!found) continue
    written.take(found.text, ...found.at)
    drawLabel(ctx, found.text, found.at, colors, { color, size, weight: 700, align })
  }
  ctx.restore()
}

/** So far from its arrow, in pixels, a text is still read as the arrow's. */
const NEAR = 24

/** The shortest first. */
const SHIFTS = [0, 5, 10, 16, 24, 34, 46, 60, 80].flatMap((length) =>
  (length ? [2, 6, 0, 4, 1, 3, 5, 7] : [0]).map((eighths) => {
    const angle = (eighths * Math.PI) / 4
    return { length, dx: length * Math.cos(angle), dy: length * Math.sin(angle) }
  }),
)
