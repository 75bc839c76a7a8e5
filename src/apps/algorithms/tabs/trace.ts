import { createSliderValue } from '../../../kit/slider-value.ts'
import { createStepping } from '../../../kit/stepping.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconNext, iconPause, iconPlay, iconPrevious } from '../../../shell/ui/icons.ts'
import { kindTag, typesetField } from '../editor/display.ts'
import { armsOf, placeOfBlock } from '../program/blocks.ts'
import type { AlgorithmProgram } from '../program/program.ts'
import { withSigns } from '../program/wording.ts'
import type { RunResult } from '../run/run.ts'
import type { TraceRow } from '../run/trace.ts'
import {
  actionButton,
  createRunTab,
  createRunTable,
  cutBanner,
  goToBlockButton,
  namesOf,
  nothingToShow,
  type RunView,
  relabel,
  SIDEWAYS,
} from './run-view.ts'
import type { AlgorithmsTab, TabContext } from './tab.ts'

export const createTraceTab = ({ goToBlock, run }: TabContext): AlgorithmsTab =>
  createRunTab({
    what: 'la traza',
    help: 'Traza: ◀ ▶ paso a paso · OK reproduce o pausa · ▲ ▼ desplaza · esc lleva al bloque del paso',
    hint: '◀ ▶ paso · OK ▶/❚❚ · ▲ ▼ desplaza · esc ir al bloque · tab pestaña',
    run,
    build(result, prog) {
      if (result.traza?.filas.length) return traceView(result, prog, goToBlock)
      return nothingToShow(
        result.ok
          ? 'Sin traza: este programa no guardó ningún valor ni tomó decisiones. La traza apunta cada asignación («:=») y cada decisión («si», «según»).'
          : 'Sin traza: el programa se detuvo antes de asignar nada.',
      )
    },
  })

const PLAY_INTERVAL = 700
const PLAY_TITLE = 'Reproducir paso a paso (OK)'

function traceView(result: RunResult, prog: AlgorithmProgram, goToBlock: TabContext['goToBlock']): RunView {
  const { columnas, filas, cortada } = result.traza!
  const names = namesOf(prog)
  const steps = createStepping({
    show,
    interval: () => PLAY_INTERVAL,
    playing: (isPlaying) =>
      isPlaying ? relabel(play, iconPause, 'Pausar (OK)') : relabel(play, iconPlay, PLAY_TITLE),
  })

  const summary = h('.alg-step')
  const slider = h('input', {
    type: 'range',
    min: 1,
    max: filas.length,
    disabled: filas.length === 1,
    'aria-label': 'Paso de la traza',
    oninput: () => steps.jump(slider.valueAsNumber - 1),
  })
  const value = createSliderValue(slider, { format: String })
  const play = actionButton(iconPlay, PLAY_TITLE, steps.toggle)
  const bar = h(
    '.alg-bar',
    {},
    actionButton(iconPrevious, 'Paso anterior (◀)', steps.prev),
    play,
    actionButton(iconNext, 'Paso siguiente (▶)', steps.next),
    slider,
    h('span.alg-count', {}, value.el, ` de ${filas.length}`),
    goToBlockButton('Ir al bloque de este paso (esc)', leave),
  )
  const head = [
    h('th', {}, 'paso'),
    h('th.is-text', {}, 'qué pasó'),
    ...columnas.map((name) => h('th', {}, name)),
  ]
  const table = createRunTable(
    'Traza: un renglón por asignación o decisión',
    head,
    filas.length,
    (k) => cellsOf(filas[k]!, columnas),
    steps.jump,
  )

  function show(index: number) {
    const row = filas[index]!
    slider.value = String(index + 1)
    value.show(index + 1)
    summary.replaceChildren(
      h('b', {}, `paso ${row.paso}`),
      ...traceStepSummary(prog, row, names),
      h('small', {}, happened(row)),
    )
    table.select(index)
  }

  function leave() {
    const { id, rama } = filas[steps.index()]!
    goToBlock(rama && rama !== 'sino' && rama !== 'otro' ? rama : id)
  }

  return {
    parts: [
      cortada && cutBanner(`Traza cortada: se guardaron los primeros ${filas.length} pasos`, result),
      h('.alg-player', {}, summary, bar),
      table.el,
    ],
    onShow: () => (steps.has() ? show(steps.index()) : steps.load(filas.length, true)),
    stop: steps.stop,
    onKey({ action, shift }) {
      if (document.activeElement === value.el) {
        // Its value is taken when it is left.
        if (action === 'enter' || action === 'esc') value.el.blur()
        return action === 'enter' || action === 'esc'
      }
      const by = action === 'left' || action === 'up' ? -1 : 1
      if (action === 'left' || action === 'right') {
        if (shift) table.el.scrollLeft += by * SIDEWAYS
        else steps.jump(steps.index() + by)
      } else if (action === 'up' || action === 'down') {
        if (shift) steps.jump(by * filas.length)
        else table.el.scrollTop += by * Math.max(60, 0.6 * table.el.clientHeight)
      } else if (action === 'enter') steps.toggle()
      else if (action === 'esc') leave()
      else return false
      return true
    },
  }
}

const valueIn = ({ valores }: TraceRow, name: string) => (Object.hasOwn(valores, name) ? valores[name] : '')

const happened = (row: TraceRow) =>
  row.decision ? withSigns(row.nombre) : `${row.nombre} := ${valueIn(row, row.nombre)}`

const cellsOf = (row: TraceRow, columns: string[]) => [
  h('th', { scope: 'row' }, row.paso),
  h('td.is-text.alg-event', { 'data-decision': row.decision, title: happened(row) }, happened(row)),
  ...columns.map((name) =>
    h('td', { 'data-marked': !row.decision && name === row.nombre }, valueIn(row, name)),
  ),
]

/** The block of a row as the editor shows it, and what was decided there. */
function traceStepSummary(prog: AlgorithmProgram, { id, rama }: TraceRow, names: string[]): HTMLElement[] {
  const note = (text: string) => h('span.alg-keyword', {}, text)
  const block = placeOfBlock(prog, id)?.node
  if (!block) return [note('(el bloque ya no está en el programa)')]
  const arms = armsOf(block)
  const arm = arms.find((one) => one.id === rama)
  if (block.t === 'linea') return [kindTag('linea'), typesetField(block, 'linea', names)]
  if (block.t === 'segun') {
    const taken = arm
      ? [note('→ caso'), typesetField(arm, 'caso', names)]
      : [note(rama ? '→ en otro caso' : '→ ningún caso')]
    return [kindTag('segun'), typesetField(block, 'valor', names), ...taken]
  }
  if (arm)
    return [
      kindTag('si', arm === arms[0] ? 'si' : 'si no, si'),
      typesetField(arm, 'cond', names),
      note('✓ se cumple'),
    ]
  if (rama) return [kindTag('si', 'si no'), note('ninguna condición se cumplió')]
  return [
    kindTag('si'),
    typesetField(arms[0]!, 'cond', names),
    note(arms.length > 1 ? '✗ ninguna se cumplió' : '✗ no se cumple'),
  ]
}
