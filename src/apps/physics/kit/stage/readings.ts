import { formatMeasure } from '../format.ts'

/** Readings of values in SI units. */
export const inKilopascals = (pascals: number, digits = 4) => formatMeasure(pascals / 1000, 'kPa', digits)
/** What is deep as a sea is told in metres. */
export const inCentimetres = (metres: number, digits = 3) =>
  metres < 5 ? formatMeasure(100 * metres, 'cm', digits) : formatMeasure(metres, 'm', digits)
export const inNewtons = (force: number, digits = 4) => formatMeasure(force, 'N', digits)

/** The text of a slider whose value is in this unit. */
export const withUnit =
  (unit: string, digits = 3) =>
  (value: number) =>
    formatMeasure(value, unit, digits)
