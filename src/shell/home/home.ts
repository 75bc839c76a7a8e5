import type { AppPlugin } from '../apps/contract.ts'
import { areaName, homeAreas } from '../areas.ts'
import type { KeyEvent } from '../keys/model.ts'
import { currentSettings, updateSettings } from '../settings.ts'
import { store } from '../store.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { iconElement } from '../ui/icons.ts'
import { createScrollRow } from '../ui/scroll-row.ts'
import { type HomeTile, homeTiles } from './tiles.ts'
import { typedTileNumber } from './typed-number.ts'

/** How long a typed digit waits for a second one. */
const SECOND_DIGIT_MS = 1000

/**
 * The library of apps: area chips over numbered tiles. The d-pad moves between them, enter opens, and a typed number
 * opens its tile.
 */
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
  const tiles = homeTiles(available, blockedIds)
  const areas = [
    { id: 'all', name: translate('shell.allAreas'), short: translate('shell.allAreas') },
    ...homeAreas.filter((area) => tiles.some((tile) => tile.ready && tile.area === area.id)),
  ]

  const saved = currentSettings()
  let area = areas.some(({ id }) => id === saved.homeArea) ? saved.homeArea : 'all'
  let showUpcoming = saved.showUpcoming
  let zone: 'chips' | 'grid' = 'grid'
  let selected = 0
  let shown: HomeTile[] = []
  let tileElements: HTMLElement[] = []
  let typed = ''
  let typedTimer: ReturnType<typeof setTimeout> | undefined

  const chips = areas.map(({ id, name, short }) =>
    h(
      'button.chip',
      {
        type: 'button',
        role: 'tab',
        title: name,
        dataset: id === 'all' ? {} : { area: id },
        onclick: () => {
          zone = 'chips'
          selectArea(id)
        },
      },
      short,
    ),
  )
  const chipRow = h('div', { role: 'tablist', 'aria-label': translate('shell.areaFilter') }, chips)
  const scroller = createScrollRow(chipRow, {
    prev: translate('shell.chipsPrev'),
    next: translate('shell.chipsNext'),
  })
  scroller.el.classList.add('home-chips')
  const grid = h('.home-grid', { role: 'listbox', 'aria-label': translate('shell.library') })
  const bubble = h('.home-typed', { role: 'status', 'aria-live': 'polite', hidden: true })
  const el = h('section.home', { 'aria-label': translate('shell.home') }, scroller.el, grid, bubble)

  function draw() {
    dropTyped()
    const focused = el.contains(document.activeElement)
    shown = tiles.filter((tile) => (area === 'all' || tile.area === area) && (tile.ready || showUpcoming))
    tileElements = shown.map(tileButton)
    grid.replaceChildren(...tileElements)
    selected = Math.max(0, Math.min(selected, shown.length - 1))
    refresh(focused)
  }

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
        onclick: () => {
          zone = 'grid'
          selected = index
          refresh()
          openSelected()
        },
      },
      iconElement(iconNode, { size: 26, strokeWidth: 1.8 }),
      h('span', {}, name),
      h('span.home-num', {}, number),
      !ready && h('span.home-soon', {}, 'pronto'),
    )
  }

  function refresh(focused = el.contains(document.activeElement)) {
    const current = areas.findIndex(({ id }) => id === area)
    mark(chips, current)
    mark(tileElements, selected)
    el.dataset.zone = zone
    scroller.reveal(chips[current]!)
    tileElements[selected]?.scrollIntoView({ block: 'nearest' })
    if (focused) (zone === 'chips' ? chips[current] : tileElements[selected])?.focus({ preventScroll: true })
  }

  function selectArea(id: string) {
    if (id === area) return refresh()
    area = id
    selected = 0
    updateSettings({ homeArea: id })
    draw()
  }

  function openSelected() {
    dropTyped()
    const tile = shown[selected]
    if (!tile) return
    if (tile.ready) open(tile.id)
    else message(translate('shell.soon', { name: tile.name }))
  }

  function openNumber(number: number) {
    selected = number - 1
    zone = 'grid'
    refresh()
    openSelected()
  }

  function dropTyped() {
    clearTimeout(typedTimer)
    typed = ''
    bubble.hidden = true
  }

  function typeDigit(digit: string) {
    const result = typedTileNumber(typed, digit, shown.length)
    dropTyped()
    if (result.invalid) return message(`No hay ninguna app con el número ${result.invalid}.`)
    if (!result.pick) return
    if (!result.wait) return openNumber(result.pick)
    typed = result.buffer
    selected = result.pick - 1
    zone = 'grid'
    refresh()
    bubble.textContent = `${typed}…`
    bubble.hidden = false
    typedTimer = setTimeout(openNumber, SECOND_DIGIT_MS, result.pick)
  }

  function moveArea(by: number) {
    const index = areas.findIndex(({ id }) => id === area) + by
    if (areas[index]) selectArea(areas[index].id)
  }

  function moveTo(index: number) {
    if (!shown[index]) return
    selected = index
    refresh()
  }

  function moveToZone(next: typeof zone) {
    zone = next
    refresh()
  }

  const inChips: Partial<Record<string, () => void>> = {
    left: () => moveArea(-1),
    right: () => moveArea(1),
    up: () => {},
    down: () => moveToZone('grid'),
    enter: () => moveToZone('grid'),
  }
  const inGrid: Partial<Record<string, () => void>> = {
    left: () => moveTo(selected - 1),
    right: () => moveTo(selected + 1),
    up: () => {
      const above = verticalNeighbour(tileElements, selected, -1)
      if (above === undefined) moveToZone('chips')
      else moveTo(above)
    },
    down: () => moveTo(verticalNeighbour(tileElements, selected, 1) ?? selected),
    enter: openSelected,
  }

  function onKey(key: KeyEvent): boolean {
    if (/^\d$/.test(key.id)) {
      typeDigit(key.id)
      return true
    }
    if (typed && key.action === 'enter') {
      openNumber(Number(typed))
      return true
    }
    dropTyped()
    const move = key.action && (zone === 'chips' ? inChips : inGrid)[key.action]
    move?.()
    return Boolean(move)
  }

  chipRow.addEventListener('focusin', () => {
    zone = 'chips'
    el.dataset.zone = zone
  })
  grid.addEventListener('focusin', (event) => {
    zone = 'grid'
    const index = tileElements.findIndex((tile) => tile.contains(event.target as Node))
    if (index >= 0 && index !== selected) moveTo(index)
    else el.dataset.zone = zone
  })
  store.subscribe('settings', () => {
    const wanted = currentSettings().showUpcoming
    if (wanted === showUpcoming) return
    showUpcoming = wanted
    draw()
  })

  draw()
  return { el, onKey, dropTyped }
}

/** Marks one of the elements as selected and makes it the only stop of the Tab key. */
function mark(elements: readonly HTMLElement[], selected: number) {
  elements.forEach((element, index) => {
    element.setAttribute('aria-selected', String(index === selected))
    element.tabIndex = index === selected ? 0 : -1
  })
}

/** The nearest tile of the next row down (1) or up (-1). */
function verticalNeighbour(
  tiles: readonly HTMLElement[],
  from: number,
  direction: 1 | -1,
): number | undefined {
  const start = tiles[from]
  if (!start) return
  const centre = (tile: HTMLElement) => tile.offsetLeft + tile.offsetWidth / 2
  let nearest: number | undefined
  let best = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY]
  tiles.forEach((tile, index) => {
    const rows = (tile.offsetTop - start.offsetTop) * direction
    const aside = Math.abs(centre(tile) - centre(start))
    if (rows <= 2 || rows > best[0]! || (rows === best[0] && aside >= best[1]!)) return
    nearest = index
    best = [rows, aside]
  })
  return nearest
}
