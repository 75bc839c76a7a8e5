import { simulateProjectile } from '../../../../domain/physics/mechanics/projectile.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { gravityField, named, ranged, type SettingsOf } from '../../kit/fields.ts'

export const FIELDS = {
  v0: ranged(20, 1, 100, 0.5, [0.1, 3000]),
  deg: ranged(45, 0, 90, 1, [-90, 90]),
  h0: ranged(0, 0, 100, 0.5, [0, 1e5]),
  g: gravityField,
  drag: named({ none: 'Sin aire', linear: 'Lineal', quad: 'Cuadrático' }),
  /** The coefficient of each law: b/m in s⁻¹, and c/m in m⁻¹. */
  linear: ranged(0.2, 0.01, 2, 0.01),
  quad: ranged(0.01, 0.001, 0.1, 0.001),
  comp: false,
  vecs: true,
  comps: true,
  vscale: ranged(1, 0.3, 3, 0.1),
  style: planeStyleSchema,
}

/** Once, one coefficient stood for both laws. */
export const withLaws = ({ k, ...rest }: Record<string, unknown>) =>
  k === undefined ? rest : { [rest.drag === 'quad' ? 'quad' : 'linear']: k, ...rest }

export type Settings = SettingsOf<typeof FIELDS>

export type Flights = ReturnType<typeof flightsOf>

/** The flights that are compared. The ball follows the active one. */
export function flightsOf(settings: Settings) {
  const { drag, deg } = settings
  const inVacuum = { ...settings, drag: 'none', k: 0 } as const
  const ideal = simulateProjectile(inVacuum)
  const inAir = drag === 'none' ? null : simulateProjectile({ ...settings, k: settings[drag] })
  const complementary = simulateProjectile({ ...inVacuum, deg: 90 - Math.max(0, deg) })
  return { ideal, inAir, complementary, active: inAir ?? ideal }
}
