import { needed } from '../../../../kit/frames/needed.ts'
import { optional } from '../../../../kit/frames/optional.ts'
import { tgButton, tgExamples, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createBench, type Experiment, rowsWhen } from '../../kit/stage/experiment.ts'
import { withUnit } from '../../kit/stage/readings.ts'
import { seedParticles } from './flow.ts'
import { shapedPipe } from './pipe.ts'
import { pointControls } from './point-controls.ts'
import { FIELDS, type Move, PipePresets, type Settings } from './settings.ts'
import { drainingTank } from './tank.ts'
import { venturiMeter } from './venturi.ts'

export default defineTab('Bernoulli (fluidos ideales)', FIELDS, (lab) => {
  const { settings } = lab
  lab.goesWith('mano', 'fluido', (gauge) => gauge !== settings.fluido)
  const particles = seedParticles()
  const drained = { t: 0 }
  const move: Move = (changes) => bench.move(changes)
  const bench = createBench(lab, {
    label: 'Simulación de Bernoulli. En la tubería arrastra los círculos (radio) y los rombos (altura).',
    graphLabel: 'Gráfica de Bernoulli',
    graphStyle: settings.gstyle,
    solve(): Experiment {
      if (settings.modo === 'torricelli') return drainingTank(settings, drained)
      return settings.modo === 'tubo'
        ? shapedPipe(settings, particles, move, () => bench.refresh())
        : venturiMeter(settings, particles, move)
    },
  })
  const { refresh, clock } = bench
  function refill() {
    drained.t = 0
    refresh()
  }
  function changeMode() {
    refill()
    if (!lab.reducedMotion) clock.play()
  }

  const inMode = (modo: Settings['modo']) => () => settings.modo === modo
  const [cm, metres, flow] = [withUnit('cm'), withUnit('m'), withUnit('L/s')]
  const inletPressure = () => lab.slider('P1', 'P entrada (abs.)', refresh, withUnit('kPa'))
  const presets = Object.entries(PipePresets).map(([label, preset]) => lab.entry(label, preset, refresh))
  const controls = [
    tgRow(lab.segmented('modo', 'Modo', changeMode)),
    rowsWhen(lab, () => settings.modo !== 'torricelli', [
      optional(lab.select('fluido', 'Fluido', refresh)),
      lab.showWhen(inMode('venturi'), optional(lab.select('mano', 'Manómetro', refresh))),
    ]),
    rowsWhen(
      lab,
      inMode('tubo'),
      needed(lab.slider('Q', 'Caudal Q', refresh, flow), inletPressure()),
      tgExamples(presets),
      pointControls(lab, refresh),
      tgNote(HOW_TO_SHAPE),
    ),
    rowsWhen(
      lab,
      inMode('venturi'),
      needed(
        lab.slider('D1', 'Diámetro D₁', refresh, cm),
        lab.slider('D2', 'Garganta D₂', refresh, cm),
        lab.slider('Qv', 'Caudal Q', refresh, flow),
        optional(lab.slider('Cd', 'Coef. de descarga Cd', refresh), '1'),
        inletPressure(),
      ),
    ),
    rowsWhen(
      lab,
      inMode('torricelli'),
      needed(
        lab.slider('H', 'Agua sobre el orificio H', refresh, metres),
        optional(lab.slider('y', 'Orificio sobre el suelo', refresh, metres)),
        optional(lab.slider('D', 'Diámetro del tanque', refresh, metres)),
        optional(lab.slider('d', 'Diámetro del orificio', refresh, cm)),
        optional(lab.select('orif', 'Orificio', refresh)),
      ),
    ),
  ]
  return {
    ...bench.view({
      isCalculator: true,
      controls,
      transport: transportRow(clock, lab.showWhen(inMode('torricelli'), tgButton('↺ Llenar', refill))),
      overGraph: [
        rowsWhen(lab, inMode('tubo'), lab.segmented('grafT', 'Gráfica', refresh)),
        rowsWhen(lab, inMode('torricelli'), lab.segmented('grafK', 'Gráfica', refresh)),
      ],
    }),
    menu: () => [lab.choices('modo', 'Modo', refill)],
  }
})

const HOW_TO_SHAPE =
  'Arrastra en el tubo los círculos (radio de cada punto) y los rombos (altura). Los radios y las alturas se dibujan exagerados; los valores son los rotulados.'
