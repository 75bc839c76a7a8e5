import type { MathField } from './caret.ts'

/** What the formula editor remembers for its undo, up to `index`. Its types keep this to themselves. */
export interface History {
  stack: unknown[]
  index: number
  lastOp: string
  snapshot(operation: string): boolean
}

export const historyOf = (field: MathField): History =>
  (field as unknown as { _mathfield: { undoManager: History } })._mathfield.undoManager

/** One step back takes all of it away. */
export function asOneStep(field: MathField, edit: () => void): void {
  const history = historyOf(field)
  const before = history.index
  edit()
  if (before < 0 || history.index <= before + 1) return
  history.stack.splice(before + 1, history.index - before - 1)
  history.index = before + 1
}

/** The state with which the line that is being written began. */
const beginnings = new WeakMap<MathField, unknown>()

/** A line was sent and has been emptied for the next one. Undo brings back this one, and none before it. */
export function beginNextLine(field: MathField): void {
  forgetSentLines(field)
  const { stack, index } = historyOf(field)
  beginnings.set(field, stack[index])
}

/** Lets undo end where the line that is being written began. */
export function forgetSentLines(field: MathField): void {
  // One that its app has replaced remembers nothing.
  if (!field.isConnected) return
  const history = historyOf(field)
  const start = history.stack.indexOf(beginnings.get(field))
  if (start <= 0) return
  history.stack.splice(0, start)
  history.index -= start
}
