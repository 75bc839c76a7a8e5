/*
 * Shows the physical constants as a list that can be searched and filtered, and sends the selected
 * one to the tab Calcular or to the main calculator. Typing, the category, the menu and esc all go
 * through filter, which stores the change, works out found, redraws the list and selects its first
 * constant. The elements are built once for all constants and then reused, so select can mark one
 * of them through the items map. The arrow keys move within found, so selected has to belong to it
 * or be undefined.
 */
import {
  PHYSICAL_CONSTANTS,
  type PhysicalConstant,
  relativeUncertainty,
} from '../../../domain/quantities/constants.ts'
import { parseUnit } from '../../../domain/quantities/units/unit.ts'
import { counted } from '../../../engines/text/wording.ts'
import { choiceList, textButton, textInput } from '../../../kit/frames/controls.ts'
import type { TgTab } from '../../../kit/frames/tool-frame.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { sendConstantToCalculator } from '../../../kit/send-constant.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { CATEGORIES, constantText, findConstants, formatWithUncertainty } from '../constants.ts'
import type { InsertInCalc, UnitsApi } from '../state.ts'
import { copyAndTell } from './copy.ts'
import { keysOfLine } from './one-line.ts'

export function createConstantsTab(
  { ctx, state: { const: state }, persist }: UnitsApi,
  insertInCalc: InsertInCalc,
): TgTab {
  const search = textInput('Buscar constante', '', {
    class: 'tg-in',
    type: 'search',
    placeholder: 'Buscar (planck, k_B…)',
  })
  const categories = ['', ...CATEGORIES].map((name) => [name, name || 'Todas'] as const)
  const category = choiceList('Categoría', categories, undefined, { class: 'tg-in tg-sel' })
  const count = h('p.note')
  const list = h('.un-log', { role: 'listbox', 'aria-label': 'Constantes físicas' })
  // Keyed by the constant object itself. Lookups work as long as findConstants gives back the same
  // objects as PHYSICAL_CONSTANTS, not copies.
  const items = new Map(PHYSICAL_CONSTANTS.map((constant) => [constant, itemOf(constant)]))
  let found: PhysicalConstant[] = []
  let selected: PhysicalConstant | undefined

  // The buttons and a double click name their constant; the menu names none and so gets the
  // selected one. With nothing selected the call does nothing.
  function toCalc(constant = selected) {
    // Passed as a function because the text depends on what stands before the caret in Calcular,
    // which this tab does not know.
    if (constant) insertInCalc((before) => constantText(constant, before))
  }
  function toCalculator(constant = selected) {
    if (constant) sendConstantToCalculator(ctx.bus, constant.id)
  }
  function itemOf(constant: PhysicalConstant) {
    const { id, symbol, name, value, uncertainty, unit, exact, source, v2018 } = constant
    // Kept out of the tab order, since otherwise tabbing through the list would stop three times
    // at each constant.
    const button = (label: string, title: string, onclick: () => void) =>
      textButton(label, onclick, { class: 'ghost', title, tabindex: -1 })
    const buttons = h(
      '.un-actions',
      {},
      button('Insertar', 'Insertar en la calculadora principal', () => toCalculator(constant)),
      button('Calcular', 'Insertar en la pestaña Calcular', () => toCalc(constant)),
      button('Copiar', 'Copiar valor y unidad', () => copyAndTell(ctx, `${value} ${unit}`.trim())),
    )
    // The buttons lie within an item that selects on a click and inserts on a double click.
    // Without this, two quick clicks on «Copiar» would also insert the constant in Calcular.
    for (const type of ['click', 'dblclick'])
      buttons.addEventListener(type, (event) => event.stopPropagation())
    // An exact constant has no uncertainty to give, so a word takes the place of the relative
    // figure.
    const trust = exact ? 'exacta' : `u_r = ${relativeUncertainty(constant).toExponential(1)}`
    const older = v2018 === undefined ? '' : ` · 2018: ${formatWithUncertainty(v2018, 0, 15)}`
    return h(
      '.un-constant',
      {
        role: 'option',
        id: `un-c-${id}`,
        'aria-selected': 'false',
        onclick: () => select(constant),
        ondblclick: () => toCalc(constant),
      },
      h('p', {}, h('b', {}, writtenMath(symbol)), ` ${name}`),
      h('p.un-figure', {}, `${formatWithUncertainty(value, uncertainty)} ${unit && parseUnit(unit).text}`),
      h('p.note', {}, h('code', {}, id), writtenMath(` · ${trust} · ${source}${older}`)),
      buttons,
    )
  }
  // Takes undefined to select nothing, as when a search finds no constant. The old item is
  // unmarked before the new one is marked, so selecting the same one twice leaves it marked.
  function select(constant: PhysicalConstant | undefined) {
    if (selected) items.get(selected)!.ariaSelected = 'false'
    selected = constant
    const item = constant && items.get(constant)!
    list.setAttribute('aria-activedescendant', item?.id ?? '')
    if (!item) return
    item.ariaSelected = 'true'
    item.scrollIntoView({ block: 'nearest' })
  }
  // Called with an empty change, it redraws the list from the state as it stands.
  function filter(change: Partial<typeof state>) {
    Object.assign(state, change)
    persist()
    // They differ when the query did not come from typing: after esc, or at the start, when a
    // saved query has to fill the empty field.
    if (search.value !== state.query) search.value = state.query
    category.value = state.cat
    // Kept apart from found, so that the count can tell a search without matches from one whose
    // matches the category or the exact filter hides.
    const all = findConstants(state.query)
    found = all.filter(
      ({ category, exact }) => (!state.cat || category === state.cat) && (exact || !state.exact),
    )
    const number = state.exact
      ? counted(found.length, 'constante exacta', 'constantes exactas')
      : counted(found.length, 'constante')
    // If the search matches 3 constants and the filters hide all 3, the note adds « · 3 fuera de
    // este filtro».
    const elsewhere = !found.length && all.length ? ` · ${all.length} fuera de este filtro` : ''
    count.textContent = `${number}${elsewhere} · CODATA 2022 · SI 2019`
    list.replaceChildren(...found.map((constant) => items.get(constant)!))
    select(found[0])
  }
  const choose = (cat: string) => filter({ cat })
  // Wraps round at both ends, because at counts negative places from the end. Among 5 constants,
  // going up from the first gives (0 - 1) % 5 = -1, the last, and going down from the last gives 5
  // % 5 = 0. In an empty list the remainder is NaN, which at reads as 0, and nothing is selected.
  const move = (by: number) => select(found.at((found.indexOf(selected!) + by) % found.length))
  const handleKey = keysOfLine(search, {
    up: () => move(-1),
    down: () => move(1),
    enter: toCalc,
    esc: () => filter({ query: '' }),
  })
  search.addEventListener('input', () => filter({ query: search.value }))
  category.addEventListener('change', () => choose(category.value))
  // Fills the list, the count and the category from the saved state. Until this call the list is
  // empty.
  filter({})

  return {
    el: h('.un-column', {}, h('.un-line', {}, search, category), count, list),
    render() {},
    handleKey,
    menu: () => [
      { label: 'Insertar la elegida en la calculadora', run: () => toCalculator() },
      { label: 'Insertar la elegida en Calcular', run: () => toCalc() },
      optionsMenu('Categoría', categories, choose),
      {
        label: state.exact ? 'Mostrar todas' : 'Solo las exactas',
        run: () => filter({ exact: !state.exact }),
      },
    ],
  }
}
