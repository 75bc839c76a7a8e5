/** What the charts of several views have in common. */
import type { Point } from '../../../kit/painters/lines.ts'
import type { FilterAnalysis, NamedFilter } from '../designer/design.ts'
import type { FrequencyRange } from '../designer/transfer.ts'
import type { ChartLayer, Line } from './spec.ts'

/** The filter, and the one that it is compared with. */
export const comparedIn = (filter: FilterAnalysis): NamedFilter[] =>
  filter.rival ? [filter, filter.rival] : [filter]

/** The lines of `comparedIn`, the filter's own on top. */
export const comparedLines = (lines: Omit<Line, 'tipo'>[]): ChartLayer[] =>
  lines
    .map(
      (line, at): ChartLayer => ({
        tipo: 'linea',
        ...line,
        ...(at ? { tone: 'plot-3', ancho: 2, trazos: [6, 4] } : { tone: 'plot-1', ancho: 2.5 }),
      }),
    )
    .reverse()

/** At least a decade on each side, though the first view of a narrow band is narrower: whoever zooms out finds the rest. */
export const drawnRange = ({ R: [fa, fb], mk }: FilterAnalysis): FrequencyRange => [
  Math.min(fa, mk.main.f / 10),
  Math.max(fb, 10 * mk.main.f),
]

export const frequencyAxis = ([min, max]: FrequencyRange) => ({ min, max, log: true, titulo: 'f (Hz)' })

export const mainMarker = ({ mk }: FilterAnalysis, rotulo?: string): ChartLayer => ({
  tipo: 'vline',
  x: mk.main.f,
  rotulo,
  tone: 'accent',
  alpha: 0.8,
  trazos: [5, 4],
})

/** Of the finite heights, as far as they are in view. */
export function extentOf(
  curves: readonly (readonly Point[])[],
  [from, to]: FrequencyRange = [-Infinity, Infinity],
): [lowest: number, highest: number] {
  let [lowest, highest] = [Infinity, -Infinity]
  for (const curve of curves) {
    for (const [x, y] of curve) {
      if (!Number.isFinite(y) || x < from || x > to) continue
      lowest = Math.min(lowest, y)
      highest = Math.max(highest, y)
    }
  }
  return [lowest, highest]
}
