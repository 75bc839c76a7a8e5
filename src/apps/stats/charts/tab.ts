/*
 * Draws one chart from the statistics state, with the controls that steer it. What a control calls
 * back is either changed, which saves and draws, or rebuild, which first makes the controls anew
 * and then ends in changed. draw takes its lists and settings from the state each time, so a
 * choice has to be written there before either is called.
 */
import { formAndFigure } from '../../../kit/frames/answer.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { countTogether, hasData, STATS_LISTS, sizedLists } from '../data/lists.ts'
import { sampleControls } from '../descriptive/sample.ts'
import { boundSelect, listChips, pairSelects, refill } from '../parts/controls.ts'
import { errorNote, note } from '../parts/report.ts'
import { StatsPlot } from '../plot/stats-plot.ts'
import { CHART_KINDS, shownPair, shownSample } from '../state.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { comparedWith } from './boxes.ts'
import { CHARTS } from './kinds.ts'

export function ChartsTab({ state, persist }: StatsApi): StatsTab {
  const settings = state.charts
  const [form, options, notes] = [h('.form'), h('.form'), h('.sta-stack', { 'aria-live': 'polite' })]
  const plot = StatsPlot('Gráfico')

  function draw() {
    plot.canvas.ariaLabel = CHART_KINDS.find(([id]) => id === settings.kind)![1]
    try {
      const isPaired = settings.kind === 'scatter'
      const others = settings.kind === 'box' ? comparedWith(state) : []
      // A scatter plot takes the two lists of the pair. Other kinds start from the shown sample,
      // and only a box plot adds the lists it is compared with.
      const drawn = isPaired ? Object.values(shownPair(state, settings)) : [shownSample(state), ...others]
      const { data, remarks } = countTogether(state, drawn, isPaired)
      const chart = CHARTS[settings.kind].make(data)
      plot.el.hidden = false
      plot.show(chart)
      refill(notes, [...remarks, ...chart.notes].map(note))
    } catch (error) {
      // Otherwise the last good chart would stay above the error. The next draw that succeeds
      // shows the figure again.
      plot.el.hidden = true
      refill(notes, errorNote(error))
    }
  }

  function changed() {
    persist()
    draw()
  }

  function rebuild() {
    const sample = shownSample(state)
    // The sample is not offered for comparison with itself. When no other list has data, `beside`
    // is false instead of a control.
    const others = STATS_LISTS.filter((name) => name !== sample && hasData(state.lists[name]))
    const [x, y] = pairSelects(state, settings, rebuild)
    const controls = {
      ...sampleControls(state, changed, rebuild),
      x,
      y,
      beside:
        others.length > 0 &&
        saidAs(listChips('Comparar con', state, state.comparisons, sample, changed, others), {
          name: 'Con',
          value: () => sizedLists(state, comparedWith(state)),
        }),
    }
    // Only what is drawn stands above the chart: on a phone, there is no room for more.
    const [first, ...more] = CHARTS[settings.kind].controls.map((name) => controls[name])
    const kind = boundSelect('Gráfico', settings, 'kind', CHART_KINDS, rebuild, 'Tipo de gráfico')
    kind.classList.remove('sta-long')
    refill(form, unsaid(kind), first)
    refill(options, more)
    changed()
  }

  return {
    el: formAndFigure({ form, figure: plot.el, details: [options, notes] }),
    answer: plot.el,
    render: rebuild,
  }
}
