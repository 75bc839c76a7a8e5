import { simulateProjectile } from '../../../../domain/physics/mechanics/projectile.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { gravityField, named, ranged, type SettingsOf } from '../../kit/fields.ts'

export const FIELDS = {
  v0: ranged(20, 1, 100, 0.5, [0.1, 3000]),
  deg: ranged(45, 0, 90, 1, [-90, 90]),
  h0: ranged(0, 0, 100, 0.5, [0, 1e5]),
  g: gravityField,
  drag: named({ none: 'Sin aire', linear: 'Lineal', quad: 'Cuadrático' }),
  k: saved.between(0.2, 0.001, 2),
  comp: false,
  vecs: true,
  comps: true,
  vscale: ranged(1, 0.3, 3, 0.1),
  style: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>

/** What `k` is under each law. */
export const DRAG_SLIDERS = {
  linear: { label: 'b/m (s⁻¹)', range: ranged(0.2, 0.01, 2, 0.01) },
  quad: { label: 'c/m (m⁻¹)', range: ranged(0.01, 0.001, 0.1, 0.001) },
}

export type Flights = ReturnType<typeof flightsOf>

/** The flights that are compared. The ball follows the active one. */
export function flightsOf(settings: Settings) {
  const ideal = simulateProjectile({ ...settings, drag: 'none' })
  const inAir = settings.drag === 'none' ? null : simulateProjectile(settings)
  const complementary = simulateProjectile({ ...settings, drag: 'none', deg: 90 - Math.max(0, settings.deg) })
  return { ideal, inAir, complementary, active: inAir ?? ideal }
}
