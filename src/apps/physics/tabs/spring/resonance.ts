import { computeSteadyAmplitude, type SpringModel } from '../../../../domain/physics/mechanics/oscillator.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath, type ToolPlaneOptions } from '../../../../kit/plot/tool-plane.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawGlowPoint } from '../../kit/painters/bodies.ts'
import { drawLabel, drawSegment, type Point, toScreen } from '../../kit/painters/lines.ts'

type Data = SpringModel['datos']

/** The plane of the steady amplitude against the frequency of the force. */
export function resonanceCurve(data: () => Data): ToolPlaneOptions {
  return {
    label: 'Curva de resonancia',
    equal: false,
    fewTools: true,
    letters: ['ω', 'X'],
    bounds: () => [0, 3 * data().w0, 0, 1.12 * heightOf(data())],
    draw(ctx, vp, colors, { width, labels }) {
      const { m, b, k, F0, w, w0, wRes, XRes } = data()
      const top = 1.08 * heightOf(data())
      const pointAt = (w: number): Point => [w, Math.min(top, computeSteadyAmplitude(m, b, k, F0, w))]
      // A sharp peak would fall between the even samples.
      const curve = [...Array.from({ length: 301 }, (_, i) => (w0 * i) / 100), wRes ?? 0, w]
        .sort((a, b) => a - b)
        .map(pointAt)
      drawPath(ctx, vp, [[0, 0], ...curve, [3 * w0, 0]], { fill: withAlpha(colors.accent, 0.12) })
      drawPath(ctx, vp, curve, { stroke: colors.accent, width: width + 0.5 })
      const [x0, y0] = toScreen(vp, [w0, 0])
      drawSegment(ctx, [x0, y0], toScreen(vp, [w0, top]), colors.muted, 1.2, [5, 4])

      const write = (text: string, at: Point, color: string, align: CanvasTextAlign = 'left') =>
        labels && drawLabel(ctx, text, at, colors, { color, align })
      write('ω₀', [x0 + 4, y0 - 6], colors.muted)
      if (wRes !== null && XRes !== null) {
        const [x, y] = toScreen(vp, [wRes, XRes])
        drawGlowPoint(ctx, x, y, colors.warn, colors, 4)
        write('ωᵣ', [x - 8, y - 6], colors.warn, 'right')
      }
      const [x, y] = toScreen(vp, pointAt(w))
      drawGlowPoint(ctx, x, y, colors.bad, colors, 5.5)
      const side = w > 1.6 * w0 ? 'right' : 'left'
      write(`ω = ${formatMeasure(w, 'rad/s', 3)}`, [x + (side === 'left' ? 9 : 0), y - 10], colors.bad, side)
    },
  }
}

/** The highest point of the curve; without a damper that is infinite, and the curve is cut. */
const heightOf = ({ b, k, F0, XRes }: Data) => (b === 0 ? (8 * F0) / k : (XRes ?? F0 / k))
