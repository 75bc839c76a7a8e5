export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches

export function scrollToShow(el: Element, block: ScrollLogicalPosition = 'nearest'): void {
  el.scrollIntoView({ block, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
}

/** So much of a list shows what stands in it first, in pixels. */
const BEGINNING = 84

/** Brings what a search has found into view, where the field and what else stands above it fill the screen. */
export function scrollToFound(list: HTMLElement): void {
  const pane = list.closest('[role="tabpanel"]')!.getBoundingClientRect()
  if (list.getBoundingClientRect().top + BEGINNING > pane.bottom) list.scrollIntoView({ block: 'start' })
}
