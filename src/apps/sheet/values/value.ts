import { DimensionError } from '../../../domain/quantities/quantity.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { type Amount, isAmount, isMeasure } from './measure.ts'

/** What a cell shows; null is an empty cell. */
export type CellValue = null | Amount | string | boolean | SheetError

/** What an expression gives. */
export type SheetValue = CellValue | RangeValue

export type SheetErrorCode =
  '#VALOR!' | '#DIV/0!' | '#DIM!' | '#NUM!' | '#REF!' | '#CIRC!' | '#NOMBRE?' | '#N/A' | '#ERROR!'

/** A failure as a value: the cell shows its code, and formulas that read it pass it on. */
export class SheetError {
  constructor(
    readonly error: SheetErrorCode,
    readonly msg: string,
  ) {}
}

/** The values of a block, row after row. */
export class RangeValue {
  constructor(
    readonly cells: readonly CellValue[],
    readonly width: number,
  ) {}
}

export const sheetError = (code: SheetErrorCode, message: string) => new SheetError(code, message)
export const isSheetError = (value: unknown): value is SheetError => value instanceof SheetError
export const isRange = (value: unknown): value is RangeValue => value instanceof RangeValue
export const isBlank = (value: SheetValue | undefined) =>
  value === null || value === undefined || value === ''

/**
 * Runs a computation that may give up half-way, by `fail`, by `sound` or by a refusal of the quantities, and gives the
 * failure as a value.
 */
export function attempt<Result>(compute: () => Result): Result | SheetError {
  try {
    return compute()
  } catch (thrown) {
    if (isSheetError(thrown)) return thrown
    return sheetError(thrown instanceof DimensionError ? '#DIM!' : '#NUM!', (thrown as Error).message)
  }
}

/** Ends the `attempt` that is running. */
export function fail(code: SheetErrorCode, message: string): never {
  throw sheetError(code, message)
}

/** The value, unless it is an error: that ends the `attempt` that is running. */
export function sound<Value>(value: Value | SheetError): Value {
  if (isSheetError(value)) throw value
  return value
}

/** A range of one cell stands for that cell; a larger one is refused with the message. */
export function collapse(
  value: SheetValue,
  refusal = 'No se puede operar con un rango entero: usa SUMA, PROMEDIO…',
): CellValue {
  if (!isRange(value)) return value
  return value.cells.length === 1 ? value.cells[0]! : sheetError('#VALOR!', refusal)
}

/** A number; of a measure, in its own unit. */
export function toNumber(value: SheetValue): number | SheetError {
  const amount = toAmount(value)
  return isMeasure(amount) ? amount.value : amount
}

/** As `toNumber`, but a measure stays what it is. */
export function toAmount(value: SheetValue): Amount | SheetError {
  const one = collapse(value, 'Se esperaba un número y llegó un rango.')
  if (isAmount(one) || isSheetError(one)) return one
  if (typeof one !== 'string' || one === '') return Number(one)
  return readNumeral(one) ?? sheetError('#VALOR!', `«${one}» no es un número.`)
}

const LONGEST_TEXT = 32_767

/** The texts one after another. Bounded, since a text that doubles from row to row would fill the memory. */
export function joinTexts(texts: readonly string[]): string | SheetError {
  const length = texts.reduce((sum, text) => sum + text.length, 0)
  return length > LONGEST_TEXT ? sheetError('#VALOR!', 'El texto pasa de 32 767 caracteres.') : texts.join('')
}
