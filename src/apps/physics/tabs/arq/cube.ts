/*
 * Builds the two experiments with a cube in a tank of finite width: one let go and stepped through
 * time, one held by a dynamometer at a chosen depth. Both turn the settings, which are in
 * centimetres, into a tank in SI units, ask the flotation functions for heights and forces, and
 * hand the result to the same scene painter, a graph and a report. The free cube carries its
 * motion in a closure and copies its height back to the settings at each step. The hanging cube
 * has no motion: its readings are worked out once, when the experiment is built.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  type Buoyancy,
  CubeMaterials,
  type CubeTank,
  cubeStateAt,
  dynamometerReading,
  flotationEquilibrium,
  stepFloatingCube,
  tankHeight,
} from '../../../../domain/physics/fluids/flotation.ts'
import { HydroLiquids } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { drawDot } from '../../../../kit/plot/tool-plane.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatMeasure, formatReadings } from '../../kit/format.ts'
import { toScreen } from '../../kit/painters/lines.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { polyline } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inCentimetres, inNewtons } from '../../kit/stage/readings.ts'
import { FIELDS, type Move, type Settings } from './settings.ts'
import { drawFlotationScene } from './tank.ts'

/** A cube let go in the tank. Where motion is unwanted, it is at its equilibrium as soon as it is let go. */
export function floatingCube(settings: Settings, move: Move, withoutMotion: boolean): Experiment {
  // From here on lengths are in metres, while the settings and the graph's horizontal axis are in
  // centimetres, hence the factors of 100 below.
  const tank = tankOf(settings)
  const { a, H0 } = tank
  const rest = flotationEquilibrium(tank)
  const { label, note } = STATES[rest.estado]
  const headline =
    rest.estado === 'flota' ? `${label}: ${formatMeasure(100 * rest.frac, '%', 3)} sumergido` : label
  // A null height means equilibrium, so the cube then starts at rest.y. A saved height is capped
  // at the rim, since the tank may have become lower after it was stored. The speed is not in the
  // settings, so a rebuilt experiment starts from v = 0.
  let motion = { y: Math.min(settings.y ?? rest.y, tankHeight(tank)), v: 0 }
  // Set by step alone, so the report's note about the moving cube cannot appear before a first
  // step.
  let isMoving = false
  const now = () => cubeStateAt(tank, motion.y)
  // Takes metres and holds the bottom between the floor and the rim. It changes the settings and
  // not motion, so the new height takes effect through an experiment built from those settings.
  const putAt = (y: number) => move({ y: clamp(y, 0, tankHeight(tank)) })
  function release() {
    // With equal densities a fully covered cube balances at any depth, so it may stay where it was
    // left; if it still pokes out, it has to go to its equilibrium. The comparison is exact and
    // counts on s being equal to a for a covered cube.
    const staysPut = rest.estado === 'indiferente' && cubeStateAt(tank, settings.y ?? rest.y).s === a
    if (withoutMotion && !staysPut) move({ y: null })
  }

  return {
    evolves: true,
    // One unit of up is 5 mm. Zero gives false and moves nothing.
    nudge: (up) => up !== 0 && putAt(motion.y + 0.005 * up),
    step(dt) {
      motion = stepFloatingCube(tank, motion, dt)
      // Keeps the settings level with the motion, so that an experiment rebuilt midway starts from
      // the current height, and release judges the height that is on screen.
      settings.y = motion.y
      const { W, E } = now()
      // Speed alone would not do: a bobbing cube has v = 0 for an instant at each turning point,
      // where the forces still differ. On the floor that difference is ignored, because the floor
      // makes up for it. The force threshold is a thousandth of the weight.
      isMoving = Math.abs(motion.v) >= 1e-4 || (motion.y > 0 && Math.abs(E - W) > 1e-3 * W)
    },
    paint(pen, hand) {
      const state = now()
      // The floor pushes only when the bottom touches it, give or take a nanometre, and never
      // pulls: with W = 10 N and E = 6 N it gives N = 4 N, and with E above W it gives 0.
      const N = state.y <= 1e-9 ? Math.max(0, state.W - state.E) : 0
      const scene = { ...tank, ...state, ...lookOf(settings), N, title: headline, putAt, release }
      drawFlotationScene(pen, hand, scene)
    },
    live() {
      const { y, s, E, W } = now()
      return formatReadings(
        `y = ${inCentimetres(y)}`,
        `sumergido ${percent(s / a)}`,
        `E = ${inNewtons(E)}`,
        `W = ${inNewtons(W)}`,
      )
    },
    plot() {
      // In cm. For a = 0.1 m and H0 = 0.18 m it is 100 · max(0.23, 0.12) = 23. The second term
      // takes over when the water is shallower than 0.7 edges, so that the axis still spans more
      // than the cube's height.
      const reach = 100 * Math.max(H0 + 0.5 * a, 1.2 * a)
      return {
        axes: ['y del fondo (cm)', 'fuerza (N)'],
        bounds: [-0.06 * reach, 1.04 * reach, ...forceRange(tank)],
        curves: [
          { points: polyline(0, rest.W, reach, rest.W), tone: 'plot-2', name: 'peso W', along: 1 },
          {
            points: graphOf((cm) => cubeStateAt(tank, cm / 100).E, 0, reach),
            tone: 'plot-1',
            name: 'empuje E',
          },
        ],
        draw({ ctx, vp, colors }) {
          // The dot marks where the two curves cross, which is a single equilibrium point only for
          // a floating cube.
          if (rest.estado !== 'flota') return []
          drawDot(ctx, vp, [100 * rest.y, rest.E], colors.good, 4.5)
          const [x, y] = toScreen(vp, [100 * rest.y, rest.E])
          return [{ text: 'equilibrio', at: [x + 10, y - 9], color: colors.good }]
        },
        point: [100 * motion.y, now().E],
        // Only the horizontal coordinate of the drag counts: the point is bound to the buoyancy
        // curve.
        onDrag: (cm) => putAt(cm / 100),
        onDragEnd: release,
      }
    },
    // The tables describe the equilibrium, whatever the cube is doing now; the current buoyancy
    // appears only in the last note.
    report: () => ({
      formulas: [
        'E = \\rho_f\\,g\\,V_{\\text{sum}}',
        '\\frac{V_{\\text{sum}}}{V} = \\frac{\\rho_c}{\\rho_f}\\ \\ (\\text{si flota})',
      ],
      headline,
      tables: [
        [
          ['En el equilibrio', 'Valor'],
          ['Peso W = ρ_c·g·a³', inNewtons(rest.W)],
          ['Empuje E', inNewtons(rest.E)],
          ['Normal del fondo N', inNewtons(rest.N)],
          ['Parte sumergida', `${inCentimetres(rest.s)} de ${inCentimetres(a)}`],
          ['Nivel del agua', levelText(rest.H, H0)],
          ['ρ_c / ρ_f', formatDecimal(tank.rhoc / tank.rhof, 4)],
        ],
      ],
      notes: [
        note,
        isMoving &&
          `Ahora: E = ${inNewtons(now().E)} frente a W = ${inNewtons(rest.W)}; el cubo se mueve hacia su equilibrio.`,
      ],
    }),
  }
}

/** A cube lowered into the tank on a dynamometer. */
export function hangingCube(settings: Settings, move: Move): Experiment {
  const tank = tankOf(settings)
  const { a, H0 } = tank
  const readAt = (cm: number) => dynamometerReading(tank, cm / 100)
  // Read once for the d of this moment, so a change of d needs a new experiment.
  const now = readAt(settings.d)
  const lowerTo = (cm: number) => move({ d: snapTo(FIELDS.d, cm) })
  return {
    // d grows downwards, so going up subtracts from it, half a centimetre for each unit.
    nudge: (up) => up !== 0 && lowerTo(settings.d - 0.5 * up),
    paint: (pen, hand) =>
      drawFlotationScene(pen, hand, {
        ...tank,
        ...now,
        ...lookOf(settings),
        N: 0,
        hanging: now,
        title: 'Peso aparente: T = W − E',
        // d is counted from the initial level H0, not from the raised one: a bottom dragged to y =
        // 0.15 m with H0 = 0.18 m gives d = 3 cm.
        putAt: (y) => lowerTo(100 * (H0 - y)),
      }),
    // The edge a is in metres here, so −50a is minus half an edge in cm: −5 for a cube of 10 cm.
    // The curves start there, and the axis a little earlier, at −6.
    plot: () => ({
      axes: ['bajado d (cm)', 'fuerza (N)'],
      bounds: [-60 * a, settings.H0 + 2, ...forceRange(tank)],
      curves: [
        {
          points: graphOf((cm) => readAt(cm).E, -50 * a, settings.H0),
          tone: 'plot-1',
          name: 'empuje E',
          along: 0.95,
        },
        {
          points: graphOf((cm) => readAt(cm).T, -50 * a, settings.H0),
          tone: 'bad',
          name: 'dinamómetro T = W − E',
          along: 0.95,
        },
      ],
      point: [settings.d, now.T],
      onDrag: lowerTo,
    }),
    report: () => ({
      formulas: ['T = W - E = \\rho_c g V - \\rho_f g V_{\\text{sum}}'],
      headline: now.flojo ? 'Hilo flojo: el cubo flota' : `T = ${inNewtons(now.T)}`,
      tables: [
        [
          ['Magnitud', 'Valor'],
          ['Peso W (lo que marca en el aire)', inNewtons(now.W)],
          ['Empuje E', inNewtons(now.E)],
          ['Peso aparente T = W − E', now.flojo ? '0 (flota)' : inNewtons(now.T)],
          ['Parte sumergida', `${inCentimetres(now.s)} (${percent(now.s / a)})`],
          ['Nivel del agua H', levelText(now.H, H0)],
        ],
      ],
      notes: [
        'El empuje crece mientras el cubo entra y después ya no cambia, esté a la profundidad que esté. En un tanque finito el nivel sube: bajar el cubo 1 cm lo sumerge algo más de 1 cm.',
      ],
    }),
  }
}

/** Where the cube's bottom is when its top is level with the rim. */
export const dropHeight = (settings: Settings) => tankHeight(tankOf(settings)) - settings.a / 100

function tankOf({ a, Lt, H0, mat, liq }: Settings): CubeTank {
  return {
    a: a / 100,
    L: Lt / 100,
    H0: H0 / 100,
    rhoc: rowById(CubeMaterials, mat).rho,
    rhof: rowById(HydroLiquids, liq).rho,
  }
}

function lookOf({ mat, liq }: Settings) {
  const [cube, liquid] = [rowById(CubeMaterials, mat), rowById(HydroLiquids, liq)]
  return {
    mat,
    liq,
    sub: `${cube.name} (${formatDecimal(cube.rho, 5)} kg/m³) en ${liquid.name.toLowerCase()} (${formatDecimal(liquid.rho, 5)} kg/m³)`,
  }
}

/**
 * Depends on the tank and not on the cube's position, so the force axis holds still while the cube
 * moves. If the larger force is 10 N, it runs from −0.9 to 12.5, which leaves room below zero and
 * above the curves.
 */
function forceRange(tank: CubeTank): [number, number] {
  const { W, E } = cubeStateAt(tank, -Infinity)
  return [-0.09 * Math.max(W, E), 1.25 * Math.max(W, E)]
}

const percent = (part: number) => `${Math.round(100 * part)} %`
const levelText = (H: number, H0: number) => `${inCentimetres(H, 4)} (sube ${inCentimetres(H - H0)})`

/**
 * Keyed by the state that flotationEquilibrium returns; the Record type makes a state without a
 * text a compile error.
 */
const STATES: Record<Buoyancy, { label: string; note: string }> = {
  flota: {
    label: 'Flota',
    note: 'La fracción sumergida es ρ_c/ρ_f: por eso del hielo solo asoma un 10 % sobre el agua de mar.',
  },
  apoyado: {
    label: 'Apoyado en el fondo',
    note: 'Flotaría, pero hay poco líquido: el fondo pone lo que falta, N = W − E. Añade líquido y flotará.',
  },
  hunde: {
    label: 'Se hunde',
    note: 'Es más denso que el líquido: el empuje no alcanza y queda en el fondo, que pone N = W − E.',
  },
  indiferente: {
    label: 'Equilibrio indiferente',
    note: 'Tiene la misma densidad que el líquido: una vez sumergido se queda donde lo dejes.',
  },
}
