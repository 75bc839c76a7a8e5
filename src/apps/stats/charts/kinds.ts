/*
 * Turns the lists and settings of the state into charts, through a table that gives each kind its
 * controls and its maker. A maker computes the data, the axis ranges and the notes at once, and
 * returns a `paint` closure that works later with the current viewport. Histogram, polygon and
 * ogive start from the same classes, and the last two also share the drawing of a broken line.
 * Lists that cannot be paired make the scatter chart throw a `StatsError`.
 */
import { type ClassTable, frequencyTable } from '../../../domain/statistics/descriptive/frequency-tables.ts'
import { pearsonR } from '../../../domain/statistics/inference/correlation.ts'
import { extent, pairClean } from '../../../domain/statistics/lists.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawPolyline } from '../../../kit/plot/painters/data.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { filledList, hasData, listLabel, listValues } from '../data/lists.ts'
import { classDigits, classesOf, classesText } from '../descriptive/sample.ts'
import { num } from '../parts/texts.ts'
import { paintBar, paintPoints } from '../plot/marks.ts'
import { type Picture, widened } from '../plot/stats-plot.ts'
import { type StatsState, shownPair, shownSample } from '../state.ts'
import { boxPlots } from './boxes.ts'

/** A picture and the sentences that say how to read it. */
type Chart = Picture & { notes: string[] }

/** Each kind of chart: the controls that it needs, and what it makes of the lists and the settings. */
export const CHARTS = {
  hist: { controls: ['list', 'freq', 'rule', 'width'], make: histogram },
  poly: { controls: ['list', 'freq', 'rule', 'width'], make: frequencyPolygon },
  ogive: { controls: ['list', 'freq', 'rule', 'width'], make: ogive },
  box: { controls: ['list', 'freq', 'method', 'beside'], make: boxPlots },
  bars: { controls: ['list', 'freq'], make: valueBars },
  scatter: { controls: ['x', 'y'], make: scatter },
} as const satisfies Record<StatsState['charts']['kind'], unknown>

function histogram(state: StatsState): Chart {
  const classes = classesFor(state)
  const { rows } = classes
  const writeBounds = boundsWriter(classes)
  // The y axis leaves 5 % above the tallest bar. The usual x numbers are off because `writeBounds`
  // puts the class bounds there.
  return {
    x: [rows[0]!.lower, rows.at(-1)!.upper],
    y: [0, 1.05 * Math.max(...rows.map(({ f }) => f))],
    xNumbers: false,
    notes: [classesText(classes), 'Altura: frecuencia absoluta fᵢ de cada clase.'],
    paint(ctx, vp, colors) {
      const fill = withAlpha(colors.series[0]!, 0.7)
      for (const { lower, upper, f } of rows) paintBar(ctx, vp, lower, upper, f, fill)
      writeBounds(ctx, vp, colors)
    },
  }
}

function frequencyPolygon(state: StatsState): Chart {
  const classes = classesFor(state)
  const { rows, width } = classes
  // One empty class is added at either end so that the line returns to zero: marks 5, 15 and 25
  // with width 10 give points at -5, 5, 15, 25 and 35.
  return brokenLine(
    [rows[0]!.value - width, ...rows.map(({ value }) => value), rows.at(-1)!.value + width],
    [0, ...rows.map(({ f }) => f), 0],
    [
      classesText(classes),
      'Frecuencia fᵢ sobre la marca de cada clase; el polígono se cierra en las clases vecinas.',
    ],
  )
}

function ogive(state: StatsState): Chart {
  const classes = classesFor(state)
  const { rows } = classes
  // There is one point more than classes, since nothing has accumulated at the first lower bound.
  // Classes 0–10 and 10–20 with frequencies 3 and 2 give (0, 0), (10, 3) and (20, 5).
  return brokenLine(
    [rows[0]!.lower, ...rows.map(({ upper }) => upper)],
    [0, ...rows.map(({ F }) => F)],
    [classesText(classes), 'Frecuencia acumulada Fᵢ sobre el límite superior de cada clase.'],
  )
}

function valueBars(state: StatsState): Chart {
  const { rows } = frequencyTable(listValues(state, shownSample(state)))
  const values = rows.map(({ value }) => value)
  // The smallest step between neighbours: values 1, 2 and 5 give steps 1 and 3, so 1. After
  // `slice(1)`, index `i` points at the previous value in the full list. A single value has no
  // step and gives 0.
  const gap = rows.length > 1 ? extent(values.slice(1).map((value, i) => value - values[i]!))[0] : 0
  const [low, high] = widened(extent(values))
  return {
    x: [low - gap / 2, high + gap / 2],
    y: [0, extent(rows.map(({ f }) => f))[1]],
    notes: [`${rows.length} valor(es) distinto(s). Altura: las veces que aparece cada uno.`],
    paint(ctx, vp, colors) {
      // Half a bar is 35 % of the gap, so bars at 1 and 2 leave 0.3 between them, and it never
      // passes 24 pixels. With a gap of 0 the `Infinity` leaves the pixel limit to decide.
      const half = Math.min(0.35 * (gap || Infinity), 24 / vp.sx)
      // NaN equals no pixel, so the first bar is always drawn.
      let [column, tallest] = [Number.NaN, 0]
      for (const { value, f } of rows) {
        // Of the bars that share a pixel, only the taller ones show.
        const px = Math.round(vp.toScreenX(value))
        if (px === column && f <= tallest) continue
        ;[column, tallest] = [px, f]
        paintBar(ctx, vp, value - half, value + half, f, colors.series[0]!)
      }
    },
  }
}

/** With one list alone, its values by their rows. */
function scatter(state: StatsState): Chart {
  const { x, y } = shownPair(state, state.charts)
  const xs = filledList(state, x)
  const ys = state.lists[y]
  const isPaired = hasData(ys)
  const rowNumbers = () => xs.map((_, row) => row + 1)
  // Without a second list the values move to the y axis: 4, 7 and 9 become (1, 4), (2, 7) and (3,
  // 9).
  const points = isPaired ? pairClean(xs, ys) : pairClean(rowNumbers(), xs)
  const n = points.x.length
  // Has to come before the ranges and the correlation, which need at least one point.
  if (!n) throw new StatsError(`Ninguna fila tiene un dato en ${x} y otro en ${y}.`)
  return {
    x: widened(extent(points.x)),
    y: widened(extent(points.y)),
    margin: 0.1,
    notes: [
      isPaired
        ? `${listLabel(state, y)} frente a ${listLabel(state, x)}: ${n} punto(s), r = ${num(pearsonR(points.x, points.y), 4)}.`
        : `${y} está vacía: se dibuja cada dato de ${x} sobre su número de fila.`,
    ],
    paint: (ctx, vp, colors) => paintPoints(ctx, vp, colors, points, colors.series[0]!, 4.5),
  }
}

/** A single value cannot be grouped, but it can be drawn: in the class that two of it would make. */
function classesFor(state: StatsState): ClassTable {
  const values = listValues(state, shownSample(state))
  if (values.length > 1) return classesOf(values, state)
  // Doubling the value makes the counts 2, so the frequencies and `n` are set back to 1 below.
  const classes = classesOf([...values, ...values], state)
  return { ...classes, n: 1, rows: classes.rows.map((row) => ({ ...row, f: 1, F: 1 })) }
}

/** Numbers the x axis with the bounds of the classes, or with their only values, as many as have room. */
function boundsWriter(classes: ClassTable): PlotPainter {
  const { rows, start, isCentred } = classes
  const digits = classDigits(classes)
  // Centred classes get one number under each mark; the others get one more number than there are
  // classes.
  const bounds = isCentred ? rows.map(({ value }) => value) : [start, ...rows.map(({ upper }) => upper)]
  return (ctx, vp, colors) => {
    const look = { size: 11, weight: 500, color: colors.label, side: [0, 1] as const, gap: 9, reach: 0 }
    for (const bound of bounds)
      writeLabel(ctx, { ...look, text: num(bound, digits), at: [vp.toScreenX(bound), vp.toScreenY(0)] })
  }
}

/**
 * `x` and `y` must have the same length and order, for they are joined point by point. The ranges
 * come from the same points, so the line fits exactly.
 */
function brokenLine(x: number[], y: number[], notes: string[]): Chart {
  return {
    x: extent(x),
    y: extent(y),
    notes,
    paint(ctx, vp, colors) {
      drawPolyline(ctx, vp, x, y, colors.series[0]!, 2.2)
      // Longer lines go without markers. The limit of 102 points is a polygon of 100 classes with
      // its two closing points, or an ogive of 101 classes.
      if (x.length <= 102) paintPoints(ctx, vp, colors, { x, y }, colors.series[0]!)
    },
  }
}
