/*
 * Checks what the calculator's state looks like after saving and after loading. One test fills the
 * history beyond its room and expects old entries to shrink, not vanish; the other loads broken
 * values and expects usable defaults.
 */
import { expect, test } from 'vitest'
import { StateStore } from '../../shell/records/store.ts'
import { SETTINGS_DEFAULTS } from '../../shell/settings.ts'
import type { CalcHistoryEntry } from './history/entry.ts'
import { fitHistory, loadState } from './state.ts'

const entry = (id: number, text: string, more: Partial<CalcHistoryEntry> = {}): CalcHistoryEntry => ({
  id: String(id),
  latex: 'x',
  linear: 'x',
  mode: 'exact',
  angle: 'rad',
  rev: 0,
  result: { text, latex: text.slice(0, 20), numeric: '', approx: false, warnings: [] },
  ...more,
})

test('two hundred results of 10 000! are saved in less than a megabyte, the newest with all their digits', () => {
  const digits = '7'.repeat(35_660)
  const history = Array.from({ length: 200 }, (_, i) => entry(i, digits, { used: { ans: digits } }))
  // An entry takes about 71 500 characters, as `text` and `used` both hold the digits. Six fit
  // whole into the 500 000; the other 194 keep 300 digits and an ellipsis and lose `used`, so the
  // total stays below the 900 000 at which entries are dropped.
  const saved = fitHistory(history)
  expect(JSON.stringify(saved).length).toBeLessThan(1e6)
  expect(saved.map(({ id }) => id)).toEqual(history.map(({ id }) => id))
  expect(saved.at(-1)).toEqual(history.at(-1))
  expect(saved[0]!.result.text.length).toBeLessThan(1000)
})

test('a damaged state is mended when it is loaded, and a line without an answer says that it has none', () => {
  const store = new StateStore()
  store.set('calculator', {
    history: [null, entry(1, '1'), { id: 'x' }, entry(2, '', { pending: true }), entry(3, '3')],
    vars: ['a'],
    ans: 7,
    modes: { angle: 'rad', mode: 'decimal', notation: 'roman', digits: 300 },
  })
  const state = loadState(store, { ...SETTINGS_DEFAULTS, angle: 'deg' })
  expect(state.history.map(({ id, result }) => [id, ...result.warnings])).toEqual([
    ['1'],
    ['2', 'Este cálculo no terminó: se cerró la página, o sigue en otra ventana.'],
    ['3'],
  ])
  expect(state).toMatchObject({ vars: {}, ans: null, unitAns: null })
  // The angle comes from the settings, not from the stored modes; `roman` and 300 are refused and
  // replaced, while the valid `decimal` stays.
  expect(state.modes).toEqual({
    angle: 'deg',
    mode: 'decimal',
    notation: 'auto',
    digits: 12,
    otherDigits: {},
  })
})
