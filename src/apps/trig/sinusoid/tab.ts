/*
 * Builds the tab in which a wave is set by sliders, analysed and plotted. The sheet's callback
 * analyses the state anew and describes it as an equation with a table, notes and key points. The
 * plane reads that same `analysis` variable for its bounds and its drawing, so text and graph come
 * from one result. When the analysis fails, the answer is the error and no wave is drawn.
 */
import { exactAndDecimalLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { valueText, writeNumber } from '../../../engines/text/write-number.ts'
import { failure, type Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgCheckbox,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { ratioLabel, TRIG_RATIO_NAMES } from '../angles/ratios.ts'
import { numberText, piLatex, radiansValueLatex, valueLatex } from '../numbers.ts'
import { createPlane, formula } from '../parts.ts'
import type { Pen } from '../pen.ts'
import { SINUSOID_SLIDERS, type TrigApi } from '../state.ts'
import { analyzeSinusoid, SINUSOID_FUNCTIONS, type Sinusoid, type SinusoidAnalysis } from './analysis.ts'

const FUNCTIONS = TRIG_RATIO_NAMES.map(
  (f) => [f, `${ratioLabel(f)} (${SINUSOID_FUNCTIONS[f].name})`] as const,
)

const EXAMPLES: [label: string, wave: Sinusoid][] = [
  ['y = 3 sen(2(x − π/4)) + 1', { f: 'sin', A: 3, B: 2, C: Math.PI / 4, D: 1 }],
  ['y = −2 cos(x/2)', { f: 'cos', A: -2, B: 0.5, C: 0, D: 0 }],
  ['y = tan(x − π/2)', { f: 'tan', A: 1, B: 1, C: Math.PI / 2, D: 0 }],
  ['y = sec x', { f: 'sec', A: 1, B: 1, C: 0, D: 0 }],
]

export function createSinusoidTab(api: TrigApi): TgTab {
  const state = api.state.wav
  // Analysed once up front, so that the plane has a result to read whether or not the sheet has
  // called back yet.
  let analysis = analyzeSinusoid(state)
  const sheet = createSheet(api, state, () => {
    analysis = analyzeSinusoid(state)
    return analysis.ok ? describe(state, analysis) : failure(analysis.error)
  })
  const plane = createPlane(api, {
    label: 'Gráfica sinusoidal',
    style: state.style,
    equal: false,
    pi: true,
    bounds() {
      // A constant has no period and a failure no analysis; both get the view of a full turn.
      const period = (analysis.ok && analysis.period) || 2 * Math.PI
      // Between 2 and 12 periods, and a full turn where that allows it. B = 1 gives 4π; B = 50 has
      // a period of about 0.126, and 12 of them make a span of about 1.51.
      const span = Math.min(Math.max(2 * Math.PI, 2 * period), 12 * period)
      const { A, C, D } = state
      // The y axis stays in view unless the shift is far beyond the span. With B = 1 and C = 100
      // the limit is 8π ≈ 25.1, so the view goes from about 96.9 to 112.6, around the shift.
      const origin = Math.abs(C) < 2 * span ? 0 : C
      // The wave stays within |A| + |D| of the x axis. The extra 1 also leaves room for the period
      // bar, 0.4 below the minimum.
      const height = Math.abs(A) + Math.abs(D) + 1
      return [Math.min(origin, C) - span / 4, Math.max(origin, C) + span, -height, height]
    },
    draw: (pen) => analysis.ok && drawSinusoid(pen, state, analysis),
  })
  plane.el.classList.add('tg-tall')

  const base = tgCheckbox('gráfica base', state.base, (base) => sheet.change({ base }, false))
  const sliders = (Object.keys(SINUSOID_SLIDERS) as (keyof typeof SINUSOID_SLIDERS)[]).map((key) => {
    // `reach` limits the track of the slider, `farthest` what may be written beside it.
    const { label, reach, step, farthest } = SINUSOID_SLIDERS[key]
    return sheet.slider(
      key,
      label,
      [-reach, reach, step],
      (value) => writeNumber(value, { decimals: 2 }).text,
      [-farthest, farthest],
    )
  })
  /** Who drags a slider, which then has steps, watches the wave change. A written value may be far from the view. */
  const onchange = ({ target }: Event) => (target as HTMLInputElement).step === 'any' && plane.fit()
  return sheet.tab({
    form: [tgRow(sheet.select('f', 'f', FUNCTIONS), base), h('.trg-sliders', { onchange }, sliders)],
    views: [plane],
    menu: () => [sheet.choices('Ejemplos', EXAMPLES)],
  })
}

function describe(
  { C, D }: Sinusoid,
  { latex, amplitude, period, range, notes, keyPoints }: SinusoidAnalysis,
): Output {
  // Null for a constant, and for a period that is no simple fraction of π. With one, the cell
  // shows both forms, as in π ≈ 3.1416.
  const exactPeriod = period && piLatex(period, 12)
  const details: Output['details'] = (ctx) => [
    tgTable(
      ['Propiedad', 'Valor'],
      [
        ['Amplitud', amplitude === null ? '—' : tgLatex(ctx, exactAndDecimalLatex(amplitude))],
        ['Periodo', period ? tgLatex(ctx, `${exactPeriod ?? ''} ${valueLatex(period)}`) : '—'],
        ['Desfase C', tgLatex(ctx, radiansValueLatex(C))],
        ['Desplazamiento vertical D', numberText(D, 3)],
        ['Rango', tgLatex(ctx, range)],
      ],
    ),
    ...notes.map(tgNote),
    keyPoints.length > 0 &&
      tgSection(
        'Puntos clave de un periodo',
        tgTable(
          ['x', 'y', 'tipo'],
          keyPoints.map(({ x, y, kind }) => [tgLatex(ctx, radiansValueLatex(x)), valueText(y), kind]),
        ),
      ),
  ]
  return { answer: (ctx) => formula(ctx, latex), details }
}

function drawSinusoid(pen: Pen, { f, A, D, base }: Sinusoid & { base: boolean }, analysis: SinusoidAnalysis) {
  const { ctx, vp, colors } = pen
  const { series } = colors
  const { fn, keyPoints, period } = analysis
  // Painted first, so that the midline, the asymptotes and the wave itself lie over it.
  if (base) drawCurve(ctx, vp, SINUSOID_FUNCTIONS[f].fn, withAlpha(colors.muted, 0.7), 1.2, { dash: [5, 4] })
  pen.segment([vp.xmin, D], [vp.xmax, D], withAlpha(series[2]!, 0.7), 1, [8, 4])
  for (const x of analysis.asymptotes(vp.xmin, vp.xmax)) {
    pen.segment([x, vp.ymin], [x, vp.ymax], withAlpha(colors.bad, 0.6), 1, [3, 3])
  }
  // After the guides and before the dots, which would otherwise be crossed by the curve.
  drawCurve(ctx, vp, fn, series[0]!, pen.width + 0.5)
  const kinds = { máximo: series[1]!, mínimo: series[3]!, 'corte con la línea media': colors.accent }
  for (const { x, y, kind } of keyPoints) pen.dot([x, y], kinds[kind], 4.5)
  // Functions with poles and constants have no key points, so nothing to hang the period bar on.
  if (!keyPoints[0] || !period || !pen.hasLabels) return
  // Key points are sorted, so the bar starts below the leftmost one and ends below the last, a
  // period later. With A = 3 and D = 1 it lies at y = −2.4.
  const [{ x }, y] = [keyPoints[0], D - Math.abs(A) - 0.4]
  pen.segment([x, y], [x + period, y], series[4]!, 1.5)
  pen.label(`periodo ${valueText(period, 3)}`, [x + period / 2, y], { side: [0, 1], color: series[4] })
}
