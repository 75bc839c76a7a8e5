import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { drawHaloText } from '../../../../kit/plot/painters/texts.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { shadeColor } from '../tones.ts'
import { drawSegment, type Point, toScreen } from './lines.ts'

/** Colours along a gradient, each with its place from 0 to 1. */
export type Stops = readonly (readonly [place: number, color: string])[]

export function withStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [place, color] of stops) gradient.addColorStop(place, color)
  return gradient
}

/** A disc that looks like a ball lit from the upper left. Its outline stays in the context, to be stroked. */
export function fillLitDisc(ctx: CanvasRenderingContext2D, [x, y]: Point, r: number, stops: Stops): void {
  if (!Number.isFinite(x + y + r)) return void ctx.beginPath()
  ctx.fillStyle = withStops(ctx.createRadialGradient(x - 0.35 * r, y - 0.4 * r, 0.1 * r, x, y, r), stops)
  ctx.beginPath()
  ctx.arc(x, y, r, 0, 2 * Math.PI)
  ctx.fill()
}

/** Drawn at 0.7 of the radius. */
export function drawShadedBall(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  centre: Point,
  radius: number,
  color: string,
  colors: ThemeColors,
): void {
  const r = 0.7 * radius
  labelRoom(ctx)?.mark(toScreen(vp, centre), r)
  ctx.save()
  castShadow(ctx, withAlpha(colors.ink, 0.35), 0.8 * r, 0.25 * r)
  fillLitDisc(ctx, toScreen(vp, centre), r, [
    [0, withAlpha(colors.bg, 0.95)],
    [0.28, color],
    [1, withAlpha(color, 0.75)],
  ])
  ctx.shadowColor = 'transparent'
  strokePath(ctx, withAlpha(colors.ink, 0.45), 1.2)
  ctx.restore()
}

/** The glossy ball of a pendulum. */
export function drawBob(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  centre: Point,
  r: number,
  color: string,
  { opacity = 1 } = {},
): void {
  const [x, y] = toScreen(vp, centre)
  labelRoom(ctx)?.mark([x, y], r)
  ctx.save()
  ctx.globalAlpha *= opacity
  castShadow(ctx, 'rgba(15,23,42,0.32)', 0.9 * r, 0.35 * r)
  fillLitDisc(ctx, [x, y], r, [
    [0, '#fff'],
    [0.22, shadeColor(color, 0.45)],
    [0.65, color],
    [1, shadeColor(color, -0.35)],
  ])
  ctx.shadowColor = 'transparent'
  strokePath(ctx, shadeColor(color, -0.5, 0.6), 1)
  ctx.beginPath()
  ctx.ellipse(x - 0.32 * r, y - 0.42 * r, 0.28 * r, 0.16 * r, -0.6, 0, 2 * Math.PI)
  ctx.fillStyle = 'rgba(255,255,255,0.7)'
  ctx.fill()
  ctx.restore()
}

/** A glossy dot in a soft halo, at a place of the canvas. */
export function drawGlowPoint(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  color: string,
  colors: ThemeColors,
  r = 5,
): void {
  if (!Number.isFinite(x + y)) return
  labelRoom(ctx)?.mark([x, y], r)
  ctx.save()
  fillGlow(ctx, x, y, 2.8 * r, withAlpha(color, 0.28))
  fillLitDisc(ctx, [x, y], r, [
    [0, 'rgba(255,255,255,0.95)'],
    [0.35, color],
  ])
  strokePath(ctx, colors.bg, 1.1)
  ctx.restore()
}

export interface BlockOptions {
  color: string
  /** The theme is dark. */
  oscuro?: boolean
  /** A caption, written where there is room, and its font. */
  texto?: string
  fuente?: string
  /** The y of the floor on which its shadow lies. */
  sombraSuelo?: number
}

/** A rounded block around a place of the canvas. */
export function drawBlock(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  { color, oscuro = false, texto, fuente = '700 12px sans-serif', sombraSuelo }: BlockOptions,
): void {
  const [left, top] = [x - width / 2, y - height / 2]
  const corner = Math.min(7, 0.14 * width, 0.14 * height)
  if (sombraSuelo !== undefined) {
    ctx.save()
    ctx.transform(0.62 * width, 0, 0, 5, x, sombraSuelo)
    fillGlow(ctx, 0, 0, 1, oscuro ? 'rgba(0,0,0,0.5)' : 'rgba(15,23,42,0.28)')
    ctx.restore()
  }

  ctx.save()
  ctx.beginPath()
  ctx.roundRect(left, top, width, height, corner)
  castShadow(ctx, oscuro ? 'rgba(0,0,0,0.55)' : 'rgba(15,23,42,0.25)', 9, 3)
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, top, 0, top + height), [
    [0, shadeColor(color, 0.38)],
    [0.45, color],
    [1, shadeColor(color, -0.32)],
  ])
  ctx.fill()
  ctx.shadowColor = 'transparent'
  ctx.fillStyle = withStops(ctx.createLinearGradient(left, 0, x, 0), [
    [0, 'rgba(255,255,255,0.22)'],
    [1, 'rgba(255,255,255,0)'],
  ])
  ctx.fill()
  strokePath(ctx, shadeColor(color, -0.45), 1.2)
  const edge = top + 1.6
  drawSegment(ctx, [left + corner, edge], [left + width - corner, edge], 'rgba(255,255,255,0.55)', 1.6)

  if (texto && width > 34 && height > 16) {
    ctx.font = fuente
    ctx.textAlign = 'center'
    ctx.textBaseline = 'middle'
    ctx.lineWidth = 3
    ctx.fillStyle = 'rgba(255,255,255,0.96)'
    drawHaloText(ctx, texto, x, y + 0.5, shadeColor(color, -0.5, 0.9))
  }
  ctx.restore()
}

/** A spot of the colour that fades out towards its rim. */
export function fillGlow(ctx: CanvasRenderingContext2D, x: number, y: number, r: number, color: string) {
  ctx.fillStyle = withStops(ctx.createRadialGradient(x, y, 0, x, y, r), [
    [0, color],
    [1, withAlpha(color, 0)],
  ])
  ctx.fillRect(x - r, y - r, 2 * r, 2 * r)
}

function castShadow(ctx: CanvasRenderingContext2D, color: string, blur: number, down: number) {
  ctx.shadowColor = color
  ctx.shadowBlur = blur
  ctx.shadowOffsetY = down
}

/** Its outline stays in the context, to be stroked. */
export function fillDisc(ctx: CanvasRenderingContext2D, [x, y]: Point, r: number, color: string): void {
  ctx.beginPath()
  ctx.arc(x, y, r, 0, 2 * Math.PI)
  ctx.fillStyle = color
  ctx.fill()
}
