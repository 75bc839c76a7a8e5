import { readSums } from '../../../domain/statistics/readers.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { isFollower } from '../../../shell/undo/typing.ts'
import { noteAnswering } from '../../../shell/writing/problem.ts'
import { noteLine } from '../data/grid.ts'
import { incompleteRows, olderLists } from '../data/lists.ts'
import { groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { busyNote, errorNote, note } from '../parts/report.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { restOfTable } from './counts-table.ts'
import { enteredValues } from './entered.ts'
import { fieldControls } from './form.ts'
import { findProcedure, InferenceCatalog } from './procedures/catalog.ts'
import { pairedNames, settleValues, usedNames } from './procedures/fields.ts'
import { renderInferenceResult } from './views/result.ts'
import { shortAnswer } from './views/short-answer.ts'

const TYPING_PAUSE_MS = 250

const GROUPS = Object.entries(InferenceCatalog).map(
  ([group, procedures]): OptionGroup => [group, procedures.map(({ id, label }) => [id, label])],
)

/** What is left in the lists of older data stands above the form, which may be out of sight. */
export function InferenceTab(
  { state, persist, ctx }: StatsApi,
  restOfLast: () => { text: string } | undefined,
): StatsTab {
  const settings = state.inf
  const form = h('.form')
  const out = h('.sta-stack.sta-result', { 'aria-live': 'polite' })
  const short = h('p.sta-short.held', { 'aria-hidden': 'true' })
  const latest = createLatest()
  let timer: ReturnType<typeof setTimeout> | undefined

  function current() {
    const procedure = findProcedure(settings.proc)
    return { procedure, ...enteredValues(state, procedure) }
  }

  function stop() {
    clearTimeout(timer)
    latest.cancel()
  }

  function compute() {
    stop()
    noteAnswering(form)
    const { procedure, values } = current()
    /** A smaller table was written over the last one. */
    const tables = Object.values(values).filter((value) => Array.isArray(value))
    const rest = tables.map(restOfTable).find(Boolean)
    function removeRest() {
      rest!.object()
      reshaped()
    }
    const used = usedNames(procedure.fields, values)
    const older = olderLists(state, used)
    function show(content: Children, line = '') {
      out.ariaBusy = null
      refill(out, rest && h('p.note', {}, noteLine({ ...rest, object: removeRest })), content)
      short.textContent = line
      // By then the values that it was computed with are said there.
      queueMicrotask(() => {
        const rests = [rest, used.length ? restOfLast() : undefined].map((left) => left && `${left.text}.`)
        const given = [out.querySelector('.given')?.textContent, ...rests, older].filter(Boolean)
        if (line && given.length) refill(short, h('span.note', {}, `${given.join(' ')} `), line)
      })
    }
    void latest.run(
      (signal) => {
        const result = procedure.run(values, state, signal)
        if (result instanceof Promise) show(busyNote())
        return result
      },
      (result) => {
        const { notes } = settleValues(procedure.fields, values)
        const gaps = incompleteRows(state, pairedNames(procedure.fields, values))
        const remarks = [older, gaps, ...notes].filter(Boolean).map(note)
        show([...remarks, renderInferenceResult(result, ctx)].flat(), shortAnswer(result))
      },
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
    const { procedure, values, keep, isEarlier } = current()
    const choose = (id: string) => {
      settings.proc = id
      reshaped()
    }
    const kept = (then: () => void) => () => {
      keep(values)
      then()
    }
    // The field that this one follows has not told yet, nor have others that follow it.
    if (isFollower) return edited()
    persist()
    refill(
      form,
      groupedSelect('Procedimiento', GROUPS, procedure.id, choose),
      fieldControls(
        procedure.fields,
        values,
        state,
        { edited: kept(edited), reshaped: kept(reshaped) },
        isEarlier,
      ),
    )
    compute()
  }

  return { el: h('.lgk-split.sta-inference', {}, form, short, out), render: reshaped, onHide: stop }
}
