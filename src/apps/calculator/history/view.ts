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

/**
 * The list of calculations, the newest at the bottom. Rows are drawn once; `render` draws those that are new or have a
 * new result. When the list is long, its older rows follow after the first frame, from the newest to the oldest.
 */
export function createCalcHistoryView({ renderLatex, onAction, onSelect }: HistoryViewParts) {
  const el = h('.calc-list', { role: 'listbox', 'aria-label': 'Historial de cálculos' })
  const rows = new Map<string, { el: HTMLElement; rev: number }>()
  let shown: readonly CalcHistoryEntry[] = []
  let selected: Selection | null = null
  let selectedRow: HTMLElement | undefined
  let following = false

  el.addEventListener('click', (event) => {
    const row = rowOf(event)
    if (row && !isControl(event)) onSelect({ index: indexOf(row), part: partOf(event) })
  })
  el.addEventListener('dblclick', (event) => {
    const row = rowOf(event)
    if (row && !isControl(event))
      onAction(partOf(event) === 'expr' ? 'reuse-expr' : 'reuse-res', entryOf(row))
  })
  el.addEventListener('pointerover', (event) => {
    const row = event.pointerType === 'mouse' && rowOf(event)
    if (row) giveButtons(row)
  })

  const indexOf = (row: HTMLElement) => shown.findIndex(({ id }) => rows.get(id)?.el === row)
  const entryOf = (row: HTMLElement) => shown[indexOf(row)]

  function giveButtons(row: HTMLElement) {
    if (!row.querySelector('.calc-actions')) {
      row.append(createRowButtons((action) => onAction(action, entryOf(row))))
    }
  }

  function render(history: readonly CalcHistoryEntry[], selection: Selection | null) {
    if (history !== shown) {
      shown = history
      drawRows()
    }
    select(selection)
  }

  /** Brings the elements in line with the entries, from the newest upwards. */
  function drawRows() {
    const ids = new Set(shown.map(({ id }) => id))
    for (const [id, row] of rows) {
      if (ids.has(id)) continue
      row.el.remove()
      rows.delete(id)
    }
    if (!shown.length) return el.replaceChildren(emptyNote())
    if (!rows.size) el.replaceChildren()
    let next: HTMLElement | null = null
    let drawn = 0
    for (let at = shown.length - 1; at >= 0; at--) {
      const entry = shown[at]!
      const known = rows.get(entry.id)
      if (known?.rev !== entry.rev) {
        if (drawn === ROWS_AT_ONCE) return drawMoreLater()
        drawn++
        const row = createRow(entry, renderLatex)
        rows.set(entry.id, { el: row, rev: entry.rev })
        if (known) known.el.replaceWith(row)
        else el.insertBefore(row, next)
      }
      next = rows.get(entry.id)!.el
    }
  }

  function drawMoreLater() {
    if (following) return
    following = true
    setTimeout(() => {
      following = false
      const fromEnd = el.scrollHeight - el.scrollTop
      drawRows()
      el.scrollTop = el.scrollHeight - fromEnd
    })
  }

  function select(selection: Selection | null) {
    const entry = selection && shown[selection.index]
    while (entry && !rows.has(entry.id)) drawRows()
    const row = entry ? rows.get(entry.id)!.el : undefined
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
    giveButtons(row)
    if (isNew) reveal(row)
  }

  /** The least movement that shows the whole row; of one taller than the list, its start. */
  function reveal(row: HTMLElement) {
    const list = el.getBoundingClientRect()
    const { top, bottom } = row.getBoundingClientRect()
    if (bottom > list.bottom) el.scrollTop += Math.min(bottom - list.bottom, top - list.top)
    else if (top < list.top) el.scrollTop += top - list.top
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

const ROWS_AT_ONCE = 12
const NEAR_END_PX = 12

const rowOf = ({ target }: Event) => (target as Element).closest<HTMLElement>('.calc-entry')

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
