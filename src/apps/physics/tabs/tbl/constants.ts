/*
 * Builds the searchable table of physical constants, in which a value can be copied or sent to the
 * calculator. The rows are made once and then hidden or shown, so a search rebuilds nothing.
 * Typing or choosing a category goes through `find`, which filters, rewrites the count and scrolls
 * to the outcome. The settings hold the query, while the rows hold no state besides their
 * visibility.
 */
import {
  PHYSICAL_CONSTANTS,
  type PhysicalConstant,
  searchConstants,
} from '../../../../domain/quantities/constants.ts'
import { parseUnit } from '../../../../domain/quantities/units/unit.ts'
import { tgButton, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { writtenMath } from '../../../../kit/frames/written-math.ts'
import { sendConstantToCalculator } from '../../../../kit/send-constant.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { copyToClipboard } from '../../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Lab } from '../../kit/lab.ts'
import { scrollToFound } from '../../kit/scrolling.ts'
import { formatFullPrecision, formatSci } from './numbers.ts'
import { type FIELDS, nothingFound, SEARCH } from './settings.ts'

export function createConstants(lab: Lab<typeof FIELDS>): HTMLElement {
  // Keyed by the constant object itself, so `searchConstants` has to return the very objects of
  // this list: a copy would not match and its row would stay hidden.
  const rows = new Map(PHYSICAL_CONSTANTS.map((constant) => [constant, createRow(lab.ctx, constant)]))
  const count = tgNote('')

  function filter() {
    const { q, cat } = lab.settings
    // Text and category both have to match; an empty category lets the whole search result
    // through.
    const shown = new Set(searchConstants(q).filter(({ category }) => !cat || category === cat))
    for (const [constant, row] of rows) row.hidden = !shown.has(constant)
    count.textContent = shown.size
      ? `${shown.size} de ${rows.size} constantes · CODATA 2022 y definiciones exactas del SI (2019). Toca un valor para copiarlo.`
      : `${nothingFound('constante', cat, q)} Las sustancias están en «Materiales» y «Más tablas».`
  }
  // The first pass calls `filter` and not `find`, which would read `table` before its declaration
  // has run and throw.
  filter()
  function find() {
    filter()
    // With no visible cell left there is nothing to see in the table, so the view goes to the
    // message that says so.
    scrollToFound(table.querySelector('tr:not([hidden]) td') ? table : count)
  }
  const placeholder = 'planck, boltzmann, electrón, G…'
  const head = h(
    'tr',
    {},
    HEADINGS.map((heading) => h('th', { scope: 'col' }, heading)),
  )
  const table = h(
    '.table-scroll',
    {},
    h('table.tg-table', {}, h('thead', {}, head), h('tbody', {}, [...rows.values()])),
  )
  return h(
    '.ph-tbl.ph-constants',
    {},
    tgRow(
      lab.textField('q', 'Buscar', find, { ...SEARCH, placeholder }),
      lab.select('cat', 'Categoría', find),
    ),
    count,
    table,
  )
}

function createRow({ bus, toast }: AppContext, constant: PhysicalConstant) {
  const { id, symbol, name, value, exact, uncertainty, unit, source } = constant
  async function copy() {
    // The cell shows a rounded value, but the copy keeps its full precision: 6,626×10⁻³⁴ on screen
    // becomes 6.62607015e-34 on the clipboard.
    const text = formatFullPrecision(value)
    // Success is announced only after the clipboard has answered, and a refusal gets its own
    // message.
    if (await copyToClipboard(text)) toast(`${symbol} = ${text} copiado`, 'ok')
    else toast('No se pudo copiar el valor.', 'error')
  }
  // The order has to follow `HEADINGS`, as cells and headings are matched by position alone.
  const cells = [
    h('b', {}, writtenMath(symbol)),
    name,
    h('button.ph-link', { type: 'button', title: 'Copiar el valor', onclick: copy }, formatSci(value)),
    exact ? 'exacta' : `± ${formatSci(uncertainty)}`,
    unit ? parseUnit(unit).text : '—',
    h('small', {}, source),
    tgButton('→ Calc', () => sendConstantToCalculator(bus, id), {
      title: `Escribir ${id} en la Calculadora`,
    }),
  ]
  return h(
    'tr',
    {},
    cells.map((cell) => h('td', {}, cell)),
  )
}

/**
 * Seven entries for the seven cells of a row; the last is empty because the calculator button
 * needs no title.
 */
const HEADINGS = ['Símbolo', 'Nombre', 'Valor', 'Incertidumbre', 'Unidad', 'Fuente', '']
