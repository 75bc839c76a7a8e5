import { joinSegments, marchingSquares } from '../../../kit/plot/field/contours.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { findMinimum } from './minimum.ts'
import type { Polyline, Work } from './polylines.ts'

export type PlaneFunction = (x: number, y: number) => number

/**
 * The curve F = 0 in the view. A coarse grid says where it may run, and only there a fine one is laid. Besides
 * changes of sign it finds what lies between the nodes (a tiny circle, a double line) and follows the curve to the
 * edge of F's domain. The grids are fixed to the plane, so that a curve keeps its shape while the view is moved.
 */
export function* traceImplicitCurve(F: PlaneFunction, vp: Viewport, fast: boolean): Work<Polyline[]> {
  const [cellPx, refine] = fast ? [16, 3] : [8, 4]
  const xs = nodesOver(vp.xmin, vp.xmax, cellPx / vp.sx, refine)
  const ys = nodesOver(vp.ymin, vp.ymax, cellPx / vp.sy, refine)
  const grid = createGrid(F, xs, ys)
  const cells = yield* cellsNearCurve(grid, refine)
  const crossing = (x1: number, y1: number, v1: number, x2: number, y2: number, v2: number) =>
    findCrossing(F, [x1, y1, v1], [x2, y2, v2])

  const segments: number[] = []
  const touches = new Map<number, Node>()
  const values = new Float64Array((refine + 1) ** 2)
  for (const [i0, j0] of cells) {
    let isWhole = true
    for (let k = 0, j = j0; j <= j0 + refine; j++) {
      for (let i = i0; i <= i0 + refine; i++, k++) {
        values[k] = grid.at(i, j)
        isWhole &&= !Number.isNaN(values[k])
      }
    }
    const [across, up] = [xs.subarray(i0, i0 + refine + 1), ys.subarray(j0, j0 + refine + 1)]
    segments.push(...marchingSquares(across, up, values, 0, crossing))
    for (let j = j0; j < j0 + refine; j++) {
      for (let i = i0; i < i0 + refine; i++) {
        if (!isWhole) segments.push(...segmentAtEdge(grid, i, j))
        const touch = findTouch(grid, i, j)
        if (touch) touches.set(j * xs.length + i, touch)
      }
    }
    yield
  }
  return [...joinSegments(segments), ...joinTouches(touches, xs.length)]
}

type Node = [x: number, y: number, value: number]
type Grid = ReturnType<typeof createGrid>

/** One coarse cell more on each side than the view needs. */
function nodesOver(min: number, max: number, cell: number, refine: number): Float64Array {
  const first = Math.floor(min / cell) - 1
  const length = (Math.ceil((max - min) / cell) + 3) * refine + 1
  return Float64Array.from({ length }, (_, k) => (first + k / refine) * cell)
}

/** No node is evaluated twice. Whatever is not finite is NaN. */
function createGrid(F: PlaneFunction, xs: Float64Array, ys: Float64Array) {
  const values = new Float64Array(xs.length * ys.length)
  const isKnown = new Uint8Array(values.length)
  function at(i: number, j: number): number {
    if (i < 0 || j < 0 || i >= xs.length || j >= ys.length) return Number.NaN
    const k = j * xs.length + i
    if (!isKnown[k]) {
      const value = F(xs[i]!, ys[j]!)
      values[k] = Number.isFinite(value) ? value : Number.NaN
      isKnown[k] = 1
    }
    return values[k]!
  }
  return { F, xs, ys, at, node: (i: number, j: number): Node => [xs[i]!, ys[j]!, at(i, j)] }
}

/** The lower left nodes of the coarse cells around every coarse node that differs from a neighbour, or dips. */
function* cellsNearCurve({ xs, ys, at }: Grid, refine: number): Work<[number, number][]> {
  const [columns, rows] = [(xs.length - 1) / refine, (ys.length - 1) / refine]
  const isNear = new Uint8Array(columns * rows)
  for (let row = 1; row < rows; row++) {
    for (let column = 1; column < columns; column++) {
      if (column % 32 === 0) yield
      const i = column * refine
      const j = row * refine
      const here = at(i, j)
      const isBusy =
        isEventful(at(i - refine, j), here, at(i + refine, j)) ||
        isEventful(at(i, j - refine), here, at(i, j + refine))
      if (!isBusy) continue
      const k = row * columns + column
      isNear[k] = isNear[k - 1] = isNear[k - columns] = isNear[k - columns - 1] = 1
    }
  }
  const cells: [number, number][] = []
  isNear.forEach((near, k) => {
    if (near) cells.push([(k % columns) * refine, Math.floor(k / columns) * refine])
  })
  return cells
}

const sideOf = (value: number) => (value > 0 ? 1 : value <= 0 ? -1 : 0)

const isEventful = (before: number, here: number, after: number) =>
  sideOf(before) !== sideOf(here) || sideOf(after) !== sideOf(here) || dips(before, here, after)

/** Whether F comes so near to 0 between its neighbours that it may get there unseen. */
function dips(before: number, here: number, after: number): boolean {
  if (!(before * after > 0 && before * here >= 0)) return false
  const size = Math.abs(here)
  return (
    size < Math.abs(before) &&
    size <= Math.abs(after) &&
    2 * size < Math.max(Math.abs(before), Math.abs(after))
  )
}

const between = (a: Node, b: Node, part: number): [number, number] => [
  a[0] + (b[0] - a[0]) * part,
  a[1] + (b[1] - a[1]) * part,
]

/** The part of the way from a to b at which F is 0; NaN when its sign changes at a pole or a jump instead. */
function findCrossing(F: PlaneFunction, a: Node, b: Node): number {
  let [lo, hi, atLo, atHi] = [0, 1, a[2], b[2]]
  const guess = atLo / (atLo - atHi)
  if (!atLo || !atHi) return guess
  if (Math.abs(F(...between(a, b, guess))) <= 0.1 * Math.min(Math.abs(atLo), Math.abs(atHi))) return guess
  for (let round = 0; round < 12; round++) {
    const part = (lo + hi) / 2
    const value = F(...between(a, b, part))
    if (value > 0 === atLo > 0) [lo, atLo] = [part, value]
    else [hi, atHi] = [part, value]
  }
  return Math.abs(atHi - atLo) < 0.3 * Math.abs(b[2] - a[2]) ? (lo + hi) / 2 : Number.NaN
}

/** The curve inside a fine cell that the edge of F's domain runs through: the cell is cut back to that edge. */
function segmentAtEdge({ F, at, node }: Grid, i: number, j: number): number[] {
  const real = [at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1)].filter(
    (value) => !Number.isNaN(value),
  )
  if (real.length === 0 || real.length === 4) return []
  const corners = [node(i, j), node(i + 1, j), node(i + 1, j + 1), node(i, j + 1)]
  const outline = corners.flatMap((corner, k) => {
    const next = corners[(k + 1) % 4]!
    if (Number.isNaN(corner[2])) return Number.isNaN(next[2]) ? [] : [lastInDomain(F, next, corner)]
    return Number.isNaN(next[2]) ? [corner, lastInDomain(F, corner, next)] : [corner]
  })
  const ends = outline.flatMap((corner, k) => {
    const next = outline[(k + 1) % outline.length]!
    if (corner[2] > 0 === next[2] > 0) return []
    // In the order that the neighbouring cell takes, to find the very same point.
    const [a, b] = corner[0] + corner[1] < next[0] + next[1] ? [corner, next] : [next, corner]
    const part = findCrossing(F, a, b)
    return Number.isNaN(part) ? [] : part < 0.5 ? between(a, b, part) : between(b, a, 1 - part)
  })
  return ends.length === 4 ? ends : []
}

function lastInDomain(F: PlaneFunction, inside: Node, outside: Node): Node {
  for (let round = 0; round < 16; round++) {
    const [x, y] = between(inside, outside, 0.5)
    const middle: Node = [x, y, F(x, y)]
    if (Number.isFinite(middle[2])) inside = middle
    else outside = middle
  }
  return inside
}

/** The point beside a node at which F reaches 0 although it has one sign all around. */
function findTouch({ F, xs, ys, at }: Grid, i: number, j: number): Node | null {
  const here = at(i, j)
  const alongX = dips(at(i - 1, j), here, at(i + 1, j))
  const alongY = dips(at(i, j - 1), here, at(i, j + 1))
  if (!alongX && !alongY) return null
  const rim = alongX ? at(i - 1, j) + at(i + 1, j) : at(i, j - 1) + at(i, j + 1)
  const isCrossed = [-1, 0, 1].some((di) => [-1, 0, 1].some((dj) => at(i + di, j + dj) * rim < 0))
  if (isCrossed) return null
  let [x, y] = [xs[i]!, ys[j]!]
  const depth = (u: number, v: number) => F(u, v) / rim
  for (let round = 0; round < (alongX && alongY ? 3 : 1) && depth(x, y) > TOUCHING; round++) {
    if (alongX) x = findMinimum((u) => depth(u, y), xs[i - 1]!, xs[i + 1]!, 30)
    if (alongY) y = findMinimum((v) => depth(x, v), ys[j - 1]!, ys[j + 1]!, 30)
  }
  // A double root is found to 10⁻¹² of the rim and a corner to 10⁻⁶; a curve that only comes near stays level there.
  const least = depth(x, y)
  const aside = depth(
    x + (alongX ? (xs[1]! - xs[0]!) * 1e-5 : 0),
    y + (alongX ? 0 : (ys[1]! - ys[0]!) * 1e-5),
  )
  return least <= TOUCHING || (least < 1e-5 && aside > 2 * least) ? [x, y, 0] : null
}

const TOUCHING = 1e-14

/** Touches at neighbouring nodes are one line; one that stands alone is a dot. */
function joinTouches(touches: Map<number, Node>, columns: number): Polyline[] {
  const segments: number[] = []
  const dots: Polyline[] = []
  const steps = [1, columns, columns + 1, columns - 1]
  for (const [k, [x, y]] of touches) {
    const next = steps.map((step) => touches.get(k + step)).filter((touch) => touch !== undefined)
    for (const [toX, toY] of next) segments.push(x, y, toX, toY)
    if (next.every(([toX, toY]) => toX === x && toY === y) && !steps.some((step) => touches.has(k - step))) {
      dots.push([x, y])
    }
  }
  return [...joinSegments(segments), ...dots]
}
