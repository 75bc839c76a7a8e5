const CLOSING_DRAG_PX = 60

/** The panel follows its grip downwards, and closes when it is let go far enough. */
export function closeByDragging(el: HTMLElement, grip: HTMLElement, close: () => void): void {
  let dragFrom = 0
  grip.addEventListener('pointerdown', (event) => {
    event.preventDefault()
    grip.setPointerCapture(event.pointerId)
    dragFrom = event.clientY
  })
  grip.addEventListener('pointermove', (event) => {
    if (grip.hasPointerCapture(event.pointerId))
      el.style.translate = `0 ${Math.max(0, event.clientY - dragFrom)}px`
  })
  for (const type of ['pointerup', 'pointercancel'] as const) {
    grip.addEventListener(type, (event) => {
      el.style.translate = ''
      if (type === 'pointerup' && event.clientY - dragFrom > CLOSING_DRAG_PX) close()
    })
  }
}
