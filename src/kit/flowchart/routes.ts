import { type Box, type Point, rightBoundary } from './boxes.ts'
import type { FlowNodeType } from './graph.ts'

/** The way of an arrow, whose head is at the last point, and where its label begins or ends. */
export interface Route {
  points: Point[]
  labelPos: Point
  labelAnchor: 'start' | 'end'
}

type Shape = Box & { type: FlowNodeType }

/** Downwards through the waypoints. The right corner of a loop's head is kept for the arrow that comes back to it. */
export function routeForward(source: Shape, waypoints: Point[], isLoopHead: boolean): Route {
  const { x, y, w, h, type } = source
  const [firstX, firstY] = waypoints[0]!
  const across = firstX - x
  const side = Math.sign(across)
  const labelAnchor = across < 0 ? 'end' : 'start'
  const bottom = y + h / 2
  const hasCorners = type === 'decision' || type === 'loop'
  let route: Route
  if (hasCorners && Math.abs(across) > w / 4 && !(across > 0 && isLoopHead)) {
    const corner = x + (side * w) / 2
    route = {
      points: [
        [corner, y],
        [firstX, y],
      ],
      labelPos: [corner + side * 6, y - 6],
      labelAnchor,
    }
  } else if (Math.abs(across) > 1) {
    const bend = bottom + bendAfter(firstY - bottom)
    route = {
      points: [
        [x, bottom],
        [x, bend],
        [firstX, bend],
      ],
      labelPos: [x + side * 6, bend - 5],
      labelAnchor,
    }
  } else route = { points: [[x, bottom]], labelPos: [x + 6, bottom + 12], labelAnchor: 'start' }

  for (const [toX, toY] of waypoints) {
    const [fromX, fromY] = route.points.at(-1)!
    const bend = toY - bendAfter(toY - fromY)
    if (Math.abs(toX - fromX) > 1) route.points.push([fromX, bend], [toX, bend])
    route.points.push([toX, toY])
  }
  return { ...route, points: corners(route.points) }
}

/**
 * Out to the right, up along the lane, and in from the right. An end with a `detour` goes round the boxes beside it, at
 * that distance from their centre line: an arrow that passed behind a box would seem to come from it.
 */
export function routeBack(source: LoopEnd, target: LoopEnd, lane: number): Route {
  const toLane = (end: LoopEnd, side: 1 | -1): Point[] => {
    const start = rightBoundary(end, (side * end.h) / 4)
    if (!end.detour) return [start, [lane, start[1]]]
    const [x, y] = [end.x + end.w / 2 + 13, end.y + side * end.detour]
    return [start, [x, start[1]], [x, y], [lane, y]]
  }
  const points = [...toLane(source, 1), ...toLane(target, -1).reverse()]
  const [x, y] = points[0]!
  return { points, labelPos: [x + 4, y + 12], labelAnchor: 'start' }
}

type LoopEnd = Shape & { detour: number }

const bendAfter = (distance: number) => Math.min(20, distance / 2)

/** Without repeated points, nor those in the middle of a straight run. */
function corners(points: Point[]): Point[] {
  const kept: Point[] = []
  for (const point of points) {
    const isLevel = (other: Point | undefined, axis: 0 | 1) =>
      other && Math.abs(other[axis] - point[axis]) <= 0.5
    const [last, before] = [kept.at(-1), kept.at(-2)]
    if (isLevel(last, 0) && isLevel(last, 1)) continue
    if (([0, 1] as const).some((axis) => isLevel(last, axis) && isLevel(before, axis))) kept.pop()
    kept.push(point)
  }
  return kept
}
