import { casCommandWords, operationOf } from '../../engines/text/command-bridge.ts'
import { ALGEBRA, EQUATIONS, RADICAL_COMMANDS } from './algebra.ts'
import { CALCULUS, COMPLEX, FUNCTIONS, TRANSFORMS } from './calculus.ts'
import { COMBINATORICS, INTEGERS } from './discrete.ts'
import { MATRICES } from './matrices.ts'
import type { CasCommandSection, CasCommandSpec } from './spec.ts'

/** The catalog of commands, in the order of the menu. */
export const COMMAND_SECTIONS: readonly CasCommandSection[] = [
  ALGEBRA,
  EQUATIONS,
  CALCULUS,
  FUNCTIONS,
  MATRICES,
  COMBINATORICS,
  INTEGERS,
  TRANSFORMS,
  COMPLEX,
]

/** Every command once, as names and requests are looked up. */
export const COMMANDS: readonly CasCommandSpec[] = [
  ...new Set([...RADICAL_COMMANDS, ...COMMAND_SECTIONS.flatMap(({ commands }) => commands)]),
]

export const casCommandNames: readonly string[] = Object.freeze(COMMANDS.map(({ name }) => name))

/** The other words that start the same command, as `diff` and `derivada` do for `derivar`. */
export function otherNames({ name, op, fixed = {} }: CasCommandSpec): string[] {
  return casCommandWords.filter((word) => {
    const known = word !== name && operationOf(word)
    return (
      known && known.op === op && ['kind', 'sub', 'domain'].every((field) => known[field] === fixed[field])
    )
  })
}
