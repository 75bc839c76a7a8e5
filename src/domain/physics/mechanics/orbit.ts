/**
 * Ellipses around the Sun, in astronomical units, years and solar masses, in which GM = 4π². The Sun is the origin, the
 * perihelion lies on +x and the motion is anticlockwise.
 */
import { gaussLegendre10 } from '../../../engines/numeric/special-functions.ts'
import { bisect } from '../bisect.ts'

type Vector = readonly [x: number, y: number]

const TURN = 2 * Math.PI

export const DAYS_PER_YEAR = 365.25
/** One astronomical unit a year, in km/s. */
export const KM_PER_S = 149_597_870.7 / (DAYS_PER_YEAR * 86_400)

/** In kilograms. */
export const SOLAR_MASS = 1.98841e30

export const orbitPeriod = (a: number, M = 1): number => a * Math.sqrt(a / M)
export const orbitSemiMajorAxis = (T: number, M = 1): number => Math.cbrt(M) * Math.cbrt(T) ** 2
export const semiMinorAxis = (a: number, e: number): number => a * Math.sqrt(1 - e * e)
export const visVivaSpeed = (a: number, r: number): number => TURN * Math.sqrt(2 / r - 1 / a)
export const specificAngularMomentum = (a: number, e: number): number => TURN * Math.sqrt(a * (1 - e * e))

export const orbitRadiusAt = (a: number, e: number, theta: number): number =>
  (a * (1 - e * e)) / (1 + e * Math.cos(theta))

export const orbitPointAt = (a: number, e: number, E: number): Vector => [
  a * (Math.cos(E) - e),
  semiMinorAxis(a, e) * Math.sin(E),
]

/** Solves E − e·sin E = M, for any M: E has the whole turns that M has. */
export function eccentricAnomaly(e: number, M: number): number {
  return M % TURN === 0 ? M : bisect((E) => E - e * Math.sin(E) >= M, M - e, M + e)
}

/** The part of its period, from 0 to 1, after which a body is where a point lies as seen from the centre of its orbit. */
export function phaseTowards(a: number, e: number, [x, y]: Vector): number {
  const E = Math.atan2(y / semiMinorAxis(a, e), x / a + e)
  return wrap((E - e * Math.sin(E)) / TURN)
}

export type KeplerOrbitState = ReturnType<typeof orbitStateAt>

/** t years after a perihelion. The anomalies, true (theta), eccentric (E) and mean (M), run from 0 to 2π. */
export function orbitStateAt(a: number, e: number, t: number) {
  const T = orbitPeriod(a)
  const M = TURN * wrap(t / T)
  const E = eccentricAnomaly(e, M)
  const pos = orbitPointAt(a, e, E)
  const r = a * (1 - e * Math.cos(E))
  const rate = ((TURN / T) * a) / r
  const vel: Vector = [-a * Math.sin(E) * rate, semiMinorAxis(a, e) * Math.cos(E) * rate]
  const theta = TURN * wrap(Math.atan2(pos[1], pos[0]) / TURN)
  return { pos, r, theta, E, M, v: visVivaSpeed(a, r), vel, h: pos[0] * vel[1] - pos[1] * vel[0] }
}

/** What the radius sweeps in each of N equal parts of the period: from E1 to E2, its area and the length of its arc. */
export function equalTimeSectors(a: number, e: number, N: number) {
  const pace = (E: number) => a * Math.sqrt(1 - (e * Math.cos(E)) ** 2)
  const area = (Math.PI * a * semiMinorAxis(a, e)) / N
  return Array.from({ length: N }, (_, k) => {
    const [E1, E2] = [eccentricAnomaly(e, TURN * (k / N)), eccentricAnomaly(e, TURN * ((k + 1) / N))]
    return { E1, E2, area, arco: gaussLegendre10(pace, E1, E2, 8) }
  })
}

/** Points of the orbit between two eccentric anomalies. Even steps of E are short where it bends; those of time are not. */
export function orbitArc(a: number, e: number, E1: number, E2: number, segments: number): Vector[] {
  return Array.from({ length: segments + 1 }, (_, i) => orbitPointAt(a, e, E1 + ((E2 - E1) * i) / segments))
}

/** The closed ellipse, turned about the Sun. */
export function orbitPolyline(a: number, e: number, rotation = 0, points = 240): Vector[] {
  return orbitArc(a, e, 0, TURN, points).map((point) => rotate(point, rotation))
}

export function rotate([x, y]: Vector, angle: number): Vector {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return [x * cos - y * sin, x * sin + y * cos]
}

const wrap = (turns: number) => ((turns % 1) + 1) % 1
