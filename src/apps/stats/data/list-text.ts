import { convertTo } from '../../../domain/quantities/convert.ts'
import { makeQuantity } from '../../../domain/quantities/quantity.ts'
import { readTypedMeasure } from '../../../domain/quantities/typed-measure.ts'
import type { Unit } from '../../../domain/quantities/units/unit.ts'
import { readDatum } from '../../../domain/tables/datum.ts'
import {
  BYTE_ORDER_MARK,
  guardText,
  plainLines,
  unguardText,
  withoutRemarks,
  writeDelimitedText,
} from '../../../domain/tables/delimited-text.ts'
import { type Doubt, readTable, type TableFormat } from '../../../domain/tables/read-table.ts'
import { withRowsAsColumns } from '../../../domain/tables/rows-as-columns.ts'
import { runningList } from '../../../domain/tables/running-list.ts'
import { dropExampleData, type StatsState } from '../state.ts'
import {
  type Cell,
  type DataLists,
  frequenciesOf,
  hasData,
  type ListName,
  MAX_ROWS,
  replaceList,
  STATS_LISTS,
  trimList,
} from './lists.ts'

/** The lists as text: a typed cell, a pasted table, a CSV file. */

/** A number; null for a blank text; NaN for anything else. */
export const parseCellNumber = (text: string): Cell => readDatum(text) ?? (text.trim() ? Number.NaN : null)

export interface PasteOptions extends TableFormat {
  isFile?: boolean
}

/** What to tell of a paste, and what it left open. */
export interface PasteReport {
  text: string
  kind: 'ok' | 'info'
  /** The decimal mark of its numbers, where they show one. */
  decimal: string | undefined
  doubt: Doubt | undefined
}

/**
 * Writes the table of a text into the lists, from a cell on; from the first row, and with a heading, it replaces them. Null when the text holds
 * no number, and then nothing has changed.
 */
export function pasteColumns(
  data: StatsState,
  text: string,
  at: { r: number; c: number },
  options: PasteOptions = {},
): PasteReport | null {
  const { columns, titles, hasHeader, notes, ...reading } = readPastedColumns(text, at.r === 0, options)
  if (!columns.some(hasData)) return null
  const wasExample = dropExampleData(data)
  // With a heading come other data, wherever the last ones have left the cursor.
  const [r, c] = [hasHeader ? 0 : at.r, at.c]
  const used = STATS_LISTS.slice(c, c + columns.length)
  const replaces = r === 0 && used.some((name) => data.lists[name].length)
  let [rows, below, cut] = [0, 0, 0]
  for (const [j, name] of used.entries()) {
    const column = columns[j]!.slice(0, MAX_ROWS - r)
    const old = r === 0 ? [] : data.lists[name]
    const after = old.slice(r + column.length)
    const cells = Array.from({ length: r }, (_, i) => old[i] ?? null).concat(column, after)
    if (r === 0) replaceList(data, name, cells, titles[j])
    else {
      trimList(cells)
      data.lists[name] = cells
      if (titles[j]) data.titles[name] = titles[j]
    }
    rows = Math.max(rows, column.length)
    cut = Math.max(cut, columns[j]!.length - column.length)
    below = Math.max(below, after.filter((cell) => cell !== null).length)
  }

  const beyond = columns.slice(used.length).filter(hasData).length
  // What was chosen for a list stays with other data in it.
  const counting = used.flatMap((name) =>
    STATS_LISTS.filter((other) => frequenciesOf(data, other) === name).map(
      (other) => `${name} sigue contando como frecuencias de ${other}`,
    ),
  )
  const losses = [
    ...notes,
    ...counting,
    below && `debajo siguen ${below} valor(es) anteriores`,
    beyond && `${beyond} columna(s) no cupieron después de L6`,
    cut && `${cut} fila(s) no cupieron (máximo 500 000)`,
  ].filter(Boolean)
  const before = wasExample ? ['se quitaron los datos de ejemplo'] : replaces ? ['reemplaza la lista'] : []
  return {
    text: `${[`Pegado: ${used.length} columna(s), ${rows} fila(s)`, ...before, ...losses].join('; ')}.`,
    kind: losses.length ? 'info' : 'ok',
    ...reading,
  }
}

/** For the clipboard: these lists side by side, with their titles, as Spanish spreadsheets read them. */
export function listsText({ lists, titles }: DataLists, names: readonly ListName[]): string {
  const length = Math.max(...names.map((name) => lists[name].length))
  const rows = Array.from({ length }, (_, i) => names.map((name) => String(lists[name][i] ?? '')))
  const header = names.some((name) => titles[name])
    ? [names.map((name) => guardText(titles[name] ?? ''))]
    : []
  return writeDelimitedText([...header, ...rows], { decimalComma: true })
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

/** `notes` say what of the text is not in the columns. */
function readPastedColumns(raw: string, isFirst: boolean, { isFile, ...format }: PasteOptions) {
  const text = withRowsAsColumns(withoutRemarks(plainLines(raw)))
  const listed = isFirst || !text.includes('\t') ? runningList(text) : undefined
  const table = readTable(listed?.data ?? text, { isFile, ...format })
  const hasClasses = readClassMarks(table.rows)
  const { header, rows } = withoutHeader(listed ? table.rows.flat().map((field) => [field]) : table.rows)

  const columns: Cell[][] = header.map(() => [])
  const units: (Unit | undefined)[] = []
  /** Fields that are no numbers, by column. */
  const texts: string[][] = []
  let uncertainties = 0
  for (const [i, row] of rows.entries()) {
    for (const [j, field] of row.entries()) {
      columns[j] ??= []
      texts[j] ??= []
      let value = parseCellNumber(field)
      if (Number.isNaN(value)) {
        const measure = readTypedMeasure(field.trim())
        if (measure) {
          units[j] ??= measure.unit
          value = inColumnUnit(measure.value, measure.unit, units[j])
          if (measure.uncertainty) uncertainties++
        }
      }
      if (Number.isNaN(value)) texts[j].push(field.trim())
      else if (value !== null) {
        const column = columns[j]
        while (column.length < i) column.push(null)
        column.push(value)
      }
    }
  }
  const total = rows
    .slice(-3)
    .flat()
    .find((field) => TOTAL.test(field))
  const empty = columns.reduce((sum, column, j) => sum + (hasData(column) ? texts[j]!.length : 0), 0)
  const wordy = columns.flatMap((column, j) =>
    texts[j]?.length && !hasData(column) ? `«${header[j]?.trim() || `${texts[j][0]}…`}»` : [],
  )
  return {
    columns,
    hasHeader: header.some(Boolean),
    titles: columns.map((_, j) => titleOf(header[j] ?? listed?.title, units[j])),
    notes: [
      hasClasses && 'cada intervalo entra como su marca de clase',
      total && `la fila «${total.trim()}» cuenta como un dato más`,
      wordy.length && `las listas solo guardan números: ${wordy.join(' y ')} queda sin datos`,
      empty && `${empty} celda(s) no numéricas quedaron vacías`,
      uncertainties && `${uncertainties} incertidumbre(s) no caben en las listas`,
    ],
    decimal: table.decimal,
    doubt: table.doubt,
  }
}

/** In a column of classes, [50, 60) over [60, 70), each becomes its middle. Tells whether there is one. */
function readClassMarks(rows: string[][]): boolean {
  const columns: { row: string[]; lower: number; upper: number }[][] = []
  for (const row of rows) {
    for (const [i, field] of row.entries()) {
      const [, lower = 0, upper = 0] = CLASS.exec(field)?.map((bound) => readDatum(bound) ?? 0) ?? []
      if (lower >= upper) continue
      columns[i] ??= []
      columns[i].push({ row, lower, upper })
    }
  }
  let isFound = false
  for (const [i, classes] of columns.entries()) {
    // 60-69 follows 50-59 too.
    const isRow = classes?.every(({ lower }, k) => !k || [0, 1].includes(lower - classes[k - 1]!.upper))
    if (!isRow || classes!.length < 2) continue
    for (const { row, lower, upper } of classes!) row[i] = String((lower + upper) / 2)
    isFound = true
  }
  return isFound
}

const CLASS = /^\s*[[(\]]?\s*([\d.,]+)\s*(?:[-–−;,]|a)\s*([\d.,]+)\s*[\])[]?\s*$/

/** Of the lines above the first number, the one with the most words holds the titles. Those before it are the report's. */
function withoutHeader(rows: string[][]) {
  const firstData = rows.findIndex((row) => row.some(isDatum))
  const filled = rows.slice(0, Math.max(0, firstData)).map((row) => row.filter(isTitle).length)
  const at = filled.indexOf(Math.max(0, ...filled))
  return filled[at] ? { header: rows[at]!, rows: rows.slice(at + 1) } : { header: [], rows }
}

/** Lengths in cm and m stand in one list in the unit of the first. NaN for those of another kind. */
function inColumnUnit(value: number, unit: Unit, first: Unit): number {
  if (unit.text === first.text) return value
  try {
    return convertTo(makeQuantity(value, unit), first).value
  } catch {
    return Number.NaN
  }
}

/** An exported list without a title is headed by its name. */
function titleOf(heading = '', unit?: Unit): string {
  const title = unguardText(heading.trim()).replace(/^L[1-6]$/, '')
  const shown = unit?.text && !title.includes(unit.text) ? `${title} (${unit.text})` : title
  return shown.trim().slice(0, 200)
}

const isDatum = (field: string) =>
  Number.isFinite(parseCellNumber(field) ?? Number.NaN) || readTypedMeasure(field.trim()) !== null

const isTitle = (field: string) => field.trim() !== '' && !isDatum(field) && !MISSING.test(field)

/** What heads the last row of many tables. */
const TOTAL = /^\s*(?:total(?:es)?\b.*|suma|media|promedio)\s*$/i

/** What stands for a value that is missing: #N/A and #¡DIV/0! of spreadsheets, NP of class lists. */
const MISSING = /^\s*(?:#(?:N\/[AD]|\S+[!?])|N\.?\/?[PCAD]\.?|s\/?d|[-–—]+)\s*$/i
