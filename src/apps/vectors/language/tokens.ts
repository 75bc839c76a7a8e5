import { fromSubscript } from '../../../engines/tree/scripts.ts'
import { canonicalText } from '../../../engines/typed/canonical.ts'
import { VectorError } from '../algebra/error.ts'
import { LETTER, VECTOR_FUNCTIONS } from './names.ts'

export interface VectorToken {
  t: 'num' | 'id' | 'op' | 'end'
  v: string
  pos: number
  end: number
  /** The name that a number's exponent could be taken for: e1 in 2e1, e in 2e+3v. */
  hides?: string
}

/** The text of an expression as the shared reader spells it, but that · and × stay two products. */
export function normalizeCommandText(typed: string, isNamed: (word: string) => boolean): string {
  const text = fromSubscript(typed)
    .replace(/[áéíóú]/g, (letter) => letter.normalize('NFD')[0]!)
    .replace(/[·⋅•∙]/g, DOT)
    .replaceAll('×', CROSS)
    .replaceAll('∠', 'angle')
    .replace(/(?<!\w)([A-Z])([A-Z])(?![\w(])/g, (both, A, B) =>
      !isNamed(both) && isNamed(A) && isNamed(B) ? `vec(${A}, ${B})` : both,
    )
    .replace(/(?<=[\w)\]>]) x (?=[\w(<[])/g, isNamed('x') ? '$&' : CROSS)
    .replaceAll('<', '[')
    .replaceAll('>', ']')
  try {
    return canonicalText(text, {
      points: 'always',
      functions: OF_VECTORS,
      names: (word) => GREEK.test(word) || isNamed(word),
    })
      .replaceAll(DOT, '·')
      .replaceAll(CROSS, '×')
      .replace(/(?<!\w)pi(?!\w)/g, 'π')
  } catch (error) {
    throw new VectorError((error as Error).message)
  }
}

/** Signs that the shared reader leaves alone. */
const [DOT, CROSS] = ['⊙', '⨯']
const OF_VECTORS = Object.fromEntries(VECTOR_FUNCTIONS.map((name) => [name, 'list' as const]))
const GREEK = /^[^\x20-\x7e]/

/** The tokens of a normalised text; the last is `end`. */
export function tokenizeVectorCommand(text: string): VectorToken[] {
  const tokens: VectorToken[] = []
  for (const { 0: whole, 1: number, 2: exponent, 3: name, 4: sign, index: pos } of text.matchAll(TOKEN)) {
    const end = pos + whole.length
    if (whole === '.') {
      throw new VectorError(`Número mal escrito cerca de «${text.slice(pos, pos + 6)}».`)
    }
    if (number) tokens.push({ t: 'num', v: number, pos, end, hides: hiddenName(exponent, text[end]) })
    else if (name) tokens.push({ t: 'id', v: name.replace('_', ''), pos, end })
    else if (sign) tokens.push({ t: 'op', v: sign, pos, end })
    else throw new VectorError(`No entiendo el símbolo «${whole}».`)
  }
  return [...tokens, { t: 'end', v: '', pos: text.length, end: text.length }]
}

/** The names in a text, also in one that cannot be read. */
export const namesIn = (text: string): string[] =>
  [...fromSubscript(text).matchAll(TOKEN)].flatMap((match) => match[3]?.replace('_', '') ?? [])

/** The text with another name for an object, set apart from what it would run together with. */
export function renameInText(typed: string, from: string, to: string): string {
  if (!namesIn(typed).includes(from)) return typed
  const text = fromSubscript(typed)
  return text.replace(TOKEN, (whole, _number, _exponent, name, _sign, at) => {
    if (name?.replace('_', '') !== from) return whole
    const [before, after] = [text[at - 1] ?? '', text[at + whole.length] ?? '']
    const joinsBefore = /^e/i.test(to) && /[\d.]/.test(before)
    return (joinsBefore ? ' ' : '') + to + (IS_LETTER.test(after) ? ' ' : '')
  })
}

const TOKEN = new RegExp(
  `((?:\\d+(?:\\.\\d*)?|\\.\\d+)([eE][+-]?\\d+)?)|(π|${LETTER}+(?:_?\\d+)?)|([-+*/^·×(),[\\]|=°!%])|\\S`,
  'gu',
)
const IS_LETTER = new RegExp(LETTER)

function hiddenName(exponent = '', next = ''): string | undefined {
  if (!/[+-]/.test(exponent)) return exponent || undefined
  return IS_LETTER.test(next) ? exponent[0] : undefined
}
