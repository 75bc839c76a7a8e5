import {
  blockedFunctionNames,
  builtinConstantNames,
  builtinFunctionNames,
  greekNames,
} from '../tree/names.ts'
import { plainNumeral } from '../tree/plain-numeral.ts'
import { plainSigns } from '../tree/signs.ts'
import { type CommaRules, meaningOfCommas } from './commas.ts'
import { withoutHabits } from './habits.ts'

/** A piece of a typed expression: `t` is its kind, `v` what it adds to the text that is read on. */
export interface Token {
  t: 'num' | 'id' | 'op' | 'str' | '(' | ')' | '[' | ']' | ','
  v: string
  /** No blank stands between it and the token before. */
  tight?: boolean
}

/** What the names of one text mean. */
export interface NameTests {
  vars: { has(name: string): boolean }
  /** Variables that are a Greek letter, by the letter's name. */
  letters: Map<string, string>
  isFunc: (name: string) => boolean
  isKnown: (name: string) => boolean
}

/** Cuts names written together (`xy`, `2sinx`) into the names that they are made of. */
export function splitIdentifiers(
  tokens: Token[],
  { vars, isFunc, isKnown }: Omit<NameTests, 'letters'>,
): Token[] {
  const isPiece = (name: string) =>
    vars.has(name) ||
    (builtinConstantNames.has(name) && name === name.toLowerCase()) ||
    (isFunc(name) && (name.length >= 3 || name === 'ln') && !neverSplitOut.has(name))

  return tokens.flatMap((token) => {
    if (token.t !== 'id' || token.v.length === 1 || isKnown(token.v)) return [token]
    if (token.v.length > LONGEST_WORD) return [token]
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
  const variables = new Set([...vars, 'tvDeg'])
  const called = new Set(functions)
  const isFunc = (name: string) =>
    !variables.has(name) &&
    (called.has(name) || builtinFunctionNames.has(name) || blockedFunctionNames.has(name))
  const isKnown = (name: string) =>
    variables.has(name) || isFunc(name) || builtinConstantNames.has(name) || reservedNames.has(name)
  const letters = new Map(
    vars.flatMap((sign) => (greekNames.has(sign) ? [[greekNames.get(sign)!, sign]] : [])),
  )
  return { vars: variables, letters, isFunc, isKnown }
}

/** Cuts a text into tokens. What they mean together, and which signs belong to no expression, is for others to say. */
export function tokenize(source: string, names: NameTests): Token[] {
  if (source.length > maxLength) {
    throw new Error(`La expresión es demasiado larga: admite hasta ${maxLength} caracteres.`)
  }
  const text = replaceSigns(withoutHabits(source))
  const tokens: Token[] = []
  let at = 0
  const take = (pattern: RegExp) => {
    pattern.lastIndex = at
    const found = pattern.exec(text)?.[0]
    if (found) at += found.length
    return found
  }

  while (at < text.length) {
    const tight = !take(/ +/y)
    if (at === text.length) break
    const number = take(GROUPED) ?? take(/(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y)
    if (number) {
      if (/^\.?\d/.test(text.slice(at, at + 2)) || (number.endsWith('.') && text[at] === '.')) {
        throw new Error(`«${number}${take(/[\d.]+/y)}» no es un número: tiene más de un punto decimal.`)
      }
      tokens.push({ t: 'num', v: checkedNumber(number), tight })
      continue
    }
    const name = take(/[\p{L}_][\p{L}\p{N}_]*/uy)
    if (name) {
      const [first, ...others] = readName(name, names, tokens.at(-1), text.slice(at, at + 20))
      tokens.push({ ...first!, tight }, ...others.map((piece) => ({ ...piece, tight: false })))
      continue
    }
    const quoted = text[at] === '"' && take(/"[^"]*"/y)
    if (quoted) {
      tokens.push({ t: 'str', v: quoted })
      continue
    }
    const pair = text.slice(at, at + 2)
    const sign = twoCharacterOperators.includes(pair) ? pair : String.fromCodePoint(text.codePointAt(at) ?? 0)
    at += sign.length
    tokens.push({ t: '()[],'.includes(sign) ? (sign as '(') : 'op', v: sign === '≠' ? '!=' : sign, tight })
  }
  return tokens
}

/** 10 000 000,5 and 1.234.567: a lone group after a point may be decimals, and is left to `joinDecimals`. */
const GROUPED = /[1-9]\d{0,2}(?:(?: \d{3})+(?:\.\d+)?|(?:\.\d{3}){2,})(?![\d.])/y

/** The tokens with their decimal commas as points, and commas only where items part. */
export function joinDecimals(tokens: Token[], rules: CommaRules): Token[] {
  const meanings = meaningOfCommas(tokens, rules)
  if (!meanings.size) return tokens
  const result: Token[] = []
  tokens.forEach((token, at) => {
    const before = result.at(-1)
    const meaning = meanings.get(at)
    if (meanings.get(at - 1) === '.' && before) {
      before.v = plainNumeral(`${before.v},${token.v}`) ?? `${before.v}.${token.v}`
    } else if (meaning !== '.') {
      result.push(meaning ? { ...token, t: meaning === ',' ? ',' : 'op', v: meaning } : { ...token })
    }
  })
  return result
}

/** 45°30′ and 45°30 as one angle, (45+30/60)°. A number that cannot belong to the angle before it is a slip, not a factor. */
export function joinMinutes(tokens: Token[]): Token[] {
  if (!tokens.some((token) => isOp(token, '°'))) return tokens
  const result: Token[] = []
  for (let at = 0; at < tokens.length; at++) {
    const parts = [tokens[at]!]
    let end = at + 2
    const isMark = (marks: string) => [...marks].every((mark, k) => isOp(tokens[end + 1 + k], mark))
    if (parts[0]!.t === 'num' && isOp(tokens[at + 1], '°')) {
      for (const marks of ["'", "''"]) {
        const part = tokens[end]
        if (part?.t !== 'num' || !(part.tight || isMark(marks)) || Number(part.v) >= 60) break
        parts.push(part)
        end += isMark(marks) ? marks.length + 1 : 1
      }
    }
    if (parts.length === 1) result.push(tokens[at]!)
    else {
      const sum = parts.flatMap((part, k) =>
        k ? [op('+'), part, op('/'), { t: 'num' as const, v: `${60 ** k}` }] : [part],
      )
      const angle = [opening, ...sum, closing, op('°')]
      // sin 45°30′ is no sin(45.5)°.
      result.push(...(result.at(-1)?.t === 'id' ? [opening, ...angle, closing] : angle))
      at = end - 1
    }
    const next = tokens[at + 1]
    if ((parts.length > 1 || isOp(tokens[at], '°')) && next?.t === 'num')
      throw new Error(`Falta un signo entre el ángulo y ${next.v}: para multiplicar, escribe ×.`)
  }
  return result
}

export const op = (v: string): Token => ({ t: 'op', v })
export const id = (v: string): Token => ({ t: 'id', v })
export const opening: Token = { t: '(', v: '(' }
export const closing: Token = { t: ')', v: ')' }
export const isOp = (token: Token | undefined, v: string) => token?.t === 'op' && token.v === v
export const inParentheses = (tokens: Token[]) =>
  isOneGroup(tokens) ? tokens : [opening, ...tokens, closing]

export function endsOperand({ t, v }: Token): boolean {
  return (
    t === 'num' || t === 'id' || t === 'str' || t === ')' || t === ']' || (t === 'op' && '!°%'.includes(v))
  )
}

/** The index of the bracket that closes the one at `start`. */
export function closeOf(tokens: Token[], start: number): number {
  let depth = 0
  for (let at = start; at < tokens.length; at++) {
    const t = tokens[at]?.t
    if (t === '(' || t === '[') depth++
    else if ((t === ')' || t === ']') && --depth === 0) return at
  }
  return tokens.length - 1
}

function isOneGroup(tokens: Token[]): boolean {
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

const NAMED_SIGNS: [RegExp, string][] = [
  [/\*\*/g, '^'],
  [/∞/g, ' Infinity '],
  [/π/g, ' pi '],
  [/ⅇ|ℯ/g, ' e '],
  [/ⅈ/g, ' i '],
  [/√/g, ' sqrt '],
  [/∛/g, ' cbrt '],
]

const replaceSigns = (text: string) =>
  NAMED_SIGNS.reduce((result, [pattern, name]) => result.replace(pattern, name), plainSigns(text))

function checkedNumber(number: string): string {
  const digits = plainNumeral(number) ?? number
  const exponent = /[eE](.+)$/.exec(digits)?.[1]
  if (exponent && Math.abs(Number(exponent)) > 1000) {
    throw new Error(`«${digits}» no cabe aquí: la potencia de diez de un número escrito llega hasta e±1000.`)
  }
  return digits.replace(/\.$/, '')
}

function readName(
  written: string,
  { vars, letters, isKnown, isFunc }: NameTests,
  before: Token | undefined,
  rest: string,
): Token[] {
  // A phone begins a line with a capital: Sen 30. Exp is a distribution.
  const lowered = written === 'Exp' ? written : written.toLowerCase()
  const isCapitalised =
    !isKnown(written) && (lowered === 'pi' || (isFunc(lowered) && /...|ln|tg/.test(lowered)))
  const name = isCapitalised ? lowered : written
  if (vars.has(name)) return [{ t: 'id', v: name }]
  const follows = before !== undefined && endsOperand(before)
  if (wordOperators.has(name) && (follows || name === 'not' || !/^ *\(/.test(rest)))
    return [{ t: 'op', v: ` ${name} ` }]
  if (name === 'deg' && follows) return [{ t: 'op', v: '°' }]
  if (name === 'oo') return [{ t: 'id', v: 'Infinity' }]
  if (name === 'varphi') return [{ t: 'id', v: vars.has('varphi') ? name : 'phi' }]

  // A Greek letter is its name, unless the letter itself is what the caller has defined; and the reverse.
  const letter = letters.get(name)
  if (letter) return [{ t: 'id', v: letter }]
  if (isKnown(name) || !/[\u0370-\u03ff]/.test(name) || /[\u0370-\u03ff][\d_]/.test(name))
    return [{ t: 'id', v: name }]
  return (name.match(/[\u0370-\u03ff]|[^\u0370-\u03ff]+/g) ?? []).map((piece) => ({
    t: 'id',
    v: vars.has(piece) ? piece : (greekNames.get(piece) ?? piece),
  }))
}

/** No product of names is written in more letters, and taking one apart costs their square. */
const LONGEST_WORD = 200

function decompose(name: string, isPiece: (name: string) => boolean): Token[] | null {
  const memo = new Map<number, Token[] | null>()
  const from = (start: number): Token[] | null => {
    if (start === name.length) return []
    const known = memo.get(start)
    if (known !== undefined) return known
    let found: Token[] | null = null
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
    memo.set(start, found)
    return found
  }
  return from(0)
}
