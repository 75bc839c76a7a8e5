/** Conics from what defines them. Each throws a Spanish sentence when that defines none. */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { conicOf, normalizeConic } from '../../../domain/geometry/conic-coefficients.ts'
import { type ConicAnalysis, classifyConic, type GeneralConic } from '../../../domain/geometry/conics.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { ExactFraction, fractionOne, fractionZero } from '../../../engines/exact/fraction.ts'

export type ConicType = 'circle' | 'ellipse' | 'hyperbola' | 'parabola'

export interface ConicElements {
  type: ConicType
  /** The centre, or a parabola's vertex. */
  h: number
  k: number
  /** The direction of the axis of `a`, or the one in which a parabola opens; in radians. */
  theta?: number
  /** Of a circle, the radius. */
  a?: number
  b?: number
  /** From a parabola's vertex to its focus. */
  p?: number
}

export function conicFromElements({
  type,
  h,
  k,
  theta = 0,
  a = 1,
  b = 1,
  p = 1,
}: ConicElements): GeneralConic {
  const [c = 1, s = 0] = [Math.cos(theta), Math.sin(theta)].map((value) =>
    Math.abs(value) < 1e-15 ? 0 : value,
  )
  // In its own axes it is u·X² + v·Y² + w·X + f = 0.
  const [u, v, w, f] = (
    {
      circle: [1, 1, 0, -a * a],
      ellipse: [1 / (a * a), 1 / (b * b), 0, -1],
      hyperbola: [1 / (a * a), -1 / (b * b), 0, -1],
      parabola: [0, 1, -4 * p, 0],
    } as const
  )[type]
  const [A, B, C] = [netSum(u * c * c, v * s * s), 2 * c * s * netSum(u, -v), netSum(u * s * s, v * c * c)]
  return normalizeConic({
    A,
    B,
    C,
    D: netSum(-2 * A * h, -B * k, w * c),
    E: netSum(-2 * C * k, -B * h, w * s),
    F: netSum(A * h * h, B * h * k, C * k * k, -w * c * h, -w * s * k, f),
  })
}

/** Classifies what one of these gives; what it throws is the refusal. */
export function classifyBuilt(build: () => GeneralConic): ConicAnalysis {
  try {
    return classifyConic(build())
  } catch (error) {
    return { ok: false, error: (error as Error).message }
  }
}

/** Solved in fractions, so that three points in a line give a true pair of lines. */
export function conicThrough5Points(points: readonly Point[]): GeneralConic {
  if (points.length !== 5) throw new Error('Hacen falta exactamente 5 puntos.')
  const rows = points.map((point) => {
    const [x, y] = [ExactFraction.from(point[0]), ExactFraction.from(point[1])]
    return [x.mul(x), x.mul(y), y.mul(y), x, y, fractionOne]
  })
  const solution = nullVector(rows)
  if (!solution) throw new Error('Los puntos no determinan una única cónica (4 alineados o repetidos).')
  const lead = solution.slice(0, 3).reduce((best, value) => (value.abs().cmp(best.abs()) > 0 ? value : best))
  return normalizeConic(conicOf(solution.map((value) => value.div(lead).toNumber())))
}

export function circleThrough3Points(P1: Point, P2: Point, P3: Point): GeneralConic {
  const q = throughThree([P1, P2, P3], (x, y) => x.mul(x).add(y.mul(y)))
  if (!q) throw new Error('Los tres puntos están alineados: no hay circunferencia.')
  return normalizeConic({ ...q, C: 1 })
}

/** The one with an upright axis. */
export function parabolaThrough3Points(P1: Point, P2: Point, P3: Point): GeneralConic {
  if (new Set([P1[0], P2[0], P3[0]]).size < 3) throw new Error('Las tres x deben ser distintas.')
  const q = throughThree([P1, P2, P3], (x) => x.mul(x))
  if (!q) throw new Error('Los tres puntos están alineados: no hay parábola.')
  return normalizeConic(q)
}

export function conicFromFocusDirectrix([x, y]: Point, { A, B, C }: LineABC, e: number): GeneralConic {
  const square = A * A + B * B
  if (!square) throw new Error('La directriz no es una recta.')
  if (!netSum(A * x, B * y, C)) throw new Error('El foco no puede estar sobre la directriz.')
  const [ratio, rest] = [(e * e) / square, netSum(1, -e * e)]
  return normalizeConic({
    A: netSum(B * B, rest * A * A) / square,
    B: -2 * ratio * A * B,
    C: netSum(A * A, rest * B * B) / square,
    D: -2 * netSum(x, ratio * A * C),
    E: -2 * netSum(y, ratio * B * C),
    F: netSum(x * x, y * y, -ratio * C * C),
  })
}

export function lineThroughPoints([x1, y1]: Point, [x2, y2]: Point): LineABC {
  return { A: y2 - y1, B: x1 - x2, C: netSum(x2 * y1, -x1 * y2) }
}

/** Two points of a line, some units to each side of another point. */
export function pointsOnLine({ A, B, C }: LineABC, [x, y]: Point): [number, number][] {
  const isFlat = Math.abs(B) >= Math.abs(A)
  return [-3, 3].map((step) => {
    const at = Math.round(isFlat ? x : y) + step
    return isFlat ? [at, -netSum(C, A * at) / B + 0] : [-netSum(C, B * at) / A + 0, at]
  })
}

/** The curve square(x, y) + D·x + E·y + F = 0 through the points, with A = 1; null when they are in a line. */
function throughThree(
  points: [Point, Point, Point],
  square: (x: ExactFraction, y: ExactFraction) => ExactFraction,
) {
  const { A, B, C } = lineThroughPoints(points[0], points[1])
  if (!netSum(A * points[2][0], B * points[2][1], C)) return null
  const rows = points.map((point) => {
    const [x, y] = [ExactFraction.from(point[0]), ExactFraction.from(point[1])]
    return [square(x, y), x, y, fractionOne]
  })
  const [lead, ...rest] = nullVector(rows) ?? []
  if (!lead || lead.isZero()) return null
  return conicOf([1, 0, 0, ...rest.map((value) => value.div(lead).toNumber())])
}

/** A solution of n homogeneous equations in n + 1 unknowns; null when it is not the only one up to a factor. */
function nullVector(equations: ExactFraction[][]): ExactFraction[] | null {
  let rows = equations
  const pivotRows = Array.from({ length: rows.length + 1 }, () => -1)
  for (const column of pivotRows.keys()) {
    const at = rows.findIndex((row, i) => !pivotRows.includes(i) && !row[column]!.isZero())
    if (at < 0) continue
    const pivot = rows[at]!.map((value) => value.div(rows[at]![column]!))
    rows = rows.map((row, i) =>
      i === at ? pivot : row.map((value, j) => value.sub(pivot[j]!.mul(row[column]!))),
    )
    pivotRows[column] = at
  }
  const free = pivotRows.indexOf(-1)
  if (free !== pivotRows.lastIndexOf(-1)) return null
  return pivotRows.map((at) => (at < 0 ? fractionOne : fractionZero.sub(rows[at]![free]!)))
}
