import { CAS_FUNCTIONS } from '../../engines/text/cas-text.ts'
import { type DefinedNames, ownNames } from '../../engines/text/defined-names.ts'
import { sequenceIn } from '../../engines/text/sequences.ts'
import type { Dialect } from '../../engines/tree/grammar.ts'
import { casCommandNames } from './catalog.ts'
import { namesShownIn } from './names-shown.ts'

/** What a line of the notebook may name: the commands, what the engine knows, and what the user has defined. */
export function casDialect(definitions: DefinedNames = [], line = ''): Dialect {
  const sequence = sequenceIn(line)?.name
  const { names, functions } = ownNames(definitions)
  return {
    hasRows: true,
    hasDerivatives: true,
    names: [...DIFFERENTIALS, ...names, ...termsIn(line), ...(SAID_IF.test(line) ? ['si'] : [])],
    shown: namesShownIn(line),
    functions: {
      ...COMMANDS,
      ...CAS_FUNCTIONS,
      ...(sequence && { [sequence]: 'one' as const }),
      ...functions,
    },
  }
}

/** límite de 1/n si n tiende a infinito */
const SAID_IF = /(?: |\\,)si(?: |\\,)/

/** Beside x1, x2 is another one, and no power: (y2-y1)/(x2-x1). */
const termsIn = (line: string): string[] => {
  const terms = line.match(/(?<![A-Za-z])[a-z]\d+(?!\w)/g) ?? []
  return terms.filter(([letter]) => terms.some((term) => term === `${letter}0` || term === `${letter}1`))
}

const DIFFERENTIALS = [...'xyztuvwrs'].map((letter) => `d${letter}`)
const COMMANDS = Object.fromEntries(casCommandNames.map((name) => [name, 'list' as const]))
