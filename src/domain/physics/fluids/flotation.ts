import { demand, positive } from '../checks.ts'
import { G_STANDARD as g } from '../gravity.ts'
import { MaterialsTable } from '../materials.ts'

const densityOf = (material: string) => MaterialsTable.find(({ name }) => name === material)!.rho!
const tabled = (name: string) => ({ id: name, name, rho: densityOf(name) })

export const CubeMaterials = [
  ...['Poliestireno expandido', 'Corcho', 'Madera de pino', 'Madera de roble', 'Hielo (0 °C)'].map(tabled),
  { id: 'Plástico lastrado', name: 'Plástico lastrado', rho: densityOf('Agua') },
  ...['Vidrio común', 'Aluminio', 'Hierro', 'Cobre', 'Plomo', 'Oro'].map(tabled),
]

export const GOLD_DENSITY = densityOf('Oro')
export const SILVER_DENSITY = densityOf('Plata')

/** A cube of edge a in a square tank of side L, filled to H0 before it enters. Everything here is in SI units. */
export interface CubeTank {
  a: number
  L: number
  H0: number
  rhoc: number
  rhof: number
}

/** With its bottom at the height y: how deep it is in, the level that this raises, its weight and the buoyancy. */
export function cubeStateAt({ a, L, H0, rhoc, rhof }: CubeTank, y: number) {
  const share = (a / L) ** 2
  const s = Math.min(a, Math.max(0, (H0 - y) / (1 - share)))
  return { y, s, H: H0 + share * s, W: rhoc * g * a * a * a, E: rhof * g * a * a * s }
}

export type Buoyancy = 'flota' | 'apoyado' | 'hunde' | 'indiferente'

/** Where the cube rests; N is the push of the floor. */
export function flotationEquilibrium(tank: CubeTank) {
  const { a, L, H0, rhoc, rhof } = tank
  positive(a, 'La arista del cubo')
  positive(L, 'El lado del tanque')
  positive(rhoc, 'La densidad del cubo')
  positive(rhof, 'La densidad del líquido')
  demand(H0 >= 0, 'La altura del agua no puede ser negativa.')
  demand(a < L, 'El cubo no cabe en el tanque: su arista debe ser menor que el lado del tanque.')

  function resting(estado: Buoyancy, y: number) {
    const state = cubeStateAt(tank, y)
    const N = estado === 'apoyado' || estado === 'hunde' ? Math.max(0, state.W - state.E) : 0
    return { ...state, estado, N, frac: state.s / a }
  }
  const isNeutral = Math.abs(rhoc - rhof) <= 1e-9 * rhof
  if (rhoc > rhof && !isNeutral) return resting('hunde', 0)
  const afloat = H0 - ((a * rhoc) / rhof) * (1 - (a / L) ** 2)
  if (afloat < 0) return resting('apoyado', 0)
  return isNeutral ? resting('indiferente', afloat / 2) : resting('flota', afloat)
}

/** The height of the tank's walls, and the highest place of the cube's bottom. */
export const tankHeight = ({ a, H0 }: CubeTank) => Math.max(H0 + 0.9 * a + 0.03, 1.3 * a)

/**
 * Damped motion towards the equilibrium. The cube drags half the displaced liquid along, and drag and buoyancy are
 * taken at the end of each step: foam in mercury bobs ninety times a second, which would throw a plain step out.
 */
export function stepFloatingCube(tank: CubeTank, { y, v }: { y: number; v: number }, dt: number) {
  const { a, L, rhoc, rhof } = tank
  const step = dt / SUBSTEPS
  for (let done = 0; done < SUBSTEPS; done++) {
    const { s, W, E } = cubeStateAt(tank, y)
    const mass = a * a * (rhoc * a + (rhof * s) / 2)
    const drag = s > 0 ? DAMPING * mass + (rhof * a * a * Math.abs(v)) / 2 : 0
    const stiffness = s > 0 && s < a ? (rhof * g * a * a) / (1 - (a / L) ** 2) : 0
    v = (mass * v + (E - W) * step) / (mass + drag * step + stiffness * step * step)
    y += v * step
    if (y < 0 || y > tankHeight(tank)) [y, v] = [y < 0 ? 0 : tankHeight(tank), 0]
  }
  return { y, v }
}

/** Hanging with its bottom d under the first level. A cube that floats before that leaves the string slack. */
export function dynamometerReading(tank: CubeTank, d: number) {
  const rest = flotationEquilibrium(tank)
  const y = Math.max(0, tank.H0 - d)
  const flojo = rest.estado === 'flota' && y < rest.y
  const state = cubeStateAt(tank, flojo ? rest.y : y)
  return { ...state, flojo, T: flojo ? 0 : Math.max(0, state.W - state.E) }
}

/** Of gold and silver with the mass fraction f of gold: their volumes add. */
export const alloyDensity = (f: number) => 1 / (f / GOLD_DENSITY + (1 - f) / SILVER_DENSITY)

/** A crown weighed in air (W) and in a liquid (T). When it floats, the weighings tell nothing: `measured` is null. */
export function solveCrown({ m, f, rhof }: { m: number; f: number; rhof: number }) {
  const rho = alloyDensity(f)
  const [W, V] = [m * g, m / rho]
  const E = Math.min(W, rhof * g * V)
  const rhoMedida = (rhof * W) / E
  const fMedida = (1 / SILVER_DENSITY - 1 / rhoMedida) / (1 / SILVER_DENSITY - 1 / GOLD_DENSITY)
  return {
    W,
    T: W - E,
    E,
    V,
    Vpura: m / GOLD_DENSITY,
    rho,
    measured: rho < rhof ? null : { rho: rhoMedida, f: fMedida },
  }
}

const SUBSTEPS = 4
/** Of a wet cube, in 1/s. */
const DAMPING = 2
