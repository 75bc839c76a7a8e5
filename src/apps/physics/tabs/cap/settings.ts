import { DielectricTable, solvePlateCapacitor } from '../../../../domain/physics/electricity/capacitors.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'
import type { Lab } from '../../kit/lab.ts'

export const MOST_VOLTS = 1e9

const dielectrics = (key: 'id' | 'er') =>
  DielectricTable.map((row) => ({ id: String(row[key]), name: `${row.name} (${formatDecimal(row.er, 6)})` }))

export const FIELDS = {
  /** What is held fixed: the voltage, by the battery, or the charge of the isolated plates. */
  modo: named({ V: 'Conectado a la pila (V fijo)', Q: 'Aislado (Q fijo)' }),
  mat: named(dielectrics('id'), '7'),
  l: ranged(0.1, 0.02, 0.3, 0.005, [0.001, 1000]),
  d: ranged(0.001, 0.0005, 0.01, 0.00005, [1e-7, 1]),
  V: saved.between(12, -MOST_VOLTS, MOST_VOLTS),
  f: ranged(0.5, 0, 1, 0.01),
  Q: saved.nullable(saved.between(0, -1e3, 1e3)),
  graf: named({
    Cf: 'C según la lámina',
    Cd: 'C según d',
    VQ: 'V(Q) y energía',
    Uf: 'Energía según la lámina',
  }),
  gstyle: planeStyleSchema,
  rcR: '10k',
  rcC: '100µ',
  rcE: '12',
  akind: named({ serie: 'Serie', paralelo: 'Paralelo', mixto: 'Mixta' }),
  list: saved.text('10µ, 22µ, 47µ', 4000),
  aV: '12',
  shape: named({ cylinder: 'Cilíndrico', sphere: 'Esférico' }),
  er: named(dielectrics('er')),
  a: '1m',
  b: '3m',
  L: '0,5',
  code: '104',
}

export type Settings = SettingsOf<typeof FIELDS>
export type CapacitorsLab = Lab<typeof FIELDS>

/** The plate capacitor as it is set: its measures, its slab and all that follows from them. */
export type PlateState = ReturnType<typeof plateState>

export function plateState({ modo, mat, l, d, f, V, Q }: Settings) {
  const material = DielectricTable.find(({ id }) => id === mat)!
  const plates = { l, d, f, k: material.er }
  const model = solvePlateCapacitor({
    ...plates,
    modo: Q === null ? 'V' : modo,
    V,
    Q: Q ?? 0,
    Emax: material.Emax,
  })
  return { ...plates, ...model, modo, material, battery: V }
}
