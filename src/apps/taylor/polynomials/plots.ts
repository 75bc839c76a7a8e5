/*
 * Draws the two plots of the Taylor tab and decides which part of the plane the main one shows.
 * `paintPolynomials` returns a painter that works on a model and settings read beforehand, while
 * `paintError` fits and draws its own canvas at once, taking the horizontal scale from the main
 * viewport. `fitAround` sets the view about the centre, and `isCentreSeen` measures any other view
 * against that one. The drag handle is painted and hit-tested at the same height, which both get
 * from `handleHeight`.
 */
import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import { linePen, writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { drawPoints, rangeAround, sortedSamples } from '../../../kit/plot/painters/data.ts'
import { drawCaption, drawGuide, fillBand, nameCurve } from '../../../kit/plot/painters/notes.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import type { PlotCanvas, PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { mixColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { TaylorModel } from '../approximation/model.ts'
import { evalTaylorPolynomial, padeApproximant, padeValue } from '../approximation/polynomial.ts'
import type { TaylorTabState } from '../state.ts'

/** f and its polynomials over the band in which the series converges. */
export function paintPolynomials(model: TaylorModel, t: TaylorTabState): PlotPainter {
  // Read once, outside the painter: a change of N, `showAll` or the Padé settings needs a new
  // painter, not just another drawing.
  const { f, c, a, R } = model
  const { N, showAll } = t
  const pade = padeOf(model, t)
  const highest = (x: number) => evalTaylorPolynomial(c, a, x, N)
  return (ctx, vp, colors) => {
    const { accent, ink, bg } = colors
    const [, last, first, rational] = colors.series as [string, string, string, string]
    // An infinite R shades the whole line, more faintly. An R of 0 or NaN gives no band.
    if (R > 0) fillBand(ctx, vp, a - R, a + R, withAlpha(accent, R < Infinity ? 0.1 : 0.05))
    if (R < Infinity)
      for (const x of [a - R, a + R]) drawGuide(ctx, vp, { x }, withAlpha(accent, 0.55), [5, 4])
    drawCurve(ctx, vp, f, ink, 3)
    for (let r = showAll ? 1 : N; r <= N; r++) {
      // Share of the way from the first colour to the last: with N = 5, degree 3 gets s = 0.5 and
      // opacity 0.25 + 0.25 = 0.5. N = 1 would divide 0 by 0.
      const s = N === 1 ? 1 : (r - 1) / (N - 1)
      const color = mixColors(first, last, s, r === N ? 1 : 0.25 + 0.5 * s)
      const polynomial = (x: number) => evalTaylorPolynomial(c, a, x, r)
      tracePolynomial(ctx, vp, polynomial)
      strokePath(ctx, color, r === N ? 2.6 : 1.3)
      // Where it runs along the last one, or is the one before (sin x has T₂ = T₁), its name would say nothing.
      const isApart = (x: number) => Math.abs(vp.toScreenY(polynomial(x)) - vp.toScreenY(highest(x))) > 12
      if (r < N && c[r])
        nameCurve(ctx, vp, (x) => (isApart(x) ? polynomial(x) : Number.NaN), nameOf(r), color, true)
    }
    if (pade) drawCurve(ctx, vp, pade, rational, 2, { dash: [7, 5] })
    drawPoints(ctx, vp, [a], [f(a)], last, 4.5)

    // The handle is a triangle whose tip is on the vertical of a. It comes after the curves, so
    // they do not cover it.
    const [x, y] = [vp.toScreenX(a), handleHeight(vp)]
    ctx.beginPath()
    ctx.moveTo(x, y - 2)
    ctx.lineTo(x + 7, y + 9)
    ctx.lineTo(x - 7, y + 9)
    ctx.closePath()
    ctx.fillStyle = accent
    ctx.fill()
    strokePath(ctx, bg, 1.5)
    writeLabel(ctx, { text: 'a', at: [x, y + 4], side: [1, 0], gap: 9, size: 11, color: accent })

    nameCurve(ctx, vp, highest, nameOf(N), last)
    nameCurve(ctx, vp, f, 'f', ink)
    if (pade) nameCurve(ctx, vp, pade, 'Padé', rational)
  }
}

/** Whether a place of the canvas is on the centre's handle, or on its point of the curve. */
export function isOnCentre({ f, a }: TaylorModel, vp: Viewport, px: number, py: number): boolean {
  // Where f(a) is NaN the distance is NaN too and its comparison false, so only the handle can be
  // grabbed.
  const dx = Math.abs(px - vp.toScreenX(a))
  return (dx <= 16 && Math.abs(py - handleHeight(vp)) <= 18) || Math.hypot(dx, py - vp.toScreenY(f(a))) <= 14
}

/** Whether the view has the centre, and f is not far flatter about it than `fitAround` shows it, zoomed or not. */
export function isCentreSeen(model: TaylorModel, vp: Viewport): boolean {
  const { f, a } = model
  // Fitted on a copy, since asking must not move the view itself.
  const fitted = vp.clone()
  fitAround(fitted, model)
  // Compares pixels per unit of y with those of x; scaling both axes alike leaves that ratio as it
  // was. With a fitted ratio of 0.5, a view counts as flat below 0.25.
  const isFlat = vp.sy / vp.sx < fitted.sy / fitted.sx / 2
  // Written as a negation so that an f(a) that is NaN does not count as out of view.
  return a >= vp.xmin && a <= vp.xmax && !(f(a) < vp.ymin || f(a) > vp.ymax) && !isFlat
}

/**
 * Nine units wide with a in the middle: a = 2 gives −2.5 to 6.5. It takes anything with a `fit`, a
 * Viewport as well as a canvas.
 */
export function fitAround(plot: Pick<PlotCanvas, 'fit'>, { f, a }: TaylorModel): void {
  plot.fit(a - 4.5, a + 4.5, ...rangeAround(f, a, 4.5), 0.12)
}

/** |f − T_N| under the main plot, whose x axis it follows. */
export function paintError(model: TaylorModel, t: TaylorTabState, plot: PlotCanvas, main: Viewport): void {
  const { f, c, a } = model
  // An error of exactly 0 has no logarithm, so it is put at −17, the floor that `errorRange` also
  // uses.
  const plotted = (error: number) => (!t.log ? error : error === 0 ? -17 : Math.log10(error))
  const errorOf = (approximation: (x: number) => number) => (x: number) =>
    plotted(Math.abs(f(x) - approximation(x)))
  const error = errorOf((x) => evalTaylorPolynomial(c, a, x, t.N))
  const pade = padeOf(model, t)

  const [lo, hi] = errorRange(sortedSamples(error, main.xmin, main.xmax, 200), t.log)
  // `fit` is given the x range too, so the main view's centre and scale are copied after it; the
  // other way round it would overwrite them.
  plot.fit(main.xmin, main.xmax, lo, hi, 0.04)
  plot.vp.assign({ cx: main.cx, sx: main.sx })
  plot.draw(
    (ctx, vp, colors) => {
      const { warn, accent, series } = colors
      fillBand(ctx, vp, ...t.interval, withAlpha(warn, 0.12))
      drawGuide(ctx, vp, { y: plotted(t.eps) }, warn, [4, 4])
      drawGuide(ctx, vp, { x: a }, withAlpha(accent, 0.6))
      if (pade) drawCurve(ctx, vp, errorOf(pade), series[3]!, 1.6, { dash: [6, 4] })
      drawCurve(ctx, vp, error, series[1]!, 2)
      drawCaption(ctx, vp, colors, `|f − ${nameOf(t.N)}|${t.log ? '  (escala log)' : ''}`)
    },
    { logY: t.log, xNumbers: false },
  )
}

function errorRange(sorted: number[], isLog: boolean): [number, number] {
  // The top follows the 85 % quantile rather than the maximum, so a few huge errors near a pole do
  // not flatten the rest. Without samples it is 1.25.
  if (!isLog) return [0, 1.25 * Math.max(1e-12, quantile(sorted, 0.85) ?? 1)]
  // In powers of ten: a 90 % quantile of −4.3 gives −4 + 1 = −3, and the top never exceeds 6. The
  // bottom is the smallest sample rounded down, not below −17 unless that leaves less than three
  // decades.
  const hi = Math.min(6, Math.ceil(quantile(sorted, 0.9) ?? 1) + 1)
  return [Math.min(hi - 3, Math.max(-17, Math.floor(sorted[0] ?? -16))), hi]
}

/** A polynomial has no breaks to look for, and thirty of them are drawn in each frame of a drag. */
function tracePolynomial(ctx: CanvasRenderingContext2D, vp: Viewport, polynomial: (x: number) => number) {
  ctx.beginPath()
  const pen = linePen(ctx)
  // Heights stop one canvas height above and below the canvas, so steep branches keep bounded
  // coordinates.
  const height = (px: number) =>
    Math.max(-vp.height, Math.min(2 * vp.height, vp.toScreenY(polynomial(vp.toWorldX(px)))))
  let before = height(0)
  pen.moveTo(0, before)
  for (let px = 2; px < vp.width + 2; px += 2) {
    const y = height(px)
    // Two equal heights off the canvas need no line between them. The pen still moves along, so
    // that the curve comes back in from the right place.
    if (y === before && (y < 0 || y > vp.height)) pen.moveTo(px, y)
    else pen.lineTo(px, y)
    before = y
  }
}

/**
 * Null when the option is off or no approximant can be built; callers then skip the curve.
 */
function padeOf({ c, a }: TaylorModel, { pade }: TaylorTabState) {
  const approximant = pade.on ? padeApproximant(c, pade.L, pade.M) : null
  return approximant && ((x: number) => padeValue(approximant, a, x))
}

const nameOf = (degree: number) => `T${subscriptDigits(degree)}`
/**
 * The height of the x axis, kept 10 pixels inside the canvas: at height 400, an axis at −50 gives
 * 10 and one at 600 gives 390.
 */
const handleHeight = (vp: Viewport) => Math.max(10, Math.min(vp.height - 10, vp.toScreenY(0)))
/**
 * Needs ascending values and gives undefined for an empty list: part 0.85 of 200 samples is index
 * 170.
 */
const quantile = (sorted: number[], part: number) => sorted[Math.floor(part * sorted.length)]
