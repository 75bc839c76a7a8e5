import { type Box, isInside, type PlaneFunction, type Point, widenBox } from './tracers.ts'

export interface Equilibria {
  /** The isolated ones, by x and then by y. */
  points: Point[]
  /** Some of those that have others as close as one likes, the nearest to the middle of the window first. */
  onCurves: Point[]
}

/** Where f and g vanish inside the window, by Newton's method from a grid of starts. For `runInSlices`. */
export function* findEquilibria(f: PlaneFunction, g: PlaneFunction, box: Box): Generator<void, Equilibria> {
  const [x0, x1, y0, y1] = box
  const span: Point = [x1 - x0, y1 - y0]
  const centre: Point = [(x0 + x1) / 2, (y0 + y1) / 2]
  const apart = (a: Point, b: Point) => Math.hypot((a[0] - b[0]) / span[0], (a[1] - b[1]) / span[1])
  const solve = (start: Point, leastDamping = 0) => newton([f, g], start, span, leastDamping)

  /** Beside an isolated one, Newton's method comes back to it. On a curve of them, a damped one ends near its start. */
  const hasNeighbours = (point: Point) =>
    [
      [0.8, 0.6],
      [-0.6, 0.8],
      [-0.8, -0.6],
      [0.6, -0.8],
    ].some(([dx, dy]) =>
      // So far from each other that no single neighbour counts for both.
      [1e-3, 8e-3].every((reach) => {
        const other = solve([point[0] + reach * dx! * span[0], point[1] + reach * dy! * span[1]], 1)
        if (!other || Math.abs(Math.log(apart(point, other) / reach)) > 1) return false
        // Beside a multiple zero, the damped one stalls where both sides are almost 0.
        return apart(point, solve(other) ?? other) > reach / 3
      }),
    )

  // The odd offsets keep the starts off lines of symmetry.
  const along = (from: number, size: number, offset: number) =>
    Array.from({ length: GRID + 1 }, (_, i) => from + (size * (i + offset)) / (GRID + 2 * offset))
  const starts = along(x0, span[0], 0.37).flatMap((x) => along(y0, span[1], 0.41).map((y): Point => [x, y]))
  const found: Equilibria = { points: [], onCurves: [] }
  for (const start of [centre, ...starts]) {
    yield
    const point = solve(start)
    if (!point || !isInside(...point, widenBox(box, 1e-6))) continue
    if ([...found.points, ...found.onCurves].some((known) => apart(known, point) < 5e-5)) continue
    found[hasNeighbours(point) ? 'onCurves' : 'points'].push(point)
  }
  found.points.sort((a, b) => (Math.abs(a[0] - b[0]) > 1e-9 * span[0] ? a[0] - b[0] : a[1] - b[1]))
  found.onCurves.sort((a, b) => apart(a, centre) - apart(b, centre))
  return found
}

/** The isolated one that is nearest to the window. So many may lie far away that the near ones would not be found among them. */
export function* findBeyond(
  f: PlaneFunction,
  g: PlaneFunction,
  box: Box,
): Generator<void, Point | undefined> {
  const [x0, x1, y0, y1] = box
  const distance = ([x, y]: Point) =>
    Math.hypot((x - (x0 + x1) / 2) / (x1 - x0), (y - (y0 + y1) / 2) / (y1 - y0))
  for (const reach of [1, 12]) {
    const { points } = yield* findEquilibria(f, g, widenBox(box, reach))
    const outside = points.filter((point) => !isInside(...point, widenBox(box, 1e-6)))
    if (outside.length) return outside.sort((one, other) => distance(one) - distance(other))[0]
  }
  return undefined
}

const GRID = 14

/** Lengths are parts of the window's span, and each equation is divided by its gradient: no size is absolute. */
function newton(
  sides: PlaneFunction[],
  [x, y]: Point,
  [width, height]: Point,
  leastDamping: number,
): Point | null {
  let moved = 1
  for (let round = 0; round < 150 && moved > 1e-14; round++) {
    // Near a multiple zero, differences must be finer than the distance that is left.
    const h = Math.max(1e-13, Math.min(1e-6, moved / 10))
    const [dx, dy] = [Math.max(h * width, 1e-11 * Math.abs(x)), Math.max(h * height, 1e-11 * Math.abs(y))]
    const [[a, b, u], [c, d, v]] = sides.map((side) => {
      const across = ((side(x + dx, y) - side(x - dx, y)) * width) / (2 * dx)
      const up = ((side(x, y + dy) - side(x, y - dy)) * height) / (2 * dy)
      const size = Math.hypot(across, up) || Infinity
      return [across / size, up / size, side(x, y) / size]
    }) as [Row, Row]
    const det = a * d - b * c
    // Levenberg-Marquardt: Newton's step and, with parallel gradients, the shortest way to where both sides are least.
    // Near a multiple zero det is small, but u² + v² is far smaller than det²: the step stays Newton's.
    const damping = Math.max(leastDamping, u * u + v * v)
    const divisor = det * det + damping * (a * a + b * b + c * c + d * d + damping)
    const step = [
      (det * (u * d - b * v) + damping * (a * u + c * v)) / divisor,
      (det * (a * v - u * c) + damping * (b * u + d * v)) / divisor,
    ]
    moved = Math.hypot(...step)
    if (!(moved < 1e3)) break // Also 0 / 0, where nothing is left to solve.
    x -= step[0]! * width
    y -= step[1]! * height
  }
  const point = rounded(sides, [x, y], Math.min(width, height))
  return sides.every((side) => vanishes(side, point, width, height)) ? point : null
}

type Row = [across: number, up: number, value: number]

/** Small against what the function is worth close by: the far tail of e^(−x²) is no zero. */
function vanishes(side: PlaneFunction, [x, y]: Point, width: number, height: number): boolean {
  const [dx, dy] = [1e-3 * width, 1e-3 * height]
  const around = [side(x + dx, y), side(x - dx, y), side(x, y + dy), side(x, y - dy)].filter(Number.isFinite)
  return Math.abs(side(x, y)) <= 1e-7 * Math.max(0, ...around.map(Math.abs))
}

/** Each coordinate with the fewest digits that solve the equations no worse. */
function rounded(sides: PlaneFunction[], point: Point, span: number): Point {
  for (let digits = 4; digits <= 12; digits += 4) {
    const scale = 10 ** (digits - Math.floor(Math.log10(span)))
    const [x, y] = point.map((value) => Math.round(value * scale) / scale + 0) as Point
    const candidates: Point[] = [
      [x, y],
      [x, point[1]],
      [point[0], y],
    ]
    const isNoWorse = (other: Point) =>
      sides.every((side) => Math.abs(side(...other)) <= Math.abs(side(...point)))
    point = candidates.find(isNoWorse) ?? point
  }
  return point.map((value) => (Math.abs(value) < 1e-13 * span ? 0 : value)) as Point
}
