import type { AngleUnit, StepRecord } from '../../../engines/engine.ts'
import type { Assignment } from '../../../engines/numeric/engine.ts'
import { doubtfulAngle } from '../../../engines/text/degree-signs.ts'
import { numeralsRead, percentagesTaken } from '../../../engines/typed/readings.ts'
import { namesOf } from '../line/scope.ts'
import type { ResultMode } from '../modes.ts'

export interface CalcHistoryEntry {
  id: string
  /** The input as it is shown. */
  latex: string
  /** What was computed: engine text, units text, or the command of an algebra request or an operation. */
  linear: string
  /** The mode that the entry was computed in. */
  mode: ResultMode
  /** Absent for a line that the numeric engine computed. */
  kind?: 'cas' | 'op' | 'units'
  /** The angle unit that the entry was computed in. */
  angle: AngleUnit
  /** Waits for the algebra engine. One that was asked by another page has a warning that says so. */
  pending?: true
  /** Raised whenever `result` is replaced: the history draws the row again. */
  rev: number
  /** What the user's names (and `ans`) stood for when the line was computed: showing it in another way keeps them. */
  used?: Record<string, string>
  result: CalcEntryResult
}

export interface CalcEntryResult {
  text: string
  latex: string
  /** The decimal value for the "≈" line; empty when there is none. */
  numeric: string
  /** What `ans` becomes; absent when it is the text. */
  store?: string
  /** The shown result is itself an approximation. */
  approx: boolean
  warnings: string[]
  /** What the angles of a symbolic answer are in, where that has to be said. */
  angle?: AngleUnit
  assign?: Assignment
  steps?: StepRecord[]
  /** The line that stands for this result in the 2D graphing app, where its text does not. */
  plot?: string
  units?: UnitsDetails
  /** Only the start of the text is left: the whole was too long to be saved. */
  cut?: true
}

export const definesFunction = ({ assign }: CalcEntryResult): boolean => Boolean(assign?.key.includes('('))

/** The user's names that stand in the line, whatever has become of them since. */
export const namesInLine = ({ used, result: { assign } }: Pick<CalcHistoryEntry, 'used' | 'result'>) =>
  namesOf({ ...used, ...(assign && { [assign.key]: assign.value }) })

/** What is said beside the result. */
export const remarksOn = ({ kind, latex, linear, angle, ...entry }: CalcHistoryEntry): string[] => [
  ...entry.result.warnings,
  ...percentagesTaken(latex, namesInLine(entry)),
  ...(kind ? [] : doubtfulAngle(linear, angle)),
  // The form of an operation has told already.
  ...(kind === 'op' ? [] : numeralsRead(latex, namesInLine(entry))),
]

export interface UnitsDetails {
  dimension: string
  formula: string
  si: string
  siLatex: string
  /** LaTeX that puts the quantity back into the input line. */
  reuse: string
}

/** What an empty history proposes. */
export const LINES_TO_TRY = ['2sin(30)', 'e^(iπ)', '171!', 'f(x) := x²+1', '5∠90']
