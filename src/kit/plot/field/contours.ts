/**
 * Where a level passes between two neighbouring points of a grid, as a part of the way from the first to the second;
 * NaN when it does not.
 */
export type Crossing = (x1: number, y1: number, v1: number, x2: number, y2: number, v2: number) => number

/**
 * The line on which the values reach `level`, in segments x1, y1, x2, y2, … The values stand row by row, one for each
 * of `xs` at each of `ys`; next to one that is not finite there is no line.
 */
export function marchingSquares(
  xs: ArrayLike<number>,
  ys: ArrayLike<number>,
  vals: ArrayLike<number>,
  level: number,
  crossing: Crossing = (_x1, _y1, v1, _x2, _y2, v2) => (level - v1) / (v2 - v1),
): number[] {
  const segments: number[] = []
  const columns = xs.length
  for (let j = 0; j + 1 < ys.length; j++) {
    let b = vals[columns * j]!
    let c = vals[columns * (j + 1)]!
    for (let i = 0; i + 1 < columns; i++) {
      const a = b
      const d = c
      b = vals[columns * j + i + 1]!
      c = vals[columns * (j + 1) + i + 1]!
      const corners = (a > level ? 1 : 0) + (b > level ? 2 : 0) + (c > level ? 4 : 0) + (d > level ? 8 : 0)
      if (corners === 0 || corners === 15 || !Number.isFinite(a + b + c + d)) continue
      const isHigh = (a + b + c + d) / 4 > level
      const sides =
        corners === 5 || corners === 10 ? SADDLES[Number((corners === 5) === isHigh)]! : SIDES[corners]!

      const [left, right, bottom, top] = [xs[i]!, xs[i + 1]!, ys[j]!, ys[j + 1]!]
      // Always from the lower index to the higher one: neighbours then find the very same point on their common side.
      const pointOn = (side: string): [number, number] => {
        if (side === 'b') return [between(left, right, crossing(left, bottom, a, right, bottom, b)), bottom]
        if (side === 't') return [between(left, right, crossing(left, top, d, right, top, c)), top]
        if (side === 'l') return [left, between(bottom, top, crossing(left, bottom, a, left, top, d))]
        return [right, between(bottom, top, crossing(right, bottom, b, right, top, c))]
      }
      for (const [from, to] of sides) {
        const [x1, y1] = pointOn(from!)
        const [x2, y2] = pointOn(to!)
        if (!Number.isNaN(x1 + y1 + x2 + y2)) segments.push(x1, y1, x2, y2)
      }
    }
  }
  return segments
}

/** About `count` round levels between the bounds; none when they are too close to be told apart. */
export function contourLevels(lo: number, hi: number, count = 10): number[] {
  if (!Number.isFinite(hi - lo) || !(hi - lo > 1e-12 * Math.max(Math.abs(lo), Math.abs(hi)))) return []
  const step = roundStep((hi - lo) / count)
  return multiples(Math.ceil(lo / step), Math.floor(hi / step + 1e-9), step)
}

/** About `count` round marks between the bounds. */
export function fieldTicks(lo: number, hi: number, count = 5): { step: number; values: number[] } {
  const step = roundStep((hi - lo) / count)
  if (!Number.isFinite(hi - lo) || !(hi - lo > 1e-12 * Math.max(Math.abs(lo), Math.abs(hi)))) {
    return { step, values: [] }
  }
  const values = multiples(Math.ceil(lo / step - 1e-9), Math.floor(hi / step + 1e-9), step)
  return { step, values: values.map((value) => Number(value.toPrecision(12))) }
}

/** Joins segments that meet into lines, each a list x, y, x, y, … so that they bend smoothly and take dashes. */
export function joinSegments(segments: readonly number[]): number[][] {
  const count = segments.length / 4
  // One number for a point; two points that share one by chance are told apart by their coordinates.
  const key = (x: number, y: number) => x * Math.SQRT2 + y * Math.E
  const ends = new Map<number, number[]>()
  for (let end = 0; end < 2 * count; end++) {
    const at = key(segments[2 * end]!, segments[2 * end + 1]!)
    const here = ends.get(at)
    if (here) here.push(end)
    else ends.set(at, [end])
  }
  // A line through a corner of the grid leaves segments without a length there, which would lead it astray.
  const isUsed = Uint8Array.from({ length: count }, (_, i) =>
    Number(segments[4 * i] === segments[4 * i + 2] && segments[4 * i + 1] === segments[4 * i + 3]),
  )

  /** The points after `end`, an end of a segment, as far as the line goes. */
  function follow(end: number): number[] {
    const line: number[] = []
    for (let next: number | undefined = end; next !== undefined; ) {
      isUsed[next >> 1] = 1
      const x: number = segments[2 * (next ^ 1)]!
      const y: number = segments[2 * (next ^ 1) + 1]!
      line.push(x, y)
      next = ends
        .get(key(x, y))!
        .find((other) => !isUsed[other >> 1] && segments[2 * other] === x && segments[2 * other + 1] === y)
    }
    return line
  }
  const lines: number[][] = []
  for (let i = 0; i < count; i++) {
    if (isUsed[i]) continue
    const onwards = follow(2 * i)
    const back = follow(2 * i + 1)
    const line: number[] = []
    for (let k = back.length - 2; k >= 0; k -= 2) line.push(back[k]!, back[k + 1]!)
    lines.push(line.concat(onwards))
  }
  return lines
}

/** The sides that the line joins, for each pattern of corners above the level (1 a, 2 b, 4 c, 8 d, counter-clockwise). */
const SIDES: Record<number, string[]> = {
  1: ['lb'],
  2: ['br'],
  3: ['lr'],
  4: ['rt'],
  6: ['bt'],
  7: ['lt'],
  8: ['lt'],
  9: ['bt'],
  11: ['rt'],
  12: ['lr'],
  13: ['br'],
  14: ['lb'],
}
const SADDLES = [
  ['lb', 'rt'],
  ['lt', 'br'],
]

/** Exactly the end at 0 and 1, where lines from four cells may meet. */
const between = (from: number, to: number, part: number) =>
  part < 0.5 ? from + (to - from) * part : to - (to - from) * (1 - part)

function roundStep(span: number): number {
  if (!(span > 0 && span < Number.POSITIVE_INFINITY)) return 1
  const power = 10 ** Math.floor(Math.log10(span))
  const ratio = span / power
  return power * (ratio < 1.5 ? 1 : ratio < 3.5 ? 2 : ratio < 7.5 ? 5 : 10)
}

/** Counted in whole numbers: adding the step over and over may never get to the end. */
const multiples = (first: number, last: number, step: number) =>
  Array.from({ length: Math.max(0, last - first + 1) }, (_, i) => (first + i) * step || 0)
