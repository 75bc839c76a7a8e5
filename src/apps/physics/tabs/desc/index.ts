import { unsaid } from '../../../../kit/frames/given.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { tgFill, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { named, ranged } from '../../kit/fields.ts'
import { defineTab, simulationView, transportRow } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import { type Experiment, race, tautochrone } from './experiments.ts'

const FIELDS = {
  mode: named({ race: 'Braquistócrona', tauto: 'Tautócrona' }),
  X: ranged(3, 0.5, 8, 0.1, [0.1, 1000]),
  Y: ranged(2, 0.3, 5, 0.1, [0.1, 1000]),
  r: ranged(1, 0.3, 3, 0.05, [0.05, 1000]),
  n: ranged(4, 2, 6, 1),
  g: saved.between(9.81, 1, 25),
  vecs: true,
  style: planeStyleSchema,
}

export default defineTab('cicloide, braquistócrona y tautócrona', FIELDS, (lab) => {
  const { settings } = lab
  let experiment: Experiment
  let t = 0

  const scene = lab.plane({
    label: 'Carrera de descenso',
    style: settings.style,
    margin: 0.04,
    bounds: () => experiment.bounds,
    draw: (ctx, vp, colors, { labels, width }) =>
      experiment.draw({ ctx, vp, colors, labels }, t, width, settings.vecs),
  })
  const [live, results] = [h('p.ph-live'), h('.tg-out')]
  const readouts = () => setText(live, experiment.reading(t))
  const clock = lab.clock({
    step(dt) {
      t += dt
    },
    render: scene.redraw,
    readouts,
  })

  function restart() {
    t = 0
    readouts()
    scene.redraw()
  }

  function change() {
    experiment = (settings.mode === 'race' ? race : tautochrone)(settings)
    tgFill(results, experiment.results)
    restart()
    scene.fit()
  }
  change()

  return simulationView({
    isCalculator: true,
    controls: [
      tgRow(unsaid(lab.segmented('mode', 'Experimento', change))),
      lab.showWhen(
        () => settings.mode === 'race',
        tgRow(lab.slider('X', 'Δx (m)', change), lab.slider('Y', 'Δy (m)', change)),
      ),
      lab.showWhen(
        () => settings.mode === 'tauto',
        tgRow(lab.slider('r', 'r (m)', change), lab.slider('n', 'cuentas', change)),
      ),
      lab.checkbox('vecs', 'Vectores velocidad', scene.redraw),
    ],
    scene: scene.el,
    transport: transportRow(clock, restart),
    output: [live, results],
  })
})
