/*
 * Paints the signal with its partial sum, and the harmonics as bars. `fitSignal` only sets the
 * visible range and `drawSignal` only paints, so the signal can be redrawn without moving the
 * view; `drawSpectrum` does both each time. The painting itself happens in the callbacks given to
 * `plot.draw`, where later calls cover earlier ones. The heights and curves come from the
 * coefficients `c` of the signal.
 */
import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { drawPoints, drawPolyline, finiteRange, robustRange } from '../../../kit/plot/painters/data.ts'
import { drawCaption, drawGuide, fillBand, nameCurve } from '../../../kit/plot/painters/notes.ts'
import type { PlotCanvas } from '../../../kit/plot/plot-canvas.ts'
import { type ThemeColors, withAlpha } from '../../../kit/plot/theme-colors.ts'
import {
  amplitudePhase,
  harmonicEnergies,
  harmonicValue,
  partialSumValue,
} from '../harmonics/coefficients.ts'
import type { Signal } from '../harmonics/signal.ts'
import type { FourierSeriesState } from '../state.ts'

/** The same for a harmonic's curve, its bar and its circle. */
export const harmonicColor = ({ series }: ThemeColors, n: number) => series[(n + 1) % series.length]!

/** Two periods. */
export function fitSignal(plot: PlotCanvas, { f, c: { L }, regularity }: Signal): void {
  // An unbounded signal has no useful largest value, so it takes `robustRange`. Otherwise 401
  // samples run from −L to L in steps of L/200, both ends included.
  let [lo, hi] =
    regularity === 'unbounded'
      ? robustRange(f, -L, L)
      : finiteRange(Array.from({ length: 401 }, (_, i) => f(L * (i / 200 - 1))))
  // A constant would give a range without height: f = 3 becomes [2, 4], and with the margin 1.64
  // to 4.36.
  if (hi <= lo) [lo, hi] = [lo - 1, hi + 1]
  const room = 0.18 * (hi - lo)
  plot.fit(-2 * L, 2 * L, lo - room, hi + room, 0.02)
}

/** The signal and its partial sum; `cursor` is the x that the epicycles are drawing. */
export function drawSignal(
  plot: PlotCanvas,
  signal: Signal,
  state: FourierSeriesState,
  cursor: number | null,
): void {
  const { f, c, jumps } = signal
  const { N, showOrig, showHarm } = state
  const { L } = c
  const { A } = amplitudePhase(c, N)
  const sum = (x: number) => partialSumValue(c, x, N)
  plot.draw(
    (ctx, vp, colors) => {
      const { accent, ink, bg } = colors
      // `harmonicColor` gives n = 1 the entry after this one, so the first harmonic does not look
      // like the sum.
      const sumColor = colors.series[1]!
      // Sums of waves have no breaks to look for.
      const drawWave = (wave: (x: number) => number, color: string, width: number) => {
        // Samples every half pixel, with one extra point to reach the right edge: a width of 600
        // takes 1201 points.
        const xs = Array.from({ length: 2 * vp.width + 1 }, (_, i) => vp.toWorldX(i / 2))
        drawPolyline(ctx, vp, xs, xs.map(wave), color, width)
      }
      fillBand(ctx, vp, -L, L, withAlpha(accent, 0.06))
      // Leaves out the constant term and harmonics of amplitude 0 before taking twelve, so a
      // signal with only odd harmonics shows n = 1, 3, … 23 if N reaches that far.
      const harmonics = showHarm ? [...A.keys()].filter((n) => n && A[n]).slice(0, 12) : []
      for (const n of harmonics)
        drawWave((x) => harmonicValue(c, n, x), withAlpha(harmonicColor(colors, n), 0.55), 1)
      if (showOrig) drawCurve(ctx, vp, f, ink, 2.4)
      drawWave(sum, sumColor, 2.2)
      for (const { x, left, right } of jumps) {
        // Repeats the jump one period apart on both sides. With L = π and x = π the points are
        // −3π, −π, π, 3π and 5π.
        const xs = [-2, -1, 0, 1, 2].map((k) => x + 2 * k * L)
        const middles = xs.map(() => (left + right) / 2)
        // Filled with the background colour over the curves, so the midpoints look like hollow
        // circles.
        drawPoints(ctx, vp, xs, middles, bg, 3.5, sumColor)
      }
      // Compared with null because 0 is a valid cursor position.
      if (cursor !== null) {
        drawGuide(ctx, vp, { x: cursor }, withAlpha(accent, 0.8), [3, 3])
        drawPoints(ctx, vp, [cursor], [sum(cursor)], sumColor)
      }
      nameCurve(ctx, vp, sum, `S${subscriptDigits(N)}`, sumColor)
      if (showOrig) nameCurve(ctx, vp, f, 'f', ink)
    },
    { pi: Math.abs(L - Math.PI) < 1e-12 },
  )
}

/** A bar for each harmonic. */
export function drawSpectrum(plot: PlotCanvas, { c }: Signal, N: number, view: keyof typeof CAPTIONS): void {
  const { A, phi } = amplitudePhase(c, N)
  const values = view === 'amp' ? A : view === 'phase' ? phi : harmonicEnergies(c, N)
  const tallest = Math.max(...values)
  // Phases keep a fixed scale. If all the bars are 0, a height of 1 avoids an empty range.
  const [lo, hi] = view === 'phase' ? [-Math.PI, Math.PI] : [0, tallest || 1]
  // Below the bars stand their numbers, above them the caption.
  plot.fit(-0.8, N + 0.8, lo - 0.15 * (hi - lo), hi + 0.2 * (hi - lo), 0.1)
  plot.draw(
    (ctx, vp, colors) => {
      // Takes 0.6 of the space of one harmonic, within 2 and 18 pixels: `sx` = 20 gives 12.
      const width = Math.max(2, Math.min(18, 0.6 * vp.sx))
      for (const [n, value] of values.entries()) {
        // Without amplitude the phase has no meaning, so no bar is drawn.
        if (view === 'phase' && !A[n]) continue
        // Bars grow from the zero line, downwards for negative phases, hence the minimum and the
        // absolute height below.
        const [foot, top] = [vp.toScreenY(0), vp.toScreenY(value)]
        ctx.fillStyle = n ? harmonicColor(colors, n) : colors.muted
        ctx.fillRect(
          vp.toScreenX(n) - width / 2,
          Math.min(foot, top),
          width,
          Math.max(1, Math.abs(foot - top)),
        )
      }
      // Running total scaled so that its end meets the tallest bar. Energies 0, 3, 1 add up to 0,
      // 3, 4 and are drawn at 0, 2.25, 3. The total has to be complete before `shares` divides by
      // it.
      if (view === 'energy') {
        let sum = 0
        const sums = values.map((value) => (sum += value))
        const shares = sums.map((part) => (tallest * part) / (sum || 1))
        drawPolyline(ctx, vp, [...sums.keys()], shares, colors.accent, 1.6)
      }
      drawCaption(ctx, vp, colors, CAPTIONS[view][0], CAPTIONS[view][1])
    },
    { letters: ['n', ''] },
  )
}

/**
 * The keys are also the type of the `view` parameter, so a new view needs its caption here.
 */
const CAPTIONS = {
  amp: ['Amplitud Aₙ = √(aₙ² + bₙ²)', 'Aₙ'],
  phase: ['Fase φₙ = atan2(bₙ, aₙ)  [rad]', 'φₙ'],
  energy: ['Energía aₙ² + bₙ²  ·  — % acumulado', 'aₙ² + bₙ²'],
} as const
