/*
 * Drives a HomeLibrary with key presses against a fake view, without any DOM. Opened ids and
 * messages land in one list, so a test sees what happened and in which order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { KeyAction } from '../keys/model.ts'
import { updateSettings } from '../settings.ts'
import { HomeLibrary } from './library.ts'

/** Thirty-one apps in rows of four, the last but one only announced; the third to the fifth are of another area. */
function openLibrary() {
  const done: string[] = []
  const tiles = Array.from({ length: 31 }, (_, at) => ({
    id: `app ${at + 1}`,
    name: `App ${at + 1}`,
    iconNode: [],
    ready: at !== 29,
    area: at > 1 && at < 5 ? 'algebra' : 'general',
  }))
  const library = new HomeLibrary(tiles, {
    show() {},
    // Four to a row: down from 1 gives 5, up from 1 gives undefined. It reads library only once a
    // key is pressed, when that is assigned.
    neighbour(from, direction) {
      const to = from + 4 * direction
      return to < 0 || to >= library.shown.length ? undefined : to
    },
    open: (id) => done.push(id),
    message: (text) => done.push(text),
  })
  const press = (keys: string) => {
    for (const key of keys.split(' '))
      library.onKey({ id: key, action: /\d/.test(key) ? undefined : (key as KeyAction) })
  }
  return { library, press, done }
}

beforeEach(() => {
  vi.useFakeTimers()
  // Settings outlive a library, and the last test leaves another area behind.
  updateSettings({ homeArea: 'all', showUpcoming: true })
})

// With 31 tiles, 4 opens at once because 40 is too high, while 2 and 3 wait because 20 and 30
// exist.
test.each([
  ['4', 'app 4'], // at once, for no other can follow
  ['2 3', 'app 23'],
  ['3 enter', 'app 3'],
  ['3 0', '«App 30» llegará en una próxima versión.'],
  ['3 2', 'No hay ninguna app con el número 32.'],
  ['0', undefined],
])('the keys %s on the home screen', (keys, expected) => {
  const { press, done } = openLibrary()
  press(keys)
  expect(done).toEqual(expected ? [expected] : [])
  // No timer left over from the first digit may open a second app.
  vi.runAllTimers()
  expect(done).toHaveLength(expected ? 1 : 0)
})

test('a digit that could go on waits a moment, and is forgotten when something else is done', () => {
  const { library, press, done } = openLibrary()
  press('2')
  expect([library.typed, library.selected]).toEqual(['2', 1])
  press('right')
  vi.runAllTimers()
  expect([library.typed, library.selected, done]).toEqual(['', 2, []])
  press('3')
  vi.runAllTimers()
  expect(done).toEqual(['app 3'])
})

test('the d-pad goes over the tiles, up to the areas, and into the chosen one', () => {
  const { library, press, done } = openLibrary()
  // The selection goes 0, 4, 5, 1; the next up finds no row and enters the areas. There are three,
  // so the last right changes nothing.
  press('down right up up right right right')
  expect(library.zone).toBe('chips')
  expect([library.area, library.shown.map(({ id }) => id)]).toEqual(['algebra', ['app 3', 'app 4', 'app 5']])
  press('down right enter')
  expect(done).toEqual(['app 4'])
  expect(openLibrary().library.area).toBe('algebra') // as it was left
})
