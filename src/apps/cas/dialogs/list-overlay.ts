import { textInput } from '../../../kit/frames/controls.ts'
import { createNumberedList, type NumberedEntry } from '../../../kit/numbered-list.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconTrash } from '../../../shell/ui/icons.ts'

export interface ListItem extends NumberedEntry {
  /** Opens a further list. */
  more?: boolean
  pick(): void
  /** Takes the thing itself away; the list then asks for its items again. */
  remove?(): void
}

export interface ListOverlayOptions {
  title: string
  /** The items for what stands in the search field; without a search, always for an empty text. */
  items(search: string): readonly ListItem[]
  /** The label of the search field; without one there is no search. */
  search?: string
  onBack?: () => void
  /** What an empty list says. */
  empty?: string
  start?: number
}

/** A list over the notebook. */
export function CasListOverlay(
  overlays: OverlayStack,
  { title, items, search, onBack, empty = 'No hay elementos.', start = 0 }: ListOverlayOptions,
) {
  const overlay = overlays.open({ title, className: 'nb-dialog', onKey })
  const list = createNumberedList<ListItem>({
    pick(item) {
      overlay.close()
      item.pick()
    },
    opensMore: ({ more = false }) => more,
    pastNine: '',
  })
  const searchField =
    search !== undefined &&
    textInput(search, '', { type: 'search', placeholder: search, oninput: () => show(0) })

  if (onBack) {
    const attributes = { type: 'button', title: 'Volver', 'aria-label': 'Volver', onclick: back }
    overlay.el.querySelector('.ov-head')?.prepend(h('button.btn.icon.ghost', attributes, '‹'))
  }
  if (searchField) overlay.el.querySelector('.ov-close')?.before(searchField)
  overlay.body.append(list.el)
  // What a real keyboard does beyond the keys that the shell passes on: digits pick, letters go on in the search field.
  overlay.el.addEventListener('keydown', (event) => {
    const { key, target, ctrlKey, metaKey, altKey } = event
    if (ctrlKey || metaKey || altKey) return
    if (target === searchField) {
      const action = ({ Enter: 'enter', ArrowDown: 'down', ArrowUp: 'up' } as const)[key]
      if (!action) return
      onKey({ id: action, action, shift: false, alpha: false })
    } else if (!list.handleKey({ id: key })) {
      if (searchField && /^\p{L}$/u.test(key)) searchField.focus()
      return
    }
    event.preventDefault()
  })
  list.el.focus()
  show(start)

  function show(at: number) {
    const shown = items(searchField ? searchField.value.trim() : '')
    list.show(
      shown.map((item) => ({ ...item, button: item.remove && removeButton(item) })),
      at,
    )
    if (!shown.length) list.el.append(h('li.note.nb-none', {}, empty))
  }

  function removeButton(item: ListItem) {
    const button = iconButton(iconTrash, `Borrar ${item.label}`)
    button.addEventListener('click', (event) => {
      event.stopPropagation()
      remove(item)
    })
    return button
  }

  function remove(item?: ListItem) {
    if (!item?.remove) return false
    item.remove()
    show(list.at())
    return true
  }

  function back() {
    overlay.close()
    onBack?.()
  }

  function onKey(key: KeyEvent): boolean {
    const { action, ascii = '' } = key
    const inSearch = searchField && document.activeElement === searchField
    if (action === 'up' || action === 'down' || action === 'tab') {
      // From the search field, down goes to the first entry, which is current already.
      if (action === 'up' || !inSearch) list.handleKey({ id: '', action: action === 'up' ? 'up' : 'down' })
      list.el.focus()
    } else if (action === 'esc' || action === 'menu') overlay.close()
    else if (searchField && /^\p{L}$/u.test(ascii) && !action) {
      searchField.focus()
      return false
    } else if (inSearch && searchField.value && action !== 'enter') return false
    else if (action === 'right') list.handleKey({ id: '', action: 'enter' })
    else if (action === 'left' || (action === 'del' && !remove(list.current()))) back()
    else list.handleKey(key)
    return true
  }
}
