/*
 * Turns pointer and wheel events on a canvas into changes of the viewport, and reports taps and
 * hovering to the handlers. The listeners here note which pointers are down, whether the press may
 * still be a tap and which axis a pinch is bound to; the callbacks given to `attachGestures` read
 * those notes. They are registered before that call, so for the same event on the canvas they run
 * first. Whatever changes `vp` calls `onViewChange` right after.
 */
import { attachGestures, type Drag } from '../../../kit/plot/gestures.ts'
import type { AxesLayout } from '../../../kit/plot/painters/axes.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { Point } from '../geometry/polylines.ts'

export interface GraphGestureHandlers {
  vp: Viewport
  /** Of the last frame. */
  getLayout(): AxesLayout | undefined
  /** Whether two fingers that lie along an axis zoom that axis alone. */
  pinchesAxis(): boolean
  onViewChange(): void
  onTap(at: Point): void
  /** At most once in a frame; null when the mouse has left. Gives the cursor to show. */
  onHover(at: Point | null): string
}

/** Panning, pinching and the wheel; a drag that begins on the numbers of an axis stretches it. */
export function attachGraphGestures(canvas: HTMLCanvasElement, handlers: GraphGestureHandlers) {
  const { vp, getLayout, onViewChange } = handlers
  const fingers = new Map<number, Point>()
  /** The only pointer, while it may still be a tap. */
  let pressed: { at: Point; time: number } | null = null
  let isTouch = false
  // Set anew at each accepted `pointerdown` and kept for the whole pinch, so fingers that turn
  // while they zoom do not switch axis midway.
  let pinched: 'x' | 'y' | null = null
  let hoverFrame = 0

  const place = ({ clientX, clientY }: MouseEvent): Point => {
    const { left, top } = canvas.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }
  const showCursor = (cursor: string) => {
    if (canvas.style.cursor !== cursor) canvas.style.cursor = cursor
  }
  function zoom({ x, y }: Point, factor: number, only: 'x' | 'y' | null) {
    vp.zoomAt(x, y, only === 'y' ? 1 : factor, only === 'x' ? 1 : factor)
    onViewChange()
  }
  // A newer place cancels the frame that waits for an older one, which keeps `onHover` to one call
  // in a frame. It is called over the numbers of an axis too, though there the resize cursor wins
  // over the one it returns.
  function hover(at: Point | null) {
    cancelAnimationFrame(hoverFrame)
    hoverFrame = requestAnimationFrame(() => {
      const [cursor, axis] = [handlers.onHover(at), at && axisAt(getLayout(), at, 0)]
      showCursor(axis ? RESIZE[axis] : cursor)
    })
  }

  canvas.addEventListener('pointerdown', (event) => {
    if (event.button > 0) return
    // A hover still waiting for its frame would otherwise set its cursor after the press has
    // begun.
    cancelAnimationFrame(hoverFrame)
    canvas.focus({ preventScroll: true })
    isTouch = event.pointerType !== 'mouse'
    // `set` returns the map itself, which iterates in order of insertion: `first` is the finger
    // that has been down longest.
    const [first, second] = fingers.set(event.pointerId, place(event)).values()
    pressed = second ? null : { at: first!, time: event.timeStamp }
    pinched = second && handlers.pinchesAxis() ? axisOfSpread(first!, second) : null
  })
  canvas.addEventListener('pointermove', (event) => {
    const at = place(event)
    if (fingers.has(event.pointerId)) fingers.set(event.pointerId, at)
    else if (!fingers.size && event.pointerType === 'mouse') hover(at)
    // Once cleared, `pressed` stays null until the next `pointerdown`, so a pointer that strays
    // and comes back is no tap.
    if (pressed && Math.hypot(at.x - pressed.at.x, at.y - pressed.at.y) > (isTouch ? 8 : 4)) pressed = null
  })
  for (const type of ['pointerup', 'pointercancel'] as const) {
    canvas.addEventListener(type, (event) => {
      // `delete` gives false for a pointer that was never noted, such as one pressed with the
      // right button.
      if (!fingers.delete(event.pointerId)) return
      if (pressed && type === 'pointerup' && event.timeStamp - pressed.time < 600)
        handlers.onTap(place(event))
      pressed = null
      showCursor('')
    })
  }
  canvas.addEventListener('pointerleave', () => hover(null))
  canvas.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault()
      // The delta comes in pixels, lines or pages according to `deltaMode`; lines count as 16
      // pixels and pages as the height of the view. A delta of 100 pixels gives exp(-0.18), a
      // factor of about 0.84.
      const amount = (event.deltaY || event.deltaX) * [1, 16, vp.height][event.deltaMode]!
      const only = event.shiftKey ? 'x' : event.ctrlKey || event.altKey ? 'y' : null
      zoom(place(event), Math.min(2, Math.max(0.5, Math.exp(-amount * 0.0018))), only)
    },
    { passive: false },
  )

  /** The grabbed value follows the pointer, about the other axis or else the middle; the axis never flips. */
  function stretch(axis: 'x' | 'y', start: Point, { x0, y0 }: AxesLayout): Drag | null {
    const [origin, size] = axis === 'x' ? [x0, vp.width] : [y0, vp.height]
    // The axis line stays in place while it is on the canvas. Closer than 16 pixels to the anchor
    // there is no stretch, since the division by `arm` would make tiny movements huge.
    const anchor = origin >= 0 && origin <= size ? origin : size / 2
    const [value, scale] = axis === 'x' ? [vp.toWorldX(anchor), vp.sx] : [vp.toWorldY(anchor), vp.sy]
    const arm = start[axis] - anchor
    if (Math.abs(arm) < 16) return null
    return {
      move(x, y) {
        // Until the pointer has moved too far for a tap, the scale stays untouched.
        if (pressed) return
        // Measured from the scale at the press, so moves do not add up: grabbed 100 pixels from
        // the anchor and now at 50, the scale is halved. Past the anchor the reach stays at 2,
        // which keeps the scale positive.
        const reach = Math.max(2, Math.sign(arm) * ((axis === 'x' ? x : y) - anchor))
        vp.setAxisScale(axis, (scale * reach) / Math.abs(arm), value, anchor)
        onViewChange()
      },
    }
  }

  attachGestures(canvas, {
    pan(dx, dy) {
      showCursor('grabbing')
      vp.pan(dx, dy)
      onViewChange()
    },
    zoom: (x, y, factor) => zoom({ x, y }, factor, pinched),
    press(x, y) {
      const axis = axisAt(getLayout(), { x, y }, isTouch ? 8 : 0)
      return axis && stretch(axis, { x, y }, getLayout()!)
    },
    leavesWheel: () => true,
  })
}

const RESIZE = { x: 'ew-resize', y: 'ns-resize' }

function axisAt(layout: AxesLayout | undefined, { x, y }: Point, slack: number): 'x' | 'y' | null {
  if (!layout) return null
  const isIn = (value: number, [from, to]: [number, number]) => value >= from - slack && value <= to + slack
  const [onX, onY] = [isIn(y, layout.xBand), isIn(x, layout.yBand)]
  // Where the two bands cross, the nearer axis line decides; at equal distance it is y.
  if (onX && onY) return Math.abs(y - layout.y0) < Math.abs(x - layout.x0) ? 'x' : 'y'
  return onX ? 'x' : onY ? 'y' : null
}

function axisOfSpread(a: Point, b: Point): 'x' | 'y' | null {
  // With 100 pixels across, 30 down binds the pinch to x, while 40 down leaves it free, and both
  // axes zoom.
  const [dx, dy] = [Math.abs(a.x - b.x), Math.abs(a.y - b.y)]
  return dx > 40 && dy < 0.35 * dx ? 'x' : dy > 40 && dx < 0.35 * dy ? 'y' : null
}
