import {
  builtinConstantNames,
  functionAliases,
  greekNames,
  inverseTrigFunctionNames,
  trigFunctionNames,
} from '../numeric/names.ts'
import { fromSuperscript } from './scripts.ts'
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
 * One spelling for symbols and function names, and parentheses for every call. In the result `log` is the natural
 * logarithm, so a text must pass here only once: a second time would make it decimal. Where `bareLog` says what a
 * `log` without a base is, the result names every logarithm, and any reader may take it.
 */
export function normalizeGraphText(text: unknown, bareLog?: 'ln' | 'log10'): string {
  const spelled = readGraphLineCommas(String(text ?? '').replace(/\[([^[\],:]*)\]/g, '($1)'))
    .replace(/[₀-₉]+/g, (index) => `_${index.normalize('NFKC')}`)
    .replace(/log_(\d+)(?=\p{L})/gu, '$& ')
    // Spelled out or as a capital, and called, it is the function; γ(x + 1) stays a product.
    .replace(/(?<=(?<![\p{L}_])[xyt]?)(?:[Gg]amma|Γ)\s*\(/gu, ' factorial(-1+')
    .replace(/[Α-Ωα-ωϑϕ]/g, (letter) => greekNames.get(letter) ?? letter)
    .replace(/\*\*|[∞≤≥−–·×÷√∛]/g, (symbol) => SYMBOLS[symbol]!)
    .replace(/⁻?[⁰¹²³⁴⁵⁶⁷⁸⁹]+/g, (raised) => `^${fromSuperscript(raised)}`)
    .replace(TOKEN, (token, at: number, whole: string) =>
      isName(token) ? spellName(token, isCalled(whole, at + token.length)) : token,
    )
  const tokens = tokenize(spelled)
  const named = tokens.map((token, at) => {
    if (token === 'ln' && !bareLog) return 'log'
    return token === 'log' && !hasSecondArgument(tokens, at + 1) ? (bareLog ?? 'log10') : token
  })
  return insertImplicitCalls(named.join('')).replace(/\s+/g, ' ').trim()
}

/**
 * A comma between digits is a decimal point where no list can stand: `0,5x`, `sen(0,5x)`, `x^(1,5)`. It stays a comma in
 * a point, among arguments and before a range (`x^2,0<x<1`).
 */
export function readGraphLineCommas(text: string): string {
  const tokens = tokenize(text)
  const holdsList: boolean[] = []
  let mayTakeRange = true
  const written = tokens.map((token, at) => {
    if ('([{'.includes(token)) holdsList.push(token !== '(' || opensList(tokens, at))
    else if (')]}'.includes(token)) holdsList.pop()
    else if (!holdsList.length && /[<>≤≥]/.test(token)) mayTakeRange = false
    if (token !== ',' || holdsList.at(-1)) return token
    const isInNumber =
      /(^\d+|\p{L}\d+)$/u.test(tokens[at - 1] ?? '') && /^\d[^.]*$/.test(tokens[at + 1] ?? '')
    if (holdsList.length) return isInNumber ? '.' : token
    const beginsRange = mayTakeRange && at > 2 && RANGE.test(tokens.slice(at + 1, at + LOOK_AHEAD).join(''))
    if (isInNumber && !beginsRange) return '.'
    mayTakeRange = false
    return token
  })
  return written.join('')
}

/** `sin 2x` becomes `sin(2x)`, `sin^2 x` `(sin(x))^2`, `sin^-1 x` the arcsine and `log_2 x` `log(x, 2)`. */
function insertImplicitCalls(text: string): string {
  const tokens = tokenize(text)
  // From the right, so that the calls inside an argument are written already.
  for (let at = tokens.length - 1; at >= 0; at--) {
    const hasBase = tokens[at]!.startsWith('log_')
    const name = hasBase ? 'log' : tokens[at]!
    if (!unaryGraphFunctions.has(name) && name !== 'log') continue
    const named = tokens[at] === 'log_' && tokens[at + 1] === '(' ? groupEnd(tokens, at + 1) : at + 1
    const base = hasBase ? tokens.slice(at, named).join('').slice('log_'.length) : ''
    const after = skipSpace(tokens, named)
    const start = skipSpace(tokens, powerEnd(tokens, after))
    const isGroup = tokens[start] === '('
    const end = isGroup ? groupEnd(tokens, start) : runEnd(tokens, start, name === 'sqrt' || name === 'cbrt')
    if (end === start || (isGroup && start === after && !base)) continue
    const inside = tokens.slice(start, end).join('')
    const group = isGroup ? inside : `(${inside})`
    const argument = base ? `(${group}, ${base})` : group
    const power = tokens.slice(after, start).join('').trim()
    const isInverse = /^\^\s*(-1|\(-1\))$/.test(power) && unaryGraphFunctions.has(`a${name}`)
    const call = isInverse ? `a${name}${argument}` : power ? `(${name}${argument})${power}` : name + argument
    tokens.splice(at, end - at, ...tokenize(call))
  }
  return tokens.join('')
}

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

const SYMBOLS: Record<string, string> = {
  '∞': 'Infinity',
  '≤': '<=',
  '≥': '>=',
  '−': '-',
  '–': '-',
  '·': '*',
  '×': '*',
  '÷': '/',
  '**': '^',
  '√': ' sqrt ',
  '∛': ' cbrt ',
}

const TOKEN = /\s+|(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?|[\p{L}_][\p{L}\d_]*|./gsu
const tokenize = (text: string): string[] => text.match(TOKEN) ?? []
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

const spellings = new Map([
  ...[...graphFunctionNames].map((name) => [name, name] as const),
  ...[...functionAliases].filter(([, name]) => graphFunctionNames.has(name)),
])
const prefixes = [...spellings].filter(([, name]) => unaryGraphFunctions.has(name) && !/\d/.test(name))
/** `log2x` is the logarithm of 2x, as `sin2x` is its sine. */
const PREFIX = new RegExp(
  `(log10(?!\\d)|log2$|${longestFirst([...prefixes.map(([typed]) => typed), 'log'])})`,
)

/** The known spelling of a name, with blanks around the functions that stand inside it. */
function spellName(name: string, called: boolean): string {
  if (name === 'oo') return 'Infinity'
  if (name === 'log2' && !called) return 'log 2'
  const known = spellings.get(name) ?? spellings.get(name.toLowerCase())
  if (known) return known
  // Functions stand at the odd places. Between them only a few symbols fit: `exponencial` is a word.
  const parts = name.split(PREFIX)
  const isProduct = (part: string) => symbolsOf(part.replace(/^\d+/, '')).length <= 2 && !/\D\d|_/.test(part)
  if (parts.length === 1 || !parts.every((part, k) => k % 2 || isProduct(part))) return name
  if (called && parts.at(-1)) return name
  return parts
    .map((part, k) => (k % 2 ? spellings.get(part)! : part))
    .filter(Boolean)
    .join(' ')
}

/** In tokens. Without a bound, a long pasted line would be read once for each of its commas. */
const LOOK_AHEAD = 100
const RANGE = /^[^,<>≤≥]*(<=?|≤|>=?|≥) *(x|t|θ|theta) *($|[<>≤≥])/

/** Whether the parenthesis at `start` may hold a point or several arguments. */
function opensList(tokens: string[], start: number): boolean {
  const before = tokens[tokens[start - 1]?.trim() === '' ? start - 2 : start - 1] ?? ''
  if (isName(before)) return !unaryGraphFunctions.has(spellName(before, true).split(' ').at(-1)!)
  const end = groupEnd(tokens.slice(start, start + LOOK_AHEAD), 0)
  const after = (end && tokens[skipSpace(tokens, start + end)]) || ''
  return /^[=,(]?$/.test(before) && /^[,)]?$/.test(after)
}

const skipSpace = (tokens: string[], at: number) => (tokens[at]?.trim() === '' ? at + 1 : at)

/** After the parenthesis that closes the one at `start`; `start` itself when none does. */
function groupEnd(tokens: string[], start: number): number {
  for (let at = start, depth = 0; at < tokens.length; at++) {
    if (tokens[at] === '(') depth++
    else if (tokens[at] === ')' && --depth === 0) return at + 1
  }
  return start
}

function hasSecondArgument(tokens: string[], after: number): boolean {
  const start = skipSpace(tokens, after)
  if (tokens[start] !== '(') return false
  for (let at = start + 1, end = groupEnd(tokens, start); at < end; at++) {
    if (tokens[at] === ',') return true
    if (tokens[at] === '(') at = groupEnd(tokens, at) - 1
  }
  return false
}

const isOperand = (token = '') =>
  /^\.?\d/.test(token) || (isName(token) && !graphFunctionNames.has(token) && !STAYS.test(token))

/** After the `^` and the exponent that stand at `at`; `at` itself without them. */
function powerEnd(tokens: string[], at: number): number {
  if (tokens[at] !== '^') return at
  let start = skipSpace(tokens, at + 1)
  if (tokens[start] === '-') start++
  const end = tokens[start] === '(' ? groupEnd(tokens, start) : isOperand(tokens[start]) ? start + 1 : start
  return end === start ? at : end
}

/** After the operands, each with its power, that follow one another from `start`. */
function runEnd(tokens: string[], start: number, onlyOne: boolean): number {
  let end = start
  for (let at = start; isOperand(tokens[at]); at = skipSpace(tokens, end)) {
    end = powerEnd(tokens, /^[°!]$/.test(tokens[at + 1] ?? '') ? at + 2 : at + 1)
    if (onlyOne) break
  }
  return end
}
