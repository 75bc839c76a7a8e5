/*
 * Plots the output against a single input, with the ideal curve behind the simulated trace. `show`
 * chooses whether a session can be seen; for a new one `frame` picks the axis units and limits and
 * fits the plane. `draw` then works from the same shared variables on each redraw, so `shown`, the
 * two factors and the box must belong to the same session. The trace grows with the session's
 * beam.
 */
import { axisScale } from '../../../../domain/physics/electricity/electric-values.ts'
import { createCircuit, schmittThresholds } from '../../../../domain/physics/op-amp/circuits.ts'
import { type Experiment, extremesOf } from '../../../../domain/physics/op-amp/simulator.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { tgNote } from '../../../../kit/frames/tool-frame.ts'
import { writeLabel } from '../../../../kit/plot/labels/labels.ts'
import type { ThemeColors } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { polyline, sample } from '../../kit/stage/pen.ts'
import type { OpAmpLab } from './panels.ts'
import type { Session } from './session.ts'

/** The output against the one input, over the curve that the ideal circuit would follow. */
export function createTransferView(lab: OpAmpLab) {
  let shown: Session | undefined
  // How many base units one axis unit holds. Whatever is drawn is divided by these, and
  // `idealCurve` multiplies x back before asking the circuit.
  let [fx, fy] = [1, 1]
  let box: [number, number, number, number] | undefined
  const caption = tgNote('')
  const plane = lab.plane({
    label: 'Transferencia: salida frente a entrada',
    equal: false,
    fewTools: true,
    letters: ['', ''],
    // Undefined until the first `frame`, which sets the box before it calls `plane.fit`.
    bounds: () => box,
    draw,
  })

  function draw(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors) {
    if (!shown) return
    const { experiment } = shown
    const { id, values, opamp } = experiment
    const { xmin, xmax } = vp
    const rail = opamp.Vsat / fy
    const path = (points: readonly Point[], stroke: string, width: number, dash?: number[]) =>
      drawPath(ctx, vp, points, { stroke, width, dash })
    // The rails are voltages, while howland is a current source, so they would mean nothing on its
    // output axis.
    if (experiment.real && id !== 'howland')
      for (const y of [rail, -rail]) path(polyline(xmin, y, xmax, y), colors.bad, 1, [6, 4])
    if (id === 'schmitt') {
      const { VTH, VTL } = schmittThresholds(values, opamp.Vsat)
      // Both branches drop from +Vsat to −Vsat, but at different inputs: at V_TH, drawn solid,
      // while the input rises, and at V_TL, dashed, while it falls.
      for (const [name, x, dash] of [['V_TH', VTH / fx] as const, ['V_TL', VTL / fx, [7, 4]] as const]) {
        path(polyline(xmin, rail, x, rail, x, -rail, xmax, -rail), colors.muted, 2, dash && [...dash])
        writeLabel(ctx, { text: name, at: [vp.toScreenX(x), vp.toScreenY(0)], gap: 8 })
      }
    } else path(idealCurve(experiment, vp), colors.muted, 1.5)
    const { u0, vo } = shown.present().record.traces
    // Only the part that the beam has covered, and at least one sample even when it stands at 0.
    // Samples without a finite value are dropped, so the list can still be empty, and then no dot
    // is drawn.
    const trace = Array.from(
      u0!.value.slice(0, 1 + shown.beam() * u0!.value.length),
      (x, k): Point => [x / fx, vo!.value[k]! / fy],
    ).filter(([x, y]) => Number.isFinite(x + y))
    path(trace, colors.series[0]!, 2.2)
    if (trace.length) drawDot(ctx, vp, trace.at(-1)!, colors.series[0]!, 4.5)
  }

  /** None where the output depends on the past. */
  function idealCurve(experiment: Experiment, { xmin, xmax, ymin, ymax }: Viewport): Point[] {
    const { ideal, nodes, capacitor } = createCircuit(experiment, experiment.values, experiment.opamp.Vsat)
    // Bounds very steep outputs to ten view heights beyond the edges. A view from −15 to 15 has a
    // reach of 300, so y stays within ±315.
    const reach = 10 * (ymax - ymin)
    // With a capacitor the output is not a function of the present input, so there is no curve to
    // draw.
    if (capacitor) return []
    return sample(400, (s): Point => {
      const x = xmin + (xmax - xmin) * s
      const y = nodes([x * fx], ideal([x * fx], [0], 0, []), 0).out.vo! / fy
      return [x, clamp(y, ymin - reach, ymax + reach)]
    }).filter(([, y]) => !Number.isNaN(y))
  }

  // `present` can be taken out of the session because it closes over it and doesn't use `this`.
  function frame({ experiment, channels: [input, output], present }: Session) {
    const { traces } = present().record
    const [x, y] = [traces.u0!, traces.vo!].map((trace) => {
      const { min = 0, max = 0 } = extremesOf(trace) ?? {}
      // A swing from −1 to 1 gets 0.24 on each side. A constant 5 gets 1, from a fifth of its
      // level, and a constant 0 or an empty trace also gets 1, so the range never has zero width.
      const margin = 0.12 * (max - min) || 0.2 * Math.abs(max) || 1
      return [min - margin, max + margin] as const
    })
    // Fixed by the rails, not by the trace, so both levels of the loop fit even if the output
    // never switches: ±16.2 V for a Vsat of 13.5.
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
    /** The view is fitted to a new session, and otherwise stays the reader's. */
    show(session?: Session) {
      const next = lab.settings.xy && session?.experiment.signals.length === 1 ? session : undefined
      // Hiding the view clears `shown`, so the same session counts as new when it returns and is
      // fitted again.
      const isNew = next !== shown
      shown = next
      el.hidden = !next
      if (next && isNew) frame(next)
      if (next) plane.redraw()
    },
  }
}
