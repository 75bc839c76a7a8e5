/*
 * Divides the orbit into sectors of equal time and shows that their areas agree while their arcs
 * do not. Sectors, outline and table are worked out once when the law is built; drawing then picks
 * the sector the body is in and fills the part already swept. Reading updates the time, distance
 * and speed, Kepler's equation, the vis-viva speed and one cell of the table. The switch for the
 * vectors is looked up at each drawing.
 */
import {
  equalTimeSectors,
  KM_PER_S,
  orbitArc,
  orbitPointAt,
  orbitPolyline,
  specificAngularMomentum,
  visVivaSpeed,
} from '../../../../domain/physics/mechanics/orbit.ts'
import { tgNote } from '../../../../kit/frames/tool-parts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../../kit/plot/tool-plane.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { alignedLatex, formatMeasure, formatReadings, measureLatex as num } from '../../kit/format.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { setText, wrappedTable } from '../../kit/readouts.ts'
import { ellipseOf } from './ellipse.ts'
import { createFormula, type Law } from './law.ts'
import { type Settings, formatOrbitNumber as show } from './settings.ts'
import { NIGHT } from './sky.ts'

/** The radius sweeps equal areas in equal times. */
export function secondLaw(settings: Settings, app: AppContext): Law {
  const ellipse = ellipseOf(settings)
  const { a, e, T, q } = ellipse
  // A whole number is needed, since it both counts the sectors and divides the period.
  const N = Math.round(settings.sectors)
  const outline = orbitPolyline(a, e)
  // Starts at the Sun, the origin, and follows the orbit between two eccentric anomalies. Closing
  // the path or filling it gives the sector.
  const wedge = (E1: number, E2: number): Point[] => [[0, 0], ...orbitArc(a, e, E1, E2, 24)]
  const sectors = equalTimeSectors(a, e, N).map((sector) => ({
    ...sector,
    shape: wedge(sector.E1, sector.E2),
    middle: orbitPointAt(a, e, (sector.E1 + sector.E2) / 2),
  }))
  const arcs = sectors.map(({ arco }) => arco)
  // The span sits inside a cell of the table, so `read` can change that value without building the
  // table again.
  const [live, momentum] = [h('p.tg-big.ph-live'), h('span')]
  const [equation, speed] = [createFormula(app), createFormula(app)]
  const table = wrappedTable(
    ['Cada sector', 'Valor'],
    [
      ['Tiempo Δt = T/N', formatMeasure(T / N, 'años')],
      ['Área (todas iguales) πab/N', formatMeasure(sectors[0]!.area, 'UA²')],
      [
        'Arco más corto / más largo',
        `${show(Math.min(...arcs))} / ${formatMeasure(Math.max(...arcs), 'UA')}`,
      ],
      ['Velocidad areolar h/2', formatMeasure(specificAngularMomentum(a, e) / 2, 'UA²/año')],
      ['r × v ahora', momentum],
      ['v perihelio / v afelio = (1 + e)/(1 − e)', show((1 + e) / (1 - e))],
    ],
  )

  function drawSectors(sheet: Sheet, E: number) {
    const { ctx, vp } = sheet
    // Relies on the sectors being in order of E1 and on the first starting no later than E;
    // otherwise the wrong sector, or none, would be found.
    const current = sectors.findLast(({ E1 }) => E1 <= E)!
    for (const [k, sector] of sectors.entries()) {
      const color = NIGHT.sectors[k % 2]!
      const fill = withAlpha(color, sector === current ? 0.5 : 0.22)
      drawPath(ctx, vp, sector.shape, { close: true, fill, stroke: withAlpha(color, 0.5), width: 0.8 })
    }
    // From the start of the current sector to the body. By the law itself this area grows evenly
    // with time, though the arc does not.
    drawPath(ctx, vp, wedge(current.E1, E), { fill: withAlpha(NIGHT.sunMid, 0.4) })
    const look = { side: [0, 0], isFixed: true, color: NIGHT.ink } as const
    // A number needs an arc longer than 30 px and a middle more than 50 px from the Sun, so narrow
    // or tiny sectors go without.
    const roomy = sectors.filter(
      ({ arco, middle }) => arco * vp.sx > 30 && Math.hypot(...middle) * vp.sx > 50,
    )
    // At 0.62 of the way out the number sits near the centre of area, which for a thin triangle is
    // at two thirds.
    for (const { area, middle } of roomy)
      drawName(sheet, { text: show(area), at: toScreen(vp, [0.62 * middle[0], 0.62 * middle[1]]), ...look })
    // When no sector has room, one caption at the foot gives the area they share.
    if (!roomy.length) {
      const text = `cada sector: ${formatMeasure(current.area, 'UA²')}`
      drawName(sheet, { text, at: [vp.width / 2, vp.height - 10], gap: 0, ...look })
    }
  }

  return {
    bounds: ellipse.bounds,
    pace: ellipse.pace,
    draw(sheet, time, width) {
      const { ctx, vp, colors, labels } = sheet
      const state = ellipse.stateAt(time)
      const { pos, vel } = state
      drawSectors(sheet, state.E)
      drawPath(ctx, vp, outline, { stroke: NIGHT.orbit, width: 0.8 * width })
      ellipse.drawApsides(sheet, 'perihelio · rápido', 'afelio · lento')
      if (settings.vecs) {
        // The speed is greatest at the perihelion, so the arrow is at most 0.32a long. With e =
        // 0.5 it shrinks to a third of that at the aphelion, the ratio (1 - e)/(1 + e).
        const scale = (0.32 * a) / visVivaSpeed(a, q)
        drawPath(ctx, vp, [[0, 0], pos], { stroke: NIGHT.r1 })
        drawVectorArrow(ctx, vp, pos, [vel[0] * scale, vel[1] * scale], NIGHT.r2, colors, {
          label: labels && 'v',
        })
        drawName(sheet, { text: 'r', at: toScreen(vp, [pos[0] / 2, pos[1] / 2]), color: NIGHT.r1 })
      }
      ellipse.drawBody(sheet, state)
    },
    results: [
      live,
      equation.el,
      speed.el,
      table,
      tgNote(
        `2.ª ley: el radio vector barre áreas iguales en tiempos iguales. Los ${N} sectores tardan lo mismo (T/${N}) y miden lo mismo, aunque cerca del Sol son anchos y cortos y lejos, largos y estrechos: el planeta va más rápido en el perihelio. Es la conservación del momento angular.`,
      ),
    ],
    read(time) {
      // The momentum is renamed because `h` already stands for the element builder here.
      const { r, v, E, M, h: rCrossV } = ellipse.stateAt(time)
      setText(
        live,
        formatReadings(
          `t = ${show((time % 1) * T)} años`,
          `r = ${show(r)} UA`,
          `v = ${show(v * KM_PER_S)} km/s`,
        ),
      )
      setText(momentum, `${formatMeasure(rCrossV, 'UA²/año')} (constante)`)
      // Both anomalies are in radians. With e = 0.5 and E = π/2, M is 1.571 - 0.5 = 1.071.
      equation.set(
        alignedLatex(
          '&E-e\\operatorname{sen}E = M',
          `&${num(E)}-${num(e)}\\operatorname{sen}${num(E)} = ${num(M)}\\ \\text{rad}`,
        ),
      )
      // For a circle of 1 UA round the Sun this gives 2π, about 6.28 UA a year, or 29.8 km/s.
      speed.set(
        alignedLatex(
          'v^2 &= GM\\left(\\frac2r-\\frac1a\\right)',
          `\\Rightarrow\\; v &= ${num(v)}\\ \\text{UA/año}`,
          `&= ${num(v * KM_PER_S)}\\ \\text{km/s}`,
        ),
      )
    },
  }
}
