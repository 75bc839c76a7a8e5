import { type Box, type Point, rightBoundary } from './boxes.ts'
import type { FlowNodeType } from './graph.ts'

/** The way of an arrow, whose head is at the last point, and where its label begins or ends. */
export interface Route {
  points: Point[]
  labelPos: Point
  labelAnchor: 'start' | 'end'
}

export type Shape = Box & { type: FlowNodeType }

/** How an arrow leaves its box: below, or at the left or right corner. */
export type Exit = 'below' | -1 | 1

/** A run sideways between two rows, at its height. */
export interface Run {
  from: number
  to: number
  y: number
}

/** Down through the gaps between the rows, one run in each. `isForked` when the box has another way out below, to the right. */
export function routeForward(
  source: Shape,
  target: Shape,
  runs: Run[],
  { exit, isForked }: { exit: Exit; isForked: boolean },
): Route {
  const { x, y, w, h } = source
  const [first] = runs
  const way = runs.flatMap(({ from, to, y }): Point[] => [
    [from, y],
    [to, y],
  ])
  const end: Point = [target.x, target.y - target.h / 2]
  if (exit !== 'below') {
    const corner = x + (exit * w) / 2
    return {
      points: corners([[corner, y], [first!.from, y], ...way, end]),
      labelPos: [corner + exit * 6, y - 6],
      labelAnchor: exit < 0 ? 'end' : 'start',
    }
  }
  const bottom = y + h / 2
  const side = Math.sign(first!.to - first!.from) || (isForked ? -1 : 1)
  const isStraight = first!.from === first!.to
  return {
    points: corners([[x, bottom], ...way, end]),
    labelPos: [x + side * 6, isStraight ? bottom + 12 : first!.y - 5],
    labelAnchor: side < 0 ? 'end' : 'start',
  }
}

/** An end of an arrow that closes a loop. With boxes beside it, it goes round them in the gap above or below its row. */
export interface LoopEnd {
  box: Shape
  run: Run | null
}

/** Out to the right, up along the lane, and in from the right. */
export function routeBack(source: LoopEnd, target: LoopEnd, lane: number): Route {
  const toLane = ({ box, run }: LoopEnd, side: 1 | -1): Point[] => {
    const start = rightBoundary(box, (side * box.h) / 4)
    if (!run) return [start, [lane, start[1]]]
    const turn = run.from === lane ? run.to : run.from
    return [start, [turn, start[1]], [turn, run.y], [lane, run.y]]
  }
  const points = [...toLane(source, 1), ...toLane(target, -1).reverse()]
  const [x, y] = points[0]!
  return { points, labelPos: [x + 4, y + 12], labelAnchor: 'start' }
}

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
