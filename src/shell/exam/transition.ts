import {
  copyPrefixedKeys,
  prefixedKeys,
  readStoredJson,
  removePrefixedKeys,
  type StorageAccess,
  writeStoredJson,
} from '../storage.ts'
import { STORAGE_PREFIX } from '../store.ts'
import type { ExamConfig } from './config.ts'

export const EXAM_KEY = 'tavelo-exam'
const VAULT_PREFIX = 'tavelo-vault:'
const SETTINGS_KEY = `${STORAGE_PREFIX}settings`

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
 * What remains to be done at the next start. `enter` and `exit` have copied nothing for certain; once every copy has
 * been verified they become `…-clean`, and only then is anything deleted.
 */
export type Pending = 'enter' | 'enter-clean' | 'exit' | 'exit-clean' | null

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
 * Sets the user's data aside for an exam, or brings them back after it. It may be interrupted after any single write
 * and repeated from the start: there is always a verified copy of the user's data.
 */
export function performTransition(storage: StorageAccess): 'entered' | 'exited' | null {
  const state = readExamState(storage)
  let pending = state?.pending ?? null
  const save = (next: Pending) => {
    writeStoredJson(storage, EXAM_KEY, { ...state, pending: next })
    pending = next
  }

  if (pending === 'enter') {
    copyPrefixedKeys(storage, STORAGE_PREFIX, VAULT_PREFIX)
    save('enter-clean')
  }
  if (pending === 'enter-clean') {
    for (const key of prefixedKeys(storage, STORAGE_PREFIX)) if (key !== SETTINGS_KEY) storage.remove(key)
    writeStoredJson(storage, SETTINGS_KEY, keptSettings(storage))
    save(null)
    return 'entered'
  }
  if (pending === 'exit') {
    removePrefixedKeys(storage, STORAGE_PREFIX)
    copyPrefixedKeys(storage, VAULT_PREFIX, STORAGE_PREFIX)
    save('exit-clean')
  }
  if (pending === 'exit-clean') {
    removePrefixedKeys(storage, VAULT_PREFIX)
    storage.remove(EXAM_KEY)
    return 'exited'
  }
  return null
}

/** Whether an exam that could not begin can still be called off: nothing of the user's has been moved yet. */
export function canCallOff(storage: StorageAccess): boolean {
  return readExamState(storage)?.pending === 'enter'
}

/** Forgets an exam that could not begin, with the copies made for it. */
export function callOff(storage: StorageAccess): void {
  if (!canCallOff(storage)) return
  for (const copy of prefixedKeys(storage, VAULT_PREFIX)) {
    if (storage.get(copy) === storage.get(STORAGE_PREFIX + copy.slice(VAULT_PREFIX.length)))
      storage.remove(copy)
  }
  storage.remove(EXAM_KEY)
}

function keptSettings(storage: StorageAccess) {
  const saved = readStoredJson<Record<string, unknown>>(storage, `${VAULT_PREFIX}settings`, {})
  return Object.fromEntries(
    KEPT_EXAM_SETTINGS.filter((field) => field in saved).map((field) => [field, saved[field]]),
  )
}
