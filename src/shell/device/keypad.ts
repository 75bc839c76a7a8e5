/*
 * Builds the keypad's element and turns presses on its buttons into key events. All buttons share
 * one key reader, which holds the modifier state between presses. A press goes to the reader
 * first, and its answer passes through `tell`, which repaints the modifiers, reports them and
 * hands on the key if there is one.
 */
import type { KeyDef, KeyEvent } from '../keys/model.ts'
import { createKeyReader, type Modifiers } from '../keys/modifiers.ts'
import { CONTROL_KEYS, DPAD_KEYS, FUNCTION_KEYS, MAIN_KEYS, SIDE_KEYS } from '../keys/tables.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { iconElement, iconHome } from '../ui/icons.ts'
import { legend } from './legend.ts'
import { makeKey } from './press.ts'

/** The emulated keypad. */
export function createKeypad(
  onKey: (key: KeyEvent) => void,
  { onPress, onModifiers }: { onPress(): void; onModifiers(modifiers: Readonly<Modifiers>): void },
): HTMLElement {
  const reader = createKeyReader()
  const modifierKeys = new Map<'shift' | 'alpha', HTMLButtonElement>()

  // Runs after the reader has taken the press, so the modifiers read here are those left by it.
  // `el` is assigned further down; that works because this runs on a press, not while the buttons
  // are being built.
  function tell(key: KeyEvent | undefined) {
    const { modifiers } = reader
    el.classList.toggle('shift-on', modifiers.shift)
    el.classList.toggle('alpha-on', modifiers.alpha)
    for (const [modifier, button] of modifierKeys) {
      button.ariaPressed = String(modifiers[modifier])
      button.classList.toggle('locked', modifiers[`${modifier}Lock`])
    }
    // The modifiers go out before the key, so whoever shows them is up to date when `onKey` acts.
    // A press that yields no key still gets this far.
    onModifiers(modifiers)
    if (key) onKey(key)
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
    // Kept so that `tell` can mark the button as pressed or locked. The map holds one button for a
    // modifier; a second key with the same one would take its place.
    if (key.modifier) modifierKeys.set(key.modifier, button)
    // Of the keys built here, `del` alone repeats while held.
    makeKey(button, () => tell(reader.press(key, performance.now())), { onPress, repeats: key.id === 'del' })
    return button
  }

  function dpadButton(key: (typeof DPAD_KEYS)[number]) {
    const { id, label, title } = key
    const button = h(
      'button',
      { type: 'button', dataset: { dir: id }, title, 'aria-label': title },
      legend(label),
    )
    // A held arrow goes on moving; `ok` fires once for a press, however long it is held.
    makeKey(button, () => tell(reader.pressArrow(key)), { onPress, repeats: id !== 'ok' })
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

/**
 * Two ids are drawn specially and must be tested before the label is used; the others print their
 * label through `legend`.
 */
function keyCap(key: KeyDef): (Node | string)[] {
  if (key.id === 'home') return [iconElement(iconHome, { size: 18, strokeWidth: 2 })]
  if (key.id === 'pow') return ['x', h('sup', {}, '□')]
  return legend(key.label)
}
