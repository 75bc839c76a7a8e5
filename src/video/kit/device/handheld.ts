import { type Ctx, clipped, layer, type Painter, type Rect, vtRectCenter } from '../canvas.ts'
import { type IconName, vtIcon } from '../icons.ts'
import { CREDITO, DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../palette.ts'
import { vtBox } from '../shapes.ts'
import { stamped } from '../stamp.ts'
import { vtText } from '../text.ts'
import { vtClamp, vtEase } from '../timing.ts'
import { type KeypadOptions, vtKeypad, vtKeyStrip } from './keys.ts'
import { type StatusBarHitMap, type StatusBarOptions, vtStatusBar } from './status-bar.ts'

/** The buttons on the body, by their icons: theme, manual, video, settings, keypad, layout or phone keyboard, full screen. */
export const DEVICE_BUTTONS = {
  desktop: ['palette', 'book-open', 'film', 'settings', 'keypad-full', 'monitor', 'maximize'],
  phone: ['palette', 'book-open', 'film', 'settings', 'keypad-full', 'keyboard-off', 'maximize'],
} as const satisfies Record<string, IconName[]>

export type DeviceButton = (typeof DEVICE_BUTTONS)[keyof typeof DEVICE_BUTTONS][number]

export interface DeviceOptions extends StatusBarOptions, Omit<KeypadOptions, 'kp'> {
  x?: number
  y?: number
  /** Its height; it is half as wide. */
  alto?: number
  kp?: 'full' | 'compact' | 'off'
  /** With the buttons that a phone has. */
  celular?: boolean
  botonResaltado?: DeviceButton
  /** Paints the screen under the status bar; `vtScaledView` shrinks a whole window into it. */
  pantalla?: Painter
  sinCredito?: boolean
}

/** Where the parts of a device are, to point at them. */
export interface DeviceHitMap {
  cuerpo: Rect
  marca: Rect
  botones: Partial<Record<DeviceButton, Rect>>
  estado: StatusBarHitMap
  lcd: Rect
  /** By the keys' ids, with `up down left right ok`. */
  teclas: Record<string, Rect>
}

/** The handheld. Spread `pressing(key)` into its options to show a press. The map is whole even at opacity 0. */
export function vtDevice(ctx: Ctx, options: DeviceOptions = {}): DeviceHitMap {
  const { x = 70, y = 130, alto = 455, a = 1 } = options
  const body: Rect = [x, y, alto / 2, alto]
  ctx.save()
  ctx.globalAlpha *= vtClamp(a)
  drawBody(ctx, body)
  const hits = vtDeviceFace(ctx, body, { ...options, a: 1 })
  ctx.restore()
  return hits
}

/** All that is on the handheld's body, in any upright rectangle: a phone's screen, for one. */
export function vtDeviceFace(ctx: Ctx, cuerpo: Rect, options: DeviceOptions = {}): DeviceHitMap {
  const [x, y, w, h] = cuerpo
  const { kp = 'full', pantalla, sinCredito } = options
  const marca: Rect = [x + 0.02 * w, y, 0.96 * w, 0.07 * h]
  const botones = vtBrandStrip(ctx, marca, options)

  const bottom = y + { full: 0.465, compact: 0.555, off: 0.9 }[kp] * h
  const [inset, bar] = [0.018 * w, 0.044 * h]
  const [left, top, width] = [x + 0.025 * w + inset, y + 0.07 * h + inset, 0.95 * w - 2 * inset]
  const lcd: Rect = [left, top + bar, width, bottom - inset - top - bar]
  vtBox(ctx, x + 0.025 * w, y + 0.07 * h, 0.95 * w, bottom - y - 0.07 * h, { r: 0.04 * w, fill: D.bisel })
  const estado = vtStatusBar(ctx, left, top, width, bar, options)
  vtBox(ctx, ...lcd, { r: 0, fill: D.lcd })
  if (pantalla) clipped(ctx, lcd, () => pantalla(ctx, lcd))

  const keys: Rect = [x + 0.035 * w, bottom + 0.01 * h, 0.93 * w, y + 0.955 * h - bottom]
  const teclas =
    kp === 'off'
      ? vtKeyStrip(ctx, keys, { ...options, kp: undefined })
      : vtKeypad(ctx, keys, { ...options, kp })
  if (!sinCredito) {
    const size = Math.max(5, 0.0135 * h)
    vtText(ctx, CREDITO, x + w / 2, y + 0.982 * h, { size, color: D.tintaCuerpo, align: 'center', a: 0.75 })
  }
  return { cuerpo, marca, botones, estado, lcd, teclas }
}

/** The name and the buttons along the top of the body. Returns where the buttons are. */
export function vtBrandStrip(
  ctx: Ctx,
  [x, y, w, h]: Rect,
  { celular, botonResaltado, kp = 'full' }: DeviceOptions = {},
): DeviceHitMap['botones'] {
  const buttons = DEVICE_BUTTONS[celular ? 'phone' : 'desktop']
  const slot = Math.min((0.7 * w) / buttons.length, h)
  vtText(ctx, 'Tavelo', x + 0.04 * w, y + 0.54 * h, { size: 0.38 * h, w: 600, color: D.tintaCuerpo })
  const hits: DeviceHitMap['botones'] = {}
  for (const [i, name] of buttons.entries()) {
    const rect: Rect = [x + 0.99 * w - (buttons.length - i) * slot, y + 0.17 * h, slot, 0.7 * h]
    if (name === botonResaltado)
      vtBox(ctx, ...rect, { r: 0.18 * h, fill: 'rgba(242,165,65,.25)', stroke: V.oro, lw: 1.5 })
    vtIcon(
      ctx,
      name === 'keypad-full' ? `keypad-${kp}` : name,
      ...vtRectCenter(rect),
      0.38 * h,
      D.tintaCuerpo,
      { w: 1.8 },
    )
    hits[name] = rect
  }
  return hits
}

/** The top of the body close up, 800 wide, with the model's name too and one button lit. Returns where each is. */
export function drawBodyStrip(ctx: Ctx, rect: Rect, lit?: DeviceButton) {
  const [x, y, , h] = rect
  vtBox(ctx, ...rect, { r: 0.26 * h, grad: [D.cuerpo, D.cuerpo2], stroke: D.borde, lw: 1.5 })
  const buttons = vtBrandStrip(ctx, [x, y + h / 2 - 32, 790, 64], { botonResaltado: lit })
  const look = { size: 20, font: FUENTES.mono, color: D.tintaCuerpo, a: 0.75 }
  const model: Rect = [x + 140, y, vtText(ctx, 'CAS · Ω‑7', x + 140, y + h / 2 + 3, look), h]
  return { name: [x + 32, y, 74, h] as Rect, model, buttons }
}

/** Brand strip, screen, control keys, function rows and digits, as fractions of the height. */
const BANDS = [0, 0.07, 0.47, 0.616, 0.762, 1.01]

/** The handheld putting itself together, band by band, as `q` goes to 1. */
export function vtDeviceAssembly(ctx: Ctx, options: DeviceOptions, q: number): void {
  const { x = 70, y = 130, alto = 455, a = 1 } = options
  const body: Rect = [x, y, alto / 2, alto]
  const face = () => vtDeviceFace(ctx, body, { ...options, a: 1 })
  const progress = BANDS.slice(1).map((_, band) => vtClamp((q - 0.12 - 0.14 * band) / 0.3))
  const between = (from: number, to: number): Rect => [
    x - 4,
    y + from * alto,
    alto / 2 + 8,
    (to - from) * alto,
  ]
  layer(ctx, a, () => {
    layer(ctx, q / 0.18, () => drawBody(ctx, body))
    const landed = progress.filter((done) => done === 1).length
    if (landed) clipped(ctx, between(0, BANDS[landed]!), face)
    for (const [band, done] of progress.entries()) {
      layer(ctx, done < 1 ? 3 * done : 0, () => {
        ctx.translate(0, -70 * (1 - vtEase(done)))
        clipped(ctx, between(BANDS[band]!, BANDS[band + 1]!), face)
      })
    }
  })
}

function drawBody(ctx: Ctx, body: Rect) {
  const look = { r: 0.07 * body[2], grad: [D.cuerpo, D.cuerpo2], stroke: D.borde, lw: 1, sombra: 30 } as const
  stamped(ctx, ['body', look], body, 55, (ctx, rect) => vtBox(ctx, ...rect, look))
}
