/** The page's local storage, where a write counts only when it can be read back. */
export interface StorageAccess {
  keys(): string[]
  /** The text under the key; null when there is none or the storage cannot be read. */
  get(key: string): string | null
  /** Stores the value's text and reads it back; throws a Spanish sentence when that fails. */
  set(key: string, value: unknown): void
  remove(key: string): void
}

export function createStorageAccess(): StorageAccess {
  const storage = attempt(() => localStorage, null)
  return {
    keys: () => attempt(() => Object.keys(storage ?? {}), []),
    get: (key) => attempt(() => storage?.getItem(key) ?? null, null),
    set(key, value) {
      if (!storage) throw new Error('No hay acceso al almacenamiento. Tus datos originales se conservan.')
      storage.setItem(key, String(value))
      if (storage.getItem(key) !== String(value)) throw new Error('No se pudo comprobar el guardado.')
    },
    remove(key) {
      if (!storage) throw new Error('No hay acceso al almacenamiento.')
      storage.removeItem(key)
    },
  }
}

export function prefixedKeys(storage: StorageAccess, prefix: string): string[] {
  return storage.keys().filter((key) => key.startsWith(prefix))
}

export function removePrefixedKeys(storage: StorageAccess, prefix: string): void {
  for (const key of prefixedKeys(storage, prefix)) storage.remove(key)
}

export function readStoredJson<T>(storage: Pick<StorageAccess, 'get'>, key: string, fallback: T): T {
  return attempt(() => JSON.parse(storage.get(key) || 'null') ?? fallback, fallback)
}

export function attempt<T>(read: () => T, otherwise: T): T {
  try {
    return read()
  } catch {
    return otherwise
  }
}
