// What the lessons about the device share: where things stand, and the library with tiles that move.
import type { HomeAreaId } from '../../../shell/areas.ts'
import type { FilmApp } from '../../kit/apps.ts'
import { type Ctx, layer, type Rect, vtLerpRect } from '../../kit/canvas.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtAppTile, vtHomeScreen } from '../../kit/screen/home.ts'
import { vtDot } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type StepState, vtEase, vtLerp } from '../../kit/timing.ts'

/** A window as wide as the frame allows; the enlarged key then lies over the handheld's screen. */
export const WIDE_STAGE = { ventana: [298, 120, 936, 476], lupa: [114, 228], miniatura: 916 } as const

export interface LibraryState {
  /** The apps shown, and those that they are taking the place of. */
  apps: StepState<readonly FilmApp[]>
  area?: HomeAreaId | undefined
  /** The id of the selected app. */
  sel?: string | undefined
  /** The tiles come one after another as this goes to 1. */
  entered?: number
  /** The opacity of gold discs under the numbers. */
  numbers?: number
}

const COLUMNS = 8

/** The library: a tile that stays slides to its new place and takes its new number half-way. */
export function drawLibrary(
  ctx: Ctx,
  rect: Rect,
  { apps, area, sel, entered = 1, numbers = 0 }: LibraryState,
) {
  const { chips } = vtHomeScreen(ctx, rect, 1, { columnas: COLUMNS, p: 0, ...(area && { area }) })
  const q = vtEase(apps.p)
  const tiles: Record<string, Rect> = {}
  for (const app of new Set([...apps.prev, ...apps.v])) {
    const [before, after] = [apps.prev.indexOf(app), apps.v.indexOf(app)]
    const [from, to] = [before < 0 ? after : before, after < 0 ? before : after]
    const tile = vtLerpRect(tileAt(rect, from), tileAt(rect, to), q)
    const [x, y, w] = tile
    const a =
      vtLerp(Number(before >= 0), Number(after >= 0), q) * vtEase((entered * (apps.v.length + 4) - to) / 4)
    const n = (q < 0.5 ? from : to) + 1
    vtAppTile(ctx, x, y, w, { ...app, n }, { a, escala: 0.7 + 0.3 * a, sel: app.id === sel })
    layer(ctx, a * numbers, () => {
      vtDot(ctx, x + 0.87 * w, y + 13, 13, { fill: V.oro })
      vtText(ctx, n, x + 0.87 * w, y + 14, { size: 15, w: 700, color: D.tinta, align: 'center' })
    })
    tiles[app.id] = tile
  }
  return { chips, tiles }
}

function tileAt([x, y, w]: Rect, place: number): Rect {
  const step = (w - 12) / COLUMNS
  const side = step - 4
  return [
    x + 8 + (place % COLUMNS) * step,
    y + 48 + Math.floor(place / COLUMNS) * 0.84 * side,
    side,
    0.82 * side,
  ]
}
