/** How the complex-plane kit writes numbers: short, as text and as LaTeX. */

interface Parts {
  re: number
  im: number
}

/** −0.5, 1.5e12, ∞. Zeros at the end are left out. */
export function formatShortNumber(x: number, digits = 10): string {
  if (Number.isNaN(x)) return 'NaN'
  if (!Number.isFinite(x)) return x > 0 ? '∞' : '−∞'
  if (x === 0) return '0'
  const size = Math.abs(x)
  const isWide = size >= 1e12 || size < 1e-6
  const [mantissa = '', exponent] = (isWide ? x.toExponential(digits - 1) : x.toPrecision(digits)).split('e')
  const short = mantissa.includes('.') ? mantissa.replace(/\.?0+$/, '') : mantissa
  return (exponent ? `${short}e${Number(exponent)}` : short).replace(/^-/, '−')
}

export function formatRealLatex(x: number, digits = 10): string {
  const text = plainMinus(formatShortNumber(x, digits))
  const [mantissa, exponent] = text.split('e')
  return exponent ? `${mantissa}\\times10^{${exponent}}` : text.replace('∞', '\\infty')
}

/** a + bi without what is zero or one: "3-2i", "-i", "2". */
export function formatComplex(z: Parts, { digits = 10 } = {}): { text: string; latex: string } {
  if (Number.isNaN(z.re) || Number.isNaN(z.im)) return { text: 'NaN', latex: '\\text{indefinido}' }
  if (!Number.isFinite(z.re) || !Number.isFinite(z.im)) return { text: 'Infinity', latex: '\\tilde{\\infty}' }
  const { re, im } = withoutTraces(z)
  const write = (real: (x: number) => string) => {
    if (im === 0) return real(re)
    const sign = im < 0 ? '-' : re === 0 ? '' : '+'
    const coefficient = real(Math.abs(im))
    return `${re === 0 ? '' : real(re)}${sign}${coefficient === '1' ? '' : coefficient}i`
  }
  return {
    text: write((x) => plainMinus(formatShortNumber(x, digits))),
    latex: write((x) => formatRealLatex(x, digits)),
  }
}

/** Takes away the part that rounding left beside a much larger one. */
export function withoutTraces({ re, im }: Parts, tol = 1e-13): Parts {
  const least = tol * Math.max(Math.abs(re), Math.abs(im))
  return Number.isFinite(least)
    ? { re: Math.abs(re) < least ? 0 : re + 0, im: Math.abs(im) < least ? 0 : im + 0 }
    : { re, im }
}

const plainMinus = (text: string) => text.replace('−', '-')
