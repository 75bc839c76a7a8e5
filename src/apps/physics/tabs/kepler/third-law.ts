/*
 * Builds the scene and the readings of the third law for one group of bodies. What does not change
 * with time, such as colours, outlines and the elements for the lap counts, is prepared once; draw
 * and read then take the time from their caller and keep no clock of their own. The group is read
 * only at the start, so another group needs a new call.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  bodyOutline,
  bodyPath,
  bodyPeriod,
  bodyPositionAt,
} from '../../../../domain/physics/mechanics/solar-system.ts'
import { tgNote } from '../../../../kit/frames/tool-parts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatReadings } from '../../kit/format.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { drawTrail, toScreen } from '../../kit/painters/lines.ts'
import { setText, withSwatch } from '../../kit/readouts.ts'
import { bodyColor, drawPlanet } from './bodies.ts'
import type { Law } from './law.ts'
import { KeplerGroups, type Settings } from './settings.ts'

/** The real planets, each at its own pace, timed in years since 2000. */
export function thirdLaw({ group }: Settings): Law {
  const { bodies, yearsPerSecond } = KeplerGroups[group]
  // The farthest aphelion, a(1 + e), with 8 % to spare: a = 1 and e = 0.2 give 1.296.
  const reach = 1.08 * Math.max(...bodies.map(({ a, e }) => a * (1 + e)))
  const orbits = bodies.map((body) => ({
    body,
    color: bodyColor(body),
    outline: bodyOutline(body),
    laps: h('span'),
  }))
  const year = h('p.tg-big.ph-live')
  const chips = orbits.map(({ body, color, laps }) => h('.kp-chip', {}, withSwatch(body.nombre, color), laps))

  return {
    bounds: [-reach, reach, -reach, reach],
    pace: yearsPerSecond,
    draw(sheet, time, width) {
      const { ctx, vp } = sheet
      // All the outlines go first, so that no orbit is drawn across a planet.
      for (const { color, outline } of orbits) {
        drawPath(ctx, vp, outline, { stroke: withAlpha(color, 0.35), width: 0.6 * width })
      }
      for (const { body, color } of orbits) {
        const { pos } = bodyPositionAt(body, time)
        // A planet is never so large as to hide its orbit.
        const radius = Math.min(2.4 + 1.5 * Math.cbrt(body.radioKm / 1000), 1 + 0.2 * body.a * vp.sx)
        // Each trail covers the last 9 % of the body's own period, so slow and fast planets drag a
        // like share of their orbit.
        drawTrail(ctx, vp, bodyPath(body, time - 0.09 * bodyPeriod(body), time, 24), color, { width: 2.6 })
        // The cube root tames the real sizes: 8000 km gives 5.4 pixels and 64 000 km gives 8.4.
        // The other bound takes over when zoomed out, and leaves 3 pixels for a = 1 at 10 pixels a
        // unit.
        drawPlanet(sheet, body, pos, radius)
        // Seen from afar, the inner orbits lie under the Sun.
        if (body.a * vp.sx < 12) continue
        const at = toScreen(vp, pos)
        drawName(sheet, { text: body.nombre, at, side: [0, 1], gap: radius + 4, color, minor: true })
      }
    },
    results: [year, h('.kp-chips', {}, chips), tgNote(NOTE)],
    read(time) {
      setText(
        year,
        formatReadings(
          `Año ≈ ${formatFixed(2000 + time, 2)}`,
          `a 1×: 1 s = ${formatDecimal(yearsPerSecond)} años`,
        ),
      )
      // Time and period are both in years, so their quotient counts the laps since 2000.
      for (const { body, laps } of orbits) setText(laps, `${formatFixed(time / bodyPeriod(body), 2)} vueltas`)
    },
  }
}

const NOTE =
  'Posiciones reales desde el 1 de enero de 2000 (elementos orbitales J2000), vistas sobre la eclíptica. Los tamaños de los planetas y del Sol no están a escala; las distancias, sí.'
