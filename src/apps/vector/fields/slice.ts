import { readAnswer } from '../../../engines/numeric/formula.ts'

/** At a point of the plane: the horizontal and vertical components, and the magnitude of the whole vector. */
export type PlaneField = (a: number, b: number) => [across: number, up: number, magnitude: number]

export interface SliceField {
  vec: PlaneField
  scalar?: (a: number, b: number) => number
}

export interface Bounds {
  xmin: number
  xmax: number
  ymin: number
  ymax: number
}

export interface Streamline {
  pts: [number, number][]
  mags: number[]
}

/** Which of x, y, z runs across each plane, which up, and which is fixed. */
export const PLANE_AXES = { xy: [0, 1, 2], xz: [0, 2, 1], yz: [1, 2, 0] } as const

/** Compiles the engine's Cartesian texts once, and gives their slices. Throws when one cannot be read. */
export function slicePlaneField({ F, f }: { F: string[]; f?: string }) {
  function compile(text: string) {
    const formula = readAnswer(text, ['x', 'y', 'z'])
    if (!formula.ok) throw new Error(formula.error)
    return formula.fn
  }
  const [components, scalar] = [F.map(compile), f ? compile(f) : undefined]
  return (plane: keyof typeof PLANE_AXES, c: number): SliceField => {
    const [across, up] = PLANE_AXES[plane]
    function at(a: number, b: number) {
      const point = [c, c, c]
      point[across] = a
      point[up] = b
      return point
    }
    return {
      vec(a, b) {
        const point = at(a, b)
        const vector = components.map((component) => component(...point))
        return [vector[across]!, vector[up]!, Math.hypot(...vector)]
      },
      scalar: scalar && ((a, b) => scalar(...at(a, b))),
    }
  }
}

/** Whether a vector has a part in the plane that is more than the rounding of the rest. */
export const hasDirection = ([across, up, magnitude]: ReturnType<PlaneField>) =>
  Number.isFinite(magnitude) && Math.hypot(across, up) > 1e-12 * magnitude

/** Evenly spaced lines, one at a time: each ends where it enters a cell, `sep` wide, that an earlier one has crossed. */
export function* traceStreamlines(
  field: PlaneField,
  { xmin, xmax, ymin, ymax }: Bounds,
  sep: number,
): Generator<Streamline> {
  const step = sep / 5
  const [columns, rows] = [Math.ceil((xmax - xmin) / sep), Math.ceil((ymax - ymin) / sep)]
  const taken = new Set<number>()
  const cellOf = (x: number, y: number) =>
    Math.floor((y - ymin) / sep) * columns + Math.floor((x - xmin) / sep)
  const isFree = (x: number, y: number) =>
    x >= xmin && x < xmax && y >= ymin && y < ymax && !taken.has(cellOf(x, y))

  function heading(x: number, y: number, sign: number) {
    const vector = field(x, y)
    const scale = (sign * step) / Math.hypot(vector[0], vector[1])
    return hasDirection(vector)
      ? { dx: vector[0] * scale, dy: vector[1] * scale, magnitude: vector[2] }
      : null
  }

  function follow(seed: [number, number], sign: number) {
    const line = { pts: [] as Streamline['pts'], mags: [] as number[], isClosed: false }
    let [x, y] = seed
    let last = heading(x, y, sign)!
    // The direction reverses across a source or a sink.
    const goesOn = ({ dx, dy }: typeof last) => dx * last.dx + dy * last.dy > 0
    while (line.pts.length < MOST_STEPS && !line.isClosed) {
      const first = heading(x, y, sign)
      const middle = first && goesOn(first) && heading(x + first.dx / 2, y + first.dy / 2, sign)
      if (!middle || !goesOn(middle) || !isFree(x + middle.dx, y + middle.dy)) break
      x += middle.dx
      y += middle.dy
      last = middle
      line.pts.push([x, y])
      line.mags.push(middle.magnitude)
      line.isClosed = line.pts.length > 4 && Math.hypot(x - seed[0], y - seed[1]) < 0.6 * step
    }
    return line
  }

  for (let cell = 0; cell < columns * rows; cell++) {
    const seed: [number, number] = [
      xmin + ((cell % columns) + 0.5) * sep,
      ymin + (Math.floor(cell / columns) + 0.5) * sep,
    ]
    const start = isFree(...seed) && heading(...seed, 1)
    if (!start) continue
    const ahead = follow(seed, 1)
    const behind = ahead.isClosed ? { pts: [], mags: [] } : follow(seed, -1)
    const pts = [...behind.pts.reverse(), seed, ...ahead.pts]
    if (pts.length < 4) continue
    for (const point of pts) taken.add(cellOf(...point))
    yield { pts, mags: [...behind.mags.reverse(), start.magnitude, ...ahead.mags] }
  }
}

const MOST_STEPS = 300

/** From a value to its place in [0, 1], by its rank among the given ones: a pole then takes no more colours than its area. */
export function rankScale(values: number[]): (value: number) => number {
  const sorted = Float64Array.from(values.filter(Number.isFinite)).sort()
  const marks = Array.from(
    { length: 32 },
    (_, i) => sorted[Math.floor(((i + 0.5) / 32) * sorted.length)] ?? 0,
  )
  const [least, most] = [marks[0]!, marks.at(-1)!]
  if (most - least <= 1e-9 * Math.abs(most)) return () => 0.5
  return (value) => {
    const above = marks.findIndex((mark) => mark > value)
    if (above <= 0) return above ? 1 : 0
    return (above - (marks[above]! - value) / (marks[above]! - marks[above - 1]!)) / (marks.length - 1)
  }
}
