import { functionElsewhere } from '../../engines/text/wording.ts'
import { isCalculatorCall } from '../../engines/tree/names.ts'
import { canonicalText, type Dialect } from '../../engines/typed/canonical.ts'
import { complexFunctionTable } from './functions.ts'

export type ComplexToken = { k: 'num'; v: number } | { k: 'id'; v: string } | { k: Sign }
type Sign = '+' | '-' | '*' | '/' | '^' | '(' | ')' | ',' | '|' | '!' | '%' | '°' | '∠'

/** Spellings of this language alone, with the name that the parser gives them; the shared reader knows the others. */
const functionAliases: ReadonlyMap<string, string> = new Map(
  Object.entries({ Log: 'log', Sqrt: 'sqrt', nthRoot: 'root', Exp: 'exp', Heaviside: 'heaviside' }),
)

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

/** Cuts a typed expression into numbers, names and signs. `vars` are names that stay whole. */
export function tokenizeComplexExpr(text: string, vars: Iterable<string> = []): ComplexToken[] {
  const names = [...vars]
  const written = text.replace(/[[{]/g, '(').replace(/[\]}]/g, ')').replaceAll('@', '°')
  const pair = PAIR.exec(written)?.[0]
  if (pair) throw new Error(`«${pair.trim()}» es ambiguo: escribe el par como a+bi, o el decimal con punto.`)
  const source = canonicalText(written, {
    names,
    functions: FUNCTIONS,
  })
  const tokens: ComplexToken[] = []
  const match = (pattern: RegExp, at: number) => {
    pattern.lastIndex = at
    return pattern.exec(source)?.[0]
  }
  for (let at = 0; at < source.length; ) {
    const character = source[at]!
    const number = match(NUMBER, at)
    const word = match(WORD, at)
    if (number) {
      // 1 1/2 is no product; x² 3 is.
      if (tokens.at(-1)?.k === 'num' && tokens.at(-2)?.k !== '^') {
        throw new Error(`Falta un operador antes de «${number}».`)
      }
      tokens.push({ k: 'num', v: Number(number) })
      at += number.length
    } else if (word) {
      if (isElsewhere(word) && !names.includes(word)) {
        throw new Error(functionElsewhere(word, 'números complejos'))
      }
      if (word === 'Infinity')
        throw new Error('∞ no es un número: escribe uno muy grande, o usa un límite en el CAS.')
      for (const piece of splitKnownNames(word, names)) {
        // Digits after a name are read anew: in sin2.5 they go on behind the point.
        if (/\d/.test(piece[0]!)) break
        tokens.push({ k: 'id', v: piece })
        at += piece.length
      }
    } else if (character === '.') {
      throw new Error(`Número mal escrito cerca de «${source.slice(at, at + 6)}».`)
    } else {
      if (isSign(character)) tokens.push({ k: character })
      else if (/\S/.test(character)) {
        throw new Error(`Símbolo no reconocido: «${String.fromCodePoint(source.codePointAt(at)!)}».`)
      }
      at++
    }
  }
  return tokens
}

const isElsewhere = (word: string) => isCalculatorCall(word) && !isFunctionName(word)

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

const NUMBER = /(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?/y
/** Textbooks write 3 + 4i as (3,4). */
const PAIR = /(?<![\p{L}^(]\s*)\(\s*-?[\d.]+\s*,\s*-?[\d.]+\s*\)/u
/** Here `log` is natural. */
const FUNCTIONS: Dialect['functions'] = {
  ...{ log: [1, 2], Log: [1, 2], root: [2, 2], nthRoot: [2, 2], pow: [2, 2], polar: [2, 2], atan2: [2, 2] },
  ...{ cis: 'one', arg: 'one', gamma: 'one', heaviside: 'one', Heaviside: 'one' },
}
const WORD = /[A-Za-z_\u0370-\u03ff][\w\u0370-\u03ff]*/y
const GREEK_NAMES = ['theta', 'phi', 'alpha', 'omega', 'rho', 'tau', 'sigma', 'mu', 'nu', 'lambda']

const isSign = (character: string): character is Sign => '+-*/^(),|!%°∠'.includes(character)
