/*
 * Tests the plane geometry of conics and lines, both the numbers found and the LaTeX that shows
 * them. Conics come in as six coefficients, are classified, and are then checked by type, by
 * points on their curves, by named elements and by reduced equation. Lines are checked by their
 * written forms, distances and intersections, including coefficients that are tiny or not exactly
 * proportional.
 */
import { expect, test } from 'vitest'
import { type ClassifiedConic, classifyConic } from './conics.ts'
import { analyzeTwoPoints, intersectLines, lineForms, normalizeLine, pointToLine } from './lines.ts'
import type { Point } from './points.ts'

/**
 * Takes the coefficients of Ax² + Bxy + Cy² + Dx + Ey + F in that order, with 0 for any left out.
 * The cast is for the compiler only and checks nothing at run time.
 */
const classify = ([A = 0, B = 0, C = 0, D = 0, E = 0, F = 0]: number[]) =>
  classifyConic({ A, B, C, D, E, F }) as ClassifiedConic

test.each([
  [[1, 0, 4, -2, 16, 13], 'Elipse'],
  [[5, -6, 5, 3, 1, -8], 'Elipse'],
  [[400 ** -2, 0, 300 ** -2, 0, 0, -1], 'Elipse'],
  [[1, 0, 1, 0, 0, -1e-8], 'Circunferencia'],
  [[0, 1, 0, 0, 0, -1], 'Hipérbola'],
  [[-3, 1, 1, 2, 0, -7], 'Hipérbola'],
  [[1, -2, 1, -8, -8, 0], 'Parábola'],
  [[-4, -4, -1, 3, -8, 2], 'Parábola'],
  [[2, 1, -1, 1, 4, -3], 'Par de rectas que se cortan'],
  [[1, 0, 0, 0, 0, -4], 'Par de rectas paralelas'],
  [[64, -144, 81, 368, -414, 529], 'Recta doble'],
  [[1, 0, 1, 0, 0, 0], 'Punto (elipse degenerada)'],
  [[1, 0, 1, 0, 0, 1], 'Elipse imaginaria (sin puntos reales)'],
  [[1, 0, 0, 0, 0, 1], 'Sin puntos reales (rectas imaginarias)'],
])('%j is %s at any scale, and its curves satisfy it', (q, type) => {
  // Multiplying an equation by a nonzero number leaves its curve as it was, so neither tiny
  // coefficients nor a change of all signs may alter the type.
  for (const scale of [1, 1e-9, -1e9 / 7]) {
    const found = classify(q.map((value) => value * scale))
    expect(found.type).toBe(type)
    for (const [x, y] of found.curves.flat()) {
      const terms = [x * x, x * y, y * y, x, y, 1].map((monomial, i) => monomial * q[i]!)
      const size = terms.reduce((sum, term) => sum + Math.abs(term), 0)
      // The error is measured against the size of the terms, as large coordinates bring large
      // rounding. For x² + y² − 25 at (3, 4) the size is 9 + 16 + 25 = 50, so 5e-8 is allowed.
      expect(Math.abs(terms.reduce((sum, term) => sum + term))).toBeLessThanOrEqual(1e-9 * size)
    }
  }
})

test('the elements of a turned parabola are free of rounding noise', () => {
  // The equation is (x − y)² = 8(x + y), so the vertex is the origin, and focus and directrix both
  // lie √2 from it.
  expect(Object.fromEntries(classify([1, -2, 1, -8, -8, 0]).elements)).toMatchObject({
    Vértice: '(0,\\ 0)',
    Foco: '(1,\\ 1)',
    Directriz: 'x+y+2 = 0',
    Eje: 'x-y = 0',
  })
  // The six coefficients are those of (8x − 9y + 23)², so the line has to come out with whole
  // numbers.
  expect(classify([64, -144, 81, 368, -414, 529]).elements[0]).toEqual(['Recta', '8x-9y+23 = 0'])
  expect(classify([5, -6, 5, 0, 0, -8]).steps[0]!.latex).toContain('(-6)^2')
})

// The first case is 9(x − 1)² + 4(y + 2)² = 36; its squared half axes 9 and 4 put the foci √5
// above and below (1, −2).
test.each([
  [[9, 0, 4, -18, 16, -11], 'Focos', '(1,\\ -2+\\sqrt{5}) \\approx (1,\\ 0.2361)'],
  [[16, 0, -9, -32, -36, -164], 'Focos', '(-4,\\ -2)'],
  [[7, 0, 16, -14, 0, -105], 'Vértices del eje menor', '(1,\\ \\sqrt{7})'],
  [[5, -6, 5, 0, 0, -8], 'Vértices', '(\\sqrt{2},\\ \\sqrt{2})'],
  [[2, 1, -1, 1, 4, -3], 'Punto de corte', '(-\\frac{2}{3},\\ \\frac{5}{3})'],
  [[1, 0, 1, -2, -4, 5], 'Punto', '(1,\\ 2)'],
])('%j tells where its points are: %s', (q, label, place) => {
  expect(Object.fromEntries(classify(q).elements)[label]).toContain(place)
})

test.each([
  [[1, 0, 1, -4, 6, -3], '(x - 2)^2 + (y + 3)^2 = 16'],
  [[1, 0, 4, -2, 16, 13], '\\frac{(x - 1)^2}{4} + (y + 2)^2 = 1'],
  [[1, 0, -4, 0, 0, 4], 'y^2 - \\frac{x^2}{4} = 1'],
  [[1, 0, 0, -4, -1, 3], '(x - 2)^2 = y + 1'],
  [[0, 0, 1, -2, -6, 0], '(y - 3)^2 = 2(x + \\frac{9}{2})'],
  [[1, 0, 0, -4, 0, 3], '(x - 2)^2 = 1'],
  [[1, 0, 1, 0, 0, 1], 'x^2 + y^2 = -1'],
  [[0, 1, 0, 0, 0, -4], "\\frac{{x'}^2}{8} - \\frac{{y'}^2}{8} = 1"],
  [[2, 1, 1, 0, 0, -3], "\\frac{{x'}^2}{(18-6\\sqrt{2})/7} + \\frac{{y'}^2}{(18+6\\sqrt{2})/7} = 1"],
  // With rounded numbers it holds nearly.
  [[5, 3, 10, 0, 0, -10], "\\frac{{x'}^2}{0.9601} + \\frac{{y'}^2}{2.1813} \\approx 1"],
])('%j is reduced as in a textbook: %s', (q, canonical) => {
  // Primed letters in the expected text belong to turned axes, needed where there is an xy term:
  // xy = 4 becomes x'²/8 − y'²/8 = 1.
  expect(classify(q)).toMatchObject({ canonical })
})

test('lines are written as by hand', () => {
  const written = (A: number, B: number, C: number, ...through: Point[]) =>
    Object.fromEntries(lineForms({ A, B, C }, ...through))
  expect(written(1, -1, 1, [0, 1])).toMatchObject({
    'Pendiente-intercepto': 'y = x + 1',
    'Punto-pendiente': 'y - 1 = x',
    Paramétrica: 'x = \\lambda,\\quad y = 1 + \\lambda',
    'Normal (Hesse)': '\\frac{x - y + 1}{\\sqrt{2}} = 0',
    'Segmentaria (canónica)': '\\frac{x}{-1} + y = 1',
  })
  // The slope −1 leaves only its sign, and subtracting the ordinate −1 is written as + 1.
  expect(written(1, 1, -1, [2, -1])).toMatchObject({ 'Punto-pendiente': 'y + 1 = -(x - 2)' })
  expect(written(0, 1, -3, [1, 3])).toMatchObject({
    'Pendiente-intercepto': 'y = 3',
    Paramétrica: 'x = 1 + \\lambda,\\quad y = 3',
  })
})

test('lines', () => {
  // Multiplying by −4 clears the fractions and makes the first coefficient positive.
  expect(normalizeLine(-0.5, 1, 0.25)).toEqual({ A: 2, B: -4, C: -1 })
  expect(normalizeLine(1e-10, 1, 0)).toEqual({ A: 1e-10, B: 1, C: 0 })
  expect(analyzeTwoPoints([1, 2], [4, 6], -1)).toMatchObject({ d: 5, R: null, line: { A: 4, B: -3, C: 2 } })
  expect(pointToLine([3, 4], { A: 3, B: 4, C: 0 })).toMatchObject({ d: 5, foot: [0, 0] })
  // In floating point 0.1 · 3 is not exactly 0.3, so an exact comparison of the proportions would
  // miss that the lines coincide.
  expect(intersectLines({ A: 0.1, B: 0.2, C: 0.3 }, { A: 1, B: 2, C: 3 })).toMatchObject({
    kind: 'coincidentes',
  })
  // The determinant is only 1e-18 here, yet the lines cross at a clear angle, so a fixed threshold
  // for "parallel" would be wrong.
  expect(intersectLines({ A: 1e-9, B: 0, C: -1e-9 }, { A: 1e-9, B: 1e-9, C: 0 })).toMatchObject({
    kind: 'secantes',
    point: [1, -1],
  })
  // With A and B both zero there is no line to intersect.
  expect(intersectLines({ A: 0, B: 0, C: 1 }, { A: 1, B: 2, C: 3 }).ok).toBe(false)
})
