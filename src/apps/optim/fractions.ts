/** Lists of exact numbers. */
import { type ExactFraction, fractionZero } from '../../engines/exact/fraction.ts'

export const total = (values: readonly ExactFraction[]) =>
  values.reduce((sum, value) => (value.isZero() ? sum : sum.add(value)), fractionZero)

export const dot = (a: readonly ExactFraction[], b: readonly ExactFraction[]) =>
  total(a.map((value, i) => (value.isZero() || b[i]!.isZero() ? fractionZero : value.mul(b[i]!))))

/** Where the least value stands, the first among equals; −1 when all are null. */
export function indexOfLeast<Value extends { cmp(other: Value): number }>(
  values: readonly (Value | null)[],
): number {
  let least = -1
  for (const [i, value] of values.entries()) {
    if (value && (least < 0 || value.cmp(values[least]!) < 0)) least = i
  }
  return least
}

export const least = (values: readonly (ExactFraction | null)[]) => values[indexOfLeast(values)] ?? null

export const greatest = (values: readonly (ExactFraction | null)[]) =>
  least(values.map((value) => value?.neg() ?? null))?.neg() ?? null
