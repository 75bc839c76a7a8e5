/*
 * Shows the worked examples as cards that can be narrowed to one area and loaded by click or by
 * key. The chosen area and the current card live in two variables that the chips, the clicks and
 * the keys change. `render` derives pressed chips, hidden cards and the selected card from them,
 * so a change shows once it has run.
 */
import { textButton } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconElement, iconLink } from '../../../shell/ui/icons.ts'
import { EXAMPLE_AREAS, VECTOR_EXAMPLES } from '../objects/examples.ts'
import type { Panel, VectorsPanelContext } from '../workspace.ts'

export function createExamplesPanel(context: VectorsPanelContext): Panel {
  // Index into `EXAMPLE_AREAS`. The first entry is not a filter: with 0, `shown` lets the cards of
  // all areas through.
  let area = 0
  // Counts among the visible cards, not among all of them, so it goes back to 0 whenever the area
  // changes.
  let current = 0
  const chips = EXAMPLE_AREAS.map((name, at) =>
    textButton(name, () => chooseArea(at), { class: 'chip vx-chip' }),
  )
  const cards = VECTOR_EXAMPLES.map((example) => {
    const { title, dim, text } = example
    const el = h(
      '.vx-excard',
      { role: 'option' },
      h('.vx-extitle', {}, h('b', {}, title), h('span.vx-badge', {}, `${example.area} · ${dim}D`)),
      h('p.note.vx-extext', {}, text),
    )
    el.addEventListener('click', () => {
      current = shown().findIndex((card) => card.el === el)
      context.load(example)
    })
    return { example, el }
  })
  const shown = () => cards.filter(({ example }) => !area || example.area === EXAMPLE_AREAS[area])

  function chooseArea(at: number) {
    // Adding the length wraps a step to the left of the first chip: with 5 chips, -1 becomes 4. An
    // index from a click stays as it is.
    area = (at + chips.length) % chips.length
    current = 0
    render()
  }

  function render() {
    const visible = shown()
    for (const [at, chip] of chips.entries()) chip.ariaPressed = String(at === area)
    for (const card of cards) {
      card.el.hidden = !visible.includes(card)
      card.el.ariaSelected = String(card === visible[current])
    }
  }

  return {
    el: h(
      '.vx-zone.vx-exzone',
      {},
      h('.vx-filter', { role: 'toolbar', 'aria-label': 'Área' }, chips),
      h(
        '.vx-examples',
        { role: 'listbox', 'aria-label': 'Ejemplos' },
        cards.map(({ el }) => el),
      ),
      h(
        'button.vx-link',
        { type: 'button', onclick: context.openVectorCalculus },
        '¿Buscas campos vectoriales, gradiente o rotacional? ',
        iconElement(iconLink, { size: 14 }),
        ' Cálculo vectorial',
      ),
    ),
    render,
    key({ action }) {
      const visible = shown()
      if (action === 'left' || action === 'right') chooseArea(area + (action === 'left' ? -1 : 1))
      else if (action === 'enter') context.load(visible[current]!.example)
      else if (action === 'up' || action === 'down') {
        // Wraps at both ends: with 3 visible cards, up from 0 gives (0 - 1 + 3) % 3 = 2.
        current = (current + (action === 'up' ? -1 : 1) + visible.length) % visible.length
        render()
        visible[current]!.el.scrollIntoView({ block: 'nearest' })
      } else return false
      return true
    },
  }
}
