import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import type { Sheet } from '../../kit/painters/lines.ts'
import { toneColor } from '../../kit/tones.ts'
import { type AcRun, partsOf } from './scenario.ts'

/** In the order in which they are drawn. */
export const phasorsOf = (run: AcRun) => [
  { key: 'I', letter: 'I', part: '', tone: 'plot-1' } as const,
  ...partsOf(run).map(({ part, tone }) => ({ key: `V${part}` as const, letter: 'V', part, tone })),
  { key: 'V', letter: 'V', part: '', tone: 'plot-5' } as const,
]

/** The steady state as it has turned by the time `t`. The largest voltage is 1 long, and the current 0.7. */
export function drawPhasorDiagram({ ctx, vp, colors }: Sheet, run: AcRun, t: number): void {
  const { fasores, w, I0, XL, XC } = run.st
  const largest = Math.max(run.V0, I0 * XL, I0 * XC)
  const [cos, sin] = [Math.cos(w * t), Math.sin(w * t)]
  function tip(key: keyof typeof fasores): [number, number] {
    const { re, im } = fasores[key]
    const scale = key === 'I' ? 0.7 / I0 : 1 / largest
    return [scale * (re * cos - im * sin), scale * (re * sin + im * cos)]
  }

  const circle = Array.from({ length: 97 }, (_, at): [number, number] => {
    const [angle, radius] = [(at * Math.PI) / 48, run.V0 / largest]
    return [radius * Math.cos(angle), radius * Math.sin(angle)]
  })
  drawPath(ctx, vp, circle, { stroke: withAlpha(toneColor(colors, 'plot-5'), 0.35), width: 1, dash: [3, 4] })
  if (run.res) {
    const [R, L] = [tip('VR'), tip('VL')]
    const chain = { stroke: withAlpha(colors.ink, 0.4), width: 1.2, dash: [5, 4] }
    drawPath(ctx, vp, [R, [R[0] + L[0], R[1] + L[1]], tip('V')], chain)
  }
  for (const { key, letter, part, tone } of phasorsOf(run)) {
    const [color, end] = [toneColor(colors, tone), tip(key)]
    if (!part) {
      drawPath(ctx, vp, [end, [0, end[1]]], { stroke: withAlpha(color, 0.55), width: 1, dash: [3, 3] })
      drawDot(ctx, vp, [0, end[1]], color, 3.5)
    }
    const label = Math.hypot(...end) > 0.04 && (part ? `${letter}_${part}` : letter)
    drawVectorArrow(ctx, vp, [0, 0], end, color, colors, { width: key === 'V' ? 3.2 : 2.4, label })
  }
}
