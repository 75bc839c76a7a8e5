import type { AppPlugin } from '../apps/contract.ts'
import { createStorageAccess, readStoredJson, type StorageAccess } from '../records/storage.ts'
import { type ExamConfig, examBlockReason, normalizeExamConfig } from './config.ts'
import { EXAM_KEY, type ExamState, performTransition, readExamState, releaseReserve } from './transition.ts'

const LOG_KEY = 'tavelo-exam-log'
const LOG_LENGTH = 100

export type ExamLogEntry =
  | { type: 'inicio'; at: number; config: ExamConfig; pin: boolean }
  | { type: 'fin'; at: number; durationMs: number }
  | { type: 'pin-incorrecto'; at: number }

/** Starts, ends and answers for an exam. Every question reads the storage anew, so that all tabs agree. */
export function createExamController(storage: StorageAccess) {
  const state = () => readExamState(storage)
  const save = (next: ExamState) => storage.set(EXAM_KEY, JSON.stringify(next))
  const active = () => {
    const current = state()
    return current?.active ? current : null
  }
  const config = () => normalizeExamConfig(state()?.config)
  const log = () => {
    const entries = readStoredJson<ExamLogEntry[]>(storage, LOG_KEY, [])
    return Array.isArray(entries) ? entries.filter((entry) => Number.isFinite(entry?.at)) : []
  }

  function record(entry: ExamLogEntry) {
    try {
      storage.set(LOG_KEY, JSON.stringify([...log(), entry].slice(-LOG_LENGTH)))
    } catch (error) {
      console.warn('[examen] no se pudo anotar en el registro:', error)
    }
  }

  return {
    log,
    isActive: () => !!active(),
    startedAt: () => state()?.startedAt ?? null,
    hasPin: () => !!state()?.pinHash,
    /** Milliseconds since the exam began; 0 without an exam. */
    elapsedMs: () => Date.now() - (active()?.startedAt ?? Date.now()),
    appBlockReason: (plugin: AppPlugin) => (active() ? examBlockReason(config(), plugin) : null),
    isEngineBlocked: (id: string) =>
      !!active() && ((id === 'cas' && config().cas) || (id === 'python' && config().program)),
    allowsNetwork: () => !active() || !config().network,

    /** Records the exam; the data are set aside when the page starts again. False while one is running. */
    async start(chosen: unknown, pin = ''): Promise<boolean> {
      if (active()) return false
      const next = normalizeExamConfig(chosen)
      const pinHash = await hashExamPin(pin)
      const at = Date.now()
      save({ active: true, startedAt: at, config: next, pinHash, pending: 'enter' })
      record({ type: 'inicio', at, config: next, pin: pinHash !== null })
      return true
    },

    /** Ends the exam; the data come back when the page starts again. */
    async stop(pin = ''): Promise<{ ok: true } | { ok: false; reason: string }> {
      const current = active()
      if (!current) return { ok: false, reason: 'El modo examen no está activo.' }
      const at = Date.now()
      if (current.pinHash && (await hashExamPin(pin)) !== current.pinHash) {
        record({ type: 'pin-incorrecto', at })
        return { ok: false, reason: 'PIN incorrecto.' }
      }
      releaseReserve(storage)
      save({ ...current, active: false, pending: 'exit' })
      record({ type: 'fin', at, durationMs: at - current.startedAt })
      return { ok: true }
    },

    /** Completes what an exam's start or end has left to do. Call it before anything reads the store. */
    applyPending: () => performTransition(storage),
  }
}

/** Hours, minutes and seconds: 1:05:09. */
export function formatElapsed(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000))
  const two = (n: number) => String(n).padStart(2, '0')
  return `${Math.floor(seconds / 3600)}:${two(Math.floor(seconds / 60) % 60)}:${two(seconds % 60)}`
}

/** The digest that is kept instead of the PIN; null for a blank one. */
async function hashExamPin(pin: string): Promise<string | null> {
  const typed = pin.trim()
  if (!typed) return null
  if (!crypto.subtle) throw new Error('El PIN solo funciona si la página se abre con https.')
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(`zirid-uveda:${typed}`))
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

export const examController = createExamController(createStorageAccess())
