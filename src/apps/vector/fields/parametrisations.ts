import type { SystemId, Triple } from './systems.ts'

/** A curve, a surface or a solid: the coordinates of its points, and the range of each parameter (t; u, v; u, v, w). */
type Parametrisation = [point: Triple, ...ranges: Range[]]
type Range = [from: string, to: string]
export type Shape = 'curve' | 'surface' | 'cap' | 'volume'

export const defaultShape = (system: SystemId, shape: Shape) => SHAPES[system][shape] ?? UNIT_SHAPES[shape]

const UNIT: Range = ['0', '1']
const TURN: Range = ['0', '2*pi']
const HALF_TURN: Range = ['0', 'pi']
const QUARTER_TURN: Range = ['0', 'pi/2']

const UNIT_SHAPES: Record<Shape, Parametrisation> = {
  curve: [['t', '0', '0'], UNIT],
  surface: [['u', 'v', '0'], UNIT, UNIT],
  cap: [['u', 'v', '0'], UNIT, UNIT],
  volume: [['u', 'v', 'w'], UNIT, UNIT, UNIT],
}

const CYLINDER: Record<Shape, Parametrisation> = {
  curve: [['1', 't', '0'], TURN],
  surface: [['1', 'u', 'v'], TURN, UNIT],
  cap: [['u', 'v', '0'], UNIT, TURN],
  volume: [['u', 'v', 'w'], UNIT, TURN, UNIT],
}

/** A `cap` is a surface with an edge, for Stokes. Closed surfaces have their normal outwards. */
const SHAPES: Record<SystemId, Partial<Record<Shape, Parametrisation>>> = {
  cartesian: {
    curve: [['cos(t)', 'sin(t)', '0'], TURN],
    surface: [['sin(u)*cos(v)', 'sin(u)*sin(v)', 'cos(u)'], HALF_TURN, TURN],
    cap: [['u*cos(v)', 'u*sin(v)', '1-u^2'], UNIT, TURN],
    volume: [['u*sin(v)*cos(w)', 'u*sin(v)*sin(w)', 'u*cos(v)'], UNIT, HALF_TURN, TURN],
  },
  polar: { curve: CYLINDER.curve },
  cylindrical: CYLINDER,
  spherical: {
    curve: [['1', 'pi/2', 't'], TURN],
    surface: [['1', 'u', 'v'], HALF_TURN, TURN],
    cap: [['1', 'u', 'v'], QUARTER_TURN, TURN],
    volume: [['u', 'v', 'w'], UNIT, HALF_TURN, TURN],
  },
  // Clear of the foci, where the scale factors vanish.
  elliptic: {
    ...CYLINDER,
    cap: [['u', 'v', '0'], ['1/2', '1'], TURN],
    volume: [['u', 'v', 'w'], ['1/2', '1'], TURN, UNIT],
  },
  toroidal: {
    curve: [['1', 't', '0'], TURN],
    surface: [['1', 'v', 'u'], TURN, TURN],
    cap: [['u', 'v', '0'], ['1', '2'], TURN],
    volume: [['u', 'v', 'w'], ['1', '2'], TURN, TURN],
  },
  custom: CYLINDER,
}
