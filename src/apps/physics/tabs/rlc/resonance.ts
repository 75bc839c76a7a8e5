import { axisScale } from '../../../../domain/physics/electricity/electric-values.ts'
import { rlcCurrentAmplitude } from '../../../../domain/physics/electricity/rlc.ts'
import { tgNote } from '../../../../kit/frames/tool-parts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Fields } from '../../kit/fields.ts'
import type { Lab } from '../../kit/lab.ts'
import { drawLabel, toScreen } from '../../kit/painters/lines.ts'
import type { AcRun } from './scenario.ts'

/** The amplitude of the current against the frequency, with a point that is dragged to change that. */
export function createResonanceCurve(lab: Pick<Lab<Fields>, 'plane'>, onFrequency: (f: number) => void) {
  let run: AcRun
  /** Kept during a drag, so that neither the view nor its units move under the finger. */
  let view = { fmax: 1, Imax: 1, fu: axisScale(1, 'Hz'), iu: axisScale(1, 'A') }
  let isDragged = false
  const place = (f: number, I = amplitude(run, f)): [number, number] => [f / view.fu.f, I / view.iu.f]

  const plane = lab.plane({
    label: 'Curva de resonancia',
    equal: false,
    fewTools: true,
    margin: 0.08,
    letters: ['f', 'I₀'],
    bounds: () => [0, view.fmax / view.fu.f, 0, (1.15 * view.Imax) / view.iu.f],
    draw(ctx, vp, colors, { width }) {
      if (!run) return
      const { res, f } = run
      const color = colors.series[0]!
      const frequencies = curveFrequencies(run)
      const guide = (from: [number, number], to: [number, number], stroke: string) =>
        drawPath(ctx, vp, [from, to], { stroke: withAlpha(stroke, 0.7), width: 1, dash: [4, 4] })
      if (res) {
        const band = frequencies.filter((f) => f >= res.f1 && f <= res.f2).map((f) => place(f))
        const fill = withAlpha(colors.accent, 0.13)
        if (band.length) drawPath(ctx, vp, [[band[0]![0], 0], ...band, [band.at(-1)![0], 0]], { fill })
        const half = place(res.f1)[1]
        guide([vp.xmin, half], [vp.xmax, half], colors.muted)
        guide(place(res.f0, 0), place(res.f0), colors.accent)
        drawLabel(ctx, 'f₀', [toScreen(vp, place(res.f0))[0] + 5, 14], colors, {
          color: colors.accent,
          size: 13,
        })
      }
      drawPath(
        ctx,
        vp,
        frequencies.map((f) => place(f)),
        { stroke: color, width },
      )
      guide(place(f, 0), place(f), color)
      drawDot(ctx, vp, place(f), withAlpha(color, 0.25), 11)
      drawDot(ctx, vp, place(f), color, 5.5)
      drawDot(ctx, vp, place(f), colors.bg, 2)
    },
    hit(px, py, vp) {
      const [x, y] = toScreen(vp, place(run.f))
      return Math.hypot(px - x, py - y) <= 20 ? 'f' : null
    },
    onDrag(_, x) {
      isDragged = true
      const fmax = highestFrequency(run)
      onFrequency(Number(Math.min(fmax, Math.max(0.004 * fmax, x * view.fu.f)).toPrecision(4)))
      isDragged = false
    },
  })
  plane.el.classList.add('rlc-square')
  const caption = tgNote('')

  return {
    el: h('div', {}, caption, plane.el, tgNote('Arrastra el punto para cambiar la frecuencia.')),
    pon(next: AcRun) {
      run = next
      if (isDragged) return
      const fmax = highestFrequency(run)
      const Imax = run.res ? run.V0 / run.p.R : Math.max(amplitude(run, 0.004 * fmax), amplitude(run, fmax))
      view = { fmax, Imax, fu: axisScale(fmax, 'Hz'), iu: axisScale(Imax, 'A') }
      const lack = run.res ? '' : ' — sin resonancia: falta la bobina o el condensador'
      caption.textContent = `Curva de resonancia · I₀ (${view.iu.u}) frente a f (${view.fu.u})${lack}`
      plane.fit()
    },
  }
}

/** Evenly spread, and close together around the peak or the corner, which may be narrower than their spacing. */
export function curveFrequencies(run: AcRun): number[] {
  const { res, corner } = run
  const fmax = highestFrequency(run)
  const even = Array.from({ length: 320 }, (_, at) => (fmax * (at + 1)) / 320)
  const [centre, spread] = res ? [res.f0, (res.f2 - res.f1) / 2] : [0, corner]
  const close = Array.from({ length: 81 }, (_, at) => centre + spread * Math.sinh((at - 40) / 6))
  return [...even, ...close, ...(res ? [res.f1, res.f2] : [])]
    .filter((f) => f > 0 && f <= fmax)
    .sort((a, b) => a - b)
}

const highestFrequency = ({ res, corner, f }: AcRun) => Math.max((res ? 2.2 : 4) * corner, 1.25 * f)
const amplitude = ({ p, V0 }: AcRun, f: number) => rlcCurrentAmplitude(p, V0, f)
