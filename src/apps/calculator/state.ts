import { INTERRUPTED } from '../../kit/entry-id.ts'
import * as saved from '../../kit/frames/schema.ts'
import { longText, savedSteps } from '../../kit/saved-steps.ts'
import type { StateStore } from '../../shell/records/store.ts'
import { normalizeSettings, type Settings } from '../../shell/settings.ts'
import type { CalcHistoryEntry } from './history/entry.ts'
import type { CalcModes } from './modes.ts'

/** What the calculator keeps between sessions. */
export interface CalculatorState {
  /** Oldest first. */
  history: CalcHistoryEntry[]
  /** The user's definitions: `a` → value as engine text, `f(x,y)` → body. */
  vars: Record<string, string>
  /** The last answer as engine text. */
  ans: string | null
  /** The last answer with its unit ("3.2 m"), when it had one. */
  unitAns: string | null
  modes: CalcModes
  /** The line that is being written, which takes back its own steps. */
  draft: string
}

export const MOST_ENTRIES = 200

const needed = saved.required(longText)
const maybe = saved.optional(longText)

const savedEntry = saved.record({
  id: saved.required(saved.text('').where(Boolean)),
  latex: needed,
  linear: needed,
  mode: saved.choice(['exact', 'decimal']),
  kind: saved.optional(saved.choice(['cas', 'op', 'units'])),
  angle: saved.required(saved.choice(['rad', 'deg', 'grad'])),
  pending: saved.optional(true),
  rev: 0,
  used: saved.optional(saved.dictionary(longText, 1000)),
  result: saved.required({
    text: needed,
    latex: needed,
    numeric: longText,
    store: maybe,
    approx: saved.required(false),
    warnings: saved.required(saved.list('', 100)),
    angle: saved.optional(saved.choice(['rad', 'deg', 'grad'])),
    assign: saved.optional({ key: needed, name: needed, value: needed }),
    steps: saved.optional(savedSteps),
    plot: maybe,
    units: saved.optional({ dimension: '', formula: '', si: '', siLatex: '', reuse: '' }),
    cut: saved.optional(true),
  }),
})

export const schema = saved
  .record({
    history: saved.answer(saved.history(savedEntry, MOST_ENTRIES)),
    vars: saved.dictionary(longText, 1000),
    ans: saved.answer(saved.nullable(longText)),
    unitAns: saved.answer(saved.nullable(longText)),
    draft: saved.draft(longText),
    /** They are checked with the settings. */
    modes: saved.view(saved.unchecked()),
  })
  .together('ans', 'unitAns')

/** The calculator as it was left; what cannot be used any more is dropped. The angle unit is everybody's. */
export function loadState(store: StateStore, settings: Settings): CalculatorState {
  store.keep('calculator', schema.roles)
  const stored = store.get<Partial<CalculatorState>>('calculator', {})
  const { angle, mode, notation, digits } = normalizeSettings({
    ...settings,
    ...stored.modes,
    angle: settings.angle,
  })
  const isCount = ([, count]: [string, unknown]) =>
    Number.isInteger(count) && (count as number) >= 0 && (count as number) <= 30
  const otherDigits = Object.fromEntries(Object.entries(stored.modes?.otherDigits ?? {}).filter(isCount))
  const state = schema.restore(stored) as CalculatorState
  const history = state.history.map((entry) =>
    entry.pending ? { ...entry, result: { ...entry.result, warnings: [INTERRUPTED] } } : entry,
  )
  return { ...state, history, modes: { angle, mode, notation, digits, otherDigits } }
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
    const fitted = taken + sizeOf(entry) <= ROOM_FOR_WHOLE_ENTRIES ? entry : shorten(entry)
    taken += sizeOf(fitted)
    if (taken > ROOM) break
    kept.push(fitted)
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
