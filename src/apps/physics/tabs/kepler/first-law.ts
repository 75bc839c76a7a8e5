/*
 * Draws the ellipse with its axes, foci and thread, and writes out the constant sum of distances
 * and the polar equation. The geometry and the table are fixed when the law is built, so new
 * values of a or e need a new law, while the gardener's construction is looked up at each drawing.
 * Drawing and reading both start from the orbit's state at the given time and share nothing that
 * changes between them.
 */
import { orbitArc, orbitPolyline, orbitRadiusAt } from '../../../../domain/physics/mechanics/orbit.ts'
import { tgNote, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { alignedLatex, formatMeasure, measureLatex as num } from '../../kit/format.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { setText } from '../../kit/readouts.ts'
import { ellipseOf } from './ellipse.ts'
import { createFormula, type Law } from './law.ts'
import { type Settings, formatOrbitNumber as show } from './settings.ts'
import { NIGHT } from './sky.ts'

/** The orbit is an ellipse: the distances to its two foci add up to 2a. */
export function firstLaw(settings: Settings, app: AppContext): Law {
  const ellipse = ellipseOf(settings)
  const { a, e, b, q, Q } = ellipse
  // With the Sun at the origin the centre is at -c and the empty focus at -2c. For a = 1 and e =
  // 0.5 they are at -0.5 and -1.
  const c = a * e
  const outline = orbitPolyline(a, e)
  const emptyFocus: Point = [-2 * c, 0]
  // Measured from the coordinates, not taken as 2a - r, so the sum on show really tests the law.
  // With a = 1 and e = 0.5, the perihelion [0.5, 0] gives 0.5 + 1.5 = 2.
  const toEmptyFocus = ([x, y]: Point) => Math.hypot(x + 2 * c, y)
  const [sum, formula] = [h('p.tg-big.ph-live'), createFormula(app)]
  const length = (value: number) => formatMeasure(value, 'UA')
  // None of these values depends on time, so the table is filled once and `read` leaves it alone.
  const table = tgTable(
    ['Elemento', 'Valor'],
    [
      ['Semieje mayor a', length(a)],
      ['Semieje menor b = a√(1 − e²)', length(b)],
      ['Distancia focal c = ae', length(c)],
      ['Excentricidad e = c/a', show(e)],
      ['Foco vacío F₂', `(${show(-2 * c)}, 0) UA`],
      ['Perihelio q = a(1 − e)', length(q)],
      ['Afelio Q = a(1 + e)', length(Q)],
      ['Semilado recto p = a(1 − e²)', length(a * (1 - e * e))],
    ],
  )
  table.classList.add('ph-readouts')

  function drawAxes(sheet: Sheet) {
    const { ctx, vp } = sheet
    const centre: Point = [-c, 0]
    // The dashed halves run to the aphelion and to the bottom of the ellipse. The other two
    // halves, which carry the names a and b, are drawn solid below.
    for (const end of [
      [-Q, 0],
      [-c, -b],
    ] as const) {
      drawSegment(ctx, toScreen(vp, centre), toScreen(vp, end), withAlpha(NIGHT.axis, 0.5), 1, [5, 5])
    }
    drawPath(ctx, vp, [[q, 0], centre, [-c, b]], { stroke: NIGHT.axis, width: 1.5 })
    drawDot(ctx, vp, centre, NIGHT.axis, 2.5)
    ctx.beginPath()
    // An open ring, since nothing is there. When e = 0 it falls on the Sun's own place.
    ctx.arc(...toScreen(vp, emptyFocus), 5, 0, 2 * Math.PI)
    strokePath(ctx, NIGHT.r2, 1.5)
    const at = (x: number, y: number) => toScreen(vp, [x, y])
    const color = NIGHT.axis
    drawName(sheet, { text: 'F₂', at: at(...emptyFocus), gap: 8, color: NIGHT.r2 })
    // Names of lines that stand still make way for the threads, along those lines.
    const [along, look] = [[1 / 2, 3 / 4, 1 / 4], { color, steady: 3 }]
    // Three places to choose from, at a half, three quarters and a quarter of the way from the
    // centre to the perihelion.
    drawName(sheet, { ...look, text: 'a', at: along.map((part) => at(part * a - c, 0)), side: [0, -1] })
    drawName(sheet, { ...look, text: 'b', at: along.map((part) => at(-c, part * b)), side: [-1, 0] })
    // In a nearly round orbit the segment c is too short to carry a name.
    if (e > 0.05) drawName(sheet, { text: 'c = ae', short: 'c', at: at(-c / 2, 0), side: [0, 1], color })
  }

  /** The gardener's thread, from each focus to the body. */
  function drawThread(sheet: Sheet, pos: Point, r: number, isMoving: boolean) {
    const halves = [
      { name: 'r₁', focus: [0, 0] as Point, size: r, color: NIGHT.r1 },
      { name: 'r₂', focus: emptyFocus, size: toEmptyFocus(pos), color: NIGHT.r2 },
    ]
    for (const { name, focus, size, color } of halves) {
      drawPath(sheet.ctx, sheet.vp, [focus, pos], { stroke: color })
      // Both foci have y = 0, so the middle of the thread is at half the height of the body.
      const at = toScreen(sheet.vp, [(focus[0] + pos[0]) / 2, pos[1] / 2])
      // On the outer side of its thread, with which it turns.
      const turn = (focus === emptyFocus ? 1 : -1) * (pos[1] < 0 ? -1 : 1)
      // A perpendicular to the thread in screen directions, where y points down. The sign differs
      // between the two foci and flips below the axis: with P straight above the Sun, r₁ is named
      // to the right, and it stays on the right with P straight below.
      const side = [-turn * pos[1], turn * (focus[0] - pos[0])] as const
      // The length would change at each frame, so it is written only while the body stands still.
      drawName(sheet, { text: isMoving ? name : `${name} = ${show(size)}`, short: name, at, side, color })
    }
  }

  return {
    bounds: ellipse.bounds,
    pace: ellipse.pace,
    draw(sheet, time, width, isMoving) {
      const { ctx, vp } = sheet
      const state = ellipse.stateAt(time)
      if (settings.build) {
        // From very near, the dashes of a whole orbit would be millions.
        const dash = a * vp.sx < 3000 ? [4, 5] : undefined
        drawPath(ctx, vp, outline, { stroke: withAlpha(NIGHT.orbit, 0.4), width: 1.2, dash })
        // The solid line runs from the perihelion, E = 0, to the body, over the faint whole orbit,
        // as if a pencil were tracing it.
        drawPath(ctx, vp, orbitArc(a, e, 0, state.E, 180), { stroke: NIGHT.orbit, width })
      } else drawPath(ctx, vp, outline, { stroke: NIGHT.orbit, width: 0.8 * width })
      drawName(sheet, { text: 'P', at: toScreen(vp, state.pos), gap: 12, color: NIGHT.ink })
      drawAxes(sheet)
      if (settings.build) drawThread(sheet, state.pos, state.r, isMoving)
      ellipse.drawApsides(sheet, 'perihelio', 'afelio')
      // The body goes last, so that the threads and the axes end beneath it.
      ellipse.drawBody(sheet, state)
    },
    results: [sum, formula.el, table, tgNote(NOTE)],
    read(time) {
      const { pos, r, theta } = ellipse.stateAt(time)
      const r2 = toEmptyFocus(pos)
      setText(sum, `r₁ + r₂ = ${show(r)} + ${show(r2)} = ${length(r + r2)} = 2a`)
      // The same r by another road, from the angle at the Sun. With a = 1, e = 0.5 and θ = 0° it
      // is 0.75 / 1.5 = 0.5, the perihelion distance; θ goes in as radians and is shown in
      // degrees.
      formula.set(
        alignedLatex(
          'r &= \\frac{a(1-e^2)}{1+e\\cos\\theta}',
          `&= \\frac{${num(a)}\\,(1-${num(e)}^2)}{1+${num(e)}\\cos ${num((theta * 180) / Math.PI, '°')}}`,
          `&= ${num(orbitRadiusAt(a, e, theta))}\\ \\text{UA}`,
        ),
      )
    },
  }
}

const NOTE =
  '1.ª ley: cada planeta recorre una elipse con el Sol en uno de sus focos; el otro foco está vacío. En cualquier punto P, la suma de las distancias a los focos es la misma, 2a: así se dibuja con un hilo y dos clavos (arrastra P). Con e = 0 la elipse es una circunferencia.'
