import { readNumber } from '../../../engines/typed/numbers.ts'
import type { ViewWindow } from './view-animator.ts'

export const RANGE_LABELS = { xmin: 'x mín', xmax: 'x máx', ymin: 'y mín', ymax: 'y máx' }
export type RangeField = keyof typeof RANGE_LABELS
export const RANGE_FIELDS = Object.keys(RANGE_LABELS) as RangeField[]

/** A typed number or expression; NaN for anything else. */
export const readRangeValue = (text: string) => readNumber(text) ?? Number.NaN

/** The window in the coordinates of the view, or what is wrong with which bound. */
export function validateRanges(
  bounds: ViewWindow,
  { logX, logY }: { logX: boolean; logY: boolean },
): { window: ViewWindow } | { field: RangeField; error: string } {
  for (const field of RANGE_FIELDS) {
    const label = RANGE_LABELS[field]
    if (!Number.isFinite(bounds[field]))
      return { field, error: `Escribe un número en «${label}» (por ejemplo −5, 2π o 1e3).` }
    if (Math.abs(bounds[field]) > 1e12)
      return { field, error: `«${label}» es demasiado grande (como mucho ±10¹²).` }
  }
  const window = { ...bounds }
  for (const [a, isLog] of [
    ['x', logX],
    ['y', logY],
  ] as const) {
    const [low, field] = [`${a}min`, `${a}max`] as const
    const [min, max] = [bounds[low], bounds[field]]
    if (!(min < max)) return { field, error: `«${a} mín» tiene que ser menor que «${a} máx».` }
    if (isLog && min <= 0) {
      return { field: low, error: `El eje ${a} es logarítmico: sus valores tienen que ser mayores que 0.` }
    }
    if (isLog) Object.assign(window, { [low]: Math.log10(min), [field]: Math.log10(max) })
    // The view's scale ends at 10⁹ pixels to the unit and at 10⁻⁷.
    const span = window[field] - window[low]
    if (span < Math.max(2e-6, 1e-10 * Math.abs(window[low])))
      return { field, error: `El rango de ${a} es demasiado pequeño.` }
    if (span > 2e9) return { field, error: `El rango de ${a} es demasiado grande.` }
  }
  return { window }
}
