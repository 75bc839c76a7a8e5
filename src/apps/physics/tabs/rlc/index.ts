import './style.css'
import { formatEngineering, formatLive } from '../../../../domain/physics/electricity/electric-values.ts'
import { tgButton, tgError, tgFill, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab, simulationView, transportRow } from '../../kit/lab.ts'
import { headline } from '../../kit/outcome.ts'
import { createReadouts, setText } from '../../kit/readouts.ts'
import { drawSeriesLoop } from '../../kit/schematic/series-loop.ts'
import { acHeadline, acReadouts, acSteps } from './ac-results.ts'
import { createRlcControls } from './controls.ts'
import { dcHeadline, dcReadouts, dcSteps } from './dc-results.ts'
import { createRlcGraphs } from './graphs.ts'
import { liveLine } from './live-line.ts'
import { buildDcRun, buildRlcScenario, type RlcScenario } from './scenario.ts'
import { FIELDS, type Settings } from './settings.ts'

export default defineTab('circuito RLC', FIELDS, (lab) => {
  const { settings } = lab
  let run: RlcScenario | null = null
  let loop: ReturnType<typeof drawSeriesLoop>
  let t = 0
  /** How far the dots have still to be moved. */
  let drift = 0
  let wasFlipped = false

  const [figure, live, summary, table] = [
    h('.rlc-fig.drawing'),
    h('p.ph-live'),
    headline(''),
    createReadouts(),
  ]
  summary.ariaLive = 'polite'
  const steps = lab.steps(() => (!run ? [] : run.tipo === 'dc' ? dcSteps(run, wasFlipped) : acSteps(run)))
  const graphs = createRlcGraphs(lab, (f) => restart({ f: String(f) }, t))
  const clock = lab.clock({
    step(dt) {
      if (!run) return
      t += dt * run.k
      drift += (DOT_SPEED * dt * run.at(t).i) / run.imax
    },
    render,
    readouts: () => readouts(),
  })
  const readouts = () => setText(live, run ? liveLine(run, t) : '')

  function render() {
    if (!run) return
    const { i, vC } = run.at(t)
    loop.actualiza({
      pos: run.tipo === 'dc' ? run.pos : 'A',
      ds: drift,
      frac: i / run.imax,
      carga: vC / run.vCmax,
      lectura:
        run.tipo === 'dc'
          ? `i = ${formatLive(i, run.imax, 'A')}`
          : `I_rms = ${formatEngineering(run.st.Irms, 'A')}`,
    })
    drift = 0
    graphs.mueve(t)
  }

  function restart(changes: Partial<Settings> = {}, from = 0) {
    lab.assign(changes)
    t = from
    wasFlipped = false
    try {
      run = buildRlcScenario(settings)
    } catch (error) {
      run = null
      clock.pause()
      tgFill(figure, tgError((error as Error).message))
    }
    clock.playBtn.disabled = !run
    redraw()
  }

  function redraw() {
    if (run) {
      const source =
        run.tipo === 'dc'
          ? { label: formatEngineering(run.V, 'V'), onFlip: flip }
          : { lines: [`V₀ = ${formatEngineering(run.V0, 'V')}`, `f = ${formatEngineering(run.f, 'Hz')}`] }
      loop = drawSeriesLoop({ circuit: run.p, source, amperimetro: settings.amp })
      tgFill(figure, loop.svg)
    }
    showRun()
  }

  function showRun() {
    setText(summary, !run ? '' : run.tipo === 'dc' ? dcHeadline(run) : acHeadline(run))
    table.set(!run ? [] : run.tipo === 'dc' ? dcReadouts(run) : acReadouts(run))
    table.el.hidden = steps.el.hidden = !run
    steps.refresh()
    graphs.pon(run)
    render()
    readouts()
  }

  /** The new transient begins where the circuit is. */
  function flip() {
    if (run?.tipo !== 'dc') return
    run = buildDcRun(run.p, run.V, run.pos === 'A' ? 'B' : 'A', run.at(t))
    lab.assign({ fase: run.pos === 'A' ? 'carga' : 'descarga' })
    t = 0
    wasFlipped = true
    showRun()
    clock.play()
  }

  function begin(fase: Settings['fase']) {
    if (settings.fuente !== 'dc') return
    restart({ fase })
    if (run) clock.play()
  }
  function rewind() {
    t = 0
    render()
    readouts()
  }

  const controls = createRlcControls(lab, restart, redraw)
  const switches = tgRow(
    tgButton('⇄ Conmutar', flip),
    tgButton('Carga desde el reposo', () => begin('carga')),
    tgButton('Descarga desde cargado', () => begin('descarga')),
  )
  restart()
  return {
    ...simulationView({
      controls,
      scene: figure,
      transport: [live, transportRow(clock, rewind), lab.showWhen(() => settings.fuente === 'dc', switches)],
      output: [summary, ...graphs.el, table.el, steps.el],
    }),
    compute: () => run && clock.toggle(),
    menu: () => [
      { label: 'Continua', run: () => restart({ fuente: 'dc' }) },
      { label: 'Alterna', run: () => restart({ fuente: 'ac' }) },
      { label: 'Carga', run: () => begin('carga') },
      { label: 'Descarga', run: () => begin('descarga') },
    ],
  }
})

/** In units of the drawing per second, at the greatest current. */
const DOT_SPEED = 110
