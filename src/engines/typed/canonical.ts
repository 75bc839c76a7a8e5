import { takenByCommand } from '../text/command-bridge.ts'
import { readLine } from '../tree/grammar.ts'
import { functionAliases, greekNames, inverseTrigFunctionNames, trigFunctionNames } from '../tree/names.ts'
import type { Takes } from '../tree/token.ts'
import { callsAsWritten, writeText } from '../tree/write-text.ts'
import { readCalls } from './calls.ts'
import type { CommaRules } from './commas.ts'
import { joinDecimals, joinMinutes, nameTests, type Token, tokenize } from './tokens.ts'

/** What a grammar has of its own. */
export interface Dialect extends Pick<CommaRules, 'points' | 'rows' | 'line'> {
  /** Names that stay whole and win over the built-in ones: variables, units. */
  names?: Iterable<string> | ((word: string) => boolean)
  /** Functions of its own, with what they take; one of these names also wins over a built-in function. */
  functions?: Record<string, Takes>
}

/**
 * A typed text with one spelling for everything that has several: decimal points, commas between items only, one name for
 * each function, parentheses for every argument, minutes as fractions of a degree. `log` of one argument is `log10`, so any
 * reader may take the text. Products stay as they are written. Throws the sentence to show for what has two readings.
 */
export function canonicalText(text: string, dialect: Dialect = {}): string {
  const formula = plainFormula(text, dialect)
  if (formula !== undefined) return formula
  return typedTokens(text, dialect)
    .map(({ v, t, tight }) => (t === ',' ? ', ' : tight === false ? ` ${v.trim()}` : v.trim()))
    .join('')
    .replace(/([(,]) +/g, (_, sign) => (sign === ',' ? ', ' : sign))
    .trim()
}

/**
 * A formula without lists, relations and words of an app's own has the one reading of the tree; undefined for any other text,
 * whose grammar is still here.
 */
function plainFormula(text: string, { names, functions, points, rows }: Dialect): string | undefined {
  if (typeof names === 'function' || points === 'always' || rows || !isFormula(text)) return undefined
  try {
    return writeText(readLine(text, { names, functions }), callsAsWritten)
  } catch (error) {
    // Whether x² or 2x is meant, nobody can tell later either.
    if (/^¿x/.test((error as Error).message)) throw error
    return undefined
  }
}
const isFormula = (text: string) => FORMULA.test(text) && !OTHER.test(text)
const FORMULA = /^[\p{L}\d\s._|·×*÷/+−–\-^()√∛⁰¹²³⁴-⁹₀-₉⁻°!]+$/u
/** Differentials, and what looks like a quantity: dx, 5 km. */
const OTHER = /(?<!\p{L})d[a-z](?!\p{L})|\d \p{L}{2}(?!\p{L})/u

/** The same as tokens. `tight` is false for those that stood after a blank. */
function typedTokens(text: string, { names = [], functions = {}, ...rules }: Dialect = {}): Token[] {
  const own = typeof names === 'function' ? [] : [...names]
  const tests = nameTests({ vars: own, functions: Object.keys(functions) })
  if (typeof names === 'function') {
    const { vars, isFunc, isKnown } = tests
    tests.vars = { has: (word) => vars.has(word) || names(word) }
    tests.isFunc = (word) => isFunc(word) && !names(word)
    tests.isKnown = (word) => isKnown(word) || names(word)
  }
  const takesBare = (word: string) =>
    tests.isFunc(word) && !Object.hasOwn(functions, word) && BARE.has(functionAliases.get(word) ?? word)
  const words = tokenize(text, tests).flatMap((token) => {
    return token.t !== 'id' || tests.isKnown(token.v) ? [token] : splitAtFunctions(token)
  })
  const joined = joinDecimals(joinMinutes(words), {
    ...rules,
    isFunc: (word) => !tests.vars.has(word) && (word.length > 1 || tests.isFunc(word) || /[A-Z]/.test(word)),
    takes: (word) => functions[word] ?? takenByCommand(word),
  })
  return readCalls(joined, tests, takesBare).map((token, at, all) => {
    if (token.t !== 'id' || !tests.isFunc(token.v) || Object.hasOwn(functions, token.v)) return token
    const name = functionAliases.get(token.v) ?? token.v
    return {
      ...token,
      v: name === 'log' && all[at + 1]?.t === '(' && !hasSeveral(all, at + 1) ? 'log10' : name,
    }
  })
}

const words = (text: string) => text.split(' ')

/** Functions of one argument that are written without parentheses, and inside a run of letters: `2xsenx`. */
const BARE = new Set([
  ...trigFunctionNames,
  ...inverseTrigFunctionNames,
  ...words('sinh cosh tanh coth sech csch asinh acosh atanh acoth asech acsch'),
  ...words('sqrt cbrt exp ln log log10 log2'),
])

const longestFirst = (names: Iterable<string>) => [...names].sort((a, b) => b.length - a.length).join('|')
const spellings = [
  ...BARE,
  ...[...functionAliases].flatMap(([typed, name]) => (BARE.has(name) ? [typed] : [])),
]
const FUNCTION = new RegExp(`(${longestFirst(spellings.filter((name) => !/\d/.test(name)))})`)
/** One letter, or the name of a Greek one. */
const LETTER = new RegExp(
  `${longestFirst([...new Set(greekNames.values())].filter((name) => name.length > 3))}|pi|phi|tau|rho|mu|.`,
  'gu',
)

/** `xlnx` is x ln x. Between the functions only two letters fit: `exponencial` and `tangente` are words. */
function splitAtFunctions(token: Token): Token[] {
  const parts = token.v.split(FUNCTION)
  const isProduct = (part: string) =>
    (part.replace(/^\d+/, '').match(LETTER) ?? []).length <= 2 && !/\D\d|_/.test(part)
  if (parts.length === 1 || !parts.every((part, k) => k % 2 || isProduct(part))) return [token]
  return parts.flatMap((part) => {
    const [, digits = '', letters = ''] = /^(\d*)(.*)$/.exec(part)!
    return [
      ...(digits ? [{ t: 'num' as const, v: digits, tight: true }] : []),
      ...(letters ? [{ t: 'id' as const, v: letters, tight: digits !== '' }] : []),
    ]
  })
}

function hasSeveral(tokens: Token[], open: number): boolean {
  for (let at = open, depth = 0; at < tokens.length; at++) {
    const { t } = tokens[at]!
    if (t === '(' || t === '[') depth++
    else if ((t === ')' || t === ']') && --depth === 0) return false
    else if (t === ',' && depth === 1) return true
  }
  return false
}
