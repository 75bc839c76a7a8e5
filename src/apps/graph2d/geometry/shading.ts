import type { Viewport } from '../../../kit/plot/viewport.ts'
import { type Comparator, holds, isStrict } from '../language/conditions.ts'
import { type PlaneFunction, traceImplicitCurve } from './implicit.ts'
import type { Polyline, Work } from './polylines.ts'

/** Holds where `g op 0`. */
export interface Inequality {
  g: PlaneFunction
  op: Comparator
}

export const holdsAll = (system: readonly Inequality[], x: number, y: number) =>
  system.every(({ g, op }) => holds(g(x, y), op))

/** Where all the inequalities hold, as rows left, bottom, right, top, …; and their borders, the strict ones apart. */
export function* shadeInequalitySystem(
  system: readonly Inequality[],
  vp: Viewport,
  fast: boolean,
): Work<{ rects: number[]; segs: Polyline[]; dashed: Polyline[] }> {
  const shade = { rects: yield* fillRows(system, vp, fast), segs: [] as Polyline[], dashed: [] as Polyline[] }
  for (const inequality of system) {
    const others = system.filter((other) => other !== inequality)
    const border = isStrict(inequality.op) ? shade.dashed : shade.segs
    for (const line of yield* traceImplicitCurve(inequality.g, vp, fast)) {
      let piece: Polyline | null = null
      for (let k = Math.min(2, line.length - 2); k < line.length; k += 2) {
        const from = Math.max(0, k - 2)
        const [x0, y0, x1, y1] = [line[from]!, line[from + 1]!, line[k]!, line[k + 1]!]
        if (!holdsAll(others, (x0 + x1) / 2, (y0 + y1) / 2)) piece = null
        else if (piece) piece.push(x1, y1)
        else {
          piece = [x0, y0, x1, y1]
          border.push(piece)
        }
        if (k % 64 === 0) yield
      }
    }
  }
  return shade
}

/** Each row is tried in blocks, and its ends are then placed to an eighth of one. */
function* fillRows(system: readonly Inequality[], vp: Viewport, fast: boolean): Work<number[]> {
  const [blockPx, rowPx] = fast ? [12, 5] : [3, 2]
  const rects: number[] = []
  for (let top = 0; top < vp.height; top += rowPx) {
    const y = vp.toWorldY(top + rowPx / 2)
    const isInside = (px: number) => holdsAll(system, vp.toWorldX(px), y)
    let start: number | null = null
    for (let px = 0, count = 1; px < vp.width + 2 * blockPx; px += blockPx, count++) {
      if (count % 64 === 0) yield
      const wasInside: boolean = start !== null
      if ((px < vp.width + blockPx && isInside(px)) === wasInside) continue
      let edge = px - blockPx / 2
      for (let step = blockPx / 4; step > blockPx / 20; step /= 2)
        edge += isInside(edge) === wasInside ? step : -step
      if (start !== null)
        rects.push(vp.toWorldX(start), vp.toWorldY(top + rowPx), vp.toWorldX(edge), vp.toWorldY(top))
      start = wasInside ? null : edge
    }
  }
  return rects
}
