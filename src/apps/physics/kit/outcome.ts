import type { Children } from '../../../kit/frames/controls.ts'
import { tgError, tgFill } from '../../../kit/frames/tool-parts.ts'
import { fire, isTextField } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { scrollToShow } from './scrolling.ts'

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

/**
 * The `handleKey` of a tab whose Enter means something that has nothing to do with its fields. In one of them it hands
 * the text over, and brings the result of that field's section into view.
 */
export function commitOnEnter({ action }: KeyEvent): boolean {
  const field = document.activeElement
  if (action !== 'enter' || !isTextField(field)) return false
  fire(field, 'change')
  const outcome = field.closest('details, .tg-out')?.querySelector('[aria-live=polite]')
  if (outcome) scrollToShow(outcome.querySelector('[role=alert], .tg-big, table') ?? outcome)
  return true
}

export const headline = (text: string): HTMLElement => h('p.tg-big', {}, text)
