import { clamp } from '../../../../engines/numeric/clamp.ts'
import { labelRoom, writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { drawHaloText, plotFont } from '../../../../kit/plot/painters/texts.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { type Stops, withStops } from '../painters/bodies.ts'
import type { Point } from '../painters/lines.ts'
import { isDarkTheme } from '../tones.ts'

export type Fill = string | CanvasGradient

export interface Lettering {
  size?: number
  weight?: number
  color?: string
  align?: 'left' | 'center' | 'right'
  mono?: boolean
  /** The letters shrink to keep within so many pixels. */
  max?: number
  /** Left out where it would lie on another text: on a low stage the letters are large for the scene. */
  minor?: boolean
}

/** Draws one frame of a scene of W × H pixels. Texts are centred on their y, and tags keep clear of all other texts. */
export class Pen {
  readonly dark: boolean

  constructor(
    readonly ctx: CanvasRenderingContext2D,
    readonly colors: ThemeColors,
    readonly W: number,
    readonly H: number,
    /** The seconds for which the scene has run. */
    readonly time: number,
  ) {
    this.dark = isDarkTheme(colors)
  }

  ink(alpha: number): string {
    return withAlpha(this.colors.ink, alpha)
  }

  /** The theme's colour `--plot-n`. */
  series(n: 1 | 2 | 3 | 4, alpha = 1): string {
    return withAlpha(this.colors.series[n - 1]!, alpha)
  }

  gradient(x0: number, y0: number, x1: number, y1: number, stops: Stops): CanvasGradient {
    return withStops(this.ctx.createLinearGradient(x0, y0, x1, y1), stops)
  }

  line(points: readonly Point[], color: string, width = 1, dash?: number[]): void {
    this.trace(points)
    strokePath(this.ctx, color, width, dash)
  }

  /** Strokes given as x0, y0, x1, y1. */
  segment(ends: readonly [number, number, number, number], color: string, width = 1, dash?: number[]): void {
    this.line([ends.slice(0, 2), ends.slice(2)] as [number, number][], color, width, dash)
  }

  shape(points: readonly Point[], fill: Fill | null, stroke?: string, width = 1): void {
    this.trace(points)
    this.ctx.closePath()
    this.finish(fill, stroke, width)
  }

  box([x, y, w, h]: Box, fill: Fill | null, radius = 0, stroke?: string, width = 1): void {
    this.ctx.beginPath()
    this.ctx.roundRect(x, y, w, h, radius)
    this.finish(fill, stroke, width)
  }

  disc(x: number, y: number, r: number, fill: Fill | null, stroke?: string, width = 1): void {
    this.ctx.beginPath()
    this.ctx.arc(x, y, r, 0, 2 * Math.PI)
    this.finish(fill, stroke, width)
  }

  oval(x: number, y: number, rx: number, ry: number, fill: Fill): void {
    this.ctx.beginPath()
    this.ctx.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI)
    this.finish(fill)
  }

  inside(outline: readonly Point[], draw: () => void): void {
    this.ctx.save()
    this.trace(outline)
    this.ctx.clip()
    draw()
    this.ctx.restore()
  }

  shadowed(draw: () => void): void {
    this.ctx.save()
    Object.assign(this.ctx, { shadowColor: 'rgba(0,0,0,0.28)', shadowBlur: 5, shadowOffsetY: 2 })
    draw()
    this.ctx.restore()
  }

  /** Writes at once and in its very place, or so near that no letter is cut by the edge above or below it. */
  text(text: string, x: number, y: number, style: Lettering = {}): void {
    const { ctx, colors, H } = this
    const { size = 11, weight = 600, align = 'left', color = colors.ink, mono, max = Infinity, minor } = style
    const side = { left: 1, center: 0, right: -1 }[align]
    const font = (px: number) => plotFont(colors, px, weight, mono ? colors.mono : colors.font)
    Object.assign(ctx, { font: font(size), textAlign: 'left', textBaseline: 'middle' })
    const wanted = ctx.measureText(text).width
    const fitted = wanted > max ? Math.floor((2 * size * max) / wanted) / 2 : size
    if (fitted < size) ctx.font = font(fitted)
    if (minor) {
      const place = { at: [x, y], side: [side, 0], gap: 0, reach: 0 } as const
      writeLabel(ctx, { text, ...place, size: fitted, weight, color, mono })
      return
    }
    const [w, h] = [(wanted * fitted) / size, fitted * colors.textScale]
    const [left, top] = [x + ((side - 1) * w) / 2, y > 0 && y < H ? clamp(y - h / 2, 0, H - h) : y - h / 2]
    labelRoom(ctx)?.occupy({ left, top, right: left + w, bottom: top + h })
    ctx.lineWidth = 3
    ctx.fillStyle = color
    drawHaloText(ctx, text, left, top + h / 2, colors.bg)
  }

  /** A text on a plate, in the nearest free place. */
  tag(text: string, x: number, y: number, { align = 'left', ...style }: Lettering = {}): void {
    const side = { left: 1, center: 0, right: -1 }[align]
    const look = { size: 10.5, weight: 700, plate: true, ...style }
    writeLabel(this.ctx, { text, at: [x, y], side: [side, 0], gap: 0, reach: 70, ...look })
  }

  /** No tag will cover this. */
  reserve([left, top, width, height]: Box): void {
    labelRoom(this.ctx)?.keep({ left, top, right: left + width, bottom: top + height })
  }

  private trace(points: readonly Point[]) {
    this.ctx.beginPath()
    for (const [x, y] of points) this.ctx.lineTo(x, y)
  }

  private finish(fill: Fill | null, stroke?: string, width = 1) {
    if (fill) {
      this.ctx.fillStyle = fill
      this.ctx.fill()
    }
    if (stroke) strokePath(this.ctx, stroke, width)
  }
}

export type Box = readonly [x: number, y: number, width: number, height: number]

export const white = (alpha: number) => `rgba(255,255,255,${alpha})`

/** The points of a curve whose parameter goes from 0 to 1 in so many steps. */
export const sample = (steps: number, at: (s: number, index: number) => Point): Point[] =>
  Array.from({ length: steps + 1 }, (_, index) => at(index / steps, index))

/** A line through x0, y0, x1, y1, … */
export const polyline = (...coordinates: number[]): Point[] =>
  Array.from({ length: coordinates.length / 2 }, (_, i) => [coordinates[2 * i]!, coordinates[2 * i + 1]!])

/** A line of upright and level strokes in turn. Of each corner after the first it takes only what is new: its y, or its x. */
export function squareLine(left: number, top: number, ...turns: number[]): Point[] {
  const corners: Point[] = [[left, top]]
  for (const [at, turn] of turns.entries()) {
    const [x, y] = corners[at]!
    corners.push(at % 2 ? [turn, y] : [x, turn])
  }
  return corners
}
