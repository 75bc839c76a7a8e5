/*
 * Draws operations as animations: a table gives for each operation id a function that puts strokes
 * on a sketch, each with the phase of the run from 0 to 1 in which it grows. Operands may be
 * applied at different places, so dashed copies bring them to a common point where a construction
 * needs one. Multiples, projections and end points are read from the result instead of being
 * worked out again. Strokes are appended in call order, while filled parallelograms go beneath
 * what is already there.
 */
import { dot } from '../../../domain/geometry/space.ts'
import { vectorValueText } from '../algebra/components.ts'
import { resultText } from '../algebra/latex.ts'
import type { OperationResult } from '../operations/result.ts'
import type { OperationId } from '../operations/table.ts'
import type { Ink, Look } from './primitives.ts'
import type { Phase, Sketch } from './sketch.ts'
import { add, arcPoints, BASIS, length, lerp, type Point, padTo3, scale, sub, unit } from './space.ts'

export interface DrawnVector {
  tail: Point
  /**
   * Components, not the tip: the tip is `tail` plus `v`.
   */
  v: Point
  col: number
  label: string
}

interface Given {
  /** The operands, in the order of the operation. */
  vectors: DrawnVector[]
  result: OperationResult
  /** The colour of the result. */
  ink: Ink
  dim: 2 | 3
}

/** How each operation is drawn, starting from the tail of its first operand. */
export const CONSTRUCTIONS: Record<OperationId, (sketch: Sketch, given: Given) => void> = {
  sum(sketch, { vectors, ink }) {
    const [u, v] = vectors as Pair
    const end = add(tipOf(u), v.v)
    // With u = (3, 2) and v = (1, −4) at the origin, the copy of v ends up from (3, 2) to (4, −2),
    // where the answer will point. The later copy of u reaches the same corner from the tip of v.
    sketch.slide(FIRST, [v.tail, tipOf(v)], [tipOf(u), end], copyOf(v))
    sketch.arrow(SECOND, u.tail, end, answer(ink, `${u.label} + ${v.label}`))
    sketch.slide(THIRD, [u.tail, tipOf(u)], [add(u.tail, v.v), end], copyOf(u))
    sketch.parallelogram(THIRD, u.tail, u.v, v.v, { col: ink, alpha: 0.08 })
    bringOver(sketch, v, u.tail)
  },

  diff(sketch, { vectors, ink }) {
    const [u, v] = vectors as Pair
    const [tip, other] = [tipOf(u), add(u.tail, v.v)]
    const end = sub(tip, v.v)
    bringOver(sketch, v, u.tail)
    // The copy of v turns round on its way: its tail goes to the tip of u and its head to u − v,
    // hence the minus in its label. For u = (3, 2) and v = (1, −4) that head is at (2, 6).
    sketch.slide(FIRST, [v.tail, tipOf(v)], [tip, end], { ...copyOf(v), label: `−${v.label}` })
    sketch.arrow(SECOND, u.tail, end, answer(ink, `${u.label} − ${v.label}`))
    // The same difference once more, now from the tip of v to the tip of u.
    sketch.slide(THIRD, [u.tail, end], [other, tip], { col: ink, dash: DASH })
  },

  scale(sketch, { vectors: [u], result, ink }) {
    const multiple = multipleOf(u!, result, 0)
    guide(sketch, u!.tail, u!.v, Math.max(length(u!.v), length(multiple.v)))
    sketch.slide(WHOLE, [u!.tail, tipOf(u!)], [u!.tail, tipOf(multiple)], {
      ...answer(ink, multiple.label),
      alpha: 0.8,
    })
  },

  lincomb(sketch, { vectors, result, ink }) {
    const { tail } = vectors[0]!
    const [p, q] = vectors.map((operand, i) => {
      const multiple = { ...multipleOf(operand, result, i), tail }
      // A multiple by 1 goes unnamed, as its copy would only repeat the operand.
      const look = {
        ...copyOf(operand),
        label: multiple.label === `1·${operand.label}` ? '' : multiple.label,
      }
      sketch.slide(FIRST, [operand.tail, tipOf(operand)], [tail, tipOf(multiple)], look)
      return multiple
    }) as Pair
    sketch.parallelogram(SECOND, tail, p.v, q.v, { col: ink, alpha: 0.1 })
    sketch.arrow(THIRD, tail, add(tipOf(p), q.v), answer(ink, 'αu + βv'))
  },

  norm(sketch, { vectors: [u], result, ink }) {
    legs(sketch, u!.tail, u!.v, ink)
    sketch.text(THIRD, tipOf(u!), { col: ink, label: `|${u!.label}| ${resultText(result.value!)}` })
  },

  unit(sketch, { vectors: [u], ink, dim }) {
    const { tail, v } = u!
    // The plane needs one unit circle, from x towards y. Space gets three, and the remainder by 3
    // closes the cycle with z towards x.
    for (const [i, axis] of BASIS.slice(0, dim === 2 ? 1 : 3).entries()) {
      sketch.line(FIRST, arcPoints(tail, axis, BASIS[(i + 1) % 3]!, 1, 2 * Math.PI), { col: 'muted', w: 1 })
    }
    // Lines do not count for the fit, so two opposite corners keep the circle in view.
    sketch.show(add(tail, [1, 1, 0]), add(tail, [-1, -1, 0]))
    sketch.slide([0.3, 1], [tail, tipOf(u!)], [tail, add(tail, unit(v))], answer(ink, 'û'))
  },

  angle(sketch, { vectors, result, ink }) {
    const [u, v] = vectors as Pair
    bringOver(sketch, v, u.tail)
    sketch.angle([0.2, 1], u.tail, u.v, v.v, arcRadius(u.v, v.v), {
      col: ink,
      label: result.extra!.angles![0],
    })
  },

  dot(sketch, given) {
    const [u, v] = given.vectors as Pair
    const label = `${u.label}·${v.label} ${resultText(given.result.value!)}`
    // `project` runs while the arguments are evaluated, so its strokes come before this line.
    // Without a projection it returns the tip of u, and the line has no length.
    sketch.line(SECOND, [tipOf(u), project(sketch, given, '')], AUXILIARY)
    sketch.text(THIRD, tipOf(u), { col: given.ink, label })
  },

  proj(sketch, given) {
    const u = given.vectors[0]!
    const foot = project(sketch, given, 'proj')
    sketch.arrow(SECOND, foot, tipOf(u), { col: given.ink, dash: DASH, w: 2, label: `${u.label}⊥` })
  },

  cross(sketch, { vectors, result, ink, dim }) {
    const [u, v] = vectors as Pair
    const { area, r } = result.extra!
    bringOver(sketch, v, u.tail)
    sketch.parallelogram([0, 0.5], u.tail, u.v, v.v, { col: ink, alpha: 0.2 })
    sketch.angle(SECOND, u.tail, u.v, v.v, 0.7 * arcRadius(u.v, v.v), { col: ink, w: 1.5 })
    const normal = padTo3(r!)
    const name = `${u.label} × ${v.label}`
    // In the plane a normal along z would be seen end on, as a mere point, so no arrow is drawn.
    // The label tells its sense instead: (3, 2) × (1, −4) has z = −14 and gets ⊗, away from the
    // viewer.
    if (dim === 3 || normal[0] || normal[1])
      sketch.arrow([0.5, 1], u.tail, add(u.tail, normal), answer(ink, name))
    const sense = dim === 2 && normal[2] ? (normal[2] > 0 ? '⊙ ' : '⊗ ') : ''
    sketch.text(THIRD, add(u.tail, add(u.v, v.v), 0.5), { col: ink, label: `${sense}A ${resultText(area!)}` })
  },

  triple(sketch, { vectors, result, ink }) {
    const { tail } = vectors[0]!
    const edges = vectors.map(({ v }) => v)
    for (const [i, operand] of vectors.entries()) {
      // The other two edges span the face at the tail and the opposite one at this operand's tip,
      // so three operands give the six faces of the solid.
      const [p, q] = [edges[(i + 1) % 3]!, edges[(i + 2) % 3]!]
      bringOver(sketch, operand, tail)
      sketch.parallelogram([0, 0.5], tail, p, q, { col: ink, alpha: 0.09 })
      sketch.parallelogram([0.5, 1], add(tail, operand.v), p, q, { col: ink, alpha: 0.09 })
    }
    const far = edges.reduce((corner, edge) => add(corner, edge), tail)
    // The product can be negative but a volume cannot, so the minus sign is dropped.
    sketch.text(THIRD, far, { col: ink, label: `V = ${vectorValueText(result.value!).replace('−', '')}` })
  },

  relation(sketch, { vectors, ink }) {
    const [u, v] = vectors as Pair
    guide(sketch, v.tail, v.v, Math.max(length(u.v), length(v.v)))
    bringOver(sketch, u, v.tail)
    sketch.angle([0.4, 1], v.tail, u.v, v.v, arcRadius(u.v, v.v), { col: ink })
  },

  dep(sketch, { vectors, ink, dim }) {
    const { tail } = vectors[0]!
    for (const operand of vectors) bringOver(sketch, operand, tail)
    const reach = Math.max(...vectors.map(({ v }) => length(v)))
    // The number of axes found is the number of independent directions. Exactly two in space give
    // a square centred on the tail: for (1, 0, 0) and (0, 2, 0) at the origin the reach is 2, the
    // corner (−2, −2, 0) and the side 4. Otherwise each vector gets its own line.
    const [a, b, c] = orthonormalBasis(vectors.map(({ v }) => v))
    if (b && !c && dim === 3) {
      const corner = add(tail, add(a!, b), -reach)
      sketch.parallelogram([0.2, 1], corner, scale(a!, 2 * reach), scale(b, 2 * reach), {
        col: ink,
        alpha: 0.13,
      })
    } else for (const { v } of vectors) guide(sketch, tail, v, reach, [0.2, 1])
  },

  dircos(sketch, { vectors: [u], result, ink }) {
    const { tail, v } = u!
    for (const [i, label] of result.extra!.angles!.entries()) {
      const phase = [FIRST, SECOND, THIRD][i]!
      sketch.line(phase, [tail, add(tail, BASIS[i]!, 0.8 * length(v))], AUXILIARY)
      // Radii of 0.3, 0.45 and 0.6 of the length keep the three arcs apart.
      sketch.angle(phase, tail, BASIS[i]!, v, (0.3 + 0.15 * i) * length(v), { col: ink, label })
    }
  },

  ab(sketch, { result, ink }) {
    const [A, B] = endPoints(sketch, result, ink)
    sketch.arrow([0.5, 1], A, B, answer(ink, 'AB'))
  },

  dist(sketch, { result, ink }) {
    const [A, B] = endPoints(sketch, result, ink)
    sketch.line([0.5, 1], [A, B], { col: ink, w: 3 })
    sketch.text(THIRD, lerp(A, B, 0.6), { col: ink, label: `d ${resultText(result.value!)}` })
  },
}

/**
 * The casts to this type are unchecked: whoever calls a construction of two operands must pass
 * both.
 */
type Pair = [DrawnVector, DrawnVector]

const FIRST: Phase = [0, 0.35]
const SECOND: Phase = [0.35, 0.7]
/**
 * A text shows only when its phase is complete, so texts given this phase appear at the very end,
 * at t = 1.
 */
const THIRD: Phase = [0.7, 1]
const WHOLE: Phase = [0, 1]
const DASH = [6, 4]
const AUXILIARY: Look = { col: 'muted', w: 1, dash: [4, 4] }

const tipOf = ({ tail, v }: DrawnVector) => add(tail, v)
const answer = (col: Ink, label: string): Look => ({ col, label, w: 3.5 })
const copyOf = ({ col }: DrawnVector): Look => ({ col, dash: DASH, w: 2, alpha: 0.8 })
/**
 * Lengths 5 and 2 give 0.7. A zero vector gives 0.
 */
const arcRadius = (u: Point, v: Point) => 0.35 * Math.min(length(u), length(v))

function multipleOf(operand: DrawnVector, result: OperationResult, at: number): DrawnVector {
  const { k, c } = result.extra!.multiples![at]!
  return { ...operand, v: padTo3(c), label: `${k.toText()}·${operand.label}` }
}

/** A copy of a vector that is applied elsewhere comes to the point. */
function bringOver(sketch: Sketch, operand: DrawnVector, point: Point) {
  // A copy that is already in place would only cover its own original.
  if (!length(sub(operand.tail, point))) return
  sketch.slide([0, 0.25], [operand.tail, tipOf(operand)], [point, add(point, operand.v)], copyOf(operand))
}

/** The line of a direction, somewhat beyond `reach` to either side. */
function guide(sketch: Sketch, through: Point, direction: Point, reach: number, phase = FIRST) {
  // A reach of 10 draws 13 units to either side. A zero direction leaves both ends on the same
  // point.
  sketch.line(
    phase,
    [-1.3, 1.3].map((side) => add(through, unit(direction), side * reach)),
    AUXILIARY,
  )
}

/** The way along the axes from a point to the tip of a vector, and its diagonal on the floor. */
function legs(sketch: Sketch, from: Point, v: Point, col: Ink) {
  const [corner, floor] = [add(from, [v[0], 0, 0]), add(from, [v[0], v[1], 0])]
  const to = add(from, v)
  sketch.show(corner, floor)
  // For a vector without z the last leg has no length, since `floor` is then the tip itself; the
  // diagonal and its mark are left out below for the same reason.
  sketch.line([0, 0.5], [from, corner, floor, to], { col, w: 1.5, dash: DASH })
  const mark = (at: Point, p: Point, q: Point) =>
    sketch.angle(SECOND, at, sub(p, at), sub(q, at), 0.5 * arcRadius(sub(p, at), sub(q, at)), {
      col: 'muted',
      w: 1,
    })
  mark(corner, from, floor)
  if (!v[2]) return
  sketch.line(SECOND, [from, floor], AUXILIARY)
  mark(floor, from, to)
}

/** The shadow of u on the line of v. Gives its end. */
function project(sketch: Sketch, { vectors, result, ink }: Given, label: string): Point {
  const [u, v] = vectors as Pair
  const { proj } = result.extra!
  if (!proj) return tipOf(u)
  const foot = add(u.tail, padTo3(proj))
  // The mark at the foot needs two directions. For u = (3, 2) and v = (4, 0) they are (−3, 0) and
  // (0, 2). When the projection is zero the foot lies on the tail and gives no direction back to
  // it, so v stands in.
  const [along, normal] = [proj.every((x) => x.isZero()) ? v.v : sub(u.tail, foot), sub(tipOf(u), foot)]
  bringOver(sketch, v, u.tail)
  guide(sketch, u.tail, v.v, Math.max(length(u.v), length(v.v)))
  sketch.slide([0.3, 1], [u.tail, tipOf(u)], [u.tail, foot], answer(ink, label))
  sketch.angle(THIRD, foot, along, normal, arcRadius(along, normal), { col: 'muted', w: 1 })
  return foot
}

function endPoints(sketch: Sketch, result: OperationResult, col: Ink): [Point, Point] {
  const [A, r] = [padTo3(result.extra!.tail!), padTo3(result.extra!.r!)]
  legs(sketch, A, r, 'muted')
  // A dot appears as its phase begins, so B is there at 0.35, before its callers start the segment
  // at 0.5.
  sketch.dot(FIRST, A, { col, label: 'A' })
  sketch.dot(SECOND, add(A, r), { col, label: 'B' })
  return [A, add(A, r)]
}

function orthonormalBasis(vectors: Point[]): Point[] {
  const basis: Point[] = []
  for (const v of vectors) {
    // Gram–Schmidt: what the earlier axes already cover is taken away. Scaling to unit length
    // first makes the threshold below a matter of direction, not of size. Zero and dependent
    // vectors add no axis: (2, 0, 0), (4, 0, 0), (0, 3, 0) give two.
    const rest = basis.reduce((left, axis) => add(left, axis, -dot(left, axis)), unit(v))
    if (length(rest) > 1e-12) basis.push(unit(rest))
  }
  return basis
}
