/*
 * Defines what the optics tab can be set to and turns a setting into a bench, the record that the
 * drawing and the texts read. traceBench gives the focal length its sign, limits the aperture,
 * decides which rays can exist, has them traced and adds the derived figures.
 */
import { traceLensRays, traceMirrorRays } from '../../../../domain/physics/waves/optics.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'

/** `sign` is that of the focal length. */
export const ELEMENTS = {
  convergente: { name: 'Lente convergente', isLens: true, sign: 1, rays: [1, 2, 3] },
  divergente: { name: 'Lente divergente', isLens: true, sign: -1, rays: [1, 2, 3] },
  concavo: { name: 'Espejo cóncavo', isLens: false, sign: 1, rays: [1, 2, 3, 4] },
  convexo: { name: 'Espejo convexo', isLens: false, sign: -1, rays: [1, 2, 3, 4] },
  plano: { name: 'Espejo plano', isLens: false, sign: Infinity, rays: [1, 2] },
} as const

/** Lengths in centimetres. */
export const FIELDS = {
  kind: named(ELEMENTS),
  f: ranged(10, 2, 40, 0.5, [0.1, 1e5]),
  p: ranged(25, 1, 100, 0.5, [0.1, 1e20]),
  h: ranged(4, 0.5, 15, 0.5, [1e-4, 1e20]),
  aperture: ranged(20, 2, 60, 1, [0.1, 1e6]),
  ray1: true,
  ray2: true,
  ray3: true,
  ray4: true,
  extensions: true,
  style: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>

/**
 * Here f is a magnitude, as in the form: the 10 of Mirilla becomes −10 through the sign of its
 * element.
 */
export const EXAMPLES: readonly [string, Pick<Settings, 'kind' | 'f' | 'p' | 'h'>][] = [
  ['Cámara', { kind: 'convergente', f: 10, p: 35, h: 6 }],
  ['Proyector', { kind: 'convergente', f: 10, p: 14, h: 3 }],
  ['Lupa', { kind: 'convergente', f: 10, p: 6, h: 3 }],
  ['Mirilla', { kind: 'divergente', f: 10, p: 25, h: 6 }],
  ['Espejo de aumento', { kind: 'concavo', f: 20, p: 10, h: 3 }],
  ['Retrovisor', { kind: 'convexo', f: 15, p: 30, h: 5 }],
]

export type Bench = ReturnType<typeof traceBench>

/** The chosen rays and the Gauss image. The object stands left of a lens and right of a mirror. */
export function traceBench(settings: Settings) {
  const { p, h } = settings
  const { isLens, sign, rays: offered } = ELEMENTS[settings.kind]
  const f = sign * settings.f
  // A sphere has radius 2·|f|, so a half-aperture of at most 1.9·|f| keeps the mirror's edge on
  // it: f = 5 allows 19. For a plane mirror the limit is infinite.
  const aperture = isLens ? settings.aperture : Math.min(settings.aperture, 3.8 * Math.abs(f))
  const trace = (rays: readonly number[]) =>
    (isLens ? traceLensRays : traceMirrorRays)({ p, h, f, aperture, rays })

  const chosen: number[] = offered.filter((n) => settings[`ray${n}`])
  // From above the point that it is aimed at, a ray would run upright and never arrive.
  const absent = chosen.filter((n) => (n === 3 && p === f) || (n === 4 && p === 2 * f))
  const present = chosen.filter((n) => !absent.includes(n))
  const spare = offered.filter((n) => n <= 2 && !present.includes(n))
  // Tops the rays up to as many as were chosen, but to no more than two. With just ray 3 chosen
  // and p = f, nothing is present, so ray 1 steps in.
  const standIns = spare.slice(0, Math.max(0, Math.min(2, chosen.length) - present.length))
  const { gauss, rays, spread } = trace([...present, ...standIns].sort())

  const side = isLens ? -1 : 1
  // When q is not finite, image is null and magnification is not finite either, so readers must
  // test image first.
  return {
    ...{ isLens, f, p, h, aperture, gauss, rays, spread, absent, standIns, side },
    tip: [side * p, h] as const,
    image: Number.isFinite(gauss.q) ? ([gauss.q, gauss.hi] as const) : null,
    magnification: -gauss.q / p,
  }
}
