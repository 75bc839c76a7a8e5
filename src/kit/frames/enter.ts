import { withLastCalls } from '../../engines/text/brackets.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { fire, insertAtCaret, isTextField, type TextField } from '../../shell/ui/text-field.ts'
import { holdsValue, isField, selectOldValue, sendField } from '../../shell/writing/field.ts'
import { tellEditsOnce } from './controls.ts'
import { noteQuestion } from './only-latest.ts'

/**
 * What Enter makes of the field in use, whichever keyboard it comes from: what is typed next is another value, unless this
 * one is refused. And a text that is left, by Enter or otherwise, gets the brackets that it lacks.
 */
export function watchEnter(root: HTMLElement, pane: () => HTMLElement, expectAnswer: () => void) {
  root.addEventListener('change', ({ target }) => closeCalls(target), true)
  const isEdited = tellEditsOnce(root)

  const isRefused = () => Boolean(pane().querySelector('[role=alert]')?.checkVisibility())
  function settle() {
    const field = document.activeElement
    if (isField(field) && !isRefused()) selectOldValue(field)
  }
  const settleLater = ({ key, target }: KeyboardEvent) => {
    // Whoever else listens to a real Enter computes first, and may keep it to himself.
    if (key === 'Enter') afterThisKey(() => document.activeElement === target && settle())
  }
  root.addEventListener('keydown', settleLater, true)

  return {
    settle,
    /** Begins the next line of a longer text, or computes with what has been written. */
    enter(key: KeyEvent, compute: () => void): void {
      const field = document.activeElement
      if (isTextField(field) && !key.shift && isLineWritten(field)) {
        insertAtCaret(field, '\n')
        return
      }
      const edited = isTextField(field) && isEdited(field) ? field : null
      expectAnswer()
      noteQuestion()
      if (edited) fire(edited, 'change')
      compute()
      if (field === document.activeElement) settle()
      // A number that does not suit the others is written anew, not mended.
      else if (edited && !holdsValue(edited)) sendField(edited, isRefused)
    },
  }
}

/** Once everybody has heard the key that is under way. On a busy machine the next one comes before any timer. */
function afterThisKey(act: () => void) {
  const run = () => {
    clearTimeout(timer)
    removeEventListener('keydown', run, true)
    act()
  }
  const timer = setTimeout(run)
  addEventListener('keydown', run, true)
}

/**
 * Whether the caret stands behind the last line of a field of several lines: Enter then begins the next line, and
 * computes on an empty one. Who separates by `;` has written all in one line.
 */
const isLineWritten = (field: TextField): boolean =>
  field instanceof HTMLTextAreaElement &&
  field.selectionStart === field.value.length &&
  /\S[^\n]*$/.test(field.value) &&
  !field.value.includes(';')

/** The caret stays where it is: what a panel of keys inserts next belongs there. */
function closeCalls(field: EventTarget | null) {
  if (!(field instanceof HTMLInputElement && isTextField(field))) return
  const { length } = field.value
  const closers = withLastCalls(field.value).slice(length)
  if (!closers) return
  field.setRangeText(closers, length, length, 'preserve')
  fire(field, 'input')
}
