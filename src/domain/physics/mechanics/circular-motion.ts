import { netSum } from '../../geometry/cancellation.ts'

export type CircularMotionState = ReturnType<typeof circularMotionAt>

/** A point that leaves (R, 0) with the angular velocity w0 and a constant angular acceleration; anticlockwise is positive. */
export function circularMotionAt(R: number, w0: number, alpha: number, t: number) {
  const phi = netSum(w0 * t, (alpha * t * t) / 2)
  const w = netSum(w0, alpha * t)
  const [cos, sin] = [Math.cos(phi), Math.sin(phi)]
  const outwards = (size: number) => [size * cos, size * sin] as const
  const forwards = (size: number) => [-size * sin, size * cos] as const
  const [ac, at] = [w * w * R, alpha * R]
  return {
    phi,
    pos: outwards(R),
    v: forwards(w * R),
    acVec: outwards(-ac),
    atVec: forwards(at),
    w,
    speed: Math.abs(w) * R,
    ac,
    at,
    /** NaN where no two turns take the same time. */
    T: alpha ? Number.NaN : (2 * Math.PI) / Math.abs(w),
  }
}
