import { degreesLatex, exactOrDecimalLatex } from '../../engines/numeric/format.ts'
import { asOperand, isShownWhole, writeNumber } from '../../engines/text/write-number.ts'
import { netSum } from './cancellation.ts'
import type { Point } from './points.ts'

export const decimalLatex = (x: number): string => writeNumber(x, { atMost: 4 }).latex

/** What one writes by hand: a whole number, a simple fraction or root, and a decimal where those would be long. */
export function exactLatex(x: number): string {
  const decimal = decimalLatex(x)
  const form = Math.abs(x) >= 1e-4 ? exactOrDecimalLatex(x, 4) : null
  // 1/2, but 1.35.
  const isShort = /^-?\d+\.\d\d?$/.test(decimal) && isWhole(x, decimal)
  return form?.exact && form.latex.replace(/\D/g, '').length <= (isShort ? 3 : 6) ? form.latex : decimal
}

/** For the cell of a table: "3", "1/2 = 0.5", "√2 ≈ 1.4142", and "≈ 2.0249" when there are only rounded digits to show. */
export function exactAndDecimalLatex(x: number): string {
  const [exact, decimal] = [exactLatex(x), decimalLatex(x)]
  if (exact === decimal) return isRounded(x) ? `\\approx ${decimal}` : exact
  return `${exact} ${isWhole(x, decimal) ? '=' : '\\approx'} ${decimal}`
}

/** The sign of a relation that these numbers stand in: "≈" as soon as one of them has only rounded digits to show. */
export const signLatex = (...values: number[]): string => (values.some(isRounded) ? '\\approx' : '=')

/** For a number that is put into a formula. */
export const operandLatex = (x: number): string => asOperand(decimalLatex(x))

/** "x²/4", and only x² when it would stand over 1. A fraction below another stands on one line. */
export function overLatex(top: string, bottom: number): string {
  const below = exactLatex(bottom).replace(/\\frac\{(.*)\}\{(\d+)\}$/, (_, above, under) =>
    /.[-+]/.test(above) ? `(${above})/${under}` : `${above}/${under}`,
  )
  return below === '1' ? top : `\\frac{${top}}{${below}}`
}

/** The same behind what it is the value of: "= 3", "≈ 2.0249". */
export const equalsLatex = (x: number): string => `${isRounded(x) ? '' : '= '}${exactAndDecimalLatex(x)}`

/** The same for an angle in radians, which is written in degrees: "= 45°", "≈ 36.8699°". */
export const equalsDegreesLatex = (radians: number): string =>
  `${isShownWhole((radians * 180) / Math.PI, { atMost: 4 }) ? '=' : '\\approx'} ${degreesLatex(radians)}`

/** Whether the decimal was not rounded. */
const isWhole = (x: number, decimal: string) => Math.abs(Number(decimal) - x) <= 1e-13 * Math.abs(x)

/** There are only rounded digits to show. */
function isRounded(x: number): boolean {
  const decimal = decimalLatex(x)
  return exactLatex(x) === decimal && !isWhole(x, decimal)
}

/** For the cell of a table: "(3, 1/2)", "≈ (2.5976, 1.3571)". A coordinate may be a root away from that of `origin`. */
export function placeLatex(point: Point, origin?: Point): string {
  const isShort = point.some((x, i) => isRounded(x) && coordinateLatex(x, origin?.[i]) === decimalLatex(x))
  return isShort ? `\\approx ${tuple(point, decimalLatex)}` : pointLatex(point, origin)
}

/** The same behind what it is the place of. */
export const equalToPoint = (point: Point): string =>
  `${point.some(isRounded) ? '' : '= '}${placeLatex(point)}`

/** The coordinates as one writes them, and as decimals where that helps to find the point. */
function pointLatex(point: Point, origin?: Point): string {
  const exact = tuple(point, (x, i) => coordinateLatex(x, origin?.[i]))
  return /sqrt|pi/.test(exact) ? `${exact} \\approx ${tuple(point, decimalLatex)}` : exact
}

const tuple = (point: Point, write: (x: number, i: number) => string) => `(${point.map(write).join(',\\ ')})`

const coordinateLatex = (x: number, base?: number) =>
  base === undefined ? exactLatex(x) : shiftedLatex(x, base)

/** A number that lies a root away from `base`: "1 + √7" says more than its decimals. */
function shiftedLatex(x: number, base: number): string {
  const whole = exactLatex(x)
  const shift = netSum(x, -base)
  const parts = [base, shift].map(exactLatex)
  if (whole !== decimalLatex(x) || !base || !shift || !parts[1]!.includes('sqrt')) return whole
  return polynomialLatex(
    [
      [base, ''],
      [shift, ''],
    ],
    ' ',
    exactLatex,
  )
}

/** A sum of terms, without the zero ones and without coefficients of 1. `gap` stands around the signs. */
export function polynomialLatex(
  terms: readonly (readonly [coefficient: number, monomial: string])[],
  gap = ' ',
  write = decimalLatex,
): string {
  const written = terms
    .filter(([coefficient]) => coefficient !== 0)
    .map(([coefficient, monomial], at) => {
      const sign = coefficient < 0 ? '-' : '+'
      const text = write(Math.abs(coefficient))
      const isSum = /^[^{]+[+-]/.test(text) && (monomial || at || sign === '-')
      const size = isSum ? `(${text})` : text
      return (
        (at ? gap + sign + gap : sign.replace('+', '')) + (monomial && size === '1' ? '' : size) + monomial
      )
    })
  return written.join('') || '0'
}
