import type { AngleUnit } from '../../../engines/engine.ts'
import type { KnownNames } from '../language/names.ts'
import { type Need, SUPPORT_FUNCTIONS } from './support.ts'

/** How tightly a piece of Python holds together, loosest first. */
export const Level = {
  choice: 0,
  or: 1,
  and: 2,
  not: 3,
  comparison: 4,
  sets: 5,
  sum: 6,
  product: 7,
  sign: 8,
  power: 9,
  atom: 10,
}

/** Roughly what a value is; `?` when that is not known. */
export type Kind = 'int' | 'num' | 'complex' | 'bool' | 'text' | 'list' | 'matrix' | 'set' | 'dict' | '?'

/** A Python expression. */
export interface Fragment {
  text: string
  level: number
  kind: Kind
}

/** What translating a formula needs to know of its program, and where it reports. */
export interface Translation {
  angle: AngleUnit
  names: KnownNames
  /** The program works with imaginary numbers: the root of a negative one is part of it. */
  isComplex: boolean
  use(need: Need): void
  note(text: string): void
  /** A name that the program or the library gives a value; null for any other. */
  variable(name: string): Fragment | null
  /** The kind of what a function made of blocks gives; null for any other function. */
  resultOf(name: string, args?: Fragment[]): Kind | null
  /** The ** parameter, from which names that nobody gives are read. */
  dictionary: string | null
}

export const fragment = (text: string, kind: Kind = '?', level = Level.atom): Fragment => ({
  text,
  level,
  kind,
})

/** Its text for a place that needs that level. */
export const atLevel = ({ text, level }: Fragment, needed: number) => (level < needed ? `(${text})` : text)

export const binary = (a: Fragment, sign: string, b: Fragment, level: number, kind: Kind) =>
  fragment(
    `${atLevel(a, level === Level.comparison ? level + 1 : level)} ${sign} ${atLevel(b, level + 1)}`,
    kind,
    level,
  )

export const called = (name: string, args: Fragment[], kind: Kind = '?') =>
  fragment(`${name}(${args.map((arg) => arg.text).join(', ')})`, kind)

/** For where Python takes only integers: it does not see one in 6 / 2. */
export const whole = (x: Fragment) => (x.kind === 'num' ? called('round', [x], 'int') : x)

export const isList = ({ kind }: Fragment) => kind === 'list' || kind === 'matrix'

/** A call of one of the functions that a script carries with it. */
export function supported(
  context: Translation,
  name: keyof typeof SUPPORT_FUNCTIONS,
  args: Fragment[],
  kind: Kind,
): Fragment {
  context.use(name)
  return called(name, args, kind)
}

export function numberFragment(value: number): Fragment {
  if (!Number.isFinite(value)) return fragment("float('inf')", 'num')
  return fragment(
    String(value),
    Number.isSafeInteger(value) ? 'int' : 'num',
    value < 0 ? Level.sign : Level.atom,
  )
}

export const stringLiteral = (text: string) => JSON.stringify(text)

export function mergeKinds(a: Kind, b: Kind): Kind {
  if (a === '?' || b === '?') return a === '?' ? b : a
  const widening: Kind[][] = [
    ['int', 'num', 'complex'],
    ['list', 'matrix'],
  ]
  return (
    widening
      .find((kinds) => kinds.includes(a) && kinds.includes(b))
      ?.findLast((kind) => kind === a || kind === b) ?? a
  )
}

export const KEYWORDS: ReadonlySet<string> = new Set(
  (
    'False None True and as assert async await break class continue def del elif else except finally for from global ' +
    'if import in is lambda nonlocal not or pass raise return try while with yield'
  ).split(' '),
)

/** Python's own names that a script may use. */
export const BUILT_INS: ReadonlySet<string> = new Set(
  'abs bool complex enumerate float int len list max min print range round set sorted str sum zip isinstance math cmath operator random statistics copy np unicodedata'.split(
    ' ',
  ),
)

/** A name of an algorithm as a Python name that hides nothing the script needs. */
export function pythonName(name: string): string {
  const isTaken =
    KEYWORDS.has(name) ||
    BUILT_INS.has(name) ||
    Object.hasOwn(SUPPORT_FUNCTIONS, name) ||
    name === 'primera_vuelta' ||
    name === '_'
  return isTaken ? `${name}_` : name.replaceAll('′', '_prima')
}
