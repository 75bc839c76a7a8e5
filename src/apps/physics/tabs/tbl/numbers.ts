import { writeNumber } from '../../../../engines/text/write-number.ts'

/** A number in a table: 9,80665, 6,626×10⁻³⁴, or a dash for none. */
export function formatSci(x: number | null | undefined): string {
  if (typeof x !== 'number' || !Number.isFinite(x)) return '—'
  return writeNumber(
    x,
    isPlain(Number(x.toPrecision(6)))
      ? { digits: 6, comma: true }
      : { digits: 4, notation: 'sci', comma: true },
  ).text
}

/** The shortest text that reads back as the same number. */
export const formatFullPrecision = (x: number): string => (isPlain(x) ? String(x) : x.toExponential())

const isPlain = (x: number) => x === 0 || (Math.abs(x) >= 0.001 && Math.abs(x) < 1e6)
