// The stage of these lessons: a tab of an app, with its form on the left of its figure, and a card that explains it.

import { type Ctx, layer, type Rect } from '../../kit/canvas.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'
import { drawTextFields, NOTE } from '../stage/forms.ts'
import { CARD, drawAside, drawPartWindow, LEFT } from '../stage/wide-window.ts'

export const FORM = { x: LEFT, w: 290 }
export const FIGURE: Rect = [376, 220, 466, 358]

type ScenePainter = (ctx: Ctx, t: SceneTime) => void

export interface TabScene {
  app: string
  tab: string
  screen: ScenePainter
  /** Of the card. */
  title: string
  card: ScenePainter
}

/** The scene is seen from the beat `first` to before `until`. */
export function drawTabScene(ctx: Ctx, t: SceneTime, scene: TabScene, first: number, until = first + 1) {
  const a = t.window(first, until)
  const stage = { id: scene.app, tab: scene.tab, aside: CARD.w }
  const window = drawPartWindow(ctx, t, stage, () => layer(ctx, a, () => scene.screen(ctx, t)))
  highlight(ctx, t, window.tabs[scene.tab], a * (1 - t.cue(first, 0.16)))
  drawAside(ctx, scene.title, a, () => scene.card(ctx, t))
}

/** Text fields side by side across the form, their labels at `y`. */
export function drawFormRow(
  ctx: Ctx,
  y: number,
  fields: readonly (readonly [label: string, value: string])[],
) {
  const width = (FORM.w + 10) / fields.length - 10
  drawTextFields(
    ctx,
    FORM.x,
    y,
    fields.map((field) => [...field, width]),
  )
}

/** A result as the apps set it off, in bold. */
export function drawResult(ctx: Ctx, text: string, y: number, a = 1) {
  vtText(ctx, text, FORM.x, y, { size: 19, w: 700, color: D.tinta, a })
}

export function drawNote(ctx: Ctx, text: string, y: number, a = 1) {
  vtTextBlock(ctx, text, FORM.x, y, FORM.w, { ...NOTE, a })
}

export function drawCaption(ctx: Ctx, text: string, y: number, a = 1, color = V.mut) {
  vtTextBlock(ctx, text, CARD.x, y, 326, { size: 17, color, align: 'center', a })
}
