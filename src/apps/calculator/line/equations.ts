import type { namesShownIn } from '../../../domain/cas-commands/names-shown.ts'
import type { DefinedNames } from '../../../engines/text/defined-names.ts'
import { nameIn } from '../../../engines/tree/words.ts'

/** What the user has defined and the names that an equation shows, for a reader of the text that was made with them: it takes none apart. */
export const withNames = (own: DefinedNames, shown: ReturnType<typeof namesShownIn>): DefinedNames => [
  ...own,
  ...[...shown.values()].flatMap((one) => {
    const name = nameIn(one)
    return name ? [{ name: name.text, params: [] }] : []
  }),
]

/** The y of y = mx + n, and what it is to be. */
export function definedBy(equation: string): { name: string; formula: string } | undefined {
  const [, name, formula] = /^\s*([\p{L}_][\p{L}\w]*)\s*=(?!=)([^=]+)$/u.exec(equation) ?? []
  return name && formula ? { name, formula } : undefined
}

/** The letters of a formula that are no units, which stand behind a number: the h of A = bh/2, but not the km of d = 3 km. */
export const lettersApart = (formula: string): string[] =>
  formula.match(/(?<![\p{L}\w.]|\d *)(?:\p{L}|(?<!\) *)\p{L}+)(?![\p{L}\w])/gu) ?? []
