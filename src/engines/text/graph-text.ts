import {
  builtinConstantNames,
  greekNames,
  inverseTrigFunctionNames,
  trigFunctionNames,
} from '../tree/names.ts'
import type { Token } from '../tree/token.ts'
import { canonicalText, type Dialect } from '../typed/canonical.ts'
import { calculusElsewhere } from './wording.ts'

/** The spelling of graph lines: what a person types becomes a text with one name for each function and letter. */

const words = (text: string) => text.split(' ')

/** Functions of one argument: they may go without parentheses, and inside a run of letters (`xsenx`). */
export const unaryGraphFunctions: ReadonlySet<string> = new Set([
  ...trigFunctionNames,
  ...inverseTrigFunctionNames,
  ...words('sinh cosh tanh coth sech csch asinh acosh atanh sqrt cbrt exp ln log10 log2'),
  ...words('abs sign floor ceil fix erf factorial'),
])

export const graphFunctionNames: ReadonlySet<string> = new Set([
  ...unaryGraphFunctions,
  ...words('log round nthRoot atan2 hypot max min mod gcd lcm nCr nPr'),
])

/** Never parameters. */
export const graphConstantNames: ReadonlySet<string> = builtinConstantNames

/**
 * One spelling for signs, commas and function names, and parentheses for every call. The result names every logarithm, so it
 * may pass here again, and any reader may take it.
 */
export function normalizeGraphText(text: unknown): string {
  const spelled = String(text ?? '')
    .replace(/\[([^[\],:]*)\]/g, '($1)')
    .replace(/[₀-₉]+/g, (index) => `_${index.normalize('NFKC')}`)
    .replace(/log_(\d+)(?=\p{L})/gu, '$& ')
    // Spelled out or as a capital, and called, it is the function; γ(x + 1) stays a product.
    .replace(/(?<=(?<![\p{L}_])[xyt]?)(?:[Gg]amma|Γ)\s*\(/gu, ' factorial(-1+')
  // y = e^kx: what follows the sign may be a formula by itself.
  const [, head = '', body = spelled] = /^([^=<>]*=)([^=<>]+)$/.exec(spelled) ?? []
  return (
    (head && canonicalText(`${head}0`, GRAPH_LINES).slice(0, -1)) +
    canonicalText(readRangeComma(body), GRAPH_LINES)
  )
}

/** A comma before a range, as in `x^2,0<x<1`, separates also between digits. */
export const readRangeComma = (text: string): string => text.replace(BEFORE_RANGE, '$1; ')

/** Writes runs of letters as products (`xy`, `a(x+1)`) and adds every free name to `names`. */
export function expandImplicitProducts(text: string, names: Set<string>): string {
  let unknown: string | undefined
  const expanded = text.replace(TOKEN, (token, at: number) => {
    if (!isName(token) || graphFunctionNames.has(token) || STAYS.test(token)) return token
    if (token === 'ans') throw new Error(NO_ANS)
    const called = isCalled(text, at + token.length)
    const pieces = /[\d_]/.test(token) ? [token] : symbolsOf(token)
    if (called && (pieces.length > 1 || /[\d_]/.test(token))) unknown = token
    for (const piece of pieces) if (!graphConstantNames.has(piece)) names.add(piece)
    return pieces.join('*') + (called ? '*' : '')
  })
  if (unknown) throw new Error(calculusElsewhere(unknown) ?? `Función desconocida: «${unknown}»`)
  return expanded
}

/** Writes `value` wherever the name stands in a text whose products are expanded. */
export function substituteName(text: string, name: string, value: string): string {
  return text.replace(TOKEN, (token) => (token === name ? `(${value})` : token))
}

const NO_ANS =
  '«ans» es la última respuesta de la Calculadora: la tecla ans de este teclado escribe aquí su valor.'

const BEFORE_RANGE =
  /^((?:(?!,\s)[^<>≤≥;])*\p{L}(?:(?!,\s)[^<>≤≥;])*),(?=\d[^,<>≤≥]*(?:<=?|≤|>=?|≥) *(?:x|t|θ|theta) *(?:$|[<>≤≥]))/u

/** In `area(f,0,1)` and `area(f,g,0,1)` stand two limits: 0.1 alone is no curve, and g no limit. */
function curvesAndLimits([, second = [], ...others]: Token[][]): boolean {
  const isNumber =
    second.length > 0 &&
    second.every(({ kind, text }) => kind === 'number' || /^(?:[-−,*/]|pi|π)$/.test(text))
  const isCurve = second.some(({ text }) => /^(?:[xy]|[fghy]_?\d*)$/.test(text))
  return others.length === 1 ? !isCurve : others.length === 0 ? !isNumber : others.length === 2
}

const GRAPH_LINES: Dialect = {
  // Sums such as (1, 2) + t(3, 4) are rewritten before they come here.
  points: 'unscaled',
  functions: {
    ...Object.fromEntries([...'fghpqrsuvw'].map((name) => [name, 'one' as const])),
    ...Object.fromEntries(words('area Area área IntegralBetween').map((name) => [name, curvesAndLimits])),
    // The algebra's commands of the same names take other things.
    ...Object.fromEntries(words('tangente tangent normal').map((name) => [name, [2]])),
    ...{ taylor: 'list', riemann: 'list', derivada: [1, 2], inversa: [1, 3], inverse: [1, 3] },
  },
}

const TOKEN = /\s+|(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?|[\p{L}_][\p{L}\d_]*|./gsu
const isName = (token: string) => /^[\p{L}_]/u.test(token)
const isCalled = (text: string, at: number) => text[at] === '(' || (text[at] === ' ' && text[at + 1] === '(')

/** Operators that are words, and the names that this program writes into lines itself. */
const STAYS = /^(and|or|mod|tv[A-Z]\w*)$/

const longestFirst = (names: Iterable<string>) => [...names].sort((a, b) => b.length - a.length).join('|')

/** Without the names of two or three letters but pi, phi and tau: `nu` and `xi` are more often products. */
const SYMBOL = new RegExp(
  `${longestFirst([...new Set(greekNames.values())].filter((name) => name.length > 3))}|Infinity|pi|phi|tau|rho|mu|.`,
  'gu',
)
const symbolsOf = (letters: string): string[] => letters.match(SYMBOL) ?? []
