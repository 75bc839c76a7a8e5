import { extent, type Numbers } from '../lists.ts'

/**
 * How many digits the coefficients of an equation are shown with: `least`, or as many as it takes to give the heights of the
 * fitted curve. Over years a few would put it beside all the points. `heightsWith` computes these from the coefficients.
 */
export function shownDigits(
  coefficients: Numbers,
  least: number,
  ys: Numbers,
  heightsWith: (coefficients: number[]) => number[],
): number {
  const [low, high] = extent(ys)
  const height = Math.max(Math.abs(low), Math.abs(high))
  // What is left between equal heights is rounding.
  const spread = high - low > 1e-9 * height ? high - low : height
  const allowed = spread * 10 ** (-1 - least / 2)
  const fitted = heightsWith([...coefficients])
  // Each alone: errors that happen to cancel would not, where one of them is written with more digits.
  const isEnough = (digits: number) =>
    coefficients.every((_, rounded) => {
      const given = heightsWith(
        coefficients.map((value, k) => (k === rounded ? Number(value.toPrecision(digits)) : value)),
      )
      return given.every((y, i) => Math.abs(y - fitted[i]!) <= allowed)
    })
  for (let digits = least; digits < 17; digits++) if (isEnough(digits)) return digits
  return 17
}
