import type { Point } from '../../../kit/painters/lines.ts'
import type { Part } from '../circuits/branches.ts'

/**
 * A circuit as it is drawn, and nothing but data, so that its wiring can be checked against its formula.
 * Paths are written as in SVG, with M, H and V. Wires join where one ends or turns on another, not where they cross.
 */
export interface Diagram {
  size: Point
  wires: string
  /** A label stands on the left hand of its part's path: above one that runs to the right, right of one that runs down. */
  parts: (Part & { path: string })[]
  input: Point
  output: Point
  /** The height of the common wire, where there is one in place of grounds. */
  rail?: number
  grounds?: Point[]
  /** At the middle of their left side. */
  opamps?: { at: Point; name: string; plusAbove?: boolean }[]
  notes?: { at: Point; text: string; color?: string }[]
}

export function linesOf(path: string): Point[][] {
  return path.match(/M[^M]+/g)!.map((line) => {
    const points = [
      line
        .match(/[\d.]+/g)!
        .slice(0, 2)
        .map(Number) as unknown as Point,
    ]
    for (const [, way, to] of line.matchAll(/([HV])([\d.]+)/g)) {
      const [x, y] = points.at(-1)!
      points.push(way === 'H' ? [Number(to), y] : [x, Number(to)])
    }
    return points
  })
}

/** Where conductors leave in three directions or more. */
export function junctionsOf({ wires, parts }: Diagram): Point[] {
  const lines = linesOf(wires + parts.map(({ path }) => path).join(''))
  const segments = lines.flatMap((line) => line.slice(1).map((end, at) => [line[at]!, end] as const))
  const corners = new Map(lines.flat().map((point) => [String(point), point]))
  return [...corners.values()].filter(([x, y]) => {
    const ends = segments
      .filter(([a, b]) => (x - a[0]) * (x - b[0]) <= 0 && (y - a[1]) * (y - b[1]) <= 0)
      .flat()
    const directions = new Set(ends.map((end) => 3 * Math.sign(end[0] - x) + Math.sign(end[1] - y)))
    directions.delete(0)
    return directions.size > 2
  })
}
