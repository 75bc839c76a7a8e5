/*
 * Shows the descriptive statistics of one list: key figures on top, then the form, the summary and
 * the frequency table. `rebuild` makes the controls and ends in `changed`, which saves and
 * recomputes; a changed setting enters at `changed`, another list at `rebuild`.
 */
import { summarize } from '../../../domain/statistics/descriptive/summary.ts'
import { sortedCopy } from '../../../domain/statistics/lists.ts'
import { type Children, heading } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { countTogether, listValues } from '../data/lists.ts'
import { boundSelect, refill } from '../parts/controls.ts'
import { note, orErrorNote } from '../parts/report.ts'
import { GROUPING_TYPES, shownSample } from '../state.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { sampleControls } from './sample.ts'
import { frequencyReport, headline, summaryTable } from './tables.ts'

export function DescriptiveTab({ state, persist }: StatsApi): StatsTab {
  const settings = state.desc
  const [top, table, frequencies] = [h('div', { 'aria-live': 'polite' }), h('div'), h('.sta-stack')]
  const [form, grouping] = [h('.form'), h('.form')]
  const lower = h('.sta-stack', {}, heading('Tabla de frecuencias'), grouping, frequencies)

  // `more` is set only once the summary has succeeded. If anything before that fails, the note
  // takes the place of the answer, the table is emptied and the frequency part hidden.
  function compute() {
    let more: Children
    const answer = orErrorNote(() => {
      const list = shownSample(state)
      // Even a single list goes through here: one chosen as its own frequencies is then counted
      // without them, and rows with only a value or only a frequency are remarked on.
      const { data, remarks } = countTogether(state, [list])
      const sorted = sortedCopy(listValues(data, list))
      const summary = summarize(sorted, { method: settings.method })
      more = summaryTable(sorted, summary)
      // Has its own error note, so that classes that cannot be formed leave the summary standing.
      refill(
        frequencies,
        orErrorNote(() => frequencyReport(sorted, state)),
      )
      return [...remarks.map(note), headline(summary)]
    })
    refill(top, answer)
    refill(table, more)
    lower.hidden = !more
  }

  function changed() {
    persist()
    compute()
  }

  // The controls for frequencies and class width are bound to the list shown when they are made,
  // so another list needs new ones.
  function rebuild() {
    const { list, freq, method, rule, width } = sampleControls(state, changed, rebuild)
    refill(form, list, freq, method)
    const type = boundSelect('Tipo', settings, 'grouped', GROUPING_TYPES, changed, 'Tipo de tabla')
    refill(grouping, unsaid(type), rule, width)
    changed()
  }

  return {
    el: h('div', {}, top, form, h('.sta-columns', {}, table, lower)),
    answer: top,
    render: rebuild,
  }
}
