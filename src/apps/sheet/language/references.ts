import { columnName, isInSheet } from './address.ts'
import { isFormula, type Piece, piecesOf, type Reference, type ReferenceTarget } from './pieces.ts'

/** Keeps formulas right when cells move. Only references change: every other character stays as it was typed. */

/** What stands in a formula for a cell that is gone. */
export const LOST_REFERENCE = '#REF!'

/** Rows or columns. */
export type Axis = 'r' | 'c'

/**
 * `rewrite` gets a reference with what was typed for its sheet ("Hoja2!", or nothing) and for its cells, and gives its new
 * text, or null to leave it. What cannot be read is left.
 */
export function rewriteReferences(
  raw: string,
  rewrite: (target: ReferenceTarget, prefix: string, cells: string) => string | null,
): string {
  const text = raw.slice(1)
  let [written, copied] = ['=', 0]
  for (const piece of isFormula(raw) ? piecesOrNone(text) : []) {
    if (!('at' in piece)) continue
    const { start, at, end } = piece
    const reference = rewrite(piece, text.slice(start, at), text.slice(at, end))
    if (reference === null) continue
    written += text.slice(copied, start) + reference
    copied = end
  }
  return copied ? written + text.slice(copied) : raw
}

/** The formula as it reads when copied so many rows down and columns to the right. */
export function shiftFormula(raw: string, rows: number, columns: number): string {
  if (!rows && !columns) return raw
  return rewriteReferences(raw, ({ kind, a, b }, prefix) => {
    const [first, last] = [a, b].map((from) => {
      const to = { ...from, c: from.c + (from.ac ? 0 : columns), r: from.r + (from.ar ? 0 : rows) }
      // The corner of a range may lie past the edge already, where an insertion pushed it.
      const wasPastEdge = kind !== 'ref' && !isInSheet(from.c, from.r) && to.c >= 0 && to.r >= 0
      return isInSheet(to.c, to.r) || wasPastEdge ? to : null
    })
    return first && last ? prefix + writeReference(kind, first, last) : LOST_REFERENCE
  })
}

/** The formula after `count` rows or columns were inserted at `at`, or with a negative count deleted from there. */
export function shiftFormulaStructure(
  raw: string,
  axis: Axis,
  at: number,
  count: number,
  refersToSheet: (prefix: string | null) => boolean,
): string {
  return rewriteReferences(raw, ({ sheet, kind, a, b }, prefix) => {
    if (!refersToSheet(sheet) || (kind === 'cols' && axis === 'r')) return null
    const [low, high] = [Math.min(a[axis], b[axis]), Math.max(a[axis], b[axis])]
    if (high < at) return null
    const start = low < at ? low : Math.max(at, low + count)
    const end = Math.max(at - 1, high + count)
    if (end < start) return LOST_REFERENCE
    const [first, last] = a[axis] <= b[axis] ? [start, end] : [end, start]
    return prefix + writeReference(kind, { ...a, [axis]: first }, { ...b, [axis]: last })
  })
}

function piecesOrNone(text: string): Piece[] {
  try {
    return piecesOf(text)
  } catch {
    return []
  }
}

export function writeReference(kind: ReferenceTarget['kind'], a: Reference, b: Reference): string {
  if (kind === 'cols') return `${columnName(a.c)}:${columnName(b.c)}`
  const cell = ({ c, r, ac, ar }: Reference) => `${ac ? '$' : ''}${columnName(c)}${ar ? '$' : ''}${r + 1}`
  return kind === 'ref' ? cell(a) : `${cell(a)}:${cell(b)}`
}
