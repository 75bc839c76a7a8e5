import { withLastBrackets } from '../../../engines/text/brackets.ts'
import { textButton, textInput } from '../../../kit/frames/controls.ts'
import { insertAtCaret } from '../../../kit/keys.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { continueField, DRAFT, isLeftForPanel } from '../../../shell/writing/field.ts'

/** Something that is written in the bar: a cell, or the name of a sheet. */
interface Entry {
  /** For the name box. */
  name: string
  text: string
  commit(text: string): void
}

/** By the key that ended the writing. */
export type Move = 'enter' | 'up' | 'down' | 'tab' | 'back'

export interface FormulaBar {
  el: HTMLElement
  input: HTMLInputElement
  isEditing(): boolean
  /** Whether the writing has changed anything. */
  isChanged(): boolean
  /** Shows the active cell, unless something is being written. */
  refresh(): void
  /** Begins to write the active cell or another entry. With `quiet`, the phone's own keyboard stays away. */
  edit(options?: { entry?: Entry; quiet?: boolean }): void
  type(text: string): void
  /** Takes a cell or a line that was pressed into a formula that waits for one; a cell also as the end of a range in a call. */
  point(reference: string): boolean
  /** Ends the writing, if any, and goes on from the cell. */
  commit(move?: Move): void
  cancel(): void
}

interface BarOwner {
  activeCell(): Entry
  /** The writing has ended by a key or by the button. */
  onDone(move?: Move): void
}

/** Ends with a sign behind which a cell may stand, also with that of "3 x A1". */
const AWAITS_CELL = /^=(.*([(;,:+\-−*/·×÷^<>=&±√]\s*|\s(x|mod)\s+))?$/i

/** A formula whose last brackets were left open, as one who points at cells leaves them. Those in its texts are none. */
function closed(text: string): string {
  const signs = text.startsWith('=') ? text.replace(/"[^"]*"/g, '') : ''
  return text + withLastBrackets(signs).slice(signs.length)
}

export function createFormulaBar({ activeCell, onDone }: BarOwner): FormulaBar {
  const name = h('output.sh-name', { 'aria-label': 'Celda activa' })
  const input = textInput('Contenido de la celda', '', {
    class: 'sh-input',
    placeholder: 'número, texto o =fórmula',
    enterkeyhint: 'done',
    // A cell may hold words: a tap here opens the phone's own keyboard, the keypad's keys do not.
    'data-osk': 'keep',
    ...DRAFT,
  })
  const confirm = textButton('✓', () => commit('enter'), {
    primary: true,
    class: 'icon',
    title: 'Aceptar (enter)',
    'aria-label': 'Aceptar',
  })
  let editing: Entry | null = null

  function show(entry: Entry) {
    name.textContent = entry.name
    input.value = entry.text
  }

  const refresh = () => (editing ? undefined : show(activeCell()))

  // An input drops the line breaks of an imported text: one that was only looked at stays as it was.
  const isChanged = () => editing !== null && input.value !== editing.text.replace(/[\r\n]/g, '')

  function end(keep: boolean) {
    const written = keep && isChanged() ? editing : null
    editing = null
    written?.commit(closed(input.value.trim()))
    refresh()
  }

  function commit(move?: Move) {
    if (!editing) return
    const isCell = editing.name === activeCell().name
    end(true)
    onDone(isCell ? move : undefined)
  }

  function cancel() {
    end(false)
    onDone()
  }

  const keys: Partial<Record<string, (event: KeyboardEvent) => void>> = {
    Enter: () => commit('enter'),
    ArrowDown: () => commit('down'),
    ArrowUp: () => commit('up'),
    Escape: cancel,
    Tab: ({ shiftKey }) => commit(shiftKey ? 'back' : 'tab'),
  }
  input.addEventListener('keydown', (event) => {
    const act = keys[event.key]
    if (!act || event.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    act(event)
  })
  input.addEventListener('pointerdown', () => input.removeAttribute('inputmode'))
  input.addEventListener('focus', () => {
    editing ??= activeCell()
  })
  // When the whole window loses the focus the input keeps it, and the writing goes on afterwards.
  input.addEventListener(
    'blur',
    (event) => document.activeElement !== input && !isLeftForPanel(event) && end(true),
  )
  confirm.addEventListener('mousedown', (event) => event.preventDefault())

  return {
    el: h('.sh-bar', {}, name, h('i.sh-fx', { 'aria-hidden': 'true' }, 'fx'), input, confirm),
    input,
    isEditing: () => editing !== null,
    isChanged,
    refresh,
    edit({ entry = activeCell(), quiet = false } = {}) {
      editing = entry
      show(entry)
      input.inputMode = quiet ? 'none' : 'text'
      continueField(input)
    },
    type: (text) => insertAtCaret(input, text),
    point(reference) {
      const before = input.value.slice(0, input.selectionStart ?? undefined)
      const isRange = !reference.includes(':') && /[(;,]\s*\$?[a-z]\$?\d+$/i.test(before)
      if (!editing || (!AWAITS_CELL.test(before) && !(before.startsWith('=') && isRange))) return false
      insertAtCaret(input, isRange ? `:${reference}` : reference)
      return true
    },
    commit,
    cancel,
  }
}
