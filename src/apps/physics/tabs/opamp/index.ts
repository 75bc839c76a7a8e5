import './style.css'
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  OPAMP_GROUPS,
  OpAmpConfigTable,
  type ParamKey,
} from '../../../../domain/physics/op-amp/configurations.ts'
import {
  formAndFigure,
  tgButton,
  tgError,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
} from '../../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createOscilloscope } from '../../kit/oscilloscope.ts'
import { createReadouts, setText } from '../../kit/readouts.ts'
import { type Channel, channelsOf, colorOf, isVisible } from './channels.ts'
import { idealRelationText, opAmpFormulaSteps } from './formulas.ts'
import {
  componentEditor,
  configurationSelect,
  offerField,
  opAmpModelPanel,
  signalSourcePanels,
  variantControl,
} from './panels.ts'
import { figuresOf, liveLine, readChannel, scopeData } from './readings.ts'
import { buildOpAmpSchematic } from './schematic.ts'
import { type Session, startSession } from './session.ts'
import { CONFIG_IDS, choiceOf, MOST_ZOOM, OPAMP_FIELDS, readExperiment } from './settings.ts'
import { createTransferView } from './transfer.ts'
import { isComparator, opAmpWarnings } from './warnings.ts'

export default defineTab('amplificador operacional', OPAMP_FIELDS, (lab) => {
  const { settings } = lab
  const latest = createLatest()
  const scope = createOscilloscope('Osciloscopio: entradas y salida frente al tiempo')
  const transfer = createTransferView(lab)
  const table = createReadouts()
  const steps = lab.steps(() =>
    session ? opAmpFormulaSteps(session.experiment, session.simulator.circuit.noiseGain) : [],
  )
  const [variant, sources, editorPlace, figure] = [h('div'), h('.oa-stack'), h('div'), h('.oa-fig')]
  /** Among the fields: on a phone the oscilloscope is far below them. */
  const failure = h('div')
  const [relation, live, chips] = [
    h('p.tg-big'),
    h('p.ph-live'),
    h('.oa-chips', { role: 'group', 'aria-label': 'Canales del osciloscopio' }),
  ]
  const [notices, results] = [
    h('.oa-stack', { 'aria-live': 'polite' }),
    h('.oa-stack', {}, relation, table.el, tgSection('Fórmulas y pasos', steps.el)),
  ]
  let session: Session | undefined
  let schematic: ReturnType<typeof buildOpAmpSchematic>
  let editor: ReturnType<typeof componentEditor>
  let channels: Channel[] = []
  /** The time that the current's dots have yet to move. */
  let unflowed = 0

  const clock = lab.clock({
    dt: 1 / 120,
    step(dt) {
      if (!session) return
      if (!lab.reducedMotion) unflowed += dt
      if (session.step(dt)) showWarnings(session)
    },
    render: draw,
    readouts: showLiveLine,
  })
  lab.onDestroy(scope.destroy)
  lab.onDestroy(latest.cancel)

  function draw() {
    if (!session) {
      scope.show(undefined, 1)
      return transfer.show(undefined)
    }
    const { experiment, largestCurrent } = session
    const { record, k, moment } = session.present()
    const progress = session.beam()
    scope.show(scopeData(session, channels, settings), progress)
    const hasTransfer = settings.xy && experiment.signals.length === 1
    transfer.show(hasTransfer ? { experiment, record, progress } : undefined)
    const visible = channels.filter((channel) => isVisible(settings, channel))
    schematic.update({
      shareOf: (part) => (moment?.i[part] ?? Number.NaN) / largestCurrent,
      seconds: unflowed,
      lim: isComparator(experiment) ? 0 : (record.lim[k] ?? 0),
      readings: Object.fromEntries(visible.map((channel) => [channel.key, readChannel(session!, channel)])),
    })
    unflowed = 0
  }

  function showLiveLine() {
    setText(live, session ? liveLine(session, channels) : '')
  }

  function showWarnings({ experiment, sweep, simulator }: Session) {
    const warnings = opAmpWarnings(experiment, sweep, simulator)
    if (notices.textContent === warnings.map(({ text }) => text).join('')) return
    tgFill(
      notices,
      warnings.map(({ text, isGrave }) => h('p.verdict', { 'data-ok': isGrave && 'false' }, text)),
    )
  }

  function show(started: Session | undefined) {
    session = started
    results.hidden = !started
    failure.replaceChildren()
    scope.el.ariaBusy = 'false'
    tgFill(chips, channels.map(chipOf))
    if (started) {
      relation.textContent = idealRelationText(started.experiment)
      table.set(figuresOf(started, channels.find(({ key }) => key === 'vo')!))
      editor.setRail(started.experiment.opamp.Vsat)
      showWarnings(started)
      steps.refresh()
    } else notices.replaceChildren()
    draw()
    showLiveLine()
  }

  function chipOf(channel: Channel) {
    const { n, name, title, key, unit } = channel
    const scale = session ? ` · ${formatEngineering(session.scales[key]!.div, unit)}/div` : ''
    const chip = h(
      'button.chip',
      { type: 'button', title, style: `--oa-c: ${colorOf(channel)}` },
      `CH${n} ${name}${scale}`,
    )
    chip.ariaPressed = String(isVisible(settings, channel))
    chip.onclick = () => {
      settings.ocultos[`${settings.cfg}:${key}`] = isVisible(settings, channel)
      lab.persist()
      chip.ariaPressed = String(isVisible(settings, channel))
      draw()
    }
    return chip
  }

  function rebuild() {
    schematic = buildOpAmpSchematic(settings, pick)
    figure.replaceChildren(schematic.el)
    scope.el.ariaBusy = 'true'
    latest.run(
      (signal) => startSession(readExperiment(settings), signal, lab.reducedMotion),
      show,
      ({ message }) => {
        clock.pause()
        show(undefined)
        tgFill(failure, tgError(message))
      },
    )
  }

  function pick(picked: ParamKey | number) {
    if (typeof picked === 'string') editor.pick(picked)
    else offerField(sources.children[picked]!.querySelector('label:not([hidden]) > input')!)
  }

  /** The circuit has other parts, inputs or channels. */
  function reshape() {
    session = undefined
    channels = channelsOf(choiceOf(settings))
    editor = componentEditor(lab, rebuild)
    editorPlace.replaceChildren(editor.el)
    tgFill(sources, signalSourcePanels(lab, rebuild))
    rebuild()
  }
  function configure() {
    tgFill(variant, variantControl(lab, reshape))
    reshape()
  }
  function zoom(by: number) {
    lab.assign({ zoomT: Math.max(-MOST_ZOOM, Math.min(MOST_ZOOM, settings.zoomT + by)) })
    rebuild()
  }
  configure()

  return {
    content: formAndFigure({
      form: h(
        '.oa-stack',
        {},
        configurationSelect(lab, configure),
        variant,
        figure,
        tgNote('Toca un componente del esquema para cambiar su valor; toca un generador para ir a su señal.'),
        editorPlace,
        failure,
        sources,
        opAmpModelPanel(lab, rebuild),
      ),
      figure: h(
        '.oa-stack',
        {},
        scope.el,
        chips,
        notices,
        live,
        transportRow(clock, rebuild),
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
    answer: scope.el,
    menu: () => [
      ...Object.entries(OPAMP_GROUPS).map(([group, label]) => ({
        label,
        children: CONFIG_IDS.filter((cfg) => OpAmpConfigTable[cfg].group === group).map((cfg) =>
          lab.entry(OpAmpConfigTable[cfg].name, { cfg }, configure),
        ),
      })),
      ...lab.choices('modo', 'Modelo del op-amp', rebuild).children,
    ],
  }
})
