/** From what the form holds to the triangle that is shown. */

import { lengthReader, unitEndings } from '../../../domain/geometry/lengths.ts'
import type { Failure, StepRecord } from '../../../engines/engine.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import { readDegrees, readNumber } from '../../../engines/typed/numbers.ts'
import type { TrigAppState } from '../state.ts'
import { placeTriangle, type TriangleMeasures, triangleMeasures } from './measures.ts'
import { rightTriangleSteps } from './right.ts'
import {
  SIDES,
  type SolvedTriangle,
  solveTriangle,
  type TriangleRecord,
  type TriangleSolution,
  triangleFromVertices,
  type Vertices,
} from './solver.ts'

export type TriangleState = TrigAppState['tri']

export interface Figure extends SolvedTriangle {
  /** Which of the solutions it is. */
  index: number
  /**
   * The chosen solution, that is `solutions[index]`.
   */
  triangle: TriangleRecord
  points: Vertices
  measures: TriangleMeasures
  /** Given by the form of right triangles. */
  isRight: boolean
  /** What follows its lengths and areas, where a side was given with its unit. */
  units: ReturnType<typeof unitEndings>
  /** How numbers such as 1.500 were read. */
  notes: string[]
  /** Where the other solution of the ambiguous case lies. */
  other?: Vertices
}

/**
 * Reads the fields of the current mode, solves, picks one of the solutions and places it in the
 * plane. A failure comes back in place of a figure, with whatever else the solver attached to it.
 */
export function figureOf(state: TriangleState): Figure | (Failure & { common?: StepRecord[] }) {
  const { fields, notes } = settleFields(textsOf(state))
  const solved = state.mode === 'vertices' ? fromVertices(state.pts) : fromFields(state, fields)
  // Notes on how numbers were read go with the error too, since such a reading may be what caused
  // it.
  if (!solved.ok) return { ...solved, error: [solved.error, ...notes].join(' ') }
  // The saved choice may outlive the data it was made for: 1 falls back to 0 once there is a
  // single solution.
  const index = state.sol < solved.solutions.length ? state.sol : 0
  // Two solutions have the indices 0 and 1, so `1 - index` is the other one. With a single
  // solution it reads past the end, and `other` stays undefined.
  const [triangle, other] = [solved.solutions[index]!, solved.solutions[1 - index]]
  // Typed vertices are shown where they were put, as a copy, so that changes to the state don't
  // reach into a finished figure. Other triangles have only sides and angles and need placing.
  const points = state.mode === 'vertices' ? structuredClone(state.pts) : placeTriangle(triangle)
  const measures = triangleMeasures(triangle, points)
  const isRight = state.mode === 'rect'
  return {
    ...solved,
    index,
    triangle,
    points,
    measures,
    isRight,
    units: unitEndings(SIDES.map((side) => fields[side] ?? '')),
    notes,
    other: other && placeTriangle(other),
  }
}

export const TRIANGLE_EXAMPLES: [label: string, data: Partial<TriangleState['d']>][] = [
  ['Tres lados: 7, 5, 8', { a: '7', b: '5', c: '8' }],
  ['Rectángulo: 3, 4, 5', { a: '3', b: '4', c: '5' }],
  ['LAL: b = 8, c = 5, A = 120°', { b: '8', c: '5', A: '120' }],
  ['ALA: c = 10, A = 40°30′, B = 65°', { c: '10', A: "40°30'", B: '65' }],
  ['LLA, dos soluciones: A = 30°, a = 6, b = 10', { A: '30', a: '6', b: '10' }],
  ['LLA, una solución: A = 40°, a = 9, b = 6', { A: '40', a: '9', b: '6' }],
  ['LLA, rectángulo: A = 30°, a = 5, b = 10', { A: '30', a: '5', b: '10' }],
  ['LLA, sin solución: A = 30°, a = 4, b = 10', { A: '30', a: '4', b: '10' }],
]

function fromVertices(points: Vertices): TriangleSolution {
  const triangle = triangleFromVertices(points)
  return triangle
    ? { ok: true, caseName: 'Triángulo por coordenadas', solutions: [triangle], steps: [] }
    : { ok: false, error: 'Los tres puntos están alineados: no hay triángulo.' }
}

/**
 * Brings both forms to the same names: lower case for sides, upper case for the opposite angles.
 * The form of right triangles has no field for C, which `fromFields` fills in.
 */
const textsOf = ({ mode, d, r }: TriangleState): Record<string, string> =>
  mode === 'vertices' ? {} : mode === 'datos' ? { ...d } : { a: r.a, b: r.b, c: r.c, A: r.al, B: r.be }

function fromFields({ mode, unit }: TriangleState, texts: Record<string, string>): TriangleSolution {
  // Relies on the case of the names: `a` is a side, `A` an angle.
  const isSide = (name: string) => name === name.toLowerCase()
  const given = Object.entries(texts).filter(([, text]) => text.trim())
  // Two data and the right angle make the three that fix a triangle. Blank fields don't count as
  // given.
  if (mode === 'rect' && given.length !== 2) {
    return { ok: false, error: `En el triángulo rectángulo da exactamente dos datos (hay ${given.length}).` }
  }
  if (mode === 'rect' && !given.some(([name]) => isSide(name))) {
    return { ok: false, error: 'Con dos ángulos no hay tamaño: da al menos un lado.' }
  }
  // The right angle is put in as a datum, in radians like every angle that the solver gets.
  const input: Record<string, number> = mode === 'rect' ? { C: Math.PI / 2 } : {}
  // One reader for all sides of the form, not a new one for each.
  const readLength = lengthReader()
  const readAngle = unit === 'deg' ? readDegrees : readNumber
  for (const [name, text] of given) {
    const value = isSide(name) ? readLength(text) : readAngle(text)
    if (value === null) return { ok: false, error: `${name}: «${text.trim()}» no es un número.` }
    // Only angles are converted, and only from degrees: 30 becomes about 0.5236, while a side of
    // 30 stays 30.
    input[name] = unit === 'deg' && !isSide(name) ? value * DEG_TO_RAD : value
  }
  const solved = solveTriangle(input)
  // The mode isn't asked here, so data from the general form are offered to `rightTriangleSteps`
  // as well. An ambiguous case keeps the solver's steps.
  const steps = solved.ok && solved.solutions.length === 1 && rightTriangleSteps(solved.solutions[0]!, input)
  // These steps replace the solver's whole explanation, so its common part and discussion are
  // cleared along with it; otherwise two methods would be mixed.
  return steps ? { ...solved, steps: [steps], common: undefined, discussion: undefined } : solved
}
