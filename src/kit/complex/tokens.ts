import { complexFunctionTable } from './functions.ts'

export type ComplexToken = { k: 'num'; v: number } | { k: 'id'; v: string } | { k: Sign }
type Sign = '+' | '-' | '*' | '/' | '^' | '(' | ')' | ',' | '|' | '!' | '°' | '∠'

/** Other ways to write a function, with the name that the parser gives it. */
const functionAliases: ReadonlyMap<string, string> = new Map([
  ['sen', 'sin'],
  ['senh', 'sinh'],
  ['tg', 'tan'],
  ['tgh', 'tanh'],
  ['cosec', 'csc'],
  ['cotg', 'cot'],
  ['arctg', 'atan'],
  ['arcsin', 'asin'],
  ['arccos', 'acos'],
  ['arctan', 'atan'],
  ['arcsen', 'asin'],
  ['arcsinh', 'asinh'],
  ['arccosh', 'acosh'],
  ['arctanh', 'atanh'],
  ['Abs', 'abs'],
  ['Re', 're'],
  ['Im', 'im'],
  ['conjugate', 'conj'],
  ['Arg', 'arg'],
  ['log', 'log'],
  ['Log', 'log'],
  ['Sqrt', 'sqrt'],
  ['nthRoot', 'root'],
  ['Exp', 'exp'],
  ['Heaviside', 'heaviside'],
])

/** Functions that take several arguments, or a choice of them. */
const multiArgumentNames = ['arg', 'log', 'root', 'atan2', 'polar', 'cis', 'pow', 'min', 'max']

export const functionName = (word: string) => functionAliases.get(word) ?? word

export const isFunctionName = (word: string) =>
  complexFunctionTable.has(functionName(word)) || multiArgumentNames.includes(functionName(word))

export const constantNames = ['pi', 'π', 'e', 'E'] as const
export const imaginaryUnits = ['i', 'j', 'I'] as const

/** Every name that means something by itself; for the keypads and the help of the apps. */
const complexKnownNames: readonly string[] = [
  ...complexFunctionTable.keys(),
  ...functionAliases.keys(),
  ...multiArgumentNames,
  ...constantNames,
  ...imaginaryUnits,
]

/**
 * Cuts a typed expression into numbers, names and signs. `vars` are names that stay whole. A comma between digits is
 * decimal, except among the arguments of a function that takes several.
 */
export function tokenizeComplexExpr(text: string, vars: Iterable<string> = []): ComplexToken[] {
  const source = SPELLINGS.reduce((written, [from, to]) => written.replace(from, to), lowerPowers(text))
  const names = [...vars]
  const tokens: ComplexToken[] = []
  /** For each open parenthesis, the name before it. */
  const callers: string[] = []
  const match = (pattern: RegExp, at: number) => {
    pattern.lastIndex = at
    return pattern.exec(source)?.[0]
  }
  for (let at = 0; at < source.length; ) {
    const character = source[at]!
    const caller = callers.at(-1) ?? ''
    const withComma = WITH_LISTS.has(caller) ? undefined : match(NUMBER_WITH_COMMA, at)
    if (withComma && caller === 'log') {
      throw new Error(
        `En log, «${withComma}» se puede leer de dos formas: usa el punto decimal, o un espacio tras la coma.`,
      )
    }
    const number = withComma ?? match(NUMBER, at)
    const word = match(WORD, at)
    if (number) {
      if (source[at + number.length] === '.') throw malformed(source, at)
      // 1 000 and 1 1/2 are no products; x² 3 is.
      if (tokens.at(-1)?.k === 'num' && tokens.at(-2)?.k !== '^') {
        throw new Error(`Falta un operador antes de «${number}».`)
      }
      tokens.push({ k: 'num', v: Number(number.replace(',', '.')) })
      at += number.length
    } else if (word) {
      for (const piece of splitKnownNames(word, names)) {
        // Digits after a name are read anew: in sin2.5 they go on behind the point.
        if (/\d/.test(piece[0]!)) break
        tokens.push({ k: 'id', v: piece })
        at += piece.length
      }
    } else if (character === '.') {
      throw malformed(source, at)
    } else {
      const before = tokens.at(-1)
      if (character === '(') {
        callers.push(before?.k === 'id' && isFunctionName(before.v) ? functionName(before.v) : '')
        const isExponent = tokens.findLast(({ k }) => k !== '(')?.k === '^'
        const pair = !callers.some(Boolean) && !isExponent && match(PAIR, at)
        if (pair) throw new Error(`«${pair}» es ambiguo: escribe el par como a+bi, o el decimal con punto.`)
      }
      if (character === ')') callers.pop()
      if (isSign(character)) tokens.push({ k: character })
      else if (/\S/.test(character)) {
        throw new Error(`Símbolo no reconocido: «${String.fromCodePoint(source.codePointAt(at)!)}».`)
      }
      at++
    }
  }
  return tokens
}

/** Cuts a run of letters and digits at the names that it is made of, the longest first: "sinx" is sin and x. */
function splitKnownNames(word: string, vars: Iterable<string> = []): string[] {
  const known = new Set([...complexKnownNames, ...GREEK_NAMES, ...vars])
  const longest = Math.max(...[...known].map((name) => name.length))
  const pieces: string[] = []
  for (let rest = word; rest; rest = rest.slice(pieces.at(-1)!.length)) {
    let length = Math.min(rest.length, longest)
    while (length > 0 && !known.has(rest.slice(0, length))) length--
    pieces.push(length ? rest.slice(0, length) : /^(?:\d+|.)/s.exec(rest)![0])
  }
  return pieces
}

/** Signs that have a plain spelling. The spaces keep it apart from the digits beside it. */
const SPELLINGS: [RegExp, string][] = [
  [/\*\*/g, '^'],
  [/[×·⋅∙]/g, '*'],
  [/÷/g, '/'],
  [/[−–]/g, '-'],
  [/√/g, ' sqrt '],
  [/θ/g, 'theta'],
  [/φ/g, 'phi'],
  [/ⅈ/g, ' i '],
  [/ⅇ/g, ' e '],
  [/∣/g, '|'],
  [/[[{]/g, '('],
  [/[\]}]/g, ')'],
  [/@/g, '°'],
]

const NUMBER = /(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y
const NUMBER_WITH_COMMA = /\d+,\d+(?![\d.])(?:[eE][+-]?\d+)?/y
/** Textbooks write 3 + 4i as (3,4). */
const PAIR = /\(\s*-?[\d.]+\s*,\s*-?[\d.]+\s*\)/y
const WITH_LISTS = new Set(['root', 'atan2', 'polar', 'pow', 'min', 'max'])
const WORD = /[A-Za-z_\u0370-\u03ff][\w\u0370-\u03ff]*/y
const GREEK_NAMES = ['theta', 'phi', 'alpha', 'omega', 'rho', 'tau', 'sigma', 'mu', 'nu', 'lambda']

const malformed = (source: string, at: number) =>
  new Error(`Número mal escrito cerca de «${source.slice(at, at + 6)}».`)

const isSign = (character: string): character is Sign => '+-*/^(),|!°∠'.includes(character)

const lowerPowers = (text: string) =>
  text.replace(/[²³]+/g, (run) => `^${run.replaceAll('²', '2').replaceAll('³', '3')} `)
