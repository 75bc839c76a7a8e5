import type { Value } from './values.ts'

/** What a scope asks of the run that it belongs to. */
export interface RunServices {
  /** Another saved program: its function, or its value. */
  libraryValue(name: string): Value | undefined
  /** Runs a call of a one-line function as a step of the run, within its limits. */
  guardCall(code: (scope: Scope) => Value, scope: Scope): Value
}

/** The variables of one call. Reading falls back to the enclosing call and then to the library; writing never does. */
export class Scope {
  readonly own = new Map<string, Value>()
  /** By variable, the list that only it holds: that one may be changed in place. */
  readonly owned = new Map<string, Value[]>()

  constructor(
    readonly run: RunServices,
    private readonly parent: Scope | null = null,
  ) {}

  get(name: string): Value | undefined {
    return this.own.get(name) ?? this.parent?.get(name)
  }
}

/** For a formula that stands outside any run. */
export const emptyScope = () =>
  new Scope({ libraryValue: () => undefined, guardCall: (code, scope) => code(scope) })
