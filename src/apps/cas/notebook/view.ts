/*
 * Draws the notebook as a list and turns clicks on it into selections and actions. The rows are
 * made through draw, which keeps each entry's cell so that update can reach it later. A click only
 * reports what was hit: the mark appears when the owner calls select, which stores the marked
 * element. readOn and chosenRow start from that same element, so they follow the last call of
 * select.
 */
import { createEntryRows } from '../../../kit/entry-rows.ts'
import { scrollPane, scrollThrough } from '../../../kit/frames/focus.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type CellParts, type EntryAction, type EntryCell, renderCasEntry } from './cell.ts'
import type { CasEntry, Selection } from './entries.ts'
import { CAS_EXAMPLES } from './examples.ts'

export type NotebookView = ReturnType<typeof createNotebookView>

interface NotebookViewParts extends CellParts {
  onAction(action: EntryAction, entry: CasEntry): void
  onSelect(selection: Selection): void
  onExample(example: (typeof CAS_EXAMPLES)[number]): void
}

/** The list of entries, the newest at the bottom. An entry is drawn once and then changed in place. */
export function createNotebookView({ onAction, onSelect, onExample, ...parts }: NotebookViewParts) {
  const el = h('ol.nb-list', { role: 'list', 'aria-label': 'Cuaderno' })
  // Held weakly, so a dropped entry can take its cell with it. For an entry that was never drawn,
  // update finds nothing and does nothing.
  const cells = new WeakMap<CasEntry, EntryCell>()
  const rows = createEntryRows<CasEntry>(el, draw, emptyNote)
  let selected: Element | undefined

  el.addEventListener('click', (event) => {
    const found = partAt(event)
    if (found) onSelect(found)
  })
  el.addEventListener('dblclick', (event) => {
    const found = partAt(event)
    // A double click on any part other than the input reuses the result.
    if (found) onAction(found.part === 'input' ? 'reuse-input' : 'reuse-result', found.entry)
  })

  function draw(entry: CasEntry) {
    const cell = renderCasEntry(entry, parts, onAction)
    cells.set(entry, cell)
    return cell.el
  }

  // Leads an event back to its entry and part. A button inside a part counts as neither, so
  // pressing it doesn't also select or reuse the part around it.
  function partAt(event: Event): Selection | undefined {
    const target = event.target as Element
    const part = target.closest('button') ? null : target.closest<HTMLElement>('[data-part]')
    const entry = part && rows.entryAt(event)
    return entry ? { entry, part: part.dataset.part as Selection['part'] } : undefined
  }

  function select(selection: Selection | null) {
    selected?.classList.remove('is-selected')
    selected?.closest('.nb-entry')?.classList.remove('is-current')
    // Cleared before the return, so that null, or a part that the row doesn't have, leaves nothing
    // selected.
    selected = undefined
    if (!selection) return
    selected = rows.rowOf(selection.entry)?.querySelector(`[data-part="${selection.part}"]`) ?? undefined
    selected?.classList.add('is-selected')
    selected?.closest('.nb-entry')?.classList.add('is-current')
    if (selected) rows.reveal(selected)
  }

  /** Shows more of the chosen result and its steps; without a choice, of what lies below. False at their end. */
  function readOn(direction: 1 | -1): boolean {
    if (!selected) return direction > 0 && scrollPane(el, 1)
    const isResult = selected.matches('[data-part="result"]')
    // Going down from a result, the whole entry is scrolled through, as the steps belong to it;
    // otherwise the marked part alone.
    return scrollThrough(el, isResult && direction > 0 ? selected.closest('.nb-entry')! : selected, direction)
  }

  function emptyNote() {
    return h(
      'li.empty.nb-empty',
      {},
      h('p', {}, 'Escribe una expresión y pulsa Enter, o prueba un ejemplo:'),
      CAS_EXAMPLES.map((example) =>
        h(
          'button.chip.mono',
          { type: 'button', title: `Calcular ${example[0]}`, onclick: () => onExample(example) },
          example[0],
        ),
      ),
      h('p', {}, 'Usa los menús (o la tecla menu) para más comandos.'),
    )
  }

  return {
    el,
    render: rows.render,
    select,
    readOn,
    chosenRow: () => selected?.closest('.nb-entry'),
    update: (entry: CasEntry) => cells.get(entry)?.update(),
    revealSteps: (entry: CasEntry) =>
      rows.rowOf(entry)?.querySelector('.steps')?.scrollIntoView({ block: 'start' }),
    /** Shows the whole entry, or its answer with what can be done with it. */
    reveal(entry: CasEntry) {
      const row = rows.rowOf(entry)
      if (row) rows.reveal(row, row.querySelector('[data-part="result"]') ?? row)
    },
  }
}
