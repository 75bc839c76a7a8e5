export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches

export function scrollToShow(el: Element, block: ScrollLogicalPosition = 'nearest'): void {
  el.scrollIntoView({ block, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
}
