import { attachGestures } from '../../../kit/plot/gestures.ts'

/** A part of a drawing that can be taken in the hand. */
export interface Grip {
  id: string
  /** What the mouse looks like over it. */
  cursor?: string
  /** By how many pixels the pointer has moved since it took hold. The grip of that moment hears the whole drag. */
  drag(dx: number, dy: number): void
  release?(): void
}

/** Lets the parts of a canvas be dragged. A touch that begins anywhere else scrolls the page. */
export function attachGrips(
  canvas: HTMLCanvasElement,
  gripAt: (x: number, y: number) => Grip | undefined,
  redraw: () => void,
) {
  let pointed: string | undefined
  let isHeld = false
  function point(grip?: Grip) {
    if (grip?.id === pointed) return
    pointed = grip?.id
    canvas.style.cursor = grip?.cursor ?? ''
    redraw()
  }
  canvas.addEventListener('pointermove', ({ offsetX, offsetY }) => isHeld || point(gripAt(offsetX, offsetY)))
  canvas.addEventListener('pointerleave', () => isHeld || point())
  attachGestures(canvas, {
    press(fromX, fromY) {
      const grip = gripAt(fromX, fromY)
      point(grip)
      if (!grip) return null
      isHeld = true
      canvas.focus({ preventScroll: true })
      return {
        move: (x, y) => grip.drag(x - fromX, y - fromY),
        end() {
          isHeld = false
          grip.release?.()
          redraw()
        },
      }
    },
    pan() {},
    zoom() {},
    leavesWheel: () => true,
  })
  return {
    /** The id of the part under the pointer or in the hand. */
    pointed: () => pointed,
    isHeld: () => isHeld,
  }
}
