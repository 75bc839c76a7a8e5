import { nxFormatNumber } from '../../../kit/frames/table.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawPoints, drawPolyline } from '../../../kit/plot/painters/data.ts'
import { drawCaption, drawGuide, fillBand } from '../../../kit/plot/painters/notes.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import type { PlotCanvas } from '../../../kit/plot/plot-canvas.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { SampledSignal } from '../spectrum/spectrum.ts'

/** The windowed samples over the signal that they were taken from. */
export function drawSamples(
  plot: PlotCanvas,
  { x, samples, spectrum: { w }, fs, N, window }: SampledSignal,
): void {
  const windowed = samples.map((value, n) => value * w[n]!)
  const [least, most] = extremes(samples, 0, N)
  const [lo, hi] = least === most ? [least - 1, most + 1] : [least, most]
  const domain = [0, N / fs] as const
  const bottom = window === 'rect' ? lo : Math.min(lo, 0)
  plot.fit(...domain, bottom, hi + 0.25 * (hi - bottom), 0.08)
  plot.draw(
    (ctx, vp, colors) => {
      const color = colors.series[0]!
      if (N > 2 * vp.width) drawByColumns(ctx, vp, windowed, 1 / fs, color)
      else {
        const ts = Array.from({ length: 2 * vp.width + 1 }, (_, i) => (domain[1] * i) / (2 * vp.width))
        const signal = ts.map((t) => x(t))
        drawPolyline(ctx, vp, ts, signal, withAlpha(colors.muted, 0.6), 1)
        const times = windowed.map((_, n) => n / fs)
        if (N <= 300) drawStems(ctx, vp, windowed, 1 / fs, 0, color, 1, 2.3)
        else drawPoints(ctx, vp, times, windowed, color, 1)
      }
      if (window !== 'rect') {
        const envelope = (t: number) => hi * (w[Math.round(t * fs)] ?? Number.NaN)
        const ts = Array.from(
          { length: Math.min(N, 200) },
          (_, i) => Math.floor((i * N) / Math.min(N, 200)) / fs,
        )
        ctx.setLineDash([4, 3])
        drawPolyline(ctx, vp, ts, ts.map(envelope), withAlpha(colors.warn, 0.9), 1.2)
        ctx.setLineDash([])
      }
      drawCaption(ctx, vp, colors, 'x[n]·w[n] · t = n/fs (s)', 'x[n]·w[n]')
    },
    { letters: ['t', 'x'] },
  )
}

export function drawAmplitudes(
  plot: PlotCanvas,
  { spectrum: { mag, df }, fs, pad }: SampledSignal,
  db: boolean,
): void {
  const [least, most] = extremes(mag, 0, mag.length)
  const level = (amplitude: number) =>
    db ? 20 * Math.log10(Math.max(amplitude, 1e-6 * most || 1e-12)) : amplitude
  const lo = db ? level(least) : 0
  const hi = level(most) > lo ? level(most) : lo + 1
  plot.fit(0, fs, lo - 0.1 * (hi - lo), hi + 0.35 * (hi - lo), 0.08)
  plot.draw(
    (ctx, vp, colors) => {
      const color = colors.series[1]!
      fillBand(ctx, vp, fs / 2, Infinity, withAlpha(colors.muted, 0.12))
      drawGuide(ctx, vp, { x: fs / 2 }, colors.bad, [5, 4], 1.2)
      if (pad > 1 || mag.length > 400) drawByColumns(ctx, vp, mag, df, color, level)
      else drawStems(ctx, vp, mag.map(level), df, lo, color, 1.6, 2)
      writeLabel(ctx, {
        text: `Nyquist fs/2 = ${nxFormatNumber(fs / 2, 6)} Hz`,
        short: 'fs/2',
        at: [vp.toScreenX(fs / 2), 30 * colors.textScale],
        side: [1, 0],
        size: 11,
        color: colors.bad,
      })
      drawCaption(ctx, vp, colors, `|X(f)|${db ? ' (dB)' : ''} · f (Hz)`, '|X(f)|')
    },
    { letters: ['f', ''] },
  )
}

/** The k-th value stands at k·step. */
function drawStems(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  values: Float64Array,
  step: number,
  foot: number,
  color: string,
  width: number,
  radius: number,
) {
  const xs = values.map((_, k) => k * step)
  ctx.beginPath()
  for (const [k, x] of xs.entries()) {
    ctx.moveTo(vp.toScreenX(x), vp.toScreenY(foot))
    ctx.lineTo(vp.toScreenX(x), vp.toScreenY(values[k]!))
  }
  strokePath(ctx, color, width)
  drawPoints(ctx, vp, xs, values, color, radius)
}

/** A line through up to a million values: of those that share a pixel column, the lowest and the highest. */
function drawByColumns(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  values: Float64Array,
  step: number,
  color: string,
  level = (value: number) => value,
) {
  const perColumn = Math.max(1, Math.floor(1 / (step * vp.sx)))
  ctx.beginPath()
  for (let from = 0; from < values.length; from += perColumn) {
    for (const value of extremes(values, from, Math.min(values.length, from + perColumn))) {
      ctx.lineTo(vp.toScreenX(from * step), vp.toScreenY(level(value)))
    }
  }
  strokePath(ctx, color, 1.4)
}

function extremes(values: Float64Array, from: number, to: number): [number, number] {
  let lo = Infinity
  let hi = -Infinity
  for (let k = from; k < to; k++) {
    if (values[k]! < lo) lo = values[k]!
    if (values[k]! > hi) hi = values[k]!
  }
  return [lo, hi]
}
