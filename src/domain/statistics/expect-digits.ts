import { expect } from 'vitest'

/** For tests: numbers that agree with their references to this many significant digits, however small they are. */
export function expectDigits(actual: readonly number[], expected: readonly number[], digits = 10) {
  const wrong = expected.flatMap((want, i) => {
    const got = actual[i] ?? Number.NaN
    const agrees = Object.is(got, want) || Math.abs(got - want) <= Math.abs(want) * 10 ** -digits
    return agrees ? [] : [`[${i}]: ${got} instead of ${want}`]
  })
  expect(wrong).toEqual([])
  expect(actual).toHaveLength(expected.length)
}
