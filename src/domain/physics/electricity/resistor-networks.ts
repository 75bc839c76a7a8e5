import { demand, isPositive } from '../checks.ts'

/** The same resistors across a source of `V` volts, in series and in parallel. */
export function computeResistorNetworks(resistances: readonly number[], V: number) {
  checkResistances(resistances)
  demand(Number.isFinite(V), 'Falta el voltaje de la fuente.')
  function network(Req: number, voltageOn: (R: number) => number) {
    const filas = resistances.map((R) => ohm(R, voltageOn(R)))
    const [sumaV, sumaI, sumaP] = (['V', 'I', 'P'] as const).map((key) => sum(filas.map((row) => row[key])))
    return { ...ohm(Req, V), Req, filas, sumaV: sumaV!, sumaI: sumaI!, sumaP: sumaP! }
  }
  const total = sum(resistances)
  return {
    serie: network(total, (R) => (V * R) / total),
    paralelo: network(1 / sum(resistances.map((R) => 1 / R)), () => V),
  }
}

/** Three resistors, each between two of the nodes a, b and c. */
export type Delta = Record<'ab' | 'bc' | 'ca', number>
/** Three resistors, each from a centre to one node. */
export type Wye = Record<'a' | 'b' | 'c', number>

export function deltaToWye({ ab, bc, ca }: Delta): Wye {
  checkResistances([ab, bc, ca])
  const total = ab + bc + ca
  return { a: ab * (ca / total), b: ab * (bc / total), c: bc * (ca / total) }
}

export function wyeToDelta({ a, b, c }: Wye): Delta {
  checkResistances([a, b, c])
  return { ab: a + b + a * (b / c), bc: b + c + b * (c / a), ca: c + a + c * (a / b) }
}

/** What is measured between two nodes while the third is left open. */
export function deltaOhmmeter({ ab, bc, ca }: Delta): Delta {
  const parallel = (one: number, other: number) => 1 / (1 / one + 1 / other)
  return { ab: parallel(ab, bc + ca), bc: parallel(bc, ca + ab), ca: parallel(ca, ab + bc) }
}

export const wyeOhmmeter = ({ a, b, c }: Wye): Delta => ({ ab: a + b, bc: b + c, ca: c + a })

const ohm = (R: number, V: number) => ({ R, V, I: V / R, P: (V * V) / R })
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0)

function checkResistances(values: readonly number[]) {
  demand(values.length > 0 && values.every(isPositive), 'Las resistencias deben ser positivas.')
}
