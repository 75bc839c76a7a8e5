import { ManometerLiquids, OrificeKinds, PipeFluids } from '../../../../domain/physics/fluids/fluid-flow.ts'
import { tgButton, tgExamples, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab } from '../../kit/lab.ts'
import {
  choiceMenu,
  createBench,
  densityOptions,
  type Experiment,
  rowsWhen,
} from '../../kit/stage/experiment.ts'
import { withUnit } from '../../kit/stage/readings.ts'
import { seedParticles } from './flow.ts'
import { shapedPipe } from './pipe.ts'
import { pointControls } from './point-controls.ts'
import { FIELDS, type Move, PipePresets, type Settings } from './settings.ts'
import { drainingTank } from './tank.ts'
import { venturiMeter } from './venturi.ts'

export default defineTab('Bernoulli (fluidos ideales)', FIELDS, (lab) => {
  const { settings } = lab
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
    bench.wish(!lab.reducedMotion)
  }

  const inMode = (modo: Settings['modo']) => () => settings.modo === modo
  const [cm, metres, flow] = [withUnit('cm'), withUnit('m'), withUnit('L/s')]
  const inletPressure = () => lab.slider('P1', 'P entrada (abs.)', refresh, withUnit('kPa'))
  const manometers = ManometerLiquids.map((liquid) =>
    liquid.gas ? { ...liquid, name: `${liquid.name} (manómetro invertido)` } : liquid,
  )
  const presets = Object.entries(PipePresets).map(([label, preset]) => ({
    label,
    run() {
      lab.assign(preset)
      refresh()
    },
  }))
  const controls = [
    tgRow(lab.segmented('modo', 'Modo', MODES, changeMode)),
    rowsWhen(lab, () => settings.modo !== 'torricelli', [
      lab.select('fluido', 'Fluido', densityOptions(PipeFluids), refresh),
      lab.showWhen(inMode('venturi'), lab.select('mano', 'Manómetro', densityOptions(manometers), refresh)),
    ]),
    rowsWhen(
      lab,
      inMode('tubo'),
      [lab.slider('Q', 'Caudal Q', refresh, flow), inletPressure()],
      tgExamples(presets),
      pointControls(lab, refresh),
      tgNote(HOW_TO_SHAPE),
    ),
    rowsWhen(lab, inMode('venturi'), [
      lab.slider('D1', 'Diámetro D₁', refresh, cm),
      lab.slider('D2', 'Garganta D₂', refresh, cm),
      lab.slider('Qv', 'Caudal Q', refresh, flow),
      lab.slider('Cd', 'Coef. de descarga Cd', refresh),
      inletPressure(),
    ]),
    rowsWhen(lab, inMode('torricelli'), [
      lab.slider('H', 'Agua sobre el orificio H', refresh, metres),
      lab.slider('y', 'Orificio sobre el suelo', refresh, metres),
      lab.slider('D', 'Diámetro del tanque', refresh, metres),
      lab.slider('d', 'Diámetro del orificio', refresh, cm),
      lab.select(
        'orif',
        'Orificio',
        OrificeKinds.map(({ id, name }) => [id, name] as const),
        refresh,
      ),
    ]),
  ]
  return {
    ...bench.view({
      controls,
      transport: h(
        '.tg-row.ph-transport',
        {},
        clock.playBtn,
        lab.showWhen(inMode('torricelli'), tgButton('↺ Llenar', refill)),
        clock.speedSl,
      ),
      overGraph: [
        rowsWhen(lab, inMode('tubo'), lab.segmented('grafT', 'Gráfica', PIPE_GRAPHS, refresh)),
        rowsWhen(lab, inMode('torricelli'), lab.segmented('grafK', 'Gráfica', TANK_GRAPHS, refresh)),
      ],
    }),
    menu: choiceMenu('Modo', MODES, (modo) => {
      lab.assign({ modo })
      refill()
    }),
  }
})

const MODES = [
  ['tubo', 'Tubería'],
  ['venturi', 'Venturi'],
  ['torricelli', 'Torricelli'],
] as const

const PIPE_GRAPHS = [
  ['presion', 'Presión'],
  ['velocidad', 'Rapidez'],
  ['alturas', 'Alturas'],
] as const

const TANK_GRAPHS = [
  ['h', 'Nivel h(t)'],
  ['v', 'Rapidez v(t)'],
] as const

const HOW_TO_SHAPE =
  'Arrastra en el tubo los círculos (radio de cada punto) y los rombos (altura). Los radios y las alturas se dibujan exagerados; los valores son los rotulados.'
