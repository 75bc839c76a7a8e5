import { withPlainPoints } from '../../engines/text/own-numbers.ts'
import type { MathField } from '../formula/caret.ts'
import { applyKeyToMathField } from '../formula/editing.ts'
import type { KeyEvent } from '../keys/model.ts'
import { store } from '../records/store.ts'
import { translate } from '../texts.ts'
import { copyToClipboard, forgetCopied, noteCopied } from '../ui/clipboard.ts'
import { editText, isTextField, type TextField } from '../ui/text-field.ts'
import { toast } from '../ui/toast.ts'
import {
  continueField,
  enterField,
  type Field,
  isField,
  isLeftForPanel,
  isMathField,
  selectedIn,
} from './field.ts'
import { insertionOf } from './insertion.ts'
import { answerFor } from './own-text.ts'
import { pasteInto } from './pasting.ts'
import { putIn } from './room.ts'
import { isSlider, stepSlider } from './slider.ts'

/**
 * Where the keys of an app write, whatever they come from: the keypad, the catalog, the super keyboard, `ans` or the
 * clipboard.
 */
export interface Writing {
  /** The field in use; else the app's line; else the field used last, if it can be seen; else the main one of what is on show. */
  target(): Field | null
  /** Edits what has the focus: moves its caret, deletes, or moves a slider. False for any other key, or without a focus. */
  edit(key: KeyEvent): boolean
  /** Writes into the target, which is entered first; false when the key means nothing to it. */
  type(key: KeyEvent): boolean
  /** Takes the focus from what has it in the app; false when nothing has. */
  leave(): boolean
}

export interface WritingHabits {
  /** The line that takes what is typed while no field is in use, whatever was used last. */
  line?(): Field | null | undefined
  /** The field for what is typed before any other was used, when it is not the first. */
  main?(): Field | null | undefined
  /** What a key writes into a plain field, when it is not its `ascii`. */
  textOf?(key: KeyEvent, field: TextField): string | undefined
}

export function createWriting(root: HTMLElement, habits: WritingHabits = {}): Writing {
  let last: Field | null = null
  /** The last field was left for a panel of the device, and the writing goes on when that closes. */
  let isWaiting = false

  root.addEventListener('focusin', ({ target }) => {
    isWaiting = false
    if (isField(target)) last = target
  })
  root.addEventListener('focusout', (event) => {
    isWaiting = event.target === last && isLeftForPanel(event)
  })

  const focused = () => (root.contains(document.activeElement) ? document.activeElement : null)

  function target(): Field | null {
    const active = focused()
    if (isField(active)) return active
    const wanted = isWaiting ? [last] : [habits.line?.(), last]
    const isReady = (field?: Field | null) =>
      field && root.contains(field) && isOpen(field) && !isCovered(field)
    return wanted.find(isReady) ?? habits.main?.() ?? mainField(root)
  }

  function edit(key: KeyEvent): boolean {
    const active = focused()
    if (isSlider(active)) return stepSlider(active, key)
    if (isMathField(active)) return !key.latex && applyKeyToMathField(active, key)
    return isTextField(active) && editText(active, key)
  }

  /** What is written replaces an old value, and ⌫ clears it unless it was being edited. */
  function enter(field: Field, key: KeyEvent) {
    if (field === document.activeElement) return
    if (isWaiting && field === last) field.focus()
    else if (isEdit(key) && field === last) continueField(field)
    else enterField(field)
  }

  function type(key: KeyEvent): boolean {
    const field = target()
    if (!field) return false
    if (key.action === 'copy') return copy(field)
    if (key.action === 'paste') return paste(field, key)
    if (isMathField(field)) {
      if (!key.latex && (key.action ? !isEdit(key) : !key.ascii)) return false
      enter(field, key)
      if (key.latex || key.action) return applyKeyToMathField(field, key)
      // The field takes a single character as if it had heard it itself, and in time for the next.
      if (key.ascii!.length > 1) insertText(field, key.ascii!)
      else field.shadowRoot!.dispatchEvent(typing(key.ascii!))
      return true
    }
    const text = textOf(key, field)
    if (!text && !isEdit(key)) return false
    enter(field, key)
    if (!text) editText(field, key)
    else if (key.action === 'ans') putIn(field, { text: answerFor(field, text), kind: 'value' })
    else putIn(field, insertionOf(key, text))
    return true
  }

  function textOf(key: KeyEvent, field: TextField): string | undefined {
    if (key.action === 'ans') {
      const { ans = '' } = store.get<{ ans?: string }>('calculator', {})
      return ans.replace('Infinity', '∞') || undefined
    }
    if (key.action) return undefined
    const text = habits.textOf ? habits.textOf(key, field) : key.ascii
    // As +−, it would be read as a minus.
    return text === '+-' ? '±' : text
  }

  function paste(field: Field, key: KeyEvent): true {
    const refuse = () => toast(translate('shell.pasteHint'))
    navigator.clipboard?.readText?.().then((text) => {
      enter(field, key)
      pasteInto(field, text)
    }, refuse)
    return true
  }

  function leave(): boolean {
    const active = focused()
    if (active instanceof HTMLElement) active.blur()
    return Boolean(active)
  }

  return { target, edit, type, leave }
}

/** The first field of what is on show that a person can write in; that of a slider is reached by its slider. */
export function mainField(root: ParentNode): Field | null {
  const fields = root.querySelectorAll('input:not([tabindex="-1"]), textarea, math-field')
  return [...fields].filter(isField).find(isOpen) ?? null
}

/** By a dialog of the app itself. */
const isCovered = (field: Field) =>
  [...document.querySelectorAll('.app-host [aria-modal=true]')].some(
    (dialog) => dialog.checkVisibility() && !dialog.contains(field),
  )

const isOpen = (field: Field) => field.checkVisibility() && !field.matches(':disabled, [readonly]')

const isEdit = ({ action }: KeyEvent) => /^(?:del|clear|left|right)$/.test(action ?? '')

function copy(field: Field): true {
  const text = selectedIn(field) || field.value
  // An empty one would empty the clipboard.
  if (!text) return true
  const plain = withPlainPoints(text)
  copyToClipboard(plain).then((isCopied) => {
    if (!isCopied) return toast('No se pudo copiar.', 'error')
    if (isMathField(field)) noteCopied(plain, text)
    else forgetCopied()
    toast(translate('shell.copied'), 'ok')
  })
  return true
}

const typing = (data: string) =>
  new InputEvent('beforeinput', { inputType: 'insertText', data, cancelable: true })

/** Its reader comes with the apps that have formulas. */
async function insertText(field: MathField, text: string) {
  const formula = await import('../formula/insert-text.ts')
  formula.insertText(field, text)
}
