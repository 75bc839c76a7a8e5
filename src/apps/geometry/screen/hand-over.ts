import type { Point3 } from '../../../domain/geometry/space.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { ExprPlot3dPayload } from '../../../shell/bus.ts'

/** Opens the 3D graphs with these lines alone, in a cube that holds the points. */
export function showIn3d(
  { bus }: AppContext,
  lines: readonly ExprPlot3dPayload[],
  points: readonly Point3[],
): void {
  const spans = ([0, 1, 2] as const).map((axis) => {
    const values = points.map((point) => point[axis])
    return [Math.min(...values), Math.max(...values)] as const
  })
  const half = 0.6 * Math.max(...spans.map(([lo, hi]) => hi - lo))
  const unit = 10 ** Math.floor(Math.log10(half / 2))
  const round = (value: number) => Number((Math.round(value / unit) * unit).toPrecision(12))
  const [x, y, z] = spans.map(([lo, hi]) =>
    [-1, 1].map((side) => round((lo + hi) / 2 + side * (half + unit / 2))),
  )
  for (const [i, line] of lines.entries())
    bus.emit('expr:plot3d', i ? line : { ...line, clear: true, box: { x, y, z } })
  bus.emit('app:open', { id: 'graph3d' })
}
