import { findConstant } from '../../quantities/constants.ts'
import { demand, isPositive } from '../checks.ts'

const EPSILON_0 = findConstant('epsilon_0')!.value
/** V/m */
const AIR_STRENGTH = 3e6

export interface Dielectric {
  id: string
  name: string
  /** The relative permittivity κ. */
  er: number
  /** The field at which it breaks down, in V/m, where that is known. */
  Emax?: number
}

/** At room temperature, as the handbooks give them. */
export const DielectricTable: readonly Dielectric[] = [
  { name: 'Vacío', er: 1 },
  { name: 'Aire', er: 1.00059, Emax: AIR_STRENGTH },
  { name: 'Teflón', er: 2.1, Emax: 60e6 },
  { name: 'Aceite de silicona', er: 2.5, Emax: 15e6 },
  { name: 'Poliestireno', er: 2.56, Emax: 24e6 },
  { name: 'Nailon', er: 3.4, Emax: 14e6 },
  { name: 'Papel', er: 3.7, Emax: 16e6 },
  { name: 'Baquelita', er: 4.9, Emax: 24e6 },
  { name: 'Vidrio pírex', er: 5.6, Emax: 14e6 },
  { name: 'Porcelana', er: 6, Emax: 12e6 },
  { name: 'Neopreno', er: 6.7, Emax: 12e6 },
  { name: 'Agua', er: 80 },
  { name: 'Titanato de estroncio', er: 233, Emax: 8e6 },
].map((row, at) => ({ id: String(at), ...row }))

/** Square plates of side `l`, `d` apart, with the part `f` of the gap filled from one side by a slab of permittivity `k`. */
export interface Plates {
  l: number
  d: number
  k: number
  f: number
}

export const plateCapacitance = ({ l, d, k, f }: Plates): number =>
  ((EPSILON_0 * l * l) / d) * (1 - f + k * f)

/** With the battery (`modo` V) the voltage is given; isolated (Q), the charge. */
export function solvePlateCapacitor(
  input: Plates & { modo: 'V' | 'Q'; V: number; Q: number; Emax?: number },
) {
  const { l, d, k, f, modo, Emax = Infinity } = input
  demand(isPositive(l) && isPositive(d), 'El lado de las placas y la separación deben ser positivos.')
  demand(k >= 1, 'La permitividad relativa κ no puede ser menor que 1.')
  const C = plateCapacitance(input)
  const [V, Q] = modo === 'V' ? [input.V, C * input.V] : [input.Q / C, input.Q]
  const E = V / d
  const [inAir, inSlab] = [f < 1 ? AIR_STRENGTH : Infinity, f > 0 ? Emax : Infinity]
  const strength = Math.min(inAir, inSlab)
  const weakest = inAir <= inSlab ? 'aire' : 'dieléctrico'
  const dCdx = (EPSILON_0 * l * (k - 1)) / d
  return {
    C0: plateCapacitance({ l, d, k, f: 0 }),
    C,
    V,
    Q,
    E,
    /** Surface densities: of free charge beside the slab and over it, and of the slab's bound charge. */
    sAire: EPSILON_0 * E,
    sDiel: k * EPSILON_0 * E,
    sLigada: (k - 1) * EPSILON_0 * E,
    U: (Q * V) / 2,
    /** Pulls the slab in, while its edge is between the plates. */
    F: f > 0 && f < 1 ? (V * V * dCdx) / 2 : 0,
    Vruptura: strength * d,
    zonaRuptura: Math.abs(E) > strength ? weakest : null,
    bordes: d / l,
  }
}

/** In a mixed one all but the last are in parallel, and that block is in series with the last. */
export type Association = 'serie' | 'paralelo' | 'mixto'

export function solveCapacitorAssociation(kind: Association, capacitances: readonly number[], V: number) {
  demand(capacitances.length > 0, 'Escribe al menos un condensador.')
  demand(capacitances.every(isPositive), 'Las capacidades deben ser positivas.')
  demand(
    kind !== 'mixto' || capacitances.length > 1,
    'La asociación mixta necesita al menos dos condensadores.',
  )
  // Every kind is a series of blocks in parallel.
  const blocks = {
    serie: capacitances.map((C) => [C]),
    paralelo: [capacitances],
    mixto: [capacitances.slice(0, -1), capacitances.slice(-1)],
  }[kind]
  const total = (block: readonly number[]) => block.reduce((sum, C) => sum + C, 0)
  const charged = (C: number, V: number) => ({ C, V, Q: C * V, U: (C * V * V) / 2 })
  const whole = charged(1 / total(blocks.map((block) => 1 / total(block))), V)
  return { whole, parts: blocks.flatMap((block) => block.map((C) => charged(C, whole.Q / total(block)))) }
}

/** Between coaxial cylinders of length `L`, or concentric spheres, of radii `a` and `b`. */
export function capacitanceOfGeometry(
  geometry: { er: number; a: number; b: number } & ({ shape: 'cylinder'; L: number } | { shape: 'sphere' }),
): number {
  const { er, a, b } = geometry
  demand(a > 0 && a < b, 'Debe cumplirse 0 < a < b.')
  if (geometry.shape === 'sphere') return (4 * Math.PI * EPSILON_0 * er * a * b) / (b - a)
  demand(geometry.L > 0, 'La longitud debe ser positiva.')
  return (2 * Math.PI * EPSILON_0 * er * geometry.L) / Math.log(b / a)
}

/** Two digits and the number of zeros, in picofarads; 8 and 9 divide by 100 and by 10. In farads. */
export function parseCeramicCode(text: string): number {
  const match = /^(\d\d)(\d)$/.exec(text.trim())
  demand(match !== null, 'El código tiene tres cifras, sin la letra de la tolerancia: 104, 223, 479.')
  const zeros = Number(match[2])
  return Number(`${match[1]}e${(zeros >= 8 ? zeros - 10 : zeros) - 12}`)
}
