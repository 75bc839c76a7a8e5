import { createEntryRows } from '../../../kit/entry-rows.ts'
import { scrollPane, scrollThrough } from '../../../kit/frames/focus.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Selection } from '../calculator.ts'
import { type CalcHistoryEntry, LINES_TO_TRY } from './entry.ts'
import { createRow, createRowButtons } from './row.ts'
import type { RunRowAction } from './row-actions.ts'

export interface HistoryViewParts {
  renderLatex: AppContext['renderLatex']
  onAction: RunRowAction
  onSelect(selection: Selection): void
}

/** The list of calculations, the newest at the bottom. */
export function createCalcHistoryView({ renderLatex, onAction, onSelect }: HistoryViewParts) {
  const el = h('.calc-list', { role: 'listbox', 'aria-label': 'Historial de cálculos' })
  const rows = createEntryRows<CalcHistoryEntry>(
    el,
    (entry) => createRow(entry, renderLatex, !restored.has(entry)),
    emptyNote,
  )
  /** What was there when the app was opened is no news. */
  let restored = new Set<CalcHistoryEntry>()
  let shown: readonly CalcHistoryEntry[] | undefined
  let selected: Selection | null = null
  let selectedRow: HTMLElement | undefined

  el.addEventListener('click', (event) => {
    // An equation that was only compared is solved by the notebook.
    if ((event.target as Element).closest('.calc-solve')) onAction('cas', rows.entryAt(event))
    const entry = !isControl(event) && rows.entryAt(event)
    if (entry) onSelect({ index: shown!.indexOf(entry), part: partOf(event) })
  })
  el.addEventListener('dblclick', (event) => {
    const entry = !isControl(event) && rows.entryAt(event)
    if (entry) onAction(partOf(event) === 'expr' ? 'reuse-expr' : 'reuse-res', entry)
  })
  el.addEventListener('pointerover', (event) => {
    const entry = event.pointerType === 'mouse' && rows.entryAt(event)
    if (!entry) return
    giveButtons(entry)
    const row = rows.rowOf(entry)!
    if (!row.contains(event.relatedTarget as Node)) hideTightButtons(row)
  })

  function giveButtons(entry: CalcHistoryEntry) {
    const row = rows.rowOf(entry)!
    if (!row.querySelector('.calc-actions')) row.append(createRowButtons((action) => onAction(action, entry)))
  }

  function render(history: readonly CalcHistoryEntry[], selection: Selection | null) {
    if (!shown) restored = new Set(history)
    if (history !== shown) rows.render(history)
    shown = history
    select(selection)
  }

  function select(selection: Selection | null) {
    const entry = selection && shown![selection.index]
    const row = entry ? rows.rowOf(entry) : undefined
    if (selectedRow !== row) {
      selectedRow?.setAttribute('aria-selected', 'false')
      selectedRow?.removeAttribute('data-part')
    }
    const isNew = row && (selectedRow !== row || selected?.part !== selection?.part)
    selectedRow = row
    selected = selection
    if (!row || !selection) return
    row.setAttribute('aria-selected', 'true')
    row.dataset.part = selection.part
    giveButtons(entry!)
    if (isNew) rows.reveal(row)
  }

  function scrollToEnd() {
    jumpToEnd()
    requestAnimationFrame(jumpToEnd)
  }

  /** From here to the place where the newest row is seen: its end, or the start of an answer taller than the list. */
  function toNewest() {
    const room = el.scrollHeight - el.clientHeight - el.scrollTop
    const answer = el.lastElementChild?.querySelector('.calc-res')
    if (!answer) return room
    return Math.min(room, answer.getBoundingClientRect().top - el.getBoundingClientRect().top)
  }

  function jumpToEnd() {
    el.scrollTop += toNewest()
  }

  // The input line grows with its formula, and messages come and go: the newest row stays in sight.
  let isAtEnd = true
  el.addEventListener(
    'scroll',
    () => {
      isAtEnd = toNewest() < NEAR_END_PX
    },
    { passive: true },
  )
  new ResizeObserver(() => isAtEnd && jumpToEnd()).observe(el)

  /** Shows more of the chosen row, whose steps may be longer than the list; without one, of what lies below. */
  const readOn = (direction: 1 | -1) =>
    selectedRow ? scrollThrough(el, selectedRow, direction) : direction > 0 && scrollPane(el, 1)

  return { el, render, scrollToEnd, readOn, chosenRow: () => selectedRow }
}

const NEAR_END_PX = 12

/** Beside a long answer there is no room for the buttons of a row: who points at the answer does not mean its bin. */
function hideTightButtons(row: HTMLElement) {
  const buttons = row.querySelector('.calc-actions')!
  const { left, right } = buttons.getBoundingClientRect()
  const isCovered = [...row.querySelectorAll('.calc-expr > *, .calc-res > *')].some((part) => {
    const box = part.getBoundingClientRect()
    return box.left < right && box.right > left
  })
  buttons.classList.toggle('is-tight', isCovered)
}

const isControl = ({ target }: Event) => Boolean((target as Element).closest('button, .steps, .calc-actions'))

const partOf = ({ target }: Event) => ((target as Element).closest('.calc-expr') ? 'expr' : 'res')

function emptyNote() {
  return h(
    '.empty',
    {},
    h('p', {}, 'Escribe una expresión y pulsa ', h('kbd', {}, 'enter'), '.'),
    h('p', {}, `Ejemplos: ${LINES_TO_TRY.join(' · ')}`),
  )
}
