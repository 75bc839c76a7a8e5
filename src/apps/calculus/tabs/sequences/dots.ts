import { drawDot, drawPath } from '../../../../kit/plot/painters/plane.ts'
import type { CalcPlane } from '../../plane/plane.ts'

/** Terms, and perhaps their partial sums, as dots over their positions. Gives the way to add the line of their limit. */
export function showDots(plane: CalcPlane, rows: readonly { k: number; a: number; S?: number }[]) {
  const heights = rows.flatMap(({ a, S = 0 }) => [a, S]).filter(Number.isFinite)
  const hasSums = rows[0]?.S !== undefined
  let limit = Number.NaN
  const frame = (more: number) =>
    plane.fitTo(0, (rows.at(-1)?.k ?? 0) + 1, Math.min(0, more, ...heights), Math.max(0, more, ...heights))
  frame(0)
  plane.setExtra((ctx, vp, colors) => {
    const [first, second] = colors.series as [string, string]
    if (Number.isFinite(limit)) {
      const line = [vp.xmin, vp.xmax].map((x) => [x, limit] as const)
      drawPath(ctx, vp, line, { stroke: colors.warn, width: 1.4, dash: [6, 4] })
    }
    for (const { k, a, S = Number.NaN } of rows) {
      if (Number.isFinite(S)) drawDot(ctx, vp, [k, S], second, 3)
      if (Number.isFinite(a)) drawDot(ctx, vp, [k, a], first, hasSums ? 4 : 3.5)
    }
  })
  return (value: number) => {
    limit = value
    if (Number.isFinite(limit)) frame(limit)
  }
}
