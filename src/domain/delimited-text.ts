import { plainNumeral } from '../engines/tree/plain-numeral.ts'
import { isDoubtful } from '../engines/typed/doubtful-numerals.ts'

/** Tables as text: what spreadsheets put on the clipboard, and CSV files. */

/** A space stands for any run of blanks. */
export type Delimiter = '\t' | ';' | ',' | ' '

/** Before a file's text it tells an office spreadsheet that the file is UTF-8. The reader drops it. */
export const BYTE_ORDER_MARK = '\uFEFF'

export interface TextOrigin {
  /** A chosen file, not the clipboard: equally many commas on every line are then columns. */
  file?: boolean
  /** Numbers may be set apart by blanks alone. */
  blanks?: boolean
}

/** What sets the fields of a text apart. A single column, decimal commas and all, is reported as ";". */
export function detectDelimiter(text: string, { file, blanks }: TextOrigin = {}): Delimiter {
  const lines = normalized(text)
    .replace(QUOTED_FIELD, '$1""')
    .split('\n')
    .filter((line) => line.includes('\t') || line.trim())
  const head = lines.slice(0, 10).join('\n')
  if (head.includes('\t')) return '\t'
  const semicolons = count(head, ';')
  if (semicolons > 0 && semicolons >= count(head, ',') / 2) return ';'

  const [first = ''] = lines
  const data = first.includes(',') || NUMBERS.test(first) ? lines : lines.slice(1)
  if (!data.some((line) => line.includes(','))) {
    return blanks && data.some((line) => TWO_NUMBERS.test(line)) ? ' ' : ';'
  }
  if (data.every((line) => ONE_VALUE.test(line))) {
    return file && lines.every((line) => count(line, ',') === count(first, ',')) ? ',' : ';'
  }
  return blanks && data.every((line) => NUMBERS.test(line)) ? ' ' : ','
}

/**
 * The rows of a text, their fields untrimmed; numbers with a decimal comma come back with a point. Where the other
 * numbers show which mark is the decimal one, "1.250" is read as they are; else it stays as it was written.
 * An empty line is a row of one empty field, so that the rows below keep their places.
 */
export function parseDelimitedText(text: string, delimiter = detectDelimiter(text)): string[][] {
  const plain = normalized(text)
  const rows = delimiter === ' ' ? splitAtBlanks(plain) : splitAt(plain, delimiter)
  const decimal = decimalMark(rows)
  for (const row of rows) {
    for (const [i, field] of row.entries()) {
      const written = field.trim()
      if (isDoubtful(written)) {
        if (decimal) row[i] = written.replace(/[.,]/, written.includes(decimal) ? '.' : '')
      } else if (field.includes(',')) row[i] = plainNumeral(written) ?? field
    }
  }
  return rows
}

/** The decimal mark of a table's numbers, unless they leave it open (1.250 alone) or disagree. */
export function decimalMark(rows: readonly (readonly string[])[]): '.' | ',' | undefined {
  const found = new Set<string>()
  for (const row of rows) {
    for (const field of row) {
      const [, whole, mark, decimals] = MARKED_NUMBER.exec(field) ?? []
      if (whole === undefined) continue
      const other = mark === ',' ? '.' : ','
      if (
        whole.includes(other) ||
        (!whole.includes(mark!) && !(/^[1-9]\d{0,2}$/.test(whole) && decimals!.length === 3))
      )
        found.add(mark!)
      else if (whole.includes(mark!)) found.add(other)
    }
  }
  return found.size === 1 ? ([...found][0] as '.' | ',') : undefined
}

/** Without the lines of remarks that data loggers write, which begin with "#" or "/". "#N/A" is a datum. */
export function withoutRemarks(text: string): string {
  return normalized(text).replace(/^ *[#/].*\n?/gm, (line) => (isRemark(line) ? '' : line))
}

export interface DelimitedFormat {
  delim?: '\t' | ';'
  decimalComma?: boolean
  lineBreak?: '\n' | '\r\n'
}

/** A text that `parseDelimitedText` reads back as the same rows. Texts for a file go through `guardText` first. */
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
  // In a narrow table, the commas inside the fields could pass for its delimiter.
  return detectDelimiter(text, { file: true }) === ',' ? write((field) => /["\n\r\t,;]/.test(field)) : text
}

/** Keeps an office spreadsheet from running a text as a formula. Not for numbers or measures. */
export const guardText = (text: string) => (/^'*[-+=@]/.test(text) ? `'${text}` : text)

/** Undoes `guardText`. */
export const unguardText = (field: string) => (/^'+[-+=@]/.test(field) ? field.slice(1) : field)

const NUMBER = String.raw`[-+−]?(?:\d{1,3}(?:\.\d{3})+,\d+|\d+(?:[.,]\d+)?|\.\d+)(?:[eE][-+]?\d+)?`
const ERROR_CODE = '#(?:N/[AD]|[¡¿]?[A-Z][A-Z/0]*[!?])'
const DATUM = String.raw`(?:${NUMBER}(?:/\d+)?|${ERROR_CODE})`
/** A number, perhaps with its uncertainty and its unit; or the code of a missing one. */
const ONE_VALUE = new RegExp(String.raw`^\s*${DATUM}(?: ?± ?${NUMBER})?(?: [\p{L}°][^,]*| ?[%°])?\s*$`, 'u')
const NUMBERS = new RegExp(String.raw`^\s*${DATUM}(?:\s+${DATUM})*\s*$`)
const TWO_NUMBERS = new RegExp(String.raw`(?:^|\s)${DATUM}\s+${DATUM}(?:\s|$)`)
const STARTS_WITH_CODE = new RegExp(`^ *${ERROR_CODE}`)
/** Its last mark, and what stands on both sides of it. */
const MARKED_NUMBER = /^\s*[-+−]?([\d.,]*)([.,])(\d+)(?:[eE][-+]?\d+)?\s*$/
const POINT_NUMBER = /^[-+]?\d*\.\d+(?:[eE][-+]?\d+)?$/
const QUOTED_FIELD = /(^|[\t;,\n])"[^"]*(?:""[^"]*)*"/g

const normalized = (text: string) => text.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n')

const count = (text: string, sign: string) => text.split(sign).length - 1

const isRemark = (line: string) => /^ *[#/]/.test(line) && !STARTS_WITH_CODE.test(line)

function splitAt(text: string, delimiter: string): string[][] {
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
    while (at < text.length && text[at] !== delimiter && text[at] !== '\n') at++
    row.push(field + text.slice(start, at))
    if (text[at] === delimiter) continue
    rows.push(row)
    row = []
  }
  return rows
}

/** The data say how many columns there are: the title "t (s) x (m)" makes two, and no line of words makes more. */
function splitAtBlanks(text: string): string[][] {
  const lines = text.replace(/\n$/, '').split('\n')
  const rows = lines.map((line) => line.trim().split(/\s+(?![\s([])/))
  const width = rows.reduce((most, row, i) => {
    const isData = (i === 0 ? NUMBERS : TWO_NUMBERS).test(lines[i]!)
    return isData ? Math.max(most, row.length) : most
  }, 1)
  return rows.map((row) =>
    (row.length > width ? [...row.slice(0, width - 1), row.slice(width - 1).join(' ')] : row).map((field) =>
      field.replace(/^"(.*)"$/, '$1'),
    ),
  )
}
