/*
 * Turns numbers and polynomials into the TeX fragments that the step builders join. The unit
 * helpers wrap shared formatters; a polynomial holds the coefficient of s^k at index k, and
 * texTerms spells it out for texFraction and for callers that lay out terms themselves.
 */
import {
  formatTexNumber,
  formatTexQuantity,
} from '../../../../../domain/physics/electricity/electric-values.ts'
import type { Polynomial } from '../designer/polynomials.ts'
import { tidy } from '../numbers.ts'

export { alignedLatex as lines } from '../../../kit/format.ts'

export const tex = String.raw
export const num = formatTexNumber
export const hertz = (f: number) => formatTexQuantity(f, 'Hz')
export const ohms = (R: number) => formatTexQuantity(R, 'Ω')
export const farads = (C: number) => formatTexQuantity(C, 'F')
export const henries = (L: number) => formatTexQuantity(L, 'H')
export const radians = (w: number) => tex`${num(w)}\ \mathrm{rad/s}`
export const level = (dB: number) => tex`${num(tidy(dB))}\ \mathrm{dB}`

/** From the highest power down, each with its sign before it. */
export function texTerms(p: Polynomial, digits = 4): string[] {
  // Zero coefficients drop out, so an all-zero polynomial yields no terms. A size that formats as
  // 1 vanishes before a power of s but stays as the constant: [1, 0, -2] becomes −2 s², then +1.
  const terms = p.flatMap((coefficient, k) => {
    if (!coefficient) return []
    const size = num(Math.abs(coefficient), digits)
    const power = k > 1 ? `s^{${k}}` : 's'
    return (coefficient < 0 ? '-' : '+') + (k === 0 ? size : size === '1' ? power : tex`${size}\,${power}`)
  })
  return terms.reverse().map((term, at) => (at ? term : term.replace(/^\+/, '')))
}

export const texFraction = (top: Polynomial, bottom: Polynomial) =>
  tex`\frac{${texTerms(top).join('')}}{${texTerms(bottom).join('')}}`

/** The items in rows of so many. */
export const inRows = (items: string[], length: number): string[][] =>
  Array.from({ length: Math.ceil(items.length / length) }, (_, row) =>
    items.slice(row * length, (row + 1) * length),
  )
