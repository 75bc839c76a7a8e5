/*
 * Draws the parts of a 2D plot on a canvas context. Path helpers build the context's current path,
 * and stroke and fill then paint it without clearing it, so one path can be filled first and
 * outlined after. World coordinates go through the viewport to pixels, while radii, widths and
 * margins are pixels from the start. Styles stay on the context after a call, because nothing here
 * saves or restores them.
 */
import { labelRoom, linePen, writeLabel } from '../../../kit/plot/labels/labels.ts'
import { plotFont } from '../../../kit/plot/painters/texts.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { EndpointDot } from '../geometry/branches.ts'
import type { SignedPolygon } from '../geometry/polygons.ts'
import type { Point, Polyline } from '../geometry/polylines.ts'
import type { PlotGeometry } from '../objects/geometry.ts'
import { dashPattern, type PlotStyle } from '../objects/style.ts'

/** The small painters of a frame. Each sets all the styles that it needs, and uses only what the SVG export can record. */

type Context = CanvasRenderingContext2D

export function stroke(
  ctx: Context,
  color: string,
  width: number,
  alpha = 1,
  dash: PlotStyle['dash'] = 'solid',
) {
  // Every property is set on each call, dash included, so a solid stroke after a dashed one does
  // not inherit the pattern.
  ctx.strokeStyle = color
  ctx.lineWidth = width
  ctx.globalAlpha = alpha
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.setLineDash(dashPattern(dash, width))
  ctx.stroke()
}

export function fill(ctx: Context, color: string, alpha = 1) {
  ctx.fillStyle = color
  ctx.globalAlpha = alpha
  ctx.fill()
}

/** Begins a path of the lines. Far outside the view only the direction matters, and dashes would be counted all the way. */
export function pathClampedPolylines(ctx: Context, vp: Viewport, lines: readonly Polyline[]) {
  // A view of 800 by 600 has a reach of 800, so x and y both stay between -800 and 1600, and an
  // infinite value lands on a limit.
  const reach = Math.max(vp.width, vp.height)
  const clamp = (px: number) => Math.min(2 * reach, Math.max(-reach, px))
  const pen = linePen(ctx)
  ctx.beginPath()
  for (const line of lines) {
    const [x, y] = [clamp(vp.toScreenX(line[0]!)), clamp(vp.toScreenY(line[1]!))]
    pen.moveTo(x, y)
    // A line of one point has no length to stroke; a hundredth of a pixel gives the round caps
    // something to paint, and a dot appears.
    if (line.length === 2) pen.lineTo(x + 0.01, y)
    for (let k = 2; k < line.length; k += 2)
      pen.lineTo(clamp(vp.toScreenX(line[k]!)), clamp(vp.toScreenY(line[k + 1]!)))
  }
}

export function pathDisc(ctx: Context, { x, y }: Point, radius: number) {
  ctx.beginPath()
  ctx.arc(x, y, radius, 0, 2 * Math.PI)
}

/**
 * Does not begin a path, so callers can gather many segments under one beginPath and paint them
 * with one stroke.
 */
export function pathSegment(ctx: Context, x0: number, y0: number, x1: number, y1: number) {
  ctx.moveTo(x0, y0)
  ctx.lineTo(x1, y1)
}

export function drawDisc(
  ctx: Context,
  at: Point,
  radius: number,
  color: string,
  rim: string,
  rimWidth: number,
) {
  pathDisc(ctx, at, radius)
  fill(ctx, color)
  stroke(ctx, rim, rimWidth)
}

export const onScreen = (vp: Viewport, x: number, y: number): Point => ({
  x: vp.toScreenX(x),
  y: vp.toScreenY(y),
})

export const isInSight = (vp: Viewport, { x, y }: Point, margin = 10) =>
  x >= -margin && x <= vp.width + margin && y >= -margin && y <= vp.height + margin

/** The pairs of screen points in a list x1, y1, x2, y2, … but those that have no place. */
export function screenSegments(vp: Viewport, ends: readonly number[]): [Point, Point][] {
  const segments: [Point, Point][] = []
  for (let k = 0; k < ends.length; k += 4) {
    const [from, to] = [onScreen(vp, ends[k]!, ends[k + 1]!), onScreen(vp, ends[k + 2]!, ends[k + 3]!)]
    // One sum tests all four numbers: NaN or an infinity in any of them leaves it not finite.
    if (Number.isFinite(from.x + from.y + to.x + to.y)) segments.push([from, to])
  }
  return segments
}

export function drawPointMarker(
  ctx: Context,
  { x, y }: Point,
  style: PlotStyle,
  color: string,
  outline: string,
) {
  const { pointShape, pointSize: s, opacity } = style
  ctx.beginPath()
  if (pointShape === 'cross') {
    pathSegment(ctx, x - s, y - s, x + s, y + s)
    pathSegment(ctx, x - s, y + s, x + s, y - s)
    // The outline goes under the colour and is 3 px wider, which leaves 1.5 px on either side.
    // With s = 4 the strokes are 5.2 and 2.2 px wide.
    stroke(ctx, outline, Math.max(2, 0.55 * s) + 3, opacity)
    return stroke(ctx, color, Math.max(2, 0.55 * s), opacity)
  }
  if (pointShape === 'square') ctx.rect(x - s, y - s, 2 * s, 2 * s)
  else if (pointShape === 'circle') ctx.arc(x, y, s, 0, 2 * Math.PI)
  else
    for (const [dx, dy] of [
      [1, 0],
      [0, 1],
      [-1, 0],
      [0, -1],
    ] as const)
      ctx.lineTo(x + 1.3 * s * dx, y + 1.3 * s * dy)
  // Supplies the fourth side of the diamond, whose first lineTo acts as a moveTo because the path
  // is empty.
  ctx.closePath()
  fill(ctx, color, opacity)
  stroke(ctx, outline, 1.5, opacity)
}

type ArrowStyle = Pick<PlotStyle, 'arrow' | 'arrowSize' | 'width' | 'opacity' | 'dash'>

/** Any number of arrows in one style, each from a tail to a tip on the screen. */
export function drawArrows2d(
  ctx: Context,
  arrows: readonly [Point, Point][],
  style: ArrowStyle,
  color: string,
) {
  const { arrow, arrowSize, width, opacity, dash } = style
  const shapes = arrows.flatMap(([tail, tip]) => {
    const length = Math.hypot(tip.x - tail.x, tip.y - tail.y)
    // The head takes its full size, but at most 0.6 of the arrow. With a size of 11 and a width of
    // 2.2, an arrow of 100 px gets a head of 13.2 px and one of 10 px a head of 6. Dropping
    // lengths below 0.5 also discards the 0 / 0 of equal ends.
    const part = Math.min(arrowSize + width, 0.6 * length) / length
    return length < 0.5 ? [] : [{ tail, tip, dx: (tip.x - tail.x) * part, dy: (tip.y - tail.y) * part }]
  })
  // A shaft that went on to the tip would show through it.
  const short = arrow === 'triangle' ? 0.85 : 0
  ctx.beginPath()
  for (const { tail, tip, dx, dy } of shapes)
    pathSegment(ctx, tail.x, tail.y, tip.x - short * dx, tip.y - short * dy)
  stroke(ctx, color, width, opacity, dash)
  if (arrow === 'none') return
  // The heads get a path of their own, because they are stroked solid even where the shafts are
  // dashed.
  ctx.beginPath()
  for (const { tip, dx, dy } of shapes) {
    // (-dy, dx) is the head's direction turned by a right angle, so the wings stand 0.45 of the
    // head's length to either side. Left open they form a V.
    pathSegment(ctx, tip.x - dx - 0.45 * dy, tip.y - dy + 0.45 * dx, tip.x, tip.y)
    ctx.lineTo(tip.x - dx + 0.45 * dy, tip.y - dy - 0.45 * dx)
    if (arrow === 'triangle') ctx.closePath()
  }
  if (arrow === 'triangle') fill(ctx, color, opacity)
  stroke(ctx, color, arrow === 'triangle' ? 1 : width, opacity)
}

export function drawSignedPolygons(
  ctx: Context,
  vp: Viewport,
  polys: readonly SignedPolygon[],
  colorOf: (sign: 1 | -1) => string,
  alpha: number,
  isOutlined = true,
) {
  for (const sign of [1, -1] as const) {
    // The first point is repeated at the end because a stroke, unlike a fill, does not close an
    // outline by itself.
    const outlines = polys.filter((poly) => poly.sign === sign).map(({ pts }) => [...pts, pts[0]!, pts[1]!])
    pathClampedPolylines(ctx, vp, outlines)
    fill(ctx, colorOf(sign), alpha)
    if (isOutlined) stroke(ctx, colorOf(sign), 1.25, Math.min(1, alpha + 0.45))
  }
}

/** The shade of an inequality. */
export function drawShade(ctx: Context, vp: Viewport, geometry: PlotGeometry, color: string, alpha: number) {
  const { rects = [], fill: side, segs, dashed } = geometry
  // Ten pixels beyond the top or bottom of the view, so that the closing side of the shade stays
  // out of sight.
  const edge = vp.toWorldY(side === 'above' ? -10 : vp.height + 10)
  const borders = side ? (segs ?? dashed ?? []) : []
  pathClampedPolylines(
    ctx,
    vp,
    borders.map((line) => [...line, line.at(-2)!, edge, line[0]!, edge]),
  )
  // The rects join the path that pathClampedPolylines began, so one fill paints both kinds of
  // area.
  for (const [from, to] of screenSegments(vp, rects)) ctx.rect(from.x, to.y, to.x - from.x, from.y - to.y)
  fill(ctx, color, alpha)
}

/** The stronger the field, the darker its arrow; in eight steps, so that a thousand arrows are few paths. */
export function drawFieldArrows(
  ctx: Context,
  vp: Viewport,
  geometry: PlotGeometry,
  color: string,
  opacity: number,
) {
  const { field = [], arrows = [], mag = [] } = geometry
  ctx.beginPath()
  for (const [from, to] of screenSegments(vp, field)) pathSegment(ctx, from.x, from.y, to.x, to.y)
  stroke(ctx, color, 1.4, 0.7 * opacity)
  const segments = screenSegments(vp, arrows)
  for (let level = 0; level <= 8 && segments.length; level++) {
    // The lowest level keeps 0.35 of the opacity and the highest has all of it. A magnitude of
    // 0.25 has the root 0.5, falls in level 4 and gets 0.675.
    const style = { ...PLAIN_ARROW, arrowSize: 5, width: 1.4, opacity: opacity * (0.35 + (0.65 * level) / 8) }
    drawArrows2d(
      ctx,
      segments.filter((_, k) => Math.round(8 * Math.sqrt(mag[k]!)) === level),
      style,
      color,
    )
  }
}

export function drawErrorBars(
  ctx: Context,
  vp: Viewport,
  bars: readonly number[],
  color: string,
  opacity: number,
) {
  ctx.beginPath()
  for (const [from, to] of screenSegments(vp, bars)) {
    // An upright bar gets level caps 8 px wide; any other bar gets upright ones.
    const [dx, dy] = from.x === to.x ? [4, 0] : [0, 4]
    pathSegment(ctx, from.x, from.y, to.x, to.y)
    for (const { x, y } of [from, to]) pathSegment(ctx, x - dx, y - dy, x + dx, y + dy)
  }
  stroke(ctx, color, 1.4, opacity)
}

export function drawEndDots(
  ctx: Context,
  vp: Viewport,
  dots: readonly EndpointDot[],
  color: string,
  paper: string,
  width: number,
) {
  for (const { x, y, open } of dots) {
    // Width 2 gives radius 3.5. The closed dot is drawn at 4.25 with a paper rim of 1.5 that
    // covers its outer 0.75, so its coloured part again ends at 3.5.
    const [at, radius] = [onScreen(vp, x, y), Math.max(3.5, width + 1.5)]
    if (!isInSight(vp, at)) continue
    if (open) drawDisc(ctx, at, radius, paper, color, Math.max(1.6, 0.8 * width))
    else drawDisc(ctx, at, radius + 0.75, color, paper, 1.5)
  }
}

/** A point that an analysis has found. */
export function drawMark(ctx: Context, at: Point, label: string, colors: ThemeColors) {
  drawDisc(ctx, at, 4.5, colors.bg, colors.axis, 2)
  labelRoom(ctx)?.mark([at.x, at.y], 5)
  writeLabel(ctx, { text: label, at: [at.x, at.y], gap: 7, size: 11, weight: 500, color: colors.label })
}

/** The point that runs along a curve; `ahead` is where its velocity points. */
export function drawAnimatedPoint(
  ctx: Context,
  at: Point,
  ahead: Point | null,
  color: string,
  paper: string,
) {
  if (ahead && Number.isFinite(ahead.x + ahead.y)) drawArrows2d(ctx, [[at, ahead]], PLAIN_ARROW, color)
  drawDisc(ctx, at, 6.5, color, paper, 2.5)
}

/** A dashed line across the canvas. */
export function drawGuide(
  ctx: Context,
  vp: Viewport,
  { x, y }: Partial<Point>,
  color: string,
  width: number,
  alpha: number,
) {
  const room = labelRoom(ctx)
  ctx.beginPath()
  if (x !== undefined) {
    pathSegment(ctx, Math.round(x) + 0.5, 0, Math.round(x) + 0.5, vp.height)
    room?.line([x, 0], [x, vp.height])
  }
  if (y !== undefined) {
    pathSegment(ctx, 0, Math.round(y) + 0.5, vp.width, Math.round(y) + 0.5)
    room?.line([0, y], [vp.width, y])
  }
  stroke(ctx, color, width, alpha, 'dashed')
}

/** A text in a box beside a point, on the side where it fits. */
export function drawTraceBox(
  ctx: Context,
  vp: Viewport,
  at: Point,
  text: string,
  color: string,
  colors: ThemeColors,
) {
  ctx.font = plotFont(colors, 12)
  const [width, height] = [ctx.measureText(text).width + 14, 22 * colors.textScale]
  // The box goes right of and above the point unless it would come within 4 px of the edge. At y =
  // 30 with a height of 22 its top would be -2, so it moves below, to 42.
  const x = at.x + 12 + width > vp.width - 4 ? at.x - width - 12 : at.x + 12
  const y = at.y - height - 10 < 4 ? at.y + 12 : at.y - height - 10
  ctx.beginPath()
  ctx.roundRect(x, y, width, height, 6)
  fill(ctx, colors.surface, 0.94)
  // Also puts globalAlpha back to 1, which the text needs after the 0.94 of the fill.
  stroke(ctx, color, 1)
  ctx.fillStyle = colors.ink
  ctx.textAlign = 'left'
  ctx.textBaseline = 'middle'
  ctx.fillText(text, x + 7, y + height / 2)
}

/**
 * Read only inside functions, so it may stand below them as long as none runs while the module
 * loads.
 */
const PLAIN_ARROW: ArrowStyle = { arrow: 'triangle', arrowSize: 11, width: 2.2, opacity: 1, dash: 'solid' }
