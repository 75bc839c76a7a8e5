/*
 * Builds the materials table with its search, family filter, column chips, sortable headings and a
 * detail panel. The settings are the single source: a control changes them and calls `redraw`,
 * which fills the body again, while watchers bring the chips and headings into line. Body and
 * headings are therefore updated by separate routes that have to agree on which columns are
 * visible. Opening a row fills the detail, and the next redraw empties it.
 */
import {
  MATERIAL_COLUMNS,
  type MaterialColumn,
  type MaterialRecord,
} from '../../../../domain/physics/materials.ts'
import { counted } from '../../../../engines/text/wording.ts'
import { tgFill, tgNote, tgRow, tgSection, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Lab } from '../../kit/lab.ts'
import { scrollToFound, scrollToShow } from '../../kit/scrolling.ts'
import { listMaterials } from './material-list.ts'
import { formatSci } from './numbers.ts'
import { type FIELDS, nothingFound, SEARCH } from './settings.ts'

export function createMaterials(lab: Lab<typeof FIELDS>): HTMLElement {
  const { settings } = lab
  const [count, body, detail] = [tgNote(''), h('tbody'), h('.ph-detail')]

  function redraw() {
    // Filtering the full list keeps its order, whatever order the chips were pressed in. The
    // headings stand in that same order, so the cells fall under the right ones.
    const columns = MATERIAL_COLUMNS.filter(({ k }) => settings.cols.includes(k))
    const materials = listMaterials(settings)
    tgFill(
      body,
      materials.map((material) => createRow(material, columns, () => open(material))),
    )
    count.textContent = materials.length
      ? `${counted(materials.length, 'sustancia')}. Toca una cabecera para ordenar y una fila para ver sus doce propiedades. Valores típicos a 20 °C y 1 atm, orientativos: si tu enunciado da otro, usa ese. «—» = no aplica o no hay un valor único.`
      : nothingFound('sustancia', settings.mcat, settings.mq)
    detail.replaceChildren()
  }
  // A plain redraw, since `find` would reach for `table` before it exists.
  redraw()
  function find() {
    redraw()
    scrollToFound(table)
  }

  function open(material: MaterialRecord) {
    detail.replaceChildren(createDetail(material))
    scrollToShow(detail)
  }

  function chip({ k, name, short, unit, note }: MaterialColumn) {
    function onclick() {
      const { cols } = settings
      // Pressing a chip takes its column out or appends it, in a new array: ['rho', 'c'] becomes
      // ['rho'] after pressing c, and ['rho', 'c'] after pressing it again.
      lab.assign({ cols: cols.includes(k) ? cols.filter((other) => other !== k) : [...cols, k] })
      redraw()
    }
    const title = `${name} (${unit || 'sin unidad'}) · ${note}`
    const button = h('button.chip', { type: 'button', title, onclick }, short)
    lab.watch(() => button.setAttribute('aria-pressed', String(settings.cols.includes(k))))
    return button
  }

  function heading(sort: typeof settings.sort, text: string, unit = '', title?: string) {
    function onclick() {
      // A second press on the ascending column gives −1 and a third gives 1 again; another column
      // starts at 1.
      lab.assign({ sort, dir: settings.sort === sort && settings.dir === 1 ? -1 : 1 })
      redraw()
    }
    const button = h('button', { type: 'button', onclick })
    const cell = h('th', { scope: 'col', title }, button, h('small', {}, unit))
    // The button gets its text nowhere else, so this also writes the first label. A heading is
    // hidden under the same condition that leaves its cells out of the rows; the name stays
    // visible. Hiding the sorted column does not change the order, which still follows it.
    lab.watch(() => {
      const isKey = settings.sort === sort
      button.ariaPressed = String(isKey)
      button.textContent = isKey ? `${text} ${settings.dir === 1 ? '▲' : '▼'}` : text
      cell.hidden = sort !== 'name' && !settings.cols.includes(sort)
    })
    return cell
  }

  const headings = MATERIAL_COLUMNS.map(({ k, short, unit, note }) => heading(k, short, unit, note))
  const head = h('thead', {}, h('tr', {}, heading('name', 'Sustancia'), headings))
  const table = h('.table-scroll.is-tall', {}, h('table.tg-table', {}, head, body))
  return h(
    '.ph-tbl.ph-materials',
    {},
    tgRow(
      lab.textField('mq', 'Buscar', find, { ...SEARCH, placeholder: 'cobre, agua, vidrio…' }),
      lab.select('mcat', 'Familia', find),
    ),
    h('.row.ph-chips', {}, h('span.tg-lab', {}, 'Columnas: '), MATERIAL_COLUMNS.map(chip)),
    count,
    table,
    detail,
  )
}

/** The name is a button, so that the keys reach the row too. */
function createRow(material: MaterialRecord, columns: MaterialColumn[], onclick: () => void) {
  // The button carries no handler of its own: its click, from mouse or keyboard, bubbles up to the
  // row and opens the detail once.
  return h(
    'tr',
    { onclick },
    h(
      'td',
      {},
      h('button', { type: 'button' }, h('b', {}, material.name), ' ', h('small', {}, material.formula)),
    ),
    columns.map(({ k }) => h('td', {}, formatSci(material[k]))),
  )
}

function createDetail(material: MaterialRecord) {
  // Lists the full set of columns, including those switched off in the table. A missing value
  // shows a dash, and its unit is dropped so that the dash stands alone.
  const rows = MATERIAL_COLUMNS.map(({ k, name, unit, note }) => [
    h('span', {}, name, h('small', {}, note)),
    formatSci(material[k]),
    material[k] === null ? '' : unit,
  ])
  const { name, formula, cat } = material
  // An empty formula yields an empty string, which leaves out the separating dot too.
  return tgSection(`${name}${formula && ` · ${formula}`} (${cat})`, tgTable(null, rows))
}
