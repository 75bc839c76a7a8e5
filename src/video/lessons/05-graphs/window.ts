// The window that both graphing apps have: the list of lines on the left, the picture, and the toolbar over it.
import * as icons from '../../../shell/ui/icons.ts'
import { app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect } from '../../kit/canvas.ts'
import { vtChip } from '../../kit/cards.ts'
import { vtAppWindow } from '../../kit/device/window.ts'
import { type GraphFrame, vtGraph } from '../../kit/figures/graph.ts'
import { drawIconRow, type Icon, vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D } from '../../kit/palette.ts'
import { drawCaret } from '../../kit/screen/controls.ts'
import { vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtMeasure, vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtRamp } from '../../kit/timing.ts'

const WINDOW: Rect = [60, 120, 1160, 476]
/**
 * Ends at x = 70 + 308 = 378, exactly where PLOT begins, and both span the same heights; resize
 * them together.
 */
const LIST: Rect = [70, 170, 308, 416]
/** Twice as wide as it is high. */
const PLOT: Rect = [378, 170, 832, 416]

export function drawGraphWindow<Hits>(
  ctx: Ctx,
  t: SceneTime,
  id: string,
  paint: () => Hits,
): Hits | undefined {
  // Fades the window in over the first 0.6 of `lt` and hands back whatever `paint` returned.
  return vtAppWindow(ctx, WINDOW, { app: app(id).nombre, a: vtRamp(t.lt, 0, 0.6), dibuja: paint }).hits
}

/** The plane round (x, y). Its units are square unless both half sizes are given. */
export function drawPlane(
  ctx: Ctx,
  x: number,
  y: number,
  halfWidth: number,
  halfHeight = halfWidth / 2,
): GraphFrame {
  // Turns a centre and half sizes into limits: (0.3, 2) with 2.25 and 2.5 gives x from −1.95 to
  // 2.55 and y from −0.5 to 4.5.
  const view = { xmin: x - halfWidth, xmax: x + halfWidth, ymin: y - halfHeight, ymax: y + halfHeight }
  return vtGraph(ctx, PLOT, { ...view, letra: 15 })
}

/** A light pill that names something in the picture. */
export function drawTag(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  color: string,
  a: number,
  center = false,
) {
  vtChip(ctx, text, x, y, { size: 16, fill: D.lcd, stroke: color, color, a, center })
}

/**
 * `a` is both the line's opacity and the share of its height that it takes up, so the lines below
 * slide down as it appears.
 */
export interface GraphLine {
  label: string
  text: string
  color: string
  a: number
  selected?: boolean
  range?: RangeFields
  note?: string
}

interface RangeFields {
  variable: string
  placeholders: readonly [from: string, to: string]
  /** What the first field holds. */
  from?: string
}

export const DOMAIN: RangeFields = { variable: 'x', placeholders: ['−∞', '∞'] }

interface ListOptions {
  /** What stands in the field for a new line. */
  typed: string
  /** The slider of the letter a, from −5 to 5. */
  slider?: { value: number; a: number }
  /**
   * For the list of the app in space: no heading or tools, lines that start at the top edge, and
   * another example in the empty field.
   */
  space?: boolean
}

/**
 * Places that a pointer can aim at, with `lines` in the same order as the lines passed in.
 */
export interface ListHits {
  lines: { text: Point; range: Rect; note: Rect }[]
  knob: Point
}

const INK = { size: 16, color: D.tinta }
const FAINT = { size: 15, color: D.tinta2 }

export function drawExpressionList(
  ctx: Ctx,
  lt: number,
  lines: readonly GraphLine[],
  { typed, slider = { value: 1, a: 0 }, space }: ListOptions,
): ListHits {
  const [x, y, w, h] = LIST
  vtLine(ctx, x + w - 0.5, y, x + w - 0.5, y + h, { color: D.linea })
  if (!space) {
    vtText(ctx, 'Expresiones', x + 14, y + 21, { ...INK, w: 700 })
    const tools = [icons.iconTable, icons.iconImageExport, icons.iconHidePanel]
    drawIconRow(ctx, tools, x + w - 94, y + 20, 35, 18, D.tinta)
    vtLine(ctx, x, y + 40, x + w, y + 40, { color: D.linea })
  }
  // Lines start below the heading, at 210, or at 170 when there is none.
  let top = space ? y : y + 40
  const found = lines.map((line) => {
    const { height, ...hits } = drawLine(ctx, line, top)
    top += height * line.a
    return hits
  })
  // Fixed to the bottom of the list, whatever number of lines stands above it.
  drawEntry(ctx, lt, typed, space ? 'z = x^2 − y^2 · (cos t, sin t, t)' : 'y = x², x²+y²=9, (2,3)…')
  // Comes after the lines because it sits at the `top` they leave. The knob's position is returned
  // even while the slider is invisible.
  return { lines: found, knob: drawSlider(ctx, top, slider) }
}

function drawLine(ctx: Ctx, { label, text, color, a, selected, range, note }: GraphLine, top: number) {
  const [x, , w] = LIST
  const left = x + 42 + vtMeasure(ctx, label, 16)
  // Called first with opacity 0 to learn the height of the wrapped text, then with 1 inside the
  // layer. The background needs that height before the text can be painted over it. The width
  // stops short of the bin icon.
  const write = (a: number) =>
    vtTextBlock(ctx, text, left, top + 20, x + w - 38 - left, { ...INK, lh: 21, a })
  const rangeTop = top + 14 + write(0)
  const noteTop = rangeTop + (range ? 34 : 0)
  // Measured and painted in the same two passes as the text; without a note it takes no height.
  const annotate = (a: number) =>
    note ? vtTextBlock(ctx, note, x + 36, noteTop + 10, w - 46, { ...FAINT, lh: 20, a }) : 0
  const noteHeight = annotate(0)
  // For a text block 21 high and no note, this is 14 + 21 + 5 = 40, or 74 with the row of range
  // fields.
  const height = noteTop + noteHeight + 5 - top
  layer(ctx, a, () => {
    // Painted before everything else in the line, which it would otherwise cover.
    if (selected) vtBox(ctx, x, top, w - 1, height, { r: 0, fill: D.acentoSuave })
    vtDot(ctx, x + 19, top + 19, 8, { fill: color })
    vtText(ctx, label, x + 36, top + 20, { ...INK, color: D.tinta2 })
    write(1)
    annotate(1)
    vtIcon(ctx, 'trash-2', x + w - 22, top + 19, 17, D.tinta2)
    if (range) {
      vtText(ctx, `${range.variable}:`, x + 36, rangeTop + 14, FAINT)
      drawSmallField(ctx, x + 58, rangeTop, range.from, range.placeholders[0])
      vtText(ctx, '…', x + 135, rangeTop + 14, { ...FAINT, align: 'center' })
      drawSmallField(ctx, x + 148, rangeTop, '', range.placeholders[1])
    }
    vtLine(ctx, x, top + height, x + w, top + height, { color: D.linea })
  })
  // `height` is for stacking the lines; the caller strips it and passes the rest on as targets.
  return {
    height,
    text: [left + 30, top + 22] as Point,
    range: [x + 32, rangeTop, 182, 27] as Rect,
    note: [x + 32, noteTop + 2, w - 56, noteHeight - 4] as Rect,
  }
}

/**
 * An empty or absent value shows the placeholder, fainter. Values are strings, so '0' counts as
 * filled in.
 */
function drawSmallField(ctx: Ctx, x: number, y: number, value = '', placeholder = '') {
  vtBox(ctx, x, y, 64, 27, { r: 6, fill: D.lcd, stroke: D.rejMayor, lw: 1.2 })
  vtText(ctx, value || placeholder, x + 32, y + 14, {
    ...(value ? INK : { ...FAINT, a: 0.7 }),
    align: 'center',
  })
}

/** As the app writes a slider's value. */
export const sliderText = (value: number): string => value.toFixed(1).replace('-', value <= -0.05 ? '−' : '')

function drawSlider(ctx: Ctx, top: number, { value, a }: { value: number; a: number }): Point {
  const [x, , w] = LIST
  const [from, to, y] = [x + 90, x + w - 90, top + 52]
  // Maps −5..5 onto the track from 160 to 288: a value of 1 lands at 160 + 128 · 6 / 10 = 236.8.
  // Nothing is clamped, so callers keep the value within the range.
  const knob = from + ((to - from) * (value + 5)) / 10
  layer(ctx, a, () => {
    vtText(ctx, `a = ${sliderText(value)}`, x + 14, top + 21, { ...INK, w: 700 })
    vtIcon(ctx, 'play', x + w - 22, top + 20, 17, D.tinta)
    drawSmallField(ctx, x + 12, y - 14, '-5')
    drawSmallField(ctx, x + w - 76, y - 14, '5')
    drawTrack(ctx, from, to, knob, y)
  })
  return [knob, y]
}

/**
 * The full track goes first, then the filled part over it, and the knob on top of both.
 */
export function drawTrack(ctx: Ctx, from: number, to: number, knob: number, y: number) {
  vtLine(ctx, from, y, to, y, { w: 5, color: D.linea })
  vtLine(ctx, from, y, knob, y, { w: 5, color: D.acento })
  vtDot(ctx, knob, y, 8.5, { fill: D.acento, stroke: D.lcd })
}

function drawEntry(ctx: Ctx, lt: number, typed: string, placeholder: string) {
  const [x, top, w, h] = LIST
  const y = top + h - 25
  vtLine(ctx, x, y - 26, x + w, y - 26, { color: D.linea })
  vtText(ctx, '›', x + 8, y, { size: 20, w: 700, color: D.acento })
  vtBox(ctx, x + 22, y - 18, w - 62, 36, { r: 8, stroke: typed ? D.acento : D.rejMayor, lw: typed ? 2 : 1.4 })
  // The width returned by the text places the caret 2 past its end. The caret is left out when the
  // field holds just the placeholder.
  const written = vtText(ctx, typed || placeholder, x + 32, y + 1, typed ? INK : { ...FAINT, a: 0.75 })
  if (typed) drawCaret(ctx, x + 34 + written, y, 20, lt)
  vtIcon(ctx, 'plus', x + w - 20, y, 20, D.tinta)
}

/** A line is typed during a stretch of a beat, and entered at its end. */
export type Typing = readonly [text: string, beat: number, from: number, to: number]

export function typedLine(t: SceneTime, lines: readonly Typing[]): string {
  // The first stretch under way wins, so stretches passed together should not overlap. Between
  // them the result is empty and the field shows its placeholder.
  const now = lines.find(([, beat, from, to]) => t.during(beat, from, to))
  if (!now) return ''
  const [text, beat, from, to] = now
  // Typing ends three quarters of the way through, leaving the finished line in view before it is
  // entered. For a stretch from 0.03 to 0.2, the last letter comes at 0.1575.
  return t.typed(beat, from, to - 0.25 * (to - from), text)
}

/** The typed line as it enters the list. */
export const entered = (t: SceneTime, [text, beat, , to]: Typing) => ({ text, a: t.cue(beat, to, 0.04) })

/**
 * Shared so that the two bars keep these buttons alike and in the same order.
 */
const zooms = { zoomIn: icons.iconZoomIn, zoomOut: icons.iconZoomOut, reset: icons.iconReset }

/**
 * The order of the keys is the order on the bar, from top to bottom. The ten tools here stand
 * about 39.6 apart.
 */
export const PLANE_TOOLS = toolbar({
  menu: icons.iconMenu,
  select: icons.iconPointer,
  move: icons.iconHand,
  ...zooms,
  fit: icons.iconFit,
  ranges: icons.iconRanges,
  grid: icons.iconGrid,
  styles: icons.iconPalette,
})

/**
 * Eleven tools in the same height, so they stand 35.6 apart.
 */
export const SPACE_TOOLS = toolbar({
  menu: icons.iconMenu,
  rotate: icons.icon3d,
  move: icons.iconHand,
  ...zooms,
  views: icons.iconViews,
  spin: icons.iconRotate,
  projection: icons.iconProjection,
  contours: icons.iconContourMap,
  styles: icons.iconPalette,
})

/**
 * `at` is the centre of the button, which the scenes also use as the target for a click on the
 * menu.
 */
interface Tool {
  icon: Icon
  at: Point
}

/**
 * Has to stay a function declaration: the two bars above call it while the module loads, which
 * works because declarations are hoisted.
 */
function toolbar<Name extends string>(tools: Record<Name, Icon>) {
  const all = Object.entries<Icon>(tools)
  // Spreads the centres evenly from y = 200 to 556. It needs at least two tools, since a single
  // one would divide 0 by 0.
  const placed = all.map(([name, icon], i) => [
    name,
    { icon, at: [1183, 200 + (356 * i) / (all.length - 1)] },
  ])
  // `Object.fromEntries` forgets the key names; the cast restores them, so a misspelt tool is a
  // type error.
  return Object.fromEntries(placed) as Record<Name, Tool>
}

export function drawGraphToolbar(ctx: Ctx, tools: Record<string, Tool>, pressed: readonly Tool[]) {
  vtBox(ctx, 1162, 178, 42, 400, { r: 21, fill: D.lcd, stroke: D.linea, lw: 1.4 })
  for (const tool of Object.values(tools)) {
    // Compares by identity, so `pressed` must hold the very objects of the bar being drawn, not
    // copies of them.
    const on = pressed.includes(tool)
    if (on) vtDot(ctx, ...tool.at, 16, { fill: D.acentoSuave })
    vtIcon(ctx, tool.icon, ...tool.at, 19, on ? D.acento : D.tinta)
  }
}
