/*
 * Declares the fields of the Kepler tab with their defaults and ranges, and derives the Settings
 * type from them. One table of bodies feeds the menu of bodies, the groups of the third law and
 * the lookup of the chosen body, so an entry added there reaches all three.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { KeplerBodyTable } from '../../../../domain/physics/mechanics/solar-system.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'

/**
 * The groups cut this list by position, so the table has to keep the four inner planets ahead of
 * the others.
 */
const planets = KeplerBodyTable.filter(({ tipo }) => tipo !== 'cometa')

export const KeplerGroups = {
  inner: { name: 'Interiores', bodies: planets.slice(0, 4), yearsPerSecond: 0.2 },
  outer: { name: 'Exteriores y Plutón', bodies: planets.slice(4), yearsPerSecond: 8 },
  all: { name: 'Todos', bodies: KeplerBodyTable, yearsPerSecond: 2 },
}

export const FIELDS = {
  law: named({ l1: '1.ª Elipses', l2: '2.ª Áreas', l3: '3.ª Periodos' }),
  a: ranged(1.5, 0.2, 40, 0.01, [0.001, 1e5]),
  e: ranged(0.6, 0, 0.97, 0.001, [0, 0.9999]),
  body: named([
    { id: 'otro', name: 'Personalizado' },
    ...KeplerBodyTable.map(({ id, nombre }) => ({ id, name: nombre })),
  ]),
  sectors: ranged(12, 4, 24, 1),
  build: true,
  vecs: true,
  group: named(KeplerGroups),
  calcA: saved.text('4', 200),
  calcT: saved.text('8', 200),
  calcM: saved.text('1', 200),
  /** The field of the calculator that was written last. */
  from: saved.choice(['a', 'T']),
  style: planeStyleSchema,
  styleLog: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>

/**
 * Undefined for 'otro', the entry that FIELDS puts before those of the table.
 */
export const chosenBody = ({ body }: Settings) => KeplerBodyTable.find(({ id }) => id === body)

export const formatOrbitNumber = (x: number): string => formatDecimal(x, 4)
