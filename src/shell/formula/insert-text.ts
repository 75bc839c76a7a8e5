import { oversize } from '../../engines/text/line-size.ts'
import { withoutMarkup } from '../../engines/text/markup.ts'
import { withOwnPoints } from '../../engines/text/own-numbers.ts'
import { valueShown } from '../../engines/text/shown-value.ts'
import { drawLine, type Surroundings } from '../../engines/text/text-to-latex.ts'
import type { DrawnLine } from '../../engines/text/write-latex.ts'
import { copiedLatex, isOwnCopy } from '../ui/clipboard.ts'
import { toast } from '../ui/toast.ts'
import { isPlainNumber, takesValue } from '../writing/field.ts'
import type { Insertion } from '../writing/insertion.ts'
import { inOneLine } from '../writing/pasting.ts'
import { type MathField, namesFor } from './caret.ts'
import { insertTemplate } from './editing.ts'

/** Fields with a notation of their own, and how a text in it is written elsewhere. */
export const ownNotation = new WeakMap<MathField, (text: string) => string>()

/** What a typed or pasted text looks like in this field. */
export const drawIn = (field: MathField, text: string, around?: Surroundings): DrawnLine =>
  drawLine(ownNotation.get(field)?.(text) ?? text, { ...around, own: namesFor(field) })

interface Inserted {
  /** This program has found it. */
  isOwn?: boolean
  kind?: Insertion['kind']
}

/** Writes a text at the caret as a formula, whether it is LaTeX or a plain line such as sqrt(2)/2. */
export function insertText(field: MathField, text: string, { isOwn, kind }: Inserted = {}): void {
  const source = inOneLine(text.trim())
  const isLatex = /\\[a-zA-Z]/.test(source)
  const toLatex = isLatex ? withoutMarkup : (line: string) => drawIn(field, line).latex
  write(field, source, isOwn ? (line) => withOwnPoints(toLatex(line)) : toLatex, kind)
}

/** Writes what was copied at the caret. `isLatex`: it comes from a formula field. */
export function pasteText(field: MathField, text: string, isLatex = false): void {
  const latex = copiedLatex(text)
  if (latex ?? isLatex) write(field, latex ?? text, withoutMarkup)
  else {
    const isOwn = isOwnCopy(text)
    const isValue = takesValue(field)
    const shown = valueShown(text, { isAnswer: isOwn || isValue, isValue })
    insertText(field, (!LIST.test(field.value) && asMatrix(text)) || shown, { isOwn })
  }
}

/** A table of numbers is a matrix in a formula. */
function asMatrix(text: string): string | undefined {
  const rows = text
    .trim()
    .split(/\r?\n/)
    .map((row) => row.split('\t'))
  const isTable =
    rows.length > 1 && rows[0]!.length > 1 && rows.every((row) => row.length === rows[0]!.length)
  if (!isTable || !rows.flat().every((cell) => /\d/.test(cell) && isPlainNumber(cell))) return undefined
  return `[${rows.map((row) => `[${row.join('; ')}]`).join('; ')}]`
}

/** What is pasted into a list is more of its items. */
const LIST = /\[|\\lbrack|\\[{]/

function write(
  field: MathField,
  source: string,
  toLatex: (source: string) => string,
  kind?: Insertion['kind'],
) {
  const latex = oversize(source) ? source : toLatex(source)
  const refusal = oversize((field.selectionIsCollapsed ? field.value : '') + latex)
  if (refusal) toast(refusal, 'error')
  else insertTemplate(field, latex, kind)
}
