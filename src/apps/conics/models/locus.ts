import { type ConicShape, placeOn } from '../../../domain/geometry/conic-shape.ts'
import { classifyConic, type GeneralConic } from '../../../domain/geometry/conics.ts'
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import type { ConicsState } from '../state.ts'
import { conicFromFocusDirectrix } from '../toolkit/constructors.ts'
import { segment } from './constructions.ts'

type Section = ConicsState['locus']

/** A conic as the path of a point whose distances to two things keep a relation. */
export interface Locus {
  /** Two foci, or one and a directrix. */
  foci: Point[]
  directrix?: LineABC
  /** Null when the definition gives no curve. */
  shape: ConicShape | null
  /** P after the fraction `t` of a lap; null while it is at infinity. */
  pointAt(t: number): Point | null
  /** After which fractions of a lap P jumps from one end of the curve to another; none for a closed curve. */
  jumps: number[]
}

export function createLocus(section: Section): Locus {
  const { mode, F, D, e, p } = section
  if (mode === 'parab') {
    // From the vertex to the focus. D is the point of the directrix that is nearest to it.
    const [x, y] = [(F[0] - D[0]) / 2, (F[1] - D[1]) / 2]
    const [A, B] = x || y ? [x, y] : [0, 1]
    return withDirectrix(F, { A, B, C: -(A * D[0] + B * D[1]) }, 1, (t) => {
      const s = (2 * t - 1) * 3
      return [D[0] + x + 2 * y * s + x * s * s, D[1] + y - 2 * x * s + y * s * s]
    })
  }
  if (mode === 'ecc') {
    return withDirectrix([0, 0], { A: 1, B: 0, C: p }, e, (t) => {
      const [cos, sin] = [Math.cos(2 * Math.PI * t), Math.sin(2 * Math.PI * t)]
      const r = (e * p) / (1 - e * cos)
      // Behind its far end, where r is negative, P is on the other branch of a hyperbola.
      return e >= 1 && Math.abs(r) >= 20 * p ? null : [r * cos, r * sin]
    })
  }
  return withFoci(section)
}

function withDirectrix(focus: Point, directrix: LineABC, e: number, pointAt: Locus['pointAt']): Locus {
  const isApart = directrix.A * focus[0] + directrix.B * focus[1] + directrix.C !== 0
  const shape = isApart ? shapeOf(conicFromFocusDirectrix(focus, directrix, e)) : null
  const end = Math.acos(1 / Math.max(1, e)) / (2 * Math.PI)
  const jumps = e < 1 ? [] : [end, 1 - end]
  return { foci: [focus], directrix, shape, pointAt, jumps }
}

function withFoci({ mode, F1, F2, a: string, ha }: Section): Locus {
  const { h, k, length, theta } = segment(F1, F2)
  const c = length / 2
  const isEllipse = mode === 'garden'
  const a = isEllipse ? Math.max(string, c + 1e-6) : Math.max(0, Math.min(ha, c - 1e-6))
  const b = Math.sqrt(Math.abs(a * a - c * c))
  const shape: ConicShape = {
    kind: isEllipse ? 'ellipse' : 'hyperbola',
    origin: [h, k],
    axis: [Math.cos(theta), Math.sin(theta)],
    a,
    b,
  }
  function pointAt(t: number): Point {
    if (isEllipse) return placeOn(shape, a * Math.cos(2 * Math.PI * t), b * Math.sin(2 * Math.PI * t))
    const u = (((4 * t) % 2) - 1) * 2.2
    return placeOn(shape, (t < 0.5 ? a : -a) * Math.cosh(u), b * Math.sinh(u))
  }
  const exists = isEllipse ? string > c : ha < c
  return { foci: [F1, F2], shape: exists ? shape : null, pointAt, jumps: isEllipse ? [] : [0, 0.5] }
}

function shapeOf(q: GeneralConic): ConicShape | null {
  const analysis = classifyConic(q)
  return (analysis.ok && analysis.shape) || null
}

/** Where P has been lately, in strokes that end where it jumps. */
export function createTrail() {
  let marks: { point: Point; stroke: number }[] = []
  let stroke = 0
  return {
    clear() {
      marks = []
    },
    /** P has gone from one phase to a later one, which may lie in another lap. */
    extend({ pointAt, jumps }: Locus, from: number, to: number) {
      const point = pointAt(to % 1)
      if (!point || jumps.some((jump) => Math.floor(from - jump) !== Math.floor(to - jump))) stroke++
      if (point) marks.push({ point, stroke })
      if (marks.length > 1200) marks.shift()
    },
    strokes(): Point[][] {
      const strokes: Point[][] = []
      for (const [i, mark] of marks.entries()) {
        if (mark.stroke !== marks[i - 1]?.stroke) strokes.push([])
        strokes.at(-1)!.push(mark.point)
      }
      return strokes
    },
  }
}
