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
  /** Both together: 9.79 ± 0.06, or (6.6260 ± 0.0020)e-34. */
  text: string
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
    return {
      v: value,
      u: uncertainty,
      dec: null,
      vTxt,
      uTxt,
      text: vTxt,
      sig: 0,
      compact: vTxt,
      rel: Number.NaN,
    }
  }
  const sig = digits || (/^[12]/.test(uncertainty.toExponential(1)) ? 2 : 1)
  // Rounding up can add a digit in front: 0.096 becomes 0.1, not 0.10.
  const once = roundAt(uncertainty, exponentOf(uncertainty) - sig + 1)
  const place = exponentOf(once) - sig + 1
  const u = roundAt(once, place)
  const v = roundAt(value, place)
  return { v, u, dec: Math.max(0, -place), sig, rel: Math.abs(u / v), ...writeAtPlace(v, u, place) }
}

/** A value and its uncertainty, both rounded at 10^place. Outside 1e-6 to 1e10 they share a power of ten. */
export function writeAtPlace(
  value: number,
  uncertainty: number,
  place: number,
): Pick<UncertaintyRounding, 'vTxt' | 'uTxt' | 'text' | 'compact'> {
  const [v, u] = [roundAt(value, place), roundAt(uncertainty, place)]
  if (exponentOf(v) - place > 15 && v !== 0) {
    // A double has no digits at that place.
    const [vTxt, uTxt] = [String(v), u.toExponential()]
    return { vTxt, uTxt, text: `${vTxt} ± ${uTxt}`, compact: `${vTxt} ± ${uTxt}` }
  }
  const size = Math.max(Math.abs(v), u)
  const power = size < 1e-6 || size >= 1e10 ? exponentOf(size) : 0
  const dec = Math.max(0, power - place)
  const [vDigits, uDigits] = [shift(v, -power).toFixed(dec), shift(u, -power).toFixed(dec)]
  const scale = power ? `e${power}` : ''
  return {
    vTxt: vDigits + scale,
    uTxt: uDigits + scale,
    text: power ? `(${vDigits} ± ${uDigits})${scale}` : `${vDigits} ± ${uDigits}`,
    compact: `${vDigits}(${dec ? Math.round(shift(u, -place)) : uDigits})${scale}`,
  }
}

/** Rounds to a multiple of 10^place, halves away from zero, on the decimal digits: 2.675 to two places is 2.68. */
export function roundAt(x: number, place: number): number {
  if (exponentOf(x) - place > 16) return x
  return Math.sign(x) * shift(Math.round(shift(Math.abs(x), -place)), place) || 0
}

/** The power of ten of the first digit. */
export function exponentOf(x: number): number {
  return Number(x.toExponential().split('e')[1])
}

/** x·10^places, without the error of multiplying. */
function shift(x: number, places: number): number {
  const [digits, exponent] = x.toExponential().split('e')
  return Number(`${digits}e${Number(exponent) + places}`)
}
