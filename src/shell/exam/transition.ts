import { prefixedKeys, readStoredJson, removePrefixedKeys, type StorageAccess } from '../records/storage.ts'
import { STORAGE_PREFIX } from '../records/store.ts'
import type { ExamConfig } from './config.ts'

export const EXAM_KEY = 'tavelo-exam'
const VAULT_PREFIX = 'tavelo-vault:'
const SETTINGS_KEY = `${STORAGE_PREFIX}settings`

/**
 * Room that is held during an exam, so that its end can be written and the data moved back although the exam's work
 * has filled the storage, and the log and the favourite keys have grown.
 */
const RESERVE_KEY = 'tavelo-exam-reserve'
const RESERVE_LENGTH = 16_000

/** The settings that go with the user into an exam; all others start from their defaults. */
const KEPT_EXAM_SETTINGS = [
  'theme',
  'layout',
  'fontScale',
  'angle',
  'mode',
  'notation',
  'digits',
  'keySound',
  'keyVibrate',
  'lang',
]

/**
 * What remains to be done at the next start. `enter` becomes `enter-clean` when all the user's records are in the
 * vault, and `exit` becomes `exit-clean` when all the exam's are deleted: before and after, the same keys hold the
 * data of different owners.
 */
type Pending = 'enter' | 'enter-clean' | 'exit' | 'exit-clean' | null

export interface ExamState {
  active: boolean
  startedAt: number
  config: ExamConfig
  /** Null when no PIN was set. */
  pinHash: string | null
  pending: Pending
}

export function readExamState(storage: Pick<StorageAccess, 'get'>): ExamState | null {
  return readStoredJson<ExamState | null>(storage, EXAM_KEY, null)
}

/**
 * Sets the user's data aside for an exam, or brings them back after it, record by record: room for the largest is
 * enough. It may be interrupted after any single write and repeated from the start, since a record is removed only
 * when its copy has been verified.
 */
export function performTransition(storage: StorageAccess): 'entered' | 'exited' | null {
  const state = readExamState(storage)
  let pending = state?.pending ?? null
  const save = (next: Pending) => {
    storage.set(EXAM_KEY, JSON.stringify({ ...state, pending: next }))
    pending = next
  }

  if (pending === 'enter') {
    storage.set(RESERVE_KEY, ' '.repeat(RESERVE_LENGTH))
    for (const name of namesUnder(storage, STORAGE_PREFIX)) setAside(storage, name)
    save('enter-clean')
  }
  if (pending === 'enter-clean') {
    storage.set(SETTINGS_KEY, JSON.stringify(keptSettings(storage)))
    save(null)
    return 'entered'
  }
  if (pending === 'exit') {
    removePrefixedKeys(storage, STORAGE_PREFIX)
    save('exit-clean')
  }
  if (pending === 'exit-clean') {
    for (const name of namesUnder(storage, VAULT_PREFIX)) bringBack(storage, name)
    storage.remove(EXAM_KEY)
    return 'exited'
  }
  return null
}

/** Gives up the room that was held for leaving the exam. */
export function releaseReserve(storage: StorageAccess): void {
  storage.remove(RESERVE_KEY)
}

/** Whether an exam that could not begin can still be called off. */
export function canCallOff(storage: StorageAccess): boolean {
  return readExamState(storage)?.pending === 'enter'
}

/** Forgets an exam that could not begin, and brings back what was set aside for it. */
export function callOff(storage: StorageAccess): void {
  if (!canCallOff(storage)) return
  releaseReserve(storage)
  for (const name of namesUnder(storage, VAULT_PREFIX)) if (!differs(storage, name)) bringBack(storage, name)
  storage.remove(EXAM_KEY)
}

const namesUnder = (storage: StorageAccess, prefix: string) =>
  prefixedKeys(storage, prefix).map((key) => key.slice(prefix.length))

/** Whether the vault holds another record of that name, from some earlier time. */
function differs(storage: StorageAccess, name: string): boolean {
  const [own, kept] = [storage.get(STORAGE_PREFIX + name), storage.get(VAULT_PREFIX + name)]
  return own !== null && kept !== null && own !== kept
}

function setAside(storage: StorageAccess, name: string) {
  if (differs(storage, name)) {
    throw new Error('La copia de reserva tiene datos diferentes. Se conserva el original.')
  }
  storage.set(VAULT_PREFIX + name, storage.get(STORAGE_PREFIX + name) ?? '')
  storage.remove(STORAGE_PREFIX + name)
}

function bringBack(storage: StorageAccess, name: string) {
  const [from, to] = [VAULT_PREFIX + name, STORAGE_PREFIX + name]
  const text = storage.get(from) ?? ''
  try {
    storage.set(to, text)
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'QuotaExceededError')) throw error
    // Another page of this site has taken the room. Nobody stays locked in for that: the record gives up its own.
    storage.remove(from)
    try {
      storage.set(to, text)
    } catch {
      storage.set(from, text)
      throw error
    }
  }
  storage.remove(from)
}

function keptSettings(storage: StorageAccess) {
  const saved = readStoredJson<Record<string, unknown>>(storage, `${VAULT_PREFIX}settings`, {})
  return Object.fromEntries(
    KEPT_EXAM_SETTINGS.filter((field) => field in saved).map((field) => [field, saved[field]]),
  )
}
