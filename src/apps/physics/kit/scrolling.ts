export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches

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
