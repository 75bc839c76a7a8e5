import type { Drag } from './gestures.ts'
import type { Viewport } from './viewport.ts'

/** What a plane asks its owner about the parts of a figure that can be dragged. */
export interface Handles<Handle> {
  /** The handle under a point of the canvas. Everywhere else a drag moves the plane. */
  hit?(px: number, py: number, vp: Viewport): Handle | null | undefined
  /** A handle has been drawn to a place of the world; the plane repaints itself. */
  onDrag?(handle: Handle, x: number, y: number): void
  onDragEnd?(handle: Handle): void
}

/** Lets the mouse show where a handle is; the function that it gives begins a drag there. */
export function attachHandles<Handle>(
  canvas: HTMLCanvasElement,
  vp: Viewport,
  { hit, onDrag, onDragEnd }: Handles<Handle>,
  redraw: () => void,
): (px: number, py: number) => Drag | null {
  const handleAt = (px: number, py: number) => hit?.(px, py, vp) ?? null
  canvas.addEventListener('pointermove', ({ buttons, offsetX, offsetY }) => {
    if (!buttons) canvas.style.cursor = handleAt(offsetX, offsetY) === null ? '' : 'grab'
  })
  return (px, py) => {
    const handle = handleAt(px, py)
    if (handle === null) return null
    return {
      move(x, y) {
        onDrag?.(handle, vp.toWorldX(x), vp.toWorldY(y))
        redraw()
      },
      end: () => onDragEnd?.(handle),
    }
  }
}
