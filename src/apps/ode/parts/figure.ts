/** What the planes of this app show, and the painters that several tabs share. */
import { readAnswer } from '../../../engines/numeric/formula.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { type Box, type PlaneFunction, type Point, traceSlopeCurve, widenBox } from '../analysis/tracers.ts'

/** A colour of the theme: one of the series by its number, or one by its name. */
export type Ink = number | 'ink' | 'muted' | 'good' | 'bad' | 'warn'
export type Legend = (readonly [ink: Ink, label: string])[]

export interface Look {
  ink: Ink
  alpha?: number
  width?: number
  dash?: number[]
}

/** The graph of a function, or lines through points, which may carry a label. */
export type Curve = Look &
  ({ graph: (x: number) => number; jump?: number } | { lines: Iterable<readonly number[]>[]; label?: string })

export interface Figure {
  /** What a new fit shows. */
  bounds: Box
  legend: Legend
  /** Painted in every frame, so it must be cheap. */
  under?: PlotPainter
  over?: PlotPainter
  /** The curves for a window. They are kept while the view moves, and asked for again, in slices, when it rests. */
  curves?(window: Box): Iterable<Curve>
}

export const colorOf = (colors: ThemeColors, ink: Ink, alpha = 1) =>
  withAlpha(typeof ink === 'number' ? colors.series[ink % colors.series.length]! : colors[ink], alpha)

/** The function of a text of the algebra engine; none when it uses one that only the engine knows. */
export function compileAnswer(text: string | undefined, variables = ['x']) {
  const formula = readAnswer(text ?? '', variables)
  return formula.ok ? formula.fn : undefined
}

/** The solution of y′ = f through a point, in both directions and past the edges of the window. */
export function solutionThrough(f: PlaneFunction, point: Point, window: Box): Point[][] {
  const [ds, box] = [(window[1] - window[0]) / 500, widenBox(window)]
  return ([1, -1] as const).map((dir) => traceSlopeCurve(f, point, { dir, ds, box }))
}

/** A stroke along the vector at every node of a grid, with as many barbs as asked. */
export function drawDirections(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  color: string,
  vectorAt: (x: number, y: number) => Point,
  barbs: 0 | 1 | 2,
): void {
  ctx.beginPath()
  for (let px = 13; px < vp.width; px += 26) {
    for (let py = 13; py < vp.height; py += 26) {
      const [u, v] = vectorAt(vp.toWorldX(px), vp.toWorldY(py))
      const length = Math.hypot(u * vp.sx, v * vp.sy)
      if (!(length > 0 && length < Infinity)) continue
      const [ux, uy] = [(u * vp.sx) / length, (-v * vp.sy) / length]
      const [tipX, tipY] = [px + 9 * ux, py + 9 * uy]
      ctx.moveTo(px - 9 * ux, py - 9 * uy)
      ctx.lineTo(tipX, tipY)
      for (const side of [0.5, -0.5].slice(0, barbs)) {
        ctx.moveTo(tipX, tipY)
        ctx.lineTo(tipX - 4 * (ux - side * uy), tipY - 4 * (uy + side * ux))
      }
    }
  }
  strokePath(ctx, color, 1.2)
}

/** An open circle. */
export function drawRing(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  [x, y]: Point,
  color: string,
  radius: number,
  fill?: string,
): void {
  ctx.beginPath()
  ctx.arc(vp.toScreenX(x), vp.toScreenY(y), radius, 0, 2 * Math.PI)
  if (fill) {
    ctx.fillStyle = fill
    ctx.fill()
  }
  strokePath(ctx, color, 2)
}
