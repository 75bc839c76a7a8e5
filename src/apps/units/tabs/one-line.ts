import { applyKeyToTextInput, PHYSICAL_ACTIONS } from '../../../kit/keys.ts'
import type { KeyAction, KeyEvent } from '../../../shell/keys/model.ts'

/** The `handleKey` of a tab that is worked from one line of text: the given keys act, real ones too, and the others write. */
export function keysOfLine(line: HTMLInputElement, keys: Partial<Record<KeyAction, () => void>>) {
  line.addEventListener('keydown', (event) => {
    const action = PHYSICAL_ACTIONS[event.key]
    if (event.defaultPrevented || event.isComposing || !action || !keys[action]) return
    event.preventDefault()
    event.stopPropagation()
    keys[action]()
  })
  return (key: KeyEvent): boolean => {
    const act = key.action && keys[key.action]
    if (!act && !applyKeyToTextInput(line, key)) return false
    line.focus()
    act?.()
    return true
  }
}
