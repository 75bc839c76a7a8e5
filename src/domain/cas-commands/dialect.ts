import type { CasDefinition } from '../../engines/engine.ts'
import { CAS_FUNCTIONS } from '../../engines/text/cas-text.ts'
import { sequenceIn } from '../../engines/text/sequences.ts'
import type { Dialect } from '../../engines/tree/grammar.ts'
import { casCommandNames } from './catalog.ts'

/** What a line of the notebook may name: the commands, what the engine knows, and what the user has defined. */
export function casDialect(definitions: readonly CasDefinition[] = [], line = ''): Dialect {
  const sequence = sequenceIn(line)?.name
  const functions = definitions.filter(({ params }) => params.length)
  return {
    hasRows: true,
    names: [...DIFFERENTIALS, ...definitions.filter(({ params }) => !params.length).map(({ name }) => name)],
    functions: {
      ...COMMANDS,
      ...CAS_FUNCTIONS,
      ...(sequence && { [sequence]: 'one' as const }),
      ...Object.fromEntries(functions.map(({ name, params }) => [name, [params.length]])),
    },
  }
}

const DIFFERENTIALS = [...'xyztuvwrs'].map((letter) => `d${letter}`)
const COMMANDS = Object.fromEntries(casCommandNames.map((name) => [name, 'list' as const]))
