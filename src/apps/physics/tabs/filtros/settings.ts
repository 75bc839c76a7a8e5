import * as saved from '../../../../kit/frames/schema.ts'
import type { SettingsOf } from '../../kit/controls.ts'
import { NETWORK_IDS } from './circuits/networks.ts'
import { type TopologyId, TopologyTable } from './circuits/stages.ts'
import { APPROXIMATION_IDS } from './designer/approximations.ts'
import { FIR_WINDOWS, type WindowId } from './designer/digital.ts'
import { FILTER_TYPE_IDS } from './designer/transformations.ts'

export const NETWORK_FIELDS = {
  red: saved.choice(NETWORK_IDS),
  R: '1k',
  L: '100m',
  C: '150n',
  Rs: '0',
  RL: '',
  corriente: true,
}

const componentFields = (forma: 'seno' | 'nada', A: string, f: string) => ({
  forma: saved.choice(['seno', 'cuadrada', 'nada'], forma),
  A,
  f,
})

/** A tone that the first filter lets through, with a whistle on it that it takes away. */
export const COMPONENT_FIELDS = [
  componentFields('seno', '1', '200'),
  componentFields('seno', '0,4', '5k'),
  componentFields('nada', '0,5', '1k'),
]

export const SIGNAL_FIELDS = {
  comps: saved.tuple(...COMPONENT_FIELDS),
  ruido: '0',
  arranque: false,
  misma: true,
}

export const DIGITAL_FIELDS = {
  fs: '48k',
  clase: saved.choice(['iir', 'fir']),
  taps: '201',
  ventana: saved.choice(Object.keys(FIR_WINDOWS) as WindowId[]),
}

/** Values are kept as they were typed. */
export const FILTER_FIELDS = {
  modo: saved.choice(['diseno', 'basico']),
  tipo: saved.choice(FILTER_TYPE_IDS),
  aprox: saved.choice(APPROXIMATION_IDS),
  n: saved.whole(4, 1, 8),
  fc: '1k',
  f0: '1k',
  ancho: saved.choice(['B', 'Q']),
  B: '500',
  Q: '5',
  rp: '1',
  rs: '40',
  tec: saved.choice(['activo', 'pasivo']),
  top: saved.choice(Object.keys(TopologyTable) as TopologyId[]),
  R0: '600',
  serie: saved.choice(['E24', 'E12']),
  redondeo: false,
  comparar: false,
  aproxB: saved.choice(APPROXIMATION_IDS, 'cheby1'),
  fase: true,
  plantilla: true,
  asintota: false,
  retardo: false,
  respuesta: saved.choice(['escalon', 'impulso']),
  senal: SIGNAL_FIELDS,
  dig: DIGITAL_FIELDS,
  basico: NETWORK_FIELDS,
}

export type FiltersTabState = SettingsOf<typeof FILTER_FIELDS>
export type BasicNetworkState = FiltersTabState['basico']
export type SignalSettings = FiltersTabState['senal']
