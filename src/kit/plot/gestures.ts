/** What a canvas does with fingers, mouse and wheel. Positions are CSS pixels from its top left corner. */
export interface Gestures {
  /** Moves the content by (dx, dy): one finger's way, or that of the middle between two. */
  pan(dx: number, dy: number, fingers: 1 | 2): void
  /** Zooms in by `factor` about the point. */
  zoom(x: number, y: number, factor: number): void
  /** Asked when a first finger goes down: a drag of the canvas's own, such as that of a handle; without one, it pans. */
  press?(x: number, y: number): Drag | null | undefined
  /** A press that let go where it began, and was no drag. */
  click?(x: number, y: number): void
  /** True leaves a turn of the wheel to the page. */
  leavesWheel?(event: WheelEvent): boolean
  /** True keeps an upright swipe from a page that would scroll with it. */
  keepsSwipe?(): boolean
}

export interface Drag {
  move(x: number, y: number): void
  end?(): void
}

interface Point {
  x: number
  y: number
}

/**
 * The page does not zoom over the canvas from now on. Nor does it scroll there, unless it asks to with
 * `--plot-touch: pan-y`, as the panes of the frames do: then a swipe that begins upright, on no handle, is the page's.
 * The returned function takes the listeners away.
 */
export function attachGestures(canvas: HTMLElement, gestures: Gestures): () => void {
  const fingers = new Map<number, Point>()
  let drag: Drag | null = null
  /** Where the only finger went down, until it moves away or is joined by another. */
  let pressed: Point | null = null

  const place = (event: MouseEvent): Point => {
    const box = canvas.getBoundingClientRect()
    return { x: event.clientX - box.left, y: event.clientY - box.top }
  }
  function endDrag() {
    const ended = drag
    drag = null
    ended?.end?.()
  }

  const listeners = {
    pointerdown(event: PointerEvent) {
      if (event.button > 0) return
      const at = place(event)
      fingers.set(event.pointerId, at)
      endDrag()
      pressed = null
      if (fingers.size === 1) {
        drag = gestures.press?.(at.x, at.y) ?? null
        if (!drag) pressed = at
      }
      canvas.setPointerCapture(event.pointerId)
    },
    pointermove(event: PointerEvent) {
      const before = fingers.get(event.pointerId)
      if (!before) return
      const now = place(event)
      if (now.x === before.x && now.y === before.y) return
      if (pressed && distance(pressed, now) >= CLICK_REACH) pressed = null
      const others = [...fingers].filter(([id]) => id !== event.pointerId).map(([, point]) => point)
      fingers.set(event.pointerId, now)
      if (drag) drag.move(now.x, now.y)
      else if (!others.length) gestures.pan(now.x - before.x, now.y - before.y, 1)
      else if (others.length === 1) pinch(others[0]!, before, now)
    },
    pointerup(event: PointerEvent) {
      if (!fingers.delete(event.pointerId)) return
      endDrag()
      if (pressed && event.type === 'pointerup') {
        const { x, y } = place(event)
        gestures.click?.(x, y)
      }
      pressed = null
    },
    touchmove(event: TouchEvent) {
      const isKept = drag || fingers.size > 1 || gestures.keepsSwipe?.() || !standsInScroller(canvas)
      if (isKept && event.cancelable) event.preventDefault()
    },
    wheel(event: WheelEvent) {
      if (gestures.leavesWheel?.(event)) return
      event.preventDefault()
      const { x, y } = place(event)
      const turned = event.deltaY * (event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : 33)
      if (turned) gestures.zoom(x, y, Math.exp(-turned * 0.0015))
    },
  }

  /** What lay under each finger stays there, but for a turn of the two. */
  function pinch(still: Point, before: Point, now: Point) {
    gestures.pan((now.x - before.x) / 2, (now.y - before.y) / 2, 2)
    const [from, to] = [distance(still, before), distance(still, now)]
    if (from >= 1 && to >= 1) gestures.zoom((still.x + now.x) / 2, (still.y + now.y) / 2, to / from)
  }

  canvas.style.touchAction = 'var(--plot-touch, none)'
  const left = new AbortController()
  const on = { signal: left.signal }
  canvas.addEventListener('pointerdown', listeners.pointerdown, on)
  canvas.addEventListener('pointermove', listeners.pointermove, on)
  canvas.addEventListener('pointerup', listeners.pointerup, on)
  canvas.addEventListener('pointercancel', listeners.pointerup, on)
  canvas.addEventListener('wheel', listeners.wheel, { ...on, passive: false })
  canvas.addEventListener('touchmove', listeners.touchmove, { ...on, passive: false })
  return () => left.abort()
}

const CLICK_REACH = 4

function standsInScroller({ parentElement: parent }: Element): boolean {
  if (!parent) return false
  const scrolls = parent.scrollHeight > parent.clientHeight && getComputedStyle(parent).overflowY === 'auto'
  return scrolls || standsInScroller(parent)
}

const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)
