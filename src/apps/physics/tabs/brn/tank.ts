/*
 * Simulates a tank emptying through an orifice and draws it with its jet, a graph against time and
 * a report. The solved tank is a function of time, so the scene, the live readings and the graph's
 * marker ask it for the state at the shared `drained.t`, and only `step` advances that time. The
 * initial state is kept apart to fix the drawing scale and the graph's bounds, which therefore
 * hold still while the level falls.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { OrificeKinds, solveTorricelliTank } from '../../../../domain/physics/fluids/fluid-flow.ts'
import { G_STANDARD as g } from '../../../../domain/physics/gravity.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure, formatReadings } from '../../kit/format.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { drawFloor, drawForceArrow, drawMetal, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import type { Experiment } from '../../kit/stage/experiment.ts'
import { drawGlassWalls, fillLiquid, LIQUID_TONES } from '../../kit/stage/liquids.ts'
import { type Pen, polyline, sample, white } from '../../kit/stage/pen.ts'
import { graphOf } from '../../kit/stage/point-graph.ts'
import { inCentimetres } from '../../kit/stage/readings.ts'
import type { Settings } from './settings.ts'

/** A tank of water that drains through an orifice. `drained` outlives it: the seconds since it was full. */
export function drainingTank({ H, D, d, y, orif, grafK }: Settings, drained: { t: number }): Experiment {
  // Cc is the contraction of the jet's area and Cv the factor on its speed; both depend on the
  // kind of orifice.
  const { name, Cc, Cv } = rowById(OrificeKinds, orif)
  const tank = solveTorricelliTank({ H, D, d: d / 100, y, Cc, Cv })
  const { tVacio } = tank
  // The full tank, whatever the time already elapsed.
  const start = tank.at(0)
  /** Nobody waits more than 24 s. */
  const speedUp = Math.max(1, tVacio / 24)
  // The time comes from before this tank was built. If the new one empties sooner, the old time
  // would lie beyond its end.
  drained.t = Math.min(drained.t, tVacio)
  const clockText = () => `t = ${formatMeasure(drained.t, 's', 3)}`

  return {
    evolves: true,
    step(dt) {
      // `dt` is real time and the stored time is the tank's. A tank that takes 240 s runs 10 times
      // faster, so a step of 0.1 s drains 1 s of water. The minimum stops it exactly at empty.
      drained.t = Math.min(tVacio, drained.t + dt * speedUp)
    },
    live() {
      const { h, v, R } = tank.at(drained.t)
      // The pace is mentioned only when time is sped up; a tank that empties within 24 s runs at
      // its true rate.
      const pace = speedUp > 1 ? [`tiempo × ${formatDecimal(speedUp, 3)}`] : []
      return formatReadings(
        clockText(),
        `h = ${lengthText(h)}`,
        `v = ${speedText(v)}`,
        `R = ${lengthText(R)}`,
        ...pace,
      )
    },
    paint(pen) {
      const { colors } = pen
      const { h, v, R, tVuelo } = tank.at(drained.t)
      const ground = pen.H - 42
      // Pixels per metre, the smaller of what the height and the width allow. The height covers
      // the orifice's elevation plus walls 8 % above the full level, and the width covers the tank
      // plus the initial reach. With y = 1 and H = 1.5 the height to fit is 2.62 m.
      const k = Math.min((ground - 54) / (y + 1.08 * H), (pen.W - 84) / (D + start.R))
      // `base` is the level of the orifice and also the bottom of the drawn water. The width never
      // goes below 20 px, so a very narrow tank is not drawn to scale.
      const [left, width, base] = [30, Math.max(20, D * k), ground - y * k]
      const [right, level] = [left + width, base - h * k]
      drawFloor(pen, ground)
      // With the orifice close to the floor there is no room for a stand.
      if (y * k > 8) {
        for (const x of [left + 1, right - 8]) drawMetal(pen, [x, base + 4, 7, ground - base - 4], 0)
        drawMetal(pen, [left - 6, base + 4, width + 8, 5])
      }
      if (h > 0) {
        // The surface ripples by one pixel around the true level. The two lower corners close it
        // into a clip for the liquid, whose rectangle starts 2 px higher so that the crests are
        // filled too.
        const wave = sample(16, (s, i) => [left + s * width, level + Math.sin(3 * pen.time + i)])
        pen.inside([...wave, [right, base], [left, base]], () =>
          fillLiquid(pen, 'agua', [left, level - 2, width, h * k + 2]),
        )
        pen.line(wave, white(0.9), 1.4)
        pen.line(polyline(12, level, 20, level, 16, level, 16, base, 12, base, 20, base), colors.accent, 1.3)
        // Follows the middle of the column but stays at least 36 px above the base, clear of the
        // speed arrow drawn at 14 px.
        pen.tag(`h = ${lengthText(h)}`, right + 10, Math.min(base - 36, (level + base) / 2 - 18), {
          color: colors.accent,
        })
      }
      drawGlassWalls(pen, [left, base - 1.08 * H * k, width, 1.08 * H * k])
      pen.segment([left - 8, base - H * k, right + 8, base - H * k], colors.muted, 1, [4, 4])
      // The real bore is often a pixel or two at this scale, so it is held between 4 and 12 px.
      const bore = clamp((d / 100) * k, 4, 12)
      // Below a tenth of a millimetre the tank counts as empty. The jet also needs a speed above
      // zero, because `drawJet` divides by it.
      if (h > 1e-4) {
        // Cc is a ratio of areas, so the width takes its square root: a Cc of 0.64 makes a 10 px
        // bore give an 8 px jet.
        drawJet(pen, [right + 2, base], k, v, tVuelo, Math.max(4, Math.sqrt(Cc) * bore))
        const [end, below] = [right + 2 + R * k, ground + 12]
        pen.segment([right, below, end, below], colors.bad, 1.3)
        for (const x of [right, end]) pen.segment([x, below - 5, x, below + 5], colors.bad, 1.3)
        pen.tag(`R = ${lengthText(R)}`, (right + end) / 2, below + 16, { color: colors.bad, align: 'center' })
        drawForceArrow(pen, [right + 8, base - 14], [right + 42, base - 14], pen.series(1), 2.6)
        pen.tag(speedText(v), right + 48, base - 14, { color: pen.series(1) })
      }
      drawMetal(pen, [right, base - bore / 2 - 3, 4, bore + 6], 1)
      drawSceneTitle(pen, 'Torricelli: v = √(2gh)', `${name} · ${clockText()}`)
    },
    // `grafK` is both the choice and the name of the property read from the tank's state, so its
    // values must remain `h` and `v`.
    plot: () => ({
      axes: ['t (s)', grafK === 'h' ? 'h (m)' : 'v (m/s)'],
      bounds: [-0.06 * tVacio, 1.04 * tVacio, -0.08 * start[grafK], 1.15 * start[grafK]],
      curves: [{ points: graphOf((t) => tank.at(t)[grafK], 0, tVacio) }],
      point: [drained.t, tank.at(drained.t)[grafK]],
    }),
    // The figures here describe the full tank and do not change as it drains; the current ones are
    // in `live`.
    report: () => ({
      formulas: [
        'v = C_v\\sqrt{\\frac{2gh}{1-(C_c\\,a/A)^2}}',
        'R = v\\sqrt{\\frac{2y}{g}}',
        '\\sqrt{h(t)} = \\sqrt{H} - k\\,t',
      ],
      headline: `v₀ = ${speedText(start.v, 4)}`,
      warnings: [
        tank.outrunsFreeFall &&
          'El modelo falla: con un orificio casi tan ancho como el tanque, el agua bajaría más deprisa que en caída libre. Torricelli supone un flujo casi estacionario: achica el orificio.',
      ],
      tables: [
        [
          ['Magnitud', 'Valor'],
          ['Torricelli ideal √(2gH)', speedText(Math.sqrt(2 * g * H), 4)],
          [`Real (Cc = ${formatDecimal(Cc)}, Cv = ${formatDecimal(Cv)})`, speedText(start.v, 4)],
          ['Caudal inicial Q₀', formatMeasure(1000 * tank.Q0, 'L/s')],
          ['Alcance inicial R₀', lengthText(start.R, 4)],
          ['Tiempo de vuelo del chorro', formatMeasure(start.tVuelo, 's', 3)],
          ['Tiempo en vaciarse hasta el orificio', formatMeasure(tVacio, 's')],
        ],
      ],
      notes: [
        'El chorro sale como lanzado horizontalmente desde el orificio: el alcance es R = v·√(2y/g). Con el orificio a media altura de la columna (y igual a lo que queda de agua encima), R = 2√(h·y) es máximo.',
        'El tanque no se vacía a ritmo constante: la rapidez baja con √h, así que la última parte tarda más. √h baja en línea recta con el tiempo.',
      ],
    }),
  }
}

/** A parabola that thins as it speeds up, and its splash. `k` is in pixels to a metre. */
function drawJet(pen: Pen, [x0, y0]: Point, k: number, v: number, flight: number, width: number) {
  const [light, deep] = LIQUID_TONES.agua
  // A point of the jet: `part` is the fraction of the flight, from 0 to 1, and `across` goes from
  // −1 to 1 over the width.
  function at(part: number, across: number): Point {
    const t = part * flight
    const speed = Math.hypot(v, g * t)
    // Equal flow at a higher speed needs less area, so the width falls with the root of v / speed.
    // For v = 3 and g·t = 4 the speed is 5 and the width is 0.77 of the initial one. The second
    // division by speed normalises the direction (−g·t, v) used below, which is perpendicular to
    // the motion.
    const out = (across * (width / 2) * Math.sqrt(v / speed)) / speed
    return [x0 + k * v * t - out * g * t, y0 + (k * g * t * t) / 2 + out * v]
  }
  const side = (across: number) => sample(40, (part) => at(part, across))
  // Down one edge and back along the other, which is why the second is reversed to close the
  // outline.
  pen.shape([...side(-1), ...side(1).reverse()], withAlpha(deep, 0.8))
  pen.line(side(-0.33), withAlpha(light, 0.9), Math.max(1, 0.22 * width))
  // Eight drops an eighth of a flight apart; the remainder sends each back to the orifice after
  // landing.
  for (let drop = 0; drop < 8; drop++)
    pen.disc(...at((0.9 * pen.time + drop / 8) % 1, 0), Math.max(1, 0.18 * width), white(0.75))
  const [x, y] = at(1, 0)
  pen.oval(x + 4, y, 18, 3.5, withAlpha(deep, 0.35))
  // Six drops fan out between 0.12π and 0.88π. Over its phase a drop moves from 4 to 16 px away,
  // sinks with the phase squared and fades to nothing, so its restart is not seen.
  for (let drop = 0; drop < 6; drop++) {
    const [phase, angle] = [(1.6 * pen.time + drop / 6) % 1, Math.PI * (0.12 + (0.76 * drop) / 5)]
    const far = 4 + 12 * phase
    pen.disc(
      x + far * Math.cos(angle),
      y - 0.9 * far * Math.sin(angle) + 6 * phase ** 2,
      1.6,
      withAlpha(light, 0.85 * (1 - phase)),
    )
  }
}

/**
 * Takes metres and shows lengths under 1 m in centimetres: 0.85 becomes 85 cm.
 */
const lengthText = (metres: number, digits = 3) =>
  metres < 1 ? inCentimetres(metres, digits) : formatMeasure(metres, 'm', digits)
const speedText = (v: number, digits = 3) => formatMeasure(v, 'm/s', digits)
