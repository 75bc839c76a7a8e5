import {
  BYTE_ORDER_MARK,
  decimalMark,
  detectDelimiter,
  guardText,
  parseDelimitedText,
  unguardText,
  withoutRemarks,
  writeDelimitedText,
} from '../../../domain/delimited-text.ts'
import { decimalDoubt } from '../../../engines/typed/doubtful-numerals.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import {
  type Cell,
  type DataLists,
  dropExampleData,
  hasData,
  MAX_ROWS,
  STATS_LISTS,
  trimList,
} from './lists.ts'

/** The lists as text: a typed cell, a pasted table, a CSV file. */

/** A number; null for a blank text; NaN for anything else. */
export const parseCellNumber = (text: string): Cell => readNumeral(text) ?? (text.trim() ? Number.NaN : null)

/**
 * Writes the table of a text into the lists, from a cell on; from the first row it replaces them. Gives what to tell
 * the user; null when the text holds no number, and then nothing has changed.
 */
export function pasteColumns(
  data: DataLists,
  text: string,
  { r, c, file = false }: { r: number; c: number; file?: boolean },
): { text: string; kind: 'ok' | 'info' } | null {
  const { columns, titles, bad, doubt } = readPastedColumns(text, file)
  if (!columns.some(hasData)) return null
  const wasExample = dropExampleData(data)
  const used = STATS_LISTS.slice(c, c + columns.length)
  const replaces = r === 0 && used.some((name) => data.lists[name].length)
  let [rows, below, cut] = [0, 0, 0]
  for (const [j, name] of used.entries()) {
    const column = columns[j]!.slice(0, MAX_ROWS - r)
    const old = r === 0 ? [] : data.lists[name]
    const after = old.slice(r + column.length)
    data.lists[name] = Array.from({ length: r }, (_, i) => old[i] ?? null).concat(column, after)
    trimList(data.lists[name])
    if (titles[j]) data.titles[name] = titles[j]
    rows = Math.max(rows, column.length)
    cut = Math.max(cut, columns[j]!.length - column.length)
    below = Math.max(below, after.filter((cell) => cell !== null).length)
  }

  const beyond = columns.slice(used.length).filter(hasData).length
  const losses = [
    bad && `${bad} celda(s) no numéricas quedaron vacías`,
    below && `debajo siguen ${below} valor(es) anteriores`,
    beyond && `${beyond} columna(s) no cupieron después de L6`,
    cut && `${cut} fila(s) no cupieron (máximo 500 000)`,
  ].filter(Boolean)
  const before = wasExample ? ['se quitaron los datos de ejemplo'] : replaces ? ['reemplaza la lista'] : []
  return {
    text: `${[`Pegado: ${used.length} columna(s), ${rows} fila(s)`, ...before, ...losses].join('; ')}.${doubt ? ` ${doubt}` : ''}`,
    kind: losses.length || doubt ? 'info' : 'ok',
  }
}

/** The lists that hold cells, as Spanish spreadsheets read them; empty when there is none. */
export function buildListsCsv({ lists, titles }: DataLists): string {
  const names = STATS_LISTS.filter((name) => lists[name].length)
  if (!names.length) return ''
  let header = names.map((name) => guardText(titles[name] || name))
  // A title that is a number, such as a year, would be read back as a datum.
  header = header.map((title, i) => (isTitle(title) ? title : `${names[i]} (${title})`))
  const length = Math.max(...names.map((name) => lists[name].length))
  const rows = Array.from({ length }, (_, i) => names.map((name) => String(lists[name][i] ?? '')))
  return (
    BYTE_ORDER_MARK +
    writeDelimitedText([header, ...rows], { delim: ';', decimalComma: true, lineBreak: '\r\n' })
  )
}

/** `bad` counts the cells that are no numbers; they are left empty. `doubt` tells of a number with two readings. */
function readPastedColumns(raw: string, file: boolean) {
  const text = withoutRemarks(raw)
  const delimiter = detectDelimiter(text, { file, blanks: true })
  let rows = parseDelimitedText(text, delimiter)
  const first = rows.findIndex((row) => row.some((field) => field.trim()))
  const header = rows[first] && isHeading(rows[first]) ? rows[first] : []
  if (header.length) rows = rows.slice(first + 1)

  const columns = header.map((): Cell[] => [])
  const isSettled = decimalMark(rows) !== undefined
  let doubt: string | undefined
  let bad = 0
  for (const [i, row] of rows.entries()) {
    for (const [j, field] of row.entries()) {
      const value = parseCellNumber(field)
      if (!isSettled) doubt ??= decimalDoubt(field.trim())
      columns[j] ??= []
      if (Number.isNaN(value)) bad++
      else if (value !== null) {
        const column = columns[j]
        while (column.length < i) column.push(null)
        column.push(value)
      }
    }
  }
  // An exported list without a title is headed by its name.
  const titles = header.map((field) =>
    unguardText(field.trim())
      .replace(/^L[1-6]$/, '')
      .slice(0, 200),
  )
  return { columns, titles, bad, doubt }
}

/** What spreadsheets write for a value that is missing: #N/A, #¡DIV/0! */
const ERROR_CODE = /^\s*#(N\/[AD]|\S+[!?])\s*$/

/** A row of titles holds no number: one would be the first datum of its column. */
const isHeading = (row: readonly string[]) =>
  row.some(isTitle) && row.every((field) => !Number.isFinite(parseCellNumber(field) ?? Number.NaN))

const isTitle = (field: string) => Number.isNaN(parseCellNumber(field)) && !ERROR_CODE.test(field)
