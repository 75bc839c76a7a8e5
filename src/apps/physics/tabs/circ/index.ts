import {
  type CircularMotionState,
  circularMotionAt,
} from '../../../../domain/physics/mechanics/circular-motion.ts'
import { tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { ranged } from '../../kit/fields.ts'
import { formatFixed, formatMeasure, formatReadings } from '../../kit/format.ts'
import { defineTab, simulationView, transportRow } from '../../kit/lab.ts'
import { setText, wrappedTable } from '../../kit/readouts.ts'
import { drawScene } from './scene.ts'

const FIELDS = {
  R: ranged(2, 0.5, 5, 0.1, [1e-15, 1e20]),
  w: ranged(1.5, -6, 6, 0.1, [-1e20, 1e20]),
  alpha: ranged(0, -2, 2, 0.05, [-1e20, 1e20]),
  vecs: true,
  style: planeStyleSchema,
}

export default defineTab('movimiento circular', FIELDS, (lab) => {
  const { settings } = lab
  let t = 0
  const state = () => circularMotionAt(settings.R, settings.w, settings.alpha, t)

  const scene = lab.plane({
    label: 'Movimiento circular',
    style: settings.style,
    margin: 0,
    bounds() {
      const reach = 1.6 * settings.R
      return [-reach, reach, -reach, reach]
    },
    draw: (ctx, vp, colors, { labels }) => drawScene({ ctx, vp, colors, labels }, state(), settings),
  })
  const chart = lab.chart({
    label: 'Proyecciones x(t) e y(t)',
    series: [
      { name: 'x(t) = R cos φ', tone: 'plot-1' },
      { name: 'y(t) = R sen φ', tone: 'plot-2' },
    ],
  })
  const live = h('p.ph-live')
  const rows = MAGNITUDES.map((magnitude) => ({ ...magnitude, cell: h('span') }))
  const table = wrappedTable(
    ['Magnitud', 'Valor', 'Fórmula'],
    rows.map(({ name, cell, formula }) => [name, cell, formula]),
  )
  const clock = lab.clock({
    step(dt) {
      t += dt
    },
    render,
    readouts,
  })

  function render() {
    scene.redraw()
    chart.push(t, state().pos)
  }

  function readouts() {
    const now = state()
    const turns = formatMeasure(now.phi / (2 * Math.PI), '', 3)
    setText(
      live,
      formatReadings(
        `t = ${formatFixed(t, 2)} s`,
        `φ = ${formatMeasure(now.phi, 'rad')}`,
        `vueltas = ${turns}`,
      ),
    )
    for (const { cell, of, unit } of rows) setText(cell, formatMeasure(of(now), unit))
  }

  function restart() {
    t = 0
    chart.clear()
    render()
    readouts()
    scene.fit()
  }
  restart()

  return simulationView({
    isCalculator: true,
    controls: [
      tgRow(
        lab.slider('R', 'R (m)', restart),
        lab.slider('w', 'ω₀ (rad/s)', restart),
        lab.slider('alpha', 'α (rad/s²)', restart),
      ),
      lab.checkbox('vecs', 'Vectores', scene.redraw),
    ],
    scene: scene.el,
    transport: transportRow(clock, restart),
    output: [
      live,
      table,
      lab.showWhen(() => settings.alpha !== 0, tgNote(NOTES.accelerated)),
      lab.showWhen(() => settings.alpha === 0, tgNote(NOTES.uniform)),
      chart.el,
    ],
  })
})

const MAGNITUDES: { name: string; of(state: CircularMotionState): number; unit: string; formula: string }[] =
  [
    { name: 'Velocidad angular ω', of: ({ w }) => w, unit: 'rad/s', formula: 'ω = ω₀ + αt' },
    { name: 'Rapidez v', of: ({ speed }) => speed, unit: 'm/s', formula: 'v = |ω|R' },
    { name: 'Aceleración centrípeta', of: ({ ac }) => ac, unit: 'm/s²', formula: 'a_c = ω²R = v²/R' },
    { name: 'Aceleración tangencial', of: ({ at }) => at, unit: 'm/s²', formula: 'a_t = αR' },
    {
      name: 'Aceleración total',
      of: ({ ac, at }) => Math.hypot(ac, at),
      unit: 'm/s²',
      formula: 'a = √(a_c² + a_t²)',
    },
    { name: 'Periodo T', of: ({ T }) => T, unit: 's', formula: 'T = 2π/|ω|' },
    { name: 'Frecuencia f', of: ({ T }) => 1 / T, unit: 'Hz', formula: 'f = 1/T' },
  ]

const NOTES = {
  accelerated:
    'MCUA: la aceleración tiene componente tangencial (cambia la rapidez) y centrípeta (cambia la dirección).',
  uniform: 'MCU: rapidez constante pero velocidad variable (gira): la aceleración apunta siempre al centro.',
}
