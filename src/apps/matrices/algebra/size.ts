import { ExactFraction, type Scalar } from '../../../engines/exact/fraction.ts'

/** The most rows and columns of a matrix in the library. */
export const LARGEST_SIDE = 10

/** Exact numbers grow without end, and what is typed runs again at the next start: results stop here. */
export const MOST_DIGITS = 20_000
const MOST_CELLS = 400

/** About how many digits it takes to write these numbers exactly. */
export function digitsOf(values: readonly (Scalar | bigint)[]): number {
  const length = (n: bigint) => n.toString(16).length * Math.log10(16) - 1
  return values.reduce<number>((sum, value) => {
    if (typeof value === 'bigint') return sum + length(value)
    return value instanceof ExactFraction ? sum + length(value.n) + length(value.d) : sum
  }, 0)
}

export function refuseDigits(digits: number, most = MOST_DIGITS): void {
  if (digits > most) throw new Error('El cálculo exacto da números demasiado largos (miles de cifras).')
}

export function refuseCells(rows: number, columns: number): void {
  if (rows * columns > MOST_CELLS) {
    throw new Error(`El resultado sería de ${rows}×${columns}: el máximo son ${MOST_CELLS} celdas.`)
  }
}

/** Refuses values that are too long, or beyond the range of decimals. */
export function refuseOversize(values: readonly Scalar[]): void {
  refuseDigits(digitsOf(values))
  if (values.some((value) => !value.exact && !Number.isFinite(value.toNumber()))) {
    throw new Error('El resultado no es un número real finito.')
  }
}
