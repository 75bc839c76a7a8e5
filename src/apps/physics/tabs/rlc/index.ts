import './style.css'
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { tgButton, tgError, tgFill, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab, simulationView, transportRow } from '../../kit/lab.ts'
import { headline } from '../../kit/outcome.ts'
import { createReadouts, setText } from '../../kit/readouts.ts'
import { createLoopPlayer } from '../../kit/schematic/loop-player.ts'
import { drawSeriesLoop, watchRoom } from '../../kit/schematic/series-loop.ts'
import { createRlcControls } from './controls.ts'
import { createRlcGraphs } from './graphs.ts'
import { liveLine, resultsOf } from './results.ts'
import { buildRlcScenario, flipSwitch } from './scenario.ts'
import { FIELDS, type Settings } from './settings.ts'

export default defineTab('circuito RLC', FIELDS, (lab) => {
  const { settings } = lab
  const player = createLoopPlayer(() => buildRlcScenario(settings), DOT_SPEED)
  let loop: ReturnType<typeof drawSeriesLoop>

  const [figure, live, summary, table] = [
    h('.rlc-fig.drawing'),
    h('p.ph-live'),
    headline(''),
    createReadouts(),
  ]
  summary.ariaLive = 'polite'
  const steps = lab.steps(() => resultsOf(player.run).steps)
  const graphs = createRlcGraphs(lab, (f) => restart({ f: String(f) }, player.t))
  const clock = lab.clock({ step: player.step, render, readouts })
  const room = watchRoom(figure, redraw)
  lab.onDestroy(room.destroy)

  function readouts() {
    setText(live, player.run ? liveLine(player.run, player.t) : '')
  }
  function render() {
    const now = player.picture()
    if (!now) return
    loop.actualiza(now)
    graphs.mueve(player.t)
  }

  function restart(changes: Partial<Settings> = {}, from = 0) {
    lab.assign(changes)
    player.restart(from)
    if (!player.run) clock.pause()
    clock.playBtn.disabled = !player.run
    redraw()
  }

  function redraw() {
    const { run } = player
    if (run) {
      const source =
        run.tipo === 'dc'
          ? { label: formatEngineering(run.V, 'V'), onFlip: flip }
          : { lines: [`V₀ = ${formatEngineering(run.V0, 'V')}`, `f = ${formatEngineering(run.f, 'Hz')}`] }
      loop = drawSeriesLoop({ circuit: run.p, source, amperimetro: settings.amp, isFlat: room.isFlat() })
    }
    tgFill(figure, run ? loop.svg : tgError(player.refusal))
    showRun()
  }

  function showRun() {
    const { headline, rows } = resultsOf(player.run)
    setText(summary, headline)
    table.set(rows)
    table.el.hidden = steps.el.hidden = !player.run
    steps.refresh()
    graphs.pon(player.run)
    rewind(player.t)
  }

  function flip() {
    const { run, t } = player
    if (run?.tipo !== 'dc') return
    player.follow(flipSwitch(run, t))
    showRun()
    clock.play()
  }
  function begin(fase: Settings['fase']) {
    if (settings.fuente !== 'dc') return
    restart({ fase })
    if (player.run) clock.play()
  }
  function rewind(t = 0) {
    player.t = t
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
      isCalculator: true,
      controls,
      scene: figure,
      transport: [
        live,
        transportRow(clock, () => rewind()),
        lab.showWhen(() => settings.fuente === 'dc', switches),
      ],
      output: [summary, ...graphs.el, table.el, steps.el],
    }),
    compute: () => player.run && clock.toggle(),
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
