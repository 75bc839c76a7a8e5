/*
 * Runs three fluid experiments on one bench: a pipe shaped by its points, a Venturi meter and a
 * draining tank. The controls are tied to fields of the settings, and solve builds the experiment
 * for the current mode from those settings. The particles and the drain time are created once here
 * and handed in, so they outlast the experiments that use them. Rows of controls are built
 * together at the start and shown according to the mode.
 */
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgExamples, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createBench, type Experiment, rowsWhen, substanceList } from '../../kit/stage/experiment.ts'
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
  // An object rather than a number: the tank writes the elapsed seconds into it and refill resets
  // them here, so both must hold the same reference.
  const drained = { t: 0 }
  // `bench` is not assigned until the next statement, so it is reached through a closure; reading
  // `bench.move` directly here would throw.
  const move: Move = (changes) => bench.move(changes)
  const bench = createBench(lab, {
    label: 'Simulación de Bernoulli. En la tubería arrastra los círculos (radio) y los rombos (altura).',
    graphLabel: 'Gráfica de Bernoulli',
    graphStyle: settings.gstyle,
    solve(): Experiment {
      // The tank alone keeps a time between rebuilds, and the pipe alone needs a callback for when
      // a dragged point is let go.
      if (settings.modo === 'torricelli') return drainingTank(settings, drained)
      return settings.modo === 'tubo'
        ? shapedPipe(settings, particles, move, () => bench.refresh())
        : venturiMeter(settings, particles, move)
    },
  })
  const { refresh, clock } = bench
  // The time goes back to zero before the refresh, so that what is redrawn starts from a full
  // tank.
  function refill() {
    drained.t = 0
    refresh()
  }
  function changeMode() {
    refill()
    // With reduced motion the clock is left as it stands instead of being started.
    if (!lab.reducedMotion) clock.play()
  }

  const inMode = (modo: Settings['modo']) => () => settings.modo === modo
  // Taken from the slider's own signature, so a key that it does not accept fails to compile.
  type Amount = Parameters<typeof lab.slider>[0]
  const amount = (key: Amount, label: string, name: string, unit: string) =>
    saidAs(lab.slider(key, label, refresh, withUnit(unit)), { name })
  const inletPressure = () => amount('P1', 'P entrada (abs.)', 'P₁', 'kPa')
  // A preset carries the fluid, the points, Q and P1 together, because its shape only shows the
  // intended effect at that flow and pressure.
  const presets = Object.entries(PipePresets).map(([label, preset]) => lab.entry(label, preset, refresh))
  const controls = [
    tgRow(unsaid(lab.segmented('modo', 'Modo', changeMode))),
    rowsWhen(lab, () => settings.modo !== 'torricelli', [
      substanceList(lab.select('fluido', 'Fluido', refresh)),
      lab.showWhen(inMode('venturi'), substanceList(lab.select('mano', 'Manómetro', refresh))),
    ]),
    rowsWhen(
      lab,
      inMode('tubo'),
      [amount('Q', 'Caudal Q', 'Q', 'L/s'), inletPressure()],
      tgExamples(presets),
      pointControls(lab, refresh),
      tgNote(HOW_TO_SHAPE),
    ),
    rowsWhen(lab, inMode('venturi'), [
      amount('D1', 'Diámetro D₁', 'D₁', 'cm'),
      amount('D2', 'Garganta D₂', 'D₂', 'cm'),
      amount('Qv', 'Caudal Q', 'Q', 'L/s'),
      saidAs(lab.slider('Cd', 'Coef. de descarga Cd', refresh), { name: 'Cd' }),
      inletPressure(),
    ]),
    rowsWhen(lab, inMode('torricelli'), [
      amount('H', 'Agua sobre el orificio H', 'H', 'm'),
      amount('y', 'Orificio sobre el suelo', 'y', 'm'),
      amount('D', 'Diámetro del tanque', 'D', 'm'),
      amount('d', 'Diámetro del orificio', 'd', 'cm'),
      lab.select('orif', 'Orificio', refresh),
    ]),
  ]
  return {
    ...bench.view({
      isCalculator: true,
      controls,
      transport: transportRow(clock, lab.showWhen(inMode('torricelli'), tgButton('↺ Llenar', refill))),
      overGraph: [
        rowsWhen(lab, inMode('tubo'), unsaid(lab.segmented('grafT', 'Gráfica', refresh))),
        rowsWhen(lab, inMode('torricelli'), unsaid(lab.segmented('grafK', 'Gráfica', refresh))),
      ],
    }),
    menu: () => [lab.choices('modo', 'Modo', refill)],
  }
})

/**
 * The tab's callback reads this constant, so that callback must not run before the module has
 * finished loading.
 */
const HOW_TO_SHAPE =
  'Arrastra en el tubo los círculos (radio de cada punto) y los rombos (altura). Los radios y las alturas se dibujan exagerados; los valores son los rotulados.'
