import { type KeyDef, type KeyEvent, keyEventFromDef } from '../keys/model.ts'
import { CONTROL_KEYS, DPAD_KEYS, FUNCTION_KEYS, MAIN_KEYS, SIDE_KEYS } from '../keys/tables.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { iconElement, iconHome } from '../ui/icons.ts'
import { legend } from './legend.ts'
import { makeKey } from './press.ts'

export interface Modifiers {
  shift: boolean
  alpha: boolean
  shiftLock: boolean
  alphaLock: boolean
}

const DOUBLE_TAP_MS = 350

/**
 * The emulated keypad. One tap on shift or alpha arms it for the next key, a quick second tap locks it, a tap on a
 * locked one releases it.
 */
export function createKeypad(
  onKey: (key: KeyEvent) => void,
  { onPress, onModifiers }: { onPress(): void; onModifiers(modifiers: Modifiers): void },
): HTMLElement {
  const state: Modifiers = { shift: false, alpha: false, shiftLock: false, alphaLock: false }
  const lastTap = { shift: Number.NEGATIVE_INFINITY, alpha: Number.NEGATIVE_INFINITY }
  const modifierKeys = new Map<'shift' | 'alpha', HTMLButtonElement>()

  function refresh() {
    el.classList.toggle('shift-on', state.shift)
    el.classList.toggle('alpha-on', state.alpha)
    for (const [modifier, button] of modifierKeys) {
      button.setAttribute('aria-pressed', String(state[modifier]))
      button.classList.toggle('locked', state[`${modifier}Lock`])
    }
    onModifiers(state)
  }

  function toggle(modifier: 'shift' | 'alpha') {
    const lock = `${modifier}Lock` as const
    const now = performance.now()
    if (state[lock]) state[lock] = state[modifier] = false
    else if (state[modifier] && now - lastTap[modifier] < DOUBLE_TAP_MS) state[lock] = true
    else state[modifier] = !state[modifier]
    lastTap[modifier] = now
    refresh()
  }

  /** Ends the modifiers that were armed for one key only. */
  function spend(...modifiers: ('shift' | 'alpha')[]) {
    const spent = modifiers.filter((modifier) => state[modifier] && !state[`${modifier}Lock`])
    for (const modifier of spent) state[modifier] = false
    if (spent.length) refresh()
  }

  function fire(key: KeyDef) {
    if (key.modifier && key.shift && state.shift && !state.shiftLock) {
      spend('shift')
      const { label: _, ...stroke } = key.shift
      return onKey({ id: key.id, ...stroke, shift: true, alpha: false })
    }
    if (key.modifier) return toggle(key.modifier)
    const event = keyEventFromDef(key, state)
    spend('shift', 'alpha')
    onKey(event)
  }

  function keyButton(key: KeyDef) {
    const title = key.title ?? key.label
    const button = h(
      'button.kp-key',
      {
        type: 'button',
        dataset: { id: key.id, kind: key.kind },
        title,
        'aria-label': title,
        'aria-pressed': key.modifier && 'false',
      },
      key.shift && h('span.kp-shift', {}, legend(key.shift.label)),
      key.alpha && h('span.kp-alpha', {}, key.alpha.toUpperCase()),
      h('span.kp-cap', {}, ...keyCap(key)),
    )
    if (key.modifier) modifierKeys.set(key.modifier, button)
    makeKey(button, () => fire(key), { onPress, repeats: key.id === 'del' })
    return button
  }

  function dpadButton({ id, action, label, title }: (typeof DPAD_KEYS)[number]) {
    const button = h(
      'button',
      { type: 'button', dataset: { dir: id }, title, 'aria-label': title },
      legend(label),
    )
    function fireArrow() {
      const event = { id, action, shift: state.shift, alpha: false }
      spend('shift')
      onKey(event)
    }
    makeKey(button, fireArrow, { onPress, repeats: id !== 'ok' })
    return button
  }

  const el = h(
    '.keypad',
    { role: 'group', 'aria-label': 'Teclado' },
    h(
      '.kp-control',
      {},
      h('.kp-side', {}, CONTROL_KEYS.map(keyButton)),
      h('.kp-dpad', {}, DPAD_KEYS.map(dpadButton)),
      h('.kp-side', {}, SIDE_KEYS.map(keyButton)),
    ),
    h('.kp-functions', {}, FUNCTION_KEYS.map(keyButton)),
    h('.kp-main', {}, MAIN_KEYS.map(keyButton)),
  )

  return el
}

function keyCap(key: KeyDef): (Node | string)[] {
  if (key.icon === 'home') return [iconElement(iconHome, { size: 18, strokeWidth: 2 })]
  if (key.cap === 'pow') return ['x', h('sup', {}, '□')]
  return legend(key.label)
}
