import { Decimal } from 'decimal.js'

/** Forty digits, with ties rounded away from zero. A clone, so that the calculator's own precision stays its own. */
export const DecimalNumber = Decimal.clone({ defaults: true, precision: 40 })
export type DecimalNumber = Decimal

export const decimal = (value: DecimalNumber | number | string) => new DecimalNumber(value)
export const [ZERO, ONE] = [decimal(0), decimal(1)]

export const sum = (terms: readonly DecimalNumber[]) => terms.reduce((total, term) => total.plus(term), ZERO)

/** Zero in place of what is only rounding, left over from amounts of that size. */
export function withoutNoise(value: DecimalNumber, size: DecimalNumber): DecimalNumber {
  return value.isFinite() && value.abs().lte(size.abs().times(NOISE)) ? ZERO : value
}

/** A sum whose sign can be trusted: zero when its terms cancel. */
export function netSum(...terms: DecimalNumber[]): DecimalNumber {
  return withoutNoise(sum(terms), sum(terms.map((term) => term.abs())))
}

/** `map` for long lists of decimals: it pauses now and then. */
export function* mapWithPauses<Item, Result>(
  items: readonly Item[],
  each: (item: Item, index: number) => Result,
): Generator<void, Result[]> {
  const results: Result[] = []
  for (const item of items) {
    if (results.push(each(item, results.length)) % 100 === 0) yield
  }
  return results
}

const NOISE = decimal('1e-30')
