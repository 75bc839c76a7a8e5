import { CubeMaterials } from '../../../../domain/physics/fluids/flotation.ts'
import { HydroLiquids } from '../../../../domain/physics/fluids/hydrostatics.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf, withDensity } from '../../kit/fields.ts'

/** Lengths in cm. */
export const FIELDS = {
  modo: named({ flota: 'Cubo libre', dina: 'Dinamómetro', corona: 'Corona' }),
  mat: named(withDensity(CubeMaterials), 'Madera de roble'),
  liq: named(withDensity(HydroLiquids)),
  a: ranged(10, 2, 15, 0.5, [0.1, 1000]),
  Lt: ranged(30, 16, 60, 1, [0.2, 1e4]),
  H0: ranged(18, 0, 40, 0.5, [0, 1e4]),
  /** The height of the free cube's bottom, in m; null is its equilibrium. */
  y: saved.view(saved.nullable(saved.between(0, 0, 1))),
  /** How far the hanging cube is lowered: from half its edge above the water to the floor. */
  d: ranged(4, -7.5, 40, 0.1, [-500, 1e4]),
  m: ranged(1, 0.2, 3, 0.05, [0.001, 1000]),
  f: ranged(0.7, 0, 1, 0.01),
  gstyle: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>
/** Changes the settings from the scene or the graph. */
export type Move = (changes: Partial<Settings>) => void
