import { ElementBuilder as h } from '../ui/dom.ts'
import { isMathField } from '../writing/field.ts'

/** What most formulas need, in three rows: the key strip above it moves, deletes and enters. */
const BASIC_KEYS = {
  label: '123',
  labelClass: 'MLK__tex-math',
  rows: [
    ['x', 'y', 'n', '[7]', '[8]', '[9]', '[/]', '(', ')', '#@^{#?}'],
    ['e', 'i', '\\pi', '[4]', '[5]', '[6]', '[*]', '=', ',', '\\sqrt{#0}'],
    [
      ...['\\sin', '\\cos', '\\ln'].map((latex) => ({ latex, class: 'small' })),
      '[1]',
      '[2]',
      '[3]',
      '[0]',
      '[.]',
      '[-]',
      '[+]',
    ],
  ],
}

let docked = false

/**
 * Puts the formula editor's own keyboard under the device's key strip, where it would cover neither the strip nor the
 * formula. It opens only while the keypad is hidden, and when a formula is touched: until then the screen has the room.
 */
export function dockVirtualKeyboard(): void {
  const dock = document.querySelector('.kp-dock')
  if (docked || !dock) return
  docked = true
  const keyboard = window.mathVirtualKeyboard
  const holder = h('.kp-formula-keyboard')
  dock.append(holder)
  keyboard.container = holder
  keyboard.layouts = [BASIC_KEYS, 'symbols', 'alphabetic', 'greek']
  keyboard.addEventListener('geometrychange', () => {
    holder.style.blockSize = `${keyboard.boundingRect.height}px`
  })

  let touched: EventTarget | null = null
  document.addEventListener('focusin', ({ target }) => {
    if (target !== touched) touched = null
  })
  const open = ({ target, pointerType }: PointerEvent) => {
    if (pointerType !== 'touch' || !isMathField(target) || target.mathVirtualKeyboardPolicy !== 'auto') return
    touched = target
    keyboard.show({ animate: true })
  }
  document.addEventListener('pointerup', open, true)
  // The editor asks for it whenever a formula gets the focus.
  keyboard.addEventListener('before-virtual-keyboard-toggle', (event) => {
    if (!touched && (event as CustomEvent).detail.visible) event.preventDefault()
  })
}
