import type { Children } from '../../../kit/frames/controls.ts'
import { tgError, tgFill } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/** The result of a small form, or in its place the sentence with which a reader or a model refuses the data. */
export function createOutcome(write: () => Children) {
  const el = h('.tg-out', { 'aria-live': 'polite' })
  function refresh() {
    try {
      tgFill(el, write())
    } catch (error) {
      tgFill(el, tgError((error as Error).message))
    }
  }
  refresh()
  return { el, refresh }
}

export const headline = (text: string): HTMLElement => h('p.tg-big', {}, text)
