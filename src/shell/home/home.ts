/*
 * Draws the home screen and keeps it in step with a HomeLibrary, which holds the chosen area, the
 * selection, the zone and the typed digit. Clicks, focus moves and keys go to the library; it
 * changes its state and calls show, which writes that state back to the chips, the tiles and the
 * bubble. The elements hold no state of their own apart from the focus, which show puts back where
 * the library says.
 */
import type { AppPlugin } from '../apps/contract.ts'
import { areaName } from '../areas.ts'
import { nearestInDirection } from '../device/keypad-focus.ts'
import type { KeyEvent } from '../keys/model.ts'
import { store } from '../records/store.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { iconElement } from '../ui/icons.ts'
import { createScrollRow } from '../ui/scroll-row.ts'
import { HomeLibrary } from './library.ts'
import { type HomeTile, homeTiles } from './tiles.ts'

/** The library of apps: area chips over numbered tiles. */
export function createHomeScreen(
  available: readonly AppPlugin[],
  open: (id: string) => void,
  message: (text: string) => void,
  blockedIds: readonly string[] = [],
): {
  el: HTMLElement
  onKey(key: KeyEvent): boolean
  /** Forgets a typed digit that waits for another; the shell calls it when something covers the home screen. */
  dropTyped(): void
} {
  // Works on the laid-out buttons, so it holds for whatever number of columns the grid has. It
  // gives undefined when there is no tile at from or none lies that way.
  const neighbour = (from: number, direction: 1 | -1) => {
    const next = tiles[from] && nearestInDirection(tiles[from], tiles, [0, direction])
    return next && tiles.indexOf(next)
  }
  // The constructor must not call show, which reads variables that are only set further down. It
  // does not: its filter calls dropTyped, which returns early while nothing is typed.
  const library = new HomeLibrary(homeTiles(available, blockedIds), { show, neighbour, open, message })
  let drawn: readonly HomeTile[] | undefined
  let tiles: HTMLElement[] = []

  const chips = library.areas.map(({ id, name, short }) => {
    const dataset: Record<string, string> = id === 'all' ? {} : { area: id }
    const onclick = () => library.selectArea(id)
    return h('button.chip', { type: 'button', role: 'tab', title: name, dataset, onclick }, short)
  })
  const chipRow = h('div', { role: 'tablist', 'aria-label': translate('shell.areaFilter') }, chips)
  const scroller = createScrollRow(chipRow, {
    prev: translate('shell.chipsPrev'),
    next: translate('shell.chipsNext'),
  })
  scroller.el.classList.add('home-chips')
  const grid = h('.home-grid', { role: 'listbox', 'aria-label': translate('shell.library') })
  const bubble = h('.home-typed', { role: 'status', 'aria-live': 'polite', hidden: true })
  const el = h('section.home', { 'aria-label': translate('shell.home') }, scroller.el, grid, bubble)

  // The number is the place among the tiles on show, so the same app has another one in another
  // area: index 0 is always tile 1.
  function tileButton({ id, name, iconNode, ready, area }: HomeTile, index: number) {
    const number = index + 1
    return h(
      'button.home-tile',
      {
        type: 'button',
        role: 'option',
        title: `${name} · ${areaName(area)} · tecla ${number}`,
        'aria-label': `${number}. ${name}${ready ? '' : ' (próximamente)'} · ${areaName(area)}`,
        dataset: { id, ready: String(ready), area },
        onclick: () => library.open(index),
      },
      iconElement(iconNode, { size: 26, strokeWidth: 1.8 }),
      h('span', {}, name),
      h('span.home-num', {}, number),
      !ready && h('span.home-soon', {}, 'pronto'),
    )
  }

  function show() {
    const { areas, area, shown, selected, zone, typed } = library
    // Read before the tiles are replaced, since removing the focused button takes the focus out of
    // the grid.
    const hasFocus = el.contains(document.activeElement)
    // Compared by identity: the library makes a new array when it filters, so a mere move of the
    // selection keeps the buttons.
    if (shown !== drawn) {
      drawn = shown
      tiles = shown.map(tileButton)
      grid.replaceChildren(...tiles)
    }
    const current = areas.findIndex(({ id }) => id === area)
    mark(chips, current)
    mark(tiles, selected)
    el.dataset.zone = zone
    bubble.textContent = `${typed}…`
    bubble.hidden = !typed
    scroller.reveal(chips[current]!)
    tiles[selected]?.scrollIntoView({ block: 'nearest' })
    // This fires focusin again. The handlers below then find zone and index already right and do
    // nothing, which ends the loop.
    if (hasFocus) (zone === 'chips' ? chips[current] : tiles[selected])?.focus({ preventScroll: true })
  }

  chipRow.addEventListener('focusin', () => {
    // Passing the current area changes only the zone, so tabbing into the chips filters nothing.
    if (library.zone !== 'chips') library.selectArea(library.area)
  })
  grid.addEventListener('focusin', ({ target }) => {
    const index = tiles.findIndex((tile) => tile.contains(target as Node))
    if (library.zone !== 'grid' || index !== library.selected) library.select(index)
  })
  store.subscribe('settings', () => library.followSettings())

  show()
  return { el, onKey: (key) => library.onKey(key), dropTyped: () => library.dropTyped() }
}

/** Marks one of the elements as selected and makes it the only stop of the Tab key. */
function mark(elements: readonly HTMLElement[], selected: number) {
  elements.forEach((element, index) => {
    element.setAttribute('aria-selected', String(index === selected))
    element.tabIndex = index === selected ? 0 : -1
  })
}
