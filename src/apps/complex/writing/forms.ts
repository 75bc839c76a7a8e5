import { formatComplex, withoutTraces } from '../../../engines/complex/format.ts'
import type { ComplexNumber } from '../../../engines/complex/number.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { isShownWhole, writeNumber } from '../../../engines/text/write-number.ts'
import { cleanComplex } from '../../../kit/complex/functions.ts'
import { exactReal, formatAngleLatex, formatExactReal, isWholeAngle, isWholeReal } from './exact-real.ts'

export type ComplexForms = ReturnType<typeof complexForms>

/** One number in every usual form, as LaTeX. 0 has no argument. */
export function complexForms(z: ComplexNumber, unit: AngleUnit) {
  const w = cleanComplex(z)
  const [r, theta] = [w.abs(), w.arg()]
  const modulus = formatExactReal(r)
  const angle = formatAngleLatex(theta, unit)
  const none = '\\text{no definido}'
  const [re, im] = exactParts(w)
  const exponent = theta === 0 ? '0' : `${formatExactReal(theta, { pi: true })}\\,i`
  return {
    binomial: binomialLatex(w),
    binomialDec: decimalLatex(w),
    polar: polarLatex(w, unit),
    trig: r ? trigLatex(r, theta, unit) : '0',
    exponential: r ? `${modulus === '1' ? '' : `${modulus}\\,`}e^{${exponent}}` : '0',
    modulus,
    modulusDec: writeNumber(r).latex,
    argPrincipal: r ? angle : none,
    argGeneral: r ? `${theta ? `${angle} + ` : ''}${TURNS[unit]},\\ k\\in\\mathbb{Z}` : none,
    conj: binomialLatex(w.conj()),
    re: re ?? formatExactReal(w.re),
    im: im === null ? formatExactReal(w.im) : `${w.im < 0 ? '-' : ''}${im}`,
    /** The signs before them: "=", or "≈" where digits are missing. */
    signs: {
      binomial: binomialSign(w),
      polar: polarSign(w, unit),
      modulus: equals(isWholeReal(r)),
      angle: equals(isWholeAngle(theta, unit)),
      exponential: equals(isWholeReal(r) && isWholeReal(theta, true)),
    },
  }
}

export const equals = (isWhole: boolean) => (isWhole ? '=' : '\\approx')

export const binomialSign = (w: ComplexNumber, digits = 10) =>
  equals(exactParts(w).every((part) => part !== null) || isDecimalWhole(w, digits))

export const polarSign = (w: ComplexNumber, unit: AngleUnit) =>
  equals(isWholeReal(w.abs()) && isWholeAngle(w.arg(), unit))

export const decimalSign = (z: ComplexNumber, digits = 10) => equals(isDecimalWhole(z, digits))

const isDecimalWhole = (z: ComplexNumber, digits: number) =>
  Object.values(withoutTraces(z)).every((x) => isShownWhole(x, digits))

export const decimalLatex = (z: ComplexNumber, digits = 10) => formatComplex(z, { digits }).latex

/** r∠θ */
export function polarLatex(z: ComplexNumber, unit: AngleUnit): string {
  const w = cleanComplex(z)
  return w.abs() ? `${formatExactReal(w.abs())}\\angle ${signed(formatAngleLatex(w.arg(), unit))}` : '0'
}

/** r∠θ in a few decimals, as plain text. */
export function polarText(z: ComplexNumber, unit: AngleUnit): string {
  const angle = unit === 'rad' ? z.arg() : (z.arg() / Math.PI) * (unit === 'deg' ? 180 : 200)
  const mark = { rad: '', deg: '°', grad: 'ᵍ' }[unit]
  return z.abs() ? `${writeNumber(z.abs(), 4).text}∠${writeNumber(angle, 4).text}${mark}` : '0'
}

/** r(cos θ + i sin θ) */
export function trigLatex(r: number, theta: number, unit: AngleUnit): string {
  const angle = operand(formatAngleLatex(theta, unit))
  const direction = `\\cos ${angle} + i\\sin ${angle}`
  const modulus = formatExactReal(r)
  return modulus === '1' ? direction : `${modulus}\\left(${direction}\\right)`
}

/** A real number that is to be squared or given to a function: in parentheses when it has a sign or a power of ten. */
export const operand = (latex: string) => (/^-|\\times/.test(latex) ? `\\left(${latex}\\right)` : latex)

/** After ∠ a bare minus would be spaced as a subtraction. */
export const signed = (latex: string) => (latex.startsWith('-') ? `{${latex}}` : latex)

const TURNS = { rad: '2k\\pi', deg: '360^{\\circ}k', grad: '400k' }

/** Alone, a part may be a multiple of π: ln(−1) is πi. */
const exactParts = ({ re, im }: ComplexNumber) =>
  [exactReal(re, im === 0), exactReal(Math.abs(im), re === 0)] as const

/** Exact when both parts are. */
export function binomialLatex(w: ComplexNumber, digits?: number): string {
  const [a, b] = exactParts(w)
  if (a === null || b === null) return decimalLatex(w, digits)
  if (w.im === 0) return a
  const sign = w.im < 0 ? '-' : w.re ? '+' : ''
  return `${w.re ? a : ''}${sign}${b === '1' ? '' : b.replace(/\\pi$/, '$& ')}i`
}
