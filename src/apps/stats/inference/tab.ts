/*
 * Runs the inference tab: a form on one side, the result and its short line on the other. Choosing
 * a procedure or changing a field that shapes the form rebuilds everything through show, which
 * ends in compute. Other edits only store the value and start a timer that calls compute after a
 * pause. Timer and running work are shared by all paths, so stop comes before either is started
 * anew.
 */
import { readSums } from '../../../domain/statistics/readers.ts'
import { messageOf } from '../../../engines/text/wording.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { countTogether } from '../data/lists.ts'
import { groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { busyNote, errorNote, isRefusedAnswer, note } from '../parts/report.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { enteredValues } from './entered.ts'
import { fieldControls } from './form.ts'
import { findProcedure, InferenceCatalog } from './procedures/catalog.ts'
import { isPairing, settleValues, usedNames } from './procedures/fields.ts'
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
  const short = h('.sta-short.held', { 'aria-hidden': 'true' })
  const el = h('.lgk-split.sta-inference', {}, form, short, out)
  const latest = createLatest()
  let timer: ReturnType<typeof setTimeout> | undefined

  // Looked up afresh on each call, since the chosen procedure and the stored values may have
  // changed. Counting the lists is left as a function so that it happens only when asked for.
  function current() {
    const procedure = findProcedure(settings.proc)
    const { fields } = procedure
    const values = enteredValues(state, procedure)
    const counted = () => countTogether(state, usedNames(fields, values), isPairing(fields, values))
    return { procedure, values, counted }
  }

  function stop() {
    clearTimeout(timer)
    latest.cancel()
  }

  // Stops first, so that neither a waiting timer nor an earlier run can paint over this result.
  function compute() {
    stop()
    const { procedure, values, counted } = current()
    const { data, remarks } = counted()
    // Paints the result area and the short line; inside compute it hides the outer show, which
    // rebuilds the form.
    function show(content: Children, line = '') {
      out.ariaBusy = null
      refill(out, content)
      short.textContent = line
      // By then the values that it was computed with are said there. A refusal is long enough.
      queueMicrotask(() => {
        const given = out.querySelector('.given')
        // Cloned, because inserting the node itself would take it out of the result.
        if (line && given && !isRefusedAnswer(out)) refill(short, given.cloneNode(true), line)
        // Measured last, once the line has its final content.
        el.style.setProperty('--short', `${short.offsetHeight}px`)
      })
    }
    void latest.run(
      (signal) => {
        const result = procedure.run(values, data, signal)
        // Only a promise gets the busy note; a direct result replaces the old one without a
        // flicker.
        if (result instanceof Promise) show(busyNote())
        return result
      },
      (result) => {
        // run settles the values itself but returns only the result, so they are settled again
        // here for the notes.
        const { notes } = settleValues(procedure.fields, values)
        const said = [...remarks, ...notes].map(note)
        show([...said, renderInferenceResult(result, ctx)].flat(), shortAnswer(result))
      },
      (error) => {
        show(errorNote(error), messageOf(error))
        void readSums(compute)
      },
    )
  }

  function show() {
    const { procedure, values, counted } = current()
    const choose = (id: string) => {
      settings.proc = id
      show()
    }
    function edit(key: string, isShaping: boolean) {
      // Takes the new value from values, so a control must have written it there before it calls
      // edit. Only this key is stored; the others keep what they had.
      settings.v[procedure.id] = { ...settings.v[procedure.id], [key]: values[key]! }
      if (isShaping) return show()
      stop()
      persist()
      // Marks the old result as outdated until the next paint clears it.
      out.ariaBusy = 'true'
      timer = setTimeout(compute, TYPING_PAUSE_MS)
    }
    persist()
    const answer = { counted: () => counted().data, isRefused: () => isRefusedAnswer(out) }
    refill(
      form,
      unsaid(groupedSelect('Procedimiento', GROUPS, procedure.id, choose)),
      fieldControls(procedure.fields, values, state, answer, edit),
    )
    compute()
  }

  // Hiding the tab drops the waiting timer and cancels work in progress.
  return { el, render: show, onHide: stop }
}
