// The controls of the apps, for the light screen. Each returns where it is, also at opacity 0.
import { type Ctx, clipped, type Faded, grown, layer, type Painter, type Rect } from '../canvas.ts'
import { type Icon, vtIcon } from '../icons.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../palette.ts'
import { vtBox, vtDot, vtLine } from '../shapes.ts'
import { vtMeasure, vtText } from '../text.ts'
import { vtClamp } from '../timing.ts'

interface Sized extends Faded {
  /** Of the text: 15. */
  size?: number
}

/** A row of pills centred on `y`, one of them chosen by its place or its label. */
export function chips(
  ctx: Ctx,
  x: number,
  y: number,
  labels: readonly string[],
  selected?: number | string,
  { size = 15, a }: Sized = {},
): Rect[] {
  return rowOf(ctx, x, y, labels, size, 1.4, 0.5 * size).map((rect, i) => {
    const on = selected === i || selected === labels[i]
    vtBox(ctx, ...rect, {
      r: size,
      fill: on ? D.acentoSuave : D.lcd,
      stroke: on ? D.acento : D.linea,
      lw: 1.2,
      a,
    })
    vtText(ctx, labels[i]!, rect[0] + rect[2] / 2, y + 1, {
      size,
      w: on ? 600 : 500,
      color: on ? D.acento : D.tinta,
      align: 'center',
      a,
    })
    return rect
  })
}

/** A row of tabs centred on `y`; those that would pass `max` are left out. */
export function vtTabRow(
  ctx: Ctx,
  x: number,
  y: number,
  labels: readonly string[],
  selected?: number | string,
  { size = 15, a, max = Number.POSITIVE_INFINITY }: Sized & { max?: number } = {},
): Rect[] {
  const tabs = rowOf(ctx, x, y, labels, size, 1.3, 2).filter(([left, , w]) => left + w <= max)
  for (const [i, [left, , w]] of tabs.entries()) {
    const on = selected === i || selected === labels[i]
    if (on) vtBox(ctx, left + 4, y + 1.3 * size - 3, w - 8, 3, { r: 1.5, fill: D.acento, a })
    vtText(ctx, labels[i]!, left + w / 2, y + 1, {
      size,
      w: on ? 600 : 500,
      color: on ? D.acento : D.tinta2,
      align: 'center',
      a,
    })
  }
  return tabs
}

export interface ButtonOptions extends Sized {
  icono?: Icon
  primario?: boolean
  /** Held down. */
  press?: boolean
  /** A gold outline. */
  resalta?: boolean
}

/** A button with its corner at (x, y), 2.1 sizes high. */
export function vtButton(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  { size = 15, a = 1, icono, primario, press, resalta }: ButtonOptions = {},
): Rect {
  const indent = icono ? size + (text ? 6 : 0) : 0
  const rect: Rect = [x, y, vtMeasure(ctx, text, size, 600) + 26 + indent, 2.1 * size]
  layer(ctx, a, () => {
    if (resalta) vtBox(ctx, ...grown(rect, 4), { r: 11, stroke: V.oro, lw: 2.5 })
    if (press) ctx.translate(0, 2)
    const fill = primario ? D.acento : press ? D.acentoSuave : D.lcd2
    vtBox(ctx, ...rect, { r: 8, fill, stroke: primario ? D.acento : D.linea, lw: 1.2 })
    if (icono) vtIcon(ctx, icono, x + 13 + size / 2, y + 1.05 * size, size, primario ? D.tTinta : D.acento)
    vtText(ctx, text, x + 13 + indent, y + 1.1 * size, { size, w: 600, color: primario ? D.tTinta : D.tinta })
  })
  return rect
}

export interface FieldOptions {
  /** It has the focus. */
  act?: boolean
  /** Switched off by another choice. */
  off?: boolean
  /** Typed text, in the monospaced face; without this the field is a drop-down list. */
  mono?: boolean
}

/** A label centred on `y`, and under it a field that ends at y + 44. Returns the field. */
export function drawFormField(
  ctx: Ctx,
  x: number,
  y: number,
  label: string,
  value: string,
  w: number,
  a = 1,
  { act, off, mono }: FieldOptions = {},
): Rect {
  const rect: Rect = [x, y + 12, w, 32]
  layer(ctx, a, () => {
    vtText(ctx, label, x, y, { size: 15, color: D.tinta2 })
    vtBox(ctx, ...rect, {
      r: 7,
      fill: off ? D.lcd2 : D.lcd,
      stroke: act ? D.acento : D.rejMayor,
      lw: act ? 2 : 1.4,
    })
    const ink = off ? { color: D.tinta2, a: 0.55 } : { color: D.tinta }
    const font = mono ? FUENTES.mono : FUENTES.ui
    vtText(ctx, value, x + 10, y + 29, { size: 16, w: 400, font, max: w - (mono ? 18 : 38), ...ink })
    if (!mono) vtIcon(ctx, 'chevron-down', x + w - 17, y + 28, 16, D.tinta2)
  })
  return rect
}

/** A text cursor centred on `y`, blinking with the seconds `lt`. */
export function drawCaret(ctx: Ctx, x: number, y: number, height: number, lt: number, fill = D.acento): void {
  if (Math.sin(8 * lt) > 0) vtBox(ctx, x, y - height / 2, height / 10, height, { r: 0, fill })
}

/** A check box and its label, centred on `y`. Returns the box. */
export function vtCheckbox(
  ctx: Ctx,
  x: number,
  y: number,
  label: string,
  on: boolean,
  { size = 15, a }: Sized = {},
): Rect {
  const rect: Rect = [x, y - 9, 18, 18]
  vtBox(ctx, ...rect, { r: 4, fill: on ? D.acento : D.lcd, stroke: on ? D.acento : D.tinta2, lw: 1.4, a })
  if (on) vtIcon(ctx, 'check', x + 9, y, 14, D.tTinta, { w: 3.2, a })
  vtText(ctx, label, x + 27, y + 1, { size, color: D.tinta, a })
  return rect
}

/** A label and a value centred on `y`, and 22 lower a track. Returns the knob's centre. */
export function vtSlider(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  label: string,
  fraction: number,
  value: string,
  { size = 15, a }: Sized = {},
): [number, number] {
  const knob = x + w * vtClamp(fraction)
  vtText(ctx, label, x, y, { size, color: D.tinta2, a })
  vtText(ctx, value, x + w, y, { size, w: 600, font: FUENTES.mono, color: D.tinta, align: 'right', a })
  vtLine(ctx, x, y + 22, x + w, y + 22, { w: 4, color: D.linea, a })
  vtLine(ctx, x, y + 22, knob, y + 22, { w: 4, color: D.acento, a })
  vtDot(ctx, knob, y + 22, 8.5, { fill: D.acento, stroke: D.lcd, a })
  return [knob, y + 22]
}

/** A menu that unrolls from (x, y) as `a` goes to 1, with rows twice the size high. Returns its rows. */
export function vtMenu(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  items: readonly string[],
  { size = 15, a = 1, sel = -1, titulo }: Sized & { sel?: number; titulo?: string } = {},
): Rect[] {
  const step = 2 * size
  const top = y + 6 + (titulo ? step : 0)
  const rows = items.map((_, i): Rect => [x + 6, top + i * step, w - 12, step])
  const shown: Rect = [x, y, w, (top - y + items.length * step + 6) * (0.6 + 0.4 * a)]
  layer(ctx, a, () => {
    vtBox(ctx, ...shown, { r: 10, fill: D.lcd, stroke: D.linea, lw: 1, sombra: 14 })
    clipped(ctx, shown, () => {
      if (titulo) vtText(ctx, titulo, x + 16, y + 7 + size, { size, w: 700, color: D.tinta })
      for (const [i, row] of rows.entries()) {
        if (i === sel) vtBox(ctx, ...row, { r: 6, fill: D.acentoSuave })
        vtText(ctx, items[i]!, x + 16, row[1] + size + 1, {
          size,
          color: i === sel ? D.acento : D.tinta,
          max: w - 32,
        })
      }
    })
  })
  return rows
}

/** A panel or a dialog with its title and a cross; `paint` gets the room under them. Returns the cross. */
export function vtPanel(ctx: Ctx, [x, y, w, h]: Rect, title: string, a: number, paint: Painter): Rect {
  layer(ctx, a, () => {
    vtBox(ctx, x, y, w, h, { fill: D.lcd, stroke: D.linea, lw: 1, sombra: 16 })
    vtText(ctx, title, x + 16, y + 24, { size: 18, w: 600, color: D.tinta, max: w - 64 })
    vtIcon(ctx, 'x', x + w - 24, y + 23, 18, D.tinta2)
    vtLine(ctx, x, y + 45, x + w, y + 45, { color: D.linea })
    clipped(ctx, [x, y + 46, w, h - 46], () => paint(ctx, [x + 16, y + 58, w - 32, h - 72]))
  })
  return [x + w - 38, y + 9, 28, 28]
}

/** Boxes side by side, each `padding` sizes wider than its label. */
export function rowOf(
  ctx: Ctx,
  x: number,
  y: number,
  labels: readonly string[],
  size: number,
  padding: number,
  gap: number,
): Rect[] {
  let left = x
  return labels.map((label) => {
    const w = vtMeasure(ctx, label, size) + padding * size
    left += w + gap
    return [left - w - gap, y - 0.9 * size, w, 1.8 * size]
  })
}
