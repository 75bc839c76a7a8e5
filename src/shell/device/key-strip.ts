/*
 * Builds a toolbar from `KEY_STRIP`, in which each button sends its key to `onKey` once `makeKey`
 * fires it.
 */
import type { KeyEvent } from '../keys/model.ts'
import { KEY_STRIP } from '../keys/tables.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { iconElement, iconHome } from '../ui/icons.ts'
import { legend } from './legend.ts'
import { makeKey } from './press.ts'

/**
 * Keys asked to repeat; an id that is not listed, such as `enter`, is passed as not repeating.
 */
const REPEATING = ['left', 'right', 'up', 'down', 'del']

/** The row of basic keys that stands in for a hidden keypad. */
export function createKeyStrip(onKey: (key: KeyEvent) => void, onPress: () => void): HTMLElement {
  return h(
    '.kp-strip',
    { role: 'toolbar', 'aria-label': 'Teclas básicas' },
    KEY_STRIP.map(({ id, label, title }) => {
      const cap = id === 'home' ? [iconElement(iconHome, { size: 17 })] : legend(label)
      const button = h(
        'button.kp-key',
        {
          type: 'button',
          dataset: { id, kind: id === 'enter' ? 'enter' : 'sys' },
          title,
          'aria-label': title,
        },
        h('span.kp-cap', {}, cap),
      )
      // The strip has no second layers, so the id serves as the action, with shift and alpha off.
      const fire = () => onKey({ id, action: id, shift: false, alpha: false })
      makeKey(button, fire, { onPress, repeats: REPEATING.includes(id) })
      return button
    }),
  )
}
