import { type KeyAction, type KeyDef, type KeyEvent, keyEventFromDef } from './model.ts'

/** How shift and alpha stand: on for the next key alone, or locked until they are released. */
export interface Modifiers {
  shift: boolean
  alpha: boolean
  shiftLock: boolean
  alphaLock: boolean
}

const DOUBLE_TAP_MS = 350

/**
 * What the keys of the keypad give, one after another. One tap on shift or alpha arms it for the next key, a quick
 * second tap locks it, a tap on a locked one releases it.
 */
export function createKeyReader() {
  const modifiers: Modifiers = { shift: false, alpha: false, shiftLock: false, alphaLock: false }
  const lastTap = { shift: Number.NEGATIVE_INFINITY, alpha: Number.NEGATIVE_INFINITY }

  function tap(modifier: 'shift' | 'alpha', time: number) {
    const lock = `${modifier}Lock` as const
    if (modifiers[lock]) modifiers[lock] = modifiers[modifier] = false
    else if (modifiers[modifier] && time - lastTap[modifier] < DOUBLE_TAP_MS) modifiers[lock] = true
    else modifiers[modifier] = !modifiers[modifier]
    lastTap[modifier] = time
  }
  const spend = (modifier: 'shift' | 'alpha') => {
    modifiers[modifier] &&= modifiers[`${modifier}Lock`]
  }

  return {
    modifiers: modifiers as Readonly<Modifiers>,
    /** Nothing comes of a tap on shift or alpha, unless shift gives that key another meaning. */
    press(key: KeyDef, time: number): KeyEvent | undefined {
      const isShifted = key.shift && modifiers.shift && !modifiers.shiftLock
      if (key.modifier && !isShifted) return void tap(key.modifier, time)
      const event = keyEventFromDef(key, modifiers)
      spend('shift')
      if (!key.modifier) spend('alpha')
      return event
    },
    /** The d-pad leaves alpha to the letter that follows. */
    pressArrow({ id, action }: { id: string; action: KeyAction }): KeyEvent {
      const { shift } = modifiers
      spend('shift')
      return { id, action, shift, alpha: false }
    },
  }
}
