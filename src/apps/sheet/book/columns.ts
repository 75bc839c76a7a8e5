import { addressOf, COLUMNS, columnName, placeOf, ROWS } from '../language/address.ts'
import { isFormula } from '../language/pieces.ts'
import {
  type Amount,
  convertMeasure,
  displayUncertainty,
  isAmount,
  isMeasure,
  numericValue,
  type SheetMeasure,
} from '../values/measure.ts'
import { attempt, isSheetError } from '../values/value.ts'
import type { Analysis } from './analysis.ts'
import type { SheetResults } from './evaluate.ts'
import { readFormula } from './formula.ts'
import { summedRanges } from './remarks.ts'
import type { Cells } from './workbook.ts'

/** The numbers of a column as the chart and the statistics take them: all in the column's first unit. */
export interface Column {
  index: number
  /** "B · T (s)", or the letter alone where it begins with no title. */
  label: string
  /** Below the title. */
  firstRow: number
  /** Empty without one. */
  unit: string
  /** By row, top down; none when the column is mixed. */
  readings: Map<number, { value: number; u: number }>
  /** Its values are of different kinds, such as metres and seconds. */
  isMixed: boolean
}

export type DataPoint = [x: number, y: number, ux: number, uy: number]

/** The columns that hold at least one number or measure. */
export function numericColumns(results: SheetResults): Column[] {
  return Array.from({ length: COLUMNS }, (_, c) => readColumn(results, c)).filter((column) => column !== null)
}

/** "A · Alumno", for each column that holds words and no number below its title. */
export function columnsOfWords(results: SheetResults): string[] {
  const counts = new Map<number, number>()
  for (const [address, { value }] of results) {
    const { c, r } = placeOf(address)!
    const isWord = typeof value === 'string' && r > 0
    if (isWord || isAmount(value)) counts.set(c, isWord ? (counts.get(c) ?? 0) + 1 : Number.NaN)
  }
  return [...counts].flatMap(([c, words]) => (words > 0 ? labelOf(results, c) : []))
}

/**
 * By row, the addresses of the cells that sum up their own column, such as a total below the data: readings, like every
 * formula. Beside other columns only the rows count where one of them has a number, too.
 */
export function ownTotals(cells: Cells, { index, readings }: Column, others: readonly Column[]) {
  const isRead = (row: number) => !others.length || others.some((other) => other.readings.has(row))
  const totals = [...readings.keys()].filter(isRead).flatMap((row): [number, string][] => {
    const address = addressOf(index, row)
    const formula = isFormula(cells[address] ?? '') && readFormula(cells[address]!)
    const isTotal =
      formula &&
      !isSheetError(formula) &&
      summedRanges(formula.tree).some(({ c1, c2 }) => c1 <= index && index <= c2)
    return isTotal ? [[row, address]] : []
  })
  return new Map(totals)
}

/** The rows where both columns have a number. */
export function columnPoints(xs: Column, ys: Column): DataPoint[] {
  return [...xs.readings].flatMap(([row, x]): DataPoint[] => {
    const y = ys.readings.get(row)
    return y ? [[x.value, y.value, x.u, y.u]] : []
  })
}

export const columnAt = (columns: readonly Column[], index?: number) =>
  columns.find((column) => column.index === index)

/** A column for y: a wanted one if it holds numbers and isn't x, else the first of the others. */
export const columnBeside = (columns: readonly Column[], x: number, wanted: readonly number[]) =>
  [...wanted.map((index) => columnAt(columns, index)), ...columns].find(
    (column) => column && column.index !== x,
  )

/** The columns of a sheet that are drawn against one: those that were chosen of it, or the first two that have numbers. */
export function chartedColumns(columns: readonly Column[], { chartX, chartYs }: Analysis) {
  const x =
    columnAt(columns, chartX[0]) ?? columns.find(({ index }) => !chartYs.includes(index)) ?? columns[0]!
  const y = columnBeside(columns, x.index, chartYs)
  const isKept = chartYs.some((chosen) => chosen === y?.index)
  return { x, ys: isKept ? chartYs : y ? [y.index] : [] }
}

function labelOf(results: SheetResults, index: number): string {
  return [columnName(index), titleOf(results, index)?.text].filter(Boolean).join(' · ')
}

/** A text that the column begins with, also below rows that were inserted over it. */
function titleOf(results: SheetResults, index: number) {
  for (let row = 0; row < ROWS; row++) {
    const value = results.get(addressOf(index, row))?.value ?? ''
    const text = typeof value === 'string' ? value.trim() : null
    if (text !== '') return text === null ? null : { text, row }
  }
  return null
}

function readColumn(results: SheetResults, index: number): Column | null {
  const amounts = new Map<number, Amount>()
  for (let r = 0; r < ROWS; r++) {
    const value = results.get(addressOf(index, r))?.value
    if (isAmount(value)) amounts.set(r, value)
  }
  if (!amounts.size) return null

  const label = labelOf(results, index)
  const first = [...amounts.values()].filter(isMeasure).find(({ q }) => q.unit)
  const firstRow = (titleOf(results, index)?.row ?? -1) + 1
  const column: Column = {
    index,
    label,
    firstRow,
    unit: first?.unitText ?? '',
    readings: new Map(),
    isMixed: false,
  }
  for (const [row, amount] of amounts) {
    const converted = first ? convertedLike(amount, first) : amount
    if (converted === null) return { ...column, readings: new Map(), isMixed: true }
    column.readings.set(row, { value: numericValue(converted)!, u: displayUncertainty(converted) })
  }
  return column
}

/** Null when it cannot be. Of the numbers without a unit, only zero fits. */
export function convertedLike(amount: Amount, first: SheetMeasure): Amount | null {
  if (!isMeasure(amount) || !amount.q.unit) return amount === 0 ? 0 : null
  if (amount.unitText === first.unitText) return amount
  const converted = attempt(() => convertMeasure(amount, first.q.unit!))
  return isSheetError(converted) ? null : converted
}
