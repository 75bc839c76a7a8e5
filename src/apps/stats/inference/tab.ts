import { readSums } from '../../../domain/statistics/readers.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { comparedLists, type ListName, listsToShow } from '../data/lists.ts'
import { groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { busyNote, errorNote, note } from '../parts/report.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { fieldControls } from './form.ts'
import { findProcedure, InferenceCatalog } from './procedures/catalog.ts'
import { completeValues, type FieldSpec, settleValues } from './procedures/fields.ts'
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
    const keysOf = (wanted: FieldSpec['kind']) =>
      Object.entries(procedure.fields).flatMap(([key, { kind, def }]) => (kind === wanted && def ? key : []))
    const needed = keysOf('list')
    const shown = listsToShow(
      state,
      needed.map((key) => values[key] as ListName),
    )
    for (const [i, key] of needed.entries()) values[key] = shown[i]!
    const [marked] = keysOf('lists')
    const others = comparedLists(state).filter((name) => !shown.includes(name))
    // Predictors are chosen one by one: all of them may depend on each other.
    const proposed = others.slice(0, needed.length ? 1 : undefined).join()
    if (marked && settings.v[procedure.id]?.[marked] === undefined) values[marked] = proposed
    return { procedure, values, marked, proposed }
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
    const { procedure, values, marked, proposed } = current()
    const choose = (id: string) => {
      settings.proc = id
      reshaped()
    }
    // What nobody has changed is not kept: to look at a procedure is no step to take back.
    const kept = (then: () => void) => () => {
      const own = { ...values }
      if (marked && own[marked] === proposed) delete own[marked]
      settings.v[procedure.id] = own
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
