import type { Drag } from './gestures.ts'
import type { Viewport } from './viewport.ts'

/**
 * A drag that begins on an axis, away from the origin, stretches it: the number under the finger stays there, and never
 * crosses the origin. One that goes nowhere is a click. Null where no axis lies.
 */
export function dragAxis(vp: Viewport, px: number, py: number, onMove: () => void): Drag | null {
  const [x0, y0] = [vp.toScreenX(0), vp.toScreenY(0)]
  const [aside, below] = [Math.abs(px - x0), Math.abs(py - y0)]
  const axis = below <= REACH && aside > CLEAR ? 'x' : aside <= REACH && below > CLEAR ? 'y' : null
  if (!axis) return null
  const [start, origin, grabbed] = axis === 'x' ? [px, x0, vp.toWorldX(px)] : [py, y0, -vp.toWorldY(py)]
  let hasMoved = false
  return {
    clicks: true,
    move(x, y) {
      const now = axis === 'x' ? x : y
      hasMoved ||= Math.abs(now - start) >= 4
      if (!hasMoved || Math.abs(now - origin) <= 4) return
      vp.setAxisScale(axis, (now - origin) / grabbed, 0, origin)
      onMove()
    },
  }
}

/** Pixels from an axis that still take hold of it, and those that keep clear of the other one. */
const REACH = 7
const CLEAR = 20
