import type { AngleUnit } from '../../../engines/engine.ts'
import { gcd } from '../../../engines/exact/divisors.ts'
import { continuedFractionApprox } from '../../../engines/numeric/closed-form.ts'
import { isShownWhole, writeNumber } from '../../../engines/text/write-number.ts'

/** A real number as a fraction or a multiple of a square root, with `pi` also of π; in decimals when it is none. */
export function formatExactReal(x: number, { pi = false } = {}): string {
  return exactReal(x, pi) ?? writeNumber(x).latex
}

/** The same, but null for a number without such a form. Only 0 is "0": callers take away what rounding left. */
export function exactReal(x: number, pi = false): string | null {
  if (!Number.isFinite(x)) return null
  if (x === 0) return '0'
  const size = Math.abs(x)
  const latex = (pi && multipleOf(size / Math.PI, '\\pi')) || multipleOf(size, '') || surd(size)
  return latex && (x < 0 ? `-${latex}` : latex)
}

/** An angle that is held in radians, written in the unit. */
export function formatAngleLatex(theta: number, unit: AngleUnit): string {
  if (unit === 'rad') return formatExactReal(theta, { pi: true })
  const value = writeNumber((theta / Math.PI) * HALF_TURN[unit]).latex
  return `${value.includes('^') ? `(${value})` : value}^{${unit === 'deg' ? '\\circ' : '\\mathrm{g}'}}`
}

/** Whether no digit is missing where the number is written so. */
export const isWholeReal = (x: number, pi = false) => exactReal(x, pi) !== null || isShownWhole(x, DIGITS)

/** The same of an angle. */
export const isWholeAngle = (theta: number, unit: AngleUnit) =>
  unit === 'rad' ? isWholeReal(theta, true) : isShownWhole((theta / Math.PI) * HALF_TURN[unit], DIGITS)

/** As many as are written where none are asked for. */
const DIGITS = 10
const HALF_TURN = { deg: 180, grad: 200 }

function surd(x: number): string | null {
  for (const k of [2, 3, 5, 6, 7, 10]) {
    const found = fractionOf(x / Math.sqrt(k))
    if (found && found[0] <= 50) return writeFraction(...found, `\\sqrt{${k}}`)
  }
  const square = fractionOf(x * x)
  if (!square || square[0] * square[1] > 100_000) return null
  // √(p/q) = √(pq)/q
  const [p, q] = square
  let [inside, outside] = [p * q, 1]
  for (let d = 2; d * d <= inside; d++) {
    for (; inside % (d * d) === 0; outside *= d) inside /= d * d
  }
  const common = gcd(outside, q)
  return inside > 1 ? writeFraction(outside / common, q / common, `\\sqrt{${inside}}`) : null
}

function multipleOf(times: number, suffix: string): string | null {
  const found = fractionOf(times)
  return found && writeFraction(...found, suffix)
}

/** The fraction that matches 12 digits of a positive number. */
function fractionOf(x: number): [p: number, q: number] | null {
  const found = x > 0 && x < 1e12 && continuedFractionApprox(x, 10_000, 1e-12 * x)
  if (!found) return null
  // Every number has fractions within 1/q² of it, so a large one matches 12 digits by chance. A true one is far nearer.
  const [p, q] = found
  const distance = Math.max(Math.abs(x - p / q), q > 1 ? Number.EPSILON * x : 0)
  return distance * q * q < 1e-5 ? found : null
}

function writeFraction(p: number, q: number, suffix: string): string {
  const top = p === 1 && suffix ? suffix : `${p}${suffix}`
  return q === 1 ? top : `\\frac{${top}}{${q}}`
}
