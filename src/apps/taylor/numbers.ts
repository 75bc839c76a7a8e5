/** How the app writes numbers and polynomials. */
import { continuedFractionApprox } from '../../engines/numeric/closed-form.ts'

export const formatApprox = (v: number) => (Number.isFinite(v) ? written(v, 6, 3, [1e-3, 1e4]) : '∞')
export const formatApproxLatex = (v: number) => (Number.isFinite(v) ? inLatex(formatApprox(v)) : '\\infty')
export const formatTestValue = (v: number) => (Number.isFinite(v) ? written(v, 6, 4, [1e-4, 1e5]) : '—')
export const formatSeriesValue = (v: number) => (Number.isFinite(v) ? written(v, 8, 5, [1e-4, 1e5]) : '—')
export const formatSeriesValueLatex = (v: number) =>
  Number.isFinite(v) ? inLatex(formatSeriesValue(v)) : '\\text{—}'

/** A fraction where the number is a plain one, else six digits. */
export function numberLatex(v: number): string {
  if (!Number.isFinite(v)) return '\\text{—}'
  if (v <= 0) return v ? `-${numberLatex(-v)}` : '0'
  const [p, q] = (v < 1e15 && continuedFractionApprox(v, 1e7, 4e-15 * v)) || []
  // With fourteen digits between them, some p/q fits any number.
  if (p && q && (q < 100_000 || p < 50) && (p * q < 1e11 || p === v))
    return q === 1 ? String(p) : `\\frac{${p}}{${q}}`
  return inLatex(
    v
      .toPrecision(6)
      .replace(/(\.\d*?)0*(?=e|$)/, '$1')
      .replace(/\.(?=e|$)/, ''),
  )
}

function powerTermLatex(a: number, k: number): string {
  const base = a === 0 ? 'x' : `(x${a > 0 ? '-' : '+'}${numberLatex(Math.abs(a))})`
  return k === 0 ? '' : k === 1 ? base : `${base}^{${k}}`
}

/** Σ cₖ(x − a)ᵏ up to the degree n. A coefficient is noise only when both its neighbours tower over it, or the rounding of a explains it. */
export function polynomialLatex(c: readonly number[], a: number, n = c.length - 1): string {
  const terms = c.slice(0, n + 1).flatMap((value, k) => {
    const neighbours = Math.sqrt(Math.abs(c[k - 1] ?? 0)) * Math.sqrt(Math.abs(c[k + 1] ?? 0))
    const fromCentre = 5e-16 * Math.abs(a * (k + 1) * (c[k + 1] ?? 0))
    if (value === 0 || Math.abs(value) < Math.max(1e-13 * neighbours, fromCentre)) return []
    const [size, power] = [numberLatex(Math.abs(value)), powerTermLatex(a, k)]
    const term = !power ? size : size === '1' ? power : `${size}\\,${power}`
    return `${value < 0 ? '-' : '+'} ${term}`
  })
  return terms.join(' ').replace(/^\+ /, '').replace(/^- /, '-') || '0'
}

function written(v: number, digits: number, decimals: number, [small, large]: [number, number]): string {
  const size = Math.abs(v)
  return size >= large || (size > 0 && size < small)
    ? v.toExponential(decimals)
    : String(Number(v.toPrecision(digits)))
}

const inLatex = (text: string) => text.replace(/e\+?(-?\d+)$/, '\\cdot 10^{$1}')
