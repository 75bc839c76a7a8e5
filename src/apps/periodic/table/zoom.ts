/** The side of a cell, in pixels. */
const [LEAST, MOST] = [13, 110]
const DRAG_PX = 4

/** A point of the grid, as shares of its width and height. */
type Share = { x: number; y: number }
type Point = { clientX: number; clientY: number }

/**
 * Sizes the cells of a grid that scrolls inside `box`: to fit, or as the wheel with Ctrl and two fingers ask. A mouse
 * drags the view, and no drag or pinch ends in a click.
 */
export function createZoom(
  box: HTMLElement,
  grid: HTMLElement,
  view: { zoom: number | null },
  persist: () => void,
) {
  const clamp = (side: number) => Math.min(MOST, Math.max(LEAST, side))
  let hasMoved = false

  /** The grid is 18.55 cells wide and 10.52 high, and the gaps. */
  function side(): number {
    if (view.zoom !== null) return clamp(view.zoom)
    const [byWidth, byHeight] = [(box.offsetWidth - 46) / 18.55, (box.offsetHeight - 32) / 10.52]
    return clamp(Math.floor(byHeight > LEAST ? Math.min(byWidth, byHeight) : byWidth))
  }

  function apply() {
    if (!box.offsetWidth) return
    const px = side()
    grid.style.setProperty('--pt-c', `${px}px`)
    grid.toggleAttribute('data-fits', view.zoom === null)
    grid.dataset.lines = px < 26 ? '1' : px < 40 ? '2' : '3'
  }

  function shareAt({ clientX, clientY }: Point): Share {
    const { left, top, width, height } = grid.getBoundingClientRect()
    return { x: (clientX - left) / width, y: (clientY - top) / height }
  }

  function set(zoom: number | null) {
    view.zoom = zoom === null ? null : clamp(zoom)
    apply()
    persist()
  }

  /** Zooms, and scrolls so that a point of the grid lies under a point of the screen. */
  function setAbout(zoom: number, at: Point, share = shareAt(at)) {
    set(zoom)
    const { left, top, width, height } = grid.getBoundingClientRect()
    box.scrollBy(left + share.x * width - at.clientX, top + share.y * height - at.clientY)
  }

  box.addEventListener('wheel', (event) => {
    if (!event.ctrlKey) return
    event.preventDefault()
    setAbout(side() * (event.deltaY < 0 ? 1.1 : 1 / 1.1), event)
  })

  // Touch events, because the browser ends a finger's pointer events as soon as it scrolls.
  let pinch: { sidePerPx: number; share: Share } | undefined
  const followFingers = (event: TouchEvent) => {
    const [a, b] = event.touches
    if (!a || !b || event.type === 'touchstart') pinch = undefined
    if (!a || !b) return
    if (event.cancelable) event.preventDefault()
    const between = { clientX: (a.clientX + b.clientX) / 2, clientY: (a.clientY + b.clientY) / 2 }
    const distance = Math.max(1, Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY))
    if (pinch) setAbout(pinch.sidePerPx * distance, between, pinch.share)
    else pinch = { sidePerPx: side() / distance, share: shareAt(between) }
    hasMoved = true
  }
  for (const type of ['touchstart', 'touchmove'] as const)
    box.addEventListener(type, followFingers, { passive: false })

  let drag: { x: number; y: number; left: number; top: number } | undefined
  box.addEventListener('pointerdown', ({ isPrimary, pointerType, button, x, y, target }) => {
    if (isPrimary) hasMoved = false
    const isOnGrid = grid.contains(target as Node)
    drag =
      pointerType === 'mouse' && button === 0 && isOnGrid
        ? { x, y, left: box.scrollLeft, top: box.scrollTop }
        : undefined
  })
  box.addEventListener('pointermove', ({ buttons, pointerId, x, y }) => {
    if (!buttons) drag = undefined
    if (!drag || (!hasMoved && Math.abs(x - drag.x) + Math.abs(y - drag.y) <= DRAG_PX)) return
    hasMoved = true
    box.setPointerCapture(pointerId)
    box.classList.add('is-dragging')
    box.scrollTo(drag.left + drag.x - x, drag.top + drag.y - y)
  })
  box.addEventListener('lostpointercapture', () => box.classList.remove('is-dragging'))
  box.addEventListener('click', (event) => hasMoved && event.stopPropagation(), true)

  const observer = new ResizeObserver(apply)
  observer.observe(box)

  return {
    apply,
    by: (factor: number) => set(side() * factor),
    fit: () => set(null),
    destroy: () => observer.disconnect(),
  }
}
