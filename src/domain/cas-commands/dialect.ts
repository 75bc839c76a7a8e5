import { CAS_FUNCTIONS } from '../../engines/text/cas-text.ts'
import { type DefinedNames, functionGiven, ownNames } from '../../engines/text/defined-names.ts'
import { sequenceIn } from '../../engines/text/sequences.ts'
import type { Dialect } from '../../engines/tree/grammar.ts'
import { greekNames } from '../../engines/tree/names.ts'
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
    shown: shownIn(line, definitions),
    functions: {
      ...functionsIn(line),
      ...(sequence && { [sequence]: 'one' as const }),
      ...functions,
      ...(given && { [given.name]: 'list' as const }),
    },
  }
}

/**
 * In an equation γ(x + 1) and β(Rm − Rf) are products, while γ(5), ζ(s) and β(a, b) are values of functions. So is Ci(2), but not beside i.
 * The D of D(x²) = 2x derives, and that of M = D(a − b) is a letter.
 */
function functionsIn(line: string) {
  if (!/(?<!:)=/.test(line)) return FUNCTIONS
  const factors = [...withPlainBrackets(line).matchAll(CALLED)]
    .filter(([, name, inside = '']) => (name === 'D' ? !/[xt]/.test(inside) : /[^(][-+−]/.test(inside)))
    .map(([, name = '']) => greekNames.get(name) ?? name)
  return Object.fromEntries(
    Object.entries(FUNCTIONS).filter(
      ([name]) => !factors.includes(name) && !(/^[A-Z]i$/.test(name) && HAS_RATE.test(line)),
    ),
  )
}
const withPlainBrackets = (line: string) => line.replace(/\\(?:left|right)|[\\ ]/g, '')
const CALLED = /(beta|gamma|zeta|[βγζ]|(?<![A-Za-z])D)\(((?:[^(),]|\([^()]*\))+)\)/g
/** The i of interest, also in 1 + it */
const HAS_RATE = /(?<![A-Za-z\\])i[nt]?(?![A-Za-z])/

function shownIn(line: string, own: DefinedNames) {
  const shown = new Map(namesShownIn(line, own))
  if (SAID_IF.test(line)) shown.delete('si')
  return shown
}

/** límite de 1/n si n tiende a infinito. But in «despejar si de 1/f = 1/so + 1/si» it is a distance. */
const SAID_IF = /^(?!.*despej\p{L}+(?: |\\,)si(?: |\\,)).*(?: |\\,)si(?: |\\,)/u

/** Beside x1, x2 is another one, and no power: (y2-y1)/(x2-x1). */
const termsIn = (line: string): string[] => {
  const terms = line.match(/(?<![A-Za-z])[a-z]\d+/g) ?? []
  return terms.filter(
    (term) => !/^.[01]$/.test(term) && terms.some((other) => /^.[01]$/.test(other) && other[0] === term[0]),
  )
}

const DIFFERENTIALS = [...'xyztuvwrs'].map((letter) => `d${letter}`)
/** Kp = PNH3²/(PN2·PH2³), mH2O = 18nH2O */
function gasesIn(line: string): string[] {
  const names = line.match(GAS) ?? []
  return new Set(names).size > 1 ? names : []
}
const GAS =
  /(?<![A-Za-z])[Ppncm](?:H2O|CO2?|CH4|NH3|N2O4|NO2?|SO[23]|H2S?|HI|HCl|PCl[35]|[NOIF]2|Cl2|Br2)(?![A-Za-z\d])/g

/** The dy of cx + dy = f is a product: a differential stands beside ∫, in dy/dx or in an equation with another one. */
const hasDifferentials = (line: string) =>
  /∫|\bint|integr|primitiv|\/ ?d|frac\{ ?d/i.test(line) ||
  (line.includes('=')
    ? new Set(line.match(/d[xyztuvwrs](?!\p{L})/gu)).size > 1
    : !/^\W*(?:factor|simplif|desarr|expan|deriv|diff)|[<>≤≥]/i.test(line))
const FUNCTIONS = {
  ...Object.fromEntries(casCommandNames.map((name) => [name, 'list' as const])),
  ...CAS_FUNCTIONS,
}
