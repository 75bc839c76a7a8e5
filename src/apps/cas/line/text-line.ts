import { textInput } from '../../../kit/frames/controls.ts'
import { applyKeyToTextInput } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { putIn } from '../../../shell/writing/room.ts'
import type { Writing } from './writing.ts'

/** The line as plain text. `onKey` gets Enter and the arrows up and down, which it does not use itself. */
export function createTextLine(onWriting: () => void, onKey: (key: KeyEvent) => void): Writing {
  const el = textInput('Línea de entrada (texto lineal)', '', {
    class: 'mono',
    placeholder: 'diff(sin(x)^2, x)   ·   Define f(x)=x^2',
    dataset: { osk: 'off', draft: '' },
    oninput: onWriting,
  })
  el.addEventListener('keydown', (event) => {
    const action = ({ Enter: 'enter', ArrowUp: 'up', ArrowDown: 'down' } as const)[event.key]
    if (!action || event.isComposing) return
    event.preventDefault()
    onKey({ id: action, action, shift: false, alpha: false })
  })
  return {
    el,
    // n!=120 speaks of n!; ≠ has its own key.
    read: (part) => ({ text: (part || el.value).trim().replace(/(?<=[\w)])!=/g, '! =') }),
    set({ text = '' }) {
      el.value = text
    },
    places() {
      const from = /^\w+\(|^.*?=|/.exec(el.value)![0].length
      return [from, el.value.length - (el.value[from - 1] === '(' ? 1 : 0)]
    },
    insert: ({ text = '' }) => putIn(el, { text, kind: 'value' }),
    key(key) {
      if (!applyKeyToTextInput(el, key)) return false
      el.focus()
      return true
    },
    moveCaret: () => false,
  }
}
