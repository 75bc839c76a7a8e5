/*
 * Paints one scene onto a canvas context in layers, each covering those before it. The grid comes
 * first, then filled areas, the axes with their numbers, field arrows, curves, points with
 * vectors, and last the markers. Ticks are made once and serve both grid and axes, so lines and
 * numbers agree. Scene coordinates are those of the view, already logarithmic where an axis is,
 * and become pixels only here. The layout of the axes is handed back to the caller.
 */
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { type AxesLayout, drawAxes, placeYLabels, xLabelTop } from '../../../kit/plot/painters/axes.ts'
import { drawGrid, drawPolarGrid } from '../../../kit/plot/painters/grid.ts'
import { mixColors, type ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { makeTicks, type TickSpec } from '../../../kit/plot/ticks.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { formatLogTick, logTicks } from '../geometry/log-axes.ts'
import type { SignedPolygon } from '../geometry/polygons.ts'
import type { Point } from '../geometry/polylines.ts'
import type { GraphKind } from '../language/classify.ts'
import type { PlotGeometry } from '../objects/geometry.ts'
import type { PlotStyle } from '../objects/style.ts'
import type { Graph2dSettings } from '../state.ts'
import * as paint from './painters.ts'

export interface SceneObject {
  label: string
  kind: GraphKind
  geometry: PlotGeometry
  color: string
  style: PlotStyle
  isSelected: boolean
}

/** All that one frame shows, in the coordinates of the view. */
export interface GraphScene {
  settings: Graph2dSettings
  objects: SceneObject[]
  /** The integral that was asked for, and the first bound of one that is being asked for. */
  area?: { polys: SignedPolygon[]; color: string }
  /**
   * An x in view coordinates, shown as an upright line.
   */
  bound?: number
  marks: (Point & { label: string })[]
  /** The point that runs along a curve, and the tip of its velocity. */
  anim?: Point & { ahead: Point | null; color: string }
  /** With a text it stands in a box; without, in a crosshair. */
  trace?: Point & { color: string; text?: string }
}

/** Draws the screen, and unchanged the PNG and the SVG. */
export function drawGraphFrame(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  scene: GraphScene,
  colors: ThemeColors,
): AxesLayout {
  const { settings, objects, area, bound } = scene
  // On a logarithmic axis the limits are exponents: a view from 0 to 3 covers 1 to 1000. A linear
  // one aims at a spacing taken from the width, about 76 pixels for a width of 800.
  const xTicks = settings.logX
    ? logTicks(vp.xmin, vp.xmax, vp.sx)
    : makeTicks(vp.xmin, vp.xmax, vp.sx, { pi: settings.piX, targetPx: tickRoom(vp) })
  const yTicks = settings.logY
    ? logTicks(vp.ymin, vp.ymax, vp.sy)
    : makeTicks(vp.ymin, vp.ymax, vp.sy, { targetPx: tickRoom(vp) })
  if (settings.grid) {
    const lines = { showMinor: settings.minorGrid, showMajor: settings.majorGrid, degrees: settings.polarDeg }
    // The polar grid needs both axes linear; with a logarithmic one the rectangular grid is drawn,
    // whatever the setting says.
    if (settings.gridType === 'polar' && !settings.logX && !settings.logY)
      drawPolarGrid(ctx, vp, xTicks, colors, lines)
    else drawGrid(ctx, vp, xTicks, yTicks, colors, lines)
  }

  ctx.save()
  for (const { geometry, color, style } of objects) {
    // Signed areas are painted stronger than the fill opacity says and never fainter than 0.12:
    // 0.15 becomes 0.21, and 0.05 would give 0.07 and is raised to 0.12.
    const alpha = Math.max(0.12, 1.4 * style.fillOpacity)
    if (geometry.polys) paint.drawSignedPolygons(ctx, vp, geometry.polys, signColors(color, colors), alpha)
  }
  for (const { geometry, color, style } of objects)
    paint.drawShade(ctx, vp, geometry, color, style.fillOpacity)
  if (area) paint.drawSignedPolygons(ctx, vp, area.polys, () => area.color, 0.3, false)
  if (bound !== undefined) paint.drawGuide(ctx, vp, { x: vp.toScreenX(bound) }, colors.axis, 1.25, 1)
  ctx.restore()

  // Drawn after the fills, which would otherwise tint the axes and their numbers, and before the
  // curves, which run over them.
  const layout = drawGraphAxes(ctx, vp, xTicks, yTicks, settings, colors)

  ctx.save()
  for (const { geometry, color, style } of objects)
    paint.drawFieldArrows(ctx, vp, geometry, color, style.opacity)
  // Separate passes keep the points of every object above the curves of all the others.
  for (const object of objects) drawCurves(ctx, vp, object, colors)
  for (const object of objects) drawPointsAndVector(ctx, vp, object, colors)
  drawMarkers(ctx, vp, scene, colors)
  ctx.restore()
  return layout
}

/** A phone would show three numbers on an axis. */
const tickRoom = ({ width }: Viewport) => Math.min(80, Math.max(34, width / 10.5))

/** What lies under the axis is set off from what lies over it. */
const signColors =
  (color: string, { series, ink }: ThemeColors) =>
  (sign: number) =>
    sign > 0 ? color : mixColors(series[color === series[1] ? 0 : 1]!, ink, 0.1)

function drawGraphAxes(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  xTicks: TickSpec,
  yTicks: TickSpec,
  { axes, numbers, logX, logY }: Graph2dSettings,
  colors: ThemeColors,
): AxesLayout {
  // The logarithmic options are spread last and only when needed, so a linear axis keeps the
  // defaults of `drawAxes`.
  const layout = drawAxes(ctx, vp, xTicks, yTicks, colors, {
    showAxes: axes,
    showNumbers: numbers,
    ...(logX && { fmtX: formatLogTick, strideX: 1, originLabel: '' }),
    ...(logY && { fmtY: formatLogTick, strideY: 1, originLabel: '' }),
  })
  // Without numbers the added 1 is left out as well.
  if (!numbers) return layout
  // The axes leave out the number at 0, which on a logarithmic axis is the mark 1.
  const { x0, y0 } = layout
  const column = placeYLabels(x0, vp.width, 30)
  const one = { text: '1', gap: 0, reach: 0, color: colors.label, weight: 500 }
  // The text scale of the theme moves the row down with the size of the letters.
  const row = xLabelTop(y0, vp.height, colors.textScale) + 6 * colors.textScale
  // Each 1 is written only while its own position lies within the canvas; the x axis depends on
  // `x0`, the y axis on `y0`.
  if (logX && x0 >= 0 && x0 <= vp.width) writeLabel(ctx, { ...one, at: [x0 + 4, row], side: [1, 0] })
  // The label extends to the same side as the column of numbers, and is raised 8 pixels to stay
  // off the x axis.
  if (logY && y0 >= 0 && y0 <= vp.height)
    writeLabel(ctx, { ...one, at: [column.x, y0 - 8], side: [column.align === 'right' ? -1 : 1, 0] })
  return layout
}

function drawCurves(ctx: CanvasRenderingContext2D, vp: Viewport, object: SceneObject, colors: ThemeColors) {
  const { geometry, color, style, isSelected } = object
  // Dashed parts of the geometry keep their dashes whatever the style says; the other lines take
  // the dash of the style.
  for (const [lines, dash] of [
    [geometry.dashed, 'dashed'],
    [geometry.segs, style.dash],
  ] as const) {
    if (!lines?.length) continue
    // One path serves both strokes: the wide, pale one of a selected object has to come first to
    // lie as a halo around the line.
    paint.pathClampedPolylines(ctx, vp, lines)
    if (isSelected) paint.stroke(ctx, color, style.width + 8, 0.22)
    paint.stroke(ctx, color, style.width, style.opacity, dash)
  }
  // Dots come after the strokes, so that the line does not run across them.
  paint.drawEndDots(ctx, vp, geometry.dots ?? [], color, colors.bg, style.width)
}

function drawPointsAndVector(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  object: SceneObject,
  colors: ThemeColors,
) {
  const { kind, color, style, isSelected } = object
  const { vector = [], points = [], bars } = object.geometry
  for (const [tail, tip] of paint.screenSegments(vp, vector)) {
    ctx.beginPath()
    paint.pathSegment(ctx, tail.x, tail.y, tip.x, tip.y)
    // The halo uses the path just built, and must be stroked before the arrow is drawn over it.
    if (isSelected) paint.stroke(ctx, color, style.width + 8, 0.22)
    paint.drawArrows2d(ctx, [[tail, tip]], style, color)
  }
  if (bars) paint.drawErrorBars(ctx, vp, bars, color, style.opacity)
  // Points are stored flat as x, y, x, y, so `k` moves by two.
  for (let k = 0; k < points.length; k += 2) {
    const at = paint.onScreen(vp, points[k]!, points[k + 1]!)
    // The margin of 20 pixels keeps markers whose centre is just outside but whose edge still
    // reaches into the picture.
    if (!paint.isInSight(vp, at, 20)) continue
    if (isSelected) {
      // The halo is measured from the marker: a point of size 4 gets a disc of radius 11, other
      // kinds one of 9.
      paint.pathDisc(ctx, at, style.pointSize + (kind === 'point' ? 7 : 5))
      paint.fill(ctx, color, 0.25)
    }
    paint.drawPointMarker(ctx, at, style, color, colors.bg)
  }
}

function drawMarkers(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  { marks, anim, trace }: GraphScene,
  colors: ThemeColors,
) {
  const place = ({ x, y }: Point) => paint.onScreen(vp, x, y)
  for (const mark of marks)
    if (paint.isInSight(vp, place(mark))) paint.drawMark(ctx, place(mark), mark.label, colors)
  // The wide margin keeps the velocity arrow visible when the point itself has run out of the
  // picture.
  if (anim && paint.isInSight(vp, place(anim), 1000)) {
    paint.drawAnimatedPoint(ctx, place(anim), anim.ahead && place(anim.ahead), anim.color, colors.bg)
  }
  if (!trace) return
  const at = place(trace)
  // False also where the function has no value, since the cursor then has an x but no usable y.
  const isSeen = paint.isInSight(vp, at, 20)
  // Where the curve has no point in sight, the upright line still shows the cursor.
  if (!trace.text) paint.drawGuide(ctx, vp, isSeen ? at : { x: at.x }, trace.color, 1, 0.6)
  // Painted over the guide lines, so that they do not cross the disc.
  if (isSeen) paint.drawDisc(ctx, at, 5.5, trace.color, colors.bg, 2)
  if (isSeen && trace.text) paint.drawTraceBox(ctx, vp, at, trace.text, trace.color, colors)
}
