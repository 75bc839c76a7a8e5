/*
 * Sends rows of key presses through one key reader with a made-up clock and compares all that is
 * heard as one string, so that arming, locking and releasing show across several keys.
 */
import { expect, test } from 'vitest'
import { createKeyReader } from './modifiers.ts'
import { CONTROL_KEYS, DPAD_KEYS, FUNCTION_KEYS, MAIN_KEYS } from './tables.ts'

/** What is heard of keys pressed a moment after another; `…` is a pause. */
function press(keys: string) {
  const reader = createKeyReader()
  let time = 0
  return keys.split(' ').flatMap((id) => {
    // Neighbouring taps lie 100 ms apart, within the 350 of a double tap. With a pause between
    // them it is 500, so the second tap releases shift instead of locking it.
    time += id === '…' ? 400 : 100
    if (id === '…') return []
    const arrow = DPAD_KEYS.find((key) => key.id === id)
    const key = [...CONTROL_KEYS, ...FUNCTION_KEYS, ...MAIN_KEYS].find((key) => key.id === id)!
    const heard = arrow ? reader.pressArrow(arrow) : reader.press(key, time)
    return heard ? `${heard.shift ? '⇧' : ''}${heard.ascii ?? heard.action}` : []
  })
}

test.each([
  ['shift sin sin', '⇧asin( sin('],
  ['shift shift sin cos shift sin', '⇧asin( ⇧acos( sin('],
  ['shift … shift sin', 'sin('],
  ['alpha 7 7', 's 7'],
  ['alpha alpha 7 7 alpha 7', 's s 7'],
  ['alpha shift 7 7', '⇧S 7'],
  ['alpha 1 1', '1 1'], // no letter on this key
  ['alpha shift up 7', '⇧up s'],
  ['shift alpha 7', '⇧superkb 7'],
  ['shift shift alpha 7 sin', '⇧S ⇧asin('],
])('%s gives %s', (keys, heard) => {
  expect(press(keys).join(' ')).toBe(heard)
})
