import type { CasDefinition, CasSuccess } from '../engine.ts'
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

/**
 * An answer that is kept, as `ans` or under a name: the n that it brought, of + 2πn, is none that has or will get a value. A
 * transform is about its s.
 */
export const withOwnLetters = (text: string, { letters = '' }: Pick<CasSuccess, 'letters'>): string =>
  text.replace(/(?<!\w)[A-Za-z](?![\w(])/g, (name) =>
    letters.split(', ').includes(name) && !/[sxyzt]/.test(name) ? `${name}_1` : name,
  )
