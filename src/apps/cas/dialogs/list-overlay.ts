import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconTrash } from '../../../shell/ui/icons.ts'

export interface ListItem {
  label: string
  /** Smaller, beside the label. */
  sub?: string | undefined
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

/** A list over the notebook, whose items are picked by number, with the arrows or by pointer. */
export function CasListOverlay(
  overlays: OverlayStack,
  { title, items, search, onBack, empty = 'No hay elementos.', start = 0 }: ListOverlayOptions,
) {
  const overlay = overlays.open({ title, className: 'nb-dialog', onKey })
  const list = h('ol.g2d-menu-list', { role: 'menu', 'aria-label': title })
  const searchField =
    search !== undefined &&
    h('input.field', {
      type: 'search',
      placeholder: search,
      'aria-label': search,
      autocomplete: 'off',
      spellcheck: 'false',
      oninput: () => show(0),
    })
  let shown: readonly ListItem[] = []
  let active = 0

  if (onBack) overlay.el.querySelector('.ov-head')?.prepend(backButton())
  if (searchField) overlay.el.querySelector('.ov-close')?.before(searchField)
  overlay.body.append(list)
  // What a real keyboard does beyond the keys that the shell passes on: digits pick, letters go on in the search field.
  overlay.el.addEventListener('keydown', (event) => {
    const { key, target, ctrlKey, metaKey, altKey } = event
    if (ctrlKey || metaKey || altKey) return
    if (target === searchField) {
      const action = ({ Enter: 'enter', ArrowDown: 'down', ArrowUp: 'up' } as const)[key]
      if (!action) return
      onKey({ id: action, action, shift: false, alpha: false })
    } else if (/^[1-9]$/.test(key)) pick(Number(key) - 1)
    else {
      if (searchField && /^\p{L}$/u.test(key)) searchField.focus()
      return
    }
    event.preventDefault()
  })
  show(start)

  function backButton() {
    return h(
      'button.btn.icon.ghost',
      { type: 'button', title: 'Volver', 'aria-label': 'Volver', onclick: back },
      '‹',
    )
  }

  function show(at: number) {
    shown = items(searchField ? searchField.value.trim() : '')
    list.replaceChildren(
      ...shown.map(({ label, sub, more, remove }, index) =>
        h(
          'li.g2d-menu-item',
          {
            role: 'menuitem',
            tabindex: -1,
            onclick: () => pick(index),
            onpointermove: () => index !== active && activate(index, false),
          },
          h('span.g2d-menu-num', {}, index < 9 ? index + 1 : ''),
          h('span.nb-item', {}, h('span', {}, label), sub && h('small', {}, sub)),
          more && h('span.g2d-menu-sub', { 'aria-hidden': 'true' }, '▸'),
          remove && removeButton(label, index),
        ),
      ),
    )
    if (shown.length) activate(Math.min(at, shown.length - 1), document.activeElement !== searchField)
    else list.append(h('li.note.nb-none', {}, empty))
  }

  function removeButton(label: string, index: number) {
    const button = iconButton(iconTrash, `Borrar ${label}`)
    button.addEventListener('click', (event) => {
      event.stopPropagation()
      removeAt(index)
    })
    return button
  }

  function activate(index: number, focus = true) {
    list.children[active]?.removeAttribute('aria-current')
    active = index
    const item = list.children[index] as HTMLElement | undefined
    item?.setAttribute('aria-current', 'true')
    if (!focus) return
    item?.focus({ preventScroll: true })
    item?.scrollIntoView({ block: 'nearest' })
  }

  function pick(index: number) {
    const item = shown[index]
    if (!item) return
    overlay.close()
    item.pick()
  }

  function removeAt(index: number) {
    const { remove } = shown[index] ?? {}
    if (!remove) return false
    remove()
    show(index)
    return true
  }

  function back() {
    overlay.close()
    onBack?.()
  }

  function onKey(key: KeyEvent): boolean {
    const { action, ascii = '', id } = key
    const inSearch = searchField && document.activeElement === searchField
    const count = shown.length
    if (action === 'up' || action === 'down' || action === 'tab') {
      const by = action === 'up' ? -1 : 1
      if (count) activate(inSearch ? (by > 0 ? 0 : count - 1) : (active + by + count) % count)
      return true
    }
    if (action === 'enter') pick(active)
    else if (action === 'esc' || action === 'menu') overlay.close()
    else if (searchField && /^\p{L}$/u.test(ascii) && !action) {
      searchField.focus()
      return false
    } else if (inSearch && searchField.value) return false
    else if (action === 'right') pick(active)
    else if (action === 'left' || (action === 'del' && !removeAt(active))) back()
    else if (/^[1-9]$/.test(id)) pick(Number(id) - 1)
    return true
  }

  return { el: overlay.el, close: overlay.close, onKey }
}
