/** A point or a direction of space. */
export type Point3 = readonly [x: number, y: number, z: number]

export const dot = (u: Point3, v: Point3) => u[0] * v[0] + u[1] * v[1] + u[2] * v[2]

export const cross = (u: Point3, v: Point3): Point3 => [
  u[1] * v[2] - u[2] * v[1],
  u[2] * v[0] - u[0] * v[2],
  u[0] * v[1] - u[1] * v[0],
]
