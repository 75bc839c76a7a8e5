import * as saved from '../../../../kit/frames/schema.ts'
import { named, type SettingsOf } from '../../kit/fields.ts'

export const FIELDS = {
  fuente: named({ dc: 'Continua (conmutador)', ac: 'Alterna V₀ sen ωt' }),
  kind: named({ rc: 'RC', rl: 'RL', rlc: 'RLC' }, 'rlc'),
  R: '20',
  L: '10m',
  C: '4µ',
  V: '10',
  V0: '10',
  f: '400',
  /** How a run with the battery begins. */
  fase: saved.choice(['carga', 'descarga']),
  amp: true,
  /** An alternating source is switched on at t = 0. */
  trans: false,
  partes: false,
}

export type Settings = SettingsOf<typeof FIELDS>
type Examples = Record<string, Partial<Settings>>

export const RLC_DC_EXAMPLES: Examples = {
  Subamortiguado: { R: '20', L: '10m', C: '4µ', V: '10' },
  Crítico: { R: '100', L: '10m', C: '4µ', V: '10' },
  Sobreamortiguado: { R: '300', L: '10m', C: '4µ', V: '10' },
  'LC sin pérdidas': { R: '0', L: '10m', C: '4µ', V: '10' },
}

export const RLC_AC_EXAMPLES: Examples = {
  Capacitivo: { kind: 'rlc', R: '20', L: '10m', C: '4µ', V0: '10', f: '400' },
  Inductivo: { kind: 'rlc', R: '20', L: '10m', C: '4µ', V0: '10', f: '1,5k' },
  'Filtro RC': { kind: 'rc', R: '1k', C: '100n', V0: '5', f: '1,6k' },
  'Motor en la red': { kind: 'rl', R: '40', L: '100m', V0: '325', f: '50' },
}
