/*
 * Assembles the Doppler tab: a stage with the wavefronts, a graph, readouts, sound and a clock.
 * Two variables are shared by all of them, the scene planned from the settings and the current
 * time. A change of settings goes through update, which replans the scene, refits the views, picks
 * an instant and refreshes the texts. The running clock only moves the time and has the views and
 * live readout follow.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import './style.css'
import { textbookDopplerFrequency } from '../../../../domain/physics/waves/doppler.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { tgFill, tgNote, tgSection, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { nearestNamedPoint } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatMeasure } from '../../kit/format.ts'
import { defineTab, simulationView, transportRow } from '../../kit/lab.ts'
import { createLegend, withSwatch } from '../../kit/readouts.ts'
import { createControls } from './controls.ts'
import { drawGraph, graphBounds } from './graph.ts'
import { type DopplerScene, type Moment, momentOf, planPass } from './pass.ts'
import { drawScene } from './scene.ts'
import { FIELDS, speedLimits } from './settings.ts'
import { createSoundControls } from './sound.ts'
import {
  analysisRows,
  dopplerSteps,
  formatFrequency,
  formatHeard,
  formatSpacingAhead,
  regimeNote,
} from './texts.ts'

export default defineTab('efecto Doppler', FIELDS, (lab) => {
  const { settings } = lab
  // Returns a function, so the limit is worked out from the wave speed at each call and not fixed
  // when the tab is made.
  const within = (key: 'vs' | 'vo') => () => {
    const most = speedLimits(settings.v)[key]
    return [-most, most] as const
  }
  lab.limit({ vs: within('vs'), vo: within('vo') })
  // The scene is replaced as a whole by update. Callbacks must read this variable when they run,
  // since a copy kept from earlier would show the old plan.
  let scene = planPass(settings)
  let time = 0
  const now = () => momentOf(scene, settings, time)

  const stage = lab.plane<'A' | 'B' | 'L'>({
    label: 'Efecto Doppler: frentes de onda',
    style: settings.style,
    margin: 0.01,
    // The view is measured in wavelengths, 28 across and 16 high, which is why update refits it
    // when the wavelength changes.
    bounds: () => [-14 * scene.lam, 14 * scene.lam, -8 * scene.lam, 8 * scene.lam],
    // What the lateral observer hears is written where the name of that axis would be.
    letters: ['x', ''],
    draw: (ctx, vp, colors, { labels }) =>
      drawScene({ ctx, vp, colors, labels }, scene, now(), settings, lab.reducedMotion),
    hit(px, py, vp) {
      const [A, B, L] = now().observers
      return nearestNamedPoint(vp, { A: A.at, B: B.at, L: L.at }, px, py, 18)
    },
    onDrag(name, x, y) {
      // The settings keep where an observer starts, in wavelengths, so the distance covered since
      // then is taken off. With a wavelength of 2, a speed of 5 and a time of 2, dropping at x =
      // 16 gives (16 − 10) / 2 = 3.
      const start = clamp((x - settings.vo * time) / scene.lam, -14, 14)
      // The lateral observer answers to vertical movement alone, A and B to horizontal. During the
      // drag just the readouts follow; the scene is planned again when it ends.
      lab.assign(
        name === 'L' ? { dL: clamp(y / scene.lam, FIELDS.dL.min, FIELDS.dL.max) } : { [`x${name}`]: start },
      )
      readouts()
    },
    onDragEnd: update,
  })
  const graph = lab.plane({
    label: 'Frecuencia que oye el observador lateral',
    style: settings.gstyle,
    equal: false,
    fewTools: true,
    letters: ['t', 'f′'],
    bounds: () => graphBounds(scene),
    draw: (ctx, vp, colors, { labels, width }) => drawGraph({ ctx, vp, colors, labels }, scene, now(), width),
  })
  graph.el.classList.add('ph-graph')
  const [live, analysis] = [h('.dp-live'), h('.dp-analysis')]
  const steps = lab.steps(() => dopplerSteps(scene))
  const sound = createSoundControls(() => scene)
  const clock = lab.clock({ step, render, readouts })
  lab.onDestroy(sound.silence)

  function step(dt: number) {
    // Clock time is scaled so that half a second covers one period: a step of 0.1 s advances the
    // scene by 0.2 T.
    time += (dt * scene.T) / SECONDS_PER_PERIOD
    if (time <= scene.tEnd) return
    // The pass normally starts over at its end. With reduced motion it stays on the last instant
    // and the clock is paused.
    time = lab.reducedMotion ? scene.tEnd : 0
    if (lab.reducedMotion) clock.pause()
  }
  function render() {
    stage.redraw()
    graph.redraw()
  }
  function readouts() {
    tgFill(live, liveReadout(scene, now()))
  }
  function goTo(instant: number) {
    time = instant
    render()
    readouts()
  }

  function update() {
    const fittedTo = scene.lam
    scene = planPass(settings)
    // Refitting only on a new wavelength keeps the user's own pan and zoom through other changes.
    if (scene.lam !== fittedTo) stage.fit()
    graph.fit()
    // A running pass starts again from the beginning, while a paused one goes to the instant the
    // scene proposes.
    goTo(clock.running() ? 0 : scene.tSnap)
    const { M } = scene
    // The side is −1 below the wave speed, 0 exactly at it and 1 above.
    const badge = h('span.dp-regime', { dataset: { side: String(Math.sign(M - 1)) } }, scene.analysis.regimen)
    tgFill(
      analysis,
      h('p.tg-big', {}, `M = ${formatDecimal(M, 4)} `, badge),
      tgTable(['Magnitud', 'Valor'], analysisRows(scene)),
      tgNote(regimeNote(M)),
    )
    steps.refresh()
  }
  // The first call has to wait until the views, steps and clock exist, because update uses them
  // all.
  update()

  const legend = createLegend([
    { name: 'f′ (primer sonido)', tone: 'plot-6' },
    { name: 'segundo sonido (dentro del cono)', tone: 'plot-5' },
  ])
  legend.append(h('span', {}, 'eje: t (s) · la raya vertical es el instante de la escena'))
  return {
    ...simulationView({
      controls: createControls(lab, update, stage.redraw),
      scene: stage.el,
      transport: transportRow(clock, () => goTo(0)),
      output: [sound.el, graph.el, legend, live, analysis, tgNote(HOW_TO), tgSection('Pasos', steps.el)],
    }),
    onHide: sound.silence,
  }
})

function liveReadout({ base, s, T }: DopplerScene, { t, x, observers, spacing }: Moment) {
  const rows = observers.map(({ name, series, at, speed, heard }) => {
    // The side is −1 to the left of the source and 1 otherwise, level with it included. It means
    // ahead when it matches the direction s: with the source at 10 and s = 1, an observer at 4 is
    // behind.
    const lado = at[0] < x ? -1 : 1
    const isLateral = name === 'L'
    return [
      withSwatch(isLateral ? 'Lateral' : `Observador ${name}`, `var(--plot-${series + 1})`),
      isLateral ? `al lado, d = ${formatMeasure(at[1], 'm', 3)}` : lado === s ? 'delante' : 'detrás',
      formatHeard(heard) || '— aún no le llega',
      isLateral ? '—' : formatFrequency(textbookDopplerFrequency({ ...base, uo: speed, lado })),
    ]
  })
  // A null spacing behind stands for no measurement at all, so the one ahead is shown as a dash
  // too.
  const ahead = spacing.detras === null ? '—' : formatSpacingAhead(spacing.delante)
  return [
    tgNote(
      `t = ${formatMeasure(t, 's')} (${formatFixed(t / T, 1)} periodos) · fuente en x = ${formatMeasure(x, 'm')}`,
    ),
    tgTable(['', 'Dónde', 'Oye ahora', 'Fórmula del libro'], rows),
    tgNote(
      `λ medida sobre el dibujo: delante ${ahead} · detrás ${formatMeasure(spacing.detras ?? NaN, 'm')}`,
    ),
  ]
}

/**
 * The text below states this value in words, so the two have to change together.
 */
const SECONDS_PER_PERIOD = 0.5
const HOW_TO =
  'Arrastra los observadores (A, B y el lateral) sobre el dibujo. Un frente sale cada periodo T = 1/f y el reloj va a cámara lenta (un periodo cada 0,5 s).'
