import { createKitForm, kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { kitFold } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { CATEGORIES, type Category, ELEMENT_CATEGORIES, itemsOf } from '../elements.ts'
import type { CombinatoricsContext } from '../state.ts'

/** Chooses the elements that the cases are listed with. They stand in the state's `selected`, in their category's order. */
export function createElementPicker(context: CombinatoricsContext, onChange: () => void) {
  const { state, persist } = context
  const form = createKitForm(context, 'plain')
  const options = CATEGORIES.map((key) => [key, ELEMENT_CATEGORIES[key][0]] as const)
  const category = form.choice('category', 'Categoría de elementos', options, () =>
    setCategory(state.category),
  )
  const custom = form.field('custom', 'Elementos personalizados separados por comas', 'a, b, c  ·  🍎🍌🍇', {
    words: true,
  })
  const [grid, counter] = [h('.cmb-elements'), h('span.note')]
  const choices = h(
    '.lgk-stack',
    { role: 'group', 'aria-label': 'Elementos disponibles' },
    grid,
    h(
      '.row',
      {},
      kitButton('Todos', () => select(itemsOf(state)), 'ghost', 'Seleccionar todos'),
      kitButton('Aleatorio', () => select(drawSome(itemsOf(state))), 'ghost', 'Elegir unos cuantos al azar'),
      kitButton('Limpiar', () => select([]), 'ghost', 'Quitar la selección'),
      counter,
    ),
  )
  custom.addEventListener('input', () => setCategory('custom'))

  function showItems() {
    const toggle = (item: string) =>
      select(
        state.selected.includes(item)
          ? state.selected.filter((other) => other !== item)
          : [...state.selected, item],
      )
    grid.replaceChildren(...itemsOf(state).map((item) => kitButton(item, () => toggle(item))))
    form.sync()
    custom.hidden = state.category !== 'custom'
    choices.hidden = state.category === 'none'
  }
  function mark(items: string[]) {
    state.selected = itemsOf(state).filter((item) => items.includes(item))
    for (const button of grid.querySelectorAll('button')) {
      const isChosen = state.selected.includes(button.textContent)
      Object.assign(button, { ariaPressed: String(isChosen), title: isChosen ? 'Quitar' : 'Añadir' })
    }
    counter.textContent = `n = ${state.selected.length}`
  }
  function select(items: string[]) {
    mark(items)
    persist()
    onChange()
  }
  function setCategory(key: Category) {
    state.category = key
    showItems()
    select(itemsOf(state).slice(0, key === 'custom' ? undefined : 4))
  }
  showItems()
  mark(state.selected)

  return {
    el: kitFold(
      'Elementos para el listado',
      state.category !== 'none',
      h('.lgk-stack', {}, category, custom, choices),
    ),
    fields: form.fields,
    setCategory,
    /** Makes a selection, if there is one, so many elements long; none, when the category has too few. */
    fitTo(count: number) {
      const items = [...new Set([...state.selected, ...itemsOf(state)])]
      if (state.selected.length) select(items.length < count ? [] : items.slice(0, count))
    },
  }
}

/** Three to five. */
function drawSome(items: string[]): string[] {
  const left = [...items]
  return Array.from({ length: 3 + Math.floor(3 * Math.random()) }, () =>
    left.splice(Math.floor(left.length * Math.random()), 1),
  ).flat()
}
