import { focusWithRing } from '../../shell/ui/dom.ts'

/**
 * Gives the focus to the next field, or to the previous one, past the ends too; without one that has it, to the first
 * or the last. Fields that are hidden or disabled are passed over; false when there is none.
 */
export function cycleFocus(fields: readonly HTMLElement[], direction: 1 | -1): boolean {
  const reachable = fields.filter(isReachable)
  const at = reachable.indexOf(document.activeElement as HTMLElement)
  const next = at < 0 && direction < 0 ? reachable.at(-1) : reachable.at((at + direction) % reachable.length)
  if (next) goTo(next)
  return Boolean(next)
}

/**
 * What the up and down keys do in a form: they go to the next field when it is near, and otherwise scroll, so that all
 * that stands between and after the fields can be read. At the pane's end they go round. False when nothing happened.
 */
export function walkPane(pane: HTMLElement, fields: readonly HTMLElement[], direction: 1 | -1): boolean {
  const inOrder = fields.filter(isReachable)
  if (direction < 0) inOrder.reverse()
  const at = inOrder.indexOf(document.activeElement as HTMLElement)
  if (at < 0 && direction < 0 && !canScroll(pane, direction)) return cycleFocus(fields, direction)
  const next = inOrder.slice(at + 1).find((field) => beyond(pane, field, direction) > -pane.clientHeight)
  if (next && beyond(pane, next, direction) < next.offsetHeight + 2 * SCROLL_PX) {
    goTo(next)
    return true
  }
  return scrollPane(pane, direction) || cycleFocus(fields, direction)
}

/** Scrolls a little; a long table that has come into view is scrolled through first. False at the end. */
export function scrollPane(pane: HTMLElement, direction: 1 | -1): boolean {
  let step = SCROLL_PX
  for (const table of pane.querySelectorAll('.is-tall, .table-scroll:has(thead)')) {
    const lacking = beyond(pane, table, direction)
    if (!canScroll(table, direction) || lacking < table.clientHeight / 2 - pane.clientHeight) continue
    if (lacking < 1) return scroll(table, direction * SCROLL_PX)
    step = Math.min(step, Math.ceil(lacking))
  }
  return canScroll(pane, direction) && scroll(pane, direction * step)
}

/** Scrolls a little towards the part of an element that is out of sight on that side. False when there is none. */
export function scrollThrough(pane: HTMLElement, element: Element, direction: 1 | -1): boolean {
  const lacking = beyond(pane, element, direction)
  return (
    lacking >= 1 &&
    canScroll(pane, direction) &&
    scroll(pane, direction * Math.min(SCROLL_PX, Math.ceil(lacking)))
  )
}

export const isReachable = (field: HTMLElement) =>
  field.getClientRects().length > 0 &&
  !field.closest('details:not([open]) > :not(summary)') &&
  !field.matches(':disabled')

export function goTo(field: HTMLElement): void {
  focusWithRing(field, { preventScroll: true })
  ;(field.closest('label') ?? field).scrollIntoView({ block: 'nearest' })
}

const SCROLL_PX = 60

/** How far the pane has to scroll in that direction to reach the element's far edge; negative when it is past it. */
function beyond(pane: Element, element: Element, direction: 1 | -1): number {
  const [room, box] = [pane.getBoundingClientRect(), element.getBoundingClientRect()]
  return direction > 0 ? box.bottom - room.bottom : room.top - box.top
}

function canScroll({ scrollTop, scrollHeight, clientHeight }: Element, direction: 1 | -1): boolean {
  return (direction > 0 ? scrollHeight - clientHeight - scrollTop : scrollTop) >= 1
}

function scroll(element: Element, by: number): true {
  element.scrollTop += by
  return true
}
