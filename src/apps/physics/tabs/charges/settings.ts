import { demand } from '../../../../domain/physics/checks.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { evaluateChargeField, forceOnCharge } from '../../../../domain/physics/electricity/electrostatics.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { subscriptDigits } from '../../../../engines/tree/scripts.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'
import type { Tone } from '../../kit/tones.ts'

export const MOST_CHARGES = 100
/** No charge in coulombs and no coordinate goes beyond this. */
export const LARGEST = 1e15

const isCharge = (q: number) => Math.abs(q) >= 1e-30 && Math.abs(q) <= LARGEST
const bounded = (initial: number) => saved.between(initial, -LARGEST, LARGEST)
const size = (initial: number) => bounded(initial).where((value) => value > 0)

export const SHOW_FIELDS = {
  map: named({ none: 'Sin mapa', V: 'Potencial V', E: 'Intensidad |E|' }),
  equi: false,
  lines: true,
  parts: true,
  chain: false,
  comps: false,
  force: false,
}

export const PRESET_FIELDS = {
  kind: named({
    poly: 'Polígono regular',
    dip: 'Dipolo',
    quad: 'Cuadrupolo',
    line: 'Línea de cargas',
  }),
  n: size(4),
  R: size(2),
  alt: false,
  d: size(2),
  L: size(4),
  /** In the unit of charge. */
  q: size(2),
  center: true,
}

/** Charges are in coulombs, positions in the unit `len`. */
export const FIELDS = {
  list: saved
    .list(
      {
        id: 0,
        q: saved.required(bounded(1e-6).where(isCharge)),
        x: saved.required(bounded(0)),
        y: saved.required(bounded(0)),
      },
      MOST_CHARGES,
      [
        { id: 1, q: 2e-6, x: -2, y: 0 },
        { id: 2, q: -3e-6, x: 2, y: 0 },
      ],
    )
    .where((list) => new Set(list.map(({ id }) => id)).size === list.length),
  test: { q: bounded(1e-6).where(isCharge), x: bounded(0), y: bounded(1.5) },
  sel: saved.view(saved.nullable(saved.either(0, saved.choice(['test'])))),
  tool: named({ move: '✥ Mover', pos: '+ Añadir positiva', neg: '− Añadir negativa' }),
  addQ: ranged(1, 0.5, 10, 0.5),
  snap: true,
  unit: named({ µC: 'µC', nC: 'nC' }),
  len: named({ m: 'metros', cm: 'centímetros' }),
  /** Field lines of each charge. */
  density: ranged(14, 6, 32, 2),
  show: saved.view(SHOW_FIELDS),
  preset: saved.record(PRESET_FIELDS),
  style: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>
type Charge = Settings['list'][number]
/** What can be selected and moved: a charge of the list, or the test charge. */
export type Item = Charge | Settings['test']

export const COULOMBS = { µC: 1e-6, nC: 1e-9 }

export const chargeName = (at: number): string => `q${subscriptDigits(at + 1)}`

/** The colour of a charge's name and of its arrow, by its place in the list. */
export const chargeTone = (at: number): Tone =>
  (['plot-3', 'plot-4', 'plot-5', 'plot-6', 'muted'] as const)[at % 5]!

/** With its sign, in the chosen unit unless the other suits it better. */
export function formatCharge(q: number, chosen: Settings['unit']): string {
  const size = Math.abs(q) / COULOMBS[chosen]
  const unit = size < 0.01 ? 'nC' : size >= 1e4 ? 'µC' : chosen
  return `${q > 0 ? '+' : ''}${formatDecimal(q / COULOMBS[unit])} ${unit}`
}

/** A number alone, also 2π or √2, is in the chosen unit; with a prefix or a C, it is in coulombs. */
export function readChargeText(text: string, unit: Settings['unit']): number {
  const value = parseElectricValue(text, 'C')
  const q = readNumber(text) === null ? value : value * COULOMBS[unit]
  demand(isCharge(q), 'La carga debe ser un número distinto de cero (p. ej. 2, -3n, 1,5µ).')
  return q
}

export type Probe = ReturnType<typeof probe>

/** What the test charge meets, in SI units. */
export function probe({ list, test, len }: Settings) {
  const metres = len === 'cm' ? 0.01 : 1
  const charges = list.map(({ q, x, y }) => ({ q, x: x * metres, y: y * metres }))
  const field = evaluateChargeField(charges, test.x * metres, test.y * metres)
  return { field, force: forceOnCharge(test.q, field) }
}
