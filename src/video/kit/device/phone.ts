import { type Ctx, clipped, type Faded, layer, type Rect } from '../canvas.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../palette.ts'
import { vtBox, vtDot } from '../shapes.ts'
import { vtEase } from '../timing.ts'

export interface PhoneOptions extends Faded {
  /** Its long side. */
  alto?: number
  /** From upright, 0, to lying, 1. */
  giro?: number
  /** Its centre. */
  cx?: number
  cy?: number
  /** The screen goes dark while the phone turns. */
  contenido?: (ctx: Ctx, screen: Rect, landscape: boolean) => void
}

/** A phone. Returns its screen as an upright rectangle: the lying one from half the turn on. */
export function celular(ctx: Ctx, options: PhoneOptions = {}): Rect {
  const { a = 1, alto: h = 460, giro = 0, cx = 640, cy = 340, contenido } = options
  const w = 0.48 * h
  const turn = vtEase(giro)
  const [short, long] = [0.92 * w, h - 0.08 * w]
  const landscape = turn > 0.5
  const screen: Rect = landscape
    ? [cx - long / 2, cy - short / 2, long, short]
    : [cx - short / 2, cy - long / 2, short, long]
  const turned = (paint: () => void) =>
    layer(ctx, a, () => {
      ctx.translate(cx, cy)
      ctx.rotate((-turn * Math.PI) / 2)
      paint()
    })
  turned(() => {
    vtBox(ctx, -w / 2, -h / 2, w, h, { r: 0.12 * w, fill: D.bisel, stroke: D.metal, lw: 2.2, sombra: 30 })
    vtBox(ctx, -short / 2, -long / 2, short, long, { r: 0.09 * w, fill: D.cuerpo2 })
  })
  if (contenido && turn % 1 === 0) {
    layer(ctx, a, () => clipped(ctx, screen, () => contenido(ctx, screen, landscape), 0.09 * w))
  }
  turned(() => {
    vtDot(ctx, 0, -long / 2 + 0.04 * w, 0.022 * w, { fill: V.negro, stroke: D.camara, lw: 1.2 })
    vtBox(ctx, -0.18 * w, long / 2 - 7, 0.36 * w, 4, { r: 2, fill: 'rgba(255,255,255,.55)' })
  })
  return screen
}
