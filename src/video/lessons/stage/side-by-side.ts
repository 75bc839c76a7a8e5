// The stage of the applied and physics lessons: an app's window on the left, the idea behind its answer on the right.
import type { Ctx, Rect } from '../../kit/canvas.ts'
import { vtTitledCard } from '../../kit/cards.ts'
import { drawTabbedWindow } from '../../kit/device/window.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtBox, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { NOTE } from './forms.ts'

const WINDOW: Rect = [46, 126, 590, 464]
/** The width of the room under a window's tabs, which is 330 high. */
export const ROOM = 538
const CARD: Rect = [660, 126, 574, 464]
/** The middle of the card. */
export const MIDDLE = 947

/** Texts of the window. */
export const VALUE = { size: 16, font: FUENTES.mono, color: D.tinta } as const
export const ANSWER = { size: 24, w: 600, font: FUENTES.mono, color: D.igual } as const
/** Texts of the card. */
export const CAPTION = { size: 18, color: V.mut, align: 'center' } as const
export const FIGURE = { size: 36, w: 600, font: FUENTES.mono, color: V.oro, align: 'center' } as const

/** An app's window. Its `paint` draws from (0, 0), the corner of the room under the tabs. */
export function drawWindow(ctx: Ctx, id: string, tab: string, a: number, paint: () => void): void {
  drawTabbedWindow(ctx, WINDOW, id, tab, a, (_, [x, y]) => {
    ctx.translate(x, y)
    paint()
  })
}

export function drawCard(ctx: Ctx, title: string, a: number, paint: () => void): void {
  vtTitledCard(ctx, CARD, title, a, paint)
}

/** Results in boxes side by side, each as wide as it says. */
export function drawResultBoxes(
  ctx: Ctx,
  y: number,
  results: readonly (readonly [label: string, value: string, w: number])[],
): void {
  let x = 0
  for (const [i, [label, value, w]] of results.entries()) {
    vtBox(ctx, x, y, w, 58, { r: 8, fill: D.lcd2, stroke: D.linea, lw: 1 })
    vtText(ctx, label, x + 12, y + 16, NOTE)
    vtText(ctx, value, x + 12, y + 41, { ...ANSWER, size: 21, color: i ? D.tinta : D.igual })
    x += w + 10
  }
}

/** Rows 27 apart of a label and its value. */
export function drawReadings(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  rows: readonly (readonly [label: string, value: string])[],
): void {
  for (const [i, [label, value]] of rows.entries()) {
    vtLine(ctx, x, y + 27 * i - 14, x + w, y + 27 * i - 14, { color: D.linea })
    vtText(ctx, label, x, y + 27 * i, NOTE)
    vtText(ctx, value, x + w, y + 27 * i, { ...VALUE, w: 600, align: 'right' })
  }
}

/** The gold band behind what the narration names. */
export function drawBand(ctx: Ctx, rect: Rect, a: number): void {
  vtBox(ctx, ...rect, { r: 4, fill: V.oro, a: 0.24 * a })
}
