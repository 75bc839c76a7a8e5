import { type Ctx, clipped, grown, layer, type Rect, vtLerpRect } from '../../kit/canvas.ts'
import { vtBrandStrip } from '../../kit/device/handheld.ts'
import { vtKeypad, vtKeyStrip } from '../../kit/device/keys.ts'
import { vtStatusBar } from '../../kit/device/status-bar.ts'
import { vtGraph, vtPlot } from '../../kit/figures/graph.ts'
import { CREDITO, DEVICE_COLORS as D } from '../../kit/palette.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type StepState, vtClamp } from '../../kit/timing.ts'

const DESKTOP = {
  brand: [0.67, 0.015, 0.32, 0.1],
  screen: [0.012, 0.025, 0.655, 0.95],
  keys: [0.68, 0.13, 0.305, 0.8],
} as const
/** Where the brand strip, the screen and the keys stand, as fractions of the body. */
const LAYOUTS = {
  upright: {
    kp: 'full',
    brand: [0.02, 0, 0.96, 0.07],
    screen: [0.025, 0.07, 0.95, 0.395],
    keys: [0.035, 0.475, 0.93, 0.48],
  },
  wide: { kp: 'full', ...DESKTOP },
  compact: { kp: 'compact', ...DESKTOP },
  hidden: {
    kp: 'off',
    brand: [0.005, 0.005, 0.985, 0.1],
    screen: [0.012, 0.11, 0.976, 0.75],
    keys: [0.012, 0.88, 0.976, 0.09],
  },
} as const satisfies Record<string, { kp: string; brand: Rect; screen: Rect; keys: Rect }>

export type Layout = keyof typeof LAYOUTS

export interface ThemedDeviceOptions {
  /** With the buttons that a phone has. */
  celular?: boolean
  /** The touch keyboard rises under the strip of keys as this goes to 1. */
  touch?: number
}

/** The device on its way from one layout to another, with two curves on its screen. Returns where its parts are. */
export function drawThemedDevice(
  ctx: Ctx,
  body: Rect,
  layout: StepState<Layout>,
  { celular = false, touch = 0 }: ThemedDeviceOptions = {},
) {
  const [x, y, w, h] = body
  const [from, to] = [LAYOUTS[layout.prev], LAYOUTS[layout.v]]
  const place = (part: 'brand' | 'screen' | 'keys', up = 0, shorter = 0): Rect => {
    const [left, top, width, height] = vtLerpRect(from[part], to[part], layout.p)
    return [x + left * w, y + top * h - up, width * w, height * h - shorter]
  }
  const risen = 0.36 * h * touch
  const [screen, keys] = [place('screen', 0, risen), place('keys', risen)]

  vtBox(ctx, ...body, { r: 16, grad: [D.cuerpo, D.cuerpo2], stroke: D.borde, lw: 1 })
  const buttons = vtBrandStrip(ctx, place('brand'), { celular, kp: to.kp })
  const drawKeys = (kp: typeof to.kp) => {
    if (kp === 'off') return vtKeyStrip(ctx, keys)
    vtKeypad(ctx, keys, { kp })
    const credit = { size: 0.031 * keys[2], color: D.tintaCuerpo, align: 'center', a: 0.75 } as const
    vtText(ctx, CREDITO, keys[0] + keys[2] / 2, (keys[1] + keys[3] + y + h) / 2, credit)
  }
  const changed = from.kp === to.kp ? 1 : layout.p
  layer(ctx, 1 - changed, () => drawKeys(from.kp))
  layer(ctx, changed, () => drawKeys(to.kp))
  drawGraphScreen(ctx, screen)
  if (touch) clipped(ctx, body, () => drawTouchKeyboard(ctx, [keys[0], y + h - risen - 4, keys[2], 0.36 * h]))
  return { buttons, screen, keys }
}

function drawGraphScreen(ctx: Ctx, rect: Rect) {
  const [x, y, w, h] = grown(rect, -4)
  const bar = vtClamp(0.06 * w, 18, 28)
  const [across, up] = [w, h - bar].map((side) => side / (2 * vtClamp(w / 12, 24, 48))) as [number, number]
  vtBox(ctx, ...rect, { r: 9, fill: D.bisel })
  vtStatusBar(ctx, x, y, w, bar, { app: 'Gráficas 2D' })
  const view = { xmin: -across, xmax: across, ymin: -up, ymax: up, sinNumeros: true, targetPx: 50 }
  const graph = vtGraph(ctx, [x, y + bar, w, h - bar], view)
  vtPlot(ctx, graph, Math.sin, 1, { color: D.curvas[0], w: 2.5, n: 120 })
  vtPlot(ctx, graph, (x) => (x * x) / 4 - 2, 1, { color: D.curvas[1], w: 2.5, n: 120 })
}

const TOUCH_TABS = ['123', '∞≠∈', 'abc', 'αβγ']
/** The first page of the formula editor's own keyboard: in each row, three groups of keys. */
const TOUCH_KEYS = [
  'x n | 7 8 9 ÷ | e i π',
  '< > | 4 5 6 × | □² □ⁿ √□',
  '( ) | 1 2 3 − | ∫ ∀ ⌫',
  '⇧ | 0 . = + | ‹ › ↵',
].map((row) => row.split(' | ').map((group) => group.split(' ')))
/** Where each group begins and how wide it is, in keys; the whole is ten wide. */
const TOUCH_GROUPS = [
  [0, 2],
  [2.5, 4],
  [7, 3],
] as const

function drawTouchKeyboard(ctx: Ctx, [x, y, w, h]: Rect) {
  const [margin, unit, pitch] = [x + 0.14 * w, 0.072 * w, (h - 26) / TOUCH_KEYS.length]
  const look = { size: 16, color: D.tTinta, align: 'center' } as const
  for (const [i, label] of TOUCH_TABS.entries())
    vtText(ctx, label, margin + 24 + 50 * i, y + 12, {
      ...look,
      size: 15,
      color: i ? D.tintaCuerpo : D.shift,
    })
  for (const [row, groups] of TOUCH_KEYS.entries())
    for (const [group, labels] of groups.entries()) {
      const [start, width] = TOUCH_GROUPS[group]!
      const step = (unit * width) / labels.length
      for (const [i, label] of labels.entries()) {
        const [left, top] = [margin + unit * start + i * step, y + 26 + row * pitch]
        vtBox(ctx, left, top, step - 4, pitch - 4, { r: 6, fill: D.tFn })
        vtText(ctx, label, left + step / 2 - 2, top + pitch / 2 - 1, look)
      }
    }
}
