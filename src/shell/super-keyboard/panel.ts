import '../../styles/formula.css'
import { playKeyFeedback } from '../device/feedback.ts'
import { DIRECTIONS, nearestKeyInDirection } from '../device/keypad-focus.ts'
import { topicTaxonomy } from '../home/topics.ts'
import type { KeyEvent } from '../keys/model.ts'
import { announceText } from '../ui/announce.ts'
import { ElementBuilder as h, hideElement } from '../ui/dom.ts'
import { createScrollRow } from '../ui/scroll-row.ts'
import { createKeyCaps } from './caps.ts'
import { createFoot } from './foot.ts'
import { closeByDragging } from './grip.ts'
import { SUPER_KEYBOARD, SUPER_KEYS_BY_ID, type SuperKeyboardKey, type SuperKeyboardSection } from './keys.ts'
import { searchSuperKeys } from './search.ts'
import { createSuperKeyboardStore } from './store.ts'

const OWN_TAB = 'favoritas'

/** The panel of templates over the keypad. A tab is built and typeset when it is first shown. */
export function createSuperKeyboard(onKey: (key: KeyEvent) => boolean) {
  const store = createSuperKeyboardStore()
  const caps = createKeyCaps(store.isFavorite)
  const pages = new Map<string, HTMLElement>()
  let marking = false
  let focusedBefore: Element | null = null

  const search = h('input.field', {
    type: 'search',
    placeholder: 'Buscar símbolo o función',
    'aria-label': 'Buscar símbolo o función',
    autocomplete: 'off',
    spellcheck: 'false',
    oninput: showSearch,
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
    search.value = ''
    const tab = tabs.find((chip) => chip.dataset.tab === id) ?? tabs[1]!
    for (const chip of tabs) {
      chip.setAttribute('aria-selected', String(chip === tab))
      chip.tabIndex = chip === tab ? 0 : -1
    }
    requestAnimationFrame(() => centre(tab))
    store.setTab(tab.dataset.tab!)
    showPage(pageOf(tab.dataset.tab!))
  }

  function pageOf(id: string): HTMLElement {
    if (id === OWN_TAB) return ownPage()
    let page = pages.get(id)
    if (!page) {
      page = h('div', {}, SUPER_KEYBOARD.find((tab) => tab.id === id)?.sections.map(sectionOf))
      pages.set(id, page)
    }
    return page
  }

  function ownPage(): HTMLElement {
    const favorites = store.favorites()
    const recents = store.recents()
    return h(
      'div',
      {},
      favorites.length
        ? sectionOf({ title: 'Favoritas', keys: favorites })
        : h('p.skb-note', {}, 'Pulsa ★ abajo y después las teclas que más uses: quedarán aquí.'),
      recents.length > 0 && sectionOf({ title: 'Recientes', keys: recents }),
    )
  }

  function sectionOf({ title, category, keys }: SuperKeyboardSection) {
    const topic = topicTaxonomy.find(({ id }) => id === category)?.name
    return h(
      'section.skb-section',
      {},
      h('h3', {}, title, topic && topic !== title && h('small', {}, ` · ${topic}`)),
      keys.map((key) => caps.button(key)),
    )
  }

  function showSearch() {
    const query = search.value.trim()
    if (!query) return showTab(store.lastTab())
    for (const chip of tabs) chip.setAttribute('aria-selected', 'false')
    const found = searchSuperKeys(query)
    showPage(
      found.length
        ? h(
            'div',
            {},
            h(
              '.skb-section.skb-found',
              {},
              found.map((key) => caps.button(key, { named: true })),
            ),
          )
        : h('div', {}, h('p.skb-note', {}, `Ninguna tecla coincide con «${query}».`)),
    )
    announceText(found.length === 1 ? 'Una tecla' : `${found.length} teclas`)
  }

  function showPage(page: HTMLElement) {
    body.replaceChildren(page)
    body.scrollTop = 0
    caps.typeset(page)
    makeStop(page.querySelector('button'))
  }

  function press(key: SuperKeyboardKey, button: HTMLElement) {
    playKeyFeedback()
    if (marking) {
      const added = store.toggleFavorite(key.id)
      caps.showFavorite(el, key.id, added)
      announceText(`${key.name}: ${added ? 'añadida a favoritas' : 'quitada de favoritas'}`)
      if (!added && store.lastTab() === OWN_TAB && !search.value) showPage(ownPage())
      return
    }
    store.addRecent(key.id)
    const { id, latex, ascii } = key
    const isReachedByKeys = button.matches(':focus-visible')
    if (el.contains(document.activeElement)) giveFocusBack()
    onKey({ id, latex, ...(ascii && { ascii }), shift: false, alpha: false })
    if (isReachedByKeys) button.focus()
  }

  function setMarking(on: boolean) {
    marking = on
    marker.setAttribute('aria-pressed', String(on))
    if (on) announceText('Elige las teclas que quieras marcar como favoritas')
  }

  // The formula keeps its focus and caret while keys are pressed, and a finger may start a scroll on a key.
  body.addEventListener('mousedown', (event) => event.preventDefault())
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
    if (relatedTarget instanceof Element && !el.contains(relatedTarget)) focusedBefore = relatedTarget
    if (target instanceof Element && body.contains(target)) makeStop(target)
  })

  el.addEventListener('keydown', (event) => {
    const from = event.target as HTMLElement
    if (event.key === 'Escape') {
      event.preventDefault()
      if (search.value) showTab(store.lastTab())
      else close()
      return
    }
    const direction = DIRECTIONS[event.key]
    if (!direction || event.ctrlKey || event.metaKey || event.altKey) return
    let next: HTMLElement | null | undefined
    if (from === search) next = event.key === 'ArrowDown' ? body.querySelector('button') : undefined
    else if (from.role === 'tab') {
      next = direction[1]
        ? body.querySelector('button')
        : tabs[tabs.indexOf(from as HTMLButtonElement) + direction[0]]
      if (next && !direction[1]) next.click()
    } else if (body.contains(from)) {
      next = nearestKeyInDirection(from, [...body.querySelectorAll('button')], direction)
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
  row.scrollTo({ left: tab.offsetLeft - (row.clientWidth - tab.offsetWidth) / 2 })
}
