/*
 * Turns the settings of a pipe into a solved ideal flow and presents it as a scene with handles, a
 * graph and a report. The settings are converted to SI units once, and the solved pipe then feeds
 * the painting, the plot, the warnings and the table. Dragging a handle does not alter the solved
 * pipe: it sends new nodes through `move`, and the experiment has to be built again from them. The
 * moving particles belong to the caller and are handed to the flow.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { type Fluid, PipeFluids, solveBernoulliPipe } from '../../../../domain/physics/fluids/fluid-flow.ts'
import { P_ATM } from '../../../../domain/physics/fluids/hydrostatics.ts'
import { G_STANDARD } from '../../../../domain/physics/gravity.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawGauge, drawMetal, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { polyline } from '../../kit/stage/pen.ts'
import { graphOf, type Plot } from '../../kit/stage/point-graph.ts'
import { inCentimetres, inKilopascals } from '../../kit/stage/readings.ts'
import { createFlow, layoutPipe, type Particle, type Pipe } from './flow.ts'
import { type Move, NODE, type Settings } from './settings.ts'

/** A pipe whose points are dragged; `release` is called when one is let go. */
export function shapedPipe(
  settings: Settings,
  particles: Particle[],
  move: Move,
  release: () => void,
): Experiment {
  // Q stays in L/s here for the texts; the solver gets it divided by 1000, in m³/s.
  const { nodes, Q } = settings
  const fluid = rowById(PipeFluids, settings.fluido)
  // The points are spread evenly over the length: five of them lie at 0, 2.5, 5, 7.5 and 10 m. At
  // least two are needed, since a single one would divide 0 by 0; the settings schema demands that
  // minimum. Radii go from cm to m and P1 from kPa to Pa.
  const pipe = solveBernoulliPipe({
    nodes: nodes.map(({ r, z }, at) => ({ x: (PIPE_LENGTH * at) / (nodes.length - 1), r: r / 100, z })),
    Q: Q / 1000,
    rho: fluid.rho,
    P1: 1000 * settings.P1,
    pv: fluid.pv,
  })
  const flow = createFlow(pipe, fluid, particles)
  // Builds a new list with one node replaced and leaves the current nodes untouched. The value is
  // snapped to the field's own rule, as a pointer gives arbitrary decimals.
  const reshape = (at: number, key: 'r' | 'z', value: number) =>
    move({
      nodes: nodes.map((node, index) => (index === at ? { ...node, [key]: snapTo(NODE[key], value) } : node)),
    })

  return {
    step: flow.step,
    live: flow.live,
    paint(pen, hand) {
      const { colors } = pen
      // The flow, the gauges and the handles share this one layout, so they stay aligned with each
      // other.
      const layout = hand.steady(layoutPipe(pen, pipe.nodes, 122, pen.H - 46))
      const { X, Y, kr, kz } = layout
      flow.paint(pen, layout)
      // Runs after the flow is painted, so gauges, tags and handles lie over the pipe.
      for (const [at, node] of pipe.nodes.entries()) {
        const [x, y, radius] = [X(node.x), Y(node.z), node.r * kr]
        const top = y - radius
        drawMetal(pen, [x - 2.5, top - 22, 5, 19], 0)
        // Full scale is 400 kPa absolute: 200 kPa reads 0.5, and the red mark at 0.75 stands for
        // 300 kPa.
        drawGauge(pen, [x, top - 35], 16, { reading: node.P / 400_000, red: 0.75, ticks: 16, majorEvery: 2 })
        // A ring one pixel wider than the gauge marks a point whose pressure has failed; its tag
        // then shows a word in place of a number.
        if (node.cav) pen.disc(x, top - 35, 17, null, colors.bad, 2.4)
        pen.tag(node.cav ? failureOf(fluid) : inKilopascals(node.P, 3), x, top - 64, {
          color: node.cav ? colors.bad : colors.ink,
          align: 'center',
        })
        flow.tagSpeed(pen, node.v, x, y + radius + 20)

        // Registers a 30 px square as a handle, with an id such as `r2` that stays the same from
        // one frame to the next. `value` turns the pointer's rise in pixels into the unit of the
        // setting, and the result of the offer decides whether the handle is drawn highlighted.
        const offer = (key: 'r' | 'z', handleY: number, value: (rise: number) => number) =>
          hand.offer({
            id: key + at,
            zone: [x - 15, handleY - 15, 30, 30],
            drag: (rise) => reshape(at, key, value(rise)),
            release,
          })
        // The radius is drawn at kr pixels per metre, and the factor 100 returns it to cm. With kr
        // = 200, a 6 cm radius is 12 px; a rise of 4 px gives 16 / 200 m, which is 8 cm.
        const onCircle = offer('r', top, (rise) => (100 * (radius + rise)) / kr)
        // The rise is added to the height the node was solved with, at kz pixels per metre; the
        // result is already in metres, as the setting is.
        const onRhombus = offer('z', y, (rise) => node.z + rise / kz)
        const size = onRhombus ? 7.5 : 6
        pen.disc(x, top, onCircle ? 6.5 : 5, onCircle ? colors.accent : colors.bg, colors.accent, 2)
        const rhombus = polyline(x - size, y, x, y - size, x + size, y, x, y + size)
        pen.shape(rhombus, onRhombus ? colors.accent : colors.bg, colors.accent, 2)
      }
      drawSceneTitle(
        pen,
        'Tubería: P + ½ρv² + ρgz = constante',
        `${fluid.name} · Q = ${formatMeasure(Q, 'L/s')} · presión absoluta`,
      )
    },
    plot: () => plotOf(pipe, fluid, settings.grafT),
    // A single failed point removes the pressures from the headline, while the table keeps its
    // rows and replaces only the three pressures of that point.
    report: () => ({
      headline: [
        `v = ${along(pipe.nodes, ({ v }) => formatDecimal(v, 3), 'm/s')}`,
        !pipe.nodes.some(({ cav }) => cav) &&
          `P = ${along(pipe.nodes, ({ P }) => formatDecimal(P / 1000), 'kPa')}`,
      ],
      formulas: [
        'A_1v_1 = A_2v_2 = Q',
        '\\begin{aligned}&P_1 + \\tfrac12\\rho v_1^2 + \\rho g z_1\\\\ ={}&P_2 + \\tfrac12\\rho v_2^2 + \\rho g z_2\\end{aligned}',
      ],
      warnings: [alertOf(pipe, fluid, Q)],
      tables: [
        [
          ['Punto', 'r', 'z', 'v', 'P absoluta', 'P manométrica', 'P₀ (Pitot)'],
          ...pipe.nodes.map(({ r, z, v, P, Pman, P0, cav }, at) => [
            String(at + 1),
            inCentimetres(r),
            formatMeasure(z, 'm'),
            formatMeasure(v, 'm/s', 3),
            ...(cav
              ? [failureOf(fluid), '—', '—']
              : [P, Pman, P0].map((pressure) => inKilopascals(pressure))),
          ]),
        ],
      ],
      notes: [
        flow.compressibility,
        `Energía por unidad de volumen H = P + ½ρv² + ρgz = ${inKilopascals(pipe.H)} en todos los puntos (fluido ideal: sin rozamiento). Donde el tubo se estrecha la rapidez sube (continuidad) y la presión baja; al subir, la presión también baja (ρgz). P₀ = P + ½ρv² es lo que marca la boca de un tubo de Pitot.`,
      ],
    }),
  }
}

/**
 * In metres. The spacing of the points and the range of the graphs both depend on it.
 */
const PIPE_LENGTH = 10

/** What a quantity is at each point, or once where it is the same at all. */
export function along<Node>(nodes: readonly Node[], read: (node: Node) => string, unit: string): string {
  // The comparison is between formatted texts, not numbers, so values that round alike count as
  // equal. Radii of 5, 5, 5 give a single 5 followed by the unit, while 6, 4, 6 are listed in
  // full. The list must not be empty.
  const values = nodes.map(read)
  return `${new Set(values).size > 1 ? values.join('; ') : values[0]} ${unit}`
}

/**
 * A gas cannot boil, so the same failure is named differently for it.
 */
const failureOf = (fluid: Fluid) => (fluid.gas ? 'imposible' : 'cavita')

/**
 * The impossible case is tested first because it is the graver one and its text replaces the
 * cavitation warning. Without either problem the result is false, not an empty text.
 */
function alertOf(pipe: Pipe, fluid: Fluid, Q: number): string | false {
  const [where, lowest] = [`x = ${formatMeasure(pipe.xPmin, 'm', 3)}`, inKilopascals(pipe.Pmin)]
  if (pipe.imposible) {
    const reason = fluid.gas
      ? 'Un gas no puede tener presión negativa: se expande mucho antes'
      : 'Un líquido no aguanta tracción: cavita mucho antes'
    return `Imposible: en ${where} Bernoulli pediría P = ${lowest} (≤ 0). ${reason} y el caudal real no llega a ${formatMeasure(Q, 'L/s')}. Sube la presión de entrada, ensancha la garganta o baja el caudal.`
  }
  return (
    pipe.cavita &&
    `Cavitación: la presión mínima, ${lowest} en ${where}, es menor que la presión de vapor del ${fluid.name.toLowerCase()} (${inKilopascals(fluid.pv)}): el líquido hierve en frío, se forman burbujas que al colapsar erosionan la tubería.`
  )
}

/**
 * Samples the solved pipe between its points as well, so a graph follows the tapers and not just
 * the nodes. Bounds are worked out afterwards from whatever the chosen graph contains.
 */
function plotOf(pipe: Pipe, fluid: Fluid, quantity: Settings['grafT']): Plot {
  // Hides the exported `along` within this function: this one yields curve points, not text.
  const along = (f: (point: ReturnType<typeof pipe.at>) => number) =>
    graphOf((x) => f(pipe.at(x)), 0, PIPE_LENGTH)
  // Height of liquid that matches the pressure above atmospheric. For 200 kPa and a density of
  // 1000 kg/m³ it is about 10 m; below atmospheric pressure it is negative.
  const head = (P: number) => (P - P_ATM) / (fluid.rho * G_STANDARD)
  const vapour = { y: fluid.pv / 1000, name: 'presión de vapor: cavitación', tone: 'bad' } as const
  // Functions rather than finished plots, so that only the chosen quantity is sampled.
  const plots: Record<Settings['grafT'], () => Omit<Plot, 'bounds'>> = {
    velocidad: () => ({
      axes: ['x (m)', 'v (m/s)'],
      curves: [{ points: along(({ v }) => v), tone: 'plot-4' }],
    }),
    presion: () => ({
      axes: ['x (m)', 'P (kPa)'],
      curves: [{ points: along(({ P }) => P / 1000) }],
      levels: [{ y: P_ATM / 1000, name: 'P atm' }, ...(fluid.gas ? [] : [vapour])],
    }),
    // The three curves share one axis in metres. H is a single number for the whole pipe, so the
    // energy line is flat, and its gap above the piezometric line is the velocity head v²/2g.
    alturas: () => ({
      axes: ['x (m)', 'altura (m)'],
      curves: [
        {
          points: along(() => head(pipe.H)),
          tone: 'plot-2',
          dash: [7, 5],
          name: 'línea de energía',
          along: 0.98,
        },
        { points: along(({ z, P }) => z + head(P)), tone: 'plot-1', name: 'piezométrica', along: 0.5 },
        { points: along(({ z }) => z), tone: 'muted', name: 'eje del tubo z' },
      ],
    }),
  }
  const plot = plots[quantity]()
  // The reference levels count too, or the atmospheric or vapour line could fall outside the view.
  const values = [
    ...plot.curves.flatMap(({ points }) => points.map(([, y]) => y)),
    ...(plot.levels ?? []).map(({ y }) => y),
  ]
  // Zero is kept within the range in both directions, so negative pressures or heights extend the
  // graph downwards.
  const [low, high] = [Math.min(0, ...values), Math.max(0, ...values)]
  // Values that are all zero, such as the speed at Q = 0, would give no height at all, so the
  // range becomes 1. For pressures from 0 to 200 kPa the bounds are −20 and 232.
  const range = high - low || 1
  return {
    ...plot,
    bounds: [-0.06 * PIPE_LENGTH, 1.04 * PIPE_LENGTH, low - 0.1 * range, high + 0.16 * range],
  }
}
