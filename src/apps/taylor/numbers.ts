/** How the app writes numbers and polynomials. */
import { continuedFractionApprox } from '../../engines/numeric/closed-form.ts'
import { writeNumber } from '../../engines/text/write-number.ts'

export const writeApprox = (v: number) => writeNumber(v, { digits: 6, full: [-3, 4] })
export const writeSeriesValue = (v: number, digits = 8) => writeNumber(v, { digits, full: [-4, 5] })

/** A fraction where the number is a plain one, else six digits. */
export function numberLatex(v: number): string {
  if (!Number.isFinite(v)) return '\\text{—}'
  if (v <= 0) return v ? `-${numberLatex(-v)}` : '0'
  const [p, q] = plainFraction(v) ?? []
  if (p && q) return q === 1 ? String(p) : `\\frac{${p}}{${q}}`
  return writeNumber(v, 6).latex
}

/** The fraction that a positive number plainly stands for. */
export function plainFraction(v: number): [p: number, q: number] | undefined {
  const [p, q] = (v < 1e15 && continuedFractionApprox(v, 1e7, 4e-15 * v)) || []
  // With fourteen digits between them, some p/q fits any number.
  return p && q && (q < 100_000 || p < 50) && (p * q < 1e11 || p === v) ? [p, q] : undefined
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
