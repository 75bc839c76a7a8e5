/*
 * Builds the pendulum tab around one current swing, simple or double according to the mode. The
 * clock steps that swing and calls render and readouts, which pass its state on to the scene, the
 * chart, the table and the energy bars. A change to a physical quantity replaces the swing through
 * restart; a display checkbox just redraws. The callbacks find the swing through a shared
 * variable, so replacing it is enough to switch them over.
 */
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgExamples, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { nearestNamedPoint } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatMeasure } from '../../kit/format.ts'
import { gravityControls } from '../../kit/gravity.ts'
import { defineTab, type Lab, simulationView, transportRow } from '../../kit/lab.ts'
import { drawHatchedGround, drawPivot } from '../../kit/painters/supports.ts'
import { createEnergyBars, createReadouts } from '../../kit/readouts.ts'
import { releaseDouble } from './double.ts'
import { EXAMPLES, FIELDS } from './settings.ts'
import { releaseSimple } from './simple.ts'
import { PIVOT, type Swing } from './swing.ts'

export default defineTab('péndulos', FIELDS, (lab) => {
  const { settings } = lab
  const isSimple = () => settings.mode === 'simple'
  // Unassigned until the first restart() below, so nothing before that call may use it.
  let swing: Swing

  const scene = lab.plane<number>({
    label: 'Péndulo',
    style: settings.style,
    axes: false,
    margin: 0.06,
    // The extra room below is for the arrows of the simple pendulum. The pivot at height 0 stays
    // in view even if the bob cannot rise to it: with L = 1 and θ₀ = 45° the top edge is 0.05.
    bounds() {
      const { reach, top } = swing
      const below = isSimple() && settings.vecs ? 1.45 : 1.05
      return [-1.05 * reach, 1.05 * reach, -below * reach, Math.max(0, top) + 0.05 * reach]
    },
    draw(ctx, vp, colors, { labels }) {
      // One that swings over the top would go through a ceiling.
      const half = swing.reach / 4
      // The tolerance keeps the ceiling when rounding leaves a swing that just reaches the pivot's
      // height a hair above it.
      if (swing.top < 1e-9) drawHatchedGround(ctx, vp, -half, half, 0, colors)
      swing.draw({ ctx, vp, colors, labels })
      drawPivot(ctx, vp, PIVOT, colors)
    },
    // Bobs are looked up under their index as a string, hence the conversion back. While the clock
    // runs nothing can be grabbed.
    hit(px, py, vp) {
      const bob = nearestNamedPoint(vp, Object.fromEntries(swing.bobs().entries()), px, py, 24)
      return bob === null || clock.running() ? null : Number(bob)
    },
    // A drag starts a new swing at each move, at rest and at time zero, from the angles that
    // pulled works out.
    onDrag(bob, x, y) {
      lab.assign(swing.pulled(bob, [x, y]))
      release()
    },
    // Not before: the scene would shrink under the finger.
    onDragEnd: () => scene.fit(),
  })
  // The keys match the values of settings.mode, which picks the chart directly.
  const charts = {
    simple: lab.chart({
      label: 'Ángulo frente al tiempo',
      series: [
        { name: 'θ(t) exacto (°)', tone: 'plot-1' },
        { name: 'θ(t) con ángulo pequeño (°)', tone: 'plot-2' },
      ],
    }),
    double: lab.chart({
      label: 'Separación de los gemelos frente al tiempo',
      series: [{ name: 'log₁₀ de la separación (rad)', tone: 'plot-4' }],
      span: 20,
    }),
  }
  const panel = createReadouts()
  const energy = createEnergyBars([
    { name: 'Cinética', tone: 'plot-3' },
    { name: 'Potencial', tone: 'plot-1' },
  ])
  const steps = lab.steps(() => swing.workedSteps())
  const clock = lab.clock({ step: (dt) => swing.step(dt), render, readouts })

  // Adds a chart point as well as drawing, so it belongs to a step of the clock or a fresh
  // release, not to a mere change of appearance.
  function render() {
    scene.redraw()
    charts[settings.mode].push(swing.time(), swing.charted())
  }

  function readouts() {
    panel.set(swing.readouts())
    energy.set(swing.energies())
  }

  // The new swing has to be in place first, since the steps and readouts read it, and the chart is
  // cleared before render adds its first point.
  function release() {
    swing = isSimple() ? releaseSimple(settings) : releaseDouble(settings)
    charts[settings.mode].clear()
    steps.refresh()
    render()
    readouts()
  }

  // Fitting comes second because the bounds depend on the reach and top of the new swing.
  function restart() {
    release()
    scene.fit()
  }
  restart()

  // Keeps the swing and its time. The scene is fitted again because showing the vectors changes
  // the bounds, and render is avoided so that no second chart point lands on the same instant.
  function showOther() {
    scene.fit()
    readouts()
  }
  const examples = Object.entries(EXAMPLES).map(([label, example]) => lab.entry(label, example, restart))

  return {
    ...simulationView({
      isCalculator: true,
      controls: [
        tgRow(unsaid(lab.segmented('mode', 'Péndulo', restart))),
        lab.showWhen(isSimple, simpleControls(lab, restart, showOther)),
        lab.showWhen(() => !isSimple(), doubleControls(lab, restart, showOther)),
        gravityControls(lab, restart),
        lab.showWhen(() => !isSimple(), tgExamples(examples)),
      ],
      scene: scene.el,
      transport: transportRow(clock, restart),
      output: [
        panel.el,
        lab.showWhen(isSimple, charts.simple.el),
        lab.showWhen(() => !isSimple() && settings.twin, h('div', {}, charts.double.el, tgNote(CHAOS))),
        energy.el,
        steps.el,
        tgNote('En pausa, arrastra una bola para soltarla desde otro ángulo. No hay rozamiento.'),
      ],
    }),
    menu: () => [{ label: 'Ejemplos del péndulo doble', children: examples }],
  }
})

/**
 * The sliders change the motion and so restart it; the checkboxes change just what is shown.
 */
function simpleControls(lab: Lab<typeof FIELDS>, restart: () => void, redraw: () => void) {
  return tgRow(
    lab.slider('L', 'L (m)', restart),
    lab.slider('m', 'm (kg)', restart),
    lab.slider('th0', 'θ₀', restart, inDegrees),
    lab.checkbox('small', 'Péndulo de ángulo pequeño', redraw),
    lab.checkbox('vecs', 'Velocidad, peso y tensión', redraw),
  )
}

/**
 * The twin's checkbox can go without a restart because releaseDouble moves the twin along whether
 * it is shown or not.
 */
function doubleControls(lab: Lab<typeof FIELDS>, restart: () => void, redraw: () => void) {
  return tgRow(
    lab.slider('m1', 'm₁ (kg)', restart),
    lab.slider('m2', 'm₂ (kg)', restart),
    lab.slider('L1', 'L₁ (m)', restart),
    lab.slider('L2', 'L₂ (m)', restart),
    lab.slider('th1', 'θ₁', restart, inDegrees),
    lab.slider('th2', 'θ₂', restart, inDegrees),
    lab.checkbox('twin', 'Gemelo con 0,01° más en θ₂', redraw),
  )
}

const inDegrees = (angle: number) => formatMeasure(angle, '°')

const CHAOS =
  'Si la curva sube, cada unidad multiplica por 10 la separación: eso es el caos. En 0, los gemelos distan un radián.'
