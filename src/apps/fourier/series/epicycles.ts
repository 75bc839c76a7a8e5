/*
 * Draws the partial sum as a chain of turning arrows on the left and, to its right, the curve that
 * the last tip traces. Amplitudes and phases come from `amplitudePhase`, the curve from
 * `partialSumValue`; both use one scale, so the tip and the start of the curve lie at the same
 * height.
 */
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import type { PlotCanvas } from '../../../kit/plot/plot-canvas.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { amplitudePhase, type FourierCoefficients, partialSumValue } from '../harmonics/coefficients.ts'
import { harmonicColor } from './plots.ts'

/** Each harmonic as a turning arrow on the tip of the one before, at the angle θ; the height of the last tip traces S_N. */
export function drawEpicycles(plot: PlotCanvas, c: FourierCoefficients, N: number, theta: number): void {
  const { A, phi } = amplitudePhase(c, N)
  // The mean is no arrow, and harmonics of amplitude 0 are left out: a square wave with N = 5 has
  // three arrows, for n = 1, 3 and 5.
  const phasors = [...A.keys()].filter((n) => n && A[n])
  // Entry 0 is |a₀/2|, so this sum bounds |S_N| at any angle.
  const reach = A.reduce((sum, amplitude) => sum + amplitude)
  plot.draw(
    (ctx, { width, height }, colors) => {
      const line = (xs: number[], ys: number[], color: string, thickness: number, dash?: number[]) => {
        ctx.beginPath()
        // On an empty path the first `lineTo` only sets the starting point.
        for (const [i, x] of xs.entries()) ctx.lineTo(x, ys[i]!)
        strokePath(ctx, color, thickness, dash)
      }
      const circle = (x: number, y: number, radius: number) => {
        ctx.beginPath()
        ctx.arc(x, y, radius, 0, 2 * Math.PI)
      }
      const dot = (x: number, y: number, radius: number, color: string) => {
        circle(x, y, radius)
        ctx.fillStyle = color
        ctx.fill()
      }
      // The tip thus stays within 0.42 of the height from the axis, 84 px of 200. A signal that is
      // 0 has no reach, and the 1 avoids dividing by it.
      const unit = (0.42 * height) / (reach || 1)
      const [x0, y0] = [Math.min(0.28 * width, 0.5 * height), height / 2]
      const traceStart = x0 + reach * unit + 16
      line([0, width], [y0, y0], colors.minor, 1)
      dot(x0, y0, 2, colors.muted)

      // Canvas y grows downwards, so a positive mean starts the chain above the axis.
      let [x, y] = [x0, y0 - (c.a0 / 2) * unit]
      for (const n of phasors) {
        // With x = θL/π this angle is nπx/L − φₙ. Its cosine goes into the height, so the heights
        // add up to S_N(x).
        const [radius, angle, color] = [A[n]! * unit, n * theta - phi[n]!, harmonicColor(colors, n)]
        circle(x, y, radius)
        strokePath(ctx, withAlpha(color, 0.35), 1)
        const [fromX, fromY] = [x, y]
        x += radius * Math.sin(angle)
        y -= radius * Math.cos(angle)
        line([fromX, x], [fromY, y], color, 1.6)
      }
      const places = Array.from({ length: 241 }, (_, j) => j / 240)
      // The curve starts at the present x and runs back one period: at θ = π it goes from L to −L.
      const trace = places.map((at) => partialSumValue(c, (theta / Math.PI - 2 * at) * c.L, N))
      line(
        places.map((at) => traceStart + at * (width - traceStart - 8)),
        trace.map((value) => y0 - unit * value),
        colors.series[1]!,
        2,
      )
      // Level, as the curve's first value is the height of the tip.
      line([x, traceStart], [y, y], withAlpha(colors.accent, 0.7), 1, [4, 3])
      dot(x, y, 3.5, colors.accent)

      const count = `${phasors.length} ${phasors.length === 1 ? 'fasor' : 'fasores'}${phasors.length === N ? '' : ` (N = ${N})`}`
      const angle = `θ = ${(theta / Math.PI).toFixed(2)}π`
      writeLabel(ctx, {
        text: `Epiciclos · ${count} · ${angle}`,
        short: angle,
        at: [0, 10],
        side: [1, 0],
        size: 11,
        weight: 500,
        color: colors.label,
      })
    },
    { bare: true },
  )
}
