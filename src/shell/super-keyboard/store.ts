import { createStorageAccess, readStoredJson, type StorageAccess } from '../records/storage.ts'
import { SUPER_KEYBOARD, SUPER_KEYS_BY_ID, type SuperKeyboardKey, type SuperKeyboardSection } from './keys.ts'
import { searchSuperKeys } from './search.ts'

const STORAGE_KEY = 'tavelo-superkb'
const RECENT_KEYS = 24

interface Saved {
  fav: string[]
  rec: string[]
  tab: string
}

/** The tab of the user's own keys. */
export const OWN_TAB = 'favoritas'

/** What the panel shows under its tabs. */
export interface KeyPage {
  sections: readonly SuperKeyboardSection[]
  note?: string | undefined
}

/** The favourite and the recent keys, and the tab last shown, which outlive the data of the apps; and what they show. */
export function createSuperKeyboardStore(
  storage: Pick<StorageAccess, 'get' | 'set'> = createStorageAccess(),
) {
  const saved = read(storage)
  // What another window has chosen stays.
  globalThis.addEventListener?.('storage', ({ key }: StorageEvent) => {
    if (key === STORAGE_KEY) Object.assign(saved, read(storage), { tab: saved.tab })
  })

  function save() {
    try {
      storage.set(STORAGE_KEY, JSON.stringify(saved))
    } catch {
      // A full storage costs the memory of the next visit, nothing now.
    }
  }

  return {
    /** What a search has found; without one, the keys of the tab. */
    page(query = ''): KeyPage {
      if (query) {
        const keys = searchSuperKeys(query)
        return keys.length
          ? { sections: [{ title: '', keys }] }
          : { sections: [], note: `Ninguna tecla coincide con «${query}».` }
      }
      const tab = SUPER_KEYBOARD.find(({ id }) => id === saved.tab)
      if (tab) return tab
      const own = [
        { title: 'Favoritas', keys: keysOf(saved.fav) },
        { title: 'Recientes', keys: keysOf(saved.rec) },
      ]
      const note = 'Pulsa ★ abajo y después las teclas que más uses: quedarán aquí.'
      return { sections: own.filter(({ keys }) => keys.length), note: saved.fav.length ? undefined : note }
    },
    isFavorite: (id: string) => saved.fav.includes(id),
    /** Tells whether the key is a favourite now. */
    toggleFavorite(id: string): boolean {
      if (!SUPER_KEYS_BY_ID.has(id)) return false
      const added = !saved.fav.includes(id)
      saved.fav = added ? [...saved.fav, id] : saved.fav.filter((other) => other !== id)
      save()
      return added
    },
    addRecent(id: string): void {
      if (!SUPER_KEYS_BY_ID.has(id)) return
      saved.rec = [id, ...saved.rec.filter((other) => other !== id)].slice(0, RECENT_KEYS)
      save()
    },
    lastTab: () => saved.tab,
    setTab(id: string): void {
      saved.tab = id
      save()
    },
  }
}

function read(storage: Pick<StorageAccess, 'get'>): Saved {
  const found = readStoredJson<Partial<Record<keyof Saved, unknown>>>(storage, STORAGE_KEY, {})
  return {
    fav: knownIds(found.fav),
    rec: knownIds(found.rec).slice(0, RECENT_KEYS),
    tab: [OWN_TAB, ...SUPER_KEYBOARD.map(({ id }) => id)].find((id) => id === found.tab) ?? 'basico',
  }
}

const knownIds = (ids: unknown) =>
  Array.isArray(ids) ? ids.filter((id): id is string => SUPER_KEYS_BY_ID.has(id)) : []

const keysOf = (ids: string[]) =>
  ids.map((id) => SUPER_KEYS_BY_ID.get(id)).filter((key): key is SuperKeyboardKey => !!key)
