/**
 * Turns pointer and wheel events on a canvas into calls that rotate, pan or zoom an orbit. A map
 * keeps the last position of each pressed pointer, and each move is measured against it.
 */
export type DragMode = 'rotate' | 'move'

interface Orbiting {
  mode(): DragMode
  /** A hand has taken hold. */
  hold(): void
  rotate(dTheta: number, dPhi: number): void
  zoom(factor: number): void
  /** In parts of the canvas's height. */
  pan(dx: number, dy: number): void
}

/** One finger turns, two move and zoom. A mouse moves with shift or any button but the first. */
export function attachOrbitGestures(canvas: HTMLCanvasElement, orbit: Orbiting) {
  const pointers = new Map<number, { x: number; y: number; pans: boolean }>()

  canvas.onpointerdown = ({ pointerId, clientX: x, clientY: y, button }) => {
    canvas.focus({ preventScroll: true })
    canvas.setPointerCapture(pointerId)
    pointers.set(pointerId, { x, y, pans: button > 0 })
    orbit.hold()
  }
  canvas.onpointermove = ({ pointerId, clientX: x, clientY: y, shiftKey }) => {
    const before = pointers.get(pointerId)
    if (!before) return
    // Must be looked up before the next line stores a new object, or the moved pointer would be
    // found as its own partner.
    const other = [...pointers.values()].find((pointer) => pointer !== before)
    pointers.set(pointerId, { ...before, x, y })
    const [dx, dy, height] = [x - before.x, y - before.y, canvas.clientHeight]
    if (other) {
      const [from, to] = [
        Math.hypot(before.x - other.x, before.y - other.y),
        Math.hypot(x - other.x, y - other.y),
      ]
      // Fingers going from 100 to 200 pixels apart give 0.5; a distance of zero is skipped.
      if (from && to) orbit.zoom(from / to)
      // Each finger sends its own events, so each counts half.
      orbit.pan(dx / 2 / height, dy / 2 / height)
    } else if (before.pans || shiftKey || orbit.mode() === 'move') orbit.pan(dx / height, dy / height)
    else orbit.rotate(-0.009 * dx, -0.009 * dy)
  }
  canvas.onpointerup = canvas.onpointercancel = ({ pointerId }) => void pointers.delete(pointerId)
  canvas.oncontextmenu = (event) => event.preventDefault()
  canvas.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault()
      // The exponential makes equal turns back and forth cancel out.
      orbit.zoom(Math.exp(0.0012 * event.deltaY * (event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : 33)))
    },
    { passive: false },
  )
}
