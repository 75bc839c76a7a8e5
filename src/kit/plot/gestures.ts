import { createFingerReader, type FingerActions, type Point } from './fingers.ts'

export type { Drag } from './fingers.ts'

/** What a canvas does with fingers, mouse and wheel, which zooms as two fingers do. */
export interface Gestures extends FingerActions {
  /** True leaves a turn of the wheel to the page. */
  leavesWheel?(event: WheelEvent): boolean
  /** True keeps an upright swipe from a page that would scroll with it. */
  keepsSwipe?(): boolean
}

/**
 * The page does not zoom over the canvas from now on. Nor does it scroll there, unless it asks to with
 * `--plot-touch: pan-y`, as the panes of the frames do: then a swipe that begins upright, on no handle, is the page's.
 * The returned function takes the listeners away.
 */
export function attachGestures(canvas: HTMLElement, gestures: Gestures): () => void {
  const fingers = createFingerReader(gestures)
  const place = (event: MouseEvent): Point => {
    const box = canvas.getBoundingClientRect()
    return { x: event.clientX - box.left, y: event.clientY - box.top }
  }
  const isOurs = () => fingers.areBusy() || gestures.keepsSwipe?.() || !standsInScroller(canvas)
  /** The browser tells a swipe of the page's by the first `touchmove`, after some moves of the pointer. */
  let isUndecided = false
  const listeners = {
    pointerdown(event: PointerEvent) {
      if (event.button > 0) return
      fingers.down(event.pointerId, place(event))
      canvas.setPointerCapture(event.pointerId)
      isUndecided = event.pointerType === 'touch' && !isOurs()
    },
    pointermove: (event: PointerEvent) => isUndecided || fingers.move(event.pointerId, place(event)),
    pointerup: (event: PointerEvent) => fingers.up(event.pointerId, place(event)),
    pointercancel: (event: PointerEvent) => fingers.up(event.pointerId),
    touchmove(event: TouchEvent) {
      if (event.cancelable && isOurs()) event.preventDefault()
      isUndecided = false
    },
    wheel(event: WheelEvent) {
      if (gestures.leavesWheel?.(event)) return
      event.preventDefault()
      const { x, y } = place(event)
      const turned = event.deltaY * (event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : 33)
      if (turned) gestures.zoom(x, y, Math.exp(-turned * 0.0015))
    },
  }

  canvas.style.touchAction = 'var(--plot-touch, none)'
  const left = new AbortController()
  for (const [type, listener] of Object.entries(listeners)) {
    canvas.addEventListener(type, listener as EventListener, { signal: left.signal, passive: false })
  }
  return () => left.abort()
}

function standsInScroller({ parentElement: parent }: Element): boolean {
  if (!parent) return false
  const scrolls = parent.scrollHeight > parent.clientHeight && getComputedStyle(parent).overflowY === 'auto'
  return scrolls || standsInScroller(parent)
}
