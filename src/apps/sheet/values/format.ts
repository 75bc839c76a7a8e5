import { withUnit } from '../../../domain/quantities/quantity.ts'
import { exponentOf, writeAtPlace } from '../../../domain/statistics/uncertainty/round-uncertainty.ts'
import { displayUncertainty, isMeasure } from './measure.ts'
import { type CellValue, isSheetError } from './value.ts'

export interface CellFormat {
  /** Significant digits. */
  sig?: number
  decimalComma?: boolean
}

/** A value as people read it; a number that is not defined is a dash. */
export function formatCellValue(
  value: CellValue,
  { sig = 10, decimalComma = false }: CellFormat = {},
): string {
  if (value === null) return ''
  if (typeof value === 'string') return value
  if (typeof value === 'boolean') return value ? 'VERDADERO' : 'FALSO'
  if (isSheetError(value)) return value.error
  const text = isMeasure(value)
    ? withUnit(formatWithUncertainty(value.value, displayUncertainty(value), sig), value.unitText)
    : formatNumber(value, sig)
  return decimalComma ? text.replace(/(\d)\.(?=\d)/g, '$1,') : text
}

/** The uncertainty with two digits and the value down to the same place; without one, the value with `sig` digits. */
export function formatWithUncertainty(value: number, u: number, sig = 10): string {
  if (!(u > 0 && Number.isFinite(u) && Number.isFinite(value))) return formatNumber(value, sig)
  // An uncertainty of 0.1 that comes back from SI units as 0.09999999999999999 still begins in the first decimal.
  const place = exponentOf(Number(u.toPrecision(12))) - 1
  return withMinus(writeAtPlace(value, u, place).text)
}

/** The text that "&", the text functions and the criteria see. */
export function toText(value: CellValue): string {
  return typeof value === 'number' ? shortestText(value, 15) : formatCellValue(value)
}

/** Rounded to `sig` digits, in a form that is read back as a number. */
export const shortestText = (x: number, sig: number) => String(Number(x.toPrecision(sig)))

/** Money is read here: at least cents are shown, and of up to 15 digits before the decimal point, all. */
function formatNumber(x: number, sig: number): string {
  if (!Number.isFinite(x)) return '—'
  const size = Math.abs(x)
  const isShort = x === 0 || (size >= 1e-6 && size < 1e15)
  return withMinus(
    isShort
      ? shortestText(x, Math.max(sig, exponentOf(x) + 3))
      : x.toExponential(Math.min(5, sig - 1)).replace(/\.?0*e\+?/, 'e'),
  )
}

export const withMinus = (text: string) => text.replace(/^(\(?)-/, '$1−')
