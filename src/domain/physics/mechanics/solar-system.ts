import { eccentricAnomaly, orbitArc, orbitPointAt, orbitPolyline, rotate } from './orbit.ts'

/** A body with its orbit on 1 January 2000, laid flat on the ecliptic. */
export interface KeplerBody {
  id: string
  nombre: string
  /** In astronomical units. */
  a: number
  e: number
  /** The longitude of the perihelion and the mean anomaly at the epoch, in degrees. */
  varpi: number
  M0: number
  /** The sidereal period in years: measured, not worked out from `a`. */
  period: number
  radioKm: number
  anillos?: boolean
  tipo?: 'cometa'
  /** It goes round clockwise. */
  retrograde?: boolean
}

/**
 * Planets and Pluto: E. M. Standish, "Keplerian elements for approximate positions of the major planets". The comets'
 * anomalies count from their perihelia of 9 February 1986 and 9 September 2000.
 */
// biome-ignore format: a table
export const KeplerBodyTable: readonly KeplerBody[] = [
  { id: 'mercurio', nombre: 'Mercurio', a: 0.387099, e: 0.205636, varpi: 77.458, M0: 174.793, period: 0.240847, radioKm: 2440 },
  { id: 'venus', nombre: 'Venus', a: 0.723336, e: 0.006777, varpi: 131.602, M0: 50.377, period: 0.615197, radioKm: 6052 },
  { id: 'tierra', nombre: 'Tierra', a: 1.000003, e: 0.016711, varpi: 102.938, M0: 357.527, period: 1.000017, radioKm: 6371 },
  { id: 'marte', nombre: 'Marte', a: 1.52371, e: 0.093394, varpi: 336.056, M0: 19.39, period: 1.880848, radioKm: 3390 },
  { id: 'jupiter', nombre: 'Júpiter', a: 5.202887, e: 0.048386, varpi: 14.728, M0: 19.668, period: 11.862615, radioKm: 69911 },
  { id: 'saturno', nombre: 'Saturno', a: 9.536676, e: 0.053862, varpi: 92.599, M0: 317.355, period: 29.447498, radioKm: 58232, anillos: true },
  { id: 'urano', nombre: 'Urano', a: 19.189165, e: 0.047257, varpi: 170.954, M0: 142.284, period: 84.016846, radioKm: 25362 },
  { id: 'neptuno', nombre: 'Neptuno', a: 30.069923, e: 0.00859, varpi: 44.965, M0: 259.915, period: 164.79132, radioKm: 24622 },
  { id: 'pluton', nombre: 'Plutón', a: 39.482117, e: 0.248827, varpi: 224.069, M0: 14.86, period: 247.92065, radioKm: 1188 },
  { id: 'halley', nombre: 'Halley', a: 17.834, e: 0.96714, varpi: 306.1, M0: 66.4, period: 75.32, radioKm: 5.5, tipo: 'cometa', retrograde: true },
  { id: 'encke', nombre: 'Encke', a: 2.218, e: 0.8469, varpi: 161.1, M0: 284.8, period: 3.303, radioKm: 2.4, tipo: 'cometa' },
]

export const bodyPeriod = (body: KeplerBody): number => body.period

/** t years after 1 January 2000, or before. */
export function bodyPositionAt(body: KeplerBody, t: number) {
  return { pos: onEcliptic(body, orbitPointAt(body.a, body.e, anomalyAt(body, t))) }
}

/** The way that it goes between two times. */
export function bodyPath(body: KeplerBody, from: number, to: number, segments: number) {
  const arc = orbitArc(body.a, body.e, anomalyAt(body, from), anomalyAt(body, to), segments)
  return arc.map((point) => onEcliptic(body, point))
}

export const bodyOutline = ({ a, e, varpi }: KeplerBody) => orbitPolyline(a, e, varpi * DEGREE)

const DEGREE = Math.PI / 180

const anomalyAt = ({ e, M0, period }: KeplerBody, t: number) =>
  eccentricAnomaly(e, (M0 + (360 * t) / period) * DEGREE)

const onEcliptic = ({ varpi, retrograde }: KeplerBody, [x, y]: readonly [number, number]) =>
  rotate([x, retrograde ? -y : y], varpi * DEGREE)
