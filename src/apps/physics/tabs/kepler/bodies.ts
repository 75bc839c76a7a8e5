/*
 * Paints the bodies in screen pixels from a position in orbit units, with the Sun at the origin.
 * The direction to the Sun comes from the position alone, so light, rim and tail follow the body
 * round. A comet is its tail with an ordinary planet disc on top.
 */
import type { KeplerBody } from '../../../../domain/physics/mechanics/solar-system.ts'
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { fillGlow, withStops } from '../../kit/painters/bodies.ts'
import { type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { shadeColor } from '../../kit/tones.ts'
import { NIGHT } from './sky.ts'

/** Without a body, the colour of an orbit that the user has made. */
export const bodyColor = (body?: KeplerBody): string => BODY_COLORS[body?.id ?? ''] ?? '#6fd3ff'

/** A disc of radius r, lit by the Sun. */
export function drawPlanet({ ctx, vp }: Sheet, body: KeplerBody | undefined, pos: Point, r: number): void {
  const color = bodyColor(body)
  // The Sun lies along (-x, -y), and the canvas y axis points down, so only x changes sign. A body
  // at [1, 0] gets the angle π, to the left.
  const sunward = Math.atan2(pos[1], -pos[0])
  const [x, y] = toScreen(vp, pos)
  labelRoom(ctx)?.mark([x, y], r)
  const halfRing = (from: number) => {
    if (!body?.anillos) return
    ctx.beginPath()
    ctx.ellipse(x, y, 2.2 * r, 0.72 * r, -0.38, from, from + Math.PI)
    strokePath(ctx, withAlpha(color, 0.75), 0.3 * r)
  }
  // The upper half of the ring goes under the disc and the lower half, drawn last, over it, so the
  // ring seems to pass behind.
  halfRing(Math.PI)
  // The light's centre is 0.45r towards the Sun, so a gradient of 1.45r ends exactly at the far
  // edge of the disc.
  const lit: Point = [x + 0.45 * r * Math.cos(sunward), y + 0.45 * r * Math.sin(sunward)]
  ctx.fillStyle = withStops(ctx.createRadialGradient(...lit, 0, ...lit, 1.45 * r), [
    [0, shadeColor(color, 0.5)],
    [0.45, color],
    [1, shadeColor(color, -0.75)],
  ])
  ctx.beginPath()
  ctx.arc(x, y, r, 0, 2 * Math.PI)
  ctx.fill()
  ctx.beginPath()
  ctx.arc(x, y, r, sunward - 1.15, sunward + 1.15)
  strokePath(ctx, withAlpha(NIGHT.sunMid, 0.6), 1)
  halfRing(0)
}

/** Its tail points away from the Sun, and is longest at the perihelion. */
export function drawComet(sheet: Sheet, body: KeplerBody, pos: Point): void {
  const { ctx, vp } = sheet
  // The fraction is perihelion distance over present distance. With e = 0.5 the tail is 128 px at
  // the perihelion and about 55 px at the aphelion, where the fraction is 1/3.
  const length = 18 + (110 * body.a * (1 - body.e)) / Math.hypot(...pos)
  ctx.save()
  ctx.globalCompositeOperation = 'lighter'
  ctx.translate(...toScreen(vp, pos))
  ctx.rotate(Math.atan2(-pos[1], pos[0]))
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, 0, length, 0), [
    [0, withAlpha(NIGHT.tail, 0.7)],
    [1, withAlpha(NIGHT.tail, 0)],
  ])
  ctx.beginPath()
  ctx.moveTo(0, -3)
  ctx.lineTo(length, -4 - 0.1 * length)
  ctx.lineTo(length, 4 + 0.1 * length)
  ctx.lineTo(0, 3)
  ctx.fill()
  fillGlow(ctx, 0, 0, 14, withAlpha(NIGHT.tail, 0.6))
  ctx.restore()
  // Comes after restore, because drawPlanet works out its own screen position and must not inherit
  // the shift, the turn or the additive blending.
  drawPlanet(sheet, body, pos, 4.5)
}

const BODY_COLORS: Record<string, string> = {
  mercurio: '#b5aca3',
  venus: '#e8c57e',
  tierra: '#54a0ff',
  marte: '#f0744a',
  jupiter: '#dba577',
  saturno: '#e3cf8d',
  urano: '#7fdbe3',
  neptuno: '#7188ff',
  pluton: '#c7a9a0',
  halley: '#a6d8f5',
  encke: '#8fe0b0',
}
