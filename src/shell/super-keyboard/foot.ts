/*
 * Builds the bottom row of the super keyboard and passes its presses to the callbacks it is given.
 * The basic keys reach onKey as key events, while the star and esc call onMark and close directly.
 * Every button comes from footKey, which joins the label, the feedback and the press handling.
 */
import { playKeyFeedback } from '../device/feedback.ts'
import { legend } from '../device/legend.ts'
import { makeKey } from '../device/press.ts'
import type { KeyAction, KeyEvent } from '../keys/model.ts'
import { ElementBuilder as h } from '../ui/dom.ts'

interface FootParts {
  onKey(key: KeyEvent): boolean
  onMark(): void
  close(): void
}

/** The bottom row: the key that marks favourites, and the basic keys that the panel covers on the keypad. */
export function createFoot({ onKey, onMark, close }: FootParts) {
  const marker = footKey('★', 'Marcar favoritas', 'mod', onMark)
  // Starts unpressed; the marker is returned beside the row so that the caller can change this
  // state later.
  marker.setAttribute('aria-pressed', 'false')
  const foot = h(
    '.skb-foot',
    { role: 'toolbar', 'aria-label': 'Teclas básicas' },
    marker,
    actionKey('◀', 'Izquierda', 'left', true),
    actionKey('▶', 'Derecha', 'right', true),
    footKey('␣', 'Espacio', 'sys', () =>
      onKey({ id: 'space', latex: '\\;', ascii: ' ', shift: false, alpha: false }),
    ),
    actionKey('⌫', 'Borrar', 'del', true),
    footKey('esc', 'Cerrar', 'sys', close),
    actionKey('enter', 'Aceptar', 'enter'),
  )

  // The action doubles as the id of the event: 'left' sends id 'left' and action 'left'. Enter
  // leaves repeats at false.
  function actionKey(label: string, name: string, action: KeyAction, repeats = false) {
    const kind = action === 'enter' ? 'enter' : 'sys'
    return footKey(
      label,
      name,
      kind,
      () => onKey({ id: action, action, shift: false, alpha: false }),
      repeats,
    )
  }

  return { foot, marker }
}

function footKey(label: string, name: string, kind: string, fire: () => void, repeats = false) {
  const button = h(
    'button.kp-key',
    { type: 'button', 'aria-label': name, title: name, dataset: { kind } },
    h('span.kp-cap', {}, legend(label)),
  )
  makeKey(button, fire, { onPress: playKeyFeedback, repeats })
  return button
}
