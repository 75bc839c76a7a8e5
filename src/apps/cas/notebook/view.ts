import { scrollPane, scrollThrough } from '../../../kit/frames/focus.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type EntryAction, type EntryCell, renderCasEntry } from './cell.ts'
import type { CasEntry, Selection } from './entries.ts'
import { CAS_EXAMPLES } from './examples.ts'

export type NotebookView = ReturnType<typeof createNotebookView>

interface NotebookViewParts {
  renderLatex: AppContext['renderLatex']
  onAction(action: EntryAction, entry: CasEntry): void
  onSelect(selection: Selection): void
  onExample(example: (typeof CAS_EXAMPLES)[number]): void
}

/**
 * The list of entries, the newest at the bottom. An entry is drawn once and then changed in place; when there are many
 * at the start, the older ones follow after the first frame.
 */
export function createNotebookView({ renderLatex, onAction, onSelect, onExample }: NotebookViewParts) {
  const el = h('ol.nb-list', { role: 'list', 'aria-label': 'Cuaderno' })
  const cells = new Map<CasEntry, EntryCell>()
  let shown: readonly CasEntry[] = []
  let drawing: ReturnType<typeof setTimeout> | undefined
  let selected: Element | undefined

  el.addEventListener('click', (event) => {
    const found = partAt(event)
    if (found) onSelect(found)
  })
  el.addEventListener('dblclick', (event) => {
    const found = partAt(event)
    if (found) onAction(found.part === 'input' ? 'reuse-input' : 'reuse-result', found.entry)
  })

  function partAt({ target }: Event): Selection | undefined {
    if (!(target instanceof Element) || target.closest('button')) return
    const part = target.closest<HTMLElement>('[data-part]')
    const id = part?.closest<HTMLElement>('.nb-entry')?.dataset.id
    const entry = shown.find((entry) => entry.id === id)
    return entry && { entry, part: part!.dataset.part as Selection['part'] }
  }

  /** Brings the list in line with the entries. */
  function render(entries: readonly CasEntry[]) {
    shown = entries
    const present = new Set(entries)
    for (const [entry, cell] of cells) {
      if (present.has(entry)) continue
      cell.el.remove()
      cells.delete(entry)
    }
    if (!entries.length) el.replaceChildren(emptyNote())
    else {
      if (!cells.size) el.replaceChildren()
      drawFromEnd()
    }
  }

  /** Draws what is missing, newest first, for as long as nobody notices; the rest follows. */
  function drawFromEnd() {
    clearTimeout(drawing)
    const start = performance.now()
    let next: HTMLElement | null = null
    let drawn = 0
    for (const entry of shown.toReversed()) {
      let cell = cells.get(entry)
      if (!cell) {
        if (drawn && cells.size >= CELLS_AT_ONCE && performance.now() - start > SLICE_MS) {
          drawing = setTimeout(keepingPlace, 0, drawFromEnd)
          return
        }
        cell = renderCasEntry(entry, { renderLatex }, onAction)
        cells.set(entry, cell)
        el.insertBefore(cell.el, next)
        drawn++
      }
      next = cell.el
    }
  }

  /** What is drawn above must not move what is being read. */
  function keepingPlace(change: () => void) {
    const fromEnd = el.scrollHeight - el.scrollTop
    change()
    el.scrollTop = el.scrollHeight - fromEnd
  }

  function select(selection: Selection | null) {
    selected?.classList.remove('is-selected')
    selected?.closest('.nb-entry')?.classList.remove('is-current')
    selected = undefined
    if (!selection) return
    while (shown.includes(selection.entry) && !cells.has(selection.entry)) drawFromEnd()
    selected = cells.get(selection.entry)?.el.querySelector(`[data-part="${selection.part}"]`) ?? undefined
    selected?.classList.add('is-selected')
    selected?.closest('.nb-entry')?.classList.add('is-current')
    if (selected) reveal(selected)
  }

  /** Scrolls just enough; what is taller than the list shows its beginning. */
  function reveal(part: Element) {
    const list = el.getBoundingClientRect()
    const { top, bottom } = part.getBoundingClientRect()
    if (bottom + SPARE_PX > list.bottom) {
      el.scrollTop += Math.min(bottom + SPARE_PX - list.bottom, top - SPARE_PX - list.top)
    } else if (top - SPARE_PX < list.top) el.scrollTop += top - SPARE_PX - list.top
  }

  /** Shows more of the chosen result and its steps; without a choice, of what lies below. False at their end. */
  function readOn(direction: 1 | -1): boolean {
    if (!selected) return direction > 0 && scrollPane(el, 1)
    const isResult = selected.matches('[data-part="result"]')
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
    render,
    select,
    readOn,
    chosenRow: () => selected?.closest('.nb-entry'),
    update: (entry: CasEntry) => cells.get(entry)?.update(),
    revealSteps: (entry: CasEntry) =>
      cells.get(entry)?.el.querySelector('.steps')?.scrollIntoView({ block: 'start' }),
    /** Shows the whole entry, or its beginning. */
    reveal(entry: CasEntry) {
      const cell = cells.get(entry)
      if (cell) reveal(cell.el)
    },
  }
}

/** Enough to fill a screen. */
const CELLS_AT_ONCE = 5
const SLICE_MS = 12
const SPARE_PX = 4
