export type Point = readonly [x: number, y: number]

export const distance = (p: Point, q: Point) => Math.hypot(p[0] - q[0], p[1] - q[1])

export const midpoint = (p: Point, q: Point): Point => [(p[0] + q[0]) / 2, (p[1] + q[1]) / 2]
