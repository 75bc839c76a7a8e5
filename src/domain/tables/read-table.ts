import { commonMark, isDoubtful, otherMark, shownMark } from '../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../engines/tree/plain-numeral.ts'
import { isDayAndMonth, isMoney, readDatum } from './datum.ts'
import { plainLines, splitTable } from './delimited-text.ts'
import { type Delimiter, decimalCommas, detectDelimiter, groupedColumn } from './separators.ts'

/** What a text may leave open. */
export interface TableFormat {
  delimiter?: Delimiter
  decimal?: '.' | ','
  /** (120,50) is no negative amount. */
  hasPlainBrackets?: boolean
}

/** How a table was read where it has another reading, and what reads it that way. */
export interface Doubt {
  text: string
  /** What whoever meant the other reading says. */
  objection: string
  other: TableFormat
}

export interface ReadTable {
  rows: string[][]
  /** The decimal mark of its numbers, where they show one. */
  decimal?: string | undefined
  doubt?: Doubt | undefined
}

/**
 * The rows of a pasted or imported text, their fields untrimmed; numbers with a decimal comma come back with a point. Where
 * other numbers show which mark is the decimal one, "1.250" is read as they are; else as most would mean it. Of both a doubt tells,
 * unless it is a decimal as they are.
 */
export function readTable(
  text: string,
  { isFile = false, ...format }: TableFormat & { isFile?: boolean } = {},
): ReadTable {
  const plain = plainLines(text)
  const delimiter = format.delimiter ?? detectDelimiter(plain)
  const rows = splitTable(plain, delimiter).map((row) => row.map(withoutNotes))
  const negative = format.hasPlainBrackets ? undefined : settleBrackets(rows)
  const { decimal, guessed, settled } = settleRows(rows, format.decimal)
  for (const row of rows) {
    for (const [i, field] of row.entries()) if (field.includes(',')) row[i] = plainNumeral(field) ?? field
  }
  keepDates(rows)
  const columns = format.delimiter ? undefined : columnDoubt(plain, rows, isFile)
  return { rows, decimal, doubt: guessed ?? negative ?? columns ?? settled }
}

/** The same for a column of single fields: what they would be read as if they had been pasted together. */
export function settleColumn(fields: readonly string[]): string[] {
  const rows = fields.map((field) => [field])
  settleRows(rows)
  return rows.map(([field]) => field!)
}

/** Accounts write −120 as (120). Where a column has only (1), (2), …, they count its rows. */
function settleBrackets(rows: string[][]): Doubt | undefined {
  const bracketed: { row: string[]; i: number; negative: string }[] = []
  const numeric = new Set<number>()
  for (const row of rows) {
    for (const [i, field] of row.entries()) {
      const [, before, amount, after] = BRACKETED.exec(field) ?? []
      const negative = `-${before}${amount}${after}`
      const isBracketed = amount !== undefined && readDatum(negative) !== null
      if (isBracketed) bracketed.push({ row, i, negative })
      if (isBracketed ? !/^\s*\(\d+\)/.test(field) : !numeric.has(i) && readDatum(field) !== null)
        numeric.add(i)
    }
  }
  const amounts = bracketed.filter(({ i }) => numeric.has(i))
  const written = amounts[0] && amounts[0].row[amounts[0].i]!.trim()
  for (const { row, i, negative } of amounts) row[i] = negative
  return written === undefined
    ? undefined
    : {
        text: `«${written}» se lee como número negativo`,
        objection: 'No es negativo',
        other: { hasPlainBrackets: true },
      }
}

const BRACKETED = /^\s*([^\s\d(]*)\s*\(([^()]+)\)\s*([^\s\d)]*)\s*$/

/** A field that holds a number, perhaps with its uncertainty, its unit or its currency. */
const NUMBER_FIELD =
  /^\s*(?:\p{Lu}{0,3}\p{Sc}\s*)?[-+−–]?\s*(?:\p{Lu}{0,3}\p{Sc}\s*)?([\d.,]*\d)(?:\s*±\s*([\d.,]*\d))?(?:[eE][-+]?\d+)?(?:\s*[^\s\d.,:/-]\S*)?\s*$/u

const numeralsIn = (field: string) => (NUMBER_FIELD.exec(field)?.slice(1) ?? []).filter(Boolean)

/** 39.821[2], as encyclopedias annotate their numbers. */
function withoutNotes(field: string): string {
  const [, datum] = /^([^[\]]+)(?:\[[^[\]]{1,9}\])+\s*$/.exec(field) ?? []
  return datum && numeralsIn(datum).length ? datum : field
}

const isOpen = (field: string) =>
  /[.,]\d{3}(?!\d)/.test(field) && numeralsIn(field).some(isDoubtful) && !isMoney(field)

/** The decimal marks that the numbers of a field show. */
const marksIn = (field: string) =>
  isMoney(field) && numeralsIn(field).some(isDoubtful)
    ? [readDatum(field)! >= 1000 ? otherMark(/[.,]/.exec(field)![0]) : undefined]
    : numeralsIn(field).map(shownMark)

const markOfFields = (fields: readonly string[]) => commonMark(fields.flatMap(marksIn))

/** Reads every "1.250" by the numbers of its column, then by those of the table, and at last by a guess. */
function settleRows(
  rows: string[][],
  given?: string,
): { decimal?: string | undefined; guessed?: Doubt; settled?: Doubt } {
  if (!rows.some((row) => row.some(isOpen)))
    return { decimal: given ?? markOfFields(rows.slice(0, 1000).flat()) }
  const width = rows.reduce((most, row) => Math.max(most, row.length), 0)
  const columns = Array.from({ length: width }, (_, i) => rows.map((row) => row[i] ?? ''))
  const open = columns.map((column) => column.filter(isOpen))
  const whole = given ?? markOfFields(rows.flat())
  const guess = guessMark(columns.filter((_, i) => open[i]!.length))
  const doubts: { guessed?: Doubt; settled?: Doubt } = {}
  for (const [i, column] of columns.entries()) {
    if (!open[i]!.length) continue
    const sure = given ?? markOfFields(column) ?? whole
    const decimal = sure ?? guess
    const settle = (numeral: string) => numeral.replace(/[.,]/, numeral.includes(decimal) ? '.' : '')
    for (const row of rows) {
      if (!isOpen(row[i] ?? '')) continue
      const settled = row[i]!.replace(/[\d.,]*\d/g, (numeral) =>
        isDoubtful(numeral) ? settle(numeral) : numeral,
      )
      if (readDatum(settled) !== null || /[±\p{L}°]/u.test(settled)) row[i] = settled
    }
    const written = open[i]!.flatMap(numeralsIn).find(
      (numeral) => isDoubtful(numeral) && !(sure && numeral.includes(sure)),
    )
    if (written && !given)
      doubts[sure ? 'settled' : 'guessed'] ??= numeralDoubt(written, settle(written), decimal)
  }
  return { decimal: whole ?? guess, ...doubts }
}

/** The decimal mark of numbers that all have three digits after their only mark. */
function guessMark(columns: readonly string[][]): '.' | ',' {
  const numerals = columns.flat().flatMap(numeralsIn)
  const open = numerals.filter(isDoubtful)
  const hasPoints = open.some((numeral) => numeral.includes('.'))
  // 850 beside 1.250 was not measured to three decimals.
  const areThousands = numerals.some((numeral) => /^[1-9]\d\d$/.test(numeral))
  const isMixed = hasPoints && open.some((numeral) => numeral.includes(','))
  return isMixed || areThousands === hasPoints ? ',' : '.'
}

function numeralDoubt(written: string, read: string, decimal: string): Doubt {
  const isGrouped = !written.includes(decimal)
  return {
    text: `«${written}» se lee como ${Number(read)}`,
    objection: isGrouped ? 'Son decimales' : 'Son miles',
    other: { decimal: otherMark(decimal) },
  }
}

/** Lines like 1,250,300, or in a file like 1,5, may also hold several columns of whole numbers. */
function columnDoubt(text: string, rows: readonly string[][], isFile: boolean): Doubt | undefined {
  if (rows.some((row) => row.length > 1)) return undefined
  const lines = text.split('\n').filter((line) => line.trim())
  const isPair = isFile && lines.length > 1 && lines.every((line) => decimalCommas(line).size === 1)
  if (!isPair && groupedColumn(lines) !== 'likely') return undefined
  return {
    text: `«${lines.find((line) => line.includes(','))!.trim()}» se lee como un solo número`,
    objection: 'Son varias columnas',
    other: { delimiter: ',' },
  }
}

/** In a column with 02/05, 12/11 is a day too, and no quotient. */
function keepDates(rows: string[][]): void {
  const dated = new Set(rows.flatMap((row) => row.flatMap((field, i) => (isDayAndMonth(field) ? i : []))))
  for (const row of rows) {
    for (const i of dated) if (/^\s*\d\d?\/\d\d?\s*$/.test(row[i] ?? '')) row[i] = `'${row[i]!.trim()}`
  }
}
