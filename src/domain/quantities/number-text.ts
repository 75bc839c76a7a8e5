/*
 * Turns a number into two strings with the same digits, one in plain text and one in LaTeX. NaN,
 * the infinities and zero leave early with fixed texts, and so does fixed notation. Everything
 * else is rounded first, and then its exponent is shared out between a shift of the decimal point
 * and a power of ten.
 */
import { superscriptNumber } from './dimensions.ts'

export interface NumberText {
  text: string
  latex: string
}

export interface NumberFormat {
  /** Significant digits, 1 to 17. */
  sig?: number
  notation?: 'auto' | 'sci' | 'eng' | 'fix'
  /** Of `fix`: digits after the point, 0 to 15. */
  decimals?: number
}

/** Writes a number for reading: "−1.5×10⁻⁷". */
export function formatNumber(x: number, { sig, notation = 'auto', decimals }: NumberFormat = {}): NumberText {
  if (Number.isNaN(x)) return { text: 'indefinido', latex: '\\text{indefinido}' }
  if (!Number.isFinite(x)) return x > 0 ? { text: '∞', latex: '\\infty' } : { text: '−∞', latex: '-\\infty' }
  if (x === 0) return { text: '0', latex: '0' }
  // From 1e21 on, toFixed itself answers with an exponent, so such sizes go the general way.
  if (notation === 'fix' && Math.abs(x) < 1e21) {
    const fixed = x.toFixed(clamp(decimals, 4, 0, 15))
    // With four decimals −0.00001 gives "-0.0000", which loses its sign.
    return written(Number(fixed) ? fixed : fixed.replace('-', ''))
  }

  const digits = clamp(sig, 10, 1, 17)
  // The exponent after rounding: 999.99 with three digits is 1.00e3.
  const [mantissa = '', power = '0'] = x.toExponential(digits - 1).split('e')
  const exponent = Number(power)
  // Rounding down keeps 1 to 3 whole digits for negative exponents too: 1.5e-7 has scale −9 and
  // becomes 150×10⁻⁹.
  const scale =
    notation === 'eng'
      ? 3 * Math.floor(exponent / 3)
      : notation === 'sci' || exponent >= 12 || exponent < -5
        ? exponent
        : 0
  return written(shifted(mantissa, exponent - scale), scale)
}

/** A decimal text with its point moved to the right, without zeros at its end. */
function shifted(mantissa: string, by: number): string {
  const sign = mantissa.startsWith('-') ? '-' : ''
  const digits = mantissa.replace(/[-.]/g, '')
  const padded = by < 0 ? '0'.repeat(-by) + digits : digits.padEnd(by + 1, '0')
  const point = Math.max(by, 0) + 1
  return sign + `${padded.slice(0, point)}.${padded.slice(point)}`.replace(/\.?0*$/, '')
}

function written(number: string, exponent = 0): NumberText {
  const text = number.replace('-', '−')
  return exponent === 0
    ? { text, latex: number }
    : {
        text: `${text}×10${superscriptNumber(exponent)}`,
        latex: `${number}\\times 10^{${exponent}}`,
      }
}

const clamp = (value: number | undefined, fallback: number, low: number, high: number) =>
  Math.min(high, Math.max(low, Math.round(value ?? fallback)))
