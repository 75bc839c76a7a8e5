import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  type DragLaw,
  type ProjectileRun,
  projectileStateAt,
} from '../../../../domain/physics/mechanics/projectile.ts'
import { needed } from '../../../../kit/frames/needed.ts'
import { optional } from '../../../../kit/frames/optional.ts'
import { tgFill, tgNote, tgRow, tgRunButton, tgSlider } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatFixed, formatMeasure, formatReadings } from '../../kit/format.ts'
import { defineTab, type Lab, simulationView } from '../../kit/lab.ts'
import { setText, wrappedTable } from '../../kit/readouts.ts'
import { drawScene, sceneBounds } from './scene.ts'
import { DRAG_SLIDERS, FIELDS, type Flights, flightsOf, type Settings } from './settings.ts'

export default defineTab('tiro parabólico', FIELDS, (lab) => {
  const { settings } = lab
  if (settings.drag !== 'none') settings.k = snapTo(DRAG_SLIDERS[settings.drag].range, settings.k)
  let flights: Flights
  let t = 0

  const scene = lab.plane({
    label: 'Trayectoria del proyectil',
    style: settings.style,
    margin: 0.08,
    bounds: () => sceneBounds(flights, settings),
    draw: (ctx, vp, colors, { labels }) => drawScene({ ctx, vp, colors, labels }, flights, t, settings),
  })
  const [live, results] = [h('p.ph-live'), h('.tg-out', { 'aria-live': 'polite' })]
  const clock = lab.clock({
    step(dt) {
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

  function change() {
    flights = flightsOf(settings)
    t = 0
    tgFill(results, describeFlights(flights, settings))
    readouts()
    scene.fit()
  }
  change()

  function launch() {
    t = 0
    clock.play()
  }

  return {
    ...simulationView({
      controls: [
        tgRow(
          needed(
            lab.slider('v0', 'v₀ (m/s)', change),
            lab.slider('deg', 'θ', change, (deg) => `${formatDecimal(deg)}°`),
            optional(lab.slider('h0', 'h₀ (m)', change), '0'),
            optional(lab.slider('g', 'g (m/s²)', change), '9.81'),
          ),
        ),
        airControls(lab, change),
        tgRow(
          lab.checkbox('comp', 'Ángulo complementario', () => scene.fit()),
          lab.checkbox('vecs', 'Vectores v y a', scene.redraw),
          lab.checkbox('comps', 'Componentes vₓ, v_y', scene.redraw),
          lab.slider('vscale', 'escala', scene.redraw, (scale) => `${formatFixed(scale, 1)}×`),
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
})

function airControls(lab: Lab<typeof FIELDS>, change: () => void) {
  const { settings } = lab
  function setCoefficient(k: number) {
    lab.assign({ k })
    change()
  }
  const sliders = (['linear', 'quad'] as const).map((law) => {
    const { label, range } = DRAG_SLIDERS[law]
    const slider = tgSlider(
      label,
      settings.k,
      range.min,
      range.max,
      range.step,
      setCoefficient,
      formatDecimal,
    )
    lab.watch(() => slider.set(settings.k))
    return lab.showWhen(() => settings.drag === law, optional(slider))
  })
  const chooseLaw = () =>
    setCoefficient(DRAG_SLIDERS[settings.drag === 'quad' ? 'quad' : 'linear'].range.defaults())
  return tgRow(lab.segmented('drag', 'Aire', chooseLaw), sliders)
}

function describeFlights({ ideal, inAir, active }: Flights, settings: Settings) {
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

function formulasFor({ h0, deg }: Settings) {
  if (h0 > 0 && deg === 0) return 'Tiro horizontal sin aire: T = √(2h₀/g), R = v₀T, H = h₀.'
  if (h0 > 0) {
    const highest = deg > 0 ? 'h₀ + v₀² sen²θ/(2g)' : 'h₀'
    return `Sin aire: T = (v₀ sen θ + √(v₀² sen²θ + 2gh₀))/g, R = v₀ cos θ · T, H = ${highest}.`
  }
  if (deg <= 0) return 'Desde el suelo solo vuela hacia arriba: pon θ > 0 o una altura h₀.'
  const other =
    deg < 90 && deg !== 45 && `El ángulo complementario ${formatDecimal(90 - deg)}° da el mismo alcance.`
  return ['Sin aire: R = v₀² sen(2θ)/g, H = v₀² sen²θ/(2g), T = 2v₀ sen θ/g.', other]
    .filter(Boolean)
    .join(' ')
}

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
