import type { AngleUnit, CasRequest, CasResult, Failure, StepRecord } from '../../engines/engine.ts'
import type { Assignment } from '../../engines/numeric/engine.ts'
import type { Notation } from '../../engines/numeric/format.ts'

/** What the calculator keeps between sessions. */
export interface CalculatorState {
  /** Oldest first. */
  history: CalcHistoryEntry[]
  /** The user's definitions: `a` → value as engine text, `f(x,y)` → body. */
  vars: Record<string, string>
  /** The last answer as engine text. */
  ans: string | null
  /** The last answer with its unit ("3.2 m"), when it had one. */
  unitAns: string | null
  modes: CalcModes
}

export interface CalcModes {
  angle: AngleUnit
  mode: ResultMode
  notation: Notation
  /** Decimals in `fix`, significant digits otherwise. */
  digits: number
}

export type ResultMode = 'exact' | 'decimal'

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
  /** Waits for the algebra engine; such entries are not kept when the page closes. */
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
  assign?: Assignment
  steps?: StepRecord[]
  /** The line that stands for this result in the 2D graphing app, where its text does not. */
  plot?: string
  units?: UnitsDetails
  /** Only the start of the text is left: the whole was too long to be saved. */
  cut?: true
}

interface UnitsDetails {
  dimension: string
  formula: string
  si: string
  siLatex: string
  /** LaTeX that puts the quantity back into the input line. */
  reuse: string
}

/** An entry of the calculator's numbered menus: it opens further entries (`submenu`) or does something (`run`). */
export interface CalcMenuItem {
  label: string
  /** A short text at the right. */
  hint?: string
  /** Present on a choice among several: whether it is the current one. */
  checked?: boolean
  disabled?: boolean
  submenu?: () => CalcMenuItem[]
  run?: () => void
}

/** An operation of the Operaciones catalog: a template for the input line, or a form that computes. */
export type OperationSpec = {
  id: string
  /** Its place in the catalog of topics: category/subtopic/topic word. */
  item: string
  title: string
} & (
  | { insert: string; fields?: undefined }
  | {
      insert?: undefined
      fields: OperationField[]
      /**
       * `values` holds the engine text of each formula field and the choice of each list, `tex` the fields' LaTeX.
       * What is wrong with them is thrown, in a sentence for the user.
       */
      build(values: Record<string, string>, tex: Record<string, string>): OperationSubmission
    }
)

export type OperationField = { key: string; label: string } & (
  | { kind: 'math'; value: string }
  | { kind: 'select'; value?: string; options: { value: string; label: string }[] }
)

/** What a filled-in form asks the calculator to do. */
export type OperationSubmission =
  /** Writes a template into the input line. */
  | { kind: 'insert'; latex: string }
  /** Computes a line as if it had been typed. */
  | { kind: 'line'; latex: string; mode?: ResultMode }
  | ({ kind: 'cas'; mode?: ResultMode } & CasSubmission)
  | ({ kind: 'local'; mode?: ResultMode } & LocalSubmission)

/** Work for the algebra engine that fills one row of the history. */
export interface CasSubmission {
  /** The input as the history shows it, in LaTeX. */
  show: string
  /** The command behind it; read again after `exec`, which may have found a better one. */
  command: string
  /** The operation's own variables: the user's values of these names are not sent with its requests. */
  bound?: Iterable<string>
  exec(run: (request: CasRequest) => Promise<CasResult>): Promise<CasResult | LocalResult>
}

/** Work that is done at once. What `compute` throws or fails with is shown where the user typed. */
export interface LocalSubmission {
  show: string
  command: string
  compute(): LocalResult
}

export type LocalResult = LocalSuccess | Failure

export interface LocalSuccess {
  ok: true
  text: string
  latex: string
  /** The decimal value with all its digits: the calculator writes it in the user's format. */
  numeric?: string
  /** What `ans` becomes, at full precision; without it, the text. */
  store?: string
  approx?: boolean
  steps?: StepRecord[]
  warnings?: string[]
  plot?: string
  units?: UnitsDetails
  unitAns?: string
}
