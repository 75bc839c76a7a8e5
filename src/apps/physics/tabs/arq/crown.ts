/*
 * Turns a mass, a gold fraction and a liquid into a painted scene, a graph of density against gold
 * content and a written report. `solveCrown` runs once for each call of `crown`, and the closures
 * returned share its result, so picture, graph and table agree. Whether `measured` exists steers
 * them: without it the crown floats, and the deduced values give way to dashes or are left out. A
 * drag on the graph goes out through `move` as a new `f`; nothing here is changed in place.
 */
import {
  alloyDensity,
  GOLD_DENSITY,
  SILVER_DENSITY,
  solveCrown,
} from '../../../../domain/physics/fluids/flotation.ts'
import { HydroLiquids } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { mixColors } from '../../../../kit/plot/theme-colors.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatMeasure } from '../../kit/format.ts'
import { type Point, toScreen } from '../../kit/painters/lines.ts'
import { drawFloor, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { drawGlassWalls, fillLiquid } from '../../kit/stage/liquids.ts'
import { type Pen, sample } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inNewtons } from '../../kit/stage/readings.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'
import { drawDynamometer } from './tank.ts'

/** A crown of gold and silver, weighed in the air and in a liquid. */
export function crown({ m, f, liq }: Settings, move: Move): Experiment {
  const liquid = rowById(HydroLiquids, liq)
  const { W, T, E, V, Vpura, rho, measured } = solveCrown({ m, f, rhof: liquid.rho })
  const volume = (cubicMetres: number) => formatMeasure(1e6 * cubicMetres, 'cm³')
  const verdict = !measured
    ? `La corona es menos densa que ${liquid.withArticle}: flota y el dinamómetro marca 0. Sin sumergirla entera no se puede deducir su densidad; elige un líquido menos denso.`
    : f === 1
      ? 'Oro puro: la corona desaloja el mínimo volumen posible para su masa.'
      : `Con plata la corona pesa lo mismo en el aire, pero ocupa más (${volume(V)} frente a ${volume(Vpura)}): desaloja más líquido, recibe más empuje y el dinamómetro marca menos.`

  return {
    paint(pen) {
      const width = Math.min(66, 0.17 * pen.W)
      const height = 0.62 * width
      const [inAir, inLiquid, floor] = [0.24 * pen.W, 0.68 * pen.W, pen.H - 30]
      const level = floor - 2.5 * height
      // The drawn crown is `height` tall, so its base hangs 1.7 heights under the surface and 0.8
      // above the bottom: wholly covered, yet touching nothing. The crown in the air hangs level
      // with it.
      const sunk = level + 0.7 * height
      drawFloor(pen, floor + 4)
      const hang = (x: number, reading: number, top: number) => {
        const hook = drawDynamometer(pen, x, 54, reading, W, inNewtons(reading))
        // Without a load the string goes slack: 4 · 14 · t · (1 − t) is 0 at both ends and 14
        // pixels at the middle. Under load the bulge is 0 and the string straight.
        const bulge = reading ? 0 : 14
        pen.line(
          sample(12, (t) => [x + 4 * bulge * t * (1 - t), hook + t * (top - hook)]),
          pen.ink(reading ? 0.8 : 0.4),
          1.3,
        )
        drawCrown(pen, x, top, width, f)
      }
      hang(inAir, W, sunk)
      // Afloat, the covered share of the height is the ratio of the densities, as if the crown
      // were equally wide all the way down: at a ratio of 0.75 a quarter of it stands above the
      // surface.
      const top = measured ? sunk : level - height * (1 - rho / liquid.rho)
      hang(inLiquid, T, top)
      const left = inLiquid - 1.15 * width
      // Comes after the crown, so that the half-transparent liquid tints the part under its
      // surface.
      fillLiquid(pen, liq, [left, level, 2.3 * width, floor - level], { alpha: 0.45, lying: true })
      // Mercury hides what it covers.
      if (liq === 'hg') pen.line(crownOutline(inLiquid, top, width), '#1f2430', 1.2, [4, 3])
      drawGlassWalls(pen, [left, level - 18, 2.3 * width, floor - level + 18])
      pen.text('en el aire', inAir, floor + 17, { align: 'center' })
      pen.text(measured ? 'sumergida' : 'flota', inLiquid, floor + 17, { align: 'center' })
      pen.tag(`E = W − T = ${inNewtons(E, 3)}`, (inAir + inLiquid) / 2, 150, {
        color: pen.series(1),
        align: 'center',
      })
      drawSceneTitle(
        pen,
        'Corona de Hierón: ¿es de oro puro?',
        `${formatMeasure(m, 'kg', 3)} · ${Math.round(100 * f)} % de oro en masa`,
      )
    },
    plot: () => ({
      axes: ['oro (% en masa)', 'ρ (g/cm³)'],
      bounds: [-6, 106, 0.0009 * SILVER_DENSITY, 0.00106 * GOLD_DENSITY],
      curves: [{ points: graphOf((percent) => alloyDensity(percent / 100) / 1000, 0, 100) }],
      levels: measured ? [{ y: measured.rho / 1000, name: 'ρ medida con las dos pesadas' }] : [],
      draw: ({ vp, colors }) => [
        {
          text: 'oro puro',
          at: toScreen(vp, [95, GOLD_DENSITY / 1000]),
          color: colors.muted,
          align: 'right',
        },
      ],
      point: [100 * f, rho / 1000],
      // Only the horizontal place counts: 75 on the axis becomes the fraction 0.75, which is then
      // snapped to the field.
      onDrag: (percent) => move({ f: snapTo(FIELDS.f, percent / 100) }),
    }),
    report: () => ({
      formulas: [
        'V = \\frac{E}{\\rho_f\\,g} = \\frac{W - T}{\\rho_f\\,g}',
        '\\rho = \\rho_f\\,\\frac{W}{W - T}',
      ],
      headline: measured ? `ρ = ${formatMeasure(measured.rho / 1000, 'g/cm³')}` : 'La corona flota',
      tables: [
        [
          ['Magnitud', 'Valor'],
          ['Peso en el aire W', inNewtons(W)],
          ['Peso sumergida T (dinamómetro)', measured ? inNewtons(T) : '0 (flota)'],
          ['Empuje E = W − T', inNewtons(E)],
          ['Volumen V = E/(ρ_f g)', measured ? volume(V) : '—'],
          ['Volumen si fuera de oro puro', volume(Vpura)],
          [
            'Densidad ρ = ρ_f·W/(W − T)',
            measured ? `${formatMeasure(measured.rho, 'kg/m³', 5)} (oro ${GOLD_DENSITY})` : '—',
          ],
          [
            'Oro deducido (aleación oro-plata)',
            measured ? formatMeasure(Math.round(1e4 * measured.f) / 100, '%', 3) : '—',
          ],
        ],
      ],
      notes: [verdict],
    }),
  }
}

function crownOutline(x: number, top: number, width: number): Point[] {
  const [valley, bottom] = [top + 0.32 * width, top + 0.62 * width]
  const heights = [bottom, top, valley, top, valley, top, bottom, bottom]
  // Runs from the lower left over three points and two valleys to the lower right, and back. The
  // first corner is repeated because `pen.line` does not close its path, and the dashed outline
  // would lack its base. Both lists are matched by index and must stay equally long.
  return [-0.44, -0.5, -0.25, 0, 0.25, 0.5, 0.44, -0.44].map((at, i) => [x + at * width, heights[i]!])
}

function drawCrown(pen: Pen, x: number, top: number, width: number, gold: number) {
  // `gold` is a fraction from 0 to 1: 0 gives the silvery pair, 1 the golden one.
  const [light, dark] = [mixColors('#e2e4ea', '#ffde78', gold), mixColors('#7a808a', '#aa780a', gold)]
  const metal = pen.gradient(x - width / 2, 0, x + width / 2, 0, [
    [0, dark],
    [0.25, light],
    [0.4, '#fffdf2'],
    [0.6, light],
    [1, dark],
  ])
  pen.shape(crownOutline(x, top, width), metal, dark)
  for (const [at, gem] of ['#2f6fde', '#d8324a', '#1e9e62'].entries()) {
    pen.disc(x + ((at - 1) * width) / 2, top, 0.05 * width, '#fff6dc', dark)
    // The gems sit in the band between the valleys, at 0.32 of the width, and the base, at 0.62.
    pen.disc(x + (at - 1) * 0.26 * width, top + 0.5 * width, 0.055 * width, gem)
  }
}
