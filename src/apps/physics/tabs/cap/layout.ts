import { snapTo } from '../../kit/fields.ts'
import { FIELDS } from './settings.ts'

/** Where the parts of the plate capacitor stand on its canvas, in pixels. */
export type Layout = ReturnType<typeof layOut>
export type Grip = 'plate' | 'slab'

export const THICKNESS = 10

export function layOut(
  { width, height }: { width: number; height: number },
  { d, f }: { d: number; f: number },
) {
  const length = Math.min(300, (width - 124) / 1.5)
  const x0 = 116 + Math.max(0, (width - 124 - 2 * length) / 2)
  const [topWire, bottomWire] = [height < 250 ? 50 : 68, height - 32]
  const centre = (topWire + bottomWire) / 2
  const widestGap = bottomWire - topWire - 56
  const { min, max } = FIELDS.d
  // By the logarithm: the small separations, where the capacitance changes most, get their share of the room.
  const gap = NARROWEST_GAP + ((widestGap - NARROWEST_GAP) * Math.log(d / min)) / Math.log(max / min)
  return {
    width,
    height,
    length,
    x0,
    topWire,
    bottomWire,
    centre,
    gap,
    widestGap,
    x1: x0 + length,
    top: centre - gap / 2,
    bottom: centre + gap / 2,
    /** The left edge of the slab, which comes in from the right. */
    edge: x0 + length * (1 - f),
    battery: x0 - 92,
    lead: x0 + 0.14 * length,
  }
}

export function gripAt({ x0, x1, top, bottom, edge, length }: Layout, x: number, y: number): Grip | null {
  if (x >= edge - 6 && x <= edge + length && y > top + 2 && y <= bottom + 8) return 'slab'
  return x >= x0 - 6 && x <= x1 + 6 && y >= top - THICKNESS - 16 && y <= top + 8 ? 'plate' : null
}

/** The separation when the inner face of the top plate is at `y`. */
export function separationAt({ centre, widestGap }: Layout, y: number): number {
  const { min, max } = FIELDS.d
  return snapTo(
    FIELDS.d,
    min * (max / min) ** ((2 * (centre - y) - NARROWEST_GAP) / (widestGap - NARROWEST_GAP)),
  )
}

/** The part of the slab that is inside when its edge is at `x`. */
export const fractionAt = ({ x1, length }: Layout, x: number): number => snapTo(FIELDS.f, (x1 - x) / length)

const NARROWEST_GAP = 28
