import { axisScale } from '../../../../domain/physics/electricity/electric-values.ts'
import { createCircuit, schmittThresholds } from '../../../../domain/physics/op-amp/circuits.ts'
import { type Experiment, extremesOf, type SweepRecord } from '../../../../domain/physics/op-amp/simulator.ts'
import { tgNote } from '../../../../kit/frames/tool-frame.ts'
import type { ThemeColors } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawOutlinedText, drawPath } from '../../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { channelsOf } from './channels.ts'
import type { OpAmpLab } from './panels.ts'

/** The output against the one input, over the curve that the ideal circuit would follow. */
export function createTransferView(lab: OpAmpLab) {
  let shown: { experiment: Experiment; record: SweepRecord; progress: number } | undefined
  let [fx, fy] = [1, 1]
  let box: [number, number, number, number] | undefined
  const caption = tgNote('')
  const plane = lab.plane({
    label: 'Transferencia: salida frente a entrada',
    equal: false,
    fewTools: true,
    letters: ['', ''],
    bounds: () => box,
    draw,
  })

  function draw(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors) {
    if (!shown) return
    const { experiment, record, progress } = shown
    const { id, values, opamp } = experiment
    const rail = opamp.Vsat / fy
    const path = (points: (readonly [number, number])[], stroke: string, width: number, dash?: number[]) =>
      drawPath(ctx, vp, points, { stroke, width, dash })
    if (experiment.real && id !== 'howland')
      for (const y of [rail, -rail])
        path(
          [
            [vp.xmin, y],
            [vp.xmax, y],
          ],
          colors.bad,
          1,
          [6, 4],
        )
    if (id === 'schmitt') {
      const { VTH, VTL } = schmittThresholds(values, opamp.Vsat)
      for (const [name, x, dash] of [
        ['V_TH', VTH / fx, undefined],
        ['V_TL', VTL / fx, [7, 4]],
      ] as const) {
        path(
          [
            [vp.xmin, rail],
            [x, rail],
            [x, -rail],
            [vp.xmax, -rail],
          ],
          colors.muted,
          2,
          dash && [...dash],
        )
        drawOutlinedText(ctx, name, vp.toScreenX(x) + 22, vp.toScreenY(0) - 14, colors)
      }
    } else {
      const { ideal, nodes, capacitor } = createCircuit(experiment, values, opamp.Vsat)
      const reach = 10 * (vp.ymax - vp.ymin)
      const curve = Array.from({ length: capacitor ? 0 : 401 }, (_, k) => {
        const x = vp.xmin + ((vp.xmax - vp.xmin) * k) / 400
        const y = nodes([x * fx], ideal([x * fx], [0], 0, []), 0).out.vo! / fy
        return [x, Math.max(vp.ymin - reach, Math.min(vp.ymax + reach, y))] as const
      })
      path(
        curve.filter(([, y]) => !Number.isNaN(y)),
        colors.muted,
        1.5,
      )
    }
    const { u0, vo } = record.traces
    const trace = Array.from(
      u0!.value.slice(0, 1 + progress * u0!.value.length),
      (x, k) => [x / fx, vo!.value[k]! / fy] as const,
    ).filter(([x, y]) => Number.isFinite(x + y))
    path(trace, colors.series[0]!, 2.2)
    if (trace.length) drawDot(ctx, vp, trace.at(-1)!, colors.series[0]!, 4.5)
  }

  function frame(experiment: Experiment, { traces }: SweepRecord) {
    const [input, output] = channelsOf(experiment)
    const [x, y] = [traces.u0!, traces.vo!].map((trace) => {
      const { min = 0, max = 0 } = extremesOf(trace) ?? {}
      const margin = 0.12 * (max - min) || 0.2 * Math.abs(max) || 1
      return [min - margin, max + margin] as const
    })
    const ys = experiment.id === 'schmitt' ? [-1.2 * experiment.opamp.Vsat, 1.2 * experiment.opamp.Vsat] : y!
    const [across, up] = [
      axisScale(Math.max(...x!.map(Math.abs)), input!.unit),
      axisScale(Math.max(...ys.map(Math.abs)), output!.unit),
    ]
    ;[fx, fy] = [across.f, up.f]
    box = [x![0] / fx, x![1] / fx, ys[0]! / fy, ys[1]! / fy]
    const loop =
      experiment.id === 'schmitt'
        ? ' · lazo de histéresis: sube por la línea continua, baja por la de trazos'
        : ''
    caption.textContent = `Transferencia · ${output!.name} (${up.u}) frente a ${input!.name} (${across.u})${loop}`
    plane.fit()
  }

  const el = h('.oa-stack', { hidden: true }, caption, plane.el)
  return {
    el,
    /** The view is fitted to a new experiment, and otherwise stays the reader's. */
    show(next: typeof shown) {
      const isNew = next?.experiment !== shown?.experiment
      shown = next
      el.hidden = !next
      if (next && isNew) frame(next.experiment, next.record)
      if (next) plane.redraw()
    },
  }
}
