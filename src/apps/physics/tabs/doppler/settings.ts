import { DopplerMediaTable } from '../../../../domain/physics/waves/doppler.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'

/** Of the frequency and of the wave's speed: beyond, their squares and quotients leave what a number can hold. */
export const [LEAST, MOST] = [1e-9, 1e15]

export const FIELDS = {
  f: saved.between(500, LEAST, MOST),
  medio: named([
    ...DopplerMediaTable.map(({ id, nombre, v }) => ({ id, name: `${nombre} · ${v} m/s` })),
    { id: 'otro', name: 'Otro medio' },
  ]),
  v: saved.between(343, LEAST, MOST),
  vs: 30,
  vo: 0,
  /** The observers' places are in wavelengths of the source at rest. */
  xA: saved.between(10, -14, 14),
  xB: saved.between(-10, -14, 14),
  dL: ranged(4, 0.3, 7.5, 0.1),
  lam: true,
  tinte: true,
  cono: true,
  style: planeStyleSchema,
  gstyle: planeStyleSchema,
}

export type DopplerState = SettingsOf<typeof FIELDS>

export const speedLimits = (v: number) => ({ vs: 2.5 * v, vo: Math.floor(0.95 * v) })

const PLACES = { xA: 10, xB: -10, dL: 4 }
const IN_AIR = { ...PLACES, f: 500, medio: 'aire', v: 343 } as const

export const DopplerPresets: readonly [label: string, fields: (v: number) => Partial<DopplerState>][] = [
  ['Ambulancia', () => ({ ...IN_AIR, vs: 30, vo: 0 })],
  ['Observador que corre', () => ({ ...IN_AIR, vs: 0, vo: -40 })],
  ['Ambos se mueven', () => ({ ...IN_AIR, vs: 30, vo: -20 })],
  ['Barrera (M = 1)', (v) => ({ ...PLACES, vs: v, vo: 0 })],
  ['Supersónico (M = 2)', (v) => ({ ...PLACES, vs: 2 * v, vo: 0 })],
]
