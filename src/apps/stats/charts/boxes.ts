/*
 * Builds a picture of one or more box plots on a shared scale, with a sentence for each box that
 * gives its figures. The boxes are computed once from the state, and the returned `paint` closure
 * draws from them at whatever viewport it receives. The shown list always comes first, followed by
 * its comparisons.
 */
import type { QuartileMethod } from '../../../domain/statistics/descriptive/quartiles.ts'
import { summarize } from '../../../domain/statistics/descriptive/summary.ts'
import { extent, type Numbers } from '../../../domain/statistics/lists.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { hasData, type ListName, listLabel, listValues, namedLists } from '../data/lists.ts'
import { firstValuesText, intervalText, num } from '../parts/texts.ts'
import { paintPoints } from '../plot/marks.ts'
import { widened } from '../plot/stats-plot.ts'
import { type StatsState, shownSample } from '../state.ts'

/** The box of the chosen list, and beside it on the same scale those of the lists that it is compared with. */
export function boxPlots(state: StatsState) {
  const boxes = [shownSample(state), ...comparedWith(state)].map((name) => ({
    label: listLabel(state, name),
    ...boxOf(listValues(state, name), state.desc.method),
  }))
  const paint: PlotPainter = (ctx, vp, colors) => {
    for (const [i, { label, q1, median, q3, whiskers, outliers }] of boxes.entries()) {
      const color = colors.series[i]!
      // Each box has a band one unit high, the first on top: two boxes lie at 1.4 and 0.4 on an
      // axis from 0 to 2. Being 0.1 below the middle of the band leaves more room above for the
      // label.
      const level = boxes.length - i - 0.6
      const [middle, half] = [vp.toScreenY(level), Math.min(26, 0.22 * vp.sy)]
      const [low, left, center, right, high] = [whiskers[0], q1, median, q3, whiskers[1]].map((x) =>
        vp.toScreenX(x),
      ) as [number, number, number, number, number]
      // With `reach` 0 this is a horizontal whisker; with equal ends it is a vertical stroke, for
      // the caps and the median.
      const line = (x0: number, x1: number, reach: number, width = 1.6) => {
        ctx.beginPath()
        ctx.moveTo(x0, middle - reach)
        ctx.lineTo(x1, middle + reach)
        strokePath(ctx, color, width)
      }
      ctx.beginPath()
      ctx.rect(left, middle - half, right - left, 2 * half)
      ctx.fillStyle = withAlpha(color, 0.25)
      ctx.fill()
      strokePath(ctx, color, 1.6)
      line(low, left, 0)
      line(right, high, 0)
      for (const end of [low, high]) line(end, end, half / 2)
      line(center, center, half, 3)
      paintPoints(ctx, vp, colors, { x: outliers, y: outliers.map(() => level) }, colors.bad)
      writeLabel(ctx, {
        text: label,
        at: [vp.toScreenX(median), middle],
        side: [0, -1],
        gap: half + 4,
        color,
      })
    }
  }
  // The x range comes from the minimum and maximum, not from the whiskers, so that outliers fit in
  // too.
  return {
    x: widened(extent(boxes.flatMap(({ min, max }) => [min, max]))),
    y: [0, boxes.length] as const,
    yNumbers: false,
    notes: boxes.map(
      ({ label, q1, median, q3, whiskers, outliers }) =>
        `${label}: Q₁ = ${num(q1, 8)}, mediana = ${num(median, 8)}, Q₃ = ${num(q3, 8)}; bigotes ${intervalText(whiskers, 8)}; atípicos: ${firstValuesText(outliers) || 'ninguno'}.`,
    ),
    paint,
  }
}

/**
 * Comparisons are kept per list. The list itself and those without data are left out, so no box is
 * drawn twice beside itself or from nothing.
 */
export function comparedWith(state: StatsState): ListName[] {
  const list = shownSample(state)
  const marked = namedLists(state.comparisons[list] ?? '')
  return marked.filter((name) => name !== list && hasData(state.lists[name]))
}

/** The whiskers end at the last data inside the fences, and never inside the box. */
function boxOf(values: Numbers, method: QuartileMethod) {
  const summary = summarize(values, { method })
  const { fences, q1, q3 } = summary
  // An interpolated quartile can lie beyond the last datum inside the fence; adding `q1` and `q3`
  // stops the whisker from turning back into the box.
  return {
    ...summary,
    whiskers: extent(values.filter((x) => x >= fences[0] && x <= fences[1]).concat(q1, q3)),
  }
}
