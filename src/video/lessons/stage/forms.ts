// What the forms and the answers of most apps are made of.
import type { Option } from '../../../kit/frames/options.ts'
import type { Ctx, Rect } from '../../kit/canvas.ts'
import { DEVICE_COLORS as D, withAlpha } from '../../kit/palette.ts'
import { vtPointer } from '../../kit/pointing.ts'
import { chips, drawFormField, vtButton } from '../../kit/screen/controls.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'

/** A choice by the app's own table of it, in pills. */
export function drawChoice<Value extends string>(
  ctx: Ctx,
  x: number,
  y: number,
  { options }: { options: readonly Option<Value>[] },
  chosen: Value,
): void {
  const names = new Map(options)
  chips(ctx, x, y, [...names.values()], names.get(chosen))
}

export const NOTE = { size: 15, color: D.tinta2 } as const

/** A field is typed into, unless it is a drop-down list. */
type Field = readonly [label: string, value: string, x: number, y: number, w: number, kind?: 'list' | 'focus']

export function drawFields(ctx: Ctx, fields: readonly Field[]): void {
  for (const [label, value, x, y, w, kind] of fields)
    drawFormField(ctx, x, y, label, value, w, 1, { mono: kind !== 'list', act: kind === 'focus' })
}

/** Fields of an app's own form, two in a row, with what is written in them or chosen. */
export function drawOwnFields<Key extends string>(
  ctx: Ctx,
  fields: readonly { key: Key; label: string; options?: readonly Option[] }[],
  values: Partial<Record<Key, string>>,
): void {
  for (const [i, { key, label, options }] of fields.entries()) {
    const value = values[key] ?? ''
    const [x, y] = [278 * (i % 2), 4 + 64 * Math.floor(i / 2)]
    drawFields(ctx, [[label, new Map(options).get(value) ?? value, x, y, 260, options && 'list']])
  }
}

/** Text fields side by side from `x`, their labels at `y`. */
export function drawTextFields(
  ctx: Ctx,
  x: number,
  y: number,
  fields: readonly (readonly [label: string, value: string, width: number])[],
): void {
  let left = x
  for (const [label, value, width] of fields) {
    drawFields(ctx, [[label, value, left, y, width]])
    left += width + 10
  }
}

/** A button, and the pointer that comes to press it at that fraction of the beat. */
export function drawPressButton(
  ctx: Ctx,
  t: SceneTime,
  text: string,
  x: number,
  y: number,
  [beat, frac]: readonly [number, number],
  primario = true,
): void {
  const tap = t.tap(beat, frac)
  const [, , w, h] = vtButton(ctx, text, x, y, { primario, press: tap >= 0 && tap < 0.6 })
  const away = 40 * (1 - t.ramp(beat, frac - 0.07, frac))
  vtPointer(ctx, x + 0.7 * w + away, y + 0.6 * h + away, tap, t.span(beat, frac - 0.05, frac + 0.08))
}

/** The plate of a result, with its title. */
export function drawResultPlate(ctx: Ctx, [x, y, w, h]: Rect, title: string): void {
  vtBox(ctx, x, y, w, h, { r: 10, fill: D.lcd2 })
  vtText(ctx, title, x + 16, y + 22, { size: 16, w: 600, color: D.tinta })
}

/** A sentence on a green plate, as high as its lines need. */
export function drawVerdict(ctx: Ctx, text: string, x: number, top: number, w: number, a = 1): void {
  const write = (a: number) =>
    vtTextBlock(ctx, text, x + 14, top + 18, w - 24, { size: 15, color: D.tinta, a })
  const height = write(0) + 14
  vtBox(ctx, x, top, w, height, { r: 7, fill: withAlpha(D.bueno, 0.12), a })
  vtBox(ctx, x, top, 4, height, { r: 2, fill: D.bueno, a })
  write(a)
}
