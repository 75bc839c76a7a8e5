/** Where the camera stands. */

import { clamp } from '../../../engines/numeric/clamp.ts'
import { between, type Vec3 } from '../geometry/box.ts'

export interface OrbitView {
  /** From the x axis, in the xy plane. */
  theta: number
  /** From the z axis. */
  phi: number
  dist: number
  target: Vec3
}

/** As a textbook draws it: x towards the reader, y to the right. */
export const DEFAULT_VIEW: OrbitView = { theta: 0.6, phi: 1.15, dist: 7, target: [0, 0, 0] }

/** Each plane with its first axis to the right. */
export const STANDARD_VIEWS: Record<string, OrbitView> = {
  'XY (desde arriba)': { ...DEFAULT_VIEW, theta: -Math.PI / 2, phi: 0, dist: 6 },
  'XZ (de frente)': { ...DEFAULT_VIEW, theta: -Math.PI / 2, phi: Math.PI / 2, dist: 6 },
  'YZ (de lado)': { ...DEFAULT_VIEW, theta: 0, phi: Math.PI / 2, dist: 6 },
  Isométrica: { ...DEFAULT_VIEW, theta: Math.PI / 4, phi: Math.atan(Math.SQRT2) },
}

/** From the bottom of the picture to its top, in degrees. */
export const FIELD_OF_VIEW = 30

export const limitView = (view: OrbitView): OrbitView => ({
  ...view,
  phi: clamp(view.phi, 1e-4, Math.PI - 1e-4),
  dist: clamp(view.dist, 0.6, 40),
})

/** On a canvas that is narrower than high the camera backs off, so that the box still fits across. */
export function cameraPlace({ theta, phi, dist, target }: OrbitView, aspect: number) {
  const s = dist * Math.max(1, 1 / Math.max(0.35, aspect))
  const [cos, sin] = [Math.cos(theta), Math.sin(theta)]
  const towards = [Math.sin(phi) * cos, Math.sin(phi) * sin, Math.cos(phi)]
  const up: Vec3 = phi < 0.01 ? [-cos, -sin, 0] : phi > Math.PI - 0.01 ? [cos, sin, 0] : [0, 0, 1]
  return {
    position: target.map((value, k) => value + s * towards[k]!) as Vec3,
    up,
    /** Half of what is seen at the target, from bottom to top. */
    halfHeight: s * Math.tan((FIELD_OF_VIEW * Math.PI) / 360),
  }
}

/** The view after the part `k` of the time that a change takes: eased, and turning the short way round. */
export function viewBetween(from: OrbitView, to: OrbitView, k: number): OrbitView {
  const part = k < 0.5 ? 2 * k * k : 1 - (2 - 2 * k) ** 2 / 2
  const turn = to.theta - from.theta
  return {
    theta: from.theta + part * Math.atan2(Math.sin(turn), Math.cos(turn)),
    phi: between(from.phi, to.phi, part),
    dist: between(from.dist, to.dist, part),
    target: from.target.map((value, at) => between(value, to.target[at]!, part)) as Vec3,
  }
}
