import type { Point } from '../../../kit/painters/lines.ts'

/**
 * Of the points that share a column of pixels, the first, the lowest, the highest and the last. It draws the same line,
 * and the curve of a narrow filter has thousands of points in a few columns.
 */
export function thinned(pixels: readonly Point[]): Point[] {
  const kept: Point[] = []
  for (let first = 0, last = 0; first < pixels.length; first = ++last) {
    const column = Math.floor(pixels[first]![0])
    let [low, high] = [first, first]
    while (last + 1 < pixels.length && Math.floor(pixels[last + 1]![0]) === column) {
      const y = pixels[++last]![1]
      if (y < pixels[low]![1]) low = last
      if (y > pixels[high]![1]) high = last
    }
    for (const at of new Set([first, Math.min(low, high), Math.max(low, high), last])) kept.push(pixels[at]!)
  }
  return kept
}
