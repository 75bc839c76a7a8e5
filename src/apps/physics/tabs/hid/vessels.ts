/*
 * Builds the experiment of four vessels with equal bottoms, in which pressure depends on depth and
 * not on shape. The settings, in centimetres, become a list of liquid layers in metres. One
 * pressure function and one solution per vessel follow from it, and the painting, graph and report
 * all read these. A drag, a nudge or a move on the graph goes through `probeAt` to `move`, and
 * nothing is stored here between calls.
 */
import { demand } from '../../../../domain/physics/checks.ts'
import {
  HydroLiquids,
  type Liquid,
  P_ATM,
  pressureAtDepth,
  solveVessel,
  VesselShapes,
} from '../../../../domain/physics/fluids/hydrostatics.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { snapTo } from '../../kit/fields.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { drawDimension, drawFloor, drawForceArrow, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { fillLiquid, strokeGlass } from '../../kit/stage/liquids.ts'
import { type Pen, sample, white } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inCentimetres, inKilopascals, inNewtons } from '../../kit/stage/readings.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'

/**
 * `h` is the thickness of the layer in metres. Lists of layers run from the surface down, an order
 * that the painting relies on.
 */
type Layer = Liquid & { h: number }

/** Four vessels of equal bottom, and a probe at one depth in all of them. */
export function vessels(settings: Settings, move: Move): Experiment {
  const [h, depth] = [settings.h / 100, settings.depth / 100]
  const capas = layersOf(settings)
  // With `P0: 0` this is the pressure of the liquid alone. Places that show absolute pressure add
  // `P_ATM` themselves.
  const gauge = (at: number) => pressureAtDepth(capas, at, { P0: 0 })
  // All four share the same layers, height and bottom radius, so only the shape can make their
  // weights differ.
  const solved = VesselShapes.map((shape) => ({
    ...shape,
    ...solveVessel({ forma: shape.id, h, R: RADIUS, capas }),
  }))
  const reading = `P = ${inKilopascals(P_ATM + gauge(depth), 5)} a ${inCentimetres(depth)}`
  // The cap comes after the snapping, so that rounding up cannot leave the probe below the bottom.
  const probeAt = (cm: number) => move({ depth: Math.min(settings.h, snapTo(FIELDS.depth, cm)) })

  return {
    // Up means shallower, hence the minus: one step up from 20 cm asks for 19 cm. A step of 0
    // gives false and moves nothing.
    nudge: (up) => up !== 0 && probeAt(settings.depth - up),
    paint(pen, hand) {
      const { W, colors } = pen
      const bottom = pen.H - 56
      // The square root keeps shallow liquids visible: 0.25 m takes 0.75 of the full height, and
      // from 1 m on it stays at the full height. The division by 1.1 leaves room for the glass,
      // which rises to 1.1 times the liquid.
      const height = ((bottom - 72) / 1.1) * (0.5 + 0.5 * Math.sqrt(Math.min(1, h)))
      const cell = (W - 28) / 4
      // Depth is linear within the drawn height: at a quarter of `h` the line lies a quarter of
      // the way down from the surface. This needs `h` above zero.
      const y = bottom - height * (1 - depth / h)
      const isHovered = hand.offer({
        id: 'probe',
        zone: [0, y - 12, W, 24],
        // Pixels turn back into metres by `h / height`, then into centimetres. With 0.4 m drawn
        // 200 px high, a rise of 50 px makes the probe 10 cm shallower.
        drag: (rise) => probeAt(100 * (depth - (rise * h) / height)),
      })
      drawFloor(pen, bottom + 5)
      pen.tag(reading, 10, Math.max(58, y - 17), { color: colors.accent, size: 11.5 })
      pen.segment([6, y, W - 6, y], colors.accent, isHovered ? 2.2 : 1.5, [6, 4])
      // The last argument of `drawVessel` gives the pressure as a part of that at the bottom: s =
      // 0 means depth `h` and gives 1, while s = 1 is the surface and gives 0.
      for (const [at, vessel] of solved.entries()) {
        const x = 6 + cell * (at + 0.5)
        drawVessel(
          pen,
          { x, bottom, height, R: cell / 3.3 },
          vessel.r,
          capas,
          (s) => gauge(h * (1 - s)) / gauge(h),
        )
        pen.disc(x, y, 5.5, colors.bg, colors.accent, 2)
        pen.disc(x, y, 2, colors.accent)
        const caption = { align: 'center', size: 10.5, max: cell - 4 } as const
        pen.text(vessel.name, x, bottom + 22, caption)
        pen.text(`peso ${inNewtons(vessel.peso, 3)}`, x, bottom + 41, {
          ...caption,
          color: pen.series(4),
          minor: true,
        })
      }
      drawDimension(pen, W - 8, [bottom - height, bottom], `h = ${inCentimetres(h)}`, pen.ink(0.72), -1)
      // The first vessel can speak for all four, since the force on the bottom depends on the
      // layers and the radius they share.
      drawSceneTitle(
        pen,
        'P = Patm + ρ·g·h (no importa la forma)',
        `Fondo de ${inCentimetres(2 * RADIUS)} de diámetro en los cuatro: F = ${inNewtons(solved[0]!.Ffondo)} (sin Patm)`,
      )
    },
    plot() {
      // Takes centimetres, the unit of the horizontal axis and of `settings.depth`, and gives
      // absolute pressure in kPa.
      const kPa = (cm: number) => (P_ATM + gauge(cm / 100)) / 1000
      // An eighth or so of the rise in pressure. If the bottom is 4 kPa above the atmosphere, the
      // axis starts 1.2 kPa below atmospheric pressure and ends 0.48 kPa above that of the bottom.
      const margin = (0.12 * gauge(h)) / 1000
      return {
        axes: ['profundidad (cm)', 'P (kPa)'],
        bounds: [-0.06 * settings.h, 1.03 * settings.h, kPa(0) - 2.5 * margin, kPa(settings.h) + margin],
        curves: [{ points: graphOf(kPa, 0, settings.h) }],
        levels: [{ y: kPa(0), name: 'P atm' }],
        point: [settings.depth, kPa(settings.depth)],
        onDrag: probeAt,
      }
    },
    report: () => ({
      formulas: ['P = P_{\\text{atm}} + \\rho_1 g h_1 + \\rho_2 g h_2 + \\dots'],
      headline: reading,
      tables: [
        [
          ['Recipiente', 'Peso del líquido', 'Fuerza en el fondo'],
          ...solved.map(({ name, peso, Ffondo }) => [name, inNewtons(peso), inNewtons(Ffondo)]),
        ],
        [
          ['Magnitud', 'Valor'],
          ['Presión manométrica en la sonda', inKilopascals(gauge(depth))],
          ['Presión absoluta en el fondo', inKilopascals(P_ATM + gauge(h), 5)],
          ['Presión manométrica en el fondo', inKilopascals(gauge(h))],
        ],
      ],
      notes: [
        `Paradoja hidrostática: fondos iguales, aquí de ${inCentimetres(2 * RADIUS)} de diámetro, soportan la misma fuerza, pese lo que pese el líquido. En el recipiente ancho las paredes inclinadas sostienen parte del líquido; en el estrecho lo empujan hacia abajo.`,
      ],
    }),
  }
}

/**
 * Gives the layers from the top down, with thicknesses that add up to the full height. Two liquids
 * are accepted only if the upper one is strictly less dense.
 */
function layersOf({ liq, sup, h, hSup }: Settings): Layer[] {
  const lower = rowById(HydroLiquids, liq)
  if (sup === 'ninguna') return [{ ...lower, h: h / 100 }]
  const upper = rowById(HydroLiquids, sup)
  const advice = 'Elige como capa de arriba un líquido menos denso.'
  // This check goes first because a liquid paired with itself would also fail the density check,
  // and get a message about being denser than itself.
  demand(upper !== lower, `Los dos son el mismo líquido: no formarían dos capas. ${advice}`)
  const subject = upper.withArticle.replace(/^./, (letter) => letter.toUpperCase())
  demand(
    upper.rho < lower.rho,
    `${subject} es más ${upper.feminine ? 'densa' : 'denso'} que ${lower.withArticle}: no se quedaría encima. ${advice}`,
  )
  // An upper layer thicker than the vessel's filling takes all of it: with `h` 30 and `hSup` 40
  // the layers are 0.3 m and 0 m, not a negative remainder.
  const thickness = Math.min(hSup, h)
  return [
    { ...upper, h: thickness / 100 },
    { ...lower, h: (h - thickness) / 100 },
  ]
}

/** `radius` and `pressure`, a part of that at the bottom, go by the height s: 0 at the bottom, 1 at the surface. */
function drawVessel(
  pen: Pen,
  { x, bottom, height, R }: { x: number; bottom: number; height: number; R: number },
  radius: (s: number) => number,
  layers: Layer[],
  pressure: (s: number) => number,
) {
  // A point on the left (−1) or right (1) wall. `out` moves it that many pixels away from the
  // liquid, sideways and down. Above the surface the radius stays that of s = 1, so the glass goes
  // straight up there.
  const wall = (side: number, s: number, out = 0): Point => [
    x + side * (R * radius(Math.min(1, s)) + out),
    bottom + out - s * height,
  ]
  // Down the left wall and then up the right one, so that the points form one continuous line
  // across the bottom.
  const outline = (top: number, out: number) => [
    ...sample(33, (s) => wall(-1, top * (1 - s), out)),
    ...sample(33, (s) => wall(1, top * s, out)),
  ]
  const total = layers.reduce((sum, { h }) => sum + h, 0)
  // The layers are plain rectangles 4.6 R wide, and the outline gives them the vessel's shape.
  // Each takes its share of the height by thickness, starting from the surface.
  pen.inside(outline(1, 0), () => {
    let top = bottom - height
    for (const { id, h } of layers) {
      fillLiquid(pen, id, [x - 2.3 * R, top, 4.6 * R, (height * h) / total])
      pen.segment([x - 2.3 * R, top, x + 2.3 * R, top], white(0.85), 1.6)
      top += (height * h) / total
    }
  })
  strokeGlass(pen, outline(1.1, 2.5), 5)
  const color = pen.series(1)
  for (const side of [-1, 1]) {
    for (const s of [0.7, 0.38, 0.08]) {
      const [px, py] = wall(side, s, -1)
      // The slope of the wall, from the radii just above and just below s, turns the arrow
      // perpendicular to it. A vertical wall gives 0 and a level arrow; one that widens upwards
      // gives an arrow that points outwards and down.
      const tilt = Math.atan2(R * (radius(s + 0.01) - radius(s - 0.01)), 0.02 * height)
      // With one liquid and R of 36 px or more, the arrow at s = 0.7 is 6 + 20 · 0.3 = 12 px long,
      // and the one at s = 0.08 is 24.4 px. Narrower vessels shrink them in proportion.
      const length = Math.min(1, R / 36) * (6 + 20 * pressure(s))
      drawForceArrow(
        pen,
        [px - side * length * Math.cos(tilt), py - length * Math.sin(tilt)],
        [px, py],
        color,
        1.6,
      )
    }
  }
  // Equal lengths, because the pressure is the same all over a level bottom.
  for (const at of [-0.5, 0, 0.5])
    drawForceArrow(pen, [x + at * R, bottom - Math.min(28, 0.8 * R)], [x + at * R, bottom - 1], color, 1.8)
}

/** Of every bottom, in m. */
const RADIUS = 0.05
