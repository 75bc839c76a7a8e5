import type { NumericSuccess } from '../../../engines/numeric/engine.ts'
import { formatReal } from '../../../engines/numeric/format.ts'
import { casValueToPlain } from '../../../engines/text/command-bridge.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import type { CalcEntryResult } from '../history/entry.ts'
import type { CalcModes, ResultMode } from '../modes.ts'
import type { Answer } from '../operations/submissions.ts'

const MOST_STEPS = 80

/** What the history keeps of a line that the numeric engine computed. */
export function numericEntry(result: NumericSuccess, isSet = false): CalcEntryResult {
  const { text, latex, numeric, store, approx = false, warnings, assign } = result
  return {
    text,
    latex: (isSet && setLatex(text)) || latex,
    numeric,
    ...(store !== text && { store }),
    approx,
    warnings,
    ...(assign && { assign }),
  }
}

/**
 * What the history keeps of an answer of the algebra engine or of an operation. Its decimal value is written in the
 * user's format, and stands in place of the exact form in decimal mode.
 */
export function symbolicEntry(
  result: Answer,
  mode: ResultMode,
  { notation, digits }: CalcModes,
  decimal = writeDecimal(result.numeric, (x) => formatReal(x, notation, digits)),
): CalcEntryResult {
  const { text, latex, numeric, warnings = [], steps = [], plot, angle } = result
  const shared = {
    store: plainAnswer(result),
    warnings: [...warnings],
    ...(steps.length > 0 && { steps: steps.slice(0, MOST_STEPS) }),
    ...(angle !== undefined && { angle }),
    ...(typeof plot === 'string' && { plot }),
  }
  if (mode === 'decimal' && decimal && !/[[\]{}]/.test(decimal.text)) {
    const approx = Boolean(result.approx) || Number(numeric) !== Number(text)
    return { ...shared, text: decimal.text, latex: decimal.latex, numeric: '', approx }
  }
  return {
    ...shared,
    text,
    latex: latex || text,
    numeric: decimal?.text ?? '',
    approx: Boolean(result.approx),
  }
}

/**
 * What `ans` becomes after such an answer, as engine text: a single solution is a number, several are a list, and an
 * integral without a closed form is its value.
 */
export function plainAnswer({ store, text, precise = text, numeric }: Answer): string {
  if (typeof store === 'string') return store
  const plain = casValueToPlain(precise)
  if (plain !== null) return plain
  return numeric && Number.isFinite(Number(numeric)) ? String(numeric) : text
}

/** The numbers of a decimal value such as "-0.37, 5.37" or "1.41i", each written anew. */
function writeDecimal(numeric: unknown, write: (x: number) => NumberText): NumberText | null {
  if (typeof numeric !== 'string' || !/\d/.test(numeric)) return null
  const number = /\d+(?:\.\d*)?(?:e[+-]?\d+)?/gi
  const rewritten = (field: 'text' | 'latex') =>
    numeric.replace(number, (found) => write(Number(found))[field])
  return { text: rewritten('text'), latex: rewritten('latex').replaceAll(', ', ',\\ ') }
}

type NumberText = { text: string; latex: string }

/** The engine computes with lists; a set that was typed with braces is shown with them. */
function setLatex(text: string): string | null {
  const inside = /^\[([^[\]]*\S[^[\]]*)\]$/.exec(text)?.[1]
  if (!inside) return null
  const items = inside.split(',').map((item) => textToLatex(item.trim()) ?? item.trim())
  return `\\left\\{${items.join(',\\ ')}\\right\\}`
}
