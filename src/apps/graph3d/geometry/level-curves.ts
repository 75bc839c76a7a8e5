import { marchingSquares } from '../../../kit/plot/field/contours.ts'
import type { HeightGrid } from './patches.ts'

/** The curve at a height, in segments x1, y1, x2, y2, … Across a pole the samples pass every level, but the surface none. */
export function levelCurve({ xs, ys, vals, dropped }: HeightGrid, level: number): number[] {
  const segments = marchingSquares(xs, ys, vals, level)
  if (!dropped.includes(1)) return segments
  const cellOf = (list: number[], from: number, to: number) =>
    list.findLastIndex((value) => value <= (from + to) / 2)
  const kept: number[] = []
  for (let at = 0; at < segments.length; at += 4) {
    const [x1, y1, x2, y2] = segments.slice(at, at + 4) as [number, number, number, number]
    if (!dropped[cellOf(xs, x1, x2) + xs.length * cellOf(ys, y1, y2)]) kept.push(x1, y1, x2, y2)
  }
  return kept
}
