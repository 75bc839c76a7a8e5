/*
 * Checks the key table, the plain text forms, the search and the stored favourites, all against
 * the real table of keys. Stores made on the same in-memory storage play two windows, or one
 * window before and after a reload.
 */
import katex from 'katex'
import { expect, test, vi } from 'vitest'
import { SUPER_KEYS_BY_ID, walkSuperKeys } from './keys.ts'
import { plainFormOf } from './plain-form.ts'
import { searchSuperKeys } from './search.ts'
import { createSuperKeyboardStore, OWN_TAB } from './store.ts'

test('every key has an id of its own and a template that can be drawn', () => {
  const ids = new Set<string>()
  for (const { key } of walkSuperKeys()) {
    // Checked on the walk and not on SUPER_KEYS_BY_ID, where a second key with the same id would
    // silently replace the first.
    expect(ids, key.id).not.toContain(key.id)
    ids.add(key.id)
    // KaTeX cannot draw the placeholders, so '#@^{#?}' becomes '{x}^{{x}}' first.
    const drawn = key.latex.replace(/#[0?@]/g, '{x}')
    expect(() => katex.renderToString(drawn, { throwOnError: true }), key.id).not.toThrow()
  }
  // Has to change with every key added or removed.
  expect(ids.size).toBe(286)
})

test.each([
  ['mayor', '>'],
  ['mayor-igual', '≥'],
  ['r-igual', '='],
  ['g-theta', 'θ'],
  ['prima', "'"],
  ['int-co', '['],
  ['m22', '[['],
  ['vflecha', undefined],
])('in plain text the key %s writes %s', (id, text) => {
  expect(plainFormOf(SUPER_KEYS_BY_ID.get(id)!)).toBe(text)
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
  // With no ids expected, the slice above is empty and equals [] whatever was found, so this line
  // does the real check.
  if (!ids.length) expect(found).toEqual([])
})

function storageWith(text: string) {
  return {
    get: () => text,
    set(_: string, value: unknown) {
      // The parameter itself is the stored state, so stores given the same object read each
      // other's writes.
      text = String(value)
    },
  }
}

test('a favourite that another window has chosen stays when one is chosen here', () => {
  const hear: ((event: object) => void)[] = []
  vi.stubGlobal('addEventListener', (_: string, listener: (event: object) => void) => hear.push(listener))
  const storage = storageWith('{}')
  const [one, two] = [createSuperKeyboardStore(storage), createSuperKeyboardStore(storage)]
  vi.unstubAllGlobals()
  one.toggleFavorite('pi')
  // Only the second store is told, as browsers send storage events to the other windows and not to
  // the writer.
  hear[1]!({ key: 'tavelo-superkb' })
  two.toggleFavorite('sin')
  expect(JSON.parse(storage.get())).toMatchObject({ fav: ['pi', 'sin'] })
})

test('favourites and recent keys survive, what is no key does not', () => {
  const storage = storageWith('{"fav":["pi","zzz"],"rec":"pi","tab":7}')
  /** The keys on show, by the titles of their sections. */
  const own = ({ page }: ReturnType<typeof createSuperKeyboardStore>) =>
    Object.fromEntries(page().sections.map(({ title, keys }) => [title, keys.map(({ id }) => id)]))
  const first = createSuperKeyboardStore(storage)
  expect(first.lastTab()).toBe('basico')
  first.setTab(OWN_TAB)
  expect(own(first)).toEqual({ Favoritas: ['pi'] })
  expect([first.toggleFavorite('sin'), first.toggleFavorite('pi'), first.toggleFavorite('zzz')]).toEqual([
    true,
    false,
    false,
  ])
  // The repeated 'pi' moves to the front instead of being listed twice, which gives pi, cos, sin.
  for (const id of ['pi', 'sin', 'cos', 'pi']) first.addRecent(id)

  const second = createSuperKeyboardStore(storage)
  expect(own(second)).toEqual({ Favoritas: ['sin'], Recientes: ['pi', 'cos', 'sin'] })
  second.toggleFavorite('sin')
  expect(second.page().note).toMatch('quedarán aquí')
  second.setTab('griego')
  expect(own(createSuperKeyboardStore(storage))).toHaveProperty('Minúsculas')
  expect(second.page('raiz zzz')).toEqual({ sections: [], note: 'Ninguna tecla coincide con «raiz zzz».' })
})
