/** One worked step of a derivation; `why` is its reason, shown under "¿Por qué?". */
export interface StepRecord {
  title: string
  latex: string
  why?: string
}

/** A titled group of steps, for example one for each join of a piecewise function. */
export interface CasResultSection {
  title: string
  steps: StepRecord[]
  table?: CasSignTable
}

/** The sign of a function, interval by interval, and what follows from it. */
export interface CasSignTable {
  /** The function's name: `f'`, `f''`, `v`. */
  fn: string
  /** The heading of the last row, when it is neither that of f′ nor that of f″. */
  meaning?: string
  /** `interval` is LaTeX; `test` is the point that was tried. */
  rows: { interval: string; test: number | null; sign: string; behavior: string }[]
}

/** What an answer asks to have drawn beside it. Formulas are written as the engine writes them: `log` is natural. */
export interface CasPlotSpec {
  /** In x. A null end of `domain` is unbounded. */
  curves?: { expr: string; label?: string; role?: CurveRole; domain?: [number | null, number | null] }[]
  /** In t. */
  params?: { x: string; y: string; t?: [number, number]; label?: string; role?: CurveRole }[]
  /** F(x, y), for the curve F = 0. */
  implicit?: string
  points?: { x: number; y: number; label?: string; kind?: PointKind; latex?: string }[]
  /** y = m·x + b. */
  lines?: { m: number; b: number; domain?: [number, number]; role?: CurveRole; label?: string }[]
  asymptotes?: ({ kind: 'v'; x: number } | { kind: 'h'; y: number } | { kind: 'o'; m: number; b: number })[]
  vlines?: { x: number }[]
  /** The region between one of the curves and `lower`, or the x axis. */
  shade?: { expr: string; a?: number; b?: number; lower?: string }
  xrange?: [number, number]
  /** The view includes at least this. */
  yrange?: [number, number]
  /** The view does not follow the curves beyond this. */
  ylimits?: [number, number]
  /** One scale for both axes, so that circles are round and right angles right. */
  equal?: boolean
}

/** The function, its derivatives, a second function, lines that touch or cut it, and a dashed aid. */
export type CurveRole = 'f' | 'd1' | 'd2' | 'g' | 'tan' | 'normal' | 'sec' | 'aux'

/** `hole` and `open` are points that the curve lacks; `c` is the point that a theorem promises. */
export type PointKind =
  ('max' | 'min' | 'absmax' | 'absmin' | 'infl' | 'root' | 'yint') | ('c' | 'pt' | 'closed' | 'hole' | 'open')

/** A name that the user has defined; `params` is empty for a variable. */
export interface CasDefinition {
  name: string
  params: string[]
  body: string
}

export type AngleUnit = 'rad' | 'deg' | 'grad'

/** A request to the algebra engine: an operation id and the fields that this operation reads. */
export interface CasRequest {
  op: string
  expr?: string
  var?: string
  order?: number
  lower?: string
  upper?: string
  point?: string | string[]
  dir?: '+' | '-' | '+-'
  ics?: string
  kind?: string
  sub?: string
  domain?: 'complex'
  defs?: CasDefinition[]
  /** Absent for radians. */
  angle?: 'deg' | 'grad'
  mode?: 'exact' | 'decimal'
  /** Asks only for the letter that the request is about; several formulas may stand between commas. */
  asksVariable?: true
  [field: string]: unknown
}

export interface CasSuccess {
  ok: true
  /** The result as text that can be read back; a zero is "0". */
  text: string
  latex: string
  /** The same text with all the digits that were computed, where it shows fewer: what goes on with the answer takes these. */
  precise?: string
  /** All the cases of an answer whose `text` is only the first: what a longer line goes on with. */
  whole?: string
  /** The text is a decimal that stands in for a closed form. */
  inexact?: boolean
  /** The decimal value; absent when there is none. */
  numeric?: string
  steps: StepRecord[]
  warnings: string[]
  /** The input as the engine understood it. */
  inputLatex?: string
  sections?: CasResultSection[]
  plot?: CasPlotSpec
  /** What its angles are in, where whoever reads it has to know: π·cos x/180 is right for degrees only. */
  angle?: AngleUnit
  /** Letters of the text that the answer has brought, as the n of + 2πn: whatever goes on from it sends them along. */
  letters?: string
  /** How the answer was found, in two or three words; a list when it took several methods. */
  technique?: string | string[]
  [field: string]: unknown
}

export interface Failure {
  ok: false
  /** A Spanish sentence, ready to be shown. */
  error: string
}

export interface CasFailure extends Failure {
  steps: []
  warnings: string[]
  cancelled?: true
  timeout?: true
}

/** What the algebra engine answers; it never rejects. */
export type CasResult = CasSuccess | CasFailure

/** The interface that every engine offers. What an engine does not override answers that it is unsupported. */
export class EngineBase {
  readonly id: string = 'abstract'

  /** Resolves when the engine can be used; a rejection is the only way to say that it cannot start. */
  async init(): Promise<void> {}

  evaluate(_expr: string, _options?: object): Promise<{ ok: boolean }> {
    return this.unsupported('evaluate')
  }
  simplify(_expr: string): Promise<{ ok: boolean }> {
    return this.unsupported('simplify')
  }
  expand(_expr: string): Promise<{ ok: boolean }> {
    return this.unsupported('expand')
  }
  factor(_expr: string): Promise<{ ok: boolean }> {
    return this.unsupported('factor')
  }
  solve(_expr: string, _variable?: string): Promise<{ ok: boolean }> {
    return this.unsupported('solve')
  }
  diff(_expr: string, _variable?: string, _order?: number): Promise<{ ok: boolean }> {
    return this.unsupported('diff')
  }
  integrate(_expr: string, _variable?: string, _lower?: string, _upper?: string): Promise<{ ok: boolean }> {
    return this.unsupported('integrate')
  }
  limit(
    _expr: string,
    _variable?: string,
    _point?: string,
    _dir?: CasRequest['dir'],
  ): Promise<{ ok: boolean }> {
    return this.unsupported('limit')
  }
  series(_expr: string, _variable?: string, _point?: string, _order?: number): Promise<{ ok: boolean }> {
    return this.unsupported('series')
  }
  dsolve(_expr: string, _ics?: string): Promise<{ ok: boolean }> {
    return this.unsupported('dsolve')
  }
  transform(_kind: string, _expr: string, _variable?: string): Promise<{ ok: boolean }> {
    return this.unsupported('transform')
  }
  compile(_expr: string, _variables?: string[]): Promise<{ ok: boolean }> {
    return this.unsupported('compile')
  }

  private async unsupported(operation: string): Promise<Failure> {
    return { ok: false, error: `El motor "${this.id}" no soporta la operación "${operation}".` }
  }
}
