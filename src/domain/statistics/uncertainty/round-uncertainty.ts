import { StatsError } from '../stats-error.ts'

/** A result written as its uncertainty allows: 9.79 ± 0.06. */
export interface UncertaintyRounding {
  /** The value, rounded at the last digit of the uncertainty. */
  v: number
  u: number
  /** The decimals shown; null when there is no uncertainty to go by. */
  dec: number | null
  vTxt: string
  uTxt: string
  /** The significant digits of u. */
  sig: number
  /** The value with the uncertainty of its last digits: 9.79(6). */
  compact: string
  /** |u/v|. */
  rel: number
}

/** The uncertainty keeps one digit, or two when it begins with 1 or 2, unless `digits` says otherwise. */
export function roundUncertainty(value: number, uncertainty: number, digits?: number): UncertaintyRounding {
  if (!Number.isFinite(value)) throw new StatsError('El valor debe ser un número.')
  if (!(uncertainty > 0 && uncertainty < Infinity)) {
    const [vTxt, uTxt] = [String(value), String(uncertainty)]
    return { v: value, u: uncertainty, dec: null, vTxt, uTxt, sig: 0, compact: vTxt, rel: Number.NaN }
  }
  const sig = digits || (/^[12]/.test(uncertainty.toExponential(1)) ? 2 : 1)
  // Rounding up can add a digit in front: 0.096 becomes 0.1, not 0.10.
  const once = roundAt(uncertainty, exponentOf(uncertainty) - sig + 1)
  const place = exponentOf(once) - sig + 1
  const u = roundAt(once, place)
  const v = roundAt(value, place)
  const dec = Math.max(0, -place)
  const [vTxt, uTxt] = [v.toFixed(dec), u.toFixed(dec)]
  const lastDigits = dec ? String(Math.round(shift(u, dec))) : uTxt
  return { v, u, dec, vTxt, uTxt, sig, compact: `${vTxt}(${lastDigits})`, rel: Math.abs(u / v) }
}

/** Rounds to a multiple of 10^place, on the decimal digits: 2.675 to two places is 2.68, as on paper. */
function roundAt(x: number, place: number): number {
  return Math.sign(x) * shift(Math.round(shift(Math.abs(x), -place)), place) || 0
}

/** x·10^places, without the error of multiplying. */
function shift(x: number, places: number): number {
  const [digits, exponent] = x.toExponential().split('e')
  return Number(`${digits}e${Number(exponent) + places}`)
}

function exponentOf(x: number): number {
  return Number(x.toExponential().split('e')[1])
}
