import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { withStops } from '../../kit/painters/bodies.ts'
import { drawChargeBall, signColor } from '../../kit/painters/charges.ts'
import { drawLabel, drawSegment, type Point } from '../../kit/painters/lines.ts'
import { type Pen, polyline } from '../../kit/stage/pen.ts'
import { isDarkTheme } from '../../kit/tones.ts'
import { type Layout, THICKNESS } from './layout.ts'
import type { PlateState } from './settings.ts'

/** Where the scene is shrunk so far that letters are twice as large for it, only the charges are written beside it. */
export const isRoomy = ({ textScale }: ThemeColors): boolean => textScale < 2

/** What the painters of the plate capacitor are given. */
export interface Scene {
  pen: Pen
  ctx: CanvasRenderingContext2D
  colors: ThemeColors
  layout: Layout
  state: PlateState
  /** The pointer is on it. */
  onSlab: boolean
  onPlate: boolean
  /** The seconds that the animation has run, and the strength, from 0 to 1, and the sense of the flow in the wires. */
  motion: { time: number; flow: number; sense: number }
}

export function strokeLine(
  ctx: CanvasRenderingContext2D,
  points: readonly Point[],
  color: string,
  width: number,
) {
  ctx.beginPath()
  for (const point of points) ctx.lineTo(...point)
  strokePath(ctx, color, width)
}

export function drawDielectricSlab({ ctx, colors, layout, state, onSlab }: Scene): void {
  const { edge, top, bottom, length, gap, x1 } = layout
  const color = colors.series[2]!
  const tint = (alpha: number) => withAlpha(color, alpha + (isDarkTheme(colors) ? 0.09 : 0))
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, top, 0, bottom), [
    [0, tint(0.22)],
    [0.5, tint(0.12)],
    [1, tint(0.26)],
  ])
  ctx.beginPath()
  ctx.roundRect(edge, top + 1, length, gap - 2, 3)
  ctx.fill()
  strokePath(ctx, onSlab ? colors.accent : withAlpha(color, 0.85), onSlab ? 2 : 1.2)
  if (state.k <= 1.01) return

  // Its molecules lie anyhow; between the plates they turn their positive end along the field.
  const alignment = Math.min(1, 1.6 * Math.sqrt(fieldStrength(state)))
  const rows = spread(top + 6, gap - 12, Math.max(1, Math.round((gap - 12) / 18)))
  for (const [column, x] of spread(edge, length, Math.max(3, Math.round(length / 20))).entries()) {
    for (const [row, y] of rows.entries()) {
      const disorder = Math.PI * (2 * scatter(column * 31 + row) - 1) * (x < x1 ? 1 - alignment : 1)
      const angle = (state.E < 0 ? -1 : 1) * (Math.PI / 2) + disorder
      for (const sign of [1, -1]) {
        const end: Point = [x + 4 * sign * Math.cos(angle), y + 4 * sign * Math.sin(angle)]
        strokeLine(ctx, [[x, y], end], withAlpha(signColor(colors, sign), 0.6), 3.5)
      }
    }
  }
}

/** The even field of the gap, and the one that bulges out at its ends. */
export function drawField({ ctx, colors, layout, state }: Scene): void {
  const { x0, x1, length, top, bottom, centre, gap } = layout
  const strength = fieldStrength(state)
  if (strength < 0.004) return
  for (const bulge of [-3, -2, -1, 1, 2, 3]) {
    const x = bulge < 0 ? x0 : x1
    ctx.beginPath()
    ctx.moveTo(x, top)
    ctx.quadraticCurveTo(x + bulge * Math.min(14, 0.45 * gap), centre, x, bottom)
    strokePath(ctx, withAlpha(colors.accent, 0.4), 1.1, [4, 4])
  }
  const [color, tip] = [withAlpha(colors.accent, 0.75), 2.5 * Math.sign(state.E)]
  const count = Math.round(Math.min(26, length / 9, 2 + 16 * Math.sqrt(strength)))
  for (const x of spread(x0, length, count)) {
    drawSegment(ctx, [x, top + 3], [x, bottom - 3], color, 1.3)
    strokeLine(ctx, polyline(x - 3.5, centre - tip, x, centre + tip, x + 3.5, centre - tip), color, 1.3)
  }
}

/** The free charges of the plates, denser over the slab, and the bound ones of the slab's faces. */
export function drawCharges({ ctx, colors, layout, state }: Scene): void {
  const { x0, x1, edge, top, bottom } = layout
  const sign = Math.sign(state.Q)
  /** True when there is no room for them all. */
  function drawRows(from: number, to: number, density: number, r: number, inset: number) {
    const wanted = Math.round((((to - from) / 26) * Math.abs(density)) / DENSITY_SCALE)
    const room = Math.floor((to - from) / (2 * r + 1.5))
    for (const x of spread(from, to - from, Math.min(wanted, room))) {
      drawChargeBall(ctx, [x, top + inset], r, Math.sign(-inset) * sign, colors)
      drawChargeBall(ctx, [x, bottom - inset], r, Math.sign(inset) * sign, colors)
    }
    return wanted > room
  }
  drawRows(edge, x1, state.sLigada, 2.8, 4.5)
  drawRows(x0, edge, state.sAire, 4.2, -THICKNESS / 2)
  if (drawRows(edge, x1, state.sDiel, 4.2, -THICKNESS / 2) && state.k > 1.01 && isRoomy(colors)) {
    drawLabel(ctx, `σ × ${formatDecimal(state.k, 3)}`, [x1 + 5, top - 2], colors, {
      color: colors.muted,
      size: 11,
    })
  }
}

/** In the zone that has broken down. It strikes anew six times a second. */
export function drawSpark({ ctx, layout, state, motion }: Scene): void {
  const { x0, x1, edge, top, gap } = layout
  const [from, to] = state.zonaRuptura === 'aire' ? [x0, edge] : [edge, x1]
  const strike = Math.floor(6 * motion.time)
  const x = from + (to - from) * (0.3 + 0.4 * scatter(strike))
  const bolt = Array.from(
    { length: 8 },
    (_, at): Point => [x + 16 * scatter(8 * strike + at) - 8, top + (gap * at) / 7],
  )
  ctx.save()
  ctx.shadowColor = '#facc15'
  ctx.shadowBlur = 14
  strokeLine(ctx, bolt, '#f59e0b', 5)
  strokeLine(ctx, bolt, '#fffbeb', 2.2)
  ctx.restore()
}

/** C/m²: this density is drawn as one charge every 26 px. */
const DENSITY_SCALE = 1.6e-7

/** 1 at 100 V across a millimetre. */
const fieldStrength = ({ E }: PlateState) => Math.abs(E) / 1e5

const spread = (from: number, width: number, length: number) =>
  Array.from({ length }, (_, at) => from + (width * (at + 0.5)) / length)

/** From 0 to 1: without order, but always the same for a number. */
const scatter = (seed: number) => Math.abs(43758.5453 * Math.sin(12.9898 * (seed + 1))) % 1
