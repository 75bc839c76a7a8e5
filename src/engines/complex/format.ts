/*
 * Writes a complex number as plain text and as LaTeX, both built by the same steps after rounding
 * traces are removed.
 */
import { type WrittenNumber, writeNumber } from '../text/write-number.ts'

interface Parts {
  re: number
  im: number
}

/** a + bi without what is zero or one: "3-2i", "-i", "2". */
export function formatComplex(z: Parts, { digits = 10 } = {}): { text: string; latex: string } {
  if (Number.isNaN(z.re) || Number.isNaN(z.im)) return { text: 'NaN', latex: '\\text{indefinido}' }
  if (!Number.isFinite(z.re) || !Number.isFinite(z.im)) return { text: 'Infinity', latex: '\\tilde{\\infty}' }
  const { re, im } = withoutTraces(z)
  const write = (form: keyof WrittenNumber) => {
    const real = (x: number) => writeNumber(x, { digits })[form]
    if (im === 0) return real(re)
    const sign = im < 0 ? '-' : re === 0 ? '' : '+'
    // Compared with '1' only after writing, so a coefficient that rounds to 1 disappears too.
    const coefficient = real(Math.abs(im))
    return `${re === 0 ? '' : real(re)}${sign}${coefficient === '1' ? '' : coefficient}i`
  }
  return {
    text: write('typed'),
    latex: write('latex'),
  }
}

/** Takes away the part that rounding left beside a much larger one. */
export function withoutTraces({ re, im }: Parts, tol = 1e-13): Parts {
  // For 2 + 1e-15i the bound is 2e-13, so the imaginary part becomes 0. Adding 0 turns −0 into 0.
  // With an infinite or NaN bound the parts stay untouched.
  const least = tol * Math.max(Math.abs(re), Math.abs(im))
  return Number.isFinite(least)
    ? { re: Math.abs(re) < least ? 0 : re + 0, im: Math.abs(im) < least ? 0 : im + 0 }
    : { re, im }
}
