// Where the program runs. It is one page, which the browser installs on each of them.
import { translate } from '../../shell/texts.ts'
import { vtAppLogo } from './apps.ts'
import { type Ctx, grown, layer, type Rect, vtRectCenter, vtScaledView } from './canvas.ts'
import { vtChip, vtFlipCard } from './cards.ts'
import { conIcono, type IconName, vtIcon } from './icons.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from './palette.ts'
import { vtBox } from './shapes.ts'
import { vtText } from './text.ts'

export interface Platform {
  name: string
  icon: IconName
  color: string
  /** The width and height of its picture on a card. */
  shape: readonly [w: number, h: number]
}

export const PLATFORMS: readonly Platform[] = [
  { name: 'Computador', icon: 'monitor', color: V.acento, shape: [196, 128] },
  { name: 'Celular', icon: 'smartphone', color: V.oro, shape: [78, 156] },
  { name: 'Tableta', icon: 'tablet', color: V.p4, shape: [128, 166] },
]

/**
 * A platform's card, 0.7 as wide as it is high, which turns from its back to its front as `flip` goes to 1.
 * `offline` is the opacity of the pill at its foot.
 */
export function drawPlatformCard(
  ctx: Ctx,
  rect: Rect,
  platform: Platform,
  { a = 1, flip = 1, offline = 1 } = {},
): void {
  const back = () => vtAppLogo(ctx, ...vtRectCenter(rect), 0.3 * rect[2], 0.35)
  const front = () => vtScaledView(ctx, rect, 280, () => drawFront(ctx, platform, offline))
  vtFlipCard(ctx, ...rect, a, flip, back, front)
}

function drawFront(ctx: Ctx, { name, icon, color, shape: [w, h] }: Platform, offline: number) {
  vtIcon(ctx, icon, 36, 34, 26, color)
  vtText(ctx, name, 60, 35, { size: 24, w: 600 })

  const body: Rect = [140 - w / 2, 152 - h / 2, w, h]
  if (w > h) vtBox(ctx, 24, 154 + h / 2, 232, 9, { r: 4, fill: D.metal })
  vtBox(ctx, ...body, { r: 13, fill: D.bisel, stroke: D.metal })
  vtBox(ctx, ...grown(body, -6), { r: 8, grad: [V.linea, V.bg2] })
  vtAppLogo(ctx, 140, 142, 44)
  vtText(ctx, 'Tavelo', 140, 180, { size: 15, align: 'center' })

  const caption = { size: 16, color: V.mut, align: 'center' } as const
  const pill = (icon: IconName, color: string) =>
    ({ size: 16, center: true, stroke: color, fill: V.panel2, dibujaIcono: conIcono(icon, color) }) as const
  vtText(ctx, 'Desde el navegador', 140, 258, caption)
  vtChip(ctx, translate('settings.install'), 140, 290, pill('download', color))
  layer(ctx, offline, () => {
    vtChip(ctx, 'sin conexión', 140, 342, pill('wifi-off', V.p1))
    vtText(ctx, 'tras la primera carga', 140, 375, caption)
  })
}
