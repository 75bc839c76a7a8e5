import { FormulaError } from '../../../engines/tree/formula-error.ts'
import { columnIndex, type Place } from './address.ts'

/** A cell as a formula names it: `ac` and `ar` say that a "$" fixes its column or its row. */
export interface Reference extends Place {
  ac: boolean
  ar: boolean
}

/** A reference found in a formula. A single cell is both of its corners; of whole columns only `c` tells. */
export interface ReferenceTarget {
  sheet: string | null
  kind: 'ref' | 'range' | 'cols'
  a: Reference
  b: Reference
}

/**
 * What a formula has that other lines have not, with its place in the text. A reference begins `at` its first letter, behind
 * the name of its sheet.
 */
export type Piece = { start: number; end: number } & (
  | { kind: 'text' | 'word' | 'function' | 'sign'; text: string }
  | (ReferenceTarget & { at: number })
)

/** A lone "=" is a text. */
export const isFormula = (raw: string) => raw.length > 1 && raw[0] === '='

/** Those of the text after the "=". Throws a `FormulaError`. */
export function piecesOf(written: string): Piece[] {
  const text = written.replace(/[“”]/g, '"').replace(/[‘’]/g, "'")
  return [...text.matchAll(PIECE)].flatMap(({ 0: found, index: start, groups }): Piece[] => {
    const end = start + found.length
    const { quoted, sheet, first, colon, last, columns, word, sign, stray } = groups!
    if (stray) throw new FormulaError(strayMessage(stray, text.slice(start)))
    if (quoted)
      return [{ kind: 'text', text: written.slice(start + 1, end - 1).replaceAll('""', '"'), start, end }]
    if (sign) return [{ kind: 'sign', text: sign, start, end }]
    if (word) {
      const isCalled = /^\s*\(/.test(text.slice(end, end + 9))
      // "7 mod 3", as the keypad writes it, and "12 x 1,21"; MOD(7;3) is a call.
      const [before, after] = [text.slice(0, start), text.slice(end)]
      const isBehindValue = /[^-+*/^&=<>(;,\s]\s*$/.test(before)
      const operator =
        isBehindValue && /^mod$/i.test(word) && after[0] !== '('
          ? 'mod'
          : isBehindValue && /^x$/i.test(word) && /\s$/.test(before) && /^\s+[-+−]?[\d.(√$\p{L}]/u.test(after)
            ? '×'
            : undefined
      return [
        { kind: operator ? 'sign' : isCalled ? 'function' : 'word', text: operator ?? word, start, end },
      ]
    }
    if (!first && !columns) return []
    if (colon && !last) throw new FormulaError('Un rango se escribe como A1:B10.')
    const [a, b] = columns ? columns.split(':').map(wholeColumn) : [first!, last ?? first!].map(referenceTo)
    return [
      {
        ...{ kind: columns ? 'cols' : last ? 'range' : 'ref', a: a!, b: b!, start, end },
        sheet: sheet ? sheet.replace(/^'|'$/g, '').replaceAll("''", "'") : null,
        at: end - found.slice(sheet ? sheet.length + 1 : 0).trimStart().length,
      },
    ]
  })
}

/** What stands before a reference into the sheet of that name. */
export const sheetPrefix = (name: string): string =>
  ALONE.test(name) ? `${name}!` : `'${name.replaceAll("'", "''")}'!`

const WORD = String.raw`\p{L}[\p{L}\d._]*`
const ALONE = new RegExp(`^${WORD}$`, 'u')
/** Not the start of a longer word, nor the name of a function or a sheet. */
const CELL = String.raw`\$?[a-z]{1,2}\$?\d+(?![\p{L}\d._(]|![$\p{L}])`
const QUOTED_NAME = "'(?:[^']|'')*'"
/** Numbers are left to the common reader, the E5 of 2E5 with them. */
const PIECE = new RegExp(
  [
    String.raw`\d[\d.]*(?:'\d+)?(?:e[-+]?\d+)?`,
    '(?<quoted>"(?:[^"]|"")*")',
    String.raw`(?:(?<sheet>${QUOTED_NAME}|${WORD})!\s*)?(?:(?<first>${CELL})(?:(?<colon>\s*:\s*)(?<last>${CELL})?)?|(?<columns>[a-z]{1,2}\s*:\s*[a-z]{1,2})(?![\p{L}\d._(!]))`,
    `(?<stray>(?:${WORD}|${QUOTED_NAME})!|["'$#@~?_{}[\\]\\\\])`,
    `(?<word>${WORD})`,
    '(?<sign><>|[<>]=|[=&±]|[⁰¹²³⁴-⁹⁺⁻]+(?!√))',
  ].join('|'),
  'giu',
)

function referenceTo(written: string): Reference {
  const [, ac, letters, ar, row] = /(\$?)([a-z]+)(\$?)(\d+)/i.exec(written)!
  return { c: columnIndex(letters!), r: Number(row) - 1, ac: Boolean(ac), ar: Boolean(ar) }
}

const wholeColumn = (letters: string): Reference => ({
  c: columnIndex(letters.trim()),
  r: 0,
  ac: false,
  ar: true,
})

function strayMessage(stray: string, rest: string): string {
  const name = stray.slice(0, -1)
  if (name) return `Después de «${stray}» va una celda o un rango, como ${stray}A1 o ${stray}A2:A9.`
  if (stray === '"') return 'Falta cerrar las comillas.'
  if (stray === '$') return '«$» solo puede ir en una referencia, como $A$1.'
  const [quoted] = new RegExp(`^${QUOTED_NAME}`).exec(rest) ?? []
  if (quoted) return `Después de ${quoted} va «!» y una celda, como ${quoted}!A1.`
  return stray === "'"
    ? 'Falta cerrar la comilla del nombre de la hoja.'
    : `No entiendo el carácter «${stray}».`
}
