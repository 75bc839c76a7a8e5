import type { MathField } from './caret.ts'

/** What the formula editor remembers for its undo, up to `index`. Its types keep this to themselves. */
interface History {
  stack: unknown[]
  index: number
  lastOp: string
  snapshot(operation: string): boolean
}

const DELETION = 'deletion'

/**
 * Makes one step of all that is deleted in a row. By itself the editor keeps what stood there before the last sign went, and
 * not what was left: after 12, two deletions and x, a step back would give 1.
 */
export function asDeletion(field: MathField, edit: () => void): void {
  const { undoManager: history } = (field as unknown as { _mathfield: { undoManager: History } })._mathfield
  if (history.index < 0) history.snapshot('')
  const goesOn = history.lastOp === DELETION
  const kept = goesOn ? history.index : history.index + 1
  const before = field.value
  // Else a deletion that is drawn anew would be taken for more typing.
  history.lastOp = ''
  edit()
  history.stack.length = kept
  history.index = kept - 1
  history.lastOp = ''
  if (goesOn || field.value !== before) history.snapshot(DELETION)
}
