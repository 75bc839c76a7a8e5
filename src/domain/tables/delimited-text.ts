import { joinThousands } from '../../engines/tree/plain-numeral.ts'
import { type Delimiter, decimalCommas, detectDelimiter } from './separators.ts'

/** Tables as text: what spreadsheets put on the clipboard, and CSV files. */

/** Before a file's text it tells an office spreadsheet that the file is UTF-8. The reader drops it. */
export const BYTE_ORDER_MARK = '\uFEFF'

/** The rows of a text, their fields as they were written. An empty line is a row of one empty field. */
export const splitTable = (text: string, delimiter: Delimiter): string[][] =>
  delimiter === ' ' ? splitAtBlanks(text) : splitAt(text, delimiter)

/** The text without what only computers see: line breaks have one form, and blanks between thousands are gone. */
export const plainLines = (text: string) =>
  joinThousands(text.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n'), '\u00a0\u2009\u202f')

/** Without the lines of remarks that data loggers write, which begin with "#" or "/". "#N/A" is a datum. */
export function withoutRemarks(text: string): string {
  return text.replace(/^ *[#/].*\n?/gm, (line) => (isRemark(line) ? '' : line))
}

export interface DelimitedFormat {
  delim?: '\t' | ';'
  decimalComma?: boolean
  lineBreak?: '\n' | '\r\n'
}

/** A text that is read back as the same rows. Texts for a file go through `guardText` first. */
export function writeDelimitedText(
  rows: readonly (readonly string[])[],
  { delim = '\t', decimalComma = false, lineBreak = '\n' }: DelimitedFormat = {},
): string {
  const write = (isUnsafe: (field: string) => boolean) => {
    const written = (field: string) => {
      const shown = decimalComma && POINT_NUMBER.test(field) ? field.replace('.', ',') : field
      return isUnsafe(shown) || isRemark(shown) ? `"${shown.replaceAll('"', '""')}"` : shown
    }
    return rows.map((row) => row.map(written).join(delim)).join(lineBreak)
  }
  const text = write((field) => /["\n\r\t]/.test(field) || field.includes(delim))
  // In a single column, the signs inside the texts could pass for its delimiter.
  const isTorn = () => splitTable(text, detectDelimiter(text)).some((row) => row.length > 1)
  return rows.every((row) => row.length < 2) && isTorn()
    ? write((field) => /["\n\r\t,; ]/.test(field) && !/^[-+]?[\d.,]+$/.test(field))
    : text
}

/** Keeps an office spreadsheet from running a text as a formula. Not for numbers or measures. */
export const guardText = (text: string) => (/^'*[-+=@]/.test(text) ? `'${text}` : text)

/** Undoes `guardText`. */
export const unguardText = (field: string) => (/^'+[-+=@]/.test(field) ? field.slice(1) : field)

const POINT_NUMBER = /^[-+]?\d*\.\d+(?:[eE][-+]?\d+)?$/

const isRemark = (line: string) => /^ *[#/](?!(?:N\/[AD]|[¡¿]?[A-Z][A-Z/0]*[!?]))/.test(line)

function splitAt(text: string, delimiter: Exclude<Delimiter, ' '>): string[][] {
  const decimals = delimiter === ', ' ? decimalCommas(text) : undefined
  const sign = delimiter[0]
  const rows: string[][] = []
  let row: string[] = []
  for (let at = 0; at < text.length || row.length; at++) {
    let field = ''
    // Between two quoted stretches stands a doubled quote.
    for (let stretch = 0; text[at] === '"'; stretch++) {
      const closing = text.indexOf('"', at + 1)
      const end = closing < 0 ? text.length : closing
      field += (stretch ? '"' : '') + text.slice(at + 1, end)
      at = end + 1
    }
    const start = at
    while (at < text.length && (text[at] !== sign || decimals?.has(at)) && text[at] !== '\n') at++
    row.push(field + text.slice(start, at))
    if (text[at] === sign) continue
    rows.push(row)
    row = []
  }
  return rows
}

/** The data say how many columns there are: the title "t (s) x (m)" makes two, and no line of words makes more. */
function splitAtBlanks(text: string): string[][] {
  const rows = text
    .replace(/\n$/, '')
    .split('\n')
    .map((line) => line.trim().split(/\s+(?![\s([])/))
  const width = rows.reduce(
    (most, row) => (row.every((field) => /\d/.test(field)) ? Math.max(most, row.length) : most),
    1,
  )
  return rows.map((row) =>
    (row.length > width ? [...row.slice(0, width - 1), row.slice(width - 1).join(' ')] : row).map((field) =>
      field.replace(/^"(.*)"$/, '$1'),
    ),
  )
}
