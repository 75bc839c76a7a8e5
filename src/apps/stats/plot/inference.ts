/*
 * Turns the results of inference procedures into pictures: axis spans worked out at once, and a
 * `paint` closure that keeps the data and runs at each drawing. The spans are in data units, so
 * `paint` goes through the viewport for every pixel place and still fits after a resize. Within
 * `paint` the order matters, since later marks cover earlier ones: areas and bars go first, then
 * curves, then markers and labels. Normal curves, the interpolated density and the histograms come
 * from the private helpers at the end.
 */
import { distPlotRange } from '../../../domain/statistics/distributions/distribution.ts'
import { noncentralTDensity } from '../../../domain/statistics/distributions/noncentral-t.ts'
import { getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import type { TukeyComparisons } from '../../../domain/statistics/inference/analysis-of-variance.ts'
import { extent, type Numbers } from '../../../domain/statistics/lists.ts'
import type { NormalQq } from '../../../domain/statistics/nonparametric/normality.ts'
import type { BootstrapResult } from '../../../domain/statistics/sampling/bootstrap.ts'
import type { SamplingResult } from '../../../domain/statistics/sampling/sampling-of-mean.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawFunction, drawPolyline } from '../../../kit/plot/painters/data.ts'
import { drawDot, drawPath } from '../../../kit/plot/painters/plane.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { PowerResult } from '../inference/procedures/procedure.ts'
import { num } from '../parts/texts.ts'
import { drawLevel, drawMarker, paintArea, paintBar, paintPoints } from './marks.ts'
import { evenly, type Picture, type Span, widened } from './stats-plot.ts'

/** The charts of the inference procedures. */

export function drawPowerBells({ test, df = 1, delta, crit, tail }: PowerResult): Picture {
  // Four units on each side of both centres, 0 and `delta`, so that neither bell is cut short: a
  // `delta` of 2.5 gives -4 to 6.5.
  const range: Span = [Math.min(-4, delta - 4), Math.max(4, delta + 4)]
  const underH0 = test === 't' ? (x: number) => getDistribution('t').pdf(x, { nu: df }) : bell(0, 1)
  // The noncentral density is computed once on a grid over `range`, because `paint` asks for it at
  // every pixel column and again for the curve. The normal bell is cheap enough to ask directly.
  const underH1 = test === 't' ? tabulated((x) => noncentralTDensity(x, df, delta), range) : bell(delta, 1)
  // Relies on `crit` being in ascending order: the first value bounds the lower tail and the last
  // the upper one. With a single critical value both are the same element, and `tail` decides
  // which side counts.
  const rejects = (x: number) =>
    (tail !== 'greater' && x <= crit[0]!) || (tail !== 'less' && x >= crit.at(-1)!)
  return {
    x: range,
    y: [0, 1.18 * Math.max(underH0(0), ...evenly(range, 241).map(underH1))],
    paint(ctx, vp, colors) {
      paintArea(ctx, vp, underH0, rejects, withAlpha(colors.bad, 0.4))
      paintArea(ctx, vp, underH1, (x) => !rejects(x), withAlpha(colors.warn, 0.4))
      for (const x of crit) drawMarker(ctx, vp, colors, { x, color: colors.muted, label: num(x, 4) })
      for (const [name, f, x, color] of [
        ['H₀', underH0, 0, colors.series[0]!],
        ['H₁', underH1, delta, colors.series[2]!],
      ] as const) {
        drawFunction(ctx, vp, f, color, 2.2, range)
        writeLabel(ctx, { text: name, at: [vp.toScreenX(x), vp.toScreenY(f(x))], side: [0, -1], color })
      }
    },
  }
}

/**
 * The height stops at 1.08 rather than 1 so that a power close to 1 is not drawn on the upper
 * edge.
 */
export function drawPowerCurve({ curve, alpha, mu0, mu1, power }: PowerResult): Picture {
  const means = curve.map(({ mu }) => mu)
  const powers = curve.map((point) => point.power)
  return {
    x: extent(means),
    y: [0, 1.08],
    paint(ctx, vp, colors) {
      drawLevel(ctx, vp, alpha, colors.muted, [5, 4])
      drawPolyline(ctx, vp, means, powers, colors.series[2]!, 2.4)
      paintPoints(ctx, vp, colors, { x: [mu1], y: [power] }, colors.bad, 5)
      drawMarker(ctx, vp, colors, { x: mu0, color: colors.muted, label: `μ₀ = ${num(mu0, 5)}` })
    },
  }
}

export function drawBootstrapHistogram({ reps, ci, est }: BootstrapResult): Picture {
  // At most 60 bars; a bar is 1 wide if all the replicates coincide. The span below takes the
  // first and last of `reps` as its extremes, so they must come in ascending order.
  const { bars, width, top } = densityBars(reps, 60, 1)
  return {
    x: [reps[0]! - width, reps.at(-1)! + width],
    y: [0, 1.2 * top],
    yNumbers: false,
    paint(ctx, vp, colors) {
      for (const { from, height } of bars) {
        // A bar has one colour, so its middle decides: a bar cut by an end of the interval counts
        // as inside only when its midpoint is.
        const isInside = from + width / 2 >= ci[0] && from + width / 2 <= ci[1]
        const fill = withAlpha(isInside ? colors.series[0]! : colors.muted, 0.6)
        paintBar(ctx, vp, from, from + width, height, fill)
      }
      for (const x of ci) drawMarker(ctx, vp, colors, { x, color: colors.series[1]!, label: num(x, 4) })
      drawMarker(ctx, vp, colors, { x: est, color: colors.bad, label: `θ̂ = ${num(est, 4)}` })
    },
  }
}

export function drawTukeyIntervals({ pairs }: TukeyComparisons): Picture {
  // Zero joins the ends of the intervals so that the dashed line of no difference is in view even
  // when all of them lie on one side of it.
  const [low, high] = extent([0, ...pairs.flatMap(({ lo, hi }) => [lo, hi])])
  return {
    x: [low - 0.35 * (high - low), high + 0.05 * (high - low)],
    y: [0, pairs.length + 1],
    yNumbers: false,
    paint(ctx, vp, colors) {
      const zero = [vp.ymin, vp.ymax].map((y) => [0, y] as const)
      drawPath(ctx, vp, zero, { stroke: colors.muted, dash: [5, 4] })
      for (const [i, { a, b, lo, hi, diff, reject }] of pairs.entries()) {
        // Rows count downwards, so the first pair is on top: three pairs stand at 3, 2 and 1 in a
        // span from 0 to 4.
        const [y, color] = [pairs.length - i, reject ? colors.bad : colors.series[0]!]
        const ends = [lo, hi].map((x) => [x, y] as const)
        drawPath(ctx, vp, ends, { stroke: color, width: 2.4 })
        drawDot(ctx, vp, [diff, y], color)
        writeLabel(ctx, {
          text: `${b} − ${a}`,
          at: [vp.toScreenX(diff), vp.toScreenY(y)],
          side: [0, -1],
          gap: 6,
          size: 11,
        })
      }
    },
  }
}

export function drawResidualsVsFitted({
  fitted,
  residuals,
}: {
  fitted: Numbers
  residuals: Numbers
}): Picture {
  return {
    x: widened(extent(fitted), 0.05),
    y: widened(extent(residuals.concat(0)), 0.1),
    paint(ctx, vp, colors) {
      drawLevel(ctx, vp, 0, colors.muted)
      paintPoints(ctx, vp, colors, { x: fitted, y: residuals }, colors.series[0]!, 3.5)
    },
  }
}

export function drawQQ({ theo, sample, line }: NormalQq): Picture {
  return {
    x: [theo[0]! - 0.3, theo.at(-1)! + 0.3],
    y: widened(extent(sample), 0.08),
    paint(ctx, vp, colors) {
      drawFunction(ctx, vp, (x) => line.intercept + line.slope * x, colors.series[1]!, 1.8)
      paintPoints(ctx, vp, colors, { x: theo, y: sample }, colors.series[0]!, 3.5)
    },
  }
}

export function drawSamplingDistribution({ dist, P, mu, se, means }: SamplingResult): Picture {
  const ofMean = bell(mu, se)
  // The fallback of 1 keeps the bar width above zero when `se` is 0, where a width of 0 would put
  // a division by zero into the heights.
  const { bars, width, top } = densityBars(means, 50, se / 4 || 1)
  const height = 1.15 * Math.max(top, se ? ofMean(mu) : 1)
  return {
    x: extent([...distPlotRange(dist, P), mu - 4 * se, mu + 4 * se]),
    y: [0, height],
    paint(ctx, vp, colors) {
      const fill = withAlpha(colors.series[0]!, 0.45)
      for (const bar of bars) paintBar(ctx, vp, bar.from, bar.from + width, bar.height, fill)
      if (dist.kind === 'continuous') {
        // A density may shoot up without bound near a point. Cutting it at twice the height of the
        // picture keeps the curve finite while it still leaves through the top.
        drawFunction(ctx, vp, (x) => Math.min(dist.pdf(x, P), 2 * height), withAlpha(colors.muted, 0.6), 1.6)
      }
      drawFunction(ctx, vp, ofMean, colors.bad, 2.4)
      drawMarker(ctx, vp, colors, { x: mu, color: colors.muted, label: `μ = ${num(mu, 4)}` })
    },
  }
}

function bell(mu: number, sigma: number) {
  const normal = getDistribution('normal')
  return (x: number) => normal.pdf(x, { mu, sigma })
}

/** For a density that is too costly to ask at each pixel. */
function tabulated(f: (x: number) => number, [low, high]: Span) {
  // 241 values make 240 equal steps. Over -4 to 8 a step is 0.05, so x = 1.02 falls at place 100.4
  // and gets the value of entry 100 plus 0.4 of the way to entry 101.
  const table = evenly([low, high], 241).map(f)
  return (x: number) => {
    const at = ((x - low) / (high - low)) * 240
    // Held to 0..239 so that entry `i + 1` exists, also at the upper end. Outside the span the end
    // segment is prolonged, and the result is kept from going below 0.
    const i = Math.min(239, Math.max(0, Math.floor(at)))
    return Math.max(0, table[i]! + (at - i) * (table[i + 1]! - table[i]!))
  }
}

/** A histogram of area 1; `spareWidth` serves when all the values are equal. */
function densityBars(values: Numbers, most: number, spareWidth: number) {
  // The square root of the number of values, but between 10 and `most`: 50 values give 10 bars and
  // 400 give 20. An empty list gives 0 bars, and `top` is then 0.
  const count = values.length && Math.min(most, Math.max(10, Math.round(Math.sqrt(values.length))))
  const [min, max] = extent(values)
  const width = max > min ? (max - min) / count : spareWidth
  const bars = Array.from({ length: count }, (_, i) => ({ from: min + i * width, height: 0 }))
  for (const x of values) {
    // The largest value would fall one place past the last bar, so it is put into that bar. Each
    // value adds 1 / (n · width) of height, which makes the areas add up to 1 and lets a density
    // be drawn over the bars.
    bars[Math.min(count - 1, Math.floor((x - min) / width))]!.height += 1 / (values.length * width)
  }
  return { bars, width, top: Math.max(0, ...bars.map(({ height }) => height)) }
}
