/*
 * Builds the panel of template keys and returns its element with the calls that open and close it.
 * Tabs and search field both lead to show(), which asks the store for a page and redraws the body
 * from it. Clicks in the body reach press(), which either marks a favourite or hands a key event
 * to `onKey`. What the parts share is the `marking` switch and `focusedBefore`, the element
 * outside the panel that gets the focus back before a key is sent and after closing.
 */
import '../../styles/formula.css'
import { playKeyFeedback } from '../device/feedback.ts'
import { DIRECTIONS, nearestInDirection } from '../device/keypad-focus.ts'
import { topicTaxonomy } from '../home/topics.ts'
import type { KeyEvent } from '../keys/model.ts'
import { announceText } from '../ui/announce.ts'
import { ElementBuilder as h, hideElement } from '../ui/dom.ts'
import { createScrollRow } from '../ui/scroll-row.ts'
import { isTextField } from '../ui/text-field.ts'
import { toast } from '../ui/toast.ts'
import { createKeyCaps } from './caps.ts'
import { createFoot } from './foot.ts'
import { closeByDragging } from './grip.ts'
import { SUPER_KEYBOARD, SUPER_KEYS_BY_ID, type SuperKeyboardKey, type SuperKeyboardSection } from './keys.ts'
import { plainFormOf } from './plain-form.ts'
import { createSuperKeyboardStore, OWN_TAB } from './store.ts'

/** The panel of templates over the keypad. */
export function createSuperKeyboard(onKey: (key: KeyEvent) => boolean) {
  const store = createSuperKeyboardStore()
  const caps = createKeyCaps(store.isFavorite)
  let marking = false
  let focusedBefore: Element | null = null

  const search = h('input.field', {
    type: 'search',
    placeholder: 'Buscar símbolo o función',
    'aria-label': 'Buscar símbolo o función',
    autocomplete: 'off',
    spellcheck: 'false',
    oninput: show,
  })
  const grip = h('.skb-grip', { 'aria-hidden': 'true' })
  const tabs = [{ id: OWN_TAB, icon: '★', name: 'Favoritas' }, ...SUPER_KEYBOARD].map(({ id, icon, name }) =>
    h(
      'button.chip',
      { type: 'button', role: 'tab', dataset: { tab: id }, onclick: () => showTab(id) },
      h('span.skb-icon', { 'aria-hidden': 'true' }, icon),
      name,
    ),
  )
  const tabRow = createScrollRow(h('div', { role: 'tablist', 'aria-label': 'Grupos de teclas' }, tabs))
  const body = h('.skb-body', { role: 'tabpanel' })

  const { foot, marker } = createFoot({ onKey, onMark: () => setMarking(!marking), close })

  const el = h(
    '.superkb',
    { role: 'region', 'aria-label': 'Súper teclado', hidden: true },
    h('.skb-head', {}, grip, search),
    tabRow.el,
    body,
    foot,
  )

  function showTab(id: string) {
    // Setting the value by script fires no input event, hence the call of show() below; a query
    // left here would win over the tab.
    search.value = ''
    store.setTab(id)
    show()
  }

  /** What the search finds, or the keys of the tab. */
  function show() {
    const query = search.value.trim()
    const { sections, note } = store.page(query)
    // During a search no tab counts as selected. The chips then keep their tabIndex, so the row
    // can still be reached with the tab key.
    const tab = tabs.find((chip) => !query && chip.dataset.tab === store.lastTab())
    for (const chip of tabs) {
      chip.setAttribute('aria-selected', String(chip === tab))
      if (tab) chip.tabIndex = chip === tab ? 0 : -1
    }
    if (tab) requestAnimationFrame(() => centre(tab))
    const page = h('div', {}, note && h('p.skb-note', {}, note), sections.map(sectionOf))
    body.replaceChildren(page)
    body.scrollTop = 0
    caps.typeset(page)
    // Only now, as makeStop() looks for the buttons in the body. A page without keys passes null,
    // which is harmless.
    makeStop(page.querySelector('button'))
    const found = page.querySelectorAll('button').length
    if (query) announceText(found === 1 ? 'Una tecla' : `${found} teclas`)
  }

  /** What a search has found has no title: there, each key stands with its name. */
  function sectionOf({ title, category, note, keys }: SuperKeyboardSection) {
    // A section's own note goes before the name of its category, and neither is shown if it merely
    // repeats the title.
    const topic = note ?? topicTaxonomy.find(({ id }) => id === category)?.name
    return h(
      title ? 'section.skb-section' : '.skb-section.skb-found',
      {},
      title && h('h3', {}, title, topic && topic !== title && h('small', {}, ` · ${topic}`)),
      keys.map((key) => caps.button(key, { named: !title })),
    )
  }

  function press(key: SuperKeyboardKey, button: HTMLElement) {
    playKeyFeedback()
    // Marking stays on after a key, so several can be chosen in a row, and none of them is sent to
    // the formula.
    if (marking) {
      const added = store.toggleFavorite(key.id)
      caps.showFavorite(el, key.id, added)
      announceText(`${key.name}: ${added ? 'añadida a favoritas' : 'quitada de favoritas'}`)
      // A key just removed must leave the list of favourites; on other pages it keeps its place
      // and only its mark changes.
      if (!added && store.lastTab() === OWN_TAB && !search.value) show()
      return
    }
    store.addRecent(key.id)
    const { id, latex, means } = key
    const ascii = plainFormOf(key)
    // Read before the focus moves, since afterwards the button no longer matches.
    const isReachedByKeys = button.matches(':focus-visible')
    // The field must have the focus again before onKey() runs, and the check for a text field
    // below relies on it too.
    if (el.contains(document.activeElement)) giveFocusBack()
    onKey({ id, latex, ...(ascii && { ascii }), ...(means && { means }), shift: false, alpha: false })
    if (!ascii && isTextField(document.activeElement))
      toast(`«${key.name}» solo se puede escribir en una fórmula, y este campo es de texto.`)
    // Someone walking the keys with the arrows goes on from the same key; after a tap the focus
    // stays in the field.
    if (isReachedByKeys) button.focus()
  }

  function setMarking(on: boolean) {
    marking = on
    marker.setAttribute('aria-pressed', String(on))
    if (on) announceText('Elige las teclas que quieras marcar como favoritas')
  }

  // The formula keeps its focus and caret while keys are pressed, and a finger may start a scroll on a key.
  body.addEventListener('mousedown', (event) => event.preventDefault())
  // One listener on the body serves every page, because show() replaces the buttons. Clicks
  // between the keys find no button and do nothing.
  body.addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('.kp-key')
    const key = SUPER_KEYS_BY_ID.get(button?.dataset.id ?? '')
    if (button && key) press(key, button)
  })
  tabRow.el.addEventListener('mousedown', (event) => event.preventDefault())

  /** For the real keyboard, the keys are one stop of the tab key, with the arrows inside it. */
  function makeStop(stop: Element | null | undefined) {
    for (const button of body.querySelectorAll('button')) button.tabIndex = button === stop ? 0 : -1
  }

  el.addEventListener('focusin', ({ target, relatedTarget }) => {
    // Moves within the panel do not overwrite the field remembered, nor does focus that comes from
    // nowhere, where relatedTarget is null.
    if (relatedTarget instanceof Element && !el.contains(relatedTarget)) focusedBefore = relatedTarget
    if (target instanceof Element && body.contains(target)) makeStop(target)
  })

  el.addEventListener('keydown', (event) => {
    const from = event.target as HTMLElement
    if (event.key === 'Escape') {
      event.preventDefault()
      // The first Escape clears a search and returns to the tab, the next one closes the panel.
      if (search.value) showTab(store.lastTab())
      else close()
      return
    }
    const direction = DIRECTIONS[event.key]
    if (!direction || event.ctrlKey || event.metaKey || event.altKey) return
    let next: HTMLElement | null | undefined
    // Only the down arrow leaves the search field; the others keep moving its caret.
    if (from === search) next = event.key === 'ArrowDown' ? body.querySelector('button') : undefined
    else if (from.role === 'tab') {
      // Up or down enters the keys, left or right picks the neighbouring tab. Left of the first is
      // tabs[-1], undefined, so the focus stays.
      next = direction[1]
        ? body.querySelector('button')
        : tabs[tabs.indexOf(from as HTMLButtonElement) + direction[0]]
      if (next && !direction[1]) next.click()
    } else if (body.contains(from)) {
      next = nearestInDirection(from, [...body.querySelectorAll('button')], direction)
      if (!next && event.key === 'ArrowUp') next = tabs.find((chip) => chip.ariaSelected === 'true')
    }
    if (!next) return
    event.preventDefault()
    next.focus()
  })

  function toggle() {
    if (!el.hidden) return close()
    el.hidden = false
    showTab(store.lastTab())
  }

  function close() {
    // Asked before hideElement(), which blurs whatever has the focus inside.
    const hadFocus = el.contains(document.activeElement)
    hideElement(el)
    setMarking(false)
    if (hadFocus) giveFocusBack()
  }

  /** To the field that was in use before the search. */
  function giveFocusBack() {
    if (focusedBefore instanceof HTMLElement && focusedBefore.isConnected) focusedBefore.focus()
  }

  closeByDragging(el, grip, close)

  return { el, isOpen: () => !el.hidden, toggle, close }
}

/** Clear of the scroll buttons at both ends of the row. */
function centre(tab: HTMLElement) {
  const row = tab.parentElement!
  // A tab 80 wide at offset 400 in a row 300 wide scrolls to 400 - (300 - 80) / 2 = 290, leaving
  // 110 on either side. Near the ends the browser limits the scroll.
  row.scrollTo({ left: tab.offsetLeft - (row.clientWidth - tab.offsetWidth) / 2 })
}
