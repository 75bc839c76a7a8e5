import { axisScale } from '../../../domain/physics/electricity/electric-values.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Fields } from './fields.ts'
import type { Lab } from './lab.ts'
import { drawSegment, type Sheet } from './painters/lines.ts'
import { createLegend } from './readouts.ts'
import { type Tone, toneColor } from './tones.ts'

export interface TimeSeries {
  name: string
  tone: Tone
  f(t: number): number
  /** A level to compare with: dashed, and without a dot. */
  isReference?: boolean
  isThin?: boolean
}

export interface GraphData {
  /** The length of the window, in seconds. */
  W: number
  quantity: string
  unit: string
  series: readonly TimeSeries[]
  /** The graph reaches so far up and down; without it, as far as the series go from 0 to `W`. */
  reach?: number
  /** Paints under the curves; `place` gives the point of the plane for a time and a value. */
  marks?(sheet: Sheet, place: (t: number, value: number) => [number, number]): void
}

/** Known functions of time, with a cursor at the present: what has happened is drawn strong, what will come faint. */
export function createTimeGraph(lab: Pick<Lab<Fields>, 'plane'>, label: string) {
  let data: GraphData = { W: 1, quantity: '', unit: '', series: [] }
  let [start, now, low, high] = [0, 0, -1, 1]
  let [tu, yu] = [axisScale(1, ''), axisScale(1, '')]
  let curves: [number, number][][] = []
  const place = (t: number, value: number): [number, number] => [t / tu.f, value / yu.f]
  const times = (from: number) => Array.from({ length: STEPS + 1 }, (_, at) => from + (data.W * at) / STEPS)
  const letters: [string, string] = ['t', '']

  const plane = lab.plane({
    label,
    letters,
    equal: false,
    fewTools: true,
    margin: 0.08,
    bounds: () => [start / tu.f, (start + data.W) / tu.f, low / yu.f, high / yu.f],
    draw(ctx, vp, colors, { width, labels }) {
      data.marks?.({ ctx, vp, colors, labels }, place)
      const t = Math.min(now, start + data.W)
      const x = vp.toScreenX(t / tu.f)
      drawSegment(ctx, [x, 0], [x, vp.height], withAlpha(colors.ink, 0.35), 1, [4, 4])
      const passed = Math.floor(((t - start) / data.W) * STEPS) + 1
      for (const [at, { tone, f, isReference, isThin }] of data.series.entries()) {
        const [color, curve, present] = [toneColor(colors, tone), curves[at]!, place(t, f(t))]
        const dash = isReference ? [6, 4] : undefined
        drawPath(ctx, vp, [present, ...curve.slice(passed)], {
          stroke: withAlpha(color, 0.3),
          width: 1.3,
          dash,
        })
        drawPath(ctx, vp, [...curve.slice(0, passed), present], {
          stroke: color,
          width: isThin ? 1.4 : width,
          dash,
        })
        if (!isReference) drawDot(ctx, vp, present, color, 3.6)
      }
    },
  })
  plane.el.classList.add('ph-graph')
  const [caption, legend] = [h('p.note'), h('div')]

  function sample() {
    curves = data.series.map(({ f }) => times(start).map((t) => place(t, f(t))))
    plane.fit()
  }
  return {
    el: h('.ph-graphbox', {}, caption, plane.el, legend),
    pon(next: GraphData) {
      data = next
      const values = next.reach ? [-next.reach, next.reach] : next.series.flatMap(({ f }) => times(0).map(f))
      low = Math.min(0, ...values)
      high = Math.max(0, ...values)
      if (low === high) high = 1
      tu = axisScale(next.W, 's')
      yu = axisScale(Math.max(-low, high), next.unit)
      letters[1] = next.quantity
      caption.textContent = `${label} · ${next.quantity} (${yu.u}) frente a t (${tu.u})`
      legend.replaceChildren(createLegend(next.series))
      sample()
    },
    /** The present is `t`, and the window begins at `from`. */
    mueve(t: number, from = 0) {
      now = t
      if (from === start) return plane.redraw()
      start = from
      sample()
    },
  }
}

const STEPS = 480
