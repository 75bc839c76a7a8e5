/*
 * Plots how a filter answers a step or an impulse, and puts its overshoot, rise and settling into
 * words below. `pon` reads the chosen input from the lab's settings and works out one response per
 * compared filter. `responseChart` pairs responses with names by position, so both have to come
 * from `comparedIn` in the same order. The figures in words come from the measurements in `med`,
 * whichever input is chosen.
 */
import { axisScale, formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import { superscriptNumber } from '../../../../../domain/quantities/dimensions.ts'
import { unsaid } from '../../../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { setText } from '../../../kit/readouts.ts'
import { createFilterChart } from '../chart/chart.ts'
import { comparedIn, comparedLines, extentOf } from '../chart/layers.ts'
import type { ChartLayer, ChartSpec } from '../chart/spec.ts'
import type { FilterAnalysis, NamedFilter } from '../designer/design.ts'
import { type StepMetrics, type TimeResponse, timeResponse } from '../designer/time-response.ts'
import { formatSeconds, tidy } from '../numbers.ts'
import { type FilterLab, type FilterView, stack } from './view.ts'

export function createTimeResponseView(lab: FilterLab, again: () => void): FilterView {
  const chart = createFilterChart('Respuesta del filtro en el tiempo', 'tall', lab.onDestroy)
  const figures = h('p.fl-cifras')
  return {
    el: stack(h('div', {}, unsaid(lab.segmented('respuesta', 'Entrada', again))), chart.el, figures),
    pon(filter) {
      const kind = lab.settings.respuesta
      const responses = filter ? comparedIn(filter).map(({ f }) => timeResponse(f, kind)) : []
      chart.pon(filter && responseChart(filter, responses, kind === 'escalon'))
      setText(
        figures,
        filter ? (kind === 'escalon' ? '' : 'Ante el escalón, ') + describe(filter, responses) : '—',
      )
    },
  }
}

function responseChart(filter: FilterAnalysis, responses: TimeResponse[], isStep: boolean): ChartSpec {
  const { med, rival } = filter
  const names = comparedIn(filter).map(({ nombre }) => nombre)
  // The time axis must hold the settling of both filters with room to spare; a missing settling
  // time counts as 0. With `med.T` at 10 ms, `tEst` at 5 ms and no rival, the candidates are 6, 7
  // and 0 ms, so the axis ends at 7 ms.
  const T = Math.max(0.6 * med.T, 1.4 * (med.tEst ?? 0), 1.2 * (rival?.med.tEst ?? 0))
  // The two extra points keep zero, and for a step the final value, inside the vertical range even
  // if no trace reaches them within `T`.
  const [lowest, highest] = extentOf([
    ...responses.map(({ trace }) => trace(0, T, 300)),
    [
      [0, 0],
      [0, isStep ? med.final : 0],
    ],
  ])
  // A flat trace at zero would give a span of 0 and an axis without height, hence the 1.
  const span = highest - lowest || 1
  const { delta } = responses[0]!
  // A direct term gets more headroom, since its arrow and label stand above the curve.
  const [min, max] = [lowest - 0.12 * span, highest + (delta ? 0.37 : 0.12) * span]
  const size = Math.max(-lowest, highest)
  // Powers go in threes, and sizes from 0.01 up to 1000 need none: 25000 has a logarithm of about
  // 4.4, which gives 3, and 0.004 one of about −2.4, which gives −3.
  const power = isStep || (size >= 0.01 && size < 1000) ? 0 : 3 * Math.floor(Math.log10(size) / 3)
  const time = axisScale(T, 's')
  const direct: ChartLayer = {
    tipo: 'flecha',
    at: [0, max - 0.08 * span],
    tone: 'plot-1',
    ancho: 2.4,
    rotulo: `${formatDecimal(delta)}·δ(t) (paso directo de las altas)`,
  }
  return {
    x: { min: 0, max: T, unit: time.f, titulo: `t (${time.u})` },
    y: {
      min,
      max,
      unit: 10 ** power,
      titulo: isStep
        ? 'y(t) · escalón de 1 V'
        : `h(t) (${power ? `×10${superscriptNumber(power)} ` : ''}s⁻¹)`,
    },
    capas: [
      { tipo: 'hline', y: 0, tone: 'ink', alpha: 0.5 },
      ...comparedLines(responses.map(({ trace }, at) => ({ pts: trace, nombre: names[at] }))),
      ...(isStep ? landmarks(med) : delta ? [direct] : []),
    ],
    // `tidy` works on the value as a fraction of `size`, so its effect is relative to the largest
    // value drawn and not to the unit.
    lectura: (t) =>
      responses.map(
        ({ at }, which) =>
          `${names[which]}: ${formatDecimal(size * tidy(at(t) / size), 5)} ${isStep ? 'V' : 's⁻¹'}`,
      ),
  }
}

function landmarks({ final, tolerance, pico, tPico, sobrepico, subida, tEst }: StepMetrics): ChartLayer[] {
  const layers: ChartLayer[] = [
    { tipo: 'banda', x: [0, Infinity], y: [final - tolerance, final + tolerance], tone: 'good', alpha: 0.13 },
  ]
  if (sobrepico && sobrepico > 0.01) {
    const rotulo = `pico ${formatDecimal(pico)} · sobrepico ${formatDecimal(sobrepico, 3)} %`
    layers.push({ tipo: 'punto', at: [tPico, pico], forma: 'ring', tone: 'bad', rotulo, offset: [8, -6] })
  }
  // A null `tEst` means that the response does not settle, so the line is labelled as a mean and
  // the settling mark below is left out.
  layers.push({
    tipo: 'hline',
    y: final,
    tone: 'good',
    trazos: [6, 4],
    rotulo: `valor ${tEst === null ? 'medio' : 'final'} ${formatDecimal(final)}`,
  })
  if (tEst !== null)
    layers.push({
      tipo: 'vline',
      x: tEst,
      tone: 'good',
      trazos: [5, 4],
      rotulo: `establecido (±2 %) en ${formatSeconds(tEst)}`,
    })
  // With `t90` at 0 there is no climb to mark, and `describe` calls the rise instantaneous.
  // Otherwise the dots stand at a tenth and nine tenths of the final value: 0.08 and 0.72 for a
  // final 0.8.
  if (subida?.t90) {
    const { t10, t90 } = subida
    const dot = { tipo: 'punto', forma: 'dot', tone: 'accent' } as const
    layers.push(
      { ...dot, at: [t10, 0.1 * final], rotulo: '10 %', offset: [8, 6] },
      {
        ...dot,
        at: [t90, 0.9 * final],
        rotulo: `90 % · subida ${formatSeconds(t90 - t10)}`,
        offset: [8, 16],
      },
    )
  }
  return layers
}

function describe(filter: FilterAnalysis, responses: TimeResponse[]): string {
  const figures = ({ nombre, med: { sobrepico, subida, tEst } }: NamedFilter) => {
    const overshoot = sobrepico === null ? '—' : `${formatDecimal(sobrepico)} %`
    const rise = !subida ? '—' : subida.t90 ? formatSeconds(subida.t90 - subida.t10) : 'instantánea'
    return `${nombre}: sobrepico ${overshoot} · subida ${rise} · establecimiento ${formatSeconds(tEst)}`
  }
  return [
    comparedIn(filter).map(figures).join(' | '),
    filter.med.sobrepico === null ? ' (sin valor final: el filtro no deja pasar la continua)' : '',
    responses.some(({ tocados }) => tocados)
      ? ' · dos polos casi repetidos se separaron una millonésima para calcular'
      : '',
  ].join('')
}
