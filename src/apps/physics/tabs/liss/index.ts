import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import './style.css'
import { approximateRatio, lissajousPoint } from '../../../../domain/physics/waves/lissajous.ts'
import {
  tgButton,
  tgError,
  tgExamples,
  tgFill,
  tgNote,
  tgRow,
  tgSegmented,
  tgTextField,
} from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatReadings } from '../../kit/format.ts'
import { createInstrument, pauseWhileUnseen } from '../../kit/instrument.ts'
import { defineTab, type Lab, simulationView, transportRow } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import { drawScope, PALETTE, type Signal } from './scope.ts'
import { FIELDS, LissajousPresets, type LissajousState, modelOf, ratioText, readRatio } from './settings.ts'
import { describeLissajous, formatPhase, lissajousNotes, lissajousSteps, roundPhase } from './texts.ts'

export default defineTab('figuras de Lissajous', FIELDS, (lab) => {
  const { settings } = lab
  let [t, realTime, lastFrame] = [0, 0, 0]
  let trail: Signal['trail'][number][] = []
  /** The phase is `settings.delta` at `since`, and gains `speed` degrees a second. */
  let drift = { since: 0, speed: 0 }
  const phaseAt = (instant: number) => settings.delta + drift.speed * (instant - drift.since)
  const modelAt = (instant: number) => modelOf(settings, phaseAt(instant))

  const canvas = h('canvas.ls-canvas', { role: 'img' })
  const scope = createInstrument(lab, canvas, PALETTE, (face) =>
    drawScope(face, { settings, t, modelAt, trail, realTime, isPaused: !clock.running() }),
  )
  const [caption, live, notes] = [h('p.tg-big', { 'aria-live': 'polite' }), h('p.ph-live'), h('div')]
  const steps = lab.steps(() => lissajousSteps(modelOf(settings, settings.delta)))
  const clock = lab.clock({ step, render, readouts, onToggle: scope.redraw, autoplay: true })
  pauseWhileUnseen(lab, clock, canvas)

  function step(dt: number) {
    t += dt
    trail.push({ at: lissajousPoint(modelAt(t), t), lit: realTime })
  }
  function render() {
    const now = performance.now() / 1000
    realTime += Math.min(0.1, now - lastFrame)
    lastFrame = now
    const faded =
      settings.tau === FIELDS.tau.max ? 0 : trail.findIndex(({ lit }) => realTime - lit < 4.6 * settings.tau)
    trail.splice(0, Math.max(faded - 1, trail.length - MOST_TRAIL_POINTS))
    scope.paint()
  }
  function readouts() {
    const [x, y] = lissajousPoint(modelAt(t), t).map((value) => formatFixed(value, 2))
    setText(
      live,
      formatReadings(
        `t = ${formatFixed(t, 2)} s`,
        `δ = ${formatPhase(phaseAt(t))}°`,
        `x = ${x} div`,
        `y = ${y} div`,
      ),
    )
  }

  function explain() {
    const model = modelOf(settings, settings.delta)
    const ratio = approximateRatio(settings.a, settings.b)
    canvas.ariaLabel = `Osciloscopio en modo X-Y: figura de Lissajous ${ratio ? `${ratio.p} a ${ratio.q}` : 'de razón irracional'} con desfase ${formatDecimal(settings.delta, 4)} grados.`
    setText(caption, describeLissajous(model, drift.speed))
    tgFill(notes, lissajousNotes(model, drift.speed).map(tgNote))
    steps.refresh()
    readouts()
  }
  function wipe() {
    trail = []
    scope.redraw()
  }
  function change() {
    wipe()
    explain()
  }
  function startDrift() {
    drift = { since: t, speed: settings.deriva ? settings.vDeriva : 0 }
  }
  function setPhase(changes: Partial<LissajousState> = {}) {
    lab.assign(changes)
    startDrift()
    change()
  }
  function changeDriftSpeed() {
    lab.assign({ delta: phaseAt(t) % 360 })
    startDrift()
    explain()
  }
  function restart() {
    t = 0
    setPhase()
  }
  setPhase()

  const presets = LissajousPresets.map(([label, { igual, ...figure }]) => ({
    label,
    run: () => setPhase({ ...figure, B: igual ? settings.A : settings.B }),
  }))
  const phases = tgSegmented<string>('Desfase', PHASES, '', (degrees) => setPhase({ delta: Number(degrees) }))
  lab.watch(() => phases.set(String(settings.delta)))
  const tenths = (value: number) => formatFixed(value, 1)

  return {
    ...simulationView({
      controls: [
        tgExamples(presets, 'Figuras de partida'),
        tgRow(
          lab.slider('A', 'A (div)', change, tenths),
          lab.slider('B', 'B (div)', change, tenths),
          lab.slider('a', 'a (ωx)', change, formatDecimal),
          lab.slider('b', 'b (ωy)', change, formatDecimal),
        ),
        ratioField(lab, change),
        tgRow(
          lab.slider('delta', 'δ', setPhase, (degrees) => `${formatDecimal(degrees, 4)}°`),
          phases,
        ),
        tgRow(
          lab.checkbox('deriva', 'Desfase que deriva', () => setPhase({ delta: roundPhase(phaseAt(t)) })),
          lab.showWhen(
            () => settings.deriva,
            lab.slider('vDeriva', 'Ω', changeDriftSpeed, (speed) => `${speed}°/s`),
          ),
        ),
        tgRow(
          lab.slider('tau', 'Persistencia', scope.redraw, (tau) =>
            tau === FIELDS.tau.max ? '∞' : `${tenths(tau)} s`,
          ),
        ),
        tgRow(
          lab.checkbox('completa', 'Figura completa', scope.redraw),
          lab.checkbox('tang', 'Tangencias', scope.redraw),
          lab.checkbox('comps', 'Componentes y guías', scope.redraw),
        ),
      ],
      scene: h('.ls-osc.drawing', {}, canvas),
      transport: transportRow(clock, restart, tgButton('Borrar pantalla', wipe)),
      output: [caption, live, tgNote(ABOUT_SCREEN), steps.el, notes],
    }),
    menu: () => [{ label: 'Figuras', children: presets }],
  }
})

function ratioField(lab: Lab<typeof FIELDS>, onChange: () => void) {
  const error = h('div')
  const title = 'Razón a:b; admite decimales, fracciones y √'
  const field = tgTextField('Razón a : b', '', commit, { title, w: '7.5em' })
  function commit(razon: string) {
    const ratio = readRatio(razon)
    if (!ratio)
      return tgFill(
        error,
        tgError('Escribe la razón como «3:4», «1,5:2» o «√2:1» (números entre 0 y 20).', field),
      )
    lab.assign({ ...ratio, razon })
    onChange()
  }
  lab.watch(() => {
    tgFill(error)
    field.set(ratioText(lab.settings))
  })
  return h('div', {}, tgRow(field), error)
}

/** Thirty seconds of the clock. */
const MOST_TRAIL_POINTS = 7200
const PHASES = [0, 45, 90, 180].map((degrees) => [String(degrees), `${degrees}°`] as const)
const ABOUT_SCREEN =
  'Osciloscopio en modo X-Y. Pantalla de 8 × 8 divisiones; a la izquierda, la señal vertical y(t); abajo, la horizontal x(t).'
