import { CAS_FUNCTIONS } from '../../engines/text/cas-text.ts'
import { type DefinedNames, functionGiven, ownNames } from '../../engines/text/defined-names.ts'
import { sequenceIn } from '../../engines/text/sequences.ts'
import type { Dialect } from '../../engines/tree/grammar.ts'
import { casCommandNames } from './catalog.ts'
import { namesShownIn } from './names-shown.ts'

/** What a line of the notebook may name: the commands, what the engine knows, and what the user has defined. */
export function casDialect(definitions: DefinedNames = [], line = ''): Dialect {
  const sequence = sequenceIn(line)?.name
  const given = functionGiven(line)
  const { names, functions } = ownNames(definitions)
  return {
    hasRows: true,
    hasDerivatives: true,
    names: [
      ...(hasDifferentials(line) ? DIFFERENTIALS : []),
      ...names,
      ...termsIn(line),
      ...gasesIn(line),
      ...(SAID_IF.test(line) ? ['si'] : []),
    ],
    shown: namesShownIn(line),
    functions: {
      ...COMMANDS,
      ...CAS_FUNCTIONS,
      ...(sequence && { [sequence]: 'one' as const }),
      ...functions,
      ...(given && { [given.name]: 'list' as const }),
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
/** Kp = PNH3²/(PN2·PH2³) */
function gasesIn(line: string): string[] {
  const names = line.match(GAS) ?? []
  return new Set(names).size > 1 ? names : []
}
const GAS =
  /(?<![A-Za-z])[Ppnc](?:H2O|CO2?|CH4|NH3|N2O4|NO2?|SO[23]|H2S?|HI|HCl|PCl[35]|[NOIF]2|Cl2|Br2)(?![A-Za-z\d])/g

/** The dy of cx + dy = f is a product: a differential stands beside ∫, in dy/dx or in an equation with another one. */
const hasDifferentials = (line: string) =>
  /∫|\bint|integr|primitiv|\/ ?d|frac\{ ?d/i.test(line) ||
  (line.includes('=')
    ? new Set(line.match(/d[xyztuvwrs](?!\p{L})/gu)).size > 1
    : !/^\W*(?:factor|simplif|desarr|expan)/i.test(line))
const COMMANDS = Object.fromEntries(casCommandNames.map((name) => [name, 'list' as const]))
