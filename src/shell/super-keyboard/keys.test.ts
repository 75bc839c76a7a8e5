import katex from 'katex'
import { expect, test } from 'vitest'
import { walkSuperKeys } from './keys.ts'
import { searchSuperKeys } from './search.ts'
import { createSuperKeyboardStore } from './store.ts'

test('every key has an id of its own and a template that can be drawn', () => {
  const ids = new Set<string>()
  for (const { key } of walkSuperKeys()) {
    expect(ids, key.id).not.toContain(key.id)
    ids.add(key.id)
    const drawn = key.latex.replace(/#[0?@]/g, '{x}')
    expect(() => katex.renderToString(drawn, { throwOnError: true }), key.id).not.toThrow()
  }
  expect(ids.size).toBe(286)
})

test.each([
  ['raiz', ['raiz', 'raiz3', 'raizn']],
  ['raíz cúbica', ['raiz3']],
  ['sen', ['sin']],
  ['integral defin', ['int-def']],
  ['raiz zzz', []],
  ['  ', []],
])('search for "%s" begins with %o', (query, ids) => {
  const found = searchSuperKeys(query).map(({ id }) => id)
  expect(found.slice(0, ids.length)).toEqual(ids)
  if (!ids.length) expect(found).toEqual([])
})

test('favourites and recent keys survive, what is no key does not', () => {
  let text = '{"fav":["pi","zzz"],"rec":"pi","tab":7}'
  const storage = {
    get: () => text,
    set: (_: string, value: unknown) => {
      text = String(value)
    },
  }
  const ids = (keys: { id: string }[]) => keys.map(({ id }) => id)
  const first = createSuperKeyboardStore(storage)
  expect([ids(first.favorites()), ids(first.recents()), first.lastTab()]).toEqual([['pi'], [], 'basico'])
  expect([first.toggleFavorite('sin'), first.toggleFavorite('pi'), first.toggleFavorite('zzz')]).toEqual([
    true,
    false,
    false,
  ])
  for (const id of ['pi', 'sin', 'cos', 'pi']) first.addRecent(id)
  first.setTab('griego')

  const second = createSuperKeyboardStore(storage)
  expect([ids(second.favorites()), ids(second.recents()), second.lastTab()]).toEqual([
    ['sin'],
    ['pi', 'cos', 'sin'],
    'griego',
  ])
})
