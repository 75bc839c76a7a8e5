import type { CasDefinition } from '../engine.ts'
import type { Takes } from '../tree/token.ts'

/** What the user has defined: so pib is no π·b, and C_1 no count. `params` is empty for a variable. */
export type DefinedNames = readonly Pick<CasDefinition, 'name' | 'params'>[]

/** The same for a reader of lines: f(2,5) has one value where f takes one. */
export function ownNames(defined: DefinedNames) {
  const functions = defined.filter(({ params }) => params.length)
  return {
    names: defined.filter(({ params }) => !params.length).map(({ name }) => name),
    functions: Object.fromEntries(
      functions.map(({ name, params }): [string, Takes] => [name, [params.length]]),
    ),
  }
}
