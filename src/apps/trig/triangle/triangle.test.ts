import { expect, test } from 'vitest'
import { distance } from '../../../domain/geometry/points.ts'
import { trigSchema } from '../state.ts'
import { figureOf, type TriangleState } from './figure.ts'
import { placeTriangle, triangleMeasures } from './measures.ts'
import {
  ANGLES,
  SIDES,
  solveTriangle,
  type TriangleRecord,
  triangleFromVertices,
  type Vertices,
} from './solver.ts'

const NAMES = [...SIDES, ...ANGLES]
const TRIPLES = NAMES.flatMap((p, i) =>
  NAMES.slice(i + 1).flatMap((q, j) => NAMES.slice(i + j + 2).map((r) => [p, q, r])),
)

test.each([1, 1e-10, 1e9])('any three data with a side give the triangle back, at scale %d', (scale) => {
  for (const [x, y] of [
    [2, 4],
    [-3, 1],
    [3, 0.5],
    [0, 8],
  ] as const) {
    const truth = triangleFromVertices({ A: [0, 0], B: [6 * scale, 0], C: [x * scale, y * scale] })!
    for (const names of TRIPLES.slice(0, -1)) {
      const solved = solveTriangle(Object.fromEntries(names.map((name) => [name, truth[name]])))
      const isTruth = (t: TriangleRecord) => NAMES.every((name) => Math.abs(t[name] / truth[name] - 1) < 1e-9)
      expect(solved.ok && solved.solutions.some(isTruth), `${names} of (${x}, ${y})`).toBe(true)
    }
  }
})

function figure(data: Partial<TriangleState['d']>, changes: Partial<TriangleState> = {}) {
  return figureOf({
    ...trigSchema.defaults().tri,
    d: { a: '', b: '', c: '', A: '', B: '', C: '', ...data },
    ...changes,
  })
}

test.each([
  [{ A: '30', a: '6', b: '10' }, [56.4427, 123.5573]],
  [{ A: '30°', a: '6e-10', b: '1e-9' }, [56.4427, 123.5573]],
  [{ A: '30', a: '5', b: '10' }, [90]],
  [{ A: "40°30'", a: '7', b: '7' }, [40.5]],
  [{ a: '1', b: '1e-9', c: '1' }, [0]],
  [{ a: '3 cm', b: '40 mm', c: '0,05 m' }, [53.1301]],
  [{ a: '1.234', b: '987,5', C: '90' }, [38.6683]],
])('%o has the angles B = %o', (data, expected) => {
  const result = figure(data)
  expect(result.ok && result.solutions.map(({ B }) => Number(((B * 180) / Math.PI).toFixed(4)))).toEqual(
    expected,
  )
})

test('lengths and areas keep the unit of the first side', () => {
  expect(figure({ a: '300 cm', b: '4 m', C: '90' })).toMatchObject({
    triangle: { b: 400 },
    units: { length: ' cm', area: ' cm²' },
  })
  expect(figure({ a: '3', b: '4', C: '90' })).toMatchObject({ units: { length: '', area: '' } })
})

test.each([
  [{ A: '30', a: '4', b: '10' }, 'Sin solución. a < h'],
  [{ A: '120', a: '5', b: '7' }, 'A no es agudo y a ≤ b'],
  [{ a: '0,1', b: '0.2', c: '0.3' }, 'desigualdad triangular'],
  [{ a: '1', A: '100', B: '80' }, 'suman 180°'],
  [{ A: '60', B: '60', C: '60' }, 'semejantes'],
  [{ a: '1', b: '1' }, '(hay 2)'],
  [{ a: 'abc', b: '1', c: '1' }, 'a: «abc» no es un número'],
  [{ a: '1e200', b: '1e200', A: '30' }, 'demasiado grande'],
])('%o is refused', (data, error) => {
  expect(figure(data)).toMatchObject({ ok: false, error: expect.stringContaining(error) })
})

test.each([
  [
    { a: '3', b: '4', C: '90' },
    ['c = \\sqrt{3^2 + 4^2} = 5', '\\tan A = \\frac{a}{b} = \\frac{3}{4} = 0.75'],
  ],
  [{ a: '5', c: '13', C: '90' }, ['b = \\sqrt{13^2 - 5^2} = 12', '\\sin A = \\frac{a}{c} = \\frac{5}{13}']],
  [{ b: '5', c: '13', C: '90' }, ['a = \\sqrt{13^2 - 5^2} = 12', '\\sin A = \\frac{a}{c} = \\frac{12}{13}']],
  [{ a: '3', b: '4', c: '5' }, ['3^2 + 4^2 = 5^2 \\Rightarrow C = 90']],
  [{ a: '13', b: '12', c: '5' }, ['12^2 + 5^2 = 13^2 \\Rightarrow A = 90']],
  [{ c: '10', B: '30', C: '90' }, ['A = 90^{\\circ} - B', 'b = c\\sin B = 10\\cdot\\sin 30^{\\circ} = 5']],
  [
    { a: '2', A: '30', C: '90' },
    ['B = 90^{\\circ} - A', 'c = \\frac{a}{\\sin A} = \\frac{2}{\\sin 30^{\\circ}} = 4'],
  ],
])('the right triangle %o is solved as in class', (data, parts) => {
  const result = figure(data)
  const steps = result.ok ? result.steps[0]! : []
  for (const [i, part] of parts.entries()) expect(steps[i]!.latex).toContain(part)
})

test('the measures of the 13-14-15 triangle', () => {
  const result = figure({ a: '13', b: '14', c: '15' })
  if (!result.ok) throw new Error(result.error)
  const { areas, heights, medians, bisectors, inradius, circumradius } = result.measures
  const found = [...Object.values(areas), heights[1], medians[1], bisectors[2], inradius, circumradius]
  const expected = [84, 84, 84, 84, 12, Math.sqrt(148), Math.sqrt(182 * (1 - 225 / 729)), 4, 8.125]
  expect(found).toEqual(expected.map((value) => expect.closeTo(value, 10)))
})

test('the notable points of a triangle away from the origin', () => {
  const points: Vertices = { A: [1, 5], B: [4, 1], C: [1, 1] }
  const { notable, type } = triangleMeasures(triangleFromVertices(points)!, points)
  const expected = { G: [2, 7 / 3], O: [2.5, 3], H: [1, 1], I: [2, 2], N: [1.75, 2] }
  for (const [name, point] of Object.entries(notable)) {
    expect(distance(point, expected[name as 'G'] as [number, number]), name).toBeLessThan(1e-12)
  }
  expect(type).toEqual({ bySides: 'escaleno', byAngles: 'rectángulo' })
})

test('a tiny triangle is neither flat nor equilateral; points on a line are no triangle', () => {
  const tiny = triangleFromVertices({ A: [0, 0], B: [5e-10, 0], C: [1e-10, 2.5e-10] })!
  expect(triangleMeasures(tiny, placeTriangle(tiny)).type.bySides).toBe('escaleno')
  expect(triangleFromVertices({ A: [0.1, 0.1], B: [0.2, 0.3], C: [0.3, 0.5] })).toBeNull()
})

test('what cannot be drawn is not loaded', () => {
  const { tri, wav, app } = trigSchema.restore({
    tri: { pts: { A: [1, 2, 3, 4] }, sol: 7 },
    wav: { f: 'constructor', B: 1e9 },
    app: { tpl: 'toString' },
  })
  expect([tri.pts.A, tri.sol, wav.f, wav.B, app.tpl]).toEqual([[0, 0], 0, 'sin', 1, 'elevacion'])
})
