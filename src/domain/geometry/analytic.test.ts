import { expect, test } from 'vitest'
import { type ClassifiedConic, classifyConic } from './conics.ts'
import { analyzeTwoPoints, intersectLines, normalizeLine, pointToLine } from './lines.ts'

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
  for (const scale of [1, 1e-9, -1e9 / 7]) {
    const found = classify(q.map((value) => value * scale))
    expect(found.type).toBe(type)
    for (const [x, y] of found.curves.flat()) {
      const terms = [x * x, x * y, y * y, x, y, 1].map((monomial, i) => monomial * q[i]!)
      const size = terms.reduce((sum, term) => sum + Math.abs(term), 0)
      expect(Math.abs(terms.reduce((sum, term) => sum + term))).toBeLessThanOrEqual(1e-9 * size)
    }
  }
})

test('the elements of a turned parabola are free of rounding noise', () => {
  expect(Object.fromEntries(classify([1, -2, 1, -8, -8, 0]).elements)).toMatchObject({
    Vértice: '(0,\\ 0)',
    Foco: '(1,\\ 1)',
    Directriz: 'x+y+2 = 0',
    Eje: 'x-y = 0',
  })
  expect(classify([64, -144, 81, 368, -414, 529]).elements[0]).toEqual(['Recta', '8x-9y+23 = 0'])
  expect(classify([5, -6, 5, 0, 0, -8]).steps[0]!.latex).toContain('(-6)^2')
})

test('lines', () => {
  expect(normalizeLine(-0.5, 1, 0.25)).toEqual({ A: 2, B: -4, C: -1 })
  expect(normalizeLine(1e-10, 1, 0)).toEqual({ A: 1e-10, B: 1, C: 0 })
  expect(analyzeTwoPoints([1, 2], [4, 6], -1)).toMatchObject({ d: 5, R: null, line: { A: 4, B: -3, C: 2 } })
  expect(pointToLine([3, 4], { A: 3, B: 4, C: 0 })).toMatchObject({ d: 5, foot: [0, 0] })
  expect(intersectLines({ A: 0.1, B: 0.2, C: 0.3 }, { A: 1, B: 2, C: 3 })).toMatchObject({
    kind: 'coincidentes',
  })
  expect(intersectLines({ A: 1e-9, B: 0, C: -1e-9 }, { A: 1e-9, B: 1e-9, C: 0 })).toMatchObject({
    kind: 'secantes',
    point: [1, -1],
  })
  expect(intersectLines({ A: 0, B: 0, C: 1 }, { A: 1, B: 2, C: 3 }).ok).toBe(false)
})
