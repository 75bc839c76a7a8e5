/*
 * Recognises a tree that is a single counting call and reads its arguments into sets, whole
 * numbers or letters. The call is first split into trees, still unevaluated; each argument is then
 * read separately, with the user's variables put in as text before exact evaluation. Arguments
 * that are not whole are refused by throwing, while a failed evaluation comes back as a value that
 * carries its error.
 */
import { CombinatoricsError } from '../../../../engines/exact/counts.ts'
import { calculatorReading, evaluateExactly, findCountingCalls } from '../../../../engines/exact/evaluate.ts'
import { countOf } from '../../../../engines/text/cas-text.ts'
import { writeLatex } from '../../../../engines/text/write-latex.ts'
import { builtinFunctionNames } from '../../../../engines/tree/names.ts'
import { partsOf, type Tree, ungrouped } from '../../../../engines/tree/tree.ts'
import { writeText } from '../../../../engines/tree/write-text.ts'
import type { CountKind } from './definitions.ts'

/** A line that is one counting operation and nothing else. */
export interface CountLine {
  kind: CountKind
  args: Tree[]
  /** The repetitions of `PR`. */
  sup: Tree[]
  /** Written as a call: C(5, 2). */
  fn: boolean
  /** What the user may not have meant. */
  warn?: string
}

export type CountArgument =
  | { type: 'num'; value: bigint }
  /** Letters; `linear` is the same as engine text. */
  | { type: 'sym'; tex: string; linear: string }
  | { type: 'set'; items: [latex: string, text: string][] }
  | { type: 'bad'; error: CombinatoricsError }

export function readCountLine(tree: Tree): CountLine | null {
  const kind = countOf(tree) as CountKind | undefined
  if (!kind || tree.kind !== 'call') return null
  const { name, parts, isBare = false } = tree
  // For `PR` the first part is the subscript and the rest are the repetitions; the other kinds
  // keep their parts together.
  const [first, ...others] = parts
  return {
    kind: isBare && name === 'nCr' ? 'binom' : kind,
    args: kind === 'PR' ? [first!] : parts,
    sup: kind === 'PR' ? others : [],
    fn: !isBare,
    ...(name === 'P' && kind === 'V' && { warn: AS_VARIATIONS }),
  }
}

export const isSet = (tree: Tree) => tree.kind === 'bracket' && tree.open === '{'

/**
 * The listing of groupings uses this text as the identity of an element, so a change in how it is
 * written can change which elements count as repeated.
 */
export const latexOf = (tree: Tree): string =>
  writeLatex(tree, {
    separators: partsOf(tree).map(() => ','),
    open: new Set(),
    drawn: new Map(),
    isUpright: true,
  })

/** Reads an argument with the user's whole numbers in place of their names; `label` is how the refusals call it. */
export function readCountArgument(
  tree: Tree,
  scope: Readonly<Record<string, string>>,
  label: string,
): CountArgument {
  // Elements are kept as written, repeats included: no variable is replaced in them and nothing is
  // evaluated.
  if (isSet(tree))
    return { type: 'set', items: partsOf(tree).map((item) => [latexOf(item), writeText(item)]) }
  const text = writeText(ungrouped(tree))
  const subject = label.length > 1 ? label.charAt(0).toUpperCase() + label.slice(1) : label
  // Looks at the text before any evaluation, so 2.5*2 is refused although it comes to 5.
  if (/\.\d/.test(text)) {
    throw new CombinatoricsError(`${subject} tiene que ser un número entero (llegó ${text}).`)
  }
  const written = text.replace(NAME, (name) => {
    // Only own keys count, or a name such as constructor would find something inherited.
    const value = Object.hasOwn(scope, name) ? scope[name]! : undefined
    if (value === undefined) return name
    const whole = wholeNumber(value)
    // The parentheses keep a negative value whole: with n = -2, n^2 becomes (-2)^2 and not -2^2.
    if (whole !== null) return `(${whole})`
    throw new CombinatoricsError(
      `${label}: la variable ${name} vale ${value} y aquí hace falta un número entero.`,
    )
  })
  // In C(4,2) the C is no letter.
  const letters = findCountingCalls(written, READING).reduce(
    (rest, call) => rest.replace(call.text, '1'),
    written,
  )
  // One name that is no built-in function makes the argument symbolic. `tex` still shows the
  // user's names, while `linear` has the known values in place and loses the sign in products such
  // as 2*n.
  if (letters.match(NAME)?.some((name) => !builtinFunctionNames.has(name)))
    return { type: 'sym', tex: latexOf(tree), linear: written.replace(/(?<=\d)\*(?=[A-Za-z(])/g, '') }
  let value: { num: bigint; den: bigint }
  try {
    value = evaluateExactly(written, READING)
  } catch (error) {
    // Only errors of the calculation itself become a `bad` argument; others go on up.
    if (!(error instanceof CombinatoricsError)) throw error
    const reason = `No se pudo calcular ${label}: ${error.message}`
    return { type: 'bad', error: new CombinatoricsError(reason, error.code) }
  }
  const { num, den } = value
  // Relies on the fraction being in lowest terms, with 6/3 arriving as 2/1.
  if (den === 1n) return { type: 'num', value: num }
  throw new CombinatoricsError(`${subject} tiene que ser un número entero (vale ${num}/${den}).`)
}

const READING = calculatorReading()
/**
 * Being global, it serves `replace` and `match`, which start afresh; `test` or `exec` would carry
 * a position from one call to the next.
 */
const NAME = /[A-Za-z_]\w*/g

const AS_VARIATIONS = 'P(m, n) se interpretó como variaciones: V(m, n) = m!/(m−n)!.'

/**
 * Null covers both a fraction and a value that cannot be calculated. Names inside the value are
 * not looked up in turn.
 */
function wholeNumber(text: string): bigint | null {
  try {
    const { num, den } = evaluateExactly(text, READING)
    return den === 1n ? num : null
  } catch (error) {
    if (error instanceof CombinatoricsError) return null
    throw error
  }
}
