import { joinSegments, marchingSquares } from '../../../kit/plot/field/contours.ts'
import { passage } from '../../../kit/plot/field/pictures.ts'
import type { Box, PlaneFunction, Point } from './tracers.ts'

/** Samples F once; the answer gives the curves F = level inside the box. Poles and jumps give none. */
export function contoursOf(F: PlaneFunction, [x0, x1, y0, y1]: Box): (level: number) => Point[][] {
  const [xs, ys] = [spaced(x0, x1, 160), spaced(y0, y1, 120)]
  const values = Float64Array.from({ length: xs.length * ys.length }, (_, at) =>
    F(xs[at % xs.length]!, ys[Math.floor(at / xs.length)]!),
  )
  return (level) =>
    joinSegments(marchingSquares(xs, ys, values, level, passage(F, level))).map((line) =>
      Array.from({ length: line.length / 2 }, (_, i): Point => [line[2 * i]!, line[2 * i + 1]!]),
    )
}

/** Up to eleven levels that share the box out evenly, without the one that the caller draws itself. */
export function spreadLevels(F: PlaneFunction, [x0, x1, y0, y1]: Box, except?: number): number[] {
  const values = spaced(x0, x1, 24)
    .flatMap((x) => spaced(y0, y1, 24).map((y) => F(x, y)))
    .filter(Number.isFinite)
    .sort((a, b) => a - b)
  if (values.length < 10) return []
  return Array.from({ length: 11 }, (_, k) => values[Math.floor((values.length * (k + 1)) / 12)]!).filter(
    (level) => except === undefined || Math.abs(level - except) > 1e-9 * Math.abs(except),
  )
}

/** The centres of equal cells, which keep off the axes, where so many functions have no value. */
const spaced = (from: number, to: number, cells: number) =>
  Array.from({ length: cells }, (_, i) => from + ((to - from) * (i + 0.5)) / cells)
