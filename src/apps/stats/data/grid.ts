/*
 * Draws the six lists as a table with a cursor, a banner above and an entry line below. Clicks go
 * out through onChoose, and the caller then reports back: render after the lists have changed,
 * showCursor when only the cursor or its entry has. Both read the shared data and cursor objects
 * anew, so these must be changed in place before the call.
 */
import { statNumberText } from '../../../domain/statistics/number-text.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Cursor, ReadingNote } from './editor.ts'
import { type DataLists, rowCount, STATS_LISTS } from './lists.ts'

const noteLine = ({ text, objection, object }: ReadingNote) => [
  text,
  ' ',
  textButton(objection, object, { class: 'in-text' }),
]

/** Shows the lists side by side, and under them the line with the cursor's cell. It changes neither. */
export function createListGrid(
  data: DataLists,
  cursor: Readonly<Cursor>,
  onChoose: (r: number, c: number) => void,
) {
  const titles = STATS_LISTS.map(() => h('small'))
  const heads = STATS_LISTS.map((name, c) =>
    h('th', { scope: 'col', title: `Lista ${name}` }, h('b', {}, name), titles[c]),
  )
  const body = h('tbody')
  const grid = h(
    '.sta-grid',
    {
      tabindex: 0,
      role: 'grid',
      'aria-label': 'Hoja de datos. Flechas: moverse; escribe números; enter: confirmar.',
    },
    h(
      'table',
      { role: 'presentation' },
      h('thead', {}, h('tr', { role: 'row' }, h('th', {}, '#'), heads)),
      body,
    ),
  )
  const banner = h('p.sta-banner')
  const [place, value] = [h('span'), h('output')]
  const line = h('.sta-entry', { 'aria-live': 'polite' }, place, value)

  // Lists differ in length; a row past the end of one reads as an empty cell.
  const cellAt = (r: number, c: number) => data.lists[STATS_LISTS[c]!][r] ?? null
  function fill(element: HTMLElement, r: number, c: number) {
    const isActive = r === cursor.r && c === cursor.c
    // Only an entry of null means that nothing is being typed. An empty text is still an entry: it
    // hides the old value and keeps the cell marked as being edited.
    const entry = isActive ? cursor.entry : null
    const cell = cellAt(r, c)
    element.textContent = entry ?? (cell === null ? '' : statNumberText(cell, 10))
    element.classList.toggle('is-active', isActive)
    element.classList.toggle('is-editing', entry !== null)
    element.ariaSelected = String(isActive)
    return element
  }
  // Each cell carries its row and column, from which showCursor later fills it again.
  const rows = createWindowedRows(grid, body, (r) =>
    h(
      'tr',
      { role: 'row' },
      h('th', { scope: 'row' }, r + 1),
      STATS_LISTS.map((_, c) =>
        fill(h('td', { role: 'gridcell', dataset: { r, c }, onclick: () => onChoose(r, c) }), r, c),
      ),
    ),
  )

  /** The cursor has moved, or its entry has changed. The cells stay the same elements, as a double click needs. */
  function showCursor() {
    // The cursor has already moved, so its old cell is found by its class. Filled again, it no
    // longer matches the cursor and loses its mark and any entry.
    const left = body.querySelector<HTMLElement>('.is-active')
    if (left) fill(left, Number(left.dataset.r), Number(left.dataset.c))
    // The first child of a row is its number, so column 0 is child 1.
    const cell = rows.reveal(cursor.r)?.children[cursor.c + 1] as HTMLElement | undefined
    if (cell) fill(cell, cursor.r, cursor.c).scrollIntoView({ block: 'nearest', inline: 'nearest' })
    // Rows count from 0 inside and from 1 on the screen: row 0 of the first list shows as L1(1).
    place.textContent = `${STATS_LISTS[cursor.c]}(${cursor.r + 1}) =`
    value.textContent = cursor.entry ?? String(cellAt(cursor.r, cursor.c) ?? '')
    line.classList.toggle('is-editing', cursor.entry !== null)
  }

  return {
    el: h('.sta-sheet', {}, banner, grid, line),
    grid,
    /** The lists have changed. */
    render(note?: ReadingNote) {
      // A note on a reading takes the banner even while the example data are shown.
      banner.hidden = !data.example && !note
      banner.replaceChildren(
        ...(note ? noteLine(note) : ['Datos de ejemplo: al escribir o pegar los tuyos se reemplazan.']),
      )
      for (const [c, name] of STATS_LISTS.entries()) titles[c]!.textContent = data.titles[name] ?? ''
      const count = rowCount(data)
      // Gives the style sheet the length of the highest row number: 4 for 1000 rows.
      grid.style.setProperty('--digits', String(String(count).length))
      rows.show(count)
      showCursor()
    },
    showCursor,
  }
}
