import type { KeyAction, KeyEvent } from '../shell/keys/model.ts'
import {
  editText,
  fire,
  fireChoice,
  insertAtCaret,
  isTextField,
  type TextField,
} from '../shell/ui/text-field.ts'
import { isJustTapped } from '../shell/writing/entering.ts'
import { isSelectedForTyping } from '../shell/writing/field.ts'
import { insertionOf } from '../shell/writing/insertion.ts'
import { putIn } from '../shell/writing/room.ts'
import { isSlider, stepSlider } from '../shell/writing/slider.ts'

export { editText, fire, insertAtCaret, isTextField, type TextField }

/** What the keys of a real keyboard are called on the device. */
export const PHYSICAL_ACTIONS: Partial<Record<string, KeyAction>> = {
  ArrowLeft: 'left',
  ArrowRight: 'right',
  ArrowUp: 'up',
  ArrowDown: 'down',
  Enter: 'enter',
  Escape: 'esc',
  Backspace: 'del',
  Delete: 'del',
  Tab: 'tab',
}

/** Where each arrow key points on the screen. */
export const ARROWS: Partial<Record<string, { right: -1 | 0 | 1; down: -1 | 0 | 1 }>> = {
  left: { right: -1, down: 0 },
  right: { right: 1, down: 0 },
  up: { right: 0, down: -1 },
  down: { right: 0, down: 1 },
}

/** The keypad has no prime: in the field of a differential equation, its d/dx key writes one. */
export function writePrime(input: TextField, { ascii }: KeyEvent): boolean {
  if (ascii !== 'diff(') return false
  input.focus()
  if (document.activeElement !== input) return false
  insertAtCaret(input, "'")
  return true
}

/** Applies a key of the device to a plain text input; false when there is none, or the key means nothing to it. */
export function applyKeyToTextInput(input: TextField | null | undefined, key: KeyEvent): boolean {
  if (!input) return false
  if (editText(input, key)) return true
  const text = key.action === 'ans' ? 'ans' : key.ascii
  if (!text) return false
  putIn(input, insertionOf(key, text === '∠' ? ' ' : text))
  return true
}

/** Moves the choice of a list by `delta` places, past its ends too, as if the user had chosen. */
export function cycleSelect(select: HTMLSelectElement, delta: number): void {
  walkSelect(select, delta)
  fireChoice(select)
}

/** The same without a choice. */
export function walkSelect(select: HTMLSelectElement, delta: number): void {
  const count = select.options.length
  if (count) select.selectedIndex = (((select.selectedIndex + delta) % count) + count) % count
}

/**
 * Applies a key of the device to whatever field has the focus inside `container`. True when it is done; false when a
 * text field has the focus but the key does nothing there; null when the caller should go on with it.
 */
export function applyKeyToFocusedField(container: HTMLElement, key: KeyEvent): boolean | null {
  const field = focusedField(container)
  if (!field) return null
  const { action } = key
  if (action === 'esc') {
    field.blur()
    return true
  }
  if (isSlider(field) && stepSlider(field, key)) return true
  const isLine = isTextField(field) && field instanceof HTMLInputElement
  if (action === 'enter') {
    if (isLine) {
      fire(field, 'change')
      field.blur()
    } else field.click()
    return true
  }
  if (!isTextField(field)) return null
  if (action === 'up' || action === 'down') {
    if (isLine) field.blur()
    return null
  }
  if (editText(field, key)) return true
  if (action || !key.ascii) return isLine ? false : null
  putIn(field, insertionOf(key))
  return true
}

/** The input, choice list or text area that has the focus inside `container`. */
export function focusedField(container: HTMLElement): TextField | HTMLSelectElement | null {
  const active = document.activeElement
  return active?.matches('input, select, textarea') && container.contains(active)
    ? (active as TextField | HTMLSelectElement)
    : null
}

/**
 * A `keydown` listener for the root of an app that keeps the physical keyboard for itself: it turns presses into the
 * device's keys, and leaves to fields and buttons what is theirs. It also hears the presses that are made while nothing
 * has the focus, as after opening the app. Single characters are passed on from a focused canvas, which zooms with
 * them; with `characters`, from anywhere but fields.
 */
export function createPhysicalKeyHandler(
  root: HTMLElement,
  menu: { isOpen(): boolean },
  onKey: (key: KeyEvent) => boolean,
  { characters = false }: { characters?: boolean } = {},
): (event: KeyboardEvent) => void {
  function handle(event: KeyboardEvent) {
    const { key, shiftKey: shift } = event
    // An open menu listens by itself.
    if (event.ctrlKey || event.metaKey || event.altKey || event.isComposing || menu.isOpen()) return
    const target = event.target as HTMLElement
    const action = PHYSICAL_ACTIONS[key]
    if (belongsTo(target, key, action)) return
    const types = key.length === 1 && (characters || target instanceof HTMLCanvasElement)
    if (!action && !types) return
    if (!onKey({ id: action ?? key, action, ascii: action ? undefined : key, shift, alpha: false })) return
    event.preventDefault()
    event.stopPropagation()
  }

  document.addEventListener('keydown', function hear(event) {
    if (!root.isConnected) document.removeEventListener('keydown', hear)
    if (event.target !== document.body || !root.getClientRects().length) return
    if (!document.querySelector('.overlay')) handle(event)
  })
  return handle
}

const PRESSABLE = 'button, summary, a[href]'
const EDITOR = 'select, math-field, [contenteditable]:not([contenteditable="false"])'

/** Whether the element under the focus makes something of the key by itself. */
function belongsTo(target: HTMLElement, key: string, action?: KeyAction): boolean {
  // Nobody means a line break in the place of an example.
  if (key === 'Enter' && isTextField(target) && isSelectedForTyping(target))
    return target instanceof HTMLInputElement
  if (isTextField(target) || target.closest(EDITOR)) return key !== 'Escape' && key !== 'Tab'
  if (isSlider(target)) return /^(left|right|up|down)$/.test(action ?? '')
  const pressed = key === 'Enter' || key === ' ' ? target.closest(PRESSABLE) : null
  return Boolean(pressed && !(key === 'Enter' && isJustTapped(pressed)))
}
