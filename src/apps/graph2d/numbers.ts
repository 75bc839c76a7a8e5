import type { Integral } from '../../engines/numeric/analysis/integral.ts'
import { writeNumber } from '../../engines/text/write-number.ts'
import { formatPiTick } from '../../kit/plot/ticks.ts'

/** How notes and messages write numbers and integrals. */

export const formatNumber = (value: number, digits = 8): string =>
  writeNumber(value, { digits, full: [-6, 21] }).text

/** A bound of a range so `wide` as it would be typed: 2π/3, or six digits. */
export function formatRangeValue(value: number, wide = 1): string {
  if (!Number.isFinite(value)) return ''
  if (Math.abs(value) < 1e-12 * wide) return '0'
  const isSimple = [1, 2, 3, 4, 6].some((denominator) => {
    const parts = Math.abs((value / Math.PI) * denominator)
    return parts > 0.5 && parts < 48.5 && Math.abs(parts - Math.round(parts)) < 1e-9
  })
  return isSimple ? formatPiTick(value) : formatNumber(value, 6)
}

export function integralText(integrand: string, a: number, b: number, variable = 'x'): string {
  const bound = (value: number) =>
    formatRangeValue(value).includes('π') ? formatRangeValue(value) : formatNumber(value)
  return `∫[${bound(a)}, ${bound(b)}] ${integrand} d${variable}`
}

/** Why an integral has no value to show. */
export const INTEGRAL_FAILURES: Record<Exclude<Integral['kind'], 'value'>, string> = {
  diverges: 'La integral no converge en ese intervalo.',
  undefined: 'La función no está definida en todo ese intervalo.',
  unreliable: 'No se pudo calcular la integral con garantías en ese intervalo.',
}
