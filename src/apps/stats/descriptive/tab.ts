import { summarize } from '../../../domain/statistics/descriptive/summary.ts'
import { sortedCopy } from '../../../domain/statistics/lists.ts'
import { heading } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { listValues } from '../data/lists.ts'
import { boundSelect, refill } from '../parts/controls.ts'
import { orErrorNote } from '../parts/report.ts'
import { GROUPING_TYPES } from '../state.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { sampleControls } from './sample.ts'
import { frequencyReport, headline, summaryTable } from './tables.ts'

export function DescriptiveTab({ state, persist }: StatsApi): StatsTab {
  const settings = state.desc
  const [top, table, frequencies] = [h('div', { 'aria-live': 'polite' }), h('div'), h('.sta-stack')]
  const [form, grouping] = [h('.form'), h('.form')]
  const lower = h('.sta-stack', {}, heading('Tabla de frecuencias'), grouping, frequencies)

  function compute() {
    let hasValues = false
    const shown = orErrorNote(() => {
      const sorted = sortedCopy(listValues(state, settings.list))
      hasValues = true
      refill(
        frequencies,
        orErrorNote(() => frequencyReport(sorted, state)),
      )
      const summary = summarize(sorted, { method: settings.method })
      refill(top, headline(summary))
      return summaryTable(sorted, summary)
    })
    refill(table, shown)
    top.hidden = !hasValues
    lower.hidden = !hasValues
  }

  function changed() {
    persist()
    compute()
  }

  function rebuild() {
    const { list, freq, method, rule, width } = sampleControls(state, changed, rebuild)
    refill(form, list, freq, method)
    const type = boundSelect('Tipo', settings, 'grouped', GROUPING_TYPES, changed, 'Tipo de tabla')
    refill(grouping, type, rule, width)
    changed()
  }

  return {
    el: h('div', {}, top, form, h('.sta-columns', {}, table, lower)),
    answer: top,
    render: rebuild,
  }
}
