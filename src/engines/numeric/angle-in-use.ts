import type { AngleUnit } from '../engine.ts'

let inUse: AngleUnit = 'rad'

/** The unit that the status bar shows: what a number typed with a function, as `5 cos(60)`, is read in. */
export const angleInUse = (): AngleUnit => inUse

/** So many degrees, as a number of the unit in use. */
export const degreesInUse = (degrees: number): number =>
  degrees * { deg: 1, rad: Math.PI / 180, grad: 10 / 9 }[inUse]

export function setAngleInUse(unit: AngleUnit): void {
  inUse = unit
}
