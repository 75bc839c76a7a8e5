/*
 * Checks three things: that a damaged or outdated record still gives complete settings, that a new
 * angle unit is announced once, and that texts have their placeholders filled.
 */
import { expect, test, vi } from 'vitest'
import { bus } from './bus.ts'
import { currentSettings, normalizeSettings, SETTINGS_DEFAULTS, setAngleUnit } from './settings.ts'
import { translate } from './texts.ts'

// Digits may be 0 to 30 and the font scale must be in FONT_SCALES, so of 31, 1.2 and 'off' just
// `kp` stays; 0 and 1.5 fit.
test.each([
  [undefined, {}],
  ['damaged', {}],
  [{ digits: 31, fontScale: 1.2, kp: 'off' }, { kp: 'off' }],
  [{ lastApp: 7, angle: 'gon', theme: null, keySound: 'yes' }, {}],
  [
    { digits: 0, lastApp: 'cas', fontScale: 1.5 },
    { digits: 0, lastApp: 'cas', fontScale: 1.5 },
  ],
])('settings saved as %o start with defaults where they do not fit', (value, kept) => {
  // For a missing `kp` normalizeSettings sets the field to undefined, which the defaults lack.
  // toEqual passes over that difference; toStrictEqual would not.
  expect(normalizeSettings(value)).toEqual({ ...SETTINGS_DEFAULTS, ...kept })
})

test('the angle unit is announced when it really changes', () => {
  const heard = vi.fn()
  const leave = bus.on('settings:angle', heard)
  // Relies on 'rad' being the unit at the start: the first call changes it, the second finds it
  // equal, and 'gon' is no valid unit.
  expect([setAngleUnit('deg'), setAngleUnit('deg'), setAngleUnit('gon')]).toEqual([true, false, false])
  expect(currentSettings().angle).toBe('deg')
  expect(heard.mock.calls).toEqual([[{ angle: 'deg' }]])
  leave()
})

// A placeholder without a value stays as written, and a key without a text comes back itself, even
// 'constructor', a name that plain objects inherit.
test.each([
  [
    'shell.blocked',
    { name: 'Gráficas 3D', reason: 'CAS' },
    '«Gráficas 3D» está bloqueada en modo examen (CAS).',
  ],
  ['exam.since', { time: '9:00' }, 'Examen activo desde las 9:00 · {elapsed}'],
  ['shell.cas', undefined, 'shell.cas'],
  ['shell.nothing.there', undefined, 'shell.nothing.there'],
  ['shell.constructor', undefined, 'shell.constructor'],
])('the text %s with %o', (key, values, expected) => {
  expect(translate(key, values)).toBe(expected)
})
