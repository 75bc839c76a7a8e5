import * as saved from '../../kit/frames/schema.ts'
import { readStoredJson, type StorageAccess } from '../../shell/records/storage.ts'
import { STORAGE_PREFIX } from '../../shell/records/store.ts'

export const SPEEDS = [0.75, 1, 1.25, 1.5]

const KEY = `${STORAGE_PREFIX}video`

const schema = saved.record({
  /** The place in the film, in seconds. */
  t: saved.between(0, 0, Infinity),
  /** Whether the chapter list is shown. */
  caps: true,
  vel: saved.choice(SPEEDS, 1),
  /** Whether subtitles are shown. */
  cc: true,
  voz: true,
})

/** Where the viewer left off, and with which choices. */
export type VideoPlayerState = saved.StateOf<typeof schema>

export function readPlayerState(storage: Pick<StorageAccess, 'get'>): VideoPlayerState {
  return schema.restore(readStoredJson(storage, KEY, {}))
}

export function writePlayerState(storage: Pick<StorageAccess, 'set'>, state: VideoPlayerState): void {
  try {
    storage.set(KEY, JSON.stringify(state))
  } catch {
    // Losing the place in a film is not worth a warning.
  }
}
