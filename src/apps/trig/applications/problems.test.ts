import { expect, test } from 'vitest'
import { solveWordProblem, type TemplateId, WORD_PROBLEM_TEMPLATES } from './problems.ts'
import { compareSimilarTriangles } from './similar.ts'

const NONE = 'ninguno: se vuelve a la salida'

test.each<[TemplateId, number[], (number | string)[]]>([
  ['elevacion', [20, 45, 1.6], [21.6, 20, 20 * Math.SQRT2]],
  ['depresion', [50, 30], [50 * Math.sqrt(3), 100]],
  ['dosAngulos', [20, 30, 60], [10 * Math.sqrt(3), 10, 30]],
  ['inaccesible', [10, 30, 90], ['60°', 20 / Math.sqrt(3), 10 / Math.sqrt(3), 10 / Math.sqrt(3)]],
  ['rumbos', [3, 90, 4, 0], [5, '216.87°', 'N 36.87° E', 'S 36.87° O']],
  ['rumbos', [1, -45, 1, 225], [Math.SQRT2, '90°', 'O', 'E']],
  ['rumbos', [5, 40.1, 5, 220.1], [0, NONE, NONE, NONE]],
])('%s of %o', (id, values, expected) => {
  const result = WORD_PROBLEM_TEMPLATES[id].solve(...values)
  expect(result.ok && Object.values(result.results)).toEqual(
    expected.map((value) => (typeof value === 'number' ? expect.closeTo(value, 10) : value)),
  )
})

test.each<[TemplateId, number[]]>([
  ['elevacion', [20, 90, 0]],
  ['dosAngulos', [20, 50, 50]],
  ['inaccesible', [10, 100, 80]],
])('%s of %o is refused', (id, values) => expect(WORD_PROBLEM_TEMPLATES[id].solve(...values).ok).toBe(false))

test.each([
  ['45°', expect.closeTo(20, 10)],
  ['26°33\'54.18"', expect.closeTo(10, 5)],
  ['', undefined],
])('an elevation typed as %s', (ang, height) => {
  const result = solveWordProblem('elevacion', { d: '20', ang, ojo: '0' })
  expect(result.ok ? result.results['Altura h'] : undefined).toEqual(height)
})

test.each([
  ['30 m', '160 cm', 31.6],
  ['2 km', '', 2],
  ['30', '1,6', 31.6],
  ['30', '160 cm', undefined],
  ['2 km', '1,6', undefined],
])('eyes at a distance of «%s» and a height of «%s»', (d, ojo, height) => {
  const result = solveWordProblem('elevacion', { d, ang: '45', ojo })
  expect(result.ok ? result.results['Altura h'] : undefined).toEqual(height)
})

test('negative components are squared in brackets', () => {
  const result = WORD_PROBLEM_TEMPLATES.rumbos.solve(3, 270, 4, 180)
  expect(result.ok && result.steps[2]!.latex).toBe('\\sqrt{(-3)^2 + (-4)^2} = 5')
})

test.each([
  [[10, 6, 8], { k: 2 }],
  [[3e-10, 4e-10, 6e-10], { k: null }],
  [[1, 2, 3], { ok: false }],
])('3, 4, 5 beside %o', (sides, expected) => {
  expect(compareSimilarTriangles([3, 4, 5], sides)).toMatchObject(expected)
})
