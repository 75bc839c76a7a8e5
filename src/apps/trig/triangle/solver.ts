/** A triangle from three of its sides and angles, with the steps that a student would write. */

import { operandLatex as operand } from '../../../domain/geometry/coordinate-latex.ts'
import { distance, type Point } from '../../../domain/geometry/points.ts'
import { angleOpposite, formsTriangle } from '../../../domain/geometry/triangles.ts'
import type { Failure, StepRecord } from '../../../engines/engine.ts'
import { RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { angleLatex, equalTo, equalToAngle, numberLatex, numberText, withoutNoise } from '../numbers.ts'

/**
 * The order of both lists is a contract: equal positions mean opposite side and angle, and
 * `sideOpposite` and `othersOf` work by index.
 */
export const SIDES = ['a', 'b', 'c'] as const
export const ANGLES = ['A', 'B', 'C'] as const
type Side = (typeof SIDES)[number]
export type Vertex = (typeof ANGLES)[number]

/** Each side lies opposite the angle of its letter. Angles are in radians. */
export type TriangleRecord = Record<Side | Vertex, number>
export type Vertices = Record<Vertex, Point>

export interface SolvedTriangle {
  ok: true
  caseName: string
  /** Two in the ambiguous case, the one with the acute angle first. */
  solutions: TriangleRecord[]
  /** One list for each solution. */
  steps: StepRecord[][]
  /** With two sides and an opposite angle: how many triangles there are, in steps and in a sentence. */
  common?: StepRecord[]
  discussion?: string
  /** The angle that has two values. */
  ambiguousAngle?: Vertex
}

export type TriangleSolution = SolvedTriangle | (Failure & { common?: StepRecord[] })

/** Beyond this, and below its reciprocal, the products of the formulas leave the range of doubles. */
export const LONGEST_SIDE = 1e75

/**
 * The input is validated, handed to `solveCase`, and the result is checked for size. The cases
 * write into a copy, so the caller's record stays as it was.
 */
export function solveTriangle(input: Partial<TriangleRecord>): TriangleSolution {
  // Undefined, NaN and infinite values count as not given.
  const sides = SIDES.filter((name) => Number.isFinite(input[name]))
  const angles = ANGLES.filter((name) => Number.isFinite(input[name]))
  // The cases fill in what is not given.
  const t = { ...input } as TriangleRecord
  const count = sides.length + angles.length
  // Signs and ranges are tested before the count, so a bad value is reported even when there are
  // too few or too many data.
  if (sides.some((name) => t[name] <= 0)) return fail('Los lados deben ser positivos.')
  if (angles.some((name) => t[name] <= 0 || t[name] >= Math.PI))
    return fail('Cada ángulo debe estar entre 0° y 180°, que son π radianes.')
  if (count !== 3) return fail(`Da exactamente tres datos (hay ${count}).`)
  if (!sides.length) return fail('Con tres ángulos hay infinitos triángulos semejantes: da al menos un lado.')
  // The third angle has to be positive by more than rounding, or the law of sines would divide by
  // or multiply with a sine close to zero.
  if (angles.length === 2 && t[angles[0]!] + t[angles[1]!] >= Math.PI - EPSILON) {
    return fail('Los ángulos dados suman 180° o más: no hay triángulo.')
  }
  const solved = solveCase(t, sides, angles)
  // NaN fails both comparisons, so a result that broke down is refused together with the ones out
  // of range.
  const isHeld = (x: number) => x <= LONGEST_SIDE && x >= 1 / LONGEST_SIDE
  return solved.ok && !solved.solutions.flatMap(Object.values).every(isHeld)
    ? fail('El triángulo es demasiado grande o demasiado pequeño para calcularlo.')
    : solved
}

/** Null when the points are on one line, as far as their coordinates can tell. */
export function triangleFromVertices({ A, B, C }: Vertices): TriangleRecord | null {
  const [a, b, c] = [distance(B, C), distance(C, A), distance(A, B)]
  const longest = Math.max(a, b, c)
  const doubleArea = Math.abs(cross(A, B, C))
  // Coordinates far from the origin carry larger rounding errors: near 1e6 this allows about
  // 9e-10.
  const rounding = 4 * Number.EPSILON * Math.max(...[...A, ...B, ...C].map(Math.abs))
  // Twice the area is the longest side times its height, so this compares that height with the
  // error it may carry. Three equal points give 0 ≤ 0 and are refused as well.
  if (doubleArea <= longest * (EPSILON * longest + rounding)) return null
  // The cross and dot products share the factor of both side lengths, so `atan2` gives the angle
  // itself, obtuse ones included, and stays accurate where an arccosine would not. For (0, 0), (4,
  // 0) and (0, 3), the angle at B is atan2(12, 16) ≈ 36.87°.
  const angleAt = ([x, y]: Point, p: Point, q: Point) =>
    Math.atan2(doubleArea, (p[0] - x) * (q[0] - x) + (p[1] - y) * (q[1] - y))
  return { a, b, c, A: angleAt(A, B, C), B: angleAt(B, C, A), C: angleAt(C, A, B) }
}

/** (q − p) × (r − p) */
export const cross = (p: Point, q: Point, r: Point) =>
  (q[0] - p[0]) * (r[1] - p[1]) - (q[1] - p[1]) * (r[0] - p[0])

/**
 * The tolerance is absolute, in radians, and wider than `EPSILON`, so that an angle reached
 * through several roundings still counts as right.
 */
export const isRight = (angle: number) => Math.abs(angle - Math.PI / 2) <= 1e-9

/** An angle in radians, written in degrees. */
export const inDegrees = (angle: number) => angleLatex(angle * RAD_TO_DEG)
export const equalInDegrees = (angle: number) => equalToAngle(angle * RAD_TO_DEG)

export const sideOpposite = (vertex: Vertex) => SIDES[ANGLES.indexOf(vertex)]!

/** The other two vertices, in the order of the alphabet going round. */
export const othersOf = (vertex: Vertex) =>
  [1, 2].map((step) => ANGLES[(ANGLES.indexOf(vertex) + step) % 3]) as [Vertex, Vertex]

/** Closer than this, in proportion, two lengths or two angles are one. */
const EPSILON = 1e-12

const fail = (error: string): Failure => ({ ok: false, error })
const equalRatio = (x: number) => equalTo(withoutNoise(x, 1), 6)

/**
 * Relies on exactly three data with at least one side. With two sides, what matters is whether the
 * side facing the known angle is given: b, c and A enclose the angle, while a, b and A leave B to
 * be found by sines.
 */
function solveCase(t: TriangleRecord, sides: Side[], angles: Vertex[]): TriangleSolution {
  const isKnown = (vertex: Vertex) => sides.includes(sideOpposite(vertex))
  const [angle] = angles
  if (!angle) return fromThreeSides(t)
  if (sides.length === 1)
    return fromOneSide(t, ANGLES.find(isKnown)!, ANGLES.find((name) => !angles.includes(name))!)
  if (!isKnown(angle)) return fromIncludedAngle(t, angle)
  return fromOppositeAngle(t, angle, othersOf(angle).find(isKnown)!)
}

function single(caseName: string, t: TriangleRecord, steps: StepRecord[]): SolvedTriangle {
  return { ok: true, caseName, solutions: [t], steps: [[...steps, ...rightTriangleCheck(t)]] }
}

function fromThreeSides(t: TriangleRecord): TriangleSolution {
  const { a, b, c } = t
  const [short, middle, long] = [a, b, c].sort((x, y) => x - y) as [number, number, number]
  if (!formsTriangle(a, b, c)) {
    return fail(
      `No cumple la desigualdad triangular: el lado mayor (${numberText(long)}) debe ser menor que la suma de los otros dos (${numberText(short + middle)}).`,
    )
  }
  // The angles must be in the record before the steps are built, because the step writers read
  // finished values and solve nothing.
  Object.assign(t, { A: angleOpposite(a, b, c), B: angleOpposite(b, c, a), C: angleOpposite(c, a, b) })
  return single('Tres lados (LLL)', t, [
    {
      title: 'Desigualdad triangular',
      latex: `${numberLatex(long)} < ${numberLatex(short + middle)}\\ \\checkmark`,
      why: 'Cada lado debe ser menor que la suma de los otros dos.',
    },
    angleByCosines(t, 'A'),
    angleByCosines(t, 'B'),
    thirdAngle(t, 'C'),
  ])
}

/**
 * The side is the root of (y − z)² + 4yz·sin²(X/2), which equals the law of cosines. With y = 8, z
 * = 5 and X = 60° that is √(9 + 40) = 7.
 */
function fromIncludedAngle(t: TriangleRecord, X: Vertex): TriangleSolution {
  const [Y, Z] = othersOf(X)
  const [x, y, z] = [X, Y, Z].map(sideOpposite) as [Side, Side, Side]
  // The law of cosines, in a form that does not cancel when the angle is small.
  t[x] = Math.hypot(t[y] - t[z], 2 * Math.sqrt(t[y] * t[z]) * Math.sin(t[X] / 2))
  // Both angles come from the given data and not from the side just found. A negative second
  // argument makes the angle obtuse, which an arcsine could not tell. For 8, 5 and 60°, Y =
  // atan2(6.93, 1) ≈ 81.8° and Z ≈ 38.2°.
  t[Y] = Math.atan2(t[y] * Math.sin(t[X]), t[z] - t[y] * Math.cos(t[X]))
  t[Z] = Math.atan2(t[z] * Math.sin(t[X]), t[y] - t[z] * Math.cos(t[X]))
  // A second route to Y − Z, shown as a check: for 8, 5 and 60° it is 3/13·cot 30° ≈ 0.4, whose
  // doubled arctangent is about 43.6°, the same as 81.8° − 38.2°. It is negative when y < z.
  const tangent = withoutNoise((t[y] - t[z]) / (t[y] + t[z]), 1) / Math.tan(t[X] / 2)
  const [vy, vz] = [operand(t[y]), operand(t[z])]
  return single('Dos lados y el ángulo comprendido (LAL)', t, [
    {
      title: `Lado ${x} (ley de cosenos)`,
      latex: `${x}^2 = ${y}^2+${z}^2-2${y}${z}\\cos ${X} = ${vy}^2+${vz}^2-2\\cdot ${vy}\\cdot ${vz}\\cos ${inDegrees(t[X])} ${equalTo(t[x] ** 2)} \\Rightarrow ${x} ${equalTo(t[x])}`,
    },
    {
      title: 'Ley de tangentes (comprobación)',
      latex: `\\tan\\frac{${Y}-${Z}}{2} = \\frac{${y}-${z}}{${y}+${z}}\\cot\\frac{${X}}{2} ${equalRatio(tangent)} \\Rightarrow ${Y}-${Z} ${equalInDegrees(2 * Math.atan(tangent))}`,
      why: `Con ${Y} + ${Z} = 180° − ${X} se obtienen ambos ángulos sin arcsen.`,
    },
    angleByCosines(t, Y),
    thirdAngle(t, Z),
  ])
}

/** The angle X and the sides opposite X and Y are given. */
function fromOppositeAngle(given: TriangleRecord, X: Vertex, Y: Vertex): TriangleSolution {
  const Z = othersOf(X).find((vertex) => vertex !== Y)!
  const [x, y, z] = [X, Y, Z].map(sideOpposite) as [Side, Side, Side]
  const height = given[y] * Math.sin(given[X])
  const { angles, discussion } = discuss(given, X, y, height)
  const common = [
    {
      title: 'Altura de referencia',
      latex: `h = ${y}\\sin ${X} = ${operand(given[y])}\\cdot\\sin ${inDegrees(given[X])} ${equalTo(height)}`,
      why: `Es la menor longitud que puede tener ${x} para alcanzar el lado opuesto.`,
    },
    {
      title: 'Discusión',
      latex: `h ${equalTo(height)},\\quad\\allowbreak ${x} ${equalTo(given[x])},\\quad\\allowbreak ${y} ${equalTo(given[y])}`,
      why: discussion,
    },
  ]
  // The reference height and the discussion go along with the failure, so the reason can be shown
  // step by step.
  if (!angles.length) return { ...fail(`Sin solución. ${discussion}`), common }

  // Every value of Y gives its own triangle. With a = 6, b = 8 and A = 30°, B is about 41.8° or
  // 138.2°, C is 108.2° or 11.8°, and c is 11.40 or 2.46.
  const solutions = angles.map((angle) => {
    const third = Math.PI - given[X] - angle
    return { ...given, [Y]: angle, [Z]: third, [z]: (given[x] * Math.sin(third)) / Math.sin(given[X]) }
  })
  const isAmbiguous = angles.length === 2
  const title = `Ángulo ${Y} (ley de senos)`
  const first = inDegrees(angles[0]!)
  const bySines = {
    title: isAmbiguous ? `${title} — solución 1 (agudo)` : title,
    latex: `\\sin ${Y} = \\frac{${y}\\sin ${X}}{${x}} = \\frac{${operand(given[y])}\\sin ${inDegrees(given[X])}}{${numberLatex(given[x])}} ${equalRatio(height / given[x])} \\Rightarrow ${Y} ${equalInDegrees(angles[0]!)}`,
  }
  const supplement = (t: TriangleRecord) => ({
    title: `${title} — solución 2 (suplementario)`,
    latex: `${Y}' = 180^{\\circ} - ${first} ${equalInDegrees(t[Y])}`,
    why: 'El seno es positivo en el primer y segundo cuadrante: el suplementario también vale.',
  })
  // Steps and solutions run in parallel. The first list finds Y by sines and the second starts
  // from its supplement, so it leans on the first.
  return {
    ok: true,
    caseName: 'Dos lados y un ángulo opuesto (LLA)',
    solutions,
    steps: solutions.map((t, index) => [
      index ? supplement(t) : bySines,
      thirdAngle(t, Z),
      sideBySines(t, Z, X),
      ...rightTriangleCheck(t),
    ]),
    common,
    discussion,
    ambiguousAngle: isAmbiguous ? Y : undefined,
  }
}

/** The values that the angle opposite y can take, and why. */
function discuss(
  t: TriangleRecord,
  X: Vertex,
  y: Side,
  height: number,
): { angles: number[]; discussion: string } {
  const x = sideOpposite(X)
  // The arcsine is taken before impossible cases are ruled out; without the cap at 1 a side
  // shorter than the height would give NaN.
  const acute = Math.asin(Math.min(1, height / t[x]))
  const found = (discussion: string, ...angles: number[]) => ({ angles, discussion })
  // With a right or obtuse X, the side facing it must be strictly the longest. Equal sides would
  // need two angles of 90° or more.
  if (t[X] >= Math.PI / 2 - EPSILON) {
    return t[x] > t[y] * (1 + EPSILON)
      ? found(`${X} no es agudo y ${x} > ${y}: una solución.`, acute)
      : found(`${X} no es agudo y ${x} ≤ ${y}: no hay triángulo.`)
  }
  // When x is not shorter than y, the supplement of the acute value would bring the sum to 180° or
  // more, so one triangle remains.
  if (t[x] >= t[y] * (1 - EPSILON)) return found(`${x} ≥ ${y}: una sola solución.`, acute)
  // This test must precede the next one, since rounding can put x just below h. It returns π/2
  // itself because an arcsine near 1 magnifies tiny errors, enough for `isRight` to miss the
  // angle. For x = 4, y = 8 and X = 30°, h is 4.
  if (Math.abs(t[x] - height) <= 1e-10 * height) {
    return found(`${x} = h: una solución (triángulo rectángulo).`, Math.PI / 2)
  }
  if (t[x] < height) return found(`${x} < h: el lado no alcanza la base, no hay triángulo.`)
  // The acute value goes first; the step titles and the order of the solutions depend on it.
  return found(`h < ${x} < ${y}: DOS soluciones (caso ambiguo).`, acute, Math.PI - acute)
}

/** The side opposite X is given, and both angles but `missing`. */
function fromOneSide(t: TriangleRecord, X: Vertex, missing: Vertex): TriangleSolution {
  const [P, Q] = othersOf(missing)
  // Needed before the sides, since either X or one of the other two may be the missing angle. With
  // c = 10, A = 30° and B = 60°, C is 90°, a is 5 and b about 8.66.
  t[missing] = Math.PI - t[P] - t[Q]
  for (const Y of othersOf(X)) t[sideOpposite(Y)] = (t[sideOpposite(X)] * Math.sin(t[Y])) / Math.sin(t[X])
  // When the missing angle faces the known side, that side lies between the two given angles,
  // which makes the case ALA.
  return single(`Un lado y dos ángulos (${X === missing ? 'ALA' : 'AAL'})`, t, [
    thirdAngle(t, missing),
    ...othersOf(X).map((Y) => sideBySines(t, Y, X)),
  ])
}

/**
 * The cosine shown is taken from the angle already solved, not from the quotient written beside
 * it, so t must be complete.
 */
function angleByCosines(t: TriangleRecord, X: Vertex): StepRecord {
  const [x, y, z] = [X, ...othersOf(X)].map(sideOpposite) as [Side, Side, Side]
  const [vx, vy, vz] = [x, y, z].map((side) => operand(t[side]))
  return {
    title: `Ángulo ${X} (ley de cosenos)`,
    latex: `\\cos ${X} = \\frac{${y}^2+${z}^2-${x}^2}{2${y}${z}} = \\frac{${vy}^2+${vz}^2-${vx}^2}{2\\cdot ${vy}\\cdot ${vz}} ${equalRatio(Math.cos(t[X]))} \\Rightarrow ${X} ${equalInDegrees(t[X])}`,
  }
}

function thirdAngle(t: TriangleRecord, X: Vertex): StepRecord {
  const [Y, Z] = othersOf(X)
  return {
    title: `Ángulo ${X} (suma de ángulos)`,
    latex: `${X} = 180^{\\circ} - ${inDegrees(t[Y])} - ${inDegrees(t[Z])} ${equalInDegrees(t[X])}`,
    why: 'Los tres ángulos de un triángulo suman 180°.',
  }
}

/** The side opposite Y, from the pair of X. */
function sideBySines(t: TriangleRecord, Y: Vertex, X: Vertex): StepRecord {
  const [x, y] = [sideOpposite(X), sideOpposite(Y)]
  return {
    title: `Lado ${y} (ley de senos)`,
    latex: `${y} = \\frac{${x}\\sin ${Y}}{\\sin ${X}} = \\frac{${operand(t[x])}\\sin ${inDegrees(t[Y])}}{\\sin ${inDegrees(t[X])}} ${equalTo(t[y])}`,
  }
}

/**
 * An empty list lets callers spread the result without a test. A triangle has at most one right
 * angle, so the first match is enough.
 */
function rightTriangleCheck(t: TriangleRecord): StepRecord[] {
  const I = ANGLES.find((vertex) => isRight(t[vertex]))
  if (!I) return []
  const [P, Q] = othersOf(I)
  const [i, p, q] = [I, P, Q].map(sideOpposite) as [Side, Side, Side]
  const square = (side: Side) => numberLatex(t[side] ** 2)
  return [
    {
      title: 'Triángulo rectángulo: comprobación con Pitágoras y razones',
      latex: `${i}^2 = ${p}^2 + ${q}^2:\\ ${square(i)} = ${square(p)} + ${square(q)};\\quad\\allowbreak \\sin ${P} = \\frac{${p}}{${i}} ${equalRatio(t[p] / t[i])}`,
      why: `La hipotenusa es ${i} (opuesta al ángulo recto ${I}).`,
    },
  ]
}
