import { requestToCommandText } from '../../../domain/cas-commands/command-text.ts'
import type { AngleUnit, CasRequest, CasSuccess, StepRecord } from '../../../engines/engine.ts'
import { casValueToPlain } from '../../../engines/text/command-bridge.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import type { ResultMode } from '../modes.ts'

/** What a filled-in form asks the calculator to do. */
export type OperationSubmission =
  /** Writes a template into the input line. */
  | { kind: 'insert'; latex: string }
  /** Computes a line as if it had been typed. */
  | { kind: 'line'; latex: string; mode?: ResultMode; remarks?: readonly string[] }
  | CasSubmission
  | LocalSubmission

/** Work for the algebra engine that fills one row of the history. */
export interface CasSubmission {
  kind: 'cas'
  mode?: ResultMode
  /** The input as the history shows it, in LaTeX. */
  show: string
  /** The command behind it; read again after `exec`, which may have found a better one. */
  command: string
  /** A request that fails rejects, and so does this. */
  exec(run: (request: CasRequest) => Promise<CasSuccess>): Promise<Answer>
}

/** Work that has been done already. */
export interface LocalSubmission {
  kind: 'local'
  mode?: ResultMode
  show: string
  command: string
  answer: Answer
}

export interface Answer {
  text: string
  /** The text with all its digits, where the algebra engine shows fewer. */
  precise?: string
  latex: string
  /** The decimal value with all its digits: the calculator writes it in the user's format. */
  numeric?: string
  /** What `ans` becomes, at full precision; without it, the text. */
  store?: string
  approx?: boolean
  steps?: StepRecord[]
  warnings?: string[]
  /** The line that stands for it in the 2D graphing app, where its text does not. */
  plot?: unknown
  angle?: AngleUnit
  /** As the algebra engine names them. */
  letters?: string
}

/** A number that is only known in decimals. */
export const decimalAnswer = (value: number) => ({
  approx: true,
  text: numberText(value),
  store: String(value),
})

/** Of an answer that begins with this one and shows others behind it. */
export const firstAnswer = ({ text, precise = text }: Answer) => ({ store: casValueToPlain(precise) ?? text })

/** A line that is computed as if it had been typed. */
export const lineSubmission = (latex: string, mode?: ResultMode): OperationSubmission => ({
  kind: 'line',
  latex,
  ...(mode && { mode }),
})

export const localSubmission = (show: string, command: string, answer: Answer): OperationSubmission => ({
  kind: 'local',
  show,
  command,
  answer,
})

/** One request to the algebra engine. */
export const casSubmission = (
  request: CasRequest,
  show: string,
  { command = requestToCommandText(request) }: { command?: string } = {},
): CasSubmission => ({
  kind: 'cas',
  show,
  command,
  exec: (run) => run(request),
})

/** The same, its answer with these remarks before its own. */
export function telling<Asked extends OperationSubmission>(
  submission: Asked,
  remarks: readonly string[],
): Asked {
  if (!remarks.length || submission.kind === 'insert') return submission
  if (submission.kind === 'line')
    return { ...submission, remarks: [...remarks, ...(submission.remarks ?? [])] }
  const withRemarks = (answer: Answer): Answer => ({
    ...answer,
    warnings: [...new Set([...remarks, ...(answer.warnings ?? [])])],
  })
  if (submission.kind === 'local') return { ...submission, answer: withRemarks(submission.answer) }
  // What it finds out about itself while it works stays with it.
  const { exec } = submission
  return Object.assign(submission, {
    exec: async (run: Parameters<typeof exec>[0]) => withRemarks(await exec(run)),
  })
}

/** «Rombo: D 3, d 4.»: of a choice that names what it takes, as «Rombo: D, d», with what was written. */
export function takenBy(choice: string, values: readonly unknown[]): string {
  const [name, wanted = ''] = choice.split(': ')
  const names = wanted.split(', ')
  const pairs = values.map((value, at) => `${names[at] ?? ''} ${value}`.trim())
  return withGreekSigns(`${name}: ${pairs.join(', ').replaceAll('*', '·')}.`)
}

export const step = (title: string, latex: string, why?: string): StepRecord => ({
  title,
  latex,
  ...(why && { why }),
})

/** Equalities below each other, for what is too wide for one line of a phone. */
export const rows = (...lines: string[]) =>
  lines.length > 1 ? `\\begin{aligned}&${lines.join('\\\\[4pt] &')}\\end{aligned}` : (lines[0] ?? '')

/** A number as plain text, and in a formula. */
export const numberText = (x: number, digits = 12) => writeNumber(x, digits).typed
export const numberLatex = (x: number, digits = 12) => writeNumber(x, digits).latex

/** a1 as a letter with its index. */
export const nameLatex = (name: string) => name.replace(/(\d+)$/, '_{$1}')

/** Engine text as a formula; what cannot be read stands as it is. */
export const latexOf = (text: string) => textToLatex(text) ?? text

/** A point or a vector, however its numbers were typed. */
export const tupleLatex = (items: readonly string[]) => `\\left(${items.map(latexOf).join(',\\ ')}\\right)`

/** A factor after another one: 2·3, but 2·(−3) and 2·(x + 1). */
export function factorLatex(latex: string): string {
  let depth = 0
  for (const sign of latex.match(/\\.|[-+{}]/g) ?? []) {
    if (sign === '{') depth++
    else if (sign === '}') depth--
    else if (depth === 0 && (sign === '-' || sign === '+')) return `\\left(${latex}\\right)`
  }
  return latex
}
