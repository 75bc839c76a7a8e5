/** Beads that slide from rest without friction: the race from A = (0, 0) to B = (X, −Y), and the tautochrone. */
import { gaussLegendre10 } from '../../../engines/numeric/special-functions.ts'
import { bisect } from '../bisect.ts'

type Vector = readonly [x: number, y: number]

export interface Bead {
  pos: Vector
  vel: Vector
}

/** It leaves A downwards at u = 0, never comes back to its height, and reaches B at u = 1. */
export interface RaceCurve {
  name: string
  at(u: number): Vector
  /** The derivative of `at`. */
  tangent(u: number): Vector
}

export function raceCurves(X: number, Y: number) {
  const { r, angle } = cycloidThrough(X, Y)
  const radius = (X * X + Y * Y) / (2 * X)
  return {
    cycloid: {
      name: 'Cicloide',
      at: (u) => [r * (angle * u - Math.sin(angle * u)), -r * versine(angle * u)],
      tangent: (u) => [r * angle * versine(angle * u), -r * angle * Math.sin(angle * u)],
    },
    line: { name: 'Recta', at: (u) => [X * u, -Y * u], tangent: () => [X, -Y] },
    parabola: {
      name: 'Parábola',
      at: (u) => [X * u, -Y * u * (2 - u)],
      tangent: (u) => [X, -2 * Y * (1 - u)],
    },
    circle: ellipticArc('Circunferencia', radius, radius, Math.atan2(Y, radius - X)),
    ellipse: ellipticArc('Elipse', X, Y, Math.PI / 2),
  } satisfies Record<string, RaceCurve>
}

/** The time that a bead takes from A to B, and where it is meanwhile. Once at B, it stays there. */
export function descend({ at, tangent }: RaceCurve, g: number) {
  const speedAt = (u: number) => Math.sqrt(-2 * g * at(u)[1])
  // dt = ds/v is infinite at A. In w = √u it is smooth.
  const pace = (w: number) => (2 * w * Math.hypot(...tangent(w * w))) / speedAt(w * w)
  const times = [0]
  for (let piece = 0; piece < PIECES; piece++) {
    times.push(times[piece]! + gaussLegendre10(pace, piece / PIECES, (piece + 1) / PIECES, 1))
  }

  function beadAt(t: number): Bead {
    const next = times.findIndex((time) => time > t)
    if (next < 0 || t <= 0) return { pos: at(t > 0 ? 1 : 0), vel: [0, 0] }
    const u = ((next - (times[next]! - t) / (times[next]! - times[next - 1]!)) / PIECES) ** 2
    const [dx, dy] = tangent(u)
    const scale = speedAt(u) / Math.hypot(dx, dy)
    return { pos: at(u), vel: [dx * scale, dy * scale] }
  }
  return { time: times[PIECES]!, beadAt }
}

export function exactCycloidTime(X: number, Y: number, g: number): number {
  const { r, angle } = cycloidThrough(X, Y)
  return angle * Math.sqrt(r / g)
}

export const exactLineTime = (X: number, Y: number, g: number): number =>
  Math.sqrt((2 * (X * X + Y * Y)) / (g * Y))

/** The bowl that a circle of radius r traces: its bottom is the origin, its rims are at φ = ±π. */
export const bowlPoint = (r: number, phi: number): Vector => [r * (phi + Math.sin(phi)), r * versine(phi)]

export const tautochroneTime = (r: number, g: number): number => Math.PI * Math.sqrt(r / g)

/** A bead let go at φ = `start`. Its arc to the bottom, 4r·sin(φ/2), is harmonic. */
export function tautochroneBead(r: number, g: number, start: number, t: number): Bead {
  const w = Math.sqrt(g / r) / 2
  const half = Math.asin(Math.sin(start / 2) * Math.cos(w * t))
  const speed = -4 * r * w * Math.sin(start / 2) * Math.sin(w * t)
  return { pos: bowlPoint(r, 2 * half), vel: [speed * Math.cos(half), speed * Math.sin(half)] }
}

const PIECES = 160

/** 1 − cos, without its cancellation. */
const versine = (angle: number) => 2 * Math.sin(angle / 2) ** 2

/** The radius of the rolling circle, and how far it has turned at B. */
function cycloidThrough(X: number, Y: number) {
  const angle = bisect((turn) => Y * (turn - Math.sin(turn)) >= X * versine(turn), 0, 2 * Math.PI)
  return { r: Y / versine(angle), angle }
}

/** From the left end of an ellipse with these half axes, where it is vertical. */
function ellipticArc(name: string, a: number, b: number, sweep: number): RaceCurve {
  return {
    name,
    at: (u) => [a * versine(sweep * u), -b * Math.sin(sweep * u)],
    tangent: (u) => [a * sweep * Math.sin(sweep * u), -b * sweep * Math.cos(sweep * u)],
  }
}
