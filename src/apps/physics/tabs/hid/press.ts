import { demand } from '../../../../domain/physics/checks.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { HydroLiquids, solvePascalPress } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatMeasure } from '../../kit/format.ts'
import {
  drawDimension,
  drawFloor,
  drawForceArrow,
  drawMetal,
  drawSceneTitle,
} from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { fillLiquid, strokeGlass } from '../../kit/stage/liquids.ts'
import { type Pen, polyline, squareLine, white } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inCentimetres, inKilopascals, inNewtons } from '../../kit/stage/readings.ts'
import type { Report } from '../../kit/stage/report.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'

/** The hydraulic press. `flow` outlives it: what is left of the last push, from −1 to 1, and where that push ended. */
export function press(settings: Settings, move: Move, flow: { strength: number; d1: number }): Experiment {
  demand(settings.D2 > settings.D1, 'El émbolo grande debe tener más diámetro que el pequeño.')
  const { M } = settings
  const [D1, D2, dz0] = [settings.D1 / 100, settings.D2 / 100, settings.dz0 / 100]
  const liquid = rowById(HydroLiquids, settings.liqP)
  const pushed = (cm: number) => solvePascalPress({ D1, D2, M, dz0, d1: cm / 100, rho: liquid.rho })
  const now = pushed(settings.d1)
  const limit = Math.max(FIELDS.d1.max, settings.d1)
  const pushTo = (cm: number) => move({ d1: snapTo(FIELDS.d1, cm) })
  flow.strength = clamp(flow.strength + 0.5 * Math.sign(settings.d1 - flow.d1), -1, 1)
  flow.d1 = settings.d1

  return {
    nudge: (up) => up !== 0 && pushTo(settings.d1 - up),
    step(dt) {
      flow.strength *= Math.exp(-2.1 * dt)
    },
    paint(pen, hand) {
      const { W, colors } = pen
      const base = pen.H - 50
      // The whole stroke of both pistons, and the car, fit under the title.
      const k = Math.min((base - 170) / (limit / 100 + dz0 + pushed(limit).d2), (0.42 * W) / D2)
      const [w1, w2] = [Math.max(12, D1 * k), Math.max(14, D2 * k)]
      const [x1, x2] = [0.25 * W, 0.66 * W]
      const rest = base - 8 - (limit / 100) * k
      const [small, large] = [rest + now.d1 * k, rest - (dz0 + now.d2) * k]
      const [left, inner1, inner2, right] = [x1 - w1 / 2, x1 + w1 / 2, x2 - w2 / 2, x2 + w2 / 2]
      const floor = base + 18
      drawFloor(pen, floor + 5)

      const body = squareLine(left, small, floor, right, large, inner2, base, inner1, small)
      pen.inside(body, () => fillLiquid(pen, liquid.id, [left, large, right - left, floor - large]))
      for (let dot = 0; dot < 10 && Math.abs(flow.strength) > 0.02; dot++) {
        const along = (0.8 * pen.time + dot / 10) % 1
        const x = left + 6 + (right - left - 12) * (flow.strength > 0 ? along : 1 - along)
        pen.disc(x, base + 9 + 3 * Math.sin(2.1 * dot), 1.9, white(0.75 * Math.abs(flow.strength)))
      }
      const [rim1, rim2] = [rest - 16, rest - (dz0 + pushed(limit).d2) * k - 12]
      strokeGlass(pen, squareLine(left - 2, rim1, floor + 2, right + 2, rim2))
      strokeGlass(pen, squareLine(inner1 + 2, rim1, base - 2, inner2 - 2, rim2))

      const [rod, knob] = [Math.max(3, 0.3 * w1), small - 48]
      drawMetal(pen, [x1 - rod / 2, knob, rod, 36])
      drawMetal(pen, [left, small - 12, w1, 12])
      drawMetal(pen, [left + 2, knob - 6, w1 - 4, 6])
      const drag = (rise: number) => pushTo(100 * (now.d1 - rise / k))
      if (hand.offer({ id: 'piston', zone: [left - 12, small - 80, w1 + 24, 88], drag })) {
        pen.box([left - 4, knob - 9, w1 + 8, 60], null, 5, colors.accent, 2)
      }
      drawForceArrow(pen, [x1, knob - 50], [x1, knob - 9], colors.bad, 4)
      pen.tag(`F₁ = ${inNewtons(now.F1)}`, x1 - 10, knob - 36, { color: colors.bad, align: 'right' })
      drawMetal(pen, [inner2, large - 30, w2, 30])
      drawMetal(pen, [inner2 - 8, large - 37, w2 + 16, 7], 3)
      const roof = M > 0 ? drawCarLoad(pen, x2, large - 37, clamp(0.82 * (w2 + 16), 44, 96)) : large - 37
      pen.tag(`${formatMeasure(M, 'kg')} · ${inNewtons(now.F2, 5)}`, x2, roof - 12, {
        color: pen.series(2),
        align: 'center',
      })

      const arrows = clamp(Math.round(w2 / w1), 1, 9)
      const push = (x: number, y: number) => drawForceArrow(pen, [x, y + 22], [x, y + 3], pen.series(1), 2)
      push(x1, small)
      for (let at = 0.5; at < arrows; at++) push(inner2 + (w2 * at) / arrows, large)
      const pressures = `P₁ = ${inKilopascals(now.P1, 3)} · P₂ = ${inKilopascals(now.P2, 3)}`
      pen.tag(pressures, (x1 + x2) / 2, floor + 18, { color: pen.series(1), align: 'center' })

      pen.segment([left - 16, rest, left - 4, rest], pen.ink(0.45), 1, [4, 4])
      pen.segment([right + 4, rest - dz0 * k, right + 16, rest - dz0 * k], pen.ink(0.45), 1, [4, 4])
      const [d2, isSeen] = [`d₂ = ${inCentimetres(now.d2)}`, now.d2 * k >= 2]
      if (now.d1 > 0)
        drawDimension(pen, left - 12, [rest, small], `d₁ = ${inCentimetres(now.d1)}`, pen.series(4), -1)
      if (isSeen) drawDimension(pen, right + 12, [large, rest - dz0 * k], d2, pen.series(4), 1)
      if (now.dz > 1e-4) {
        pen.segment([inner1, small, inner2, small], pen.series(3), 1, [2, 3])
        drawDimension(pen, inner2 - 12, [large, small], `Δz = ${inCentimetres(now.dz)}`, pen.series(3), -1)
      }
      drawSceneTitle(
        pen,
        'Pascal: P₁ = P₂ + ρgΔz',
        `Ventaja A₂/A₁ = ${formatDecimal(now.ventaja, 4)} · ${liquid.name}`,
      )
      const liberties = [now.d1 > 0 && !isSeen && `${d2} no se ve`, w1 > D1 * k && 'D₁ ensanchado'].filter(
        Boolean,
      )
      if (liberties.length)
        pen.text(`No a escala: ${liberties.join(' · ')}`, 12, 52, {
          size: 10.5,
          color: pen.series(4),
          max: W - 24,
          minor: true,
        })
    },
    plot() {
      const [low, high] = [now.F1sinDesnivel, pushed(limit).F1]
      const margin = 0.12 * (high - low)
      return {
        axes: ['d₁ (cm)', 'F₁ (N)'],
        bounds: [-0.06 * limit, 1.03 * limit, low - 2.5 * margin, high + margin],
        curves: [{ points: graphOf((cm) => pushed(cm).F1, 0, limit) }],
        levels: [{ y: low, name: 'sin desnivel: Mg·A₁/A₂' }],
        point: [settings.d1, now.F1],
        onDrag: pushTo,
      }
    },
    report: () => reportOf(now),
  }
}

const reportOf = (now: ReturnType<typeof solvePascalPress>): Report => ({
  formulas: ['F_1 = A_1\\left(\\frac{Mg}{A_2} + \\rho g\\,\\Delta z\\right)', 'A_1 d_1 = A_2 d_2'],
  headline: `F₁ = ${inNewtons(now.F1)}`,
  tables: [
    [
      ['Magnitud', 'Valor'],
      ['Ventaja mecánica A₂/A₁', formatDecimal(now.ventaja, 4)],
      ['Peso de la carga F₂ = Mg', inNewtons(now.F2, 5)],
      ['F₁ sin desnivel (Pascal puro)', inNewtons(now.F1sinDesnivel)],
      ['Presión bajo el émbolo pequeño (manométrica)', inKilopascals(now.P1)],
      ['El grande sube d₂ = d₁·A₁/A₂', inCentimetres(now.d2)],
      ['Trabajo de entrada ∫F₁·dx', formatMeasure(now.W1, 'J')],
      ['Trabajo sobre la carga Mg·d₂', formatMeasure(now.W2, 'J')],
      ['Energía para subir el líquido', formatMeasure(now.Wliquido, 'J')],
    ],
  ],
  notes: [
    'La prensa multiplica la fuerza, no la energía: el émbolo pequeño recorre mucho para que el grande suba poco. F₁ es la fuerza de equilibrio; con un poco más, la carga sube.',
  ],
})

/** Gives the y of its roof. */
function drawCarLoad(pen: Pen, x: number, ground: number, length: number): number {
  const [height, wheel] = [0.2 * length, 0.1 * length]
  const top = ground - wheel - height
  const along = (part: number) => x + (part - 0.5) * length
  const [roof, lintel] = [top - 0.85 * height, top - 0.68 * height]
  pen.shape(
    polyline(along(0.2), top + 1, along(0.33), roof, along(0.69), roof, along(0.82), top + 1),
    pen.series(2, 0.88),
  )
  pen.shape(polyline(along(0.27), top, along(0.36), lintel, along(0.49), lintel, along(0.49), top), '#d7ecff')
  pen.shape(polyline(along(0.52), top, along(0.52), lintel, along(0.66), lintel, along(0.75), top), '#d7ecff')
  pen.shadowed(() => pen.box([along(0), top, length, height], pen.series(2), 0.45 * height))
  for (const part of [0.22, 0.78]) {
    pen.disc(along(part), top + height, wheel, '#1f2430', pen.ink(0.4))
    pen.disc(along(part), top + height, wheel / 2, '#b4bbc8')
  }
  return roof
}
