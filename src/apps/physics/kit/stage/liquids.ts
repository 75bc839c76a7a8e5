import { clamp } from '../../../../engines/numeric/clamp.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Point } from '../painters/lines.ts'
import { type Box, type Pen, sample, squareLine, white } from './pen.ts'

/** The light and the deep tone of each fluid. */
export const LIQUID_TONES = {
  agua: ['#7cc8f5', '#1f78c8'],
  mar: ['#6fd3d0', '#12789a'],
  aceite: ['#ecd75e', '#a88f14'],
  alcohol: ['#f3bfd8', '#c8679b'],
  glicerina: ['#f7cf9e', '#d2863a'],
  hg: ['#c9ced8', '#666e7e'],
  aire: ['#e6eef6', '#a9bdd2'],
} as const

export type LiquidId = keyof typeof LIQUID_TONES

/** A body of liquid, with ripples when it is large. Mercury is chrome, and opaque; `lying` turns its gleam. */
export function fillLiquid(pen: Pen, id: LiquidId, box: Box, { alpha = opacity(pen), lying = false } = {}) {
  const [x, top, w, h] = box
  if (w < 0.5 || h < 0.5) return
  const [light, deep] = LIQUID_TONES[id]
  if (id === 'hg') {
    const chrome = pen.gradient(x, top, lying ? x : x + w, lying ? top + h : top, [
      [0, deep],
      [0.18, light],
      [0.32, '#f6f8fc'],
      [0.5, '#969eac'],
      [0.78, light],
      [1, deep],
    ])
    return pen.box(box, chrome)
  }
  const depth = pen.gradient(0, top, 0, top + h, [
    [0, withAlpha(light, alpha)],
    [1, withAlpha(deep, alpha)],
  ])
  const sheen = pen.gradient(x, 0, x + w, 0, [
    [0, 'rgba(0,0,0,0.12)'],
    [0.25, white(0.1)],
    [0.6, white(0)],
    [1, 'rgba(0,0,0,0.14)'],
  ])
  pen.box(box, depth)
  pen.box(box, sheen)
  if (w <= 24 || h <= 24) return
  for (let row = 0; row < 4; row++) {
    const y = top + Math.max(3, 0.15 * (row + 0.5) * h)
    const ripple = sample(12, (s, i) => [x + w * s, y + 3 * Math.sin(1.3 * pen.time + 0.9 * i + 1.7 * row)])
    pen.line(ripple, white(0.13), 1.2)
  }
}

/** The surface in a tube, with its middle at the level. It climbs the walls; mercury, which does not wet them, drops. */
export function meniscus(id: LiquidId, x: number, width: number, level: number): Point[] {
  const rise = Math.min(4.5, 0.14 * width) * (id === 'hg' ? -1 : 1)
  return sample(8, (s) => [x + width * s, level - rise * (2 * s - 1) ** 2])
}

/** Liquid in an upright tube, under its meniscus. */
export function drawLiquidColumn(pen: Pen, id: LiquidId, [x, level, w, h]: Box): void {
  const surface = meniscus(id, x, w, level)
  pen.inside([...surface, [x + w, level + h], [x, level + h]], () =>
    fillLiquid(pen, id, [x, level - 5, w, h + 5]),
  )
  pen.line(surface, white(0.9), 1.5)
}

/** A glossy cylinder of liquid along any centre line. */
export function strokeLiquidTube(pen: Pen, id: LiquidId, centre: readonly Point[], width: number): void {
  const [light, deep] = LIQUID_TONES[id]
  const isMetal = id === 'hg'
  pen.line(centre, withAlpha(deep, isMetal ? 1 : opacity(pen)), width)
  for (let layer = 1; layer <= 8; layer++) {
    const s = layer / 8
    const tone = isMetal ? mixColors(deep, '#f6f8fc', s ** 1.7) : mixColors(deep, light, s, 0.2)
    pen.line(centre, tone, (1 - 0.9 * s) * width)
  }
}

/** A wall of glass along its centre line. */
export function strokeGlass(pen: Pen, wall: readonly Point[], thickness = 4): void {
  pen.line(wall, pen.dark ? 'rgba(170,200,230,0.24)' : 'rgba(150,180,210,0.42)', thickness)
  pen.line(wall, pen.ink(pen.dark ? 0.55 : 0.45), 1.1)
}

/** An open vessel around its inside. */
export function drawGlassWalls(pen: Pen, [x, top, w, h]: Box): void {
  const [left, right, bottom] = [x - 2, x + w + 2, top + h + 2]
  strokeGlass(pen, squareLine(left, top, bottom, right, top))
  drawGlare(pen, [x, top, w, h])
}

export function drawGlare(pen: Pen, [x, top, w, h]: Box): void {
  pen.box([x + clamp(0.12 * w, 2, 14), top + 4, clamp(0.05 * w, 1.5, 4), h - 8], white(pen.dark ? 0.12 : 0.5))
}

/** A U from the top of one arm to the top of the other, with round corners. */
export function bentTube(left: number, right: number, top: number, bend: number, radius: number): Point[] {
  const r = Math.sign(bend - top) * radius
  const corner = (x: number, from: number) =>
    sample(6, (s) => {
      const angle = ((from + s) * Math.PI) / 2
      return [x - radius * Math.cos(angle), bend - r + r * Math.sin(angle)]
    })
  return [[left, top], ...corner(left + radius, 0), ...corner(right - radius, 1), [right, top]]
}

const opacity = (pen: Pen): number => (pen.dark ? 0.82 : 0.72)
