// What stands on the dark frame round the mock-ups: the heading, cards, pills and badges.
import type { SceneCues } from '../chapter.ts'
import { type Ctx, layer, type Painter, type Rect, scaled } from './canvas.ts'
import { type Icon, type IconPainter, vtIcon } from './icons.ts'
import { FUENTES, VIDEO_COLORS as V, withAlpha } from './palette.ts'
import { type BoxOptions, vtBox } from './shapes.ts'
import { vtMeasure, vtText } from './text.ts'
import { vtEase, vtLerp, vtRamp } from './timing.ts'

/** A lesson's heading, which it paints first. It ends above y = 108. */
export function encabezado(ctx: Ctx, p: number, k: SceneCues): void {
  const come = vtRamp(p * k.dur, 0, 0.7)
  const x = 122 + 18 * (1 - come)
  vtBox(ctx, 46, 38, 60, 60, {
    r: 17,
    fill: withAlpha(V.acento, 0.14),
    stroke: withAlpha(V.acento, 0.55),
    lw: 1.5,
  })
  vtIcon(ctx, k.icono, 76, 68, 32, V.acento, { w: 1.8 })
  vtText(ctx, k.bloque.toUpperCase(), x, 47, { size: 15, w: 600, color: V.acento, a: come })
  vtText(ctx, k.ch, x, 80, { size: 36, w: 600, a: come, max: 960 })
  const count = { font: FUENTES.mono, align: 'right', base: 'alphabetic' } as const
  const w = vtText(ctx, `/${k.total}`, 1234, 78, { ...count, size: 18, color: V.mut })
  vtText(ctx, String(k.n).padStart(2, '0'), 1230 - w, 78, { ...count, size: 30, w: 600 })
}

export function vtCard(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  a = 1,
  options: BoxOptions = {},
): void {
  vtBox(ctx, x, y, w, h, { r: 16, fill: V.panel, stroke: V.linea, lw: 1.5, ...options, a })
}

/** A card with a title, which rises into place. `paint` gets the room under the title, and fades with the card. */
export function vtTitledCard(ctx: Ctx, [x, y, w, h]: Rect, title: string, a: number, paint?: Painter): void {
  layer(ctx, a, () => {
    ctx.translate(0, 10 * (1 - a))
    vtCard(ctx, x, y, w, h)
    vtText(ctx, title, x + 20, y + 27, { size: 18, w: 600, color: V.acento, max: w - 40 })
    paint?.(ctx, [x + 20, y + 48, w - 40, h - 66])
  })
}

/** A card that turns from its back to its front as `flip` goes to 1. */
export function vtFlipCard(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  a: number,
  flip: number,
  back: Painter,
  front: Painter,
): void {
  const turn = Math.cos(Math.PI * vtEase(flip))
  const face = turn > 0 ? back : front
  layer(ctx, a, () =>
    scaled(ctx, [x + w / 2, y], [Math.max(0.02, Math.abs(turn)), 1], () => {
      vtCard(ctx, x, y, w, h)
      face(ctx, [x, y, w, h])
    }),
  )
}

export interface ChipOptions extends Pick<BoxOptions, 'a' | 'fill' | 'stroke' | 'lw'> {
  /** Of the text: 18. The pill is 16 taller. */
  size?: number
  w?: number
  color?: string
  /** `x` is its left end unless one of these is set. */
  center?: boolean
  right?: boolean
  /** Made by `conIcono`. */
  dibujaIcono?: IconPainter
}

/** A text in a pill, centred on `y`. Returns its width. */
export function vtChip(ctx: Ctx, text: string, x: number, y: number, options: ChipOptions = {}): number {
  const { a = 1, size = 18, w = 600, color, dibujaIcono } = options
  const { fill = 'rgba(62,198,180,.14)', stroke = V.acento, lw = 1.6 } = options
  const indent = dibujaIcono ? size + 6 : 0
  const width = vtMeasure(ctx, text, size, w) + 26 + indent
  const left = x - (options.center ? width / 2 : options.right ? width : 0)
  layer(ctx, a, () => {
    vtBox(ctx, left, y - size / 2 - 8, width, size + 16, { r: size + 16, fill, stroke, lw })
    dibujaIcono?.(ctx, left + 13 + size / 2, y, size)
    vtText(ctx, text, left + 13 + indent, y + 1, { size, w, color })
  })
  return width
}

/** The options of a chip in one colour: `vtChip(ctx, 'Primo', x, y, { ...tinted(V.bueno), size: 16 })`. */
export const tinted = (color: string): ChipOptions => ({ color, stroke: color, fill: withAlpha(color, 0.14) })

/** A white icon on a square of the colour, centred on (x, y). */
export function vtIconBadge(
  ctx: Ctx,
  icon: Icon,
  x: number,
  y: number,
  size: number,
  color: string,
  a = 1,
): void {
  vtBox(ctx, x - size / 2, y - size / 2, size, size, { r: 0.26 * size, fill: color, a })
  vtIcon(ctx, icon, x, y, 0.58 * size, V.blanco, { a })
}

/** A verdict that comes down on (x, y) like a rubber stamp as `p` goes to 1. */
export function vtStamp(ctx: Ctx, text: string, x: number, y: number, p: number, color = V.oro): void {
  const size = 26
  layer(ctx, Math.min(1, 2 * p), () => {
    const w = vtMeasure(ctx, text, size, 700) + 1.3 * size
    const scale = vtLerp(1.8, 1, vtEase(p))
    ctx.translate(x, y)
    ctx.rotate(-0.09)
    ctx.scale(scale, scale)
    vtBox(ctx, -w / 2, -size, w, 2 * size, { r: 8, fill: withAlpha(color, 0.12), stroke: color, lw: 3 })
    vtText(ctx, text, 0, 1, { size, w: 700, color, align: 'center' })
  })
}
