import { HydroLiquids, solveBarometer } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawFloor, drawForceArrow, drawRuler, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import {
  bentTube,
  drawGlassWalls,
  drawLiquidColumn,
  fillLiquid,
  strokeGlass,
} from '../../kit/stage/liquids.ts'
import { white } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inKilopascals } from '../../kit/stage/readings.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'

/** A closed tube that stands, or leans, in a dish of liquid. */
export function barometer({ liqB, z, theta }: Settings, move: Move): Experiment {
  const { id, name, rho, pv, withArticle } = rowById(HydroLiquids, liqB)
  const isMercury = id === 'hg'
  const { Lt, unit, perMetre, mark, namedEvery } = isMercury ? SHORT_TUBE : LONG_TUBE
  const atAltitude = (metres: number) => solveBarometer({ rho, pv, z: metres, theta, Lt })
  const b = atAltitude(z)
  const reading = `h = ${formatMeasure(b.h * perMetre, unit)}`
  const climbTo = (metres: number) => move({ z: snapTo(FIELDS.z, metres) })

  return {
    nudge: (up) => up !== 0 && climbTo(z + 100 * up),
    paint(pen) {
      const { ctx, W, H, colors } = pen
      const angle = (theta * Math.PI) / 180
      const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
      const [surface, half] = [H - 54, Math.min(92, 0.2 * W)]
      const x = Math.max(half + 58, Math.min(0.46 * W, W - 70 - sin * (surface - 70)))
      const k = Math.min(surface - 78, (W - x - 18) / sin) / Lt
      const under = 8 / cos
      drawFloor(pen, surface + 25)
      const ruler = {
        x: x - half - 12,
        zero: surface,
        top: surface - Lt * k,
        gap: mark * k,
        side: -1,
      } as const
      drawRuler(pen, ruler, (at) => at % namedEvery === 0 && String(Math.round(at * mark * perMetre)))
      pen.text(unit, ruler.x - 9, ruler.top - 14, { size: 9.5, color: colors.muted, align: 'right' })

      ctx.save()
      ctx.translate(x, surface)
      ctx.rotate(angle)
      const column = b.lleno ? Lt * k + 8 : b.Lcol * k
      const bore = bentTube(-8, 8, under, -Lt * k, 8)
      pen.shape(bore, pen.ink(0.05))
      pen.inside(bore, () => drawLiquidColumn(pen, id, [-8, -column, 16, column + under]))
      strokeGlass(pen, bentTube(-9.5, 9.5, under, -Lt * k - 1.5, 9.5), 3)
      ctx.restore()
      fillLiquid(pen, id, [x - half, surface, 2 * half, 20], { lying: true })
      pen.segment([x - half, surface, x + half, surface], white(0.9), 1.4)
      drawGlassWalls(pen, [x - half, surface - 10, 2 * half, 30])

      const [endX, endY] = [x + sin * Lt * k, surface - cos * Lt * k]
      if (b.lleno)
        pen.tag('tubo lleno: no cabe la columna', endX, endY - 20, { color: colors.bad, align: 'center' })
      else {
        const y = surface - b.h * k
        pen.segment([ruler.x, y, x + sin * b.Lcol * k, y], colors.bad, 1.3, [5, 4])
        pen.tag(reading, ruler.x + 3, y - 12, { color: colors.bad })
        pen.tag(isMercury ? 'vacío (P ≈ 0)' : 'vapor (P = pᵥ)', endX + 14, endY - 14, { color: colors.muted })
      }
      for (const at of theta < 15 ? [-0.75, -0.4, 0.55] : [-0.75, -0.4]) {
        drawForceArrow(pen, [x + at * half, surface - 34], [x + at * half, surface - 3], pen.series(1), 2.4)
      }
      pen.tag(`Patm = ${inKilopascals(b.Patm)}`, x - 0.57 * half, surface - 46, {
        color: pen.series(1),
        align: 'center',
      })
      drawSceneTitle(
        pen,
        `Barómetro de ${name.toLowerCase()}`,
        `${formatMeasure(z, 'm')} de altitud · tubo de ${formatMeasure(Lt, 'm')} inclinado ${formatMeasure(theta, '°')}`,
      )
    },
    plot() {
      const height = (km: number) => atAltitude(1000 * km).h * perMetre
      return {
        axes: ['altitud (km)', `h (${unit})`],
        bounds: [-1.1, 9.3, -0.088 * height(-0.5), 1.15 * height(-0.5)],
        curves: [{ points: graphOf(height, -0.5, 9) }],
        point: [z / 1000, b.h * perMetre],
        onDrag: (km) => climbTo(1000 * km),
      }
    },
    report: () => ({
      formulas: ['h = \\frac{P_{\\text{atm}} - p_v}{\\rho\\,g}'],
      headline: reading,
      tables: [
        [
          ['Magnitud', 'Valor'],
          ['Presión atmosférica (ISA)', `${inKilopascals(b.Patm)} = ${formatMeasure(b.mmHg, 'mmHg')}`],
          ['Presión de vapor del líquido (20 °C)', formatMeasure(pv, 'Pa')],
          ['Columna a lo largo del tubo', formatMeasure(b.Lcol, 'm')],
          [
            '¿Queda vacío arriba?',
            b.lleno
              ? 'no: la columna no cabe y el tubo queda lleno'
              : `sí: ${formatMeasure(b.vacio, 'm', 3)}`,
          ],
        ],
      ],
      notes: [
        isMercury
          ? 'Con mercurio basta un metro de tubo. Al inclinarlo la columna se alarga, pero su altura no cambia. A 20 °C el mercurio está algo dilatado y sube un 0,5 % más que los mmHg, que se definen a 0 °C.'
          : `Con ${withArticle} hace falta un tubo de más de ${formatMeasure(b.h, 'm', 3)}. Por lo mismo una bomba de succión no sube agua más de unos 10 m: quien la empuja es la atmósfera.`,
      ],
    }),
  }
}

/** The length of the tube and the marks of its scale, in m. */
const SHORT_TUBE = { Lt: 1, unit: 'mm', perMetre: 1000, mark: 0.01, namedEvery: 10 }
const LONG_TUBE = { Lt: 12, unit: 'm', perMetre: 1, mark: 0.5, namedEvery: 4 }
