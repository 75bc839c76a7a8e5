/*
 * Paints the bar along the top of the device's screen and returns where its parts are. The fixed
 * parts are placed first, from the right edge inwards, through one shared cursor; the app's name
 * and the modifier marks then share what is left. Nearly all measures follow from the bar's
 * height, so it scales with the device.
 */
import type { Ctx, Rect } from '../canvas.ts'
import { vtIcon } from '../icons.ts'
import { DEVICE_COLORS as D } from '../palette.ts'
import { vtBox, vtDot } from '../shapes.ts'
import { vtText } from '../text.ts'

/**
 * The order sets each name's place on the switch, and its index is the knob's position.
 */
const ANGLES = ['RAD', 'DEG', 'GRA'] as const

export interface StatusBarOptions {
  /** The name of the open app: "Inicio". */
  app?: string
  /** Shown where the bar is wide enough. */
  hora?: string
  cas?: 'idle' | 'cargando' | 'listo'
  angulo?: (typeof ANGLES)[number]
  /** Where the knob is while it slides: 0 is RAD, 2 is GRA. */
  anguloP?: number
  shiftOn?: boolean
  alphaOn?: boolean
}

/** Where the app's name, the angle switch, the super keyboard's button, the CAS light and the clock are. */
export type StatusBarHitMap = Record<'pestana' | 'angulo' | 'skb' | 'cas' | 'hora', Rect>

export function vtStatusBar(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  options: StatusBarOptions = {},
): StatusBarHitMap {
  // A given `anguloP` wins over `angulo`, which only supplies its default.
  const {
    app = 'Inicio',
    hora = '17:51',
    cas = 'listo',
    angulo = 'RAD',
    anguloP = ANGLES.indexOf(angulo),
  } = options
  const size = 0.42 * h
  const middle = y + 0.52 * h
  const look = { size, color: D.barraTinta }
  vtBox(ctx, x, y, w, h, { r: 0, fill: D.barra })

  let right = x + w - 0.7 * size
  /** Takes the next place from the right. */
  const take = (width: number): Rect => {
    // Moves the shared cursor, so the order of the calls is the order on screen, and what is drawn
    // after a call can start from `right`.
    right -= width
    return [right, y, width, h]
  }
  // A bar 30 high shows the clock only if it is wider than 390. Otherwise its rectangle has no
  // width and takes no room.
  const clock = take(w > 13 * h ? 3.2 * size : 0)
  if (clock[2]) vtText(ctx, hora, right + clock[2], middle, { ...look, align: 'right' })
  const light = take(2.7 * size)
  vtDot(ctx, right + 0.3 * size, y + h / 2, 0.26 * size, {
    fill: { idle: D.tinta2, cargando: D.aviso, listo: D.bueno }[cas],
  })
  vtText(ctx, 'CAS', right + 0.85 * size, middle, { ...look, size: 0.92 * size })
  const skb = take(2.6 * size)
  vtIcon(ctx, 'keyboard', right + 1.3 * size, y + h / 2, 1.3 * size, D.barraTinta, { w: 1.8 })

  const segment = 2.7 * size
  const angles = take(3 * segment)
  vtBox(ctx, right, y + 0.14 * h, 3 * segment, 0.72 * h, { r: 0.2 * h, stroke: D.linea, lw: 0.03 * h })
  vtBox(ctx, right + anguloP * segment, y + 0.14 * h, segment, 0.72 * h, {
    r: 0.2 * h,
    fill: D.pestana,
    stroke: D.linea,
    lw: 0.03 * h,
  })
  for (const [i, name] of ANGLES.entries()) {
    // Halfway between two names, at 0.5 for one, neither counts as chosen.
    const chosen = Math.abs(anguloP - i) < 0.5
    const ink = { color: chosen ? D.barraTinta : D.tinta2, w: chosen ? 700 : 500 }
    vtText(ctx, name, right + (i + 0.5) * segment, middle, { size: 0.84 * size, align: 'center', ...ink })
  }

  const marks = [...(options.shiftOn ? [['⇧', D.shift]] : []), ...(options.alphaOn ? [['α', D.alpha]] : [])]
  // Space for the marks is set aside before the name is drawn: with size 10, 200 free and two
  // marks, the name gets 154.
  const room = Math.max(size, right - x - (1.2 + 1.7 * marks.length) * size)
  const nameWidth = Math.min(room, vtText(ctx, app, x + 0.7 * size, middle, { ...look, w: 600, max: room }))
  for (const [i, [sign, fill]] of marks.entries()) {
    const left = x + nameWidth + (1.1 + 1.7 * i) * size
    vtBox(ctx, left, y + 0.2 * h, 1.5 * size, 0.6 * h, { r: 0.15 * h, fill })
    vtText(ctx, sign!, left + 0.75 * size, middle, { size, w: 700, align: 'center', color: D.cuerpo2 })
  }
  return { pestana: [x, y, nameWidth + 1.4 * size, h], angulo: angles, skb, cas: light, hora: clock }
}
