import { app } from '../apps.ts'
import {
  type Ctx,
  clipped,
  type Faded,
  grown,
  layer,
  type Point,
  type Rect,
  vtScaledView,
} from '../canvas.ts'
import { vtTitledCard } from '../cards.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../palette.ts'
import { etiqueta } from '../pointing.ts'
import { vtTabRow } from '../screen/controls.ts'
import { vtBox, vtLine } from '../shapes.ts'
import { vtText } from '../text.ts'
import { vtRamp } from '../timing.ts'
import { type DeviceHitMap, type DeviceOptions, vtDevice } from './handheld.ts'
import { vtBigKey, vtPcKey } from './keys.ts'
import { type KeyPress, pressing } from './presses.ts'
import { type StatusBarHitMap, type StatusBarOptions, vtStatusBar } from './status-bar.ts'

/** Paints a screen, and may return where it has put things. */
export type ScreenPainter<Hits> = (ctx: Ctx, rect: Rect) => Hits

export interface WindowHits<Hits> {
  interior: Rect
  /** These two are missing at opacity 0. `hits` is what the screen's painter returned. */
  estado?: StatusBarHitMap
  hits?: Hits
}

/** The screen of the desktop layout: a frame 10 wide, a status bar `barra` high, and the app, which `dibuja` paints. */
export function vtAppWindow<Hits>(
  ctx: Ctx,
  rect: Rect,
  options: StatusBarOptions & Faded & { barra?: number; dibuja?: ScreenPainter<Hits> } = {},
): WindowHits<Hits> {
  const { a = 1, barra = 40, dibuja } = options
  const [x, y, w, h] = grown(rect, -10)
  const found: WindowHits<Hits> = { interior: [x, y + barra, w, h - barra] }
  layer(ctx, a, () => {
    vtBox(ctx, ...rect, { r: 18, fill: D.bisel, stroke: D.borde, lw: 1 })
    vtBox(ctx, x, y, w, h, { r: 9, fill: D.lcd })
    clipped(
      ctx,
      [x, y, w, barra + 9],
      () => {
        found.estado = vtStatusBar(ctx, x, y, w, barra, options)
      },
      9,
    )
    if (dibuja)
      clipped(ctx, found.interior, () => {
        found.hits = dibuja(ctx, found.interior)
      })
  })
  return found
}

/**
 * An app's window with its row of tabs, which scrolls to keep the open one in view: both by their ids.
 * `paint` gets the room under the tabs, with a margin of 16.
 */
export function drawTabbedWindow<Hits>(
  ctx: Ctx,
  rect: Rect,
  id: string,
  tab: string,
  a: number,
  paint: ScreenPainter<Hits>,
  status: StatusBarOptions = {},
): WindowHits<Hits> & { tabs: Partial<Record<string, Rect>> } {
  const { nombre, tabs: names } = app(id)
  const labels = Object.values(names)
  const open = Object.keys(names).indexOf(tab)
  if (open < 0) throw new Error(`${nombre} no tiene la pestaña «${tab}».`)
  let tabs: Partial<Record<string, Rect>> = {}
  const window = vtAppWindow(ctx, rect, {
    ...status,
    a,
    app: nombre,
    dibuja(ctx, [x, y, w, h]) {
      const unscrolled = vtTabRow(ctx, x + 8, y + 21, labels, open, { a: 0 })
      const [left, , width] = unscrolled[open]!
      const [lastLeft, , lastWidth] = unscrolled.at(-1)!
      const scroll = Math.max(0, Math.min(left + width + 60, lastLeft + lastWidth + 8) - (x + w))
      const row = vtTabRow(ctx, x + 8 - scroll, y + 21, labels, open)
      tabs = Object.fromEntries(Object.keys(names).map((id, i) => [id, row[i]!]))
      vtLine(ctx, x, y + 41, x + w, y + 41, { color: D.linea })
      return paint(ctx, grown([x, y + 42, w, h - 42], -16))
    },
  })
  return { ...window, tabs }
}

export interface StageOptions extends Omit<DeviceOptions, 'app' | 'pantalla'> {
  /** The large window; as it stands, it leaves a column for `drawSideCard`. */
  ventana?: Rect
  /** Its opacity, where a lesson puts something else in its place for a while. */
  ventanaA?: number
  /** The corner of the enlarged key; as it stands, under the side cards. */
  lupa?: readonly [x: number, y: number]
  /** The width for which the handheld's copy of the screen is laid out. */
  miniatura?: number
}

/**
 * The stage of a lesson that is typed: the handheld with the key that is down, that key enlarged, and the screen
 * once more in a large window. `hits` tells of the large one.
 */
export function drawCalcStage<Hits>(
  ctx: Ctx,
  p: number,
  key: KeyPress,
  title: string,
  screen: ScreenPainter<Hits>,
  {
    ventana = [298, 126, 614, 464],
    ventanaA = 1,
    lupa: [x, y] = [1033, 516],
    miniatura = 480,
    ...options
  }: StageOptions = {},
): WindowHits<Hits> & { device: DeviceHitMap } {
  const state = { app: title, ...pressing(key), ...options }
  const pantalla = (ctx: Ctx, lcd: Rect) => vtScaledView(ctx, lcd, miniatura, screen)
  const device = vtDevice(ctx, { x: 46, y: 126, alto: 464, a: vtRamp(p, 0, 0.02), pantalla, ...state })
  const window = vtAppWindow(ctx, ventana, {
    a: ventanaA * vtRamp(p, 0.008, 0.028),
    dibuja: screen,
    ...state,
  })
  if (key.tecla === 'pc') {
    vtPcKey(ctx, ':=', x + 48, y + 16, 1, { press: true })
    vtText(ctx, 'teclado del computador', x + 48, y + 58, { size: 15, color: V.mut, align: 'center' })
  } else vtBigKey(ctx, key.tecla, x, y, 96, state)
  return { ...window, device }
}

/** A card in the column right of that stage; its content runs from x = 950 to 1214, and may end at y = 490. */
export function drawSideCard(
  ctx: Ctx,
  height: number,
  a: number,
  title: string,
  paint: ScreenPainter<void>,
): void {
  vtTitledCard(ctx, [930, 126, 304, height], title, a, paint)
}

/** A callout in that column, with a line to a point of the window. */
export function drawSideNote(ctx: Ctx, text: string, y: number, anchor: Point, a: number): void {
  etiqueta(ctx, text, 946, y, ...anchor, a, V.oro)
}
