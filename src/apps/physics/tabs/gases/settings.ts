import { GasTable } from '../../../../domain/physics/heat/ideal-gas.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, type SettingsOf } from '../../kit/fields.ts'

export const LAWS = {
  boyle: { name: 'Boyle-Mariotte', sub: 'T constante: P·V no cambia', held: 'T constante (baño).' },
  charles: {
    name: 'Charles',
    sub: 'P constante: V/T no cambia',
    held: 'P constante (las pesas no cambian).',
  },
  gaylussac: { name: 'Gay-Lussac', sub: 'V constante: P/T no cambia', held: 'V constante (émbolo trabado).' },
  general: { name: 'Ley general', sub: 'n constante: P·V/T no cambia', held: '' },
}

export const UNITS = {
  P: ['atm', 'kPa', 'Pa', 'bar', 'mmHg', 'psi'],
  V: ['L', 'mL', 'cm³', 'm³'],
  T: ['C', 'K', 'F'],
  n: ['mol'],
}

export const FIELDS = {
  law: named(LAWS),
  /** The initial state as it was typed, in the units below. */
  P1: '1',
  V1: '10',
  T1: '25',
  uP: saved.choice(UNITS.P),
  uV: saved.choice(UNITS.V),
  uT: saved.choice(UNITS.T),
  un: saved.choice(UNITS.n),
  n1: '',
  /** In Pa, m³ and K. */
  P2: 101325,
  V2: 0.015,
  T2: 448.15,
  /** Which values the user has written, the latest last. */
  written: saved.list(saved.choice(['P1', 'V1', 'T1', 'n1', 'P2', 'V2', 'T2']), 7),
  gas: named(GasTable),
  style: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>
