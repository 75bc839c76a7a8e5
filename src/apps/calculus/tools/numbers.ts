import { writeNumber } from '../../../engines/text/write-number.ts'

const written = (value: number, digits: number) => writeNumber(value, { digits, full: [-4, 6] })

/** A number with so many significant digits. A tiny one keeps its value: see `withoutResidue`. */
export const formatCalcNumber = (value: number, digits = 6): string => written(value, digits).text
export const calcNumberLatex = (value: number, digits = 6): string => written(value, digits).latex

/** 0 for what rounding leaves when numbers of the size `scale` cancel. */
export const withoutResidue = (value: number, scale: number): number =>
  Math.abs(value) <= 1e-13 * Math.abs(scale) && Number.isFinite(scale) ? 0 : value
