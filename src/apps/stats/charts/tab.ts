import { formAndFigure } from '../../../kit/frames/answer.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { hasData, olderLists, STATS_LISTS } from '../data/lists.ts'
import { sampleControls } from '../descriptive/sample.ts'
import { boundSelect, listChips, pairSelects, refill } from '../parts/controls.ts'
import { errorNote, note } from '../parts/report.ts'
import { StatsPlot } from '../plot/stats-plot.ts'
import { CHART_KINDS } from '../state.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { CHARTS } from './kinds.ts'

export function ChartsTab({ state, persist }: StatsApi): StatsTab {
  const settings = state.charts
  const [form, options, notes] = [h('.form'), h('.form'), h('.sta-stack', { 'aria-live': 'polite' })]
  const plot = StatsPlot('Gráfico')

  function draw() {
    plot.canvas.ariaLabel = CHART_KINDS.find(([id]) => id === settings.kind)![1]
    try {
      const chart = CHARTS[settings.kind].make(state)
      plot.el.hidden = false
      plot.show(chart)
      refill(notes, chart.notes.map(note))
    } catch (error) {
      plot.el.hidden = true
      refill(notes, errorNote(error))
    }
  }

  function changed() {
    persist()
    draw()
  }

  function rebuild() {
    const others = STATS_LISTS.filter((name) => name !== state.desc.list && hasData(state.lists[name]))
    const [x, y] = pairSelects(state, settings, rebuild)
    const controls = {
      ...sampleControls(state, changed, rebuild),
      x,
      y,
      beside:
        others.length > 0 &&
        listChips('Comparar con', state, state.comparisons, state.desc.list, changed, others),
    }
    // Only what is drawn stands above the chart: on a phone, there is no room for more.
    const [first, ...more] = CHARTS[settings.kind].controls.map((name) => controls[name])
    const kind = boundSelect('Gráfico', settings, 'kind', CHART_KINDS, rebuild, 'Tipo de gráfico')
    kind.classList.remove('sta-long')
    const older = settings.kind === 'scatter' && olderLists(state, [settings.x, settings.y])
    refill(form, older && h('p.note.wide', {}, older), kind, first)
    refill(options, more)
    changed()
  }

  return {
    el: formAndFigure({ form, figure: plot.el, details: [options, notes] }),
    answer: plot.el,
    render: rebuild,
  }
}
