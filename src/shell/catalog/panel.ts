/*
 * Shows the catalog in an overlay: a search field and a category select above a list of rows, and
 * beside them the detail of the selected row. Typing or changing the category runs `refresh`,
 * which searches again, rebuilds the rows and ends in `selectRow`, where the selection moves and
 * the detail is refilled. `results`, `rows` and `selected` are shared by the inner functions and
 * belong together, because a row's index is also the index of its entry in `results`. A choice
 * leaves through `choose`; nothing is inserted here.
 */
import '../../styles/catalog.css'
import { appRegistry } from '../apps/registry.ts'
import { areaName } from '../areas.ts'
import { topicTaxonomy } from '../home/topics.ts'
import type { KeyEvent } from '../keys/model.ts'
import type { OverlayHandle, OverlayStack } from '../overlays.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { type InsertionMode, insertionPlan } from './insertion.ts'
import { MOST_ROWS, offeredIn, searchCatalog } from './search.ts'
import type { CatalogEntry } from './sources.ts'

export interface CatalogOptions {
  overlays: OverlayStack
  entries: readonly CatalogEntry[]
  /** The open app. */
  current: string | null
  /** What somebody has written in its line. */
  written: string
  /**
   * Called on Enter, on a double click and by the buttons of the detail. The catalog does not
   * close itself afterwards, so that is up to the caller.
   */
  choose(entry: CatalogEntry, mode: InsertionMode): void
  /** The entry to begin with. */
  select?: string
  /**
   * Fills the search at the start and is selected there, so that typing replaces it.
   */
  query?: string
}

/** The searchable list of everything that can be typed or opened. */
export function openCatalog({
  overlays,
  entries: all,
  current,
  written,
  choose,
  select,
  query = '',
}: CatalogOptions): OverlayHandle {
  // Worked out once, on opening. The searches and the category options draw on this list, never on
  // `all`.
  const entries = offeredIn(all, current)
  let results: CatalogEntry[] = []
  let rows: HTMLElement[] = []
  let selected = 0

  const search = h('input.field', {
    type: 'search',
    placeholder: translate('catalog.search'),
    'aria-label': translate('catalog.search'),
    role: 'combobox',
    'aria-expanded': 'true',
    'aria-controls': 'cat-list',
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
    value: query,
    oninput: refresh,
    // The default is prevented only for keys that `act` takes, or the arrows would move the caret
    // as well. Other keys give it undefined and go on into the field.
    onkeydown(event: KeyboardEvent) {
      if (event.ctrlKey || event.metaKey || event.altKey) return
      if (act({ ArrowUp: 'up', ArrowDown: 'down', Enter: 'enter' }[event.key])) event.preventDefault()
    },
  })
  // A topic category without entries is left out, since choosing it could only give an empty list.
  const category = h(
    'select.field',
    { 'aria-label': translate('catalog.category'), onchange: refresh },
    h('option', { value: 'all' }, translate('catalog.all')),
    topicTaxonomy
      .filter(({ id }) => entries.some((entry) => entry.category === id))
      .map(({ id, name }) => h('option', { value: id }, name)),
    h('option', { value: 'apps' }, translate('catalog.apps')),
  )
  const count = h('p.cat-count', { role: 'status' })
  const list = h('.cat-list', { id: 'cat-list', role: 'listbox', 'aria-label': translate('catalog.title') })
  const detail = h('.cat-detail', { 'aria-live': 'polite' })

  const overlay = overlays.open({
    title: translate('catalog.title'),
    className: 'ov-catalog',
    // Without the focus in the search this gives false, the same answer as for an action that
    // `act` does not know.
    onKey: ({ action }: KeyEvent) => document.activeElement === search && act(action),
  })
  // In the header, because a phone has little room for the list as it is.
  overlay.el.querySelector('.ov-close')?.before(h('.cat-search', {}, search, category))
  overlay.body.append(count, list, detail)
  // Comes after the list is in the overlay, since scrolling to the entry of `select` needs rows
  // that are laid out.
  refresh()
  search.focus()
  search.select()
  return overlay

  // True means that the key is used up, even if there was no entry to choose or no row to move to.
  function act(action: string | undefined): boolean {
    if (action === 'enter') {
      const entry = results[selected]
      if (entry) choose(entry, 'insert')
    } else if (action === 'up' || action === 'down') {
      const step = action === 'up' ? -1 : 1
      // Wraps at both ends: with 3 rows, up from 0 gives (0 - 1 + 3) % 3 = 2. Without rows the
      // remainder would be NaN, hence the check.
      if (rows.length) selectRow((selected + step + rows.length) % rows.length)
    } else return false
    return true
  }

  function refresh() {
    results = searchCatalog(entries, search.value, { app: current, category: category.value })
    const shown = results.slice(0, MOST_ROWS)
    rows = shown.map(rowOf)
    // Headers need neighbours of one topic, which only the order without a query gives. Ranked by
    // score, topics would alternate and their headers repeat.
    list.replaceChildren(...(search.value.trim() ? rows : groupsOf(shown, rows)))
    list.scrollTop = 0
    count.textContent = shown.length
      ? translate('catalog.count', { n: shown.length, total: results.length })
      : translate('catalog.none', { q: search.value })
    // Holds for the first filling only, so that later searches begin at their best match. An entry
    // that is not found or lies beyond `MOST_ROWS` gives -1, which becomes row 0.
    const wanted = select ? shown.findIndex(({ id }) => id === select) : 0
    select = undefined
    selectRow(Math.max(0, wanted))
  }

  function rowOf(entry: CatalogEntry, index: number) {
    return h(
      '.cat-row',
      {
        id: `cat-row-${index}`,
        role: 'option',
        'aria-selected': 'false',
        // The search keeps the focus, so that typing goes on.
        onmousedown: (event: Event) => event.preventDefault(),
        onclick: () => selectRow(index),
        ondblclick: () => choose(entry, 'insert'),
      },
      h('b', {}, entry.name),
      h('span.cat-signature', {}, entry.signature),
      h('span.badge', {}, translate(`catalog.kinds.${entry.kind}`)),
    )
  }

  function selectRow(index: number) {
    // After a refresh `rows` is already the new list, so the old index may lie past its end.
    rows[selected]?.setAttribute('aria-selected', 'false')
    selected = index
    const row = rows[index]
    row?.setAttribute('aria-selected', 'true')
    // The first row lies under the header of its group, which shall be seen too.
    if (index === 0) list.scrollTop = 0
    else row?.scrollIntoView({ block: 'nearest' })
    if (row) search.setAttribute('aria-activedescendant', row.id)
    else search.removeAttribute('aria-activedescendant')
    // With no results this is undefined, and the detail is emptied rather than left on the last
    // entry.
    const entry = results[index]
    detail.replaceChildren(...(entry ? detailOf(entry, { current, written, choose }) : []))
  }
}

/** Neighbours of one topic under the topic's name. */
function groupsOf(entries: CatalogEntry[], rows: HTMLElement[]): HTMLElement[] {
  const groups: HTMLElement[] = []
  entries.forEach((entry, i) => {
    const { category, sub } = entry
    const before = entries[i - 1]
    // The first entry has no neighbour before it and so opens a group, which is why
    // `groups.at(-1)` exists below. Rows and entries must run in the same order.
    if (before?.category !== category || before.sub !== sub) {
      const title = category === 'apps' ? `${translate('catalog.apps')} › ${areaName(sub)}` : entry.area
      groups.push(
        h('.cat-group', { role: 'group', 'aria-label': title }, h('h3', { 'aria-hidden': 'true' }, title)),
      )
    }
    groups.at(-1)!.append(rows[i]!)
  })
  return groups
}

function detailOf(
  entry: CatalogEntry,
  { current, written, choose }: Pick<CatalogOptions, 'current' | 'written' | 'choose'>,
): HTMLElement[] {
  const { kind, name, app, area, description, example, aliases } = entry
  const button = (text: string, mode: InsertionMode, primary = false) =>
    h(
      'button.btn',
      { type: 'button', class: primary && 'btn primary', onclick: () => choose(entry, mode) },
      translate(text),
    )
  // In line with `insertionPlan`, which opens the app when there is nothing to insert. An app's
  // own function is inserted by its name and needs no example.
  const opens = kind === 'app' || kind === 'herramienta' || !(example || entry.isOwn)
  // Asks the plan itself, so that the label tells where the entry will go. From `graph2d`,
  // `integrate(x, x)` is sent to `cas`, while an example beginning with `diff(` goes into the
  // field in use and keeps the plain label.
  const isSent =
    app === 'cas' && current !== app && insertionPlan(entry, current, 'insert', written).via === 'event'
  const insert = isSent ? 'catalog.insertInCas' : 'catalog.insert'
  return [
    h(
      '.cat-text',
      {},
      h('h3.cat-name', {}, entry.signature),
      h(
        'p.note.cat-target',
        {},
        `${translate('catalog.target', { app: appRegistry.get(app)?.name.es ?? app })} · ${area}`,
      ),
      h('p', {}, description),
      example && h('p', {}, h('code', {}, example)),
      Boolean(aliases?.length) &&
        h('p.note', {}, translate('catalog.aliases', { list: aliases!.join(', ') })),
    ),
    h(
      '.row',
      {},
      button(opens ? 'catalog.open' : insert, 'insert', true),
      !opens && example && example !== name && button('catalog.example', 'example'),
    ),
  ]
}
