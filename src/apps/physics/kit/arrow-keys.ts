import type { KeyEvent } from '../../../shell/keys/model.ts'

/** The way that an arrow key points, as −1, 0 or 1 for each axis; undefined for any other key. */
export const arrowOf = ({ action }: KeyEvent) => WAYS[action ?? '']

const WAYS: Partial<Record<string, { right: number; up: number }>> = {
  left: { right: -1, up: 0 },
  right: { right: 1, up: 0 },
  up: { right: 0, up: 1 },
  down: { right: 0, up: -1 },
}
