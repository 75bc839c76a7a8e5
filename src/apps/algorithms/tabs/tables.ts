import { counted } from '../../../engines/text/wording.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconExpand, iconFullscreenExit, iconNext, iconPrevious } from '../../../shell/ui/icons.ts'
import { kindTag, typesetField } from '../editor/display.ts'
import { allBlocks, type ExpressionField } from '../program/blocks.ts'
import { withSigns } from '../program/wording.ts'
import type { RunResult } from '../run/run.ts'
import type { Loop, LoopTable } from '../run/trace.ts'
import { blockHeadText } from '../text/pseudocode.ts'
import { createLoopChart } from './loop-chart.ts'
import { type ChosenLoops, createLoopTables, type LoopTables } from './loop-tables.ts'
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

export function createTablesTab({ goToBlock, run }: TabContext): AlgorithmsTab {
  const chosen: ChosenLoops = { columns: new Map() }
  const chart = createLoopChart()
  return createRunTab({
    what: 'las tablas de cada ciclo',
    help: 'Tablas: ▲ ▼ vuelta · ◀ ▶ columna de la gráfica · shift ▲ ▼ otro ciclo · OK amplía · esc lleva al bloque',
    hint: '▲ ▼ vuelta · ◀ ▶ columna · shift ▲ ▼ ciclo · OK amplía · esc ir al bloque · tab pestaña',
    run,
    build(result, prog) {
      const loops = allBlocks(prog.cuerpo).filter(({ id }) => result.ciclos?.[id]) as Loop[]
      if (loops.length)
        return tablesView(createLoopTables(result, loops, chosen), chart, result, namesOf(prog), goToBlock)
      return nothingToShow(
        result.ok
          ? 'Este programa no tiene ciclos que hayan dado vueltas: las tablas salen de «para», «para cada», «mientras» y «repetir».'
          : 'Sin tablas: el programa se detuvo antes de terminar la primera vuelta de un ciclo.',
      )
    },
  })
}

const EXPAND_TITLE = 'Gráfica a pantalla completa (OK)'

function tablesView(
  tables: LoopTables,
  chart: ReturnType<typeof createLoopChart>,
  result: RunResult,
  names: string[],
  goToBlock: TabContext['goToBlock'],
): RunView {
  let table: ReturnType<typeof createRunTable>
  const options = tables.loops.map((loop) =>
    loopOption(loop, result.ciclos![loop.id]!, names, () => {
      tables.show(loop)
      showLoop()
    }),
  )
  const banner = h('div')
  const title = h('span.alg-chart-title')
  const previous = actionButton(iconPrevious, 'Columna anterior (◀)', () => stepColumn(-1))
  const next = actionButton(iconNext, 'Columna siguiente (▶)', () => stepColumn(1))
  const expand = actionButton(iconExpand, EXPAND_TITLE, toggleExpanded)
  const holder = h('.alg-loop-table')
  const leave = () => goToBlock(tables.loop.id)
  const el = h(
    '.alg-loops',
    {},
    h('.alg-loop-list', { role: 'listbox', 'aria-label': 'Ciclos del programa' }, options),
    banner,
    h('.alg-bar', {}, previous, next, title, expand, goToBlockButton('Ir al bloque del ciclo (esc)', leave)),
    chart.el,
    holder,
  )

  function showLoop() {
    for (const [k, option] of options.entries()) option.ariaSelected = String(tables.loops[k] === tables.loop)
    options[tables.loops.indexOf(tables.loop)]!.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    const { columnas, filas, cortada } = tables.data()
    const charted = tables.chart()
    banner.replaceChildren(
      cortada ? cutBanner(`La tabla enseña las primeras ${filas.length} vueltas`, result) : '',
    )
    title.textContent = charted
      ? `gráfica de ${charted.column}${charted.unit && ` [${charted.unit}]`} frente a la ${charted.across}`
      : 'ninguna columna es numérica: no hay gráfica'
    previous.disabled = next.disabled = tables.numericColumns().length < 2
    expand.disabled = chart.el.hidden = !charted
    if (!charted) setExpanded(false)
    const cells = (tag: 'th' | 'td', text: (name: string) => string) =>
      columnas.map((name) => h(tag, { 'data-marked': name === charted?.column }, text(name)))
    table = createRunTable(
      `Tabla de ${loopTitle(tables.loop)}: una fila por vuelta`,
      [h('th', {}, 'vuelta'), ...cells('th', (name) => name)],
      filas.length,
      (k) => [
        h('th', { scope: 'row' }, filas[k]!.vuelta),
        ...cells('td', (name) => filas[k]!.valores[name]!),
      ],
      showRow,
    )
    holder.replaceChildren(table.el)
    showRow()
    const marked = table.el.querySelector<HTMLElement>('th[data-marked]')
    if (marked) table.el.scrollLeft = marked.offsetLeft + marked.offsetWidth - table.el.clientWidth
  }

  function showRow(index = tables.row) {
    tables.select(index)
    table.select(tables.row)
    const series = tables.chart()
    if (!series) return
    const { column, unit, across } = series
    chart.show(series, `Gráfica de ${column}${unit && ` en ${unit}`} frente a la ${across}`)
  }

  function stepColumn(by: number) {
    tables.stepColumn(by)
    showLoop()
  }

  function stepLoop(by: number) {
    tables.stepLoop(by)
    showLoop()
  }

  function setExpanded(isExpanded: boolean) {
    el.toggleAttribute('data-expanded', isExpanded)
    relabel(
      expand,
      isExpanded ? iconFullscreenExit : iconExpand,
      isExpanded ? 'Volver a la tabla (OK)' : EXPAND_TITLE,
    )
  }

  function toggleExpanded() {
    setExpanded(!expand.disabled && !el.hasAttribute('data-expanded'))
    showRow()
  }

  return {
    parts: [el],
    onShow: showLoop,
    onKey({ action, shift }) {
      const by = action === 'left' || action === 'up' ? -1 : 1
      if (action === 'left' || action === 'right') {
        if (shift) table.el.scrollLeft += by * SIDEWAYS
        else stepColumn(by)
      } else if (action === 'up' || action === 'down') {
        if (shift) stepLoop(by)
        else showRow(tables.row + by)
      } else if (action === 'enter') toggleExpanded()
      else if (action === 'esc') leave()
      else return false
      return true
    },
  }
}

const loopTitle = (loop: Loop) =>
  withSigns(loop.t === 'repetir' ? `repetir … hasta que ${loop.txt}` : blockHeadText(loop))

function loopOption(
  loop: Loop,
  { filas, cortada }: LoopTable,
  names: string[],
  onclick: () => void,
): HTMLElement {
  const word = (text: string) => h('span.alg-keyword', {}, text)
  const formula = (field: ExpressionField) =>
    typesetField(field, loop.t === 'paracada' ? 'en' : 'valor', names)
  const pieces =
    loop.t === 'para'
      ? [
          word('desde'),
          formula(loop.desde),
          word('hasta'),
          formula(loop.hasta),
          ...(loop.paso ? [word('paso'), formula(loop.paso)] : []),
        ]
      : loop.t === 'paracada'
        ? [word('en'), formula(loop.en)]
        : [loop.t === 'repetir' && word('… hasta que'), formula(loop), loop.t === 'veces' && word('veces')]
  return h(
    'div',
    { role: 'option', title: loopTitle(loop), 'aria-label': loopTitle(loop), onclick },
    kindTag(loop.t),
    'var' in loop && h('var', {}, loop.var),
    pieces,
    h('small', {}, counted(filas.length, 'fila'), cortada && ' · cortada'),
  )
}
