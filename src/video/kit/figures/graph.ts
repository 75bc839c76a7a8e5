import { formatCommaTick, formatPiTick, formatTick, makeTicks } from '../../../kit/plot/ticks.ts'
import { type Ctx, clipped, type Faded, layer, type Point, type Rect } from '../canvas.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../palette.ts'
import { type LineOptions, type Trace, trazo, vtBox, vtDot, vtPolygon } from '../shapes.ts'
import { vtText } from '../text.ts'
import { vtClamp, vtLerp } from '../timing.ts'

export interface GraphOptions extends Faded {
  /** For the dark frame, in place of a light screen. */
  oscuro?: boolean
  /** From −5 to 5, and from −3 to 3. */
  xmin?: number
  xmax?: number
  ymin?: number
  ymax?: number
  /** About how far apart the numbered lines are: 70. */
  targetPx?: number
  /** The x axis in multiples of π. */
  pi?: boolean
  /** With decimal commas, as in the app that is shown. */
  coma?: boolean
  sinNumeros?: boolean
  /** The size of the numbers: 13. */
  letra?: number
  ejeX?: string
  ejeY?: string
}

/** A plot's coordinates: `X` and `Y` take them to the frame's, of which `sx` and `sy` go to a unit. */
export interface GraphFrame {
  X(x: number): number
  Y(y: number): number
  r: Rect
  o: GraphOptions & Record<'xmin' | 'xmax' | 'ymin' | 'ymax', number>
  sx: number
  sy: number
}

/** Grid, axes and numbers. At opacity 0 it gives the coordinates alone. */
export function vtGraph(ctx: Ctx, r: Rect, options: GraphOptions = {}): GraphFrame {
  const {
    a = 1,
    oscuro,
    xmin = -5,
    xmax = 5,
    ymin = -3,
    ymax = 3,
    targetPx = 70,
    pi,
    coma,
    letra = 13,
  } = options
  const format = coma ? formatCommaTick : formatTick
  const [left, top, w, h] = r
  const [sx, sy] = [w / (xmax - xmin), h / (ymax - ymin)]
  const X = (x: number) => left + (x - xmin) * sx
  const Y = (y: number) => top + h - (y - ymin) * sy
  const paint = () => {
    const across = makeTicks(xmin, xmax, sx, { targetPx, pi })
    const up = makeTicks(ymin, ymax, sy, { targetPx })
    const [x0, y0] = [vtClamp(X(0), left, left + w), vtClamp(Y(0), top, top + h)]
    const rule = (xs: number[], ys: number[], color: string, width: number) => {
      ctx.fillStyle = color
      for (const x of xs) ctx.fillRect(x - width / 2, top, width, h)
      for (const y of ys) ctx.fillRect(left, y - width / 2, w, width)
    }
    vtBox(ctx, ...r, { r: 4, fill: oscuro ? 'rgba(12,16,18,.6)' : D.lcd })
    rule(across.minors.map(X), up.minors.map(Y), oscuro ? 'rgba(143,163,170,.08)' : D.rejMenor, 1)
    rule(across.majors.map(X), up.majors.map(Y), oscuro ? 'rgba(143,163,170,.24)' : D.rejMayor, 1)
    const color = oscuro ? V.mut : D.ejes
    rule([x0], [y0], color, 1.6)
    if (options.sinNumeros) return

    // By an edge, numbers go to the axis's other side; one that the edge or an axis's name would cut is left out.
    const below = y0 < top + h - 1.6 * letra
    const leftOf = x0 > left + 2.4 * letra
    for (const x of across.majors) {
      if (x === 0 || X(x) < left + letra || X(x) > left + w - (below ? 1 : 2.5) * letra) continue
      const text = (across.pi ? formatPiTick : format)(x, across.step)
      vtText(ctx, text, X(x), y0 + (below ? 0.95 : -0.8) * letra, { size: letra, color, align: 'center' })
    }
    for (const y of up.majors) {
      if (y === 0 || Y(y) < top + (leftOf ? 0.6 : 2) * letra || Y(y) > top + h - 0.6 * letra) continue
      vtText(ctx, format(y, up.step), x0 + (leftOf ? -5 : 5), Y(y), {
        size: letra,
        color,
        align: leftOf ? 'right' : 'left',
      })
    }
    const name = { size: letra + 3, w: 400, font: FUENTES.matI, color }
    vtText(ctx, options.ejeX ?? 'x', left + w - 6, Math.max(y0 - letra, top + letra), {
      ...name,
      align: 'right',
    })
    vtText(ctx, options.ejeY ?? 'y', Math.min(x0 + 8, left + w - letra), top + 0.8 * letra, name)
  }
  layer(ctx, a, () => clipped(ctx, r, paint))
  return { X, Y, r, o: { ...options, xmin, xmax, ymin, ymax }, sx, sy }
}

/** A plot on a dark card, from its ranges. */
export function drawDarkPlot(
  ctx: Ctx,
  rect: Rect,
  [xmin, xmax, ymin, ymax]: readonly [xmin: number, xmax: number, ymin: number, ymax: number],
  options?: GraphOptions,
): GraphFrame {
  return vtGraph(ctx, rect, { oscuro: true, letra: 15, xmin, xmax, ymin, ymax, ...options })
}

/** A plane with square units round a centre. */
export function drawSquarePlane(
  ctx: Ctx,
  rect: Rect,
  [x, y]: Point,
  halfHeight: number,
  options: GraphOptions = {},
): GraphFrame {
  const halfWidth = (halfHeight * rect[2]) / rect[3]
  const view = { xmin: x - halfWidth, xmax: x + halfWidth, ymin: y - halfHeight, ymax: y + halfHeight }
  return vtGraph(ctx, rect, { ...view, letra: 15, ...options })
}

export interface PlotOptions extends LineOptions {
  /** Samples: 600, or one for each unit of a narrower plot. */
  n?: number
  desde?: number
  hasta?: number
}

/** The curve y = f(x), traced up to the fraction `p` and broken at poles and gaps. Returns it in the frame's units. */
export function vtPlot(
  ctx: Ctx,
  g: GraphFrame,
  f: (x: number) => number,
  p = 1,
  options: PlotOptions = {},
): Trace {
  const [, top, w, h] = g.r
  const { n = Math.min(600, Math.ceil(w)), desde = g.o.xmin, hasta = g.o.xmax } = options
  const points: (Point | null)[] = []
  for (let i = 0; i <= n; i++) {
    const x = vtLerp(desde, hasta, i / n)
    const y = g.Y(f(x))
    const kept = vtClamp(y, top - h, top + 2 * h)
    const last = points.at(-1)
    const breaks = !Number.isFinite(y) || (last && Math.abs(kept - last[1]) > h)
    points.push(breaks ? null : [g.X(x), kept])
  }
  strokeIn(ctx, g, points, p, options)
  return points
}

/** A polyline in the plot's coordinates, traced up to the fraction `p`: a parametric curve, a segment, a solution. */
export function vtPlotPath(ctx: Ctx, g: GraphFrame, points: Trace, p = 1, options: LineOptions = {}): void {
  strokeIn(
    ctx,
    g,
    points.map((point) => point && [g.X(point[0]), g.Y(point[1])]),
    p,
    options,
  )
}

/** A polygon whose corners are points of the plot. */
export function drawPlotPolygon(
  ctx: Ctx,
  g: GraphFrame,
  corners: readonly Point[],
  look: Parameters<typeof vtPolygon>[2],
): void {
  const placedCorners = corners.map((corner) => placed(g, corner))
  vtPolygon(ctx, placedCorners, look)
}

/** The segment between two points of the plot, traced up to the fraction `p`. */
export function drawSegment(
  ctx: Ctx,
  g: GraphFrame,
  from: Point,
  to: Point,
  p = 1,
  look?: LineOptions,
): void {
  vtPlotPath(ctx, g, [from, to], p, look)
}

/** Where a point of the plot lies in the frame. */
export const placed = (g: GraphFrame, [x, y]: Point): Point => [g.X(x), g.Y(y)]

/** Fills between the curve and the x axis. */
export function area(
  ctx: Ctx,
  g: GraphFrame,
  f: (x: number) => number,
  from: number,
  to: number,
  { color = curveColor(g), a = 0.25 }: Faded & { color?: string } = {},
): void {
  const curve = Array.from({ length: 121 }, (_, i): Point => {
    const x = vtLerp(from, to, i / 120)
    return [g.X(x), g.Y(Number.isFinite(f(x)) ? f(x) : 0)]
  })
  clipped(ctx, g.r, () =>
    vtPolygon(ctx, [[g.X(from), g.Y(0)], ...curve, [g.X(to), g.Y(0)]], { fill: color, a }),
  )
}

export interface GraphPointOptions extends Faded {
  color?: string
  r?: number
  /** A label, which begins `dx` and `dy` from the point. */
  texto?: string
  dx?: number
  dy?: number
  size?: number
  colorTxt?: string
}

export function vtGraphPoint(
  ctx: Ctx,
  g: GraphFrame,
  x: number,
  y: number,
  options: GraphPointOptions = {},
): void {
  const {
    a,
    color = V.oro,
    r = 6,
    texto,
    dx = 12,
    dy = -16,
    size = 16,
    colorTxt = g.o.oscuro ? V.ink : D.tinta,
  } = options
  vtDot(ctx, g.X(x), g.Y(y), r, { fill: color, stroke: g.o.oscuro ? V.bg : D.lcd, a })
  if (texto) vtText(ctx, texto, g.X(x) + dx, g.Y(y) + dy, { size, w: 600, color: colorTxt, a })
}

const curveColor = (g: GraphFrame): string => (g.o.oscuro ? V.p1 : D.curvas[0])

function strokeIn(ctx: Ctx, g: GraphFrame, points: Trace, p: number, options: LineOptions) {
  clipped(ctx, g.r, () => trazo(ctx, points, p, { ...options, color: options.color ?? curveColor(g) }))
}
