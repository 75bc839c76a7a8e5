/*
 * Reads a typed expression into tokens and settles what the names in it mean. nameTests turns the
 * caller's variables and functions into lookups, which tokenize needs before it starts. tokenize
 * rewrites typographic signs to plain ones, then walks the text once from left to right, handing
 * numbers, names and signs to helpers that normalise or refuse them. splitIdentifiers is a
 * separate pass over finished tokens that cuts unknown names into products, and the small helpers
 * build tokens and match brackets.
 */
import { fromSuperscript } from '../../text/scripts.ts'
import { blockedFunctionNames, builtinConstantNames, builtinFunctionNames, greekNames } from '../names.ts'

/** A piece of an expression: `t` is its kind, `v` what it adds to the text that the library reads. */
export interface PreprocessToken {
  /**
   * For brackets and commas the kind is the sign itself.
   */
  t: 'num' | 'id' | 'op' | 'str' | '(' | ')' | '[' | ']' | ','
  v: string
}

/** What the names of one text mean. */
export interface NameTests {
  vars: Set<string>
  /** Variables that are a Greek letter, by the letter's name. */
  letters: Map<string, string>
  isFunc: (name: string) => boolean
  isKnown: (name: string) => boolean
}

/** Cuts names written together (`xy`, `2sinx`) into the names that they are made of. */
export function splitIdentifiers(
  tokens: PreprocessToken[],
  { vars, isFunc, isKnown }: Omit<NameTests, 'vars' | 'letters'> & { vars: Iterable<string> },
): PreprocessToken[] {
  const variables = new Set(vars)
  const isPiece = (name: string) =>
    variables.has(name) ||
    (builtinConstantNames.has(name) && name === name.toLowerCase()) ||
    (isFunc(name) && (name.length >= 3 || name === 'ln') && !neverSplitOut.has(name))

  return tokens.flatMap((token) => {
    if (token.t !== 'id' || token.v.length === 1 || isKnown(token.v)) return [token]
    // The split is all or nothing: with only `x` and `y` defined, `xy` becomes two tokens but
    // `xyq` stays whole.
    return decompose(token.v, isPiece) ?? [token]
  })
}

/** The meaning of every name, given the caller's variables and functions. */
export function nameTests({
  vars = [],
  functions = [],
}: {
  vars?: string[]
  functions?: string[]
}): NameTests {
  // `tvDeg` counts as a variable whatever the caller passes, so it is neither split nor reread.
  const variables = new Set([...vars, 'tvDeg'])
  const called = new Set(functions)
  // A variable hides a function of the same name: with `sin` among the vars, isFunc('sin') is
  // false.
  const isFunc = (name: string) =>
    !variables.has(name) &&
    (called.has(name) || builtinFunctionNames.has(name) || blockedFunctionNames.has(name))
  const isKnown = (name: string) =>
    variables.has(name) || isFunc(name) || builtinConstantNames.has(name) || reservedNames.has(name)
  // Turned round from greekNames: a caller who defines `α` gets the entry alpha → α.
  const letters = new Map(
    vars.flatMap((sign) => (greekNames.has(sign) ? [[greekNames.get(sign)!, sign]] : [])),
  )
  return { vars: variables, letters, isFunc, isKnown }
}

/** Reads a text into tokens; characters that belong to no expression are refused here. */
export function tokenize(source: string, names: NameTests): PreprocessToken[] {
  if (source.length > maxLength) {
    throw new Error(`La expresión es demasiado larga: admite hasta ${maxLength} caracteres.`)
  }
  const text = replaceSigns(source)
  const tokens: PreprocessToken[] = []
  let at = 0
  // The patterns are sticky, so they match exactly at `at` or not at all; `at` moves only on a
  // match.
  const take = (pattern: RegExp) => {
    pattern.lastIndex = at
    const found = pattern.exec(text)?.[0]
    if (found) at += found.length
    return found
  }

  while (at < text.length) {
    if (take(/ +/y)) continue
    // Digits grouped by spaces must be tried first, or `12 345` would end at the space. In `12
    // 3456` the lookahead rejects the group, and two numbers are read.
    const grouped = take(/[1-9]\d{0,2}(?: \d{3})+(?:\.\d+)?(?![\d.])/y)
    const number = grouped ?? take(/(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y)
    if (number) {
      // What follows a number may not carry on with another point: `1.2.3` stops after `1.2` with
      // `.3` left, and `1..` after `1.`.
      if (/^\.?\d/.test(text.slice(at)) || (number.endsWith('.') && text[at] === '.')) {
        throw new Error(`«${number}${take(/[\d.]+/y)}» no es un número: tiene más de un punto decimal.`)
      }
      tokens.push({ t: 'num', v: checkedNumber(number) })
      continue
    }
    const name = take(/[\p{L}_][\p{L}\p{N}_]*/uy)
    if (name) {
      tokens.push(...readName(name, names, tokens.at(-1), text.slice(at)))
      continue
    }
    if (text[at] === '"') {
      const quoted = take(/"[^"]*"/y)
      if (!quoted) throw new Error('Falta cerrar las comillas.')
      tokens.push({ t: 'str', v: quoted })
      continue
    }
    // Pairs go before single signs, or `<=` would be read as `<` and `=`. The code point keeps a
    // character of two UTF-16 units whole, and `at` then skips both.
    const pair = text.slice(at, at + 2)
    const sign = twoCharacterOperators.includes(pair) ? pair : String.fromCodePoint(text.codePointAt(at) ?? 0)
    at += sign.length
    tokens.push('()[],'.includes(sign) ? { t: sign as '(', v: sign } : { t: 'op', v: checkedSign(sign) })
  }
  return tokens
}

export const op = (v: string): PreprocessToken => ({ t: 'op', v })
export const id = (v: string): PreprocessToken => ({ t: 'id', v })
/**
 * These two objects are shared by the lists that inParentheses builds, so they must not be changed
 * in place.
 */
export const opening: PreprocessToken = { t: '(', v: '(' }
export const closing: PreprocessToken = { t: ')', v: ')' }
export const isOp = (token: PreprocessToken | undefined, v: string) => token?.t === 'op' && token.v === v
export const inParentheses = (tokens: PreprocessToken[]) =>
  isOneGroup(tokens) ? tokens : [opening, ...tokens, closing]

/**
 * True after a complete value, including one closed by a postfix sign, as in `5!`. readName uses
 * it to tell an infix `mod` from a call.
 */
export function endsOperand({ t, v }: PreprocessToken): boolean {
  return (
    t === 'num' || t === 'id' || t === 'str' || t === ')' || t === ']' || (t === 'op' && '!°%'.includes(v))
  )
}

/** The index of the bracket that closes the one at `start`. */
export function closeOf(tokens: PreprocessToken[], start: number): number {
  let depth = 0
  for (let at = start; at < tokens.length; at++) {
    const t = tokens[at]?.t
    // Round and square brackets share one depth; whether the two kinds pair up is not checked.
    if (t === '(' || t === '[') depth++
    else if ((t === ')' || t === ']') && --depth === 0) return at
  }
  // A bracket that is never closed counts as reaching the last token.
  return tokens.length - 1
}

/**
 * Comparing the first and last tokens would not do: `(a)+(b)` has brackets at both ends, but the
 * first closes at index 2, so it still gets wrapped.
 */
function isOneGroup(tokens: PreprocessToken[]): boolean {
  return tokens[0]?.t === '(' && closeOf(tokens, 0) === tokens.length - 1
}

const maxLength = 10_000

/** Function names that are also ordinary letters of a product, or that nobody writes without parentheses. */
const neverSplitOut = new Set(
  (
    'fix mod max min gcd lcm mcd mcm det inv dot sum std arg cis rank mean mode size ones zeros norm cross trace ' +
    'prod erf sgn sign root Abs Arg Max Min identity random median hypot round floor'
  ).split(' '),
)

/** Greek names and words of vector calculus: without a definition they are unknown names, not products of letters. */
const reservedNames = new Set([
  ...greekNames.values(),
  ...'grad gradiente div divergencia rot curl rotacional laplacian laplaciano ans end'.split(' '),
])

const wordOperators = new Set(['mod', 'and', 'or', 'xor', 'not'])
const twoCharacterOperators = ['==', '!=', '<=', '>=', '.*', './', '.^', ':=']
const superscripts = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻'

const replacements: [RegExp, string][] = [
  [/[\u00a0\u2000-\u200a\u202f\u205f\t\n\r]/g, ' '],
  [/[\u200b-\u200f\u2060-\u2064\ufeff]/g, ''],
  [/[−–—﹣]/g, '-'],
  [/[×·⋅∙∗•]/g, '*'],
  [/[÷∕⁄]/g, '/'],
  [/\*\*/g, '^'],
  [/≤/g, '<='],
  [/≥/g, '>='],
  [/≠/g, '!='],
  [/[∣ǀ]/g, '|'],
  [/‖/g, '||'],
  [/[“”]/g, '"'],
  [/[º˚]/g, '°'],
  [/µ/g, 'μ'],
  [/∞/g, ' Infinity '],
  [/π/g, ' pi '],
  [/ⅇ|ℯ/g, ' e '],
  [/ⅈ/g, ' i '],
  [/√/g, ' sqrt '],
  [/∛/g, ' cbrt '],
  [new RegExp(`[${superscripts}]+`, 'g'), ''],
]

/**
 * Each replacement works on the result of those before it. An empty sign means deletion, except
 * for superscripts, which become a power; the space after it keeps `x²e3` from running together
 * into the number 2e3.
 */
function replaceSigns(text: string): string {
  return replacements.reduce(
    (result, [pattern, sign]) =>
      result.replace(pattern, (found) =>
        sign || !superscripts.includes(found[0] ?? ' ') ? sign : `^${fromSuperscript(found)} `,
      ),
    text,
  )
}

function checkedNumber(number: string): string {
  const digits = number.replaceAll(' ', '')
  const exponent = /[eE](.+)$/.exec(digits)?.[1]
  // The limit itself passes: e1000 is accepted and e1001 refused.
  if (exponent && Math.abs(Number(exponent)) > 1000) {
    throw new Error(`«${digits}» no cabe aquí: la potencia de diez de un número escrito llega hasta e±1000.`)
  }
  // `5.` becomes `5`; with the point kept, a `*` after it would read as `.*` once the text is
  // joined.
  return digits.replace(/\.$/, '')
}

/**
 * Signs that mean something in mathematics but have no single value here get their own message
 * before the general refusal.
 */
function checkedSign(sign: string): string {
  if ('+-*/^!%°∠|<>=?:;'.includes(sign) || twoCharacterOperators.includes(sign))
    return sign === ':=' ? '=' : sign
  if (sign === "'") {
    throw new Error(
      'La prima (′) de una derivada se calcula en el CAS o con d/dx; aquí no tiene valor numérico.',
    )
  }
  if (sign === '±' || sign === '∓') {
    throw new Error(`El signo «${sign}» da dos valores: calcula por separado el caso + y el caso −.`)
  }
  if (sign === '∇') {
    throw new Error(
      'El gradiente, la divergencia, el rotacional y el laplaciano se calculan en el CAS (∇(f), ∇·(P, Q, R), ∇×(P, Q, R), ∇²(f)) o en la app Cálculo vectorial.',
    )
  }
  throw new Error(`No se reconoce el carácter «${sign}».`)
}

function readName(
  name: string,
  { vars, letters, isKnown }: NameTests,
  before: PreprocessToken | undefined,
  rest: string,
): PreprocessToken[] {
  // The caller's variables come first, so one called `mod` or `deg` stays a name.
  if (vars.has(name)) return [{ t: 'id', v: name }]
  const follows = before !== undefined && endsOperand(before)
  // `7 mod 3` is an operator, while `mod(7, 3)` with no operand before it falls through as a
  // function name. The spaces keep the word apart from its neighbours in the joined text.
  if (wordOperators.has(name) && (follows || name === 'not' || !/^ *\(/.test(rest)))
    return [{ t: 'op', v: ` ${name} ` }]
  if (name === 'deg' && follows) return [{ t: 'op', v: '°' }]
  if (name === 'oo') return [{ t: 'id', v: 'Infinity' }]
  if (name === 'varphi') return [{ t: 'id', v: vars.has('varphi') ? name : 'phi' }]

  // A Greek letter is its name, unless the letter itself is what the caller has defined; and the reverse.
  const letter = letters.get(name)
  if (letter) return [{ t: 'id', v: letter }]
  // A Greek letter followed by a digit or underscore, as in `α1`, is taken as one subscripted
  // name.
  if (isKnown(name) || !/[\u0370-\u03ff]/.test(name) || /[\u0370-\u03ff][\d_]/.test(name))
    return [{ t: 'id', v: name }]
  // `αβ` becomes alpha and beta; a run of other letters stays together, as `ab` does in `abα`.
  return (name.match(/[\u0370-\u03ff]|[^\u0370-\u03ff]+/g) ?? []).map((piece) => ({
    t: 'id',
    v: vars.has(piece) ? piece : (greekNames.get(piece) ?? piece),
  }))
}

/**
 * Tries the longest piece first and backtracks when the remainder cannot be split. With `x1` and
 * `y` defined, `x1y` gives `x1` and `y`. Null means that no split exists.
 */
function decompose(name: string, isPiece: (name: string) => boolean): PreprocessToken[] | null {
  const memo = new Map<number, PreprocessToken[] | null>()
  const from = (start: number): PreprocessToken[] | null => {
    if (start === name.length) return []
    const known = memo.get(start)
    if (known !== undefined) return known
    let found: PreprocessToken[] | null = null
    const digits = /^\d+/.exec(name.slice(start))?.[0]
    if (digits) {
      const rest = from(start + digits.length)
      found = rest && [{ t: 'num', v: digits }, ...rest]
    } else {
      for (let end = Math.min(name.length, start + 24); end > start && !found; end--) {
        const rest = isPiece(name.slice(start, end)) ? from(end) : null
        found = rest && [{ t: 'id', v: name.slice(start, end) }, ...rest]
      }
    }
    // Failures are stored too, as null; otherwise the same remainder would be tried again for each
    // way of reaching it.
    memo.set(start, found)
    return found
  }
  return from(0)
}
