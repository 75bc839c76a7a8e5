/*
 * Paints a mock browser window in one pass, with title dots, an address field and a network icon
 * that changes when offline, and leaves the page area blank.
 */
import type { Ctx, Rect } from '../canvas.ts'
import { vtIcon } from '../icons.ts'
import { FUENTES, VIDEO_COLORS as V } from '../palette.ts'
import { vtBox, vtDot } from '../shapes.ts'
import { vtText } from '../text.ts'

/** A computer's browser, whose page begins 44 below its top. Returns the x at which the address ends. */
export function drawBrowserWindow(ctx: Ctx, [x, y, w, h]: Rect, address: string, offline = false): number {
  vtBox(ctx, x, y, w, h, { r: 14, fill: V.panel2, stroke: V.linea, lw: 1.5 })
  vtBox(ctx, x + 1, y + 44, w - 2, h - 45, { fill: V.bg })
  for (const [i, fill] of [V.p2, V.p5, V.p3].entries()) vtDot(ctx, x + 22 + 20 * i, y + 22, 6, { fill })
  vtBox(ctx, x + 92, y + 8, w - 170, 28, { r: 14, fill: V.bg })
  vtIcon(ctx, 'globe', x + 112, y + 22, 16, V.mut)
  vtIcon(ctx, offline ? 'wifi-off' : 'wifi', x + w - 36, y + 22, 22, offline ? V.malo : V.mut)
  // The text's limit stays 12 inside the field: at w = 800 the field ends at 722 and the text at
  // 710.
  return x + 130 + vtText(ctx, address, x + 130, y + 23, { size: 17, font: FUENTES.mono, max: w - 220 })
}
