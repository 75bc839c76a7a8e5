/*
 * Turns a distribution into a Picture: axis ranges plus a paint function that draws later on the
 * given viewport. Continuous ones become a curve with a filled area, discrete ones a row of bars,
 * and both ask shadePredicate which x belong to the region. drawTestDistribution reuses these for
 * a test, choosing a range that suits the critical values and adding a marker at the statistic.
 */
import {
  type DistributionParams,
  type DistributionSpec,
  distPlotRange,
  distQuantile,
  type ProbabilityType,
} from '../../../domain/statistics/distributions/distribution.ts'
import { getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import type { TestResult } from '../../../domain/statistics/inference/test-result.ts'
import type { Numbers } from '../../../domain/statistics/lists.ts'
import { drawFunction, finiteRange } from '../../../kit/plot/painters/data.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { num, statSymbolText } from '../parts/texts.ts'
import { drawMarker, paintArea, paintBar } from './marks.ts'
import { evenly, type Picture, type Span } from './stats-plot.ts'

/** A distribution with a region shaded. */

export interface Shade {
  type: ProbabilityType
  a: number
  b?: number
  /** The bounds belong to a region of type `outside`. */
  inclusive?: boolean
}

function shadePredicate(region: Shade | null, discrete: boolean): (x: number) => boolean {
  if (!region) return () => false
  // A missing b becomes NaN, and comparisons with NaN are false: 'between' then shades nothing and
  // 'outside' only the lower side.
  const { a, b = Number.NaN, inclusive } = region
  const holds: Record<ProbabilityType, (x: number) => boolean> = {
    le: (x) => x <= a,
    // Strictness matters only for bars, where the one at a has a probability of its own: x < 3
    // leaves bar 3 unshaded. On a curve a single point has no area, so the bound is included.
    lt: (x) => (discrete ? x < a : x <= a),
    ge: (x) => x >= a,
    gt: (x) => (discrete ? x > a : x >= a),
    eq: (x) => x === a,
    between: (x) => x >= a && x <= b,
    outside: (x) => (inclusive ? x <= a || x >= b : x < a || x > b),
  }
  return holds[region.type]
}

export function drawDistribution(
  dist: DistributionSpec,
  P: DistributionParams,
  shade: Shade | null,
  { range = distPlotRange(dist, P), tone }: { range?: Span; tone?: 'bad' } = {},
): Picture {
  const pdf = (x: number) => dist.pdf(x, P)
  if (dist.kind === 'discrete') return drawBars(pdf, range, shade, tone)

  const peak = finiteRange(evenly(range, 301).map(pdf))[1]
  // The density at the median is the yardstick for a normal height. With a peak of 50 and 0.5 at
  // the median, top is 1.5 rather than 50. A median density of 0 gives no yardstick, so the peak
  // is used.
  const atMedian = pdf(distQuantile(dist, P, 0.5))
  // A spike near a pole would flatten the rest.
  const top = (atMedian > 0 ? Math.min(peak, 3 * atMedian) : peak) || 1
  // Cuts the curve at 1.1 times top, just under the frame's 1.18, so a capped spike still shows as
  // a flat line inside the picture.
  const f = (x: number) => Math.min(pdf(x), 1.1 * top)
  return {
    x: range,
    y: [0, 1.18 * top],
    paint(ctx, vp, colors) {
      const fill = withAlpha(tone ? colors[tone] : colors.series[1]!, 0.35)
      paintArea(ctx, vp, f, shadePredicate(shade, false), fill)
      drawFunction(ctx, vp, f, colors.series[0]!, 2.2)
    },
  }
}

/** The statistic's distribution under H₀ with the critical region; null for a test that has none to show. */
export function drawTestDistribution(test: TestResult & { pmf?: Numbers }): Picture | null {
  const { pmf, dist, stat, region } = test
  let picture: Picture
  // A table of probabilities takes precedence over a named distribution. Places beyond the table
  // count as 0, since the range may stretch past it to reach the statistic.
  if (pmf) picture = drawBars((k) => pmf[k] ?? 0, tableRange(pmf, stat), region, 'bad')
  else if (dist) {
    const spec = getDistribution(dist.id)
    picture = drawDistribution(spec, dist.params, region, {
      range: testRange(spec, dist.params, test),
      tone: 'bad',
    })
  } else return null
  return {
    ...picture,
    paint(ctx, vp, colors) {
      // The marker has to come after the distribution, or the fill would cover it.
      picture.paint(ctx, vp, colors)
      if (!Number.isFinite(stat)) return
      const label = `${statSymbolText(test.statSym)} = ${num(stat, 5)}`
      drawMarker(ctx, vp, colors, { x: stat, label, color: test.reject ? colors.bad : colors.good })
    },
  }
}

/** The whole numbers that get a bar: all of the range, or at most 600 spread over it. */
export function barPlaces([start, end]: Span): number[] {
  const first = Math.ceil(start)
  // From 0 to 599 the stride is 1 and gives 600 bars; from 0 to 1000 it is 2 and gives 501. A
  // range without a whole number gives an empty list.
  const stride = Math.max(1, Math.ceil((end - first) / 599))
  return Array.from({ length: Math.floor((end - first) / stride) + 1 }, (_, i) => first + i * stride)
}

function drawBars(p: (k: number) => number, range: Span, shade: Shade | null, tone?: 'bad'): Picture {
  const places = barPlaces(range)
  // A single bar has no neighbour to measure from; the NaN then falls back to a stride of 1.
  const stride = (places[1] ?? Number.NaN) - places[0]! || 1
  // Thinned-out bars could skip the very one to be shaded: with places 0, 2, 4, … the bar at 7 has
  // to be added.
  if (stride > 1 && shade?.type === 'eq' && Number.isInteger(shade.a)) places.push(shade.a)
  const heights = places.map(p)
  const isShaded = shadePredicate(shade, true)
  return {
    x: [range[0] - 1, range[1] + 1],
    y: [0, 1.18 * Math.max(1e-12, ...heights)],
    paint(ctx, vp, colors) {
      // The width is worked out on the scale of vp.sx and divided back into x units. With sx = 20
      // and stride 1 it is 0.7 · 20 + 1 = 15, so half is 7.5 / 20 = 0.375. The cap of 18 stops
      // bars growing when few are shown.
      const half = (Math.min(18, 0.7 * vp.sx * stride) + 1) / 2 / vp.sx
      const inside = withAlpha(tone ? colors[tone] : colors.series[1]!, 0.9)
      const outside = withAlpha(colors.series[0]!, 0.45)
      for (const [i, k] of places.entries()) {
        paintBar(ctx, vp, k - half, k + half, heights[i]!, isShaded(k) ? inside : outside)
      }
    },
  }
}

/** Without the ends of the table that are too low to see, unless the statistic lies there. */
function tableRange(pmf: Numbers, stat: number): Span {
  const isKept = (p: number) => p >= 1e-5
  return [
    Math.min(Math.floor(stat), Math.max(0, pmf.findIndex(isKept))),
    Math.max(Math.ceil(stat), pmf.findLastIndex(isKept)),
  ]
}

function testRange(spec: DistributionSpec, params: DistributionParams, { critical, stat }: TestResult): Span {
  // Infinite critical values mark an open side and would stretch the axis without end.
  const bounds = critical.filter(Number.isFinite)
  // For 'normal' and 't' the axis is symmetric and at least ±4. A critical value of 1.96 gives
  // 2.74 and leaves it at 4, while 12.7 widens it to 17.78.
  const reach = Math.max(4, ...bounds.map((value) => 1.4 * Math.abs(value)))
  let [low, high] = spec.id === 'normal' || spec.id === 't' ? [-reach, reach] : distPlotRange(spec, params)
  for (const value of bounds) {
    if (value > high) high = 1.25 * value
    if (value < low) low = 1.25 * value
  }
  const span = high - low
  // The axis follows the statistic only for a moderate distance. On [-4, 4] the span is 8, so 6
  // moves the end to 6.64, but 20 lies 16 beyond, over the limit of 12, and the range stays,
  // keeping the curve readable.
  if (stat > high && stat - high < 1.5 * span) high = stat + 0.08 * span
  if (stat < low && low - stat < 1.5 * span) low = stat - 0.08 * span
  return [low, high]
}
