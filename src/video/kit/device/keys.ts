/*
 * Draws keys, singly or laid out as a keypad, d-pad or strip, and reports where the laid-out ones
 * landed. Drawing a whole keypad starts by computing rectangles from the key tables, then paints
 * the d-pad, the resting keys and last the pressed one. Single keys, strips and keypads share one
 * painter, which scales its measures from the key's own size, so the same code serves a small
 * handheld and a close-up. A press is a number from 0 to 1 that moves the cap and spreads a ring.
 */
import type { KeyDef } from '../../../shell/keys/model.ts'
import {
  CONTROL_KEYS,
  DPAD_KEYS,
  FUNCTION_KEYS,
  KEY_STRIP,
  MAIN_KEYS,
  SIDE_KEYS,
} from '../../../shell/keys/tables.ts'
import { type Ctx, type Faded, grown, layer, type Rect, vtRectCenter } from '../canvas.ts'
import { vtIcon } from '../icons.ts'
import { DEVICE_COLORS as D, FUENTES, KEY_KIND_COLORS, VIDEO_COLORS as V } from '../palette.ts'
import { vtBox, vtDot, vtPolygon } from '../shapes.ts'
import { stamped } from '../stamp.ts'
import { vtMeasure, vtText } from '../text.ts'
import { vtClamp } from '../timing.ts'
import { vtKeyDef } from './presses.ts'

export interface KeyOptions extends Faded {
  /** How far its press has come: a ring spreads between 0 and 1. */
  prensa?: number
  /** How much the legends of shift and of alpha stand out, from 0 to 1. */
  shift?: number
  alpha?: number
}

/** One key with its legends, as on the real keypad. */
export function vtKey(
  ctx: Ctx,
  key: KeyDef,
  rect: Rect,
  { a = 1, prensa = 0, shift = 0, alpha = 0 }: KeyOptions = {},
): void {
  const [x, top, w, h] = rect
  const q = vtClamp(prensa)
  // Legends, corners and travel scale with this rather than with the height, so a narrow key is
  // not overfilled: 100 by 40 gives 40, but 40 by 40 gives 28.8.
  const unit = Math.min(h, 0.72 * w)
  // The cap is fully down after the first quarter of the press and stays there. Its travel, 0.06,
  // is less than the base's offset of 0.07, so a sliver of the base still shows.
  const y = top + Math.min(1, 4 * q) * 0.06 * unit
  const r = 0.22 * unit
  const isDigit = key.kind === 'num'
  // Only a modifier key can be armed, and only by its own amount: a shift of 1 fills the shift key
  // with its hue and leaves the alpha key as it was.
  const armed = key.modifier && { shift, alpha }[key.modifier] > 0.5
  const hue = key.modifier && D[key.modifier]
  layer(ctx, a, () => {
    vtBox(ctx, x, top + 0.07 * unit, w, h, { r, fill: isDigit ? D.tNumBase : D.tBorde })
    vtBox(ctx, x, y, w, h, { r, fill: armed ? hue : D[KEY_KIND_COLORS[key.kind] ?? 'tSys'] })
    if (q > 0) vtBox(ctx, ...grown([x, y, w, h], 1.5), { r: r + 1.5, stroke: V.oro, lw: 2.2 })

    // The label moves down to clear the shift legend above it. Digits and keys that span rows keep
    // theirs in the centre.
    const middle = y + h / 2 + (key.shift && !isDigit && !key.span ? 0.14 * unit : 0)
    const plainInk = isDigit ? D.tNumTinta : key.kind === 'enter' ? D.igualTinta : D.tTinta
    const ink = armed ? D.cuerpo2 : (hue ?? plainInk)
    drawCap(ctx, key, x + w / 2, middle, (isDigit ? 0.58 : 0.42) * unit, 0.86 * w, ink)

    // The legend that is not called for fades while the other grows: with shift 1 and alpha 0,
    // shift's legend has opacity 1 and alpha's 0.3. With both at 0, neither is dimmed.
    const legend = (text: string, at: number, align: CanvasTextAlign, color: string, emphasis: number) =>
      vtText(ctx, text, at, y + 0.21 * unit, {
        size: 0.25 * unit * (1 + 0.3 * emphasis),
        w: emphasis > 0.5 ? 700 : 500,
        color: armed ? D.cuerpo2 : isDigit ? D.tNumTinta : color,
        align,
        max: 0.86 * w,
        a: 1 - 0.7 * (Math.max(shift, alpha) - emphasis),
      })
    if (key.shift) {
      const isWord = key.kind === 'sys' || key.kind === 'mod'
      legend(key.shift.label, x + (isWord ? 0.5 : 0.09) * w, isWord ? 'center' : 'left', D.shift, shift)
    }
    if (key.alpha) legend(key.alpha.toUpperCase(), x + 0.91 * w, 'right', D.alpha, alpha)
    // The ring's opacity reaches 0 as the press reaches 1, which leaves the lowered cap and its
    // gold frame. The enlarged key relies on this when it passes exactly 1.
    if (q > 0) vtDot(ctx, ...vtRectCenter(rect), w * (0.4 + 0.5 * q), { stroke: V.oro, lw: 2.5, a: 1 - q })
  })
}

/** A key enlarged to the width `size`, on a plate of the device's body. An id that is no key's draws nothing. */
export function vtBigKey(
  ctx: Ctx,
  id: string | undefined,
  x: number,
  y: number,
  size: number,
  options: KeyOptions = {},
): void {
  const key = vtKeyDef(id ?? '')
  if (!key) return
  const rect: Rect = [x, y, size, 0.62 * size]
  vtBox(ctx, ...grown(rect, 0.08 * size), {
    r: 0.2 * size,
    fill: D.cuerpo2,
    stroke: D.borde,
    lw: 1,
    sombra: 14,
    a: options.a,
  })
  // The ring of a press would be as large as a card here: the cap only goes down.
  vtKey(ctx, { ...key, span: undefined }, rect, { ...options, prensa: options.prensa ? 1 : 0 })
}

/** A key of the computer's keyboard, centred on (x, y). Returns its width. */
export function vtPcKey(
  ctx: Ctx,
  label: string,
  x: number,
  y: number,
  a = 1,
  { press = false } = {},
): number {
  const w = Math.max(56, vtMeasure(ctx, label, 19, 600) + 32)
  const top = y - 22 + (press ? 3 : 0)
  // The base stays put while the cap drops by 3, so the edge that shows below the cap goes from 5
  // to 2.
  vtBox(ctx, x - w / 2, y - 17, w, 44, { r: 9, fill: V.negro, a })
  vtBox(ctx, x - w / 2, top, w, 44, {
    r: 9,
    fill: V.panel2,
    stroke: press ? V.oro : V.mut,
    lw: press ? 2.5 : 1.2,
    a,
  })
  vtText(ctx, label, x, top + 23, { size: 19, w: 600, align: 'center', color: press ? V.oro : V.ink, a })
  return w
}

export interface KeypadOptions extends KeyOptions {
  /** The compact one has no function rows. */
  kp?: 'full' | 'compact'
  /** The id of the key that is down. */
  pulsada?: string
}

/** The whole keypad, in any rectangle. Returns where each key is, by its id. */
export function vtKeypad(ctx: Ctx, rect: Rect, options: KeypadOptions = {}): Record<string, Rect> {
  const { a = 1, kp = 'full', pulsada, prensa = 0.5, shift, alpha } = options
  const { places, dpad } = layOutKeypad(rect, kp)
  // The d-pad takes the options whole and applies the opacity itself, so it is drawn outside the
  // layer below; inside, it would be faded twice.
  const hits = vtDpad(ctx, ...dpad, options)
  for (const [key, place] of places) hits[key.id] = place
  layer(ctx, a, () => {
    // The list holds what the painting inside depends on besides the rectangle. The progress of
    // the press is not in it, because the pressed key is left out here and drawn afterwards;
    // anything new that alters a resting key belongs in the list.
    stamped(ctx, ['keypad', kp, pulsada, shift, alpha, D], rect, 6, (ctx, rect) => {
      // The layout is worked out again because this callback has its own context and rectangle,
      // which hide the outer ones.
      for (const [key, place] of layOutKeypad(rect, kp).places)
        if (key.id !== pulsada) vtKey(ctx, key, place, { shift, alpha })
    })
    // The pressed key comes last, so that its ring lies over its neighbours.
    for (const [key, place] of places)
      if (key.id === pulsada) vtKey(ctx, key, place, { shift, alpha, prensa })
  })
  return hits
}

/**
 * Gives each key its rectangle without drawing. Control keys, d-pad and side keys share the top
 * three rows; function rows follow in the full layout, and the digits take the height that is
 * left.
 */
function layOutKeypad([x, y, w, h]: Rect, kp: KeypadOptions['kp']) {
  const gap = Math.min(0.014 * w, 0.016 * h)
  const places = new Map<KeyDef, Rect>()
  const place = (
    keys: readonly KeyDef[],
    columns: number,
    left: number,
    top: number,
    width: number,
    row: number,
  ) => {
    // One gap is added before dividing because the last column needs none after it: a width of 100
    // with a gap of 4 in 2 columns gives keys 48 wide at 0 and 52, ending at 100.
    const step = (width + gap) / columns
    for (const [i, key] of keys.entries()) {
      // A spanning key grows down over the cell below it. Places are counted by index alone, so a
      // key listed for that cell would overlap it.
      const height = (key.span ?? 1) * row - 1.3 * gap
      places.set(key, [left + (i % columns) * step, top + Math.floor(i / columns) * row, step - gap, height])
    }
  }
  const row = (kp === 'full' ? 0.097 : 0.12) * h
  // Three equal blocks with two gaps between them fill the width: 300 with a gap of 3 gives 98
  // each.
  const side = (w + gap) / 3 - gap
  // At a height of 500 the full layout starts its digits at 291 and the compact one at 180, plus
  // half a gap.
  const digitsTop = y + (kp === 'full' ? 6 : 3) * row + 0.5 * gap
  place(CONTROL_KEYS, 2, x, y, side, row)
  place(SIDE_KEYS, 2, x + w - side, y, side, row)
  if (kp === 'full') place(FUNCTION_KEYS, 6, x, y + 3 * row, w, row)
  // The remaining height is split into four rows of five, so a twenty-first key would fall below
  // the rectangle.
  place(MAIN_KEYS, 5, x, digitsTop, w, (y + h - digitsTop) / 4)
  const dpad: Rect = [x + (w - side) / 2, y, side, 3 * row - 1.3 * gap]
  return { places, dpad }
}

/**
 * Unit steps on a canvas whose y grows downwards. The zero step keeps `ok` at the centre, but
 * would collapse an arrowhead to a point, so callers draw that key's label instead.
 */
const DIRECTIONS: Record<string, readonly [number, number]> = {
  up: [0, -1],
  down: [0, 1],
  left: [-1, 0],
  right: [1, 0],
  ok: [0, 0],
}

/** The d-pad, centred in the rectangle. Returns where `up`, `down`, `left`, `right` and `ok` are. */
export function vtDpad(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  { a = 1, pulsada }: KeypadOptions = {},
): Record<string, Rect> {
  const [cx, cy] = vtRectCenter([x, y, w, h])
  const c = Math.min(w, h) / 2
  const hits: Record<string, Rect> = {}
  vtDot(ctx, cx, cy, c, { fill: D.cruceta, stroke: D.anillo, lw: 0.04 * c, a })
  vtDot(ctx, cx, cy, 0.36 * c, { fill: D.tOp, stroke: D.anillo, lw: 0.04 * c, a })
  for (const { id, label } of DPAD_KEYS) {
    const [dx, dy] = DIRECTIONS[id]!
    const [px, py] = [cx + 0.68 * c * dx, cy + 0.68 * c * dy]
    const lit = pulsada === id
    const color = lit ? V.oro : D.tTinta
    if (lit) vtDot(ctx, px, py, 0.3 * c, { fill: 'rgba(242,165,65,.25)', stroke: V.oro, a })
    if (id === 'ok')
      vtText(ctx, label, px, py + 0.02 * c, { size: 0.26 * c, w: 600, align: 'center', color, a })
    else drawArrowhead(ctx, id, px, py, 0.11 * c, color, a)
    // The squares tile the arms without overlapping the middle much: with c = 50, `up` is centred
    // 34 above the centre and reaches from 19 to 49 above it.
    hits[id] = [px - 0.3 * c, py - 0.3 * c, 0.6 * c, 0.6 * c]
  }
  return hits
}

/** The row of basic keys that stands in for a hidden keypad. Returns where each is. */
export function vtKeyStrip(
  ctx: Ctx,
  [x, y, w, h]: Rect,
  { a, pulsada, prensa = 0.5 }: KeypadOptions = {},
): Record<string, Rect> {
  const step = w / KEY_STRIP.length
  const hits: Record<string, Rect> = {}
  for (const [i, { id, label }] of KEY_STRIP.entries()) {
    const rect: Rect = [x + (i + 0.05) * step, y, 0.9 * step, h]
    // `main` can be empty because this definition is only drawn, never pressed.
    const key: KeyDef = { id, label, kind: id === 'enter' ? 'enter' : 'sys', main: {} }
    vtKey(ctx, key, rect, { a, prensa: id === pulsada ? prensa : 0 })
    hits[id] = rect
  }
  return hits
}

/**
 * Ids are tested before labels, and only the plain label at the end is held to `room`.
 */
function drawCap(ctx: Ctx, key: KeyDef, x: number, y: number, size: number, room: number, color: string) {
  if (key.id === 'home') vtIcon(ctx, 'house', x, y, 1.1 * size, color, { w: 2.2 })
  else if (key.id in DIRECTIONS && key.id !== 'ok') drawArrowhead(ctx, key.id, x, y, 0.42 * size, color)
  else if (key.id === 'pow') {
    vtText(ctx, 'x', x - 0.2 * size, y, { size, color, align: 'center' })
    vtBox(ctx, x + 0.16 * size, y - 0.45 * size, 0.36 * size, 0.36 * size, {
      r: 0,
      stroke: color,
      lw: 0.07 * size,
    })
  } else if (/^[xθπe]$/.test(key.label)) {
    vtText(ctx, key.label, x, y, { size: 1.2 * size, w: 400, font: FUENTES.matI, color, align: 'center' })
  } else vtText(ctx, key.label, x, y, { size, color, align: 'center', max: room })
}

/** Drawn, because phones write ◀ and ▶ as coloured pictures. */
function drawArrowhead(ctx: Ctx, direction: string, x: number, y: number, r: number, fill: string, a = 1) {
  const [dx, dy] = DIRECTIONS[direction]!
  // Turns a point given along and across the direction into canvas coordinates. For `right` with r
  // = 10 the tip is 10 to the right, and the two rear corners are 8 to the left, 10 above and
  // below.
  const corner = (ahead: number, aside: number) =>
    [x + r * (ahead * dx - aside * dy), y + r * (ahead * dy + aside * dx)] as const
  vtPolygon(ctx, [corner(1, 0), corner(-0.8, 1), corner(-0.8, -1)], { fill, a })
}
