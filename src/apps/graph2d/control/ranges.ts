import { readNumber } from '../../../engines/typed/numbers.ts'
import type { ViewWindow } from './view-animator.ts'

export const RANGE_LABELS = { xmin: 'x mín', xmax: 'x máx', ymin: 'y mín', ymax: 'y máx' }
export type RangeField = keyof typeof RANGE_LABELS
export const RANGE_FIELDS = Object.keys(RANGE_LABELS) as RangeField[]

/** A typed number or expression; NaN for anything else. */
export const readRangeValue = (text: string) => readNumber(text) ?? Number.NaN

/** The window in the coordinates of the view, or what is wrong with which bound. Those that are `shown` already may be of any size. */
export function validateRanges(
  bounds: ViewWindow,
  { logX, logY }: { logX: boolean; logY: boolean },
  shown?: ViewWindow,
): { window: ViewWindow } | { field: RangeField; error: string } {
  for (const field of RANGE_FIELDS) {
    const label = RANGE_LABELS[field]
    if (!Number.isFinite(bounds[field]))
      return { field, error: `Escribe un número en «${label}» (por ejemplo −5, 2π o 1e3).` }
    if (Math.abs(bounds[field]) > 1e12 && bounds[field] !== shown?.[field])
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
    // Closer together, the pixels would have no numbers of their own.
    if (window[field] - window[low] < 1e-10 * Math.abs(window[low]))
      return { field, error: `El rango de ${a} es demasiado pequeño.` }
  }
  return { window }
}
