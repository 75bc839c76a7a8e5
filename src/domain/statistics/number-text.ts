import { formatReal } from '../../engines/numeric/format.ts'

/** Numbers as the results of statistics write them, by significant digits. */

/** The digits of `x` as text, and the power of ten beside them; null when the number is written in full. */
export function splitMantissa(x: number, digits: number): { mant: string; exp: number | null } {
  if (!Number.isFinite(x)) return { mant: Number.isNaN(x) ? 'NaN' : x > 0 ? '∞' : '-∞', exp: null }
  const [mant = '0', exp = '0'] = formatReal(x, 'sci', digits).text.split('e')
  const size = Math.abs(x)
  if (size === 0 || (size >= 1e-4 && size < 1e9)) return { mant: String(Number(`${mant}e${exp}`)), exp: null }
  return { mant, exp: Number(exp) }
}

/** For people: "0.1336", "7.62e-24"; "—" for a number that is not defined. */
export function statNumberText(x: number, digits = 6): string {
  if (Number.isNaN(x)) return '—'
  const { mant, exp } = splitMantissa(x, digits)
  return exp === null ? mant : `${mant}e${exp}`
}

export function statNumberLatex(x: number, digits = 6): string {
  if (Number.isNaN(x)) return '\\text{—}'
  const { mant, exp } = splitMantissa(x, digits)
  return exp === null ? mant.replace('∞', '\\infty') : `${mant}\\times10^{${exp}}`
}

/** At least `least` digits, or those that x needs to show three of a spread about it: 1000005.60 ± 5.24. */
export function digitsToShow(x: number, spread: number, least = 6): number {
  const needed = Math.floor(Math.log10(Math.abs(x))) - Math.floor(Math.log10(spread)) + 3
  // A spread in the last digits is rounding.
  return needed > least && needed <= 15 ? needed : least
}

/** For formulas that another app reads. */
export function statNumberAscii(x: number, digits = 10): string {
  const { mant, exp } = splitMantissa(x, digits)
  return exp === null ? mant : `${mant}*10^(${exp})`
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
