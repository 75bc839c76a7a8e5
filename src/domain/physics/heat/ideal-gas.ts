import { writeNumber } from '../../../engines/text/write-number.ts'
import { findConstant } from '../../quantities/constants.ts'
import { seededRandom } from '../../statistics/sampling/seeded-random.ts'
import { demand } from '../checks.ts'
import { ABSOLUTE_ZERO } from './temperature.ts'

/** In Pa, m³ and K. */
export interface GasState {
  P: number
  V: number
  T: number
}

export type GasLaw = 'boyle' | 'charles' | 'gaylussac' | 'general'

/** Molar masses in kg/mol. */
export const GasTable = [
  { id: 'aire', name: 'Aire', M: 0.028965 },
  { id: 'h2', name: 'Hidrógeno (H₂)', M: 0.002016 },
  { id: 'he', name: 'Helio (He)', M: 0.0040026 },
  { id: 'ch4', name: 'Metano (CH₄)', M: 0.016043 },
  { id: 'n2', name: 'Nitrógeno (N₂)', M: 0.028014 },
  { id: 'o2', name: 'Oxígeno (O₂)', M: 0.031998 },
  { id: 'ar', name: 'Argón (Ar)', M: 0.039948 },
  { id: 'co2', name: 'Dióxido de carbono (CO₂)', M: 0.044009 },
]

/** What each law keeps of the initial state. */
const HELD: Record<GasLaw, keyof GasState | undefined> = {
  boyle: 'T',
  charles: 'P',
  gaylussac: 'V',
  general: undefined,
}

/** Of which final values all but one can be chosen. The first follows from the others unless another is to. */
export const freeVariables = (law: GasLaw) => (['P', 'V', 'T'] as const).filter((free) => free !== HELD[law])

/** Which final values are chosen by hand: by pushing the piston, and by heating. */
export const setsVolume = (law: GasLaw) => law === 'boyle' || law === 'general'
export const setsTemperature = (law: GasLaw) => law !== 'boyle'

/** The final state. Only those final values are looked at that neither the law gives nor `follows` names. */
export function applyGasLaw(
  law: GasLaw,
  s1: GasState,
  final: Partial<GasState>,
  follows: keyof GasState = freeVariables(law)[0]!,
): GasState {
  validateGasState(s1, 'inicial')
  const given = freeVariables(law).filter((free) => free !== follows)
  const s2 = { ...s1, ...Object.fromEntries(given.map((free) => [free, final[free]])) }
  validateGasState(s2, 'final')
  const [P, V, T] = [s2.P / s1.P, s2.V / s1.V, s2.T / s1.T]
  s2[follows] = s1[follows] * { P: T / V, V: T / P, T: P * V }[follows]
  return validateGasState(s2, 'final')
}

function validateGasState<Values extends Partial<GasState>>(values: Values, which: string): Values {
  const { T = 1, P = 1, V = 1 } = values
  // Far inside the range of doubles, so that products of the three are numbers too.
  for (const [name, value] of Object.entries({ 'la temperatura': T, 'la presión': P, 'el volumen': V })) {
    demand(
      value <= 0 || (value > 1e-60 && value < 1e60),
      `Revisa ${name} ${which}: su valor se sale de lo calculable.`,
    )
  }
  const written = (value: number) => writeNumber(value, { digits: 6, full: [-5, 12], comma: true }).text
  demand(
    T > 0,
    `La temperatura ${which} debe estar por encima del cero absoluto: ${written(T)} K equivale a ${written(T + ABSOLUTE_ZERO)} °C y no hay nada más frío que 0 K (−273,15 °C). Escribe una temperatura mayor.`,
  )
  demand(P > 0, `La presión ${which} debe ser positiva: un gas siempre empuja las paredes.`)
  demand(V > 0, `El volumen ${which} debe ser positivo.`)
  return values
}

export type IdealGas = GasState & { n: number }

/** PV = nRT, solved for the value that `follows` from the other three. */
export function solveIdealGas(follows: keyof IdealGas, given: Partial<IdealGas>): IdealGas {
  const { P = 1, V = 1, T = 1, n = 1 } = given
  demandAmount(n)
  validateGasState({ P, V, T }, 'inicial')
  const found = { P: (n * R * T) / V, V: (n * R * T) / P, T: (P * V) / (n * R), n: (P * V) / (R * T) }
  return validateGasState({ P, V, T, n, [follows]: found[follows] }, 'inicial')
}

export const demandAmount = (n: number) => demand(n > 0, 'La cantidad de gas n debe ser positiva (en moles).')
export const isothermalWork = ({ P, V }: GasState, V2: number) => P * V * Math.log(V2 / V)
export const rmsSpeed = (T: number, M: number) => Math.sqrt((3 * R * T) / M)

/** In a box of width 1, with y upwards from its floor. The velocity is in units of the gas's rms speed. */
export interface Molecule {
  x: number
  y: number
  vx: number
  vy: number
}

export const MOLECULE_RADIUS = 0.032

export function seedMolecules(count: number, height: number): Molecule[] {
  const random = seededRandom(7)
  return Array.from({ length: count }, () => {
    // Maxwell's distribution in a plane.
    const [speed, angle] = [Math.sqrt(-Math.log(1 - random())), 2 * Math.PI * random()]
    return { x: random(), y: height * random(), vx: speed * Math.cos(angle), vy: speed * Math.sin(angle) }
  })
}

/** Moves them as far as the rms speed would by `distance`, and tells where each one hits the piston. */
export function stepMolecules(
  molecules: Molecule[],
  distance: number,
  height: number,
  onHit: (x: number) => void,
) {
  const r = Math.min(MOLECULE_RADIUS, height / 4)
  for (const molecule of molecules) {
    const [x, y] = [molecule.x + molecule.vx * distance, molecule.y + molecule.vy * distance]
    if ((x < r && molecule.vx < 0) || (x > 1 - r && molecule.vx > 0)) molecule.vx *= -1
    const hits = y > height - r && molecule.vy > 0
    if (hits || (y < r && molecule.vy < 0)) molecule.vy *= -1
    molecule.x = Math.min(1 - r, Math.max(r, x))
    molecule.y = Math.min(height - r, Math.max(r, y))
    if (hits) onHit(molecule.x)
  }
}

const R = findConstant('R')!.value
