/*
 * Runs `keyEventFromDef` on keys from the real tables under shift, alpha and both, and checks that
 * ids and letters do not collide across those tables.
 */
import { expect, test } from 'vitest'
import { keyEventFromDef } from './model.ts'
import { CONTROL_KEYS, FUNCTION_KEYS, MAIN_KEYS, SIDE_KEYS } from './tables.ts'

const keys = [...CONTROL_KEYS, ...SIDE_KEYS, ...FUNCTION_KEYS, ...MAIN_KEYS]

test.each([
  ['7', 'alpha', { latex: 's', ascii: 's', shift: false, alpha: true }],
  ['7', 'alpha+shift', { latex: 'S', ascii: 'S', shift: true, alpha: true }],
  ['1', 'alpha', { latex: '1', ascii: '1', shift: false, alpha: false }],
  ['fact', 'shift', { latex: '\\%', ascii: '%', shift: true, alpha: false }],
  ['7', 'shift', { latex: '7', ascii: '7', shift: false, alpha: false }],
  ['enter', 'shift', { action: 'toggle-sd', shift: true, alpha: false }],
  ['var', 'shift', { action: 'sto', latex: ':=', shift: true, alpha: false }],
  ['alpha', 'shift', { action: 'superkb', shift: true, alpha: false }],
])('key %s with %s', (id, modifiers, expected) => {
  // An id that none of the four tables has gives undefined here, and the call below then throws.
  const key = keys.find((candidate) => candidate.id === id)!
  const event = keyEventFromDef(key, {
    shift: modifiers.includes('shift'),
    alpha: modifiers.includes('alpha'),
  })
  expect(event).toEqual({ id, ...expected })
})

test('every key of the device has an id of its own, and every letter one key', () => {
  expect(new Set(keys.map((key) => key.id)).size).toBe(keys.length)
  // A key without a letter adds nothing. After sorting and joining, a missing letter shortens the
  // string and a doubled one lengthens it, so either fails.
  expect(
    keys
      .flatMap((key) => key.alpha ?? [])
      .sort()
      .join(''),
  ).toBe('abcdefghijklmnopqrstuvwxyz')
})
