/** What the first two laws share: one body on one orbit, timed in orbits since its perihelion. */
import {
  eccentricAnomaly,
  type KeplerOrbitState,
  orbitArc,
  orbitPeriod,
  orbitStateAt,
  semiMinorAxis,
} from '../../../../domain/physics/mechanics/orbit.ts'
import { drawDot } from '../../../../kit/plot/tool-plane.ts'
import type { Caption } from '../../kit/painters/captions.ts'
import { drawTrail, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { bodyColor, drawComet, drawPlanet } from './bodies.ts'
import { chosenBody, type Settings } from './settings.ts'
import { NIGHT } from './sky.ts'

export function ellipseOf(settings: Settings) {
  const { a, e } = settings
  const [b, T] = [semiMinorAxis(a, e), orbitPeriod(a)]
  const [q, Q] = [a * (1 - e), a * (1 + e)]
  const body = chosenBody(settings)
  return {
    ...{ a, e, b, T, q, Q },
    bounds: [-Q - 0.22 * a, q + 0.22 * a, -1.3 * b, 1.3 * b] as const,
    /** An orbit lasts eight seconds, whatever its period. */
    pace: 1 / 8,
    stateAt: (orbits: number) => orbitStateAt(a, e, orbits * T),

    drawApsides(sheet: Sheet, nearName: string, farName: string): Caption[] {
      for (const x of [q, -Q]) drawDot(sheet.ctx, sheet.vp, [x, 0], NIGHT.ink, 3)
      return [
        { ...captionAt(sheet, nearName, [q, 0], NIGHT.muted, [-6, 30]), align: 'right' },
        { ...captionAt(sheet, farName, [-Q, 0], NIGHT.muted, [6, 18]), align: 'left' },
      ]
    },

    drawBody(sheet: Sheet, { pos, M, E }: KeplerOrbitState) {
      const trail = orbitArc(a, e, eccentricAnomaly(e, M - 0.7), E, 48)
      drawTrail(sheet.ctx, sheet.vp, trail, bodyColor(body), { width: 3.5 })
      if (body?.tipo === 'cometa') drawComet(sheet, body, pos)
      else drawPlanet(sheet, body, pos, 9)
    },
  }
}

/** Centred some pixels away from a point of the world. */
export function captionAt(
  { vp }: Sheet,
  text: string,
  place: Point,
  color: string,
  [dx, dy]: Point = [0, -6],
): Caption {
  const [x, y] = toScreen(vp, place)
  return { text, at: [x + dx, y + dy], color, align: 'center' }
}
