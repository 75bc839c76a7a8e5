/*
 * Turns the layers of a field plot into strokes, fills and labels on a canvas. Sampled layers
 * (heat, contours, implicit curves, regions) get their shapes from `pictureOf` and draw nothing
 * while it has none; curves, arrows and points are drawn straight from the layer. Shapes are kept
 * in units of the plane and pass through the `x` and `y` of the sheet, so an older picture still
 * lands in the right place after the view has moved. The heat map is painted by a call of its own,
 * so that the caller can put the grid between it and the rest.
 */
import { readCssVar } from '../../../shell/ui/dom.ts'
import { labelRoom, linePen, writeLabel } from '../labels/labels.ts'
import type { Pen, Point } from '../labels/room.ts'
import { strokePath } from '../painters/stroke.ts'
import { mixColors, type ThemeColors } from '../theme-colors.ts'
import { formatTick } from '../ticks.ts'
import type { FieldLayer, FieldView, LayerOf, Place } from './layers.ts'
import type { Pictures } from './pictures.ts'

/** A canvas in CSS pixels with the view that lies on it. */
export interface FieldSheet {
  ctx: CanvasRenderingContext2D
  colors: ThemeColors
  width: number
  height: number
  view: FieldView
  x(x: number): number
  /**
   * The plane counts upwards and the canvas downwards: with a view from −2 to 2 on a height of
   * 200, y = 1 lies at pixel 50.
   */
  y(y: number): number
}

type PictureOf = <Type extends keyof Pictures>(layer: LayerOf<Type>) => Pictures[Type] | undefined

/** Draws the layers of a field plot from their pictures. */
export function createFieldPainter(pictureOf: PictureOf) {
  // Keyed by the object itself: properties are read again only when a theme comes as a new object,
  // and the entries of a dropped one can be collected.
  const literal = new WeakMap<ThemeColors, Map<string, string>>()

  /** A theme's property or a literal colour, read once for each theme. */
  function resolve(colors: ThemeColors, css: string): string {
    const known = literal.get(colors) ?? new Map<string, string>()
    literal.set(colors, known)
    // A property that reads as empty falls back to its own name, and that answer is kept too.
    if (!known.has(css)) known.set(css, (css.startsWith('--') && readCssVar(css)) || css)
    return known.get(css)!
  }

  function strokePaths(
    sheet: FieldSheet,
    paths: Iterable<ArrayLike<number>>,
    color: string,
    width: number,
    dash?: number[],
    pen: Pen = linePen(sheet.ctx),
  ) {
    const { ctx } = sheet
    ctx.beginPath()
    for (const path of paths) trace(sheet, path, pen)
    // Round caps would reach into the gaps and make the dashes longer. An empty list counts as no
    // dash.
    ctx.lineCap = dash?.length ? 'butt' : 'round'
    strokePath(ctx, color, width, dash)
  }

  // Leaving out only `heat` makes the compiler ask for a painter whenever a new type of layer is
  // added.
  const painters: {
    [Type in Exclude<FieldLayer['type'], 'heat'>]: (sheet: FieldSheet, layer: LayerOf<Type>) => void
  } = {
    region(sheet, layer) {
      const { ctx, colors } = sheet
      // All shapes go into one path with one fill; filled one by one, overlapping ones would show
      // darker where they meet.
      ctx.beginPath()
      for (const shape of pictureOf(layer) ?? []) {
        trace(sheet, shape)
        ctx.closePath()
      }
      ctx.fillStyle = resolve(colors, layer.css)
      ctx.globalAlpha = layer.alpha ?? 0.28
      ctx.fill()
      // The context is shared, so without this the layers that follow would be see-through as
      // well.
      ctx.globalAlpha = 1
    },

    contours(sheet, layer) {
      // Without a picture `step` is undefined, which does no harm: with no lines, the loop that
      // formats labels never runs.
      const { lines, step } = pictureOf(layer) ?? { lines: [] }
      const plain = layer.css ? resolve(sheet.colors, layer.css) : sheet.colors.label
      // The pale colours of a map would be lost on paper, and any of them on the map itself.
      const colorOf = (shade?: string) => (shade ? mixColors(shade, sheet.colors.ink, 0.35) : plain)
      // The empty dash is there to reach the last parameter: contours are traced with the bare
      // context instead of the pen from `linePen`.
      for (const { shade, paths } of lines)
        strokePaths(sheet, paths, colorOf(shade), layer.width ?? 1.1, [], sheet.ctx)
      if (layer.labels === false) return

      // A second pass, so that no contour of this layer is stroked over a number written earlier.
      for (const [i, { level, shade, paths }] of lines.entries()) {
        const at = placesOn(paths, i).map(([x, y]) => [sheet.x(x), sheet.y(y)] as const)
        if (!at.length) continue
        const look = { size: 10, weight: 500, mono: true, side: [0, 0], reach: 0, minor: true } as const
        writeLabel(sheet.ctx, { text: formatTick(level, step), at, color: colorOf(shade), ...look })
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
        // The sum is finite only if both coordinates are, so one test finds NaN and infinity in
        // either. A gap opens a new piece: A, B, null, C gives A–B and C. Several gaps in a row
        // leave empty pieces, which `trace` passes over.
        if (point && Number.isFinite(point[0] + point[1])) pieces.at(-1)!.push(...point)
        else pieces.push([])
      }
      strokePaths(sheet, pieces, resolve(sheet.colors, css), width, dash)
    },

    arrow(sheet, { from, to, css, label }) {
      const { ctx, colors } = sheet
      const [x0, y0, x1, y1] = [sheet.x(from[0]), sheet.y(from[1]), sheet.x(to[0]), sheet.y(to[1])]
      const length = Math.hypot(x1 - x0, y1 - y0)
      // Written as a negation so that NaN is turned away too. An arrow without length has no
      // direction for its head.
      if (!(length > 0.5 && length < Number.POSITIVE_INFINITY)) return
      const angle = Math.atan2(y1 - y0, x1 - x0)
      // Short arrows get a smaller head: 7 pixels at a length of 10, and the full 9 from about 13
      // on.
      const head = Math.min(9, length * 0.7)
      // The point `reach` pixels behind the tip, swung about it by `turn` radians; 0 lies on the
      // shaft, and ±0.4 give the two barbs.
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
      labelRoom(ctx)?.line([x0, y0], [x1, y1])
      if (label) writeName(sheet, label, resolve(colors, css), [x1, y1], [x1 - x0, y1 - y0], 4)
    },

    points(sheet, { pts }) {
      const { ctx, colors } = sheet
      const seen = pts
        .map((point) => ({ ...point, px: sheet.x(point.x), py: sheet.y(point.y) }))
        .filter(({ px, py }) => Number.isFinite(px + py))
      for (const { px, py, css = '--plot-2', label } of seen) {
        ctx.beginPath()
        ctx.arc(px, py, 4.5, 0, 2 * Math.PI)
        ctx.fillStyle = resolve(colors, css)
        ctx.fill()
        // The ring in the background colour covers radii 3.5 to 5.5, so it eats into the disc of
        // 4.5 and sets the point off from lines beneath it.
        ctx.lineWidth = 2
        ctx.strokeStyle = colors.bg
        ctx.stroke()
        labelRoom(ctx)?.mark([px, py], 5)
        // In pixels, where y grows downwards, [1, −1] points right and up.
        if (label) writeName(sheet, label, resolve(colors, css), [px, py], [1, -1], 8)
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
      // Placed by the picture's own view, not the sheet's: a picture sampled before a drag or zoom
      // is shifted and stretched to where its values belong.
      const [left, right, top, bottom] = [sheet.x(x[0]), sheet.x(x[1]), sheet.y(y[1]), sheet.y(y[0])]
      sheet.ctx.drawImage(picture.image, left, top, right - left, bottom - top)
    },
    /** Everything else, in the order of the list. */
    paintLayers(sheet: FieldSheet, layers: readonly FieldLayer[]) {
      for (const layer of layers) {
        // The compiler cannot pair a layer of the union with its painter, hence the cast. A heat
        // layer finds no painter and is skipped.
        const paint = painters[layer.type as keyof typeof painters] as
          | ((sheet: FieldSheet, layer: FieldLayer) => void)
          | undefined
        paint?.(sheet, layer)
      }
    },
  }
}

function trace({ ctx, x, y }: FieldSheet, path: ArrayLike<number>, pen: Pen = ctx) {
  for (let k = 0; k < path.length; k += 2) {
    const [px, py] = [x(path[k]!), y(path[k + 1]!)]
    // Starting each path with a move keeps it apart from the one before.
    if (k === 0) pen.moveTo(px, py)
    else pen.lineTo(px, py)
  }
}

/** A dozen points of the longest line, from one that differs from level to level, so that the numbers do not line up. */
function placesOn(paths: number[][], order: number): Place[] {
  // Longest by number of points, not by distance. There must be at least one path, since `reduce`
  // has no starting value here.
  const path = paths.reduce((longest, candidate) => (candidate.length > longest.length ? candidate : longest))
  const count = path.length / 2
  if (count < 6) return []
  return Array.from({ length: 12 }, (_, k) => {
    // The remainder wraps round the end and keeps the index below `count`. With 100 points, level
    // 0 starts at point 15 and goes on to 23, while level 1 starts at 76.
    const at = Math.floor(((0.618 * order + 0.15 + k / 12) % 1) * count)
    return [path[2 * at]!, path[2 * at + 1]!]
  })
}

/**
 * `side` is a direction in pixels: the arrow passes its own, so its name is set onward from the
 * tip.
 */
function writeName({ ctx }: FieldSheet, text: string, color: string, at: Point, side: Point, gap: number) {
  writeLabel(ctx, { text, color, at, side, gap, size: 11, mono: true })
}
