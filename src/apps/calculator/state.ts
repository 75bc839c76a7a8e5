import { normalizeSettings, type Settings } from '../../shell/settings.ts'
import type { StateStore } from '../../shell/store.ts'
import type { CalcHistoryEntry, CalculatorState } from './types.ts'

export const MOST_ENTRIES = 200

/** The calculator as it was left; what cannot be used any more is dropped. The angle unit is everybody's. */
export function loadState(store: StateStore, settings: Settings): CalculatorState {
  const saved = store.get<Partial<CalculatorState>>('calculator', {})
  const { angle, mode, notation, digits } = normalizeSettings({
    ...settings,
    ...saved.modes,
    angle: settings.angle,
  })
  const history = Array.isArray(saved.history) ? saved.history : []
  return {
    history: history.filter((entry) => entry?.id && entry.result && !entry.pending).slice(-MOST_ENTRIES),
    vars: isRecord(saved.vars) ? { ...saved.vars } : {},
    ans: typeof saved.ans === 'string' ? saved.ans : null,
    unitAns: typeof saved.unitAns === 'string' ? saved.unitAns : null,
    modes: { angle, mode, notation, digits },
  }
}

/** Hands the state to the store, in a form that the browser has room for. */
export function saveState(store: StateStore, state: CalculatorState): void {
  store.set<CalculatorState>('calculator', { ...state, history: fitHistory(state.history) })
}

/**
 * The history as it is saved. The newest entries are kept whole; when they have taken the room, older ones lose their
 * steps and all but the start of a long result.
 */
export function fitHistory(history: readonly CalcHistoryEntry[]): CalcHistoryEntry[] {
  const kept: CalcHistoryEntry[] = []
  let taken = 0
  for (let at = history.length - 1; at >= 0; at--) {
    const entry = history[at]!
    if (entry.pending) continue
    const saved = taken + sizeOf(entry) <= ROOM_FOR_WHOLE_ENTRIES ? entry : shorten(entry)
    taken += sizeOf(saved)
    if (taken > ROOM) break
    kept.push(saved)
  }
  return kept.reverse()
}

/** In characters: the browser grants some five million to all apps together. */
const ROOM_FOR_WHOLE_ENTRIES = 500_000
const ROOM = 900_000
const LONG_RESULT = 300

const sizes = new WeakMap<CalcHistoryEntry, number>()

/** Entries are replaced, never changed, so each is measured once. */
function sizeOf(entry: CalcHistoryEntry): number {
  const size = sizes.get(entry) ?? JSON.stringify(entry).length
  sizes.set(entry, size)
  return size
}

function shorten(entry: CalcHistoryEntry): CalcHistoryEntry {
  const { steps: _, ...result } = entry.result
  if (JSON.stringify([result.text, entry.used]).length <= LONG_RESULT) return { ...entry, result }
  const { used: __, ...rest } = entry
  const { store: ___, ...shown } = result
  return { ...rest, result: { ...shown, text: `${result.text.slice(0, LONG_RESULT)}…`, cut: true } }
}

function isRecord(value: unknown): value is Record<string, string> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
