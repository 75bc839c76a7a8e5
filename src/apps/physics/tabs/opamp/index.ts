import './style.css'
import { formatDecimal, formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { longestPeriod } from '../../../../domain/physics/electricity/signal.ts'
import {
  OPAMP_GROUPS,
  OpAmpConfigTable,
  OpAmpModelPresets,
  type ParamKey,
} from '../../../../domain/physics/op-amp/configurations.ts'
import { extremesOf, SAMPLES, type SweepRecord } from '../../../../domain/physics/op-amp/simulator.ts'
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
import { formatReadings } from '../../kit/format.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createOscilloscope, type ScopeData } from '../../kit/oscilloscope.ts'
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
import { buildOpAmpSchematic } from './schematic.ts'
import { type Session, startSession } from './session.ts'
import { CONFIG_IDS, choiceOf, MOST_ZOOM, OPAMP_FIELDS, readExperiment, type Settings } from './settings.ts'
import { createTransferView } from './transfer.ts'
import { isComparator, opAmpWarnings } from './warnings.ts'

/** How long the beam takes across the screen. */
const SWEEP_SECONDS = 4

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
  /** Of the beam across the screen, and the time that the current's dots have yet to move. */
  let [progress, unflowed] = [1, 0]

  const clock = lab.clock({
    dt: 1 / 120,
    step(dt) {
      if (!session) return
      session.prepare()
      progress += dt / SWEEP_SECONDS
      unflowed += lab.reducedMotion ? 0 : dt
      if (progress < 1 || !session.advance()) return
      progress = 0
      showWarnings(session)
    },
    render: draw,
    readouts: showLiveLine,
  })
  lab.onDestroy(scope.destroy)
  lab.onDestroy(latest.cancel)

  const beam = () => (lab.reducedMotion ? 1 : Math.min(1, progress))

  /** The circuit where the beam is. */
  function present({ sweep, scales }: Session) {
    const record = sweep.real ?? sweep.ideal
    const k = Math.min(record.moments.length - 1, Math.round(beam() * (SAMPLES - 1)))
    const reading = ({ key, unit }: Channel) => {
      const value = record.traces[key]!.value[k] ?? Number.NaN
      return formatEngineering(Math.abs(value) < 1e-6 * scales[key]!.div ? 0 : value, unit, 3)
    }
    return { record, k, moment: record.moments[k], reading }
  }

  function draw() {
    const hasTransfer = settings.xy && session?.experiment.signals.length === 1
    scope.show(session && scopeData(session, channels, settings), beam())
    if (!session) return transfer.show(undefined)
    const { experiment, largestCurrent } = session
    const { record, k, moment, reading } = present(session)
    transfer.show(hasTransfer ? { experiment, record, progress: beam() } : undefined)
    schematic.update({
      shareOf: (part) => (moment?.i[part] ?? Number.NaN) / largestCurrent,
      seconds: unflowed,
      lim: isComparator(experiment) ? 0 : (record.lim[k] ?? 0),
      readings: Object.fromEntries(
        channels
          .filter((channel) => isVisible(settings, channel))
          .map((channel) => [channel.key, reading(channel)]),
      ),
    })
    unflowed = 0
  }

  function showLiveLine() {
    if (!session) return setText(live, '')
    const { k, moment, reading } = present(session)
    const { real, window, id } = session.experiment
    const vd = moment?.vd.at(id === 'schmitt' ? 0 : -1) ?? Number.NaN
    setText(
      live,
      formatReadings(
        `t = ${formatEngineering((Math.max(0, k) * window) / (SAMPLES - 1), 's', 3)}`,
        ...channels
          .filter(({ isExtra }) => !isExtra)
          .map((channel) => `${channel.name} = ${reading(channel)}`),
        ...(real ? [`v₊ − v₋ = ${formatEngineering(Math.abs(vd) < 1e-12 ? 0 : vd, 'V', 2)}`] : []),
      ),
    )
  }

  function showWarnings({ experiment, sweep, simulator }: Session) {
    const warnings = opAmpWarnings(experiment, sweep, simulator)
    if (notices.textContent === warnings.map(({ text }) => text).join('')) return
    tgFill(
      notices,
      warnings.map(({ text, isGrave }) => h('p.tg-verdict', { 'data-ok': isGrave && 'false' }, text)),
    )
  }

  function show(started: Session | undefined) {
    session = started
    progress = 1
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
      (signal) => startSession(readExperiment(settings), signal),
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
  const entry = (label: string, changes: Partial<Settings>, then: () => void) => ({
    label,
    run() {
      lab.assign(changes)
      then()
    },
  })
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
          entry(OpAmpConfigTable[cfg].name, { cfg }, configure),
        ),
      })),
      entry('Op-amp ideal', { modo: 'ideal' }, rebuild),
      entry('Op-amp real', { modo: 'real' }, rebuild),
    ],
  }
})

/** The output comes first: it has the left scale. */
function scopeData(
  { experiment, sweep, previous, scales }: Session,
  channels: Channel[],
  settings: Settings,
): ScopeData {
  const model = settings.modelo === 'propio' ? 'propio' : OpAmpModelPresets[settings.modelo].name
  const shown = channels
    .filter((channel) => isVisible(settings, channel))
    .sort((one, other) => Number(other.key === 'vo') - Number(one.key === 'vo'))
  return {
    tdiv: experiment.window / 10,
    header:
      (sweep.real ? `REAL · ${model}` : 'IDEAL') +
      (Number.isFinite(longestPeriod(experiment.signals)) ? ' · disparo CH1 ↑' : ''),
    channels: shown.map(({ key, ...channel }) => ({
      ...channel,
      scale: scales[key]!,
      trace: (sweep.real ?? sweep.ideal).traces[key]!,
      previous: (previous?.real ?? previous?.ideal)?.traces[key],
      ghost: key === 'vo' && sweep.real && settings.fantasma ? sweep.ideal.traces.vo : undefined,
      lim: key === 'vo' && !isComparator(experiment) ? sweep.real?.lim : undefined,
    })),
  }
}

function figuresOf({ experiment: { opamp, window }, sweep }: Session, { name, unit }: Channel) {
  const range = ({ traces }: SweepRecord) => {
    const { lo, hi } = traces.vo!
    const { max = Number.NaN, min = Number.NaN } = extremesOf(traces.vo!) ?? {}
    const top = hi.includes(Number.POSITIVE_INFINITY) ? '∞' : formatEngineering(max, unit, 3)
    return `${top} · ${lo.includes(Number.NEGATIVE_INFINITY) ? '−∞' : formatEngineering(min, unit, 3)}`
  }
  const model = `${formatDecimal(opamp.A0)} · ${formatEngineering(opamp.GBW, 'Hz')} · ${formatDecimal(opamp.SR / 1e6)} V/µs`
  return [
    ['Vsat = Vcc − caída', formatEngineering(opamp.Vsat, 'V')],
    [`${name} ideal: máx · mín`, range(sweep.ideal)],
    sweep.real ? ([`${name} real: máx · mín`, range(sweep.real)] as const) : false,
    sweep.real ? (['A₀ · GBW · SR', model] as const) : false,
    [
      'Base de tiempos',
      `${formatEngineering(window / 10, 's')}/div (ventana ${formatEngineering(window, 's')})`,
    ],
  ] as const
}
