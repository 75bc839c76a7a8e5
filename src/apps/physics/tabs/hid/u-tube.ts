import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { HydroLiquids, solveUTube } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { G_STANDARD } from '../../../../domain/physics/gravity.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { drawDimension, drawRuler, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import {
  bentTube,
  drawGlare,
  drawLiquidColumn,
  meniscus,
  strokeGlass,
  strokeLiquidTube,
} from '../../kit/stage/liquids.ts'
import { polyline, white } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inCentimetres, inKilopascals } from '../../kit/stage/readings.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'

/** The longest column of B, in cm: a little short of the one that would push the interface into the bend. */
export function columnLimit({ A, B }: Settings): number {
  return Math.min(
    FIELDS.hB.max,
    (100 * 0.95 * 2 * L0 * rowById(HydroLiquids, A).rho) / rowById(HydroLiquids, B).rho,
  )
}

/** A column of the lighter liquid B, balanced by liquid A. */
export function uTube(settings: Settings, move: Move): Experiment {
  const [A, B] = [rowById(HydroLiquids, settings.A), rowById(HydroLiquids, settings.B)]
  const [nameA, nameB] = [A.name.toLowerCase(), B.name.toLowerCase()]
  const hB = settings.hB / 100
  const u = solveUTube({ rhoA: A.rho, rhoB: B.rho, hB, L0 })
  const limit = columnLimit(settings)
  const pour = (cm: number) => move({ hB: clamp(Math.round(10 * cm) / 10, 0, limit) })

  return {
    nudge: (up) => up !== 0 && pour(settings.hB + 0.5 * up),
    paint(pen, hand) {
      const { W, H, colors } = pen
      const [w, rim] = [26, 58]
      const [xB, xA, base] = [0.33 * W, 0.68 * W, H - 62]
      const k = hand.steady((base - rim) / (1.25 * u.topeB))
      const [topB, topA, meeting] = [
        Math.max(rim, base - k * u.topeB),
        base - k * u.topeA,
        base - k * u.interfaz,
      ]
      const hasB = hB * k > 0.6
      const tube = (out: number) => bentTube(xB - out, xA + out, rim, base + w / 2 + out, 0.62 * w + out)

      if (hasB) drawLiquidColumn(pen, B.id, [xB - w / 2, topB, w, meeting - topB + (A.id === 'hg' ? 4 : 0)])
      const surfaces = [meniscus(A.id, xB - w / 2, w, meeting), meniscus(A.id, xA - w / 2, w, topA)]
      pen.inside([...surfaces.flat(), ...polyline(xA + w / 2, H, xB - w / 2, H)], () =>
        strokeLiquidTube(pen, A.id, tube(0), w),
      )
      for (const surface of surfaces) pen.line(surface, white(0.9), 1.5)
      for (const side of [-1, 1]) strokeGlass(pen, tube(side * (w / 2 + 1.75)), 3.5)
      drawRuler(
        pen,
        { x: xB + w / 2 + 8, zero: base, top: rim, gap: k / 100, side: 1 },
        (cm) => cm % 5 === 0 && (cm % 10 ? '' : String(cm)),
      )

      pen.segment([xB - w, meeting, xA + w, meeting], colors.accent, 1.4, [6, 4])
      for (const x of [xB, xA]) {
        drawGlare(pen, [x - w / 2, rim, w, base - rim])
        pen.disc(x, meeting, 5, colors.bg, colors.accent, 2)
        pen.reserve([x - 6, meeting - 6, 12, 12])
      }
      if (hasB)
        drawDimension(pen, xB - w / 2 - 10, [topB, meeting], `h_B = ${inCentimetres(hB)}`, pen.series(2), -1)
      drawDimension(pen, xA + w / 2 + 10, [topA, meeting], `h_A = ${inCentimetres(u.hA)}`, pen.series(1), 1)
      if (topA - topB > 3) {
        pen.segment([xB + w / 2, topB, xA - w / 2, topB], pen.series(4), 1, [2, 3])
        drawDimension(
          pen,
          xA - w / 2 - 10,
          [topB, topA],
          `desnivel ${inCentimetres(u.desnivel)}`,
          pen.series(4),
          -1,
        )
      }
      const pressure = `misma presión: Patm + ${inKilopascals(B.rho * G_STANDARD * hB, 3)}`
      pen.tag(pressure, W / 2 + 12, meeting + 18, { color: colors.accent, align: 'center' })

      // The interface sinks as B is poured in, so the top rises by less than the column grows.
      const drag = (rise: number) => pour(100 * (hB + rise / k / (1 - B.rho / A.rho / 2)))
      if (hand.offer({ id: 'column', zone: [xB - w - 6, topB - 28, 2 * w + 12, 42], drag })) {
        pen.box([xB - w / 2 - 6, topB - 9, w + 12, 18], null, 5, colors.accent, 2)
      }
      pen.text('⇕', xB, topB - 16, { color: colors.accent, size: 14, align: 'center' })
      pen.text(`B: ${nameB}`, xB, H - 16, { color: pen.series(2), align: 'center', max: xA - xB - 4 })
      pen.text(`A: ${nameA}`, xA, H - 16, { color: pen.series(1), align: 'center', max: xA - xB - 4 })
      drawSceneTitle(
        pen,
        'Tubo en U: ρ_A·h_A = ρ_B·h_B',
        `B: ${nameB} (${formatDecimal(B.rho, 5)} kg/m³) · A: ${nameA} (${formatDecimal(A.rho, 5)} kg/m³)`,
      )
    },
    plot() {
      const difference = (cm: number) => cm * (1 - B.rho / A.rho)
      return {
        axes: ['columna añadida (cm)', 'desnivel (cm)'],
        bounds: [-0.06 * limit, 1.03 * limit, -0.088 * difference(limit), 1.1 * difference(limit)],
        curves: [{ points: graphOf(difference, 0, limit) }],
        point: [settings.hB, 100 * u.desnivel],
        onDrag: pour,
      }
    },
    report: () => ({
      formulas: ['\\rho_A\\,h_A = \\rho_B\\,h_B'],
      headline: `Desnivel = ${inCentimetres(u.desnivel, 4)}`,
      tables: [
        [
          ['Magnitud', 'Valor'],
          [`Columna de ${nameB} h_B`, inCentimetres(hB, 4)],
          [`Columna de ${nameA} que la equilibra h_A`, inCentimetres(u.hA, 4)],
          ['Cociente h_B/h_A = ρ_A/ρ_B', formatDecimal(A.rho / B.rho, 4)],
        ],
      ],
      notes: [
        'Dos puntos a la misma altura de un mismo líquido en reposo tienen la misma presión: las dos columnas que hay sobre ellos pesan igual. Midiendo sus alturas se halla una densidad desconocida.',
      ],
    }),
  }
}

/** The level of A in both arms before B is poured, in m. */
const L0 = 0.25
