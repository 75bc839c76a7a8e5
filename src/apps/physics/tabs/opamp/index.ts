/*
 * Builds the op-amp tab: the circuit form on one side, the oscilloscope, channel chips, transfer
 * view and readouts on the other. A change in the form calls `start`, which reads the settings
 * into an experiment and starts a session; `show` then stores that session and rewrites the
 * results from it. The clock steps the session and calls `draw`. All of them share `session`,
 * which is undefined until a start succeeds and again after a reshape or a refusal, so each reader
 * handles its absence.
 */
import './style.css'
import { OPAMP_GROUPS, OpAmpConfigTable } from '../../../../domain/physics/op-amp/configurations.ts'
import {
  formAndFigure,
  tgButton,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
} from '../../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { isTextField } from '../../../../shell/ui/text-field.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createOscilloscope } from '../../kit/oscilloscope.ts'
import { createReadouts, setText } from '../../kit/readouts.ts'
import { createCircuitForm } from './circuit-form.ts'
import { idealRelationText, opAmpFormulaSteps } from './formulas.ts'
import { channelChips } from './panels.ts'
import { figuresOf, liveLine, partsLine, schematicFrame, scopeData } from './readings.ts'
import { type Session, startSession } from './session.ts'
import { CONFIG_IDS, MOST_ZOOM, OPAMP_FIELDS, readExperiment } from './settings.ts'
import { createTransferView } from './transfer.ts'
import { opAmpWarnings } from './warnings.ts'

export default defineTab('amplificador operacional', OPAMP_FIELDS, (lab) => {
  const { settings } = lab
  let session: Session | undefined
  /** The time that the current's dots have yet to move. */
  let unflowed = 0
  const latest = createLatest()
  const scope = createOscilloscope('Osciloscopio: entradas y salida frente al tiempo')
  const transfer = createTransferView(lab)
  const table = createReadouts()
  // Reads `session` whenever the steps are refreshed, so `show` must store the new session before
  // it calls `refresh`.
  const steps = lab.steps(() =>
    session ? opAmpFormulaSteps(session.experiment, session.simulator.circuit.noiseGain) : [],
  )
  const [relation, parts, live, notices, chips] = [
    h('p.tg-big'),
    h('p.note'),
    h('p.ph-live'),
    h('.oa-stack', { 'aria-live': 'polite' }),
    h('.oa-chips', { role: 'group', 'aria-label': 'Canales del osciloscopio' }),
  ]
  const answer = h('.tg-out', {}, relation, parts, live)
  const results = h('.oa-stack', {}, table.el, tgSection('Fórmulas y pasos', steps.el))
  const clock = lab.clock({
    dt: 1 / 120,
    step(dt) {
      if (!session) return
      // Adds up over the clock steps between two draws: two steps leave 2/120 s for the next one
      // to move the dots by. With reduced motion it stays 0.
      if (!lab.reducedMotion) unflowed += dt
      // The warnings are worked out again only when the step reports true.
      if (session.step(dt)) showWarnings()
    },
    render: draw,
    readouts: () => setText(live, session ? liveLine(session) : ''),
  })
  lab.onDestroy(scope.destroy)
  lab.onDestroy(latest.cancel)
  const circuit = createCircuitForm(lab, forget, start)
  // Called before the form swaps in other parts or channels. Dropping the session keeps `draw`
  // from animating the new schematic with the old circuit's values until the next start delivers.
  function forget() {
    session = undefined
  }

  function start() {
    scope.el.ariaBusy = 'true'
    latest.run(
      (signal) => startSession(readExperiment(settings), signal, lab.reducedMotion),
      show,
      ({ message }) => {
        // Stops the clock first, then shows the message in the form and hides the results.
        clock.pause()
        show(undefined, message)
      },
    )
  }

  function draw() {
    scope.show(session && scopeData(session, settings), session?.beam() ?? 1)
    transfer.show(session)
    if (session) circuit.animate(schematicFrame(session, settings, unflowed))
    // Cleared also when nothing was animated, so that the dots do not jump later.
    unflowed = 0
  }

  function showWarnings() {
    const warnings = session ? opAmpWarnings(session) : []
    // The notices are a live region, and rewriting the same text could make a screen reader
    // announce it again.
    if (notices.textContent === warnings.map(({ text }) => text).join('')) return
    tgFill(
      notices,
      warnings.map(({ text, isGrave }) => h('p.verdict', { 'data-ok': isGrave && 'false' }, text)),
    )
  }

  function show(started: Session | undefined, refusal?: string) {
    session = started
    answer.hidden = results.hidden = !started
    circuit.refuse(refusal)
    scope.el.ariaBusy = 'false'
    // Needs the session stored above for its scales, and runs without one too, so the chips remain
    // after a refusal.
    tgFill(chips, channelChips(lab, draw, session?.scales))
    if (started) {
      // Written anew also where it is the same: what it was computed with may be other than before.
      relation.textContent = idealRelationText(started.experiment)
      setText(parts, partsLine(started.experiment))
      table.set(figuresOf(started))
      // Relies on the editor that `configure` has built, since `setRail` goes straight to it.
      circuit.setRail(started.experiment.opamp.Vsat)
      steps.refresh()
    }
    showWarnings()
    draw()
    setText(live, session ? liveLine(session) : '')
  }

  function zoom(by: number) {
    // The zoom stays between −MOST_ZOOM and MOST_ZOOM; at an end, a further press leaves it there.
    // A new session is started either way.
    lab.assign({ zoomT: Math.max(-MOST_ZOOM, Math.min(MOST_ZOOM, settings.zoomT + by)) })
    start()
  }
  // Fills the circuit-dependent parts of the form and, through its change, starts the first
  // session. It comes after the declarations because `start` and `show` use them.
  circuit.configure()

  return {
    content: formAndFigure({
      form: circuit.el,
      figure: h(
        '.oa-stack',
        {},
        scope.el,
        chips,
        answer,
        notices,
        transportRow(clock, start),
        tgRow(
          tgButton('− t/div', () => zoom(-1), { title: 'Menos tiempo por división (acercar)' }),
          tgButton('+ t/div', () => zoom(1), { title: 'Más tiempo por división (alejar)' }),
        ),
        tgRow(
          lab.checkbox('fantasma', 'Ideal de fantasma', draw),
          lab.checkbox('corrientes', 'Corrientes', draw),
          lab.showWhen(
            () => Object.keys(OpAmpConfigTable[settings.cfg].inputs).length === 1,
            lab.checkbox('xy', 'Vista XY', draw),
          ),
        ),
        tgNote(
          'Rojo: salida saturada en ±Vsat · ámbar: limitada por el slew rate · a trazos: la salida ideal.',
        ),
        transfer.el,
      ),
      details: results,
    }),
    // While someone types in a text field the answer is the written result; otherwise it is the
    // oscilloscope.
    answer: () => (isTextField(document.activeElement) ? answer : scope.el),
    // Another circuit needs `configure`, which rebuilds the variant, the editor and the sources;
    // another op-amp model needs only `change`.
    menu: () => [
      ...Object.entries(OPAMP_GROUPS).map(([group, label]) => ({
        label,
        children: CONFIG_IDS.filter((cfg) => OpAmpConfigTable[cfg].group === group).map((cfg) =>
          lab.entry(OpAmpConfigTable[cfg].name, { cfg }, circuit.configure),
        ),
      })),
      ...lab.choices('modo', 'Modelo del op-amp', circuit.change).children,
    ],
  }
})
