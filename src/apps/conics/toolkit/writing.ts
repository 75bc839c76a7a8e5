import type { GeneralConic } from '../../../domain/geometry/conics.ts'
import { polynomialLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import { coefficientsOf } from './coefficients.ts'

/** "x² − 4xy + y² − 1 = 0". */
export const formatConicEquation = (q: GeneralConic): string =>
  withTrueMinus(writeConic(q, (x) => shortest(x, 8)).replaceAll('^2', '²'))

export const conicLatex = (q: GeneralConic): string => textToLatex(writeConic(q, (x) => shortest(x, 8)))

/** With every digit, for a program to read: a parabola with rounded coefficients is none. */
export const conicGraphText = (q: GeneralConic): string => writeConic(q, String)

/** "y = 2x − 3", or "x = 4". */
export function formatLineSlopeForm({ A, B, C }: LineABC): string {
  const write = (...terms: [number, string][]) => polynomialLatex(terms, ' ', (x) => shortest(x, 6))
  return withTrueMinus(B ? `y = ${write([-A / B, 'x'], [-C / B, ''])}` : `x = ${write([-C / A, ''])}`)
}

/** An equation that was written as text here. */
export const textToLatex = (text: string): string =>
  text.replaceAll('−', '-').replace(/e\+?(-?\d+)/g, '\\cdot 10^{$1}')

/** With so many decimals, or with an exponent when they would hide the number or be meaningless. */
export function formatFixed(x: number, decimals: number): string {
  const size = Math.abs(x)
  const fits = !size || (size >= 10 ** -decimals && size < 1e12)
  return withTrueMinus(fits ? x.toFixed(decimals) : x.toExponential(decimals - 1))
}

function writeConic(q: GeneralConic, write: (x: number) => string): string {
  const terms = coefficientsOf(q).map((value, i) => [value, MONOMIALS[i]!] as const)
  return `${polynomialLatex(terms, ' ', write)} = 0`
}

const MONOMIALS = ['x^2', 'xy', 'y^2', 'x', 'y', '']
const shortest = (x: number, digits: number) =>
  String(Number.isSafeInteger(x) ? x : Number(x.toPrecision(digits)))
const withTrueMinus = (text: string) => text.replace(/(?<!e)-/g, '−')
