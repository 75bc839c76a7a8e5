import { clamp } from '../../../engines/numeric/clamp.ts'

/** The part of space that is shown, and where it is drawn. */

export const AXES = ['x', 'y', 'z'] as const
export type Axis = (typeof AXES)[number]
export type Vec3 = [x: number, y: number, z: number]
export type Interval = [min: number, max: number]
export type Box = Record<Axis, Interval>

/** Whether doubles can divide the interval into ticks and samples. */
export function isUsableInterval([min, max]: Interval): boolean {
  const size = Math.max(Math.abs(min), Math.abs(max))
  return size < 1e30 && max - min > Math.max(1e-30, 1e-6 * size)
}

/** The three intervals, each longer on both sides by that part of its width. */
export const widened = (box: Box, part: number): Interval[] =>
  AXES.map((axis) => box[axis]).map(([min, max]) => [min - part * (max - min), max + part * (max - min)])

export const widthsOf = (box: Box) => AXES.map((axis) => box[axis][1] - box[axis][0]) as Vec3

export const between = (from: number, to: number, part: number) =>
  part === 1 ? to : from + (to - from) * part

/** `count` numbers from one end to the other, both included. */
export const spaced = ([from, to]: Interval, count: number) =>
  Array.from({ length: count }, (_, i) => between(from, to, i / (count - 1)))

/** `x de 0 a 6, y, z de −5 a 5` */
export function writeBox(box: Box): string {
  const written = AXES.map((axis) => `de ${box[axis].join(' a ').replaceAll('-', '−')}`)
  return AXES.map((axis, k) => (written[k] === written[k + 1] ? axis : `${axis} ${written[k]}`)).join(', ')
}

/** From the units of the data to those of the scene, in which the box reaches from −half to half. */
export interface BoxTransform {
  box: Box
  half: Vec3
  toWorld(x: number, y: number, z: number): Vec3
  dirToWorld(v: Vec3): Vec3
  /** A list x, y, z, x, y, z… */
  allToWorld(points: ArrayLike<number>): Float32Array
}

/** Far beyond the camera's reach, yet finite in the single precision of a graphics card. */
const FAR = 1e5

export function makeBoxTransform(box: Box, aspect: 'cubo' | 'igual' = 'cubo'): BoxTransform {
  const widths = widthsOf(box)
  const half = widths.map((w) => (aspect === 'cubo' ? 1 : Math.max(0.08, w / Math.max(...widths)))) as Vec3
  const scale = widths.map((width, k) => (2 * half[k]!) / width)
  const centre = AXES.map((axis) => between(...box[axis], 0.5))
  const place = (value: number, k: number) => clamp((value - centre[k]!) * scale[k]!, -FAR, FAR)
  return {
    box,
    half,
    toWorld: (...point) => point.map(place) as Vec3,
    dirToWorld: (v) => v.map((value, k) => value * scale[k]!) as Vec3,
    allToWorld(points) {
      const world = new Float32Array(points.length)
      for (let at = 0; at < points.length; at++) world[at] = place(points[at]!, at % 3)
      return world
    },
  }
}
