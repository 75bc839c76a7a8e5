import { snapTo } from '../../kit/fields.ts'
import type { Box } from '../../kit/stage/pen.ts'
import { FIELDS } from './settings.ts'

/** Where the parts of the plate capacitor stand on its canvas, in pixels. */
export type Layout = ReturnType<typeof layOut>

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

/** Where the slab and the top plate can be taken. */
export const zonesOf = ({ x0, top, edge, length, gap }: Layout): Record<'slab' | 'plate', Box> => ({
  slab: [edge - 6, top + 2, length + 6, gap + 6],
  plate: [x0 - 6, top - THICKNESS - 16, length + 12, THICKNESS + 24],
})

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
