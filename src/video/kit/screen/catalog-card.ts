import type { CatalogEntry } from '../../../shell/catalog/sources.ts'
import { translate } from '../../../shell/texts.ts'
import { app } from '../apps.ts'
import { type Ctx, clipped, type Rect } from '../canvas.ts'
import { DEVICE_COLORS as D, FUENTES } from '../palette.ts'
import { vtTextBlock } from '../text.ts'
import { vtButton } from './controls.ts'

/** What the catalog tells of an entry, over its two buttons. Returns «Insertar», which `resalta` outlines. */
export function drawCatalogCard(
  ctx: Ctx,
  [x, top, w, h]: Rect,
  entry: CatalogEntry,
  { size = 16, resalta = false } = {},
): Rect {
  const aside = { size: size - 1, color: D.tinta2 }
  const paragraphs = [
    [entry.signature, { size: 20, w: 600, font: FUENTES.mono }],
    [`${translate('catalog.target', { app: app(entry.app).nombre })} · ${entry.area}`, aside],
    [entry.description, {}],
    [entry.example, { font: FUENTES.mono, color: D.acento }],
    [entry.aliases && translate('catalog.aliases', { list: entry.aliases.join(', ') }), aside],
  ] as const
  clipped(ctx, [x, top, w, h - 40], () => {
    let y = top + 18
    for (const [text, look] of paragraphs)
      if (text) y += 10 + vtTextBlock(ctx, text, x, y, w, { size, w: 400, color: D.tinta, ...look })
  })
  const insert = vtButton(ctx, translate('catalog.insert'), x, top + h - 34, { primario: true, resalta })
  vtButton(ctx, translate('catalog.example'), x + insert[2] + 8, insert[1])
  return insert
}
