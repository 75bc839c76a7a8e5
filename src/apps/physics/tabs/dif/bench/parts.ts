import { sourceOf } from '../../../../../domain/physics/diffraction/setup.ts'
import { clamp } from '../../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../../kit/plot/theme-colors.ts'
import { fillGlow, withStops } from '../../../kit/painters/bodies.ts'
import type { Caption } from '../../../kit/painters/captions.ts'
import { drawSegment, type Point } from '../../../kit/painters/lines.ts'
import type { DarkRoom } from '../look.ts'
import type { DiffractionState } from '../settings.ts'

/** In pixels: the axis, the planes of the aperture and of the screen, and the screen's height. */
export const layOut = ({ width, height }: { width: number; height: number }) => ({
  cy: Math.round(0.48 * height),
  xP: Math.round(0.34 * width),
  xS: Math.round(0.8 * width),
  Hs: Math.round(0.66 * height),
})

/** What the painters of the bench share. */
export interface Bench extends DarkRoom, ReturnType<typeof layOut> {
  state: DiffractionState
  /** The colour of the source. */
  light: string
  /** The place on the screen, in mm, at its upper edge. */
  reach: number
  /** The height on the canvas of a place on the screen. */
  Y(mm: number): number
  /** Labels are written last, the earlier ones in the better places. */
  say(text: string, at: Point, color?: string, align?: Caption['align']): void
}

export function drawSource(bench: Bench): void {
  const { ctx, state, light, cy, xP, say } = bench
  const exit = 12 + clamp(0.42 * xP, 50, 96)
  ctx.fillStyle = withStops(
    ctx.createLinearGradient(0, cy - 11, 0, cy + 11),
    [0, 0.6, 0].map((alpha, at) => [at / 2, withAlpha(light, alpha)]),
  )
  ctx.fillRect(exit, cy - 11, xP - exit, 22)
  const isLaser = ['mono', 'dos'].includes(sourceOf(state))
  if (!isLaser) fillGlow(ctx, 26, cy, 26, light)
  drawMetal(bench, isLaser ? 12 : 38, exit, cy, isLaser ? 26 : 22)
  fillGlow(ctx, exit, cy, 9, light)
  if (isLaser) say('LÁSER', [(12 + exit) / 2, cy + 4], bench.palette.tinta)
  else say('lámpara + colimador', [5, cy - 30], undefined, 'left')
}

export function drawMetal(
  { ctx, palette }: Bench,
  from: number,
  to: number,
  middle: number,
  height: number,
): void {
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, middle - height / 2, 0, middle + height / 2), [
    [0, palette.metal],
    [1, palette['metal-2']],
  ])
  ctx.beginPath()
  ctx.roundRect(from, middle - height / 2, to - from, height, 4)
  ctx.fill()
}

/** The plate, with openings of one height at these places. */
export function drawBarrier(
  { ctx, palette, light, xP, cy, Hs }: Bench,
  openings: readonly number[],
  height: number,
): void {
  ctx.fillStyle = palette.metal
  let from = cy - Hs / 2
  for (const y of [...openings, cy + Hs / 2 + height / 2]) {
    ctx.fillRect(xP - 4, from, 8, y - height / 2 - from)
    from = y + height / 2
  }
  for (const y of openings) fillGlow(ctx, xP, y, 8 + height / 2, withAlpha(light, 0.6))
}

export function drawRay(
  { ctx }: Bench,
  from: Point,
  to: Point,
  color: string,
  alpha: number,
  width = 1.1,
): void {
  ctx.save()
  ctx.globalCompositeOperation = 'lighter'
  drawSegment(ctx, from, to, withAlpha(color, 0.2 * alpha), 3.5 * width)
  drawSegment(ctx, from, to, withAlpha(color, alpha), width)
  ctx.restore()
}

/** Light that widens from the aperture to the screen; both sizes are half-heights. */
export function drawWedge({ ctx, light, xP, xS, cy }: Bench, mouth: number, spread: number): void {
  ctx.fillStyle = withStops(ctx.createLinearGradient(xP, 0, xS, 0), [
    [0, withAlpha(light, 0.45)],
    [1, withAlpha(light, 0.12)],
  ])
  ctx.fill(new Path2D(`M${xP} ${cy - mouth}L${xS} ${cy - spread}V${cy + spread}L${xP} ${cy + mouth}Z`))
}

/** The pattern, given as one row of pixels, stood upright. */
export function drawStrip({ ctx, palette, xS, cy, Hs, say }: Bench, pattern: HTMLCanvasElement): void {
  ctx.beginPath()
  ctx.roundRect(xS - 7, cy - Hs / 2 - 2, 14, Hs + 4, 4)
  ctx.fillStyle = palette.hueco
  ctx.fill()
  strokePath(ctx, withAlpha(palette.tinta, 0.35), 1)
  ctx.save()
  ctx.transform(0, -1, 1, 0, xS, cy)
  ctx.drawImage(pattern, -Hs / 2, -5, Hs, 10)
  Object.assign(ctx, { globalCompositeOperation: 'lighter', globalAlpha: 0.25 })
  ctx.drawImage(pattern, -Hs / 2, -9, Hs, 18)
  ctx.restore()
  say('pantalla', [xS, cy + Hs / 2 + 13])
}
