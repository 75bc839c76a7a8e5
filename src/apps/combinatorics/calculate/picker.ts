/*
 * Draws the category, the user's own elements and a button for each element that can be chosen.
 * Each edit goes first to counting, which holds the rules for the selection and n, and then to
 * onChange. Nothing is redrawn here on its own account: the owner has to call show in answer, and
 * show reads everything from the shared state.
 */
import { unsaid } from '../../../kit/frames/given.ts'
import { createKitForm, kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { kitFold } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { CATEGORIES, ELEMENT_CATEGORIES, itemsOf } from '../elements.ts'
import type { CombinatoricsContext } from '../state.ts'
import type { Counting } from './counting.ts'

/** Chooses the elements that the cases are listed with. */
export function createElementPicker(context: CombinatoricsContext, counting: Counting, onChange: () => void) {
  const { state } = context
  const form = createKitForm(context, 'plain')
  const options = CATEGORIES.map((key) => [key, ELEMENT_CATEGORIES[key][0]] as const)
  const category = form.choice('category', 'Categoría de elementos', options, () => choose(state.category))
  const custom = form.field('custom', 'Elementos personalizados separados por comas', 'a, b, c  ·  🍎🍌🍇', {
    words: true,
  })
  // The cases show what they are made of.
  for (const given of [category, custom]) unsaid(given)
  // Each keystroke sets the category anew, which selects the whole list as it is now written.
  custom.addEventListener('input', () => choose('custom'))
  const [grid, counter] = [h('.cmb-elements'), h('span.note')]
  // The items come from a function, so they are read at the click and not when the button is made.
  const selecting = (label: string, items: () => string[], title: string) =>
    kitButton(label, () => select(items()), 'ghost', title)
  const choices = h(
    '.lgk-stack',
    { role: 'group', 'aria-label': 'Elementos disponibles' },
    grid,
    h(
      '.row',
      {},
      selecting('Todos', () => itemsOf(state), 'Seleccionar todos'),
      selecting('Aleatorio', () => drawSome(itemsOf(state)), 'Elegir unos cuantos al azar'),
      selecting('Limpiar', () => [], 'Quitar la selección'),
      counter,
    ),
  )

  function choose(key: typeof state.category) {
    counting.setCategory(key)
    onChange()
  }
  function select(items: string[]) {
    counting.select(items)
    onChange()
  }
  function toggle(item: string) {
    // If leaving the item out shortens the list, it was chosen. With A and C chosen, C leaves A,
    // while B gives A, C, B, which counting then puts in the category's order.
    const others = state.selected.filter((other) => other !== item)
    select(others.length < state.selected.length ? others : [...others, item])
  }

  /** The buttons stay the same while their texts do. */
  function show() {
    const items = itemsOf(state)
    // Replacing the buttons on every call would take the focus from the one just pressed.
    if (items.join() !== Array.from(grid.children, ({ textContent }) => textContent).join())
      grid.replaceChildren(...items.map((item) => kitButton(item, () => toggle(item))))
    // Buttons and items are matched by position, which holds because the texts were compared just
    // before.
    for (const [at, button] of [...grid.children].entries()) {
      const isChosen = state.selected.includes(items[at]!)
      Object.assign(button, { ariaPressed: String(isChosen), title: isChosen ? 'Quitar' : 'Añadir' })
    }
    counter.textContent = `n = ${state.selected.length}`
    form.sync()
    custom.hidden = state.category !== 'custom'
    choices.hidden = state.category === 'none'
  }

  // Whether the fold starts open is decided once, from the category at creation.
  return {
    el: kitFold(
      'Elementos para el listado',
      state.category !== 'none',
      h('.lgk-stack', {}, category, custom, choices),
    ),
    fields: form.fields,
    show,
  }
}

/** Three to five. */
function drawSome(items: string[]): string[] {
  // A copy, since splice takes out each drawn item so that none is drawn twice. A random 0.5 asks
  // for 3 + 1 = 4 items; from a list of two, the further draws are empty and flat drops them,
  // leaving both.
  const left = [...items]
  return Array.from({ length: 3 + Math.floor(3 * Math.random()) }, () =>
    left.splice(Math.floor(left.length * Math.random()), 1),
  ).flat()
}
