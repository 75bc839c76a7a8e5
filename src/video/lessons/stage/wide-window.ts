import type { Ctx, Painter, Rect } from '../../kit/canvas.ts'
import { vtTitledCard } from '../../kit/cards.ts'
import type { StatusBarOptions } from '../../kit/device/status-bar.ts'
import { drawTabbedWindow, type ScreenPainter } from '../../kit/device/window.ts'
import { vtIcon } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D } from '../../kit/palette.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtRamp } from '../../kit/timing.ts'

/** Where the content of the window begins. */
export const LEFT = 66
/** The usual width of a card, and its middle. */
export const CARD = { w: 362, x: 1059 }

interface Stage extends StatusBarOptions {
  id: string
  tab: string
  /** The width of the card beside the window. */
  aside?: number
}

export function drawPartWindow<Hits>(
  ctx: Ctx,
  t: SceneTime,
  { id, tab, aside = 0, ...status }: Stage,
  paint: ScreenPainter<Hits>,
) {
  const rect: Rect = [40, 120, 1200 - aside - Math.min(aside, 18), 476]
  return drawTabbedWindow(ctx, rect, id, tab, vtRamp(t.lt, 0, 0.5), paint, status)
}

export function drawAside(ctx: Ctx, title: string, a: number, paint: Painter, w = CARD.w) {
  vtTitledCard(ctx, [1240 - w, 120, w, 476], title, a, paint)
}

/** The title of a section that folds. */
export function drawSection(ctx: Ctx, title: string, x: number, y: number, a = 1) {
  const w = vtText(ctx, title, x, y, { size: 17, w: 600, color: D.tinta, a })
  vtIcon(ctx, 'chevron-down', x + w + 14, y, 16, D.tinta2, { a })
}

/** A formula on the screen, written up to the fraction `p`. */
export function drawScreenTex(ctx: Ctx, tex: string, x: number, baseline: number, size: number, p = 1) {
  return vtDrawTex(ctx, tex, x, baseline, { size, color: D.tinta, p })
}

/** A formula across the usual card. */
export function drawCardTex(ctx: Ctx, tex: string, baseline: number, size: number, p = 1) {
  vtDrawTex(ctx, tex, CARD.x, baseline, { size, align: 'center', p })
}
