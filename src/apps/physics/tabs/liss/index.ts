/*
 * Assembles the Lissajous tab: the controls, the oscilloscope canvas, the clock and the
 * explanations. The controls write to the shared live settings, which the run reads at each step
 * to move the spot and extend the trail. The clock then renders, which ages the trail and paints,
 * and refreshes the live readings. A change of figure wipes the trail and explains the figure
 * anew, whereas a change that only affects the look just redraws. Whoever changes the phase or its
 * drift must also start the drift again.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import './style.css'
import { approximateRatio } from '../../../../domain/physics/waves/lissajous.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import {
  tgButton,
  tgExamples,
  tgFill,
  tgNote,
  tgRow,
  tgSegmented,
  tgTextField,
} from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatReadings } from '../../kit/format.ts'
import { createInstrument } from '../../kit/instrument.ts'
import { defineTab, type Lab, simulationView, transportRow } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import { startRun } from './run.ts'
import { drawScope, PALETTE } from './scope.ts'
import { FIELDS, LissajousPresets, type LissajousState, modelOf, ratioText, readRatio } from './settings.ts'
import { describeLissajous, formatPhase, lissajousNotes, lissajousSteps, roundPhase } from './texts.ts'

export default defineTab('figuras de Lissajous', FIELDS, (lab) => {
  const { settings } = lab
  const run = startRun(settings)
  let lastFrame = 0

  const canvas = h('canvas.ls-canvas', { role: 'img' })
  // The painter refers to the clock, which is declared further down, so it must not run before
  // that declaration has been reached or the access would throw.
  const scope = createInstrument(lab, canvas, PALETTE, (face) =>
    drawScope(face, settings, run, !clock.running()),
  )
  const [caption, live, notes] = [h('p.tg-big', { 'aria-live': 'polite' }), h('p.ph-live'), h('div')]
  const steps = lab.steps(() => lissajousSteps(modelOf(settings, settings.delta)))
  const clock = lab.clock({
    step: run.step,
    render,
    readouts,
    onToggle: scope.redraw,
    autoplay: true,
    scene: canvas,
  })

  function render() {
    const now = performance.now() / 1000
    // The trail fades in real time, not in that of the clock. The cap of 0.1 s keeps a long gap
    // between frames, and the first frame, where lastFrame is still 0, from wiping out the glow at
    // once.
    run.fade(Math.min(0.1, now - lastFrame))
    lastFrame = now
    scope.paint()
  }
  function readouts() {
    const [x, y] = run.spotAt(run.t).map((value) => formatFixed(value, 2))
    setText(
      live,
      formatReadings(
        `t = ${formatFixed(run.t, 2)} s`,
        `δ = ${formatPhase(run.phaseAt(run.t))}°`,
        `x = ${x} div`,
        `y = ${y} div`,
      ),
    )
  }

  // Describes the figure at the phase of the settings. The phase reached by drifting appears only
  // in the readouts, so this need not run on each frame.
  function explain() {
    const model = modelOf(settings, settings.delta)
    const ratio = approximateRatio(settings.a, settings.b)
    canvas.ariaLabel = `Osciloscopio en modo X-Y: figura de Lissajous ${ratio ? `${ratio.p} a ${ratio.q}` : 'de razón irracional'} con desfase ${formatDecimal(settings.delta, 4)} grados.`
    setText(caption, describeLissajous(model, run.drift.speed))
    tgFill(notes, lissajousNotes(model, run.drift.speed).map(tgNote))
    steps.refresh()
    readouts()
  }
  function wipe() {
    // Places lit by the former figure would otherwise be joined by a line to those of the new one.
    run.trail = []
    scope.redraw()
  }
  function change() {
    wipe()
    explain()
  }
  function setPhase(changes: Partial<LissajousState> = {}) {
    // The settings go first, because startDrift copies the drift speed from them and anchors the
    // phase at the present time.
    lab.assign(changes)
    run.startDrift()
    change()
  }
  function changeDriftSpeed() {
    // The run still holds the old speed here, so this is the phase really reached: 30° after 10 s
    // at 20°/s is 230°. Saving it before the drift starts again lets the figure go on without a
    // jump, and for that reason the trail is kept too.
    lab.assign({ delta: run.phaseAt(run.t) % 360 })
    run.startDrift()
    explain()
  }
  function restart() {
    // The time has to be reset before the drift is anchored; otherwise the phase would start away
    // from the chosen one by the speed times the old time.
    run.t = 0
    setPhase()
  }
  // Applies the saved settings, since a new run has no drift yet, and fills in the texts for the
  // first time.
  setPhase()

  const presets = LissajousPresets.map(([label, { igual, ...figure }]) => ({
    label,
    // Amplitudes are read when the preset is chosen. The circle needs equal ones, so it copies A
    // into B: from A = 3 and B = 2 it makes both 3. The other figures keep B.
    run: () => setPhase({ ...figure, deriva: false, B: igual ? settings.A : settings.B }),
  }))
  const phases = tgSegmented<string>('Desfase', PHASES, '', (degrees) => setPhase({ delta: Number(degrees) }))
  // A phase outside the four options, such as 30°, matches none of them.
  lab.watch(() => phases.set(String(settings.delta)))
  const tenths = (value: number) => formatFixed(value, 1)

  return {
    ...simulationView({
      controls: [
        tgExamples(presets, 'Figuras de partida'),
        tgRow(
          lab.slider('A', 'A (div)', change, tenths),
          lab.slider('B', 'B (div)', change, tenths),
          // Their ratio tells of both.
          unsaid(lab.slider('a', 'a (ωx)', change, formatDecimal)),
          unsaid(lab.slider('b', 'b (ωy)', change, formatDecimal)),
        ),
        tgRow(saidAs(ratioField(lab, change), { name: 'a:b' })),
        tgRow(
          lab.slider('delta', 'δ', setPhase, (degrees) => `${formatDecimal(degrees, 4)}°`, withinTurn),
          unsaid(phases),
        ),
        tgRow(
          lab.checkbox('deriva', 'Desfase que deriva', () =>
            setPhase({ delta: roundPhase(run.phaseAt(run.t)) }),
          ),
          lab.showWhen(
            () => settings.deriva,
            lab.slider('vDeriva', 'Ω', changeDriftSpeed, (speed) => `${formatDecimal(speed)}°/s`),
          ),
        ),
        tgRow(
          unsaid(
            lab.slider('tau', 'Persistencia', scope.redraw, (tau) =>
              tau === FIELDS.tau.max ? '∞' : `${tenths(tau)} s`,
            ),
          ),
        ),
        tgRow(
          lab.checkbox('completa', 'Figura completa', scope.redraw),
          lab.checkbox('tang', 'Tangencias', scope.redraw),
          lab.checkbox('comps', 'Componentes y guías', scope.redraw),
        ),
      ],
      scene: h('.ls-osc.plot', {}, canvas),
      transport: transportRow(clock, restart, tgButton('Borrar pantalla', wipe)),
      output: [caption, live, tgNote(ABOUT_SCREEN), steps.el, notes],
    }),
    menu: () => [{ label: 'Figuras', children: presets }],
  }
})

function ratioField(lab: Lab<typeof FIELDS>, onChange: () => void) {
  const title = 'Razón a:b; admite decimales, fracciones y √'
  const field = tgTextField('Razón a : b', '', commit, { title, w: '7.5em' })
  function commit(razon: string) {
    const ratio = readRatio(razon)
    if (!ratio) {
      lab.ctx.toast('Escribe la razón como «3:4», «1,5:2» o «√2:1» (números entre 0 y 20).', 'error')
      // A refused text leaves the settings and the figure as they were.
      return false
    }
    // What the numbers say by themselves is the same ratio whoever wrote it, also when it is taken back.
    lab.assign({ ...ratio, razon: razon === `${ratio.a}:${ratio.b}` ? '' : razon })
    onChange()
    return true
  }
  // Moving the sliders rewrites the field as well: after typing √2:1, setting b to 2 shows √2:2,
  // as the side that still holds its value keeps its typed form.
  lab.watch(() => field.set(ratioText(lab.settings)))
  return field
}

/** −90° is 270°. */
const withinTurn = (degrees: number) =>
  degrees >= 0 && degrees <= 360 ? degrees : ((degrees % 360) + 360) % 360

/**
 * Kept as strings to match the phase that the watcher passes as one. The tab's callback reads
 * these constants, so it can only run once the module has loaded this far.
 */
const PHASES = [0, 45, 90, 180].map((degrees) => [String(degrees), `${degrees}°`] as const)
const ABOUT_SCREEN =
  'Osciloscopio en modo X-Y. Pantalla de 8 × 8 divisiones; a la izquierda, la señal vertical y(t); abajo, la horizontal x(t).'
