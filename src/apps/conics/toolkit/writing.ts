import { coefficientsOf } from '../../../domain/geometry/conic-coefficients.ts'
import type { GeneralConic } from '../../../domain/geometry/conics.ts'
import { exactLatex, polynomialLatex, signLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import { isShownWhole, writeNumber } from '../../../engines/text/write-number.ts'

/** "x² − 4xy + y² − 1 = 0". */
export const formatConicEquation = (q: GeneralConic): string =>
  writeConic(q, writer('text', 8)).replaceAll('^2', '²').replaceAll('-', '−')

export function conicLatex(q: GeneralConic): string {
  const equation = writeConic(q, (x) => (/sqrt/.test(exactLatex(x)) ? exactLatex(x) : writer('latex', 8)(x)))
  const isExact = coefficientsOf(q).every((x) => /sqrt/.test(exactLatex(x)) || isShownWhole(x, 8))
  return isExact ? equation : equation.replace('=', '\\approx')
}

/** With every digit, for a program to read: a parabola with rounded coefficients is none. */
export const conicGraphText = (q: GeneralConic): string => writeConic(q, String)

/** "y = 2x − 3", or "x = 4"; as LaTeX with fractions and roots. */
export function formatLineSlopeForm({ A, B, C }: LineABC, form: 'text' | 'latex' = 'text'): string {
  const write = (...terms: [number, string][]) =>
    polynomialLatex(terms, ' ', form === 'latex' ? exactLatex : writer(form, 6))
  const equals = form === 'latex' ? signLatex(...(B ? [A / B, C / B] : [C / A])) : '='
  const line = B ? `y ${equals} ${write([-A / B, 'x'], [-C / B, ''])}` : `x ${equals} ${write([-C / A, ''])}`
  return form === 'text' ? line.replaceAll('-', '−') : line
}

/** With so many decimals, or with a power of ten when they would hide the number or be meaningless. */
const writeFixed = (x: number, decimals: number) =>
  writeNumber(x, { decimals, digits: decimals, full: [-decimals, 12] })

export const formatFixed = (x: number, decimals: number): string => writeFixed(x, decimals).text

function writeConic(q: GeneralConic, write: (x: number) => string): string {
  const terms = coefficientsOf(q).map((value, i) => [value, MONOMIALS[i]!] as const)
  return `${polynomialLatex(terms, ' ', write)} = 0`
}

const MONOMIALS = ['x^2', 'xy', 'y^2', 'x', 'y', '']

/** Whole numbers keep all their digits. */
const writer = (form: 'text' | 'latex', digits: number) => (x: number) =>
  writeNumber(x, { digits: Number.isSafeInteger(x) ? 16 : digits, full: [-6, 16] })[form]
