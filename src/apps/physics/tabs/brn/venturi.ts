/*
 * Models a Venturi meter: the flow is set, and the pressure drop and the manometer's difference in
 * level follow from it. Two solutions work side by side, the meter for its readings and a
 * five-node pipe for the moving flow and its pressures. A manometer liquid lighter than the fluid
 * turns the instrument upside down, which flips the whole scene through one sign. Dragging the
 * graph's point works backwards, from a level difference to a flow that goes out through `move`.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  type Fluid,
  ManometerLiquids,
  PipeFluids,
  solveBernoulliPipe,
  solveVenturi,
} from '../../../../domain/physics/fluids/fluid-flow.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { drawPath } from '../../../../kit/plot/tool-plane.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatMeasure } from '../../kit/format.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { drawDimension, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { bentTube, fillLiquid, strokeGlass, strokeLiquidTube } from '../../kit/stage/liquids.ts'
import { type Pen, sample, white } from '../../kit/stage/pen.ts'
import { inCentimetres, inKilopascals } from '../../kit/stage/readings.ts'
import { createFlow, layoutPipe, type Particle } from './flow.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'

/** A Venturi meter with its differential manometer. */
export function venturiMeter(settings: Settings, particles: Particle[], move: Move): Experiment {
  const { Qv, Cd } = settings
  const [fluid, gauge] = [rowById(PipeFluids, settings.fluido), rowById(ManometerLiquids, settings.mano)]
  // Diameters from cm to m, the flow from L/s to m³/s and the pressure from kPa to Pa. `Qv` keeps
  // the L/s for texts and for the graph.
  const [D1, D2, Q, P1] = [settings.D1 / 100, settings.D2 / 100, Qv / 1000, 1000 * settings.P1]
  const meter = solveVenturi({ D1, D2, Q, rho: fluid.rho, rhom: gauge.rho, Cd })
  // Only the third node has the throat's diameter, so the pipe narrows over 0.6 m and widens more
  // slowly over 1 m. The taps in `paint` rely on the indices 1 and 2.
  const nodes = [0, 0.5, 1.1, 2.1, 2.6].map((x, at) => ({ x, r: (at === 2 ? D2 : D1) / 2, z: 0 }))
  const carrying = (Q: number) => solveBernoulliPipe({ nodes, Q, rho: fluid.rho, P1, pv: fluid.pv })
  // With its losses, the pressure drops as that of an ideal flow of Q/Cd would.
  const lossy = carrying(Q / Cd)
  // The particles move with the real flow, but the pressures come from the lossy pipe. With Cd =
  // 0.95, 12 L/s is read as 12.63; the drop grows with the square, so it is about 1.11 times the
  // ideal one.
  const flow = createFlow(carrying(Q), fluid, particles, (x) => lossy.at(x).P)
  const throat = P1 - meter.dP
  // There is no level difference to solve for when both liquids are the same, and it arrives as
  // NaN. The manometer, the curve and two table rows depend on this test.
  const isRead = !Number.isNaN(meter.dh)

  return {
    step: flow.step,
    live: flow.live,
    paint(pen) {
      const { invertido } = meter
      // Moves the pipe away from the side the manometer needs: down by 70 px when it is inverted,
      // up by 30 when it hangs below.
      const axis = pen.H / 2 + (invertido ? 70 : -30)
      const layout = layoutPipe(pen, nodes, axis, axis)
      const side = invertido ? -1 : 1
      // The taps sit on the pipe's wall, on the manometer's side: below the axis for 1, above it
      // for −1.
      const [inlet, narrow] = [nodes[1]!, nodes[2]!].map(
        ({ x, r }): Point => [layout.X(x), axis + side * r * layout.kr],
      )
      // Comes before the flow, so the pipe is painted over the ends of the tube.
      if (isRead) drawManometer(pen, inlet!, narrow!, side, { dh: meter.dh, fluid, gauge })
      flow.paint(pen, layout)
      // `2 * axis` minus the tap's height mirrors it to the opposite wall, and 20 px more clears
      // it. With the axis at 200 and the tap at 230 the tag sits at 150. Both tags use the inlet's
      // height, so they stay level.
      flow.tagSpeed(pen, meter.v1, inlet![0] - 16, 2 * axis - inlet![1] - 20 * side)
      flow.tagSpeed(pen, meter.v2, narrow![0] + 16, 2 * axis - inlet![1] - 20 * side)
      drawSceneTitle(
        pen,
        'Medidor de Venturi',
        `${fluid.name} · Q = ${formatMeasure(Qv, 'L/s', 3)} · presión absoluta`,
      )
    },
    plot() {
      if (!isRead) return { axes: ['Δh (cm)', 'Q (L/s)'], bounds: [0, 1, 0, 1], curves: [] }
      // In centimetres, with the current point at 1 / 1.6 of the width: 0.2 m gives a reach of 32.
      // The floor keeps the axis from collapsing when the flow is zero.
      const reach = 100 * Math.max(1.6 * meter.dh, 1e-4)
      // The graph works in cm and L/s, the meter in metres and m³/s.
      const litres = (cm: number) => 1000 * meter.Qde(cm / 100)
      return {
        axes: ['Δh (cm)', 'Q (L/s)'],
        bounds: [-0.05 * reach, reach, -0.08 * litres(reach), 1.08 * litres(reach)],
        curves: [],
        // Drawn here rather than passed as a curve so that it runs to the visible edge `vp.xmax`.
        // Squaring `s` crowds the samples near zero, where a square root is steepest: a tenth of
        // the way along it has covered only 1 % of the axis.
        draw({ ctx, vp, colors }, width) {
          drawPath(
            ctx,
            vp,
            sample(160, (s) => [vp.xmax * s * s, litres(vp.xmax * s * s)]),
            { stroke: colors.accent, width: width + 0.4 },
          )
          const x = 0.7 * vp.xmax
          return [
            { text: 'Q = K·√Δh', at: [vp.toScreenX(x), vp.toScreenY(litres(x)) + 20], color: colors.accent },
          ]
        },
        point: [100 * meter.dh, Qv],
        // Only the horizontal position counts: it is turned into the flow that would produce it
        // and snapped to the slider's field.
        onDrag: (cm) => move({ Qv: snapTo(FIELDS.Qv, litres(cm)) }),
      }
    },
    // When the manometer reads nothing, its two rows are false and the headline says so. The
    // speeds and pressures remain, as they do not depend on it.
    report: () => ({
      formulas: [
        'Q = C_d\\,A_2\\sqrt{\\frac{2\\,\\Delta P}{\\rho\\,\\big(1-(A_2/A_1)^2\\big)}}',
        '\\Delta P = |\\rho_m-\\rho|\\,g\\,\\Delta h',
      ],
      headline: isRead
        ? `Δh = ${inCentimetres(meter.dh, 4)}`
        : 'El manómetro no marca nada: lleva el mismo fluido que el tubo.',
      warnings: [
        throat < fluid.pv &&
          (fluid.gas
            ? `Imposible: en la garganta Bernoulli pediría P = ${inKilopascals(throat)} (≤ 0), y un gas no puede tener presión negativa. Sube la presión de entrada o baja el caudal.`
            : `La garganta cavita (P = ${inKilopascals(throat)} < presión de vapor): el medidor ya no mide bien. Sube la presión de entrada o baja el caudal.`),
      ],
      tables: [
        [
          ['Magnitud', 'Valor'],
          ['Rapidez en la entrada v₁', formatMeasure(meter.v1, 'm/s', 3)],
          ['Rapidez en la garganta v₂', formatMeasure(meter.v2, 'm/s', 3)],
          ['Caída de presión ΔP = P₁ − P₂', inKilopascals(meter.dP)],
          isRead && [
            'Desnivel del manómetro Δh',
            `${inCentimetres(meter.dh, 4)} de ${gauge.name.toLowerCase()}`,
          ],
          isRead && ['Constante del medidor K (Q = K√Δh)', formatMeasure(1000 * meter.K, 'L/s/√m')],
          ['Presión en la entrada / en la garganta', `${inKilopascals(P1)} / ${inKilopascals(throat)}`],
        ],
      ],
      notes: [
        flow.compressibility,
        meter.invertido
          ? `El líquido del manómetro (${gauge.name.toLowerCase()}) es menos denso que el del tubo: el manómetro va INVERTIDO, por encima del tubo; ${fluid.withArticle} sube más en la rama de la entrada.`
          : 'El Δh crece con el CUADRADO del caudal: duplicar Q cuadruplica el desnivel. Por eso un mismo manómetro mide bien solo en un intervalo de caudales.',
        `Cd = ${formatDecimal(Cd)} ${Cd === 1 ? 'es un fluido sin pérdidas' : 'recoge las pérdidas reales'} (un Venturi bien hecho tiene 0,95–0,99).`,
      ],
    }),
  }
}

/** A U between two taps, under the pipe (`side` 1) or upside down over it (−1). */
function drawManometer(
  pen: Pen,
  [xa, ya]: Point,
  [xb, yb]: Point,
  side: number,
  { dh, fluid, gauge }: { dh: number; fluid: Fluid; gauge: Fluid },
) {
  const { bad } = pen.colors
  const [bend, middle] = [ya + side * 104, ya + side * 50]
  // Half the difference in pixels. Up to about 0.21 m it is proportional: 0.1 m draws 29.6 px in
  // total. Beyond that it stays near 62 px, so the levels never reach the tap or the bend. The
  // sign of `side` puts the inlet's level farther from the pipe, as its higher pressure demands.
  const half = (side * dh * 74) / Math.max(0.25, 1.2 * dh) / 2
  const [levelA, levelB] = [middle + half, middle - half]
  // The same U displaced outwards by `out` pixels: 0 is the centre line for the liquid, and −6 and
  // 6 are the glass walls. The ends of the bent tube are replaced by the heights given, so one
  // shape serves for both.
  const tube = (out: number, fromA: number, fromB: number): Point[] => [
    [xa - out, fromA],
    ...bentTube(xa - out, xb + out, ya, bend + side * out, 10 + out).slice(1, -1),
    [xb + out, fromB],
  ]
  strokeLiquidTube(pen, gauge.id, tube(0, levelA, levelB), 9)
  for (const [x, tap, level] of [
    [xa, ya, levelA],
    [xb, yb, levelB],
  ] as const) {
    // The fluid of the pipe fills each branch from the tap to the level. The minimum and the
    // absolute value make it work upright and inverted.
    fillLiquid(pen, fluid.id, [x - 4.5, Math.min(tap, level), 9, Math.abs(level - tap)])
    pen.segment([x - 4.5, level, x + 4.5, level], white(0.9), 1.4)
    pen.segment([x + 7, level, xb + 18, level], bad, 1, [3, 3])
  }
  for (const out of [-6, 6]) strokeGlass(pen, tube(out, ya, yb), 3)
  // The label gives the true difference, even where the drawn one has stopped growing.
  drawDimension(pen, xb + 18, [levelA, levelB], `Δh = ${inCentimetres(dh)}`, bad, 1)
  pen.tag(gauge.name, (xa + xb) / 2, bend + side * 22, { color: pen.ink(0.8), align: 'center' })
}
