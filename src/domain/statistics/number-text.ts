import { writeNumber } from '../../engines/text/write-number.ts'

/** Numbers as the results of statistics write them, by significant digits. */

const written = (x: number, digits: number) => writeNumber(x, { digits, full: [-4, 9] })

export const statNumberText = (x: number, digits = 6): string => written(x, digits).text
export const statNumberLatex = (x: number, digits = 6): string => written(x, digits).latex
/** For formulas that another app reads. */
export const statNumberAscii = (x: number, digits = 10): string =>
  written(x, digits).typed.replace(/e(.+)/, '*10^($1)')

/** At least `least` digits, or those that x needs to show three of a spread about it: 1000005.60 ± 5.24. */
export function digitsToShow(x: number, spread: number, least = 6): number {
  const needed = Math.floor(Math.log10(Math.abs(x))) - Math.floor(Math.log10(spread)) + 3
  // A spread in the last digits is rounding.
  return needed > least && needed <= 15 ? needed : least
}

/** A coefficient and the symbol that it multiplies; no symbol for a constant. */
export interface Term {
  c: number
  t?: string
}

/** A signed sum such as 2 - 3x. Terms with coefficient 0 are left out. */
export function joinTerms(terms: readonly Term[], mode: 'tex' | 'ascii' = 'tex', digits = 6): string {
  let text = ''
  for (const { c, t } of terms) {
    if (c === 0 && terms.length > 1) continue
    const sign = text ? (c < 0 ? ' - ' : ' + ') : c < 0 ? '-' : ''
    text += sign + (mode === 'tex' ? latexTerm(Math.abs(c), t, digits) : asciiTerm(Math.abs(c), t, digits))
  }
  return text || '0'
}

function latexTerm(size: number, symbol: string | undefined, digits: number): string {
  const magnitude = statNumberLatex(size, digits)
  if (!symbol) return magnitude
  if (magnitude === '1') return symbol
  return magnitude + (magnitude.includes('\\times') ? '\\,' : '') + symbol
}

function asciiTerm(size: number, symbol: string | undefined, digits: number): string {
  const magnitude = statNumberAscii(size, digits + 4)
  return symbol ? `${magnitude}*${symbol}` : magnitude
}
