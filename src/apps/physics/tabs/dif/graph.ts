/*
 * Paints the two plots of the tab: the relative intensity across the screen, and the magnified
 * pair of spectral lines. Both sample their curves first, then fill areas and stroke lines on top,
 * with `trace` leaving a path on the canvas that the next fill or stroke uses. Marks are painted
 * at once, but their texts are gathered as captions and handed over together at the end. World x
 * is a place on the screen's axis, and y is I/I₀.
 */
import { airy, rayleighDip, sincSquared } from '../../../../domain/physics/diffraction/factors.ts'
import type { Rgb } from '../../../../domain/physics/diffraction/light.ts'
import { closestLinePair, gratingOrder, lupaRange } from '../../../../domain/physics/diffraction/orders.ts'
import { sampleIntensityCurve } from '../../../../domain/physics/diffraction/profile.ts'
import {
  hasSlits,
  imageCentre,
  lineIntensity,
  phaseRate,
  placeOfSine,
  sineAt,
  sourceLines,
} from '../../../../domain/physics/diffraction/setup.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../kit/format.ts'
import { fillDisc, withStops } from '../../kit/painters/bodies.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawDimension } from '../../kit/painters/dimension.ts'
import { drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { isDarkTheme } from '../../kit/tones.ts'
import { cssColour, graphLineColour, signed } from './look.ts'
import { firstSine, markedOrders, minimaOf } from './marks.ts'
import type { DiffractionState } from './settings.ts'

/** I/I₀ across the screen; `cols` are the screen's colours, which fill the curve of several wavelengths. */
export function drawIntensity(
  sheet: Sheet,
  state: DiffractionState,
  cols: readonly Rgb[],
  width: number,
): void {
  const { ctx, vp, colors } = sheet
  // Two samples per pixel, within 300 and 1800: a plot 400 px wide takes 800.
  const { x, I, shares, lines, isBand } = sampleIntensityCurve(
    state,
    vp.xmin,
    vp.xmax,
    Math.round(clamp(2 * vp.width, 300, 1800)),
  )
  // The dashed curves below are computed for this first line, even when there are two.
  const { nm } = lines[0]!
  const own = graphLineColour(nm, colors)
  const alpha = isBand ? 0.8 : isDarkTheme(colors) ? 0.55 : 0.42
  // A single wavelength fades downwards in its own colour. Several take the colours of the screen
  // from left to right, each stop at the middle of its column: with 4 columns they stand at 0.125,
  // 0.375, 0.625 and 0.875.
  ctx.fillStyle =
    lines.length === 1
      ? withStops(ctx.createLinearGradient(0, vp.toScreenY(1), 0, vp.toScreenY(0)), [
          [0, withAlpha(own, alpha)],
          [1, withAlpha(own, isBand ? alpha : 0.05)],
        ])
      : withStops(
          ctx.createLinearGradient(0, 0, vp.width, 0),
          cols.map((rgb, c) => [(c + 0.5) / cols.length, cssColour(rgb, alpha)]),
        )
  // The fill goes first, so that the curves stay visible over it.
  fillUnder(sheet, x, I)

  function drawDashed(intensity: (x: number) => number, color: string, dash: number[]) {
    trace(sheet, x, x.map(intensity))
    strokePath(ctx, color, 1.6, dash)
  }
  const phase = (micrometres: number, at: number) => phaseRate(micrometres, nm) * sineAt(state, at)
  // With more than two lines, one envelope or one set of marks would no longer describe the whole
  // pattern.
  const isSimple = lines.length <= 2
  if (isSimple && hasSlits(state))
    drawDashed((at) => sincSquared(phase(state.a, at)), withAlpha(colors.bad, 0.85), [2, 4])
  if (isSimple && state.mode === 'rect')
    drawDashed((at) => sincSquared(phase(state.b, at)), withAlpha(colors.ink, 0.6), [6, 4])
  // Each star brings half of the total, so its own peak is 0.5 and the halves would reach 1 if
  // both fell on the same place. In other modes the list is empty.
  for (const [star, side] of state.mode === 'rayleigh' ? [-1, 1].entries() : []) {
    drawDashed((at) => airy(phase(state.D, at - side * imageCentre(state))) / 2, colors.series[star]!, [6, 4])
  }
  for (const [line, share] of shares.entries()) {
    trace(sheet, x, share)
    strokePath(ctx, withAlpha(graphLineColour(lines[line]!.nm, colors), 0.8), 1.2)
  }
  const total = state.mode === 'rayleigh' ? colors.series[4]! : lines.length === 1 ? own : colors.ink
  trace(sheet, x, I)
  // With the curves of the separate lines beneath, the total is drawn thinner to leave them
  // readable.
  strokePath(ctx, total, shares.length ? 0.6 * width : width)

  const captions: Caption[] = state.marks && isSimple ? drawMarks(sheet, state) : []
  if (isBand)
    captions.unshift({ text: 'franjas más finas que un píxel', at: [8, 16], color: colors.muted, size: 11 })
  drawCaptions(sheet, captions, 10)
}

/** The closest pair of lines, each and together. */
export function drawMagnifier(sheet: Sheet, state: DiffractionState, width: number): void {
  const { ctx, vp, colors } = sheet
  const captions: Caption[] = [
    {
      text: `lupa · orden ${state.ms} · θ (°)`,
      at: [vp.width - 6, 14],
      color: colors.muted,
      align: 'right',
      size: 11,
    },
  ]
  // Without a range for this order the pair is empty: no peaks or captions follow, the total is a
  // flat line at 0, and the zero `weight` divides nothing.
  const pair = lupaRange(state) ? closestLinePair(state) : []
  const count = Math.max(400, 2 * Math.round(vp.width))
  // The assertion relies on the range check above: both lines must have this order.
  const peaks = pair.map(({ nm }) => gratingOrder(state, nm, state.ms)!)
  // A peak can be narrower than the sampling step, so its top and the points one `hw` to either
  // side are added. Sorting is needed because `trace` joins the samples in the order given.
  const x = [
    ...Array.from({ length: count + 1 }, (_, k) => vp.toWorldX((k * vp.width) / count)),
    ...peaks.flatMap(({ x, hw }) => [x - hw, x, x + hw]),
  ].sort((one, other) => one - other)
  // Dividing by the summed weights keeps the total at or below 1: weights 2 and 1 give peaks of
  // 2/3 and 1/3.
  const weight = pair.reduce((sum, { w }) => sum + w, 0)
  const shares = pair.map(({ nm, w, label = '' }, at) => {
    const share = x.map(lineIntensity(state, nm)).map((intensity) => (w * intensity) / weight)
    const color = graphLineColour(nm, colors)
    ctx.fillStyle = withAlpha(color, 0.28)
    fillUnder(sheet, x, share)
    // Strokes the path left by `fillUnder`, including its two ends down to zero.
    strokePath(ctx, withAlpha(color, 0.9), 1.3)
    const [px, py] = toScreen(vp, [peaks[at]!.x, w / weight])
    const text = `${label} ${formatDecimal(nm, 6)} nm`.trim()
    // The first label ends 10 px left of its peak and the second starts 10 px right of its own,
    // which keeps close peaks legible.
    captions.push({ text, at: [px + (at ? 10 : -10), py - 6], color, align: at ? 'left' : 'right', size: 11 })
    return share
  })
  // Different wavelengths do not interfere, so the intensities are added point by point.
  trace(
    sheet,
    x,
    x.map((_, k) => shares.reduce((sum, share) => sum + share[k]!, 0)),
  )
  strokePath(ctx, colors.ink, width)
  drawCaptions(sheet, captions)
}

/**
 * Leaves the path open for the caller to stroke or fill. On a fresh canvas path the first `lineTo`
 * acts as a `moveTo`.
 */
function trace({ ctx, vp }: Sheet, x: readonly number[], values: readonly number[]) {
  ctx.beginPath()
  for (let k = 0; k < x.length; k++) ctx.lineTo(vp.toScreenX(x[k]!), vp.toScreenY(values[k]!))
}

/**
 * The added points at height 0 at both ends close the area on the axis instead of along a slanted
 * chord.
 */
function fillUnder(sheet: Sheet, x: readonly number[], values: readonly number[]) {
  trace(sheet, [x[0]!, ...x, x.at(-1)!], [0, ...values, 0])
  sheet.ctx.fill()
}

function drawMarks({ ctx, vp, colors }: Sheet, state: DiffractionState): Caption[] {
  const { nm } = sourceLines(state)[0]!
  const captions: Caption[] = []
  // The place of the first minimum, or of the first order behind several slits; the spans below
  // end here.
  const first = placeOfSine(state, firstSine(state, nm))
  const intensity = lineIntensity(state, nm)

  function dot(point: Point, color: string, text = '', radius = 3.4, drop = -8) {
    const [x, y] = toScreen(vp, point)
    fillDisc(ctx, [x, y], radius, color)
    strokePath(ctx, colors.bg, 1)
    if (text) captions.push({ text, at: [x, y + drop], color, align: 'center', size: 11 })
  }
  // Measures from `from` to `first`: −3 to 3 mm reads 6 mm. If the dimension is not drawn, its
  // guides and text are dropped too.
  function span(from: number, height: number, name: string) {
    const [start, end] = [toScreen(vp, [from, height]), toScreen(vp, [first, height])]
    if (!drawDimension(ctx, start, end, withAlpha(colors.ink, 0.6))) return
    for (const [x, y] of [start, end])
      drawSegment(ctx, [x, y - 8], [x, y + 30], withAlpha(colors.ink, 0.6), 1, [3, 3])
    const text = `${name} = ${formatMeasure(first - from, 'mm', 3)}`
    captions.push({ text, at: [end[0] + 6, end[1] + 4], color: colors.ink, size: 11 })
  }

  if (state.mode === 'single') {
    span(-first, 0.5, '2y₁')
    // The β of the first two side maxima, where tan β = β. There sinc² is 0.0472 and 0.0165,
    // captioned as percentages on the right side alone.
    for (const beta of [4.4934, 7.7253]) {
      const [x, height] = [placeOfSine(state, beta / phaseRate(state.a, nm)), sincSquared(beta)]
      // No angle sends light there, as the sine would be too large.
      if (Number.isNaN(x)) continue
      dot([-x, height], colors.warn)
      dot([x, height], colors.warn, formatMeasure(100 * height, '%', 3), 3.4, -16)
    }
    for (const { m, x } of minimaOf(state, nm, state.a, 6))
      dot([x, 0], colors.muted, Math.abs(m) <= 3 ? signed(m) : '', 2.6, -6)
  } else if (hasSlits(state)) {
    span(0, 0.55, 'Δy')
    for (const { m, x, isMissing } of markedOrders(state, vp)) {
      if (!isMissing) dot([x, intensity(x)], graphLineColour(nm, colors), signed(m))
      else {
        // A missing order is a ring on the axis: a disc of 5.5 px with a smaller one in the
        // background colour over it.
        dot([x, 0], colors.bad, `falta ${signed(m)}`, 5.5, -22)
        fillDisc(ctx, toScreen(vp, [x, 0]), 3.2, colors.bg)
      }
    }
  } else if (state.mode === 'rayleigh') {
    for (const x of [-imageCentre(state), imageCentre(state)]) {
      drawSegment(
        ctx,
        toScreen(vp, [x, -0.05]),
        toScreen(vp, [x, 1.08]),
        withAlpha(colors.warn, 0.8),
        1,
        [4, 4],
      )
    }
    const dip = rayleighDip(state.sep)
    // The label goes below the dot while there is room, and above it once the valley is down to
    // 0.25 or less.
    if (dip !== null)
      dot(
        [0, intensity(0)],
        colors.good,
        `valle ${formatMeasure(100 * dip, '%', 3)} del pico`,
        4,
        intensity(0) > 0.25 ? 20 : -20,
      )
  } else if (state.mode !== 'spectro') span(0, 0.42, state.mode === 'rect' ? 'y₁' : 'r₁')
  return captions
}
