import { CAS_FUNCTIONS } from '../../engines/text/cas-text.ts'
import { type DefinedNames, ownNames } from '../../engines/text/defined-names.ts'
import { sequenceIn } from '../../engines/text/sequences.ts'
import type { Dialect } from '../../engines/tree/grammar.ts'
import { casCommandNames } from './catalog.ts'

/** What a line of the notebook may name: the commands, what the engine knows, and what the user has defined. */
export function casDialect(definitions: DefinedNames = [], line = ''): Dialect {
  const sequence = sequenceIn(line)?.name
  const { names, functions } = ownNames(definitions)
  return {
    hasRows: true,
    names: [...DIFFERENTIALS, ...names, ...termsIn(line)],
    functions: {
      ...COMMANDS,
      ...CAS_FUNCTIONS,
      ...(sequence && { [sequence]: 'one' as const }),
      ...functions,
    },
  }
}

/** The a1 of a progression, also where a has a value. */
const termsIn = (line: string): string[] =>
  /(?<![A-Za-z])prog(?:arit|geom)/.test(line) ? (line.match(/(?<![A-Za-z])a\d+/g) ?? []) : []

const DIFFERENTIALS = [...'xyztuvwrs'].map((letter) => `d${letter}`)
const COMMANDS = Object.fromEntries(casCommandNames.map((name) => [name, 'list' as const]))
