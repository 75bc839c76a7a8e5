// The stage of these lessons: a tab of an app, with its form on the left of its figure, and a card that explains it.
import {
  type AppTabs,
  app,
  type Ctx,
  DEVICE_COLORS as D,
  drawFormField,
  drawTabbedWindow,
  type GraphFrame,
  layer,
  type Point,
  type Rect,
  type SceneTime,
  VIDEO_COLORS as V,
  vtBox,
  vtButton,
  vtPointerTour,
  vtPulseFrame,
  vtRamp,
  vtText,
  vtTextBlock,
  vtTitledCard,
  vtTypeTex,
  withAlpha,
} from '../../kit/index.ts'

const WINDOW: Rect = [40, 120, 820, 476]
const CARD: Rect = [878, 120, 362, 476]
export const FORM = { x: 66, w: 290 }
export const FIGURE: Rect = [376, 220, 466, 358]
/** The middle of the card. */
export const CARD_X = 1059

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
export function drawTabScene(
  ctx: Ctx,
  t: SceneTime,
  tabs: AppTabs,
  scene: TabScene,
  first: number,
  until = first + 1,
) {
  const a = t.window(first, until)
  const labels = tabs[scene.app]!
  const come = vtRamp(t.lt, 0, 0.5)
  const window = drawTabbedWindow(ctx, WINDOW, app(scene.app).nombre, labels, scene.tab, come, () =>
    layer(ctx, a, () => scene.screen(ctx, t)),
  )
  const tab = window.tabs[labels.indexOf(scene.tab)]
  if (tab) vtPulseFrame(ctx, ...tab, a * (1 - t.cue(first, 0.16)), V.oro, t.lt)
  vtTitledCard(ctx, CARD, scene.title, a, () => scene.card(ctx, t))
}

export const placed = (g: GraphFrame, [x, y]: Point): Point => [g.X(x), g.Y(y)]

/** Text fields side by side across the form, their labels at `y`. */
export function drawFields(
  ctx: Ctx,
  y: number,
  fields: readonly (readonly [label: string, value: string])[],
) {
  const step = (FORM.w + 10) / fields.length
  for (const [i, [label, value]] of fields.entries())
    drawFormField(ctx, FORM.x + i * step, y, label, value, step - 10, 1, { mono: true })
}

/** A result as the apps set it off, in bold. */
export function drawResult(ctx: Ctx, text: string, y: number, a = 1) {
  vtText(ctx, text, FORM.x, y, { size: 19, w: 700, color: D.tinta, a })
}

export function drawNote(ctx: Ctx, text: string, y: number, a = 1) {
  vtTextBlock(ctx, text, FORM.x, y, FORM.w, { size: 15, color: D.tinta2, a })
}

/** A sentence on a green plate. */
export function drawVerdict(ctx: Ctx, text: string, top: number, a = 1, w = FORM.w) {
  const write = (a: number) =>
    vtTextBlock(ctx, text, FORM.x + 14, top + 18, w - 24, { size: 15, color: D.tinta, a })
  const height = write(0) + 14
  vtBox(ctx, FORM.x, top, w, height, { r: 7, fill: withAlpha(D.bueno, 0.12), a })
  vtBox(ctx, FORM.x, top, 4, height, { r: 2, fill: D.bueno, a })
  write(a)
}

/** The main button of a form, pressed at a fraction of a beat; the pointer comes to it and goes. */
export function drawPressedButton(
  ctx: Ctx,
  t: SceneTime,
  label: string,
  y: number,
  beat: number,
  at: number,
): Rect {
  const button = vtButton(ctx, label, FORM.x, y, { primario: true, press: t.during(beat, at, at + 0.03) })
  const [x, , w] = button
  const stops = [
    [t.at(beat, at - 0.08), [x + w + 40, y + 70]],
    [t.at(beat, at), [x + w - 14, y + 20], 1],
  ] as const
  vtPointerTour(ctx, t.p, stops, t.span(beat, at - 0.06, at + 0.05))
  return button
}

/** A formula across the card, written up to the fraction `p`. */
export function drawCardFormula(ctx: Ctx, tex: string, baseline: number, p = 1, size = 26) {
  vtTypeTex(ctx, tex, p, CARD_X, baseline, { size, align: 'center' })
}

export function drawCaption(ctx: Ctx, text: string, y: number, a = 1, color = V.mut) {
  vtTextBlock(ctx, text, CARD_X, y, 326, { size: 17, color, align: 'center', a })
}
