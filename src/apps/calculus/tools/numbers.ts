/** A number with so many significant digits. A tiny one keeps its value: see `withoutResidue`. */
export function formatCalcNumber(value: number, digits = 6): string {
  if (Number.isNaN(value)) return '—'
  const size = Math.abs(value)
  if (size === Number.POSITIVE_INFINITY) return value > 0 ? '∞' : '−∞'
  const isPlain = size === 0 || (size >= 1e-4 && size < 1e6)
  const text = isPlain ? String(Number(value.toPrecision(digits))) : value.toExponential(digits - 1)
  return text.replaceAll('-', '−')
}

/** The same for a formula. */
export function calcNumberLatex(value: number, digits = 6): string {
  return formatCalcNumber(value, digits)
    .replaceAll('−', '-')
    .replace(/\.?0*e\+?(-?\d+)/, '\\cdot 10^{$1}')
    .replace('∞', '\\infty')
    .replace('—', '\\text{—}')
}

/** 0 for what rounding leaves when numbers of the size `scale` cancel. */
export const withoutResidue = (value: number, scale: number): number =>
  Math.abs(value) <= 1e-13 * Math.abs(scale) && Number.isFinite(scale) ? 0 : value
