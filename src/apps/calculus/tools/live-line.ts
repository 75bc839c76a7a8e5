import type { Child } from '../../../kit/frames/controls.ts'
import { markFault, tgError, tgFill, tgLatex, tgNote } from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/** What a view says at once, with numbers, above the engine's `exact` answer. Both come into view after a computation. */
export function createLiveLine(ctx: AppContext, exact?: HTMLElement) {
  const [line, remarks] = [h('.calc-live.result'), h('div')]
  return {
    el: h('.tg-out', { 'aria-live': 'polite' }, line, remarks, exact),
    show: (formulas: string[], ...words: Child[]) =>
      tgFill(
        line,
        formulas.map((latex) => tgLatex(ctx, latex)),
        h('p', {}, words),
      ),
    /** Runs `work`; what it throws takes the place of the line. The notes say how its numbers were read. */
    attempt(notes: readonly string[], work: () => void) {
      tgFill(remarks, notes.map(tgNote))
      try {
        work()
      } catch (error) {
        tgFill(line, tgError((error as Error).message))
      }
    },
  }
}

/** What `read` gives; when it throws, the field is marked as the cause. */
export function readField<Value>(field: Element, read: () => Value): Value {
  try {
    return read()
  } catch (error) {
    markFault(field)
    throw error
  }
}
