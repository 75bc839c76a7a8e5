import { HydroLiquids } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf, withDensity } from '../../kit/fields.ts'

const LIQUIDS = withDensity(HydroLiquids)

/** Lengths in cm, but the altitude z in m. */
export const FIELDS = {
  modo: named({ prof: 'Profundidad', prensa: 'Prensa', u: 'Tubo en U', baro: 'Barómetro' }),
  liq: named(LIQUIDS),
  sup: named([{ id: 'ninguna', name: 'Ninguna' }, ...LIQUIDS]),
  h: ranged(40, 5, 100, 1, [1, 1.2e6]),
  hSup: ranged(10, 1, 50, 0.5, [0.1, 1.2e6]),
  depth: ranged(25, 0, 100, 0.5, [0, 1.2e6]),
  liqP: named(
    LIQUIDS.filter(({ id }) => id !== 'hg'),
    'aceite',
  ),
  D1: ranged(5, 1, 10, 0.5, [0.1, 1000]),
  D2: ranged(25, 5, 60, 1, [0.1, 1000]),
  M: ranged(1200, 0, 3000, 10, [0, 1e7]),
  dz0: ranged(0, 0, 100, 1, [0, 1e4]),
  d1: ranged(0, 0, 30, 0.5, [0, 1000]),
  A: named(LIQUIDS),
  B: named(LIQUIDS, 'aceite'),
  hB: ranged(20, 0, 60, 0.2, [0, 1000]),
  liqB: named(LIQUIDS, 'hg'),
  z: ranged(0, -500, 9000, 50, [-500, 11_000]),
  theta: ranged(0, 0, 70, 1),
  gstyle: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>
/** Changes the settings from the scene or the graph. */
export type Move = (changes: Partial<Settings>) => void
