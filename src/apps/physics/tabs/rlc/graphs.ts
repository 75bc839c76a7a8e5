import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { tgNote } from '../../../../kit/frames/tool-parts.ts'
import { niceStep } from '../../../../kit/plot/ticks.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Lab } from '../../kit/lab.ts'
import { createLegend } from '../../kit/readouts.ts'
import { createTimeGraph, type TimeSeries } from '../../kit/time-graph.ts'
import { drawPhasorDiagram, phasorsOf } from './phasors.ts'
import { createResonanceCurve } from './resonance.ts'
import { type AcRun, partsOf, type RlcScenario } from './scenario.ts'
import type { FIELDS } from './settings.ts'

/** Two graphs for a battery and three for an alternating source; only those of the scenario are shown. */
export function createRlcGraphs(lab: Lab<typeof FIELDS>, onFrequency: (f: number) => void) {
  let run: RlcScenario | undefined
  let now = 0
  const current = createTimeGraph(lab, 'Corriente')
  const voltages = createTimeGraph(lab, 'Tensiones')
  const source = createTimeGraph(lab, 'Fuente y corriente')
  const resonance = createResonanceCurve(lab, onFrequency)
  const phasors = lab.plane({
    label: 'Diagrama de fasores',
    fewTools: true,
    margin: 0,
    letters: ['Re', 'Im'],
    bounds: () => [-1.3, 1.3, -1.25, 1.25],
    draw: (ctx, vp, colors, { labels }) =>
      run?.tipo === 'ac' && drawPhasorDiagram({ ctx, vp, colors, labels }, run, now),
  })
  phasors.el.classList.add('rlc-square')
  const legend = h('div')
  const dc = h('.rlc-graphs', {}, current.el, voltages.el)
  const ac = h(
    '.rlc-graphs',
    {},
    h(
      'div',
      {},
      tgNote('Fasores (V a su escala, I a la suya); la proyección vertical es el valor en ese instante'),
      phasors.el,
      legend,
    ),
    source.el,
    resonance.el,
  )

  function setAlternating(run: AcRun) {
    // The current is drawn as the voltage that it would give across a round resistance.
    const Rs = niceStep((0.4 * run.V0) / run.imax).step
    const { partes } = lab.settings
    source.pon({
      W: run.W,
      quantity: 'v',
      unit: 'V',
      reach: Math.max(partes ? run.vmax : run.V0, Rs * run.imax),
      series: [
        { name: 'v(t)', tone: 'plot-5', f: (t) => run.at(t).v },
        { name: `i(t) × ${formatEngineering(Rs, 'Ω')}`, tone: 'plot-1', f: (t) => Rs * run.at(t).i },
        ...(partes ? partVoltages(run) : []),
      ],
    })
    legend.replaceChildren(
      createLegend(
        phasorsOf(run).map(({ part, letter, tone }) => ({ name: part ? `V_${part}` : letter, tone })),
      ),
    )
    resonance.pon(run)
  }

  return {
    el: [dc, ac],
    pon(next?: RlcScenario) {
      run = next
      dc.hidden = next?.tipo !== 'dc'
      ac.hidden = next?.tipo !== 'ac'
      if (next?.tipo === 'ac') setAlternating(next)
      if (next?.tipo !== 'dc') return
      const { W, E, at } = next
      current.pon({
        W,
        quantity: 'i',
        unit: 'A',
        series: [{ name: 'i(t)', tone: 'plot-1', f: (t) => at(t).i }],
      })
      const level: TimeSeries = { name: 'E (fuente)', tone: 'muted', f: () => E, isReference: true }
      voltages.pon({ W, quantity: 'v', unit: 'V', series: [level, ...partVoltages(next)] })
    },
    mueve(t: number) {
      now = t
      if (run?.tipo === 'ac') {
        source.mueve(t, run.hasTransient ? Math.max(0, t - run.W) : t - run.W)
        phasors.redraw()
      } else for (const graph of [current, voltages]) graph.mueve(t)
    },
  }
}

const partVoltages = (run: RlcScenario): TimeSeries[] =>
  partsOf(run).map(({ part, tone }) => ({
    name: `v_${part}`,
    tone,
    f: (t) => run.at(t)[`v${part}`],
    isThin: run.tipo === 'ac',
  }))
