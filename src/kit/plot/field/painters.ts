import { readCssVar } from '../../../shell/ui/dom.ts'
import { strokePath } from '../painters/stroke.ts'
import { drawHaloText, type LabelRoom, plotFont } from '../painters/texts.ts'
import { mixColors, type ThemeColors } from '../theme-colors.ts'
import { formatTick } from '../ticks.ts'
import type { Field, FieldLayer, FieldView, LayerOf, Place } from './layers.ts'
import type { Pictures } from './pictures.ts'

/** A canvas in CSS pixels with the view that lies on it. */
export interface FieldSheet {
  ctx: CanvasRenderingContext2D
  colors: ThemeColors
  width: number
  height: number
  /** Keeps the numbers of axes and contours apart. */
  room: LabelRoom
  /** The same for the names of points and arrows, which are written over those numbers. */
  names: LabelRoom
  view: FieldView
  x(x: number): number
  y(y: number): number
}

type PictureOf = <Type extends keyof Pictures>(layer: LayerOf<Type>) => Pictures[Type] | undefined

/** Draws the layers of a field plot from their pictures. */
export function createFieldPainter(pictureOf: PictureOf) {
  const literal = new WeakMap<ThemeColors, Map<string, string>>()
  /** Where a contour carries its number: it stays there while the view moves. */
  const labelled = new WeakMap<Field, Map<number, Place>>()

  /** A theme's property or a literal colour, read once for each theme. */
  function resolve(colors: ThemeColors, css: string): string {
    const known = literal.get(colors) ?? new Map<string, string>()
    literal.set(colors, known)
    if (!known.has(css)) known.set(css, (css.startsWith('--') && readCssVar(css)) || css)
    return known.get(css)!
  }

  function strokePaths(
    sheet: FieldSheet,
    paths: Iterable<ArrayLike<number>>,
    color: string,
    width: number,
    dash?: number[],
  ) {
    const { ctx } = sheet
    ctx.beginPath()
    for (const path of paths) trace(sheet, path)
    ctx.lineCap = dash?.length ? 'butt' : 'round'
    strokePath(ctx, color, width, dash)
  }

  const painters: {
    [Type in Exclude<FieldLayer['type'], 'heat'>]: (sheet: FieldSheet, layer: LayerOf<Type>) => void
  } = {
    region(sheet, layer) {
      const { ctx, colors } = sheet
      ctx.beginPath()
      for (const shape of pictureOf(layer) ?? []) {
        trace(sheet, shape)
        ctx.closePath()
      }
      ctx.fillStyle = resolve(colors, layer.css)
      ctx.globalAlpha = layer.alpha ?? 0.28
      ctx.fill()
      ctx.globalAlpha = 1
    },

    contours(sheet, layer) {
      const { lines, step } = pictureOf(layer) ?? { lines: [] }
      const plain = layer.css ? resolve(sheet.colors, layer.css) : sheet.colors.label
      // The pale colours of a map would be lost on paper, and any of them on the map itself.
      const colorOf = (shade?: string) => (shade ? mixColors(shade, sheet.colors.ink, 0.35) : plain)
      for (const { shade, paths } of lines) strokePaths(sheet, paths, colorOf(shade), layer.width ?? 1.1)
      if (layer.labels === false) return

      const { ctx, colors, room } = sheet
      ctx.font = plotFont(colors, 10, 500, colors.mono)
      ctx.textAlign = 'center'
      ctx.textBaseline = 'middle'
      ctx.lineWidth = 4
      const places = labelled.get(layer.f) ?? new Map<number, Place>()
      labelled.set(layer.f, places)
      for (const [i, { level, shade, paths }] of lines.entries()) {
        const text = formatTick(level, step)
        ctx.fillStyle = colorOf(shade)
        const write = (place: Place) => {
          const [px, py] = [sheet.x(place[0]), sheet.y(place[1])]
          if (!room.take(text, px, py, 6)) return false
          drawHaloText(ctx, text, px, py, colors.bg)
          places.set(level, place)
          return true
        }
        const old = places.get(level)
        if (old && write(old)) continue
        placesOn(paths, i).some(write)
      }
    },

    implicit(sheet, layer) {
      strokePaths(
        sheet,
        pictureOf(layer) ?? [],
        resolve(sheet.colors, layer.css),
        layer.width ?? 2.2,
        layer.dash,
      )
    },

    curve(sheet, { pts, css, width = 2, dash }) {
      const pieces: number[][] = [[]]
      for (const point of pts) {
        if (point && Number.isFinite(point[0] + point[1])) pieces.at(-1)!.push(...point)
        else pieces.push([])
      }
      strokePaths(sheet, pieces, resolve(sheet.colors, css), width, dash)
    },

    arrow(sheet, { from, to, css, label }) {
      const { ctx, colors } = sheet
      const [x0, y0, x1, y1] = [sheet.x(from[0]), sheet.y(from[1]), sheet.x(to[0]), sheet.y(to[1])]
      const length = Math.hypot(x1 - x0, y1 - y0)
      if (!(length > 0.5 && length < Number.POSITIVE_INFINITY)) return
      const angle = Math.atan2(y1 - y0, x1 - x0)
      const head = Math.min(9, length * 0.7)
      const back = (turn: number, reach: number) =>
        [x1 - reach * Math.cos(angle + turn), y1 - reach * Math.sin(angle + turn)] as const
      ctx.strokeStyle = ctx.fillStyle = resolve(colors, css)
      ctx.lineWidth = 2.2
      ctx.lineCap = 'butt'
      ctx.beginPath()
      ctx.moveTo(x0, y0)
      ctx.lineTo(...back(0, head * 0.8)) // the tip stays sharp
      ctx.stroke()
      ctx.beginPath()
      ctx.moveTo(x1, y1)
      ctx.lineTo(...back(0.4, head))
      ctx.lineTo(...back(-0.4, head))
      ctx.fill()
      if (label) writeBeside(sheet, label, x1, y1, 4, 2)
    },

    points(sheet, { pts }) {
      const { ctx, colors, names } = sheet
      const seen = pts
        .map((point) => ({ ...point, px: sheet.x(point.x), py: sheet.y(point.y) }))
        .filter(({ px, py }) => Number.isFinite(px + py))
      // A name that lay over another point would be taken for its own.
      for (const { px, py } of seen) names.keepOff([px, py - 5], [px, py + 5])
      for (const { px, py, css = '--plot-2', label } of seen) {
        ctx.beginPath()
        ctx.arc(px, py, 4.5, 0, 2 * Math.PI)
        ctx.fillStyle = resolve(colors, css)
        ctx.fill()
        ctx.lineWidth = 2
        ctx.strokeStyle = colors.bg
        ctx.stroke()
        if (label) writeBeside(sheet, label, px, py, 6, 3)
      }
    },
  }

  return {
    /** The first heat map, under the grid. */
    paintHeat(sheet: FieldSheet, layers: readonly FieldLayer[]) {
      const layer = layers.find((candidate) => candidate.type === 'heat')
      const picture = layer && pictureOf(layer)
      if (!picture) return
      const { x, y } = picture.view
      const [left, right, top, bottom] = [sheet.x(x[0]), sheet.x(x[1]), sheet.y(y[1]), sheet.y(y[0])]
      sheet.ctx.drawImage(picture.image, left, top, right - left, bottom - top)
    },
    /** Everything else, in the order of the list. */
    paintLayers(sheet: FieldSheet, layers: readonly FieldLayer[]) {
      for (const layer of layers) {
        const paint = painters[layer.type as keyof typeof painters] as
          | ((sheet: FieldSheet, layer: FieldLayer) => void)
          | undefined
        paint?.(sheet, layer)
      }
    },
  }
}

function trace({ ctx, x, y }: FieldSheet, path: ArrayLike<number>) {
  for (let k = 0; k < path.length; k += 2) {
    const [px, py] = [x(path[k]!), y(path[k + 1]!)]
    if (k === 0) ctx.moveTo(px, py)
    else ctx.lineTo(px, py)
  }
}

/** A dozen points of the longest line, from one that differs from level to level, so that the numbers do not line up. */
function placesOn(paths: number[][], order: number): Place[] {
  const path = paths.reduce((longest, candidate) => (candidate.length > longest.length ? candidate : longest))
  const count = path.length / 2
  if (count < 6) return []
  return Array.from({ length: 12 }, (_, k) => {
    const at = Math.floor(((0.618 * order + 0.15 + k / 12) % 1) * count)
    return [path[2 * at]!, path[2 * at + 1]!]
  })
}

/** A name at the first of the places round a point where it touches no other; in a crowd, none. */
function writeBeside(
  { ctx, colors, names }: FieldSheet,
  text: string,
  px: number,
  py: number,
  aside: number,
  over: number,
) {
  ctx.font = plotFont(colors, 11, 600, colors.mono)
  ctx.lineWidth = 3
  for (const [textAlign, right, textBaseline, down] of PLACES) {
    Object.assign(ctx, { textAlign, textBaseline })
    const [x, y] = [px + right * aside, py + down * (right ? over : over + 5)]
    if (names.take(text, x, y, 1)) return drawHaloText(ctx, text, x, y, colors.bg)
  }
}

const PLACES = [
  ['left', 1, 'bottom', -1],
  ['right', -1, 'bottom', -1],
  ['left', 1, 'top', 1],
  ['right', -1, 'top', 1],
  ['center', 0, 'bottom', -1],
  ['center', 0, 'top', 1],
] as const
