import { isShownWhole } from '../../engines/text/write-number.ts'
import { nxBox, nxFormatNumber } from '../../kit/frames/numeric/numeric-frame.ts'
import { writtenMath } from '../../kit/frames/written-math.ts'
import type { Verdict } from './roots/iteration.ts'

export function verdictBoxes({ converged, reason, note }: Verdict) {
  return [
    nxBox(converged ? 'ok' : 'warn', writtenMath(`${converged ? 'Convergió' : 'No convergió'}: ${reason}.`)),
    note && nxBox('help', note),
  ]
}

/** x = 1, y ≈ 1.857142857: a line for each. What an approximate method found is `near` in any case. */
export const assignments = (names: string[], values: readonly number[], { digits = 10, near = false } = {}) =>
  names
    .map((name, i) => {
      const value = values[i] ?? Number.NaN
      const sign = near || !isShownWhole(value, digits) ? '≈' : '='
      return `${name} ${sign} ${nxFormatNumber(value, digits)}`
    })
    .join('\n')

/** An error measured against a reference: below what that is good for, only a bound. */
export const errorText = (error: number | undefined, least = 0) =>
  error! < least ? `< ${nxFormatNumber(least, 1)}` : nxFormatNumber(error, 3)
