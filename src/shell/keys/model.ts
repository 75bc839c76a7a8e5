export type KeyAction =
  | 'home'
  | 'settings'
  | 'menu'
  | 'catalog'
  | 'esc'
  | 'undo'
  | 'tab'
  | 'redo'
  | 'superkb'
  | 'var'
  | 'sto'
  | 'del'
  | 'clear'
  | 'ans'
  | 'copy'
  | 'toggle-sd'
  | 'paste'
  | 'up'
  | 'down'
  | 'left'
  | 'right'
  | 'enter'
  | 'help'
  | 'zoom-in'
  | 'zoom-out'

/** What a press does: it acts (`action`), types (`latex` into formulas, `ascii` into plain text), or both. */
export interface KeyStroke {
  action?: KeyAction
  /** A template: `#0` marks the selection or caret, `#?` an empty place, `#@` the item just before the caret. */
  latex?: string
  ascii?: string
  means?: Meaning
}

/**
 * What a key means for the field that it writes into, where its signs leave that open. An answer or a power of 10 is a `value`, and more
 * than its signs. − and ÷ are an `operator`, (−) is the `sign` of a number, and □/□ begins a `fraction`. The e of EE is a power of `ten`.
 */
export type Meaning = 'value' | 'operator' | 'sign' | 'fraction' | 'ten'

/** The one record that every screen receives, whichever keyboard produced it. */
export interface KeyEvent extends KeyStroke {
  id: string
  shift: boolean
  alpha: boolean
}

/** One key of the emulated keypad. */
export interface KeyDef {
  id: string
  label: string
  kind: 'sys' | 'mod' | 'fn' | 'num' | 'op' | 'enter'
  main: KeyStroke
  /** The shifted press, with the label printed above the key. */
  shift?: KeyStroke & { label: string }
  /** The letter typed while alpha is on. */
  alpha?: string
  modifier?: 'shift' | 'alpha'
  /** Tooltip and accessible name, where the label is not enough. */
  title?: string
  /** Rows covered. */
  span?: 2
}

/** What pressing a key gives under the modifiers that are on. */
export function keyEventFromDef(key: KeyDef, modifiers: { shift: boolean; alpha: boolean }): KeyEvent {
  if (modifiers.alpha && key.alpha) {
    const letter = modifiers.shift ? key.alpha.toUpperCase() : key.alpha
    return { id: key.id, latex: letter, ascii: letter, shift: modifiers.shift, alpha: true }
  }
  if (modifiers.shift && key.shift) {
    const { label: _, ...stroke } = key.shift
    return { id: key.id, ...stroke, shift: true, alpha: false }
  }
  return { id: key.id, ...key.main, shift: false, alpha: false }
}
