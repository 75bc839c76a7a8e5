import type { KeyDef } from '../../../shell/keys/model.ts'
import { CONTROL_KEYS, DPAD_KEYS, FUNCTION_KEYS, MAIN_KEYS, SIDE_KEYS } from '../../../shell/keys/tables.ts'
import { type SceneTime, vtLinearRamp } from '../timing.ts'

/** What a hand does at an instant. */
export interface KeyPress {
  /** The id of the key that is down; `pc` stands for ":=" on the computer's keyboard. */
  tecla?: string
  /** How far its press has come, from 0 to 1. */
  prensa: number
  /** The fraction of the sequence that has been typed. */
  escrito: number
  /** A modifier that waits for its key. */
  shiftOn: boolean
  alphaOn: boolean
}

const NO_KEY: KeyPress = { prensa: 0, escrito: 0, shiftOn: false, alphaOn: false }

const KEYS = new Map<string, KeyDef>(
  [
    ...CONTROL_KEYS,
    ...SIDE_KEYS,
    ...FUNCTION_KEYS,
    ...MAIN_KEYS,
    ...DPAD_KEYS.map(({ id, label, action }): KeyDef => ({ id, label, kind: 'sys', main: { action } })),
  ].map((key) => [key.id, key]),
)

/** A key of the real keypad; the d-pad's are `up down left right ok`. */
export const vtKeyDef = (id: string): KeyDef | undefined => KEYS.get(id)

/** Keys pressed one after another between `t0` and `t1`, by their ids: `'sqrt 8 right enter'`. */
export function vtKeySequence(p: number, t0: number, t1: number, keys: string): KeyPress {
  const ids = keys.split(' ')
  const done = vtLinearRamp(p, t0, t1)
  if (p < t0 || done === 1) return { ...NO_KEY, escrito: done }
  const i = Math.floor(done * ids.length)
  // The line stands whole before the enter that takes it.
  const typing = Math.max(1, ids.length - Number(ids.at(-1) === 'enter'))
  const escrito = Math.min(1, (done * ids.length) / typing)
  return { tecla: ids[i], prensa: done * ids.length - i, escrito, ...modifiersOf(ids.slice(0, i + 1), true) }
}

/** Keys pressed each at its own time, for `length`. */
export function vtKeySchedule(
  p: number,
  presses: readonly (readonly [time: number, key: string])[],
  length = 0.016,
): KeyPress {
  const past = presses.filter(([time]) => time <= p)
  if (!past.length) return NO_KEY
  const [time, tecla] = past.at(-1)!
  const isDown = p < time + length
  return {
    ...NO_KEY,
    ...(isDown && { tecla, prensa: (p - time) / length }),
    escrito: past.length / presses.length,
    ...modifiersOf(
      past.map(([, key]) => key),
      isDown,
    ),
  }
}

/** The options that make a device or a keypad show the press. */
export function pressing({ tecla, prensa, shiftOn, alphaOn }: KeyPress) {
  return { pulsada: tecla, prensa, shiftOn, alphaOn, shift: Number(shiftOn), alpha: Number(alphaOn) }
}

/** A line that a lesson types on the keypad. */
export interface TypedLine {
  keys: string
  /** The beat in which it is typed, and from which fraction to which. */
  when: readonly [beat: number, from: number, to: number]
  /** The formula that the keys write, and the one that the app then shows as its answer. */
  input?: string
  result?: string
  /** What is written on the computer's keyboard after the keys. */
  text?: string
  /** All that «Ver pasos» then opens. */
  steps?: readonly WorkedStep[]
}

/** One with all that most have. */
export const typedLine = (keys: string, when: TypedLine['when'], input: string, result: string) => ({
  keys,
  when,
  input,
  result,
})

/** A step's title, and its formula or a stretch of it. */
export type WorkedStep = readonly [title: string, tex: string]

/** A lesson that exports one as `typed` has its lines replayed by a test, in order, on the real keypad of the app. */
export interface TypedSession {
  app: string
  lines: readonly TypedLine[]
}

/** The press of whichever line is being typed now, and what the input line holds meanwhile. */
export function typingAt(
  t: SceneTime,
  lines: readonly TypedLine[],
): { key: KeyPress; entrada?: [string, number] } {
  const line = lines.find(({ when }) => t.during(...when))
  if (!line) return { key: NO_KEY }
  const [beat, from, to] = line.when
  const key = vtKeySequence(t.p, t.at(beat, from), t.at(beat, to), line.keys)
  return { key, entrada: line.input ? [line.input, key.escrito] : undefined }
}

/** A modifier stays lit until the key that it changes is let go. */
function modifiersOf(pressed: string[], lastIsDown: boolean) {
  const isPlain = (id: string) => id !== 'shift' && id !== 'alpha'
  const spentBy = pressed.slice(0, lastIsDown ? -1 : undefined).findLastIndex(isPlain)
  const waiting = pressed.slice(spentBy + 1)
  // Shift and then alpha is a key of its own: it opens the super keyboard.
  if (waiting[0] === 'shift' && waiting[1] === 'alpha')
    return { shiftOn: lastIsDown && waiting.length === 2, alphaOn: false }
  return { shiftOn: waiting.includes('shift'), alphaOn: waiting.includes('alpha') }
}
