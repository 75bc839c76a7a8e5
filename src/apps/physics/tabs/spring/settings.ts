/*
 * Declares the adjustable values of the spring simulation with their defaults, and turns a saved
 * relative driving frequency into the absolute one used here. `Settings` is derived from `FIELDS`,
 * so a field added there reaches the type as well.
 */
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'

export const FIELDS = {
  mode: named({ horizontal: 'Horizontal', vertical: 'Colgado' }),
  m: ranged(1, 0.1, 5, 0.1, [0.001, 1e5]),
  k: ranged(20, 1, 100, 1, [0.01, 1e7]),
  x0: ranged(0.2, -0.5, 0.5, 0.01, [-100, 100]),
  v0: ranged(0, -3, 3, 0.05, [-100, 100]),
  b: ranged(0, 0, 50, 0.1, [0, 1e6]),
  forced: false,
  F0: ranged(2, 0.1, 10, 0.1, [0.001, 1e6]),
  /** Of the force, in rad/s. */
  w: saved.between(3.6, 1e-6, 1e6),
  vecs: true,
  g: saved.between(9.81, 1, 25),
  style: planeStyleSchema,
  resStyle: planeStyleSchema,
}

/** Once, the force had its frequency as a part of the spring's own. */
export const withFrequency = ({ wr, ...rest }: Record<string, unknown>) => {
  const { m = 1, k = 20 } = rest as { m?: number; k?: number }
  // With m = 1, k = 4 and wr = 1.5, w is 1.5·√4 = 3 rad/s. `rest` is spread last, so a `w` already
  // in the record wins.
  return wr === undefined ? rest : { w: Number(wr) * Math.sqrt(k / m), ...rest }
}

export type Settings = SettingsOf<typeof FIELDS>
