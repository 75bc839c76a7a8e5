export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches

/**
 * After a change among the controls, or a click on one of their buttons, brings the panel into view when less than half
 * of it is. The answer does the same when called.
 */
export function attachAutoScroll(controls: HTMLElement, panel: HTMLElement): () => void {
  function reveal() {
    const pane = panel.closest('[role=tabpanel]')
    if (!pane || !panel.offsetParent) return
    const [box, area] = [panel.getBoundingClientRect(), pane.getBoundingClientRect()]
    const visible = Math.min(box.bottom, area.bottom) - Math.max(box.top, area.top)
    if (visible < 0.5 * Math.min(box.height, area.height)) {
      scrollToShow(panel, box.height > area.height ? 'start' : 'nearest')
    }
  }
  // By the second frame the panel has its new content and size.
  const trigger = () => void requestAnimationFrame(() => requestAnimationFrame(reveal))
  // Who works a control with the d-pad must go on seeing it.
  const follow = (control: Element | null) => control && !control.matches('[data-walked]') && trigger()
  controls.addEventListener('change', ({ target }) => follow(target as Element))
  controls.addEventListener('click', ({ target }) => follow((target as Element).closest('button')))
  return trigger
}

export function scrollToShow(el: Element, block: ScrollLogicalPosition = 'nearest'): void {
  el.scrollIntoView({ block, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
}

/** On a tab's own canvas, a touch that begins on something to drag does not scroll the page. Positions are CSS pixels. */
export function guardCanvasTouch(canvas: HTMLCanvasElement, hits: (x: number, y: number) => boolean): void {
  canvas.style.touchAction = 'pan-y pinch-zoom'
  const guard = (event: TouchEvent) => {
    const { left, top } = canvas.getBoundingClientRect()
    const { clientX, clientY } = event.touches[0]!
    if (event.cancelable && hits(clientX - left, clientY - top)) event.preventDefault()
  }
  canvas.addEventListener('touchstart', guard, { passive: false })
}
