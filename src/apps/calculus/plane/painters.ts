/*
 * Paints a compiled scene on a canvas. `drawScene` lays down the shade, guides and curves, and
 * `drawMarks` the points with their names; the plane calls them in that order, with the tool's own
 * painting between, so that points stay on top. Colours come from a curve's role through
 * `ROLE_COLORS`, which the legend also reads as names of CSS variables. The two trace functions
 * only build the canvas's current path, so a stroke has to follow each one directly.
 */
import type { CurveRole, PointKind } from '../../../engines/engine.ts'
import { joinSegments, marchingSquares } from '../../../kit/plot/field/contours.ts'
import { linePen, writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { drawDot, drawPath } from '../../../kit/plot/painters/plane.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { type Scene, spread } from './scene.ts'

type Context = CanvasRenderingContext2D

/** The theme's property that colours each role. */
export const ROLE_COLORS = {
  f: 'plot-1',
  d1: 'plot-2',
  d2: 'plot-3',
  g: 'plot-4',
  tan: 'plot-5',
  normal: 'plot-6',
  aux: 'muted',
  sec: 'warn',
} as const satisfies Record<CurveRole, string>

export function roleColor(colors: ThemeColors, role: CurveRole): string {
  const name = ROLE_COLORS[role]
  // The last character picks the colour: 'plot-3' reads index 2 of the series. Names must
  // therefore end in a single digit from 1 up.
  return name === 'muted' || name === 'warn' ? colors[name] : colors.series[Number(name.at(-1)) - 1]!
}

export function drawScene(
  ctx: Context,
  vp: Viewport,
  colors: ThemeColors,
  { spec, curves, params, implicit, shade }: Scene,
  hidden: ReadonlySet<CurveRole>,
): void {
  // The shade goes first, since whatever is painted later covers it.
  if (shade) drawShade(ctx, vp, shade, withAlpha(colors.accent, 0.22))
  for (const line of spec.asymptotes ?? []) {
    if (line.kind === 'v') drawVertical(ctx, vp, line.x, colors.muted, DASHED)
    else {
      const f = (x: number) => (line.kind === 'h' ? line.y : line.m * x + line.b)
      drawCurve(ctx, vp, f, colors.muted, 1.4, { dash: DASHED })
    }
  }
  for (const { x } of spec.vlines ?? []) drawVertical(ctx, vp, x, roleColor(colors, 'normal'), DASHED)
  for (const { f, role, domain } of curves) {
    if (hidden.has(role)) continue
    const dash = role === 'aux' ? [5, 4] : undefined
    drawCurve(ctx, vp, f, roleColor(colors, role), role === 'f' ? 2.4 : 1.8, { domain, dash })
  }
  for (const curve of params) {
    if (hidden.has(curve.role)) continue
    traceParametric(ctx, vp, curve)
    strokePath(ctx, roleColor(colors, curve.role), 2.2, curve.role === 'aux' ? [5, 4] : [])
  }
  if (implicit) {
    traceImplicit(ctx, vp, implicit)
    strokePath(ctx, roleColor(colors, 'f'), 2.2)
  }
  for (const { m, b, domain, role = 'tan' } of spec.lines ?? []) {
    const dash = role === 'sec' || role === 'normal' ? [7, 4] : undefined
    // A null slope would count as 0 in the product and draw the flat line y = b; NaN leaves the
    // line without heights instead.
    drawCurve(ctx, vp, (x) => (m ?? Number.NaN) * x + b, roleColor(colors, role), 1.8, {
      domain,
      dash,
    })
  }
}

/** The marked points, and as many of their names as find room. */
export function drawMarks(ctx: Context, vp: Viewport, colors: ThemeColors, { spec }: Scene): void {
  const points = (spec.points ?? []).filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))
  for (const { x, y, kind } of points) {
    const isHollow = kind === 'hole' || kind === 'open'
    // The larger dot goes first and the smaller covers its middle. A hole or open end becomes an
    // ink ring around the background colour; other points get a thin rim of background that parts
    // them from the curve.
    drawDot(ctx, vp, [x, y], isHollow ? colors.ink : colors.bg, 5.5)
    drawDot(ctx, vp, [x, y], isHollow ? colors.bg : pointKindColor(colors, kind), isHollow ? 3.5 : 4.5)
  }
  // Names wait for a second pass so that no dot is painted over them.
  for (const { x, y, label = '' } of points) {
    const at = [vp.toScreenX(x), vp.toScreenY(y)] as const
    writeLabel(ctx, { text: label, at, gap: 7, size: 11, color: colors.label, minor: true })
  }
}

export function drawVertical(ctx: Context, vp: Viewport, x: number, stroke: string, dash?: number[]): void {
  const ends = [vp.ymin, vp.ymax].map((y) => [x, y] as const)
  drawPath(ctx, vp, ends, { stroke, width: 1.4, dash })
}

const DASHED = [6, 5]

function pointKindColor(
  { bad, good, warn, equals, accent, series, ink }: ThemeColors,
  kind?: PointKind,
): string {
  const [root, yint] = [series[0], series[0]]
  const table = {
    max: bad,
    absmax: bad,
    min: good,
    absmin: good,
    infl: warn,
    c: equals,
    pt: accent,
    root,
    yint,
  }
  // A point without a kind, or with one that the table lacks, falls back to ink.
  return table[kind as keyof typeof table] ?? ink
}

function drawShade(
  ctx: Context,
  vp: Viewport,
  { upper, lower, a, b }: NonNullable<Scene['shade']>,
  fill: string,
) {
  // A missing bound is infinite until the view cuts it. Sorting accepts bounds in either order: a
  // = 3 and b = 0 shade from 0 to 3.
  const [lo, hi] = [a ?? -Infinity, b ?? Infinity].sort((p, q) => p - q) as [number, number]
  const [from, to] = [Math.max(lo, vp.xmin), Math.min(hi, vp.xmax)]
  // Written as a negation so that a NaN bound stops here too, like an area outside the view.
  if (!(from < to)) return
  const margin = vp.ymax - vp.ymin
  // Heights are held within one view height beyond each edge: a view from 0 to 10 keeps them
  // between −10 and 20. A pole thus still fills past the edge, with finite coordinates.
  const held = (y: number) => Math.min(Math.max(y, vp.ymin - margin), vp.ymax + margin)
  const xs = spread([from, to], 400).filter((x) => !Number.isNaN(upper(x) + lower(x)))
  const along = (f: (x: number) => number) => xs.map((x) => [x, held(f(x))] as const)
  // The upper edge runs left to right and the lower one back again; without the reversal the
  // outline would cross itself.
  drawPath(ctx, vp, [...along(upper), ...along(lower).reverse()], { close: true, fill })
}

function traceParametric(ctx: Context, vp: Viewport, { x, y, t }: Scene['params'][number]) {
  const reach = vp.width + vp.height
  const pen = linePen(ctx)
  let isDown = false
  ctx.beginPath()
  for (const at of spread(t, 900)) {
    const [px, py] = [vp.toScreenX(x(at)), vp.toScreenY(y(at))]
    // NaN fails this comparison as well, so an undefined point lifts the pen just as a far one
    // does. The next near point then starts a new stroke, and no line bridges the gap.
    const isNear = Math.abs(px) + Math.abs(py) < 20 * reach
    if (isNear) isDown ? pen.lineTo(px, py) : pen.moveTo(px, py)
    isDown = isNear
  }
}

function traceImplicit(ctx: Context, vp: Viewport, F: (x: number, y: number) => number) {
  const xs = spread([0, vp.width], Math.ceil(vp.width / 4))
  const ys = spread([0, vp.height], Math.ceil(vp.height / 4))
  const at = (px: number, py: number) => F(vp.toWorldX(px), vp.toWorldY(py))
  // Values are stored row by row, one row for each `ys`, with `xs` running fastest.
  const values = ys.flatMap((py) => xs.map((px) => at(px, py)))
  // A change of sign that grows as it is closed in on is a pole, and no part of the curve.
  const segments = marchingSquares(xs, ys, values, 0, (x1, y1, v1, x2, y2, v2) => {
    // Five halvings narrow the sign change to 1/32 of the edge, with `below` and `above` as the
    // values at `lo` and `hi`.
    let [lo, hi, below, above] = [0, 1, v1, v2]
    for (let round = 0; round < 5; round++) {
      const part = (lo + hi) / 2
      const value = at(x1 + (x2 - x1) * part, y1 + (y2 - y1) * part)
      if (Math.sign(value) === Math.sign(below)) [lo, below] = [part, value]
      else [hi, above] = [part, value]
    }
    // The last bracket is interpolated linearly. If F runs straight from −1 to 1, it ends with lo
    // = 0.46875, below = −0.0625 and above = 0, which gives 0.5.
    return Math.abs(above - below) < Math.abs(v2 - v1)
      ? lo + ((hi - lo) * below) / (below - above)
      : Number.NaN
  })
  const pen = linePen(ctx)
  ctx.beginPath()
  for (const line of joinSegments(segments)) {
    // A joined line is a flat list x, y, x, y, hence the steps of two.
    pen.moveTo(line[0]!, line[1]!)
    for (let i = 2; i < line.length; i += 2) pen.lineTo(line[i]!, line[i + 1]!)
  }
}
