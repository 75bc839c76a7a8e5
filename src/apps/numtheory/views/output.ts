/*
 * Shows one tab's answer and manages the calculation behind it. `compute` sends a request to the
 * solver, puts up the waiting notice and replaces it with cards or an error; `compare` marks the
 * answer as stale when the fields no longer match it. The running sieve and the text of the last
 * request are the state these functions share.
 */
import { mapInTurns, runInSlices } from '../../../engines/slices.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { drawBlocks } from '../../../kit/frames/kit/blocks-view.ts'
import { kitNote, showKitError } from '../../../kit/frames/kit/kit-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { Solver } from '../../../kit/solver.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { resumeField } from '../../../shell/writing/field.ts'
import type { Block, Own } from '../operations/blocks.ts'
import type { Values } from '../operations/operation.ts'
import type { Answer, Request } from '../operations/tabs.ts'
import { createSieveView, type SieveView } from './sieve.ts'

/** Where a tab's answer appears, and until then the means to cancel it. */
export function createOutput(
  { solver, ctx }: { solver: Solver<Request, Answer>; ctx: AppContext },
  setValues: (op: string, values: Values) => void,
) {
  const el = h('.nt-out', { 'aria-live': 'polite' })
  const waiting = h('.nt-waiting', {}, h('span.busy', {}, 'Calculando…'), textButton('Cancelar', cancel))
  // The page itself is the flag: whatever replaces the notice, be it cards, an error or a
  // cancellation, also ends the busy state.
  const isBusy = () => el.contains(waiting)
  const latest = createLatest()
  let sieve: SieveView | undefined
  let asked = ''

  function drawOwn(own: unknown) {
    const given = own as Own
    if ('op' in given) return textButton(given.label, () => setValues(given.op, given.values))
    // Kept so that stopping and key presses can reach the view later.
    sieve = createSieveView(given.sieve)
    return sieve.el
  }

  const draw = (block: Block) => drawBlocks([block], { renderLatex: ctx.renderLatex, drawOwn })

  function compute(request: Request) {
    sieve?.stop()
    sieve = undefined
    // Set before the comparison, which therefore clears the stale mark. Comparing as JSON relies
    // on the values coming in the same key order, which the form's fixed list of controls gives.
    asked = JSON.stringify(request)
    compare(request)
    el.replaceChildren(waiting)
    void latest.run(
      async (signal) => {
        const answer = await solver.solve(request, signal)
        // An error that came back as data is thrown again, so it ends up in the same failure
        // callback as other errors.
        if ('error' in answer) throw new Error(answer.error)
        // Card by card, for some hold a million digits.
        return runInSlices(mapInTurns(answer.blocks, draw), signal)
      },
      (cards) => el.replaceChildren(...cards.flat()),
      ({ message }) => {
        showKitError(el, message)
        resumeField(document.activeElement)
      },
    )
  }

  /** An answer stands back while the fields ask something else. */
  function compare(request: Request) {
    el.toggleAttribute('data-stale', JSON.stringify(request) !== asked)
  }

  function cancel() {
    latest.cancel()
    el.replaceChildren(kitNote('Cálculo cancelado.'))
  }

  return {
    el,
    compute,
    compare,
    /** Nobody is looking: the sieve stops, and work under way ends and leaves the output empty. */
    suspend() {
      sieve?.stop()
      latest.cancel()
      // Does nothing when an answer is already shown. Otherwise the output is left without
      // children, which is what makes the panel calculate again when it is next shown.
      waiting.remove()
    },
    onKey(key: KeyEvent): boolean {
      // Esc cancels only while a calculation runs; any other key is offered to the sieve and
      // counts as unhandled if there is none.
      if (key.action !== 'esc' || !isBusy()) return sieve?.onKey(key) ?? false
      cancel()
      return true
    },
  }
}
