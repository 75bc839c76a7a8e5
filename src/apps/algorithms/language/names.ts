import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { blockedFunctionNames, builtinFunctionNames } from '../../../engines/tree/names.ts'
import { fail } from './errors.ts'

/** The names that a program gives: they are never split into letters nor read as units. */
export interface KnownNames {
  vars: readonly string[]
  functions: readonly string[]
  /** Whether the program has units: then h := 20 m is a length, also with a mass m. */
  measures?: boolean
  /** The variables that are measured in a unit of the same name, as in V := 12 V: then V + 3 V is 15 V. */
  ownUnits?: readonly string[]
}

export const NO_NAMES: KnownNames = { vars: [], functions: [] }

export const LETTER = 'A-Za-z_À-ÖØ-öø-ɏͰ-Ͽ'
/** The pattern of a name, to build others from. */
export const NAME = `[${LETTER}][${LETTER}\\d′]*`

const wholeName = new RegExp(`^${NAME}$`)
export const isName = (text: string) => wholeName.test(text)

export const WORD_OPERATORS: ReadonlySet<string> = new Set(['mod', 'and', 'or', 'xor', 'not'])

/** The functions that algorithms have besides the calculator's. */
export const OWN_FUNCTIONS = [
  'complex',
  'cardinal',
  'longitud',
  'length',
  'filas',
  'rows',
  'columnas',
  'cols',
  'texto',
]

const keptWords = new Set(
  'pi π Infinity true false verdadero falso cardinal end in to null undefined NaN'.split(' '),
)

/** Whether the language keeps a name for itself. The letters e and i are free: programs count with them. */
export const isReservedName = (name: string) =>
  keptWords.has(name) ||
  WORD_OPERATORS.has(name) ||
  builtinFunctionNames.has(name) ||
  blockedFunctionNames.has(name) ||
  /^(?:tv[A-Z]|TV[A-Z]{2})/.test(name)

export function checkVariableName(name: string): void {
  if (isReservedName(name)) fail(`«${name}» es un nombre reservado: elige otro nombre para tu variable.`)
}

export function checkParameterName(name: string): void {
  if (!isName(name)) fail(`«${name}» no sirve como parámetro: letras, cifras y _, sin empezar por cifra.`)
}

export const withVariables = (names: KnownNames, more: readonly string[]): KnownNames => ({
  ...names,
  vars: [...names.vars, ...more],
  functions: names.functions.filter((name) => !more.includes(name)),
})

/** The known name that a misspelt one was probably meant to be. Neither case nor accents count. */
export function nearestName(name: string, known: Iterable<string>): string | undefined {
  if (name.length < 3) return undefined
  const written = normalizeSearchText(name)
  return [...known].find((other) => other.length > 2 && isOneSlip(written, normalizeSearchText(other)))
}

/** Whether a letter is missing, added or changed, or two have changed places. */
function isOneSlip(a: string, b: string): boolean {
  const shorter = Math.min(a.length, b.length)
  let start = 0
  while (start < shorter && a[start] === b[start]) start++
  let end = 0
  while (end < shorter - start && a.at(-1 - end) === b.at(-1 - end)) end++
  const [x, y] = [a.slice(start, a.length - end), b.slice(start, b.length - end)]
  return Math.max(x.length, y.length) < 2 || (x.length === 2 && x === `${y[1]}${y[0]}`)
}
