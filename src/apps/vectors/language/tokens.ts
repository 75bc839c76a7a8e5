import { fromSubscript } from '../../../engines/text/scripts.ts'
import { VectorError } from '../algebra/error.ts'
import { LETTER } from './names.ts'

export interface VectorToken {
  t: 'num' | 'id' | 'op' | 'end'
  v: string
  pos: number
  end: number
  /** The name that a number's exponent could be taken for: e1 in 2e1, e in 2e+3v. */
  hides?: string
}

/** A comma between digits is decimal where it can part nothing: outside all brackets, and in a list that uses `;`. */
export function normalizeCommandText(typed: string): string {
  const text = fromSubscript(typed)
    .replaceAll('−', '-')
    .replaceAll('º', '°')
    .replace(/[⋅•]/g, '·')
    .replaceAll('²', '^2')
  if (!/\d,\d/.test(text)) return text
  type Group = { hasSemicolon: boolean; parent?: Group }
  const outside: Group = { hasSemicolon: false }
  let open = outside
  const groupAt = text.split('').map((sign) => {
    if ('([<'.includes(sign)) open = { hasSemicolon: false, parent: open }
    else if (')]>'.includes(sign)) open = open.parent ?? outside
    else if (sign === ';') open.hasSemicolon = true
    return open
  })
  const usesSemicolons = (group?: Group): boolean =>
    !!group && (group.hasSemicolon || usesSemicolons(group.parent))
  return text.replace(/(?<=\d),(?=\d)/g, (_, at) =>
    groupAt[at] === outside || usesSemicolons(groupAt[at]) ? '.' : ',',
  )
}

/** The tokens of a normalised text; the last is `end`. */
export function tokenizeVectorCommand(text: string): VectorToken[] {
  const tokens: VectorToken[] = []
  for (const { 0: whole, 1: number, 2: exponent, 3: name, 4: sign, index: pos } of text.matchAll(TOKEN)) {
    const end = pos + whole.length
    if (whole === '.' || (number && text[end] === '.')) {
      throw new VectorError(`Número mal escrito cerca de «${text.slice(pos, pos + 6)}».`)
    }
    if (number) tokens.push({ t: 'num', v: number, pos, end, hides: hiddenName(exponent, text[end]) })
    else if (name) tokens.push({ t: 'id', v: name.replace('_', ''), pos, end })
    else if (sign) tokens.push({ t: 'op', v: sign === ':=' ? '=' : sign === ';' ? ',' : sign, pos, end })
    else throw new VectorError(`No entiendo el símbolo «${whole}».`)
  }
  return [...tokens, { t: 'end', v: '', pos: text.length, end: text.length }]
}

/** The names in a text, also in one that cannot be read. */
export const namesIn = (text: string): string[] =>
  [...normalizeCommandText(text).matchAll(TOKEN)].flatMap((match) => match[3]?.replace('_', '') ?? [])

/** The text with another name for an object, set apart from what it would run together with. */
export function renameInText(typed: string, from: string, to: string): string {
  if (!namesIn(typed).includes(from)) return typed
  const text = normalizeCommandText(typed)
  return text.replace(TOKEN, (whole, _number, _exponent, name, _sign, at) => {
    if (name?.replace('_', '') !== from) return whole
    const [before, after] = [text[at - 1] ?? '', text[at + whole.length] ?? '']
    const joinsBefore = /^e/i.test(to) && /[\d.]/.test(before)
    return (joinsBefore ? ' ' : '') + to + (IS_LETTER.test(after) ? ' ' : '')
  })
}

const TOKEN = new RegExp(
  `((?:\\d+(?:\\.\\d*)?|\\.\\d+)([eE][+-]?\\d+)?)|(${LETTER}+(?:_?\\d+)?)|(:=|[-+*/^·×(),[\\]<>|=√°;])|\\S`,
  'gu',
)
const IS_LETTER = new RegExp(LETTER)

function hiddenName(exponent = '', next = ''): string | undefined {
  if (!/[+-]/.test(exponent)) return exponent || undefined
  return IS_LETTER.test(next) ? exponent[0] : undefined
}
