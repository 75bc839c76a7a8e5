import { readSums } from '../../../domain/statistics/readers.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type ListName, listToShow } from '../data/lists.ts'
import { groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { busyNote, errorNote, note } from '../parts/report.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { fieldControls } from './form.ts'
import { findProcedure, InferenceCatalog } from './procedures/catalog.ts'
import { completeValues, settleValues } from './procedures/fields.ts'
import { renderInferenceResult } from './views/result.ts'
import { shortAnswer } from './views/short-answer.ts'

const TYPING_PAUSE_MS = 250

const GROUPS = Object.entries(InferenceCatalog).map(
  ([group, procedures]): OptionGroup => [group, procedures.map(({ id, label }) => [id, label])],
)

export function InferenceTab({ state, persist, ctx }: StatsApi): StatsTab {
  const settings = state.inf
  const form = h('.form')
  const out = h('.sta-stack.sta-result', { 'aria-live': 'polite' })
  const short = h('p.sta-short.held', { 'aria-hidden': 'true' })
  const latest = createLatest()
  let timer: ReturnType<typeof setTimeout> | undefined

  function current() {
    const procedure = findProcedure(settings.proc)
    const values = completeValues(procedure.fields, { ...settings.v[procedure.id] })
    // Two samples are two choices; a single one is the list that has data.
    const needed = Object.entries(procedure.fields).filter(([, { kind, def }]) => kind === 'list' && def)
    if (needed.length === 1) {
      const [[key]] = needed as [[string, unknown]]
      values[key] = listToShow(state, values[key] as ListName)
    }
    return { procedure, values }
  }

  function stop() {
    clearTimeout(timer)
    latest.cancel()
  }

  function compute() {
    stop()
    const { procedure, values } = current()
    function show(content: Children, line = '') {
      out.ariaBusy = null
      refill(out, content)
      short.textContent = line
    }
    void latest.run(
      (signal) => {
        const result = procedure.run(values, state, signal)
        if (result instanceof Promise) show(busyNote())
        return result
      },
      (result) =>
        show(
          [settleValues(procedure.fields, values).notes.map(note), renderInferenceResult(result, ctx)].flat(),
          shortAnswer(result),
        ),
      (error) => {
        show(errorNote(error), messageOf(error))
        void readSums(compute)
      },
    )
  }

  function edited() {
    stop()
    persist()
    out.ariaBusy = 'true'
    timer = setTimeout(compute, TYPING_PAUSE_MS)
  }

  function reshaped() {
    const { procedure, values } = current()
    const choose = (id: string) => {
      settings.proc = id
      reshaped()
    }
    // What nobody has changed is not kept: to look at a procedure is no step to take back.
    const kept = (then: () => void) => () => {
      settings.v[procedure.id] = values
      then()
    }
    persist()
    refill(
      form,
      groupedSelect('Procedimiento', GROUPS, procedure.id, choose),
      fieldControls(procedure.fields, values, state, { edited: kept(edited), reshaped: kept(reshaped) }),
    )
    compute()
  }

  return { el: h('.lgk-split.sta-inference', {}, form, short, out), render: reshaped, onHide: stop }
}
