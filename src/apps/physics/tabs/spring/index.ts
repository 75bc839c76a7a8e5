import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import './style.css'
import {
  criticalDamping,
  type Regime,
  type SpringModel,
} from '../../../../domain/physics/mechanics/oscillator.ts'
import { tgButton, tgNote, tgRow, tgSlider } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatMeasure, formatReadings } from '../../kit/format.ts'
import { defineTab, type Lab, simulationView, type TabView, transportRow } from '../../kit/lab.ts'
import { createEnergyBars, setText } from '../../kit/readouts.ts'
import { resonanceCurve } from './resonance.ts'
import { startRun } from './run.ts'
import { drawScene, sceneBounds } from './scene.ts'
import { FIELDS, withFrequency } from './settings.ts'
import { COMPARISON, springSteps } from './steps.ts'

export default defineTab('masa-resorte', FIELDS, massSpring, withFrequency)

function massSpring(lab: Lab<typeof FIELDS>): TabView {
  const { settings } = lab
  let run = startRun(settings)
  let fittedTo = 0

  const scene = lab.plane({
    label: 'Masa-resorte',
    style: settings.style,
    axes: false,
    margin: 0.03,
    bounds: () => sceneBounds(run),
    draw: (ctx, vp, colors, { labels }) => drawScene({ ctx, vp, colors, labels }, run, settings.vecs),
  })
  const resonance = lab.plane({ style: settings.resStyle, ...resonanceCurve(() => run.model.datos) })
  const charts = CHARTS.map(({ of, label, ...series }) => ({ of, ...lab.chart({ label, series: [series] }) }))
  const [regime, period, live] = [h('p.sp-reg.ph-dotted'), h('p.tg-big'), h('p.ph-live')]
  const energy = createEnergyBars([
    { name: 'Cinética ½mv²', tone: 'plot-3' },
    { name: 'Potencial ½kx²', tone: 'plot-1' },
    { name: 'Disipada ∫bv²dt', tone: 'plot-5' },
    { name: 'Trabajo de F(t)', tone: 'plot-6', apart: true },
  ])
  const runaway = h('p.verdict', { dataset: { ok: 'false' } }, NOTES.runaway)
  const steps = lab.steps(() => springSteps(run))
  const clock = lab.clock({ step: (dt) => run.step(dt), render, readouts })

  function render() {
    if (fittedTo === run.L) scene.redraw()
    else scene.fit()
    fittedTo = run.L
    for (const chart of charts) chart.push(run.state.t, [run.state[chart.of]])
  }

  function readouts() {
    const { t, x, v, a } = run.state
    setText(
      live,
      formatReadings(
        `t = ${formatFixed(t, 2)} s`,
        `x = ${formatFixed(x, 3)} m`,
        `v = ${formatFixed(v, 3)} m/s`,
        `a = ${formatFixed(a, 2)} m/s²`,
      ),
    )
    const { K, U, dis } = run.model.energia(t, run.work)
    energy.set([K, U, dis, settings.forced ? run.work : null])
  }

  function restart() {
    run = startRun(settings)
    const { datos } = run.model
    regime.dataset.reg = datos.regime
    regime.textContent = regimeText(datos)
    period.textContent = formatReadings(
      ...ownPeriod(datos),
      `ω₀ = ${formatMeasure(datos.w0, 'rad/s', 5)}`,
      ...(run.hanging ? [`Δ = mg/k = ${formatMeasure(run.stretch, 'm')}`] : []),
    )
    runaway.hidden = !datos.resonancia
    for (const chart of charts) chart.clear()
    fittedTo = 0
    resonance.fit()
    steps.refresh()
    render()
    readouts()
  }
  restart()

  return simulationView({
    isCalculator: true,
    controls: createControls(lab, restart, scene.redraw),
    scene: scene.el,
    transport: transportRow(clock, restart),
    output: [
      regime,
      period,
      live,
      energy.el,
      runaway,
      lab.showWhen(() => !settings.x0 && !settings.v0 && !settings.forced, tgNote(NOTES.rest)),
      ...charts.map(({ el }) => el),
      lab.showWhen(() => settings.forced, h('.sp-resonance', {}, h('h4', {}, NOTES.curve), resonance.el)),
      steps.el,
      lab.showWhen(() => settings.mode === 'vertical', tgNote(NOTES.vertical)),
      lab.showWhen(() => settings.mode === 'horizontal', tgNote(NOTES.horizontal)),
      lab.reducedMotion && tgNote(NOTES.reducedMotion),
    ],
  })
}

function createControls(lab: Lab<typeof FIELDS>, restart: () => void, redraw: () => void) {
  const { settings } = lab
  function setDamping(b: number) {
    lab.assign({ b })
    restart()
  }
  const naturalFrequency = () => Math.sqrt(settings.k / settings.m)
  /** The slider goes from slow to three times the resonance; the frequency stays where the spring is another. */
  function setFrequency(ratio: number) {
    lab.assign({ w: ratio * naturalFrequency() })
    restart()
  }
  const frequency = tgSlider(
    'ω (rad/s)',
    1,
    0.05,
    3,
    0.01,
    setFrequency,
    (ratio) => formatDecimal(ratio * naturalFrequency(), 4),
    (w) => w / naturalFrequency(),
    [1e-9, 1e9],
  )
  lab.watch(() => frequency.set(settings.w / naturalFrequency()))
  return [
    tgRow(unsaid(lab.segmented('mode', 'Montaje', restart))),
    tgRow(
      lab.slider('m', 'm (kg)', restart),
      lab.slider('k', 'k (N/m)', restart),
      lab.slider('x0', 'x₀ (m)', restart),
      lab.slider('v0', 'v₀ (m/s)', restart),
      lab.slider('b', 'b (kg/s)', restart, (b) => formatFixed(b, 2)),
    ),
    tgRow(
      tgButton('b = b_c (crítico)', () => setDamping(criticalDamping(settings.m, settings.k)), {
        title: 'Pone b = 2√(km): amortiguamiento crítico',
      }),
      tgButton('b = 0', () => setDamping(0)),
    ),
    lab.checkbox('forced', 'Fuerza externa F₀·cos(ωt)', restart),
    lab.showWhen(
      () => settings.forced,
      h(
        '.row.sp-drive',
        {},
        lab.slider('F0', 'F₀ (N)', restart),
        frequency,
        tgButton('ω = ω₀ (resonancia)', () => setFrequency(1)),
      ),
    ),
    lab.checkbox('vecs', 'Vectores v, a y fuerzas', redraw),
  ]
}

/** T and f of the motion that is seen; under a damper or a force, those without them by their own name. */
function ownPeriod({ regime, wd, forzado, w0 }: SpringModel['datos']): string[] {
  const named = (index: string, w: number) => [
    `T${index} = ${formatMeasure((2 * Math.PI) / w, 's', 5)}`,
    `f${index} = ${formatMeasure(w / (2 * Math.PI), 'Hz')}`,
  ]
  if (regime === 'libre' && !forzado) return named('', w0)
  const damped = wd > 0 ? named('', wd) : ['No oscila: no tiene periodo']
  return [...(forzado ? [] : damped), ...named('₀', w0)]
}

function regimeText({ regime, gam, w0 }: SpringModel['datos']) {
  const detail =
    regime === 'libre'
      ? 'b = 0'
      : `γ = ${formatDecimal(gam, 4)} s⁻¹ ${COMPARISON[regime]} ω₀ = ${formatDecimal(w0, 4)} rad/s`
  return `Régimen: ${REGIMES[regime]} (${detail})`
}

const REGIMES: Record<Regime, string> = {
  libre: 'sin amortiguamiento',
  sub: 'subamortiguado',
  critico: 'críticamente amortiguado',
  sobre: 'sobreamortiguado',
}

const CHARTS = [
  { of: 'x', label: 'Posición frente al tiempo', name: 'x(t) (m)', tone: 'plot-1' },
  { of: 'v', label: 'Velocidad frente al tiempo', name: 'v(t) (m/s)', tone: 'plot-3' },
  { of: 'a', label: 'Aceleración frente al tiempo', name: 'a(t) (m/s²)', tone: 'plot-4' },
] as const

const NOTES = {
  runaway:
    'Resonancia sin amortiguamiento: la amplitud crece con el tiempo; la escena se amplía para seguirla.',
  rest: 'Está en reposo en el equilibrio y nada lo empuja: no se mueve. Dale x₀, v₀ o una fuerza externa.',
  curve: 'Curva de resonancia: amplitud estacionaria X frente a ω',
  vertical:
    'x se mide hacia ABAJO desde el equilibrio. La potencial ½kx² junta la elástica y la gravitatoria (su suma, medida desde el equilibrio).',
  horizontal:
    'Mesa sin rozamiento: la única pérdida es el amortiguador (−bv). x se mide desde el equilibrio.',
  reducedMotion:
    'Tienes activada la reducción de movimiento: la animación solo corre cuando pulsas «Iniciar».',
}
