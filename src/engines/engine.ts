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
}

/** What an answer asks to have drawn beside it. */
export interface CasPlotSpec {
  curves: { expr: string; label: string; role: string; domain: [number | null, number | null] }[]
  points: { x: number; y: number; label: string; kind: 'open' | 'closed'; latex: string }[]
}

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
  [field: string]: unknown
}

export interface CasSuccess {
  ok: true
  /** The result as text that can be read back; a zero is "0". */
  text: string
  latex: string
  /** The decimal value; absent when there is none. */
  numeric?: string
  steps: StepRecord[]
  warnings: string[]
  /** The input as the engine understood it. */
  inputLatex?: string
  sections?: CasResultSection[]
  plot?: CasPlotSpec
  /** How the answer was found, in two or three words. */
  technique?: string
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
