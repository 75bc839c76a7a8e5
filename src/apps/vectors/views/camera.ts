import { niceStep } from '../../../kit/plot/ticks.ts'
import { add, BASIS, ORIGIN, type Point } from '../scene/space.ts'

export const HOME_VIEW = { yaw: -2.2, pitch: 0.45, zoom: 1 }
export const PITCH = [-1.55, 1.5707] as const
export const ZOOM = [0.15, 20] as const

export type View = typeof HOME_VIEW

/** The floor and the axes: their half-lengths are whole steps. */
export interface Grid {
  step: number
  half: number
  height: number
}

/** The middle of what is shown, in turned coordinates, and pixels per unit at zoom 1. */
export interface Fit {
  cx: number
  cy: number
  s: number
}

interface Size {
  width: number
  height: number
}

/** A point as the viewer has it: to the right, upwards and away. */
export function turn([x, y, z]: Point, { yaw, pitch }: View): Point {
  const away = Math.sin(yaw) * x + Math.cos(yaw) * y
  return [
    Math.cos(yaw) * x - Math.sin(yaw) * y,
    z * Math.cos(pitch) + away * Math.sin(pitch),
    away * Math.cos(pitch) - z * Math.sin(pitch),
  ]
}

export function gridAround(points: readonly Point[]): Grid {
  const largest = (size: (p: Point) => number) => points.reduce((most, p) => Math.max(most, size(p)), 0)
  const extent = Math.max(
    3,
    Math.ceil(
      Math.min(
        1e300,
        largest((p) => Math.max(...p.map(Math.abs))),
      ) + 0.5,
    ),
  )
  const step = extent > 8 ? niceStep(extent / 8).step : 1
  const half = step * Math.ceil(extent / step)
  const height = Math.min(half, step * Math.max(2, Math.ceil(largest((p) => Math.abs(p[2])) / step) + 1))
  return { step, half, height }
}

export const halfLengths = ({ half, height }: Grid) => [half, half, height]

export function fitAround(points: readonly Point[], grid: Grid, view: View, { width, height }: Size): Fit {
  const ends = halfLengths(grid).flatMap((half, i) =>
    [-half, half + 1.2 * grid.step].map((at) => add(ORIGIN, BASIS[i]!, at)),
  )
  const turned = [...points, ...ends].map((p) => turn(p, view))
  const [[left, right], [bottom, top]] = [span(turned, 0), span(turned, 1)]
  const s = Math.min(
    Math.max(0.9 * width, width - 56) / (right - left),
    Math.max(0.9 * height, height - 40) / (top - bottom),
  )
  return { cx: (left + right) / 2, cy: (bottom + top) / 2, s }
}

/** The least and the greatest of one coordinate. */
export const span = (points: readonly Point[], axis: 0 | 1): [number, number] => [
  points.reduce((least, p) => Math.min(least, p[axis]), Infinity),
  points.reduce((most, p) => Math.max(most, p[axis]), -Infinity),
]

export type Camera = ReturnType<typeof createCamera>

/** An orthographic projection onto a canvas. */
export function createCamera(view: View, { cx, cy, s }: Fit, { width, height }: Size) {
  const pixelsPerUnit = s * view.zoom
  const upAt = (py: number) => (height / 2 - py) / pixelsPerUnit + cy
  const { sin, cos } = Math
  return {
    view,
    width,
    height,
    pixelsPerUnit,
    /** Seen so flat, the floor cannot be pointed at. */
    isEdgeOn: Math.abs(sin(view.pitch)) < 0.12,

    /** Canvas x and y, and the depth. */
    project(p: Point): Point {
      const [right, up, depth] = turn(p, view)
      return [width / 2 + (right - cx) * pixelsPerUnit, height / 2 - (up - cy) * pixelsPerUnit, depth]
    },

    /** The point at the height z that is seen at a place of the canvas. */
    level(px: number, py: number, z: number): Point {
      const right = (px - width / 2) / pixelsPerUnit + cx
      const away = (upAt(py) - z * cos(view.pitch)) / sin(view.pitch)
      return [cos(view.yaw) * right + sin(view.yaw) * away, cos(view.yaw) * away - sin(view.yaw) * right, z]
    },

    /** The point above or below p that is seen at that height of the canvas. */
    upright(py: number, p: Point): Point {
      const rise = cos(view.pitch)
      return Math.abs(rise) > 0.05 ? add(p, BASIS[2], (upAt(py) - turn(p, view)[1]) / rise) : p
    },
  }
}
