/*
 * Spreads dots evenly along a measured path and shifts them all by one shared offset, which grows
 * with the distance the caller reports. Choosing another path makes new dots but keeps the offset.
 * Positions wrap at the end of the path, so its last point should repeat the first, or the dots
 * jump.
 */
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import type { Point } from '../painters/lines.ts'
import { prefersReducedMotion } from '../scrolling.ts'
import { PAPER, stroke } from './symbols.ts'

type Rectangle = readonly [x1: number, y1: number, x2: number, y2: number]

/** Dots that show a current along one of several closed paths, `paso` apart and unseen inside `ocultar`. */
export function createFlowDots(
  paths: Record<string, readonly Point[]>,
  { paso = 24, ocultar = [] as readonly Rectangle[], color = 'var(--plot-1)' } = {},
) {
  const g = s('g', { class: 'ph-flujo', 'aria-hidden': 'true', style: stroke(PAPER, 1.3, color) })
  g.style.pointerEvents = 'none'
  const isStill = prefersReducedMotion()
  let path = measurePath([])
  let offset = 0

  function place() {
    for (const [at, dot] of [...g.children].entries()) {
      const [x, y] = path.at(offset + (at * path.length) / g.children.length)
      const isHidden = ocultar.some(([x1, y1, x2, y2]) => x > x1 && x < x2 && y > y1 && y < y2)
      dot.setAttribute('cx', x.toFixed(1))
      dot.setAttribute('cy', y.toFixed(1))
      dot.setAttribute('opacity', isHidden ? '0' : '1')
    }
  }
  function usa(key: string) {
    path = measurePath(paths[key] ?? Object.values(paths)[0]!)
    // The spacing is rounded to fit whole dots: a path of 100 with `paso` 24 gets 4 dots, 25
    // apart.
    const length = Math.max(1, Math.round(path.length / paso))
    g.replaceChildren(...Array.from({ length }, () => s('circle', { r: 3.3 })))
    place()
  }
  // A key that is not in `paths` selects the first path, so there are dots from the start.
  usa('')
  return {
    g,
    usa,
    avanza(distance: number) {
      if (isStill || !distance || !Number.isFinite(distance)) return
      // May be negative when the current runs backwards; measurePath deals with that.
      offset = (offset + distance) % path.length
      place()
    },
    /** The current, as a part of the greatest. */
    intensidad(part: number) {
      // Even with no current the dots keep an opacity of 0.3; a part of 0.5 gives 0.65.
      g.style.fillOpacity = g.style.strokeOpacity = (0.3 + 0.7 * Math.min(1, part)).toFixed(2)
    },
  }
}

/** The length of a path, and its point at any distance: past either end it begins again. */
export function measurePath(points: readonly Point[]) {
  const legs = points.slice(1).map(([x, y], at) => {
    const from = points[at]!
    return { from, dx: x - from[0], dy: y - from[1], length: Math.hypot(x - from[0], y - from[1]) }
  })
  const total = legs.reduce((sum, { length }) => sum + length, 0)
  function at(distance: number): Point {
    // The remainder keeps the sign of the distance, so the total is added and the remainder taken
    // again: -30 on a path of 100 becomes 70.
    let left = ((distance % total) + total) % total
    for (const { from, dx, dy, length } of legs) {
      if (left < length) return [from[0] + (dx * left) / length, from[1] + (dy * left) / length]
      left -= length
    }
    // Reached when rounding leaves a little over after the last leg, or when the total is 0 and
    // `left` is NaN.
    return points.at(-1)!
  }
  return { length: total, at }
}
