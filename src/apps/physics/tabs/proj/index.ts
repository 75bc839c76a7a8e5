/*
 * Runs the projectile tab. A change to the launch or the air goes through `change`, which computes
 * the flights anew, returns the clock's time to zero and rewrites the table. Playing moves `t`
 * along the active flight, and the scene and the live line both read the ball's state at that `t`.
 * `flights` and `t` are shared by these closures, so `change` has to run once before anything
 * draws or plays.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  type DragLaw,
  type ProjectileRun,
  projectileStateAt,
} from '../../../../domain/physics/mechanics/projectile.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgFill, tgNote, tgRow, tgRunButton } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatMeasure, formatReadings } from '../../kit/format.ts'
import { defineTab, type Lab, simulationView, type TabView } from '../../kit/lab.ts'
import { setText, wrappedTable } from '../../kit/readouts.ts'
import { drawScene, sceneBounds } from './scene.ts'
import { FIELDS, type Flights, flightsOf, type Settings, withLaws } from './settings.ts'

export default defineTab('tiro parabólico', FIELDS, projectile, withLaws)

function projectile(lab: Lab<typeof FIELDS>): TabView {
  const { settings } = lab
  // Unassigned until the first `change()`. The closures below read it when they are called, not
  // when they are created.
  let flights: Flights
  let t = 0

  const scene = lab.plane({
    label: 'Trayectoria del proyectil',
    style: settings.style,
    margin: 0.08,
    // A function rather than fixed numbers, since the limits depend on the latest `flights` and on
    // whether the complementary path is shown.
    bounds: () => sceneBounds(flights, settings),
    draw: (ctx, vp, colors, { labels }) => drawScene({ ctx, vp, colors, labels }, flights, t, settings),
  })
  const [live, results] = [h('p.ph-live'), h('.tg-out', { 'aria-live': 'polite' })]
  const clock = lab.clock({
    step(dt) {
      // Clamping makes the last step land exactly on T, which is what lets the next line compare
      // with `===`. With T = 2.88, t = 2.87 and dt = 0.016, t becomes 2.88 and the clock pauses.
      t = Math.min(t + dt, flights.active.T)
      if (t === flights.active.T) clock.pause()
    },
    render: scene.redraw,
    readouts,
  })

  function readouts() {
    const { vel, acc } = projectileStateAt(flights.active, t)
    const pair = (vector: readonly number[]) => `(${vector.map((part) => formatFixed(part, 2)).join(', ')})`
    const speed = formatFixed(Math.hypot(...vel), 2)
    setText(
      live,
      formatReadings(
        `t = ${formatFixed(t, 2)} s`,
        `v = ${pair(vel)} m/s`,
        `|v| = ${speed} m/s`,
        `a = ${pair(acc)} m/s²`,
      ),
    )
  }

  // The flights must come first, because the table, the live line and the fitted bounds are all
  // taken from them. Resetting `t` keeps it from lying beyond the end of a shorter new flight.
  function change() {
    flights = flightsOf(settings)
    t = 0
    tgFill(results, describeFlights(flights, settings))
    readouts()
    scene.fit()
  }
  change()

  // Starts again from zero even in mid-flight. The flights need no new computation, as `change`
  // has kept them up to date.
  function launch() {
    t = 0
    clock.play()
  }

  // Controls that alter the physics call `change`; those that alter the picture alone redraw it.
  // The complementary angle refits as well, because its path may be higher or longer, but that
  // flight has already been computed.
  return {
    ...simulationView({
      controls: [
        tgRow(
          lab.slider('v0', 'v₀ (m/s)', change),
          lab.slider('deg', 'θ', change, (deg) => `${formatDecimal(deg)}°`),
          lab.slider('h0', 'h₀ (m)', change),
          lab.slider('g', 'g (m/s²)', change),
        ),
        tgRow(
          unsaid(lab.segmented('drag', 'Aire', change)),
          lab.showWhen(() => settings.drag === 'linear', lab.slider('linear', 'b/m (s⁻¹)', change)),
          lab.showWhen(() => settings.drag === 'quad', lab.slider('quad', 'c/m (m⁻¹)', change)),
        ),
        tgRow(
          lab.checkbox('comp', 'Ángulo complementario', () => scene.fit()),
          lab.checkbox('vecs', 'Vectores v y a', scene.redraw),
          lab.checkbox('comps', 'Componentes vₓ, v_y', scene.redraw),
          unsaid(lab.slider('vscale', 'escala', scene.redraw, (scale) => `${formatFixed(scale, 1)}×`)),
        ),
      ],
      scene: scene.el,
      transport: h('.row.ph-transport', {}, tgRunButton('Lanzar', launch), clock.speedSl),
      output: [live, results],
    }),
    compute: launch,
    // There is no button to go on with a flight that was stopped by leaving the tab.
    render: () => void (t > 0 && t < flights.active.T && clock.play()),
  }
}

/**
 * `inAir` is null without drag: its column then shows dashes and the verdict is left out.
 */
function describeFlights({ ideal, inAir, active }: Flights, settings: Settings) {
  // The share lost to the air, in percent: a range of 30 m against an ideal 40 m gives 100 · (1 −
  // 0.75) = 25 %.
  const loss = (air: ProjectileRun, figure: 'R' | 'vImpact') =>
    formatMeasure(100 * (1 - air[figure] / ideal[figure]), '%', 3)
  const table = wrappedTable(
    ['Magnitud', 'Sin aire', 'Con aire'],
    FIGURES.map(([name, figure, unit]) => [
      name,
      ...[ideal, inAir].map((run) => (run ? formatMeasure(run[figure], unit) : '—')),
    ]),
  )
  return [
    table,
    inAir &&
      h(
        'p.verdict',
        {},
        `El aire reduce el alcance un ${loss(inAir, 'R')} y la rapidez de impacto un ${loss(inAir, 'vImpact')}.`,
      ),
    tgNote(formulasFor(settings)),
    tgNote(LAW_NOTES[active.drag]),
  ]
}

/**
 * The cases go from a raised launch to one from the ground. A downward throw from a height has h₀
 * itself as its highest point, and from the ground an angle of zero or less gives no flight.
 */
function formulasFor({ h0, deg }: Settings) {
  if (h0 > 0 && deg === 0) return 'Tiro horizontal sin aire: T = √(2h₀/g), R = v₀T, H = h₀.'
  if (h0 > 0) {
    const highest = deg > 0 ? 'h₀ + v₀² sen²θ/(2g)' : 'h₀'
    return `Sin aire: T = (v₀ sen θ + √(v₀² sen²θ + 2gh₀))/g, R = v₀ cos θ · T, H = ${highest}.`
  }
  if (deg <= 0) return 'Desde el suelo solo vuela hacia arriba: pon θ > 0 o una altura h₀.'
  // Equal ranges follow from sin 2θ: 30° and 60° both give sin 60°. At 45° the complement is the
  // same angle, and at 90° it would be a flat shot from the ground, so neither is mentioned.
  const other =
    deg < 90 && deg !== 45 && `El ángulo complementario ${formatDecimal(90 - deg)}° da el mismo alcance.`
  return ['Sin aire: R = v₀² sen(2θ)/g, H = v₀² sen²θ/(2g), T = 2v₀ sen θ/g.', other]
    .filter(Boolean)
    .join(' ')
}

/**
 * `as const` keeps each key literal, so that `run[figure]` is checked against the fields of a run.
 */
const FIGURES = [
  ['Alcance R', 'R', 'm'],
  ['Altura máxima H', 'H', 'm'],
  ['Tiempo de vuelo', 'T', 's'],
  ['Rapidez de impacto', 'vImpact', 'm/s'],
] as const

const LAW_NOTES: Record<DragLaw, string> = {
  none: 'Modelo ideal: solo actúa la gravedad.',
  linear: 'Rozamiento lineal (bajas velocidades, fluidos viscosos): k = b/m, en s⁻¹.',
  quad: 'Rozamiento cuadrático (aire a velocidades normales): k = c/m, en m⁻¹.',
}
