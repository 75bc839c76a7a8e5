import { ElementBuilder as h } from '../ui/dom.ts'

let docked = false

/**
 * Puts the formula editor's own keyboard under the device's key strip, where it would cover neither the strip nor the
 * formula. It opens only while the keypad is hidden.
 */
export function dockVirtualKeyboard(): void {
  const dock = document.querySelector('.kp-dock')
  if (docked || !dock) return
  docked = true
  const keyboard = window.mathVirtualKeyboard
  const holder = h('.kp-formula-keyboard')
  dock.append(holder)
  keyboard.container = holder
  keyboard.addEventListener('geometrychange', () => {
    holder.style.blockSize = `${keyboard.boundingRect.height}px`
  })
}
