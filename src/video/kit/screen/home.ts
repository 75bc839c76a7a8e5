import { type HomeAreaId, homeAreas } from '../../../shell/areas.ts'
import { allApps, type FilmApp } from '../apps.ts'
import { type Ctx, clipped, type Faded, layer, type Rect, scaled, vtGridCells } from '../canvas.ts'
import { vtIcon } from '../icons.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V, withAlpha } from '../palette.ts'
import { vtBox, vtDot } from '../shapes.ts'
import { vtMeasure, vtText, vtTextBlock } from '../text.ts'
import { vtClamp } from '../timing.ts'

/** An app's tile, `w` wide and 0.82 of that high, for a light screen. */
export function vtAppTile(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  tile: FilmApp,
  { a = 1, escala = 1, sel }: Faded & { escala?: number; sel?: boolean } = {},
): void {
  const middle = x + w / 2
  layer(ctx, a, () =>
    scaled(ctx, [middle, y + 0.41 * w], escala, () => {
      if (sel) vtBox(ctx, x, y, w, 0.82 * w, { r: 0.1 * w, fill: D.acentoSuave })
      vtBox(ctx, middle - 0.21 * w, y + 0.06 * w, 0.42 * w, 0.42 * w, {
        r: 0.13 * w,
        fill: withAlpha(tile.color, 0.16),
      })
      vtIcon(ctx, tile.icono, middle, y + 0.27 * w, 0.26 * w, tile.color, { w: 1.9 })
      vtText(ctx, tile.n, x + 0.93 * w, y + 0.11 * w, { size: 0.11 * w, color: D.tinta2, align: 'right' })
      const name = { size: 0.12 * w, lh: 0.135 * w, color: D.tinta, align: 'center', max: 0.98 * w } as const
      vtTextBlock(ctx, tile.nombre, middle, y + 0.6 * w, 1.08 * w, name)
    }),
  )
}

export interface HomeOptions {
  /** 4, as on the handheld; the whole screen is scaled to them. */
  columnas?: number
  /** The chosen chip: only its apps are shown, numbered from 1. */
  area?: HomeAreaId
  /** The id of the selected app. */
  sel?: string
  /** The tiles come one after another as this goes to 1. */
  p?: number
}

/** The library of apps. Returns its chips, by `todas` and the areas' ids, and its tiles, by the apps' ids. */
export function vtHomeScreen(
  ctx: Ctx,
  rect: Rect,
  a = 1,
  { columnas = 4, area, sel, p = 1 }: HomeOptions = {},
) {
  const [x, y, w, h] = rect
  const unit = w / columnas
  // A wide screen has room for every chip; on a narrow one the row runs out of sight, as the real one does.
  const size = columnas > 5 ? w / 66 : 0.135 * unit
  const top = y + 3.4 * size
  const hits = { chips: {} as Record<string, Rect>, tiles: {} as Record<string, Rect> }

  const choices = [{ id: 'todas', short: 'Todas' } as const, ...homeAreas]
  let left = x + 0.5 * size
  for (const { id, short } of choices) {
    const width = vtMeasure(ctx, short, size) + (id === 'todas' ? 1.8 : 2.5) * size
    hits.chips[id] = [left, y + 0.6 * size, width, 2.2 * size]
    left += width
  }
  const apps = allApps().filter((app) => !area || app.area === area)
  const cells = vtGridCells([x, top, w], apps.length, columnas, 0.04 * unit, 0.05 * unit)
  for (const [i, [cx, cy, side]] of cells.entries()) hits.tiles[apps[i]!.id] = [cx, cy, side, 0.82 * side]

  layer(ctx, a, () => {
    clipped(ctx, rect, () => {
      for (const { id, short } of choices) {
        const chip = hits.chips[id]!
        const on = id === (area ?? 'todas')
        if (on) vtBox(ctx, ...chip, { r: 2 * size, fill: D.acentoSuave })
        if (id !== 'todas') vtDot(ctx, chip[0] + size, y + 1.7 * size, 0.26 * size, { fill: V.area[id] })
        vtText(ctx, short, chip[0] + chip[2] - 0.9 * size, y + 1.75 * size, {
          size,
          color: on ? D.acento : D.tinta,
          align: 'right',
        })
      }
    })
    clipped(ctx, [x, top, w, y + h - top], () => {
      const shown = cells.filter(([, cy]) => cy < y + h)
      for (const [i, cell] of shown.entries()) {
        const come = vtClamp((p * (shown.length + 3) - i) / 3)
        vtAppTile(
          ctx,
          ...cell,
          { ...apps[i]!, n: i + 1 },
          { a: come, escala: 0.8 + 0.2 * come, sel: apps[i]!.id === sel },
        )
      }
    })
  })
  return hits
}
