/*
 * Declares the fields of the pendulum tab, from which the Settings type is derived, and the
 * ready-made starts for the double pendulum. One record holds both modes, so switching between
 * them leaves the other's values alone.
 */
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { gravityField, named, ranged, type SettingsOf } from '../../kit/fields.ts'

/** Angles are in degrees from the downward vertical. */
export const FIELDS = {
  mode: named({ simple: 'Simple', double: 'Doble (caos)' }),
  g: gravityField,
  L: ranged(1, 0.1, 5, 0.05, [0.001, 1000]),
  m: ranged(1, 0.1, 5, 0.1, [0.001, 1e6]),
  th0: ranged(45, -179, 179, 1),
  small: true,
  vecs: false,
  m1: ranged(1, 0.5, 5, 0.1, [0.02, 20]),
  m2: ranged(1, 0.5, 5, 0.1, [0.02, 20]),
  L1: ranged(1, 0.3, 2, 0.05, [0.05, 100]),
  L2: ranged(1, 0.3, 2, 0.05, [0.05, 100]),
  th1: ranged(120, -180, 180, 1),
  th2: ranged(120, -180, 180, 1),
  twin: true,
  style: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>

/**
 * Mode, gravity and twin are spelled out so that an example starts the same way whatever was set
 * before; 9.81 is what the near-normal modes and the chaos are shown with.
 */
const DOUBLE = { mode: 'double', g: 9.81, twin: true } as const
const EQUAL = { ...DOUBLE, m1: 1, m2: 1, L1: 1, L2: 1 } as const

/** In a normal mode of two equal pendulums θ₂ = ±√2·θ₁, and 17/12 is √2 to 0.2 %. */
export const EXAMPLES = {
  'Modo en fase': { ...EQUAL, th1: 12, th2: 17 },
  'Modo en contrafase': { ...EQUAL, th1: 12, th2: -17 },
  Caos: { ...EQUAL, th1: 120, th2: 120 },
  Voltereta: { ...DOUBLE, m1: 4, m2: 0.5, L1: 1.2, L2: 0.5, th1: 100, th2: -60 },
} satisfies Record<string, Partial<Settings>>
