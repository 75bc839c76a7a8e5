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
import { drawName } from '../../kit/painters/captions.ts'
import { drawTrail, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { bodyColor, drawComet, drawPlanet } from './bodies.ts'
import { chosenBody, type Settings } from './settings.ts'
import { NIGHT } from './sky.ts'

/**
 * Works out the orbit's sizes once, from the settings as they are at the call, so a new a, e or
 * body needs a new call. The Sun is the origin, the perihelion lies at x = q and the aphelion at x
 * = -Q.
 */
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
    // Turns orbits into the time that orbitStateAt expects: half an orbit is T / 2.
    stateAt: (orbits: number) => orbitStateAt(a, e, orbits * T),

    drawApsides(sheet: Sheet, nearName: string, farName: string) {
      for (const [text, x] of [
        [nearName, q],
        [farName, -Q],
      ] as const) {
        drawDot(sheet.ctx, sheet.vp, [x, 0], NIGHT.ink, 3)
        const at = toScreen(sheet.vp, [x, 0])
        // The short form is what precedes the dot: "perihelio · rápido" gives "perihelio", and a
        // text without a dot stays whole.
        const short = text.split(' · ')[0]
        drawName(sheet, { text, short, at, side: [Math.sign(x), 1], gap: 6, color: NIGHT.muted })
      }
    },

    drawBody(sheet: Sheet, { pos, M, E }: KeplerOrbitState) {
      // Going back 0.7 rad in M, not in E, makes the trail a fixed slice of time, about a ninth of
      // an orbit, so it is longer where the body is faster.
      const trail = orbitArc(a, e, eccentricAnomaly(e, M - 0.7), E, 48)
      drawTrail(sheet.ctx, sheet.vp, trail, bodyColor(body), { width: 3.5 })
      if (body?.tipo === 'cometa') drawComet(sheet, body, pos)
      else drawPlanet(sheet, body, pos, 9)
    },
  }
}
