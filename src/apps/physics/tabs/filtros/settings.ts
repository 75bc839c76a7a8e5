/*
 * Declares the settings of the filters tab with their starting values, and derives the state types
 * from them. Groups for the basic network, the test signal and the digital filter are built first
 * and nested in FILTER_FIELDS. Quantities are strings as a user types them, such as "0,4" or "5k",
 * so they have to be parsed before any sum.
 */
import * as saved from '../../../../kit/frames/schema.ts'
import { named, type SettingsOf } from '../../kit/fields.ts'
import { PassiveNetworkTable } from './circuits/networks.ts'
import { TopologyTable } from './circuits/stages.ts'
import { type ApproximationId, ApproximationTable } from './designer/approximations.ts'
import { FIR_WINDOWS } from './designer/digital.ts'
import { FilterTypeTable } from './designer/transformations.ts'

/**
 * Makes a choice out of a table: its keys become the ids, in the order of the table, and `nombre`
 * the text shown.
 */
const namesIn = <Id extends string>(table: Record<Id, { nombre: string }>, initial?: Id) =>
  named(
    (Object.keys(table) as Id[]).map((id) => ({ id, name: table[id].nombre })),
    initial,
  )

export const NETWORK_FIELDS = {
  red: namesIn(PassiveNetworkTable),
  R: '1k',
  L: '100m',
  C: '150n',
  Rs: '0',
  RL: '',
  corriente: true,
}

const componentFields = (forma: 'seno' | 'nada', A: string, f: string) => ({
  forma: named({ seno: '∿ Seno', cuadrada: '⊓ Cuadrada', nada: 'Apagada' }, forma),
  A,
  f,
})

/** A tone that the first filter lets through, with a whistle on it that it takes away. */
export const COMPONENT_FIELDS = [
  componentFields('seno', '1', '200'),
  componentFields('seno', '0,4', '5k'),
  componentFields('nada', '0,5', '1k'),
]

/**
 * The tuple fixes the signal at three components, each with its own defaults.
 */
export const SIGNAL_FIELDS = {
  comps: saved.tuple(...COMPONENT_FIELDS),
  ruido: '0',
  arranque: false,
  misma: true,
}

export const DIGITAL_FIELDS = {
  fs: '48k',
  clase: named({ iir: 'IIR (bilineal)', fir: 'FIR (ventana)' }),
  taps: '201',
  ventana: namesIn(FIR_WINDOWS),
}

/** Values are kept as they were typed. */
export const FILTER_FIELDS = {
  modo: named({ diseno: 'Diseñar un filtro', basico: 'Filtro básico' }),
  tipo: namesIn(FilterTypeTable),
  aprox: namesIn(ApproximationTable),
  n: saved.whole(4, 1, 8),
  fc: '1k',
  f0: '1k',
  ancho: named({ B: 'B', Q: 'Q' }),
  B: '500',
  Q: '5',
  rp: '1',
  rs: '40',
  tec: named({ pasivo: 'Pasivo (R, L, C)', activo: 'Activo (op-amp)' }, 'activo'),
  top: namesIn(TopologyTable),
  R0: '600',
  serie: named({ E12: 'E12', E24: 'E24' }, 'E24'),
  redondeo: false,
  comparar: false,
  aproxB: namesIn<ApproximationId>(ApproximationTable, 'cheby1'),
  fase: true,
  plantilla: true,
  asintota: false,
  retardo: false,
  respuesta: named({ escalon: 'Escalón', impulso: 'Impulso' }),
  senal: SIGNAL_FIELDS,
  dig: DIGITAL_FIELDS,
  basico: NETWORK_FIELDS,
}

/**
 * Follows FILTER_FIELDS by itself: a field added, renamed or removed there changes this type and
 * the two below.
 */
export type FiltersTabState = SettingsOf<typeof FILTER_FIELDS>
export type BasicNetworkState = FiltersTabState['basico']
export type SignalSettings = FiltersTabState['senal']
