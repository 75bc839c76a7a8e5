/*
 * Checks the plane geometry from typed text to result: figure and shaded area formulas against
 * their own outlines, exact forms in the LaTeX, refusals, composites, and polygon and lattice
 * counts. The catalogues are walked with `Object.values`, so a new entry is tested with its
 * initial measures without being listed here.
 */
import { expect, test } from 'vitest'
import type { Point } from '../../../domain/geometry/points.ts'
import { readPoints } from '../../../domain/geometry/read-numbers.ts'
import type { Param } from '../measures.ts'
import { readMeasures } from '../screen/measure-fields.ts'
import { readComposite } from '../tabs/area-composite.ts'
import { compositeArea, FIGURES } from './figures.ts'
import { pickAnalysis } from './pick.ts'
import { crossesItself, shoelaceArea } from './polygon.ts'
import { SHADED } from './shaded.ts'
import type { PlaneShape } from './shapes.ts'

const initial = (params: readonly Param[]) => Object.fromEntries(params.map(([key, , value]) => [key, value]))
/**
 * The first outline counts as filled and later ones as holes.
 */
const drawnArea = (shape: PlaneShape) =>
  shape.reduce((sum, outline, i) => sum + (i ? -1 : 1) * shoelaceArea(outline).area, 0)
/**
 * The assertion `!` drops the null that `readPoints` gives for a bad list, so use this only with
 * valid text.
 */
const points = (text: string): Point[] => readPoints(text)!

test.each(Object.values(FIGURES))('the formulas of $name measure what is drawn', ({ params, build }) => {
  const { area, perimeter, shape } = build(initial(params))
  // Dividing makes the tolerance relative: the ratio may be off by less than 0.0005, which leaves
  // room for curves drawn as polygons.
  expect(drawnArea(shape) / area[0]).toBeCloseTo(1, 3)
  // Perimeters add up over all outlines, because the edge of a hole belongs to the perimeter too.
  expect(shape.reduce((sum, outline) => sum + shoelaceArea(outline).perimeter, 0) / perimeter[0]).toBeCloseTo(
    1,
    3,
  )
})

test.each(Object.values(SHADED))('$name shades its area', ({ params, build }) => {
  const { area, shapes } = build(initial(params))
  // An outline marked 'o' is drawn without counting towards the shaded area.
  const shaded = shapes.reduce(
    (sum, { shape, fill }) => sum + { '+': 1, '-': -1, o: 0 }[fill] * drawnArea(shape),
    0,
  )
  expect(shaded / area).toBeCloseTo(1, 3)
})

test.each([
  [SHADED.cuadradoCirculo, { l: 4 }, '\\right) \\approx 3.4336'],
  [SHADED.corona, { R: 4, r: 2 }, '16\\pi - 4\\pi = 12\\pi \\approx 37.6991'],
  [SHADED.sectorTriangulo, { r: 2, ang: 90 }, 'A = \\pi - 2 \\approx 1.1416'],
  [SHADED.lunulas, { a: 4 }, '\\tfrac{a^2}{2} = 8'],
])('no rounded digits stand after "=": %#', ({ build }, measures, end) => {
  // Only the end of the last step is compared: an exact form may close it after "=", while
  // decimals must follow "\approx".
  expect(build(measures).steps.at(-1)!.latex!.endsWith(end)).toBe(true)
})

test.each([
  [FIGURES.sector, { r: 3, ang: 60 }, String.raw`\tfrac12\cdot 3^2\cdot \frac{\pi}{3}`],
  [FIGURES.circulo, { r: 1 / 3 }, String.raw`\pi\cdot (\frac{1}{3})^2`],
  [FIGURES.cuadrado, { l: 2.5 }, '2.5^2'],
])(
  'no rounded digits are put into a formula where a short exact form exists: %#',
  ({ build }, measures, numbers) => {
    expect(build(measures).area[2]).toBe(numbers)
  },
)

test.each([
  [SHADED.corona, { R: 2, r: 2 }, 'r < R'],
  [SHADED.sectorTriangulo, { r: 2, ang: 180 }, 'entre 0° y 180°'],
  [SHADED.hoja, { l: Number.NaN }, 'Lado positivo.'],
  [FIGURES.triangulo, { a: 0.1, b: 0.2, c: 0.3 }, 'menor que la suma'],
  [FIGURES.poligono, { n: 1e9, l: 1 }, 'entre 3 y 1000'],
])('measures that give no figure are refused: %#', ({ build }, measures, message) => {
  // The sides 0.1, 0.2 and 0.3 are a flat triangle that a plain comparison would accept, because
  // 0.1 + 0.2 comes out slightly above 0.3 in floating point.
  expect(() => build(measures)).toThrow(message)
})

test('areas that cancel total 0, and a negative total is refused', () => {
  const strip = (sign: 1 | -1, b: number) => ({
    sign,
    fig: 'rectangulo' as const,
    params: { b, h: 1 },
    dx: 0,
    dy: 0,
  })
  // `toBe(0)` asks for exactly 0, so a rounding residue fails, and −0 does too.
  expect(compositeArea([strip(1, 0.3), strip(-1, 0.1), strip(-1, 0.2)]).area).toBe(0)
  expect(() => compositeArea([strip(-1, 1)])).toThrow('negativa')
})

test('an angle may be typed with its marks, also in a composite figure', () => {
  const { params, build } = FIGURES.sector
  const typed = { sector: { r: '4', ang: "22°30'" } }
  // 22°30' is π/8, so a radius of 4 gives 16·(π/8)/2 = π.
  expect(build(readMeasures(typed, 'sector', params)).area[0]).toBeCloseTo(Math.PI, 12)
  // The first comma in '1,5, 90°' is a decimal one and the second separates: radius 1.5, a quarter
  // circle.
  const { figures } = readComposite([{ sign: 1, fig: 'sector', p: '1,5, 90°', at: '0, 0' }])
  expect(compositeArea(figures).area).toBeCloseTo((2.25 * Math.PI) / 4, 12)
})

test('a small clockwise triangle far from the origin keeps its area and centroid', () => {
  // Products of coordinates near 1e9 reach 1e18, where doubles are more than 100 apart, so an area
  // of 4.5 would drown in a plain shoelace sum.
  const far = points('0, 0; 0, 3; 3, 0').map(([x, y]): Point => [x + 1e9, y + 1e9])
  expect(shoelaceArea(far)).toMatchObject({ area: 4.5, signed: -4.5, centroid: [1e9 + 1, 1e9 + 1] })
})

// A vertex that touches another side counts as a crossing, as (2, 0) does in the second row.
// Repeating the first point at the end does not.
test.each([
  ['0,0; 2,2; 2,0; 0,2', true],
  ['0,0; 4,0; 4,4; 2,0; 0,4', true],
  ['0,0; 4,0; 4,3; 0,0', false],
  ['0,0; 1,0; 1,1; 2,1; 2,0; 3,0; 3,2; 0,2', false],
])('the sides of %s cross: %s', (text, crosses) => {
  expect(crossesItself(points(text))).toBe(crosses)
})

test('an item that is no point refuses the whole list', () => {
  expect(readPoints('1, 5, 2; 0, 0; 4, 0; 4, 4')).toBeNull()
  expect(readPoints('(1,5, 2); (0,0)')).toEqual([
    [1.5, 2],
    [0, 0],
  ])
})

test.each([
  ['0,0; 4,0; 4,3; 0,3', 6, 14],
  ['0,0; 7,2; 2,6', 18, 4],
  ['0,0; 6,0; 6,2; 2,2; 2,5; 0,5', 8, 22],
  ['0,0; 6,0; 6,6; 0,6; 3,3', 16, 24],
  ['0,0; 6,0; 6,6; 0,6; 0,4; 3,4; 3,2; 0,2', 16, 30],
  ['-10000,-10000; 10000,-10000; 10000,10000; -10000,10000', 19_999 ** 2, 80_000],
])('the lattice points of %s', (text, I, B) => {
  // In the first row 6 + 14/2 − 1 = 12, the area of a 4 by 3 rectangle. The last row reaches the
  // largest coordinates allowed.
  expect(pickAnalysis(points(text))).toMatchObject({ I, B, agrees: true })
})

test.each([
  ['0,0; 1,1; 2,2; 3,3', 'no tiene área'],
  ['0,0; 2,2; 2,0; 0,2', 'se corta a sí mismo'],
])('Pick refuses %s', (text, message) => {
  // The second polygon crosses itself and also has signed area 0, so it pins the order of the
  // checks: crossing first.
  expect(() => pickAnalysis(points(text))).toThrow(message)
})
