import { columnIndex, type Place } from './address.ts'

/** A formula that cannot be read, told in a Spanish sentence. */
export class FormulaError extends Error {
  override name = 'FormulaError'
}

/** A cell as a formula names it: `ac` and `ar` say that a "$" fixes its column or its row. */
export interface Reference extends Place {
  ac: boolean
  ar: boolean
}

type TokenContent =
  { t: 'sheet' | 'str' | 'id' | 'op'; v: string } | { t: 'num'; v: number } | ({ t: 'ref' } & Reference)

/** `start` and `end` are offsets in the text after the leading "=". */
export type FormulaToken = TokenContent & { start: number; end: number }

/** A lone "=" is a text. */
export const isFormula = (raw: string) => raw.length > 1 && raw[0] === '='

export function tokenizeFormula(written: string): FormulaToken[] {
  const text = written.replace(/[^ -~]/g, (sign) => LOOK_ALIKES.get(sign) ?? sign)
  const tokens: FormulaToken[] = []
  let at = 0

  function take(pattern: RegExp) {
    pattern.lastIndex = at
    const found = pattern.exec(text)
    if (found) at = pattern.lastIndex
    return found
  }

  function quoted(mark: string, unclosed: string): string {
    let end = text.indexOf(mark, at + 1)
    while (end >= 0 && text[end + 1] === mark) end = text.indexOf(mark, end + 2)
    if (end < 0) throw new FormulaError(unclosed)
    const inner = written.slice(at + 1, end).replaceAll(mark + mark, mark)
    at = end + 1
    return inner
  }

  function next(): TokenContent {
    const operator = take(OPERATOR)
    if (operator) return { t: 'op', v: { '≤': '<=', '≥': '>=', '≠': '<>' }[operator[0]] ?? operator[0] }
    if (text[at] === '"') return { t: 'str', v: quoted('"', 'Falta cerrar las comillas.') }
    if (text[at] === "'") {
      const v = quoted("'", 'Falta cerrar la comilla del nombre de la hoja.')
      if (take(/!/y)) return { t: 'sheet', v }
      throw new FormulaError(`Después de '${v}' va «!» y una celda, como '${v}'!A1.`)
    }
    const number = take(NUMBER)
    if (number) return { t: 'num', v: Number(number[0]) }
    const cell = take(MARKED_CELL) ?? take(PLAIN_CELL)
    if (cell)
      return { t: 'ref', c: columnIndex(cell[2]!), r: Number(cell[4]) - 1, ac: !!cell[1], ar: !!cell[3] }
    // "7 mod 3", as the keypad writes it; MOD(7;3) is a call.
    const remainder = endsOperand(tokens.at(-1)) && take(REMAINDER)
    if (remainder) return { t: 'op', v: 'mod' }
    const word = take(WORD)
    if (word) return { t: take(/!/y) ? 'sheet' : 'id', v: word[0] }
    if (text[at] === '$') throw new FormulaError('«$» solo puede ir en una referencia, como $A$1.')
    throw new FormulaError(`No entiendo el carácter «${String.fromCodePoint(text.codePointAt(at)!)}».`)
  }

  for (take(BLANKS); at < text.length; take(BLANKS)) {
    const start = at
    tokens.push(Object.assign(next(), { start, end: at }))
  }
  return tokens
}

export const endsOperand = (token: FormulaToken | undefined) =>
  token !== undefined && (token.t !== 'op' || /[)%!²³°]/.test(token.v))

export const isOperator = (token: FormulaToken | undefined, sign: string) =>
  token?.t === 'op' && token.v === sign

/** The two columns, as typed, when the tokens from `at` on are a range of whole columns such as A:C. */
export function columnRangeAt(tokens: readonly FormulaToken[], at: number): [number, number] | null {
  if (!isOperator(tokens[at + 1], ':')) return null
  const [first, last] = [tokens[at], tokens[at + 2]].map((token) =>
    token?.t === 'id' && /^[a-z]{1,2}$/i.test(token.v) ? columnIndex(token.v) : -1,
  )
  return first! >= 0 && last! >= 0 ? [first!, last!] : null
}

/** What stands before a reference into the sheet of that name. */
export function sheetPrefix(name: string): string {
  WORD.lastIndex = 0
  return WORD.exec(name)?.[0] === name ? `${name}!` : `'${name.replaceAll("'", "''")}'!`
}

/** Signs of pasted texts and of the keypad, each with the one that it looks like. */
const LOOK_ALIKES = new Map(
  ['×·⋅∙*', '÷∕/', '−–—-', '“”"', "‘’'", 'º°'].flatMap((signs) =>
    [...signs.slice(0, -1)].map((sign) => [sign, signs.at(-1)!] as const),
  ),
)

const BLANKS = /\s*/y
const OPERATOR = /<=|>=|<>|[-+*/^&=<>(),;:%±!√²³°≤≥≠]/y
const NUMBER = /(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?/iy
const REMAINDER = /mod(?![\p{L}\d._(!])/iuy
const WORD = /\p{L}[\p{L}\d._]*/uy
const MARKED_CELL = /(?=[a-z]{0,2}\$)(\$?)([a-z]{1,2})(\$?)(\d+)/iy
/** Not the start of a longer word, nor the name of a function or a sheet. */
const PLAIN_CELL = /()([A-Za-z]{1,2})()(\d+)(?![\p{L}\d._(]|![$\p{L}])/uy
