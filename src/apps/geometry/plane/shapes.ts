import type { Point } from '../../../domain/geometry/points.ts'

/** From the angle `a0` to `a1`, in radians; clockwise when `a1` is the smaller. */
export interface Arc {
  c: Point
  r: number
  a0: number
  a1: number
}

/** The closed outlines of a figure. One that lies inside another is a hole. */
export type PlaneShape = readonly (readonly Point[])[]

export interface ShapeItem {
  shape: PlaneShape
  /** Counted, taken away, or only outlined. */
  fill: '+' | '-' | 'o'
}

export const polygon = (...points: Point[]): PlaneShape => [points]
export const rectangle = (b: number, h: number) => polygon([0, 0], [b, 0], [b, h], [0, h])
export const arcPath = (...arcs: Arc[]): PlaneShape => [arcs.flatMap(along)]
export const sector = (arc: Arc): PlaneShape => [[arc.c, ...along(arc)]]
export const circle = (r: number) => arcPath({ c: [0, 0], r, a0: 0, a1: 2 * Math.PI })
export const ellipse = (a: number, b: number) => mapShape(circle(1), ([x, y]) => [a * x, b * y])
export const translated = (shape: PlaneShape, dx: number, dy: number) =>
  mapShape(shape, ([x, y]) => [x + dx, y + dy])

const mapShape = (shape: PlaneShape, move: (point: Point) => Point): PlaneShape =>
  shape.map((outline) => outline.map(move))

const ARC_STEPS = 360

const along = ({ c: [x, y], r, a0, a1 }: Arc) =>
  Array.from({ length: ARC_STEPS + 1 }, (_, i): Point => {
    const angle = a0 + ((a1 - a0) * i) / ARC_STEPS
    return [x + r * Math.cos(angle), y + r * Math.sin(angle)]
  })
