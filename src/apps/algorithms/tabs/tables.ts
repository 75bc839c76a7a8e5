import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconExpand, iconFullscreenExit, iconNext, iconPrevious } from '../../../shell/ui/icons.ts'
import { kindTag, typesetField } from '../editor/display.ts'
import { allBlocks, type ExpressionField } from '../program/blocks.ts'
import { counted, withSigns } from '../program/wording.ts'
import type { RunResult } from '../run/run.ts'
import type { Loop, LoopTable } from '../run/trace.ts'
import { blockHeadText } from '../text/pseudocode.ts'
import { createLoopChart } from './loop-chart.ts'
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

/** What is kept from one run to the next. */
interface Kept {
  chart: ReturnType<typeof createLoopChart>
  loop?: string
  /** By loop, the column in its chart. */
  columns: Map<string, string>
}

export function createTablesTab({ goToBlock, run }: TabContext): AlgorithmsTab {
  const kept: Kept = { chart: createLoopChart(), columns: new Map() }
  return createRunTab({
    what: 'las tablas de cada ciclo',
    help: 'Tablas: ▲ ▼ vuelta · ◀ ▶ columna de la gráfica · shift ▲ ▼ otro ciclo · OK amplía · esc lleva al bloque',
    hint: '▲ ▼ vuelta · ◀ ▶ columna · shift ▲ ▼ ciclo · OK amplía · esc ir al bloque · tab pestaña',
    run,
    build(result, prog) {
      const loops = allBlocks(prog.cuerpo).filter(({ id }) => result.ciclos?.[id]) as Loop[]
      if (loops.length) return tablesView(result, loops, namesOf(prog), kept, goToBlock)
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
  result: RunResult,
  loops: Loop[],
  names: string[],
  kept: Kept,
  goToBlock: TabContext['goToBlock'],
): RunView {
  let loop = loops.find(({ id }) => id === kept.loop) ?? loops[0]!
  let row = 0
  let table: ReturnType<typeof createRunTable>
  const data = () => result.ciclos![loop.id]!
  const across = () => (data().filas.every(({ vuelta }, k) => vuelta === k + 1) ? 'vuelta' : 'fila')
  const charted = () =>
    [kept.columns.get(loop.id), 'y', numericColumns(data()).at(-1)].find((name) =>
      numericColumns(data()).includes(name!),
    )

  const options = loops.map((one) => loopOption(one, result.ciclos![one.id]!, names, () => showLoop(one)))
  const banner = h('div')
  const title = h('span.alg-chart-title')
  const previous = actionButton(iconPrevious, 'Columna anterior (◀)', () => stepColumn(-1))
  const next = actionButton(iconNext, 'Columna siguiente (▶)', () => stepColumn(1))
  const expand = actionButton(iconExpand, EXPAND_TITLE, toggleExpanded)
  const holder = h('.alg-loop-table')
  const el = h(
    '.alg-loops',
    {},
    h('.alg-loop-list', { role: 'listbox', 'aria-label': 'Ciclos del programa' }, options),
    banner,
    h(
      '.alg-bar',
      {},
      previous,
      next,
      title,
      expand,
      goToBlockButton('Ir al bloque del ciclo (esc)', () => goToBlock(loop.id)),
    ),
    kept.chart.el,
    holder,
  )

  function showLoop(chosen: Loop, at = 0) {
    loop = chosen
    kept.loop = loop.id
    for (const [k, option] of options.entries()) option.ariaSelected = String(loops[k] === loop)
    options[loops.indexOf(loop)]!.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    const { columnas, filas, cortada } = data()
    const column = charted()
    const unit = unitOf(data(), column)
    banner.replaceChildren(
      cortada ? cutBanner(`La tabla enseña las primeras ${filas.length} vueltas`, result) : '',
    )
    title.textContent = column
      ? `gráfica de ${column}${unit && ` [${unit}]`} frente a la ${across()}`
      : 'ninguna columna es numérica: no hay gráfica'
    previous.disabled = next.disabled = numericColumns(data()).length < 2
    expand.disabled = kept.chart.el.hidden = !column
    if (!column) setExpanded(false)
    const cells = (tag: 'th' | 'td', text: (name: string) => string) =>
      columnas.map((name) => h(tag, { 'data-marked': name === column }, text(name)))
    table = createRunTable(
      `Tabla de ${loopTitle(loop)}: una fila por vuelta`,
      [h('th', {}, 'vuelta'), ...cells('th', (name) => name)],
      filas.length,
      (k) => [
        h('th', { scope: 'row' }, filas[k]!.vuelta),
        ...cells('td', (name) => filas[k]!.valores[name]!),
      ],
      showRow,
    )
    holder.replaceChildren(table.el)
    showRow(at)
    const marked = table.el.querySelector<HTMLElement>('th[data-marked]')
    if (marked) table.el.scrollLeft = marked.offsetLeft + marked.offsetWidth - table.el.clientWidth
  }

  function showRow(index: number) {
    const { filas } = data()
    row = Math.max(0, Math.min(filas.length - 1, index))
    table.select(row)
    const column = charted()
    if (!column) return
    const unit = unitOf(data(), column)
    const values = filas.map(({ nums }) => nums[column] ?? null)
    kept.chart.show(
      { values, current: row, across: across() },
      `Gráfica de ${column}${unit && ` en ${unit}`} frente a la ${across()}`,
    )
  }

  function stepColumn(by: number) {
    const column = charted()
    if (!column) return
    kept.columns.set(loop.id, neighbour(numericColumns(data()), column, by))
    showLoop(loop, row)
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
    showRow(row)
  }

  return {
    parts: [el],
    onShow: () => showLoop(loop, row),
    onKey({ action, shift }) {
      const by = action === 'left' || action === 'up' ? -1 : 1
      if (action === 'left' || action === 'right') {
        if (shift) table.el.scrollLeft += by * SIDEWAYS
        else stepColumn(by)
      } else if (action === 'up' || action === 'down') {
        if (shift) showLoop(neighbour(loops, loop, by))
        else showRow(row + by)
      } else if (action === 'enter') toggleExpanded()
      else if (action === 'esc') goToBlock(loop.id)
      else return false
      return true
    },
  }
}

const neighbour = <T>(all: T[], one: T, by: number) => all.at((all.indexOf(one) + by) % all.length)!

const numericColumns = ({ columnas, filas }: LoopTable) =>
  columnas.filter((name) => filas.some(({ nums }) => nums[name] !== null))

const unitOf = ({ unidades = {} }: LoopTable, column = '') =>
  Object.hasOwn(unidades, column) ? unidades[column] : ''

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
