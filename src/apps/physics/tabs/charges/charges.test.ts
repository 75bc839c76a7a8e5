import { expect, test } from 'vitest'
import { linesInView } from './field-lines.ts'
import { readChargeText } from './settings.ts'

test.each([
  ['2', 2e-9],
  ['−1,5e3', -1.5e-6],
  ['2,5·10^3', 2.5e-6],
  ['2,5×10⁻¹', 2.5e-10],
  ['2,5·10^-6 C', 2.5e-6],
  ['2µ', 2e-6],
  ['-3 nC', -3e-9],
  ['3 microculombios', 3e-6],
  ['1e-6 C', 1e-6],
  ['2π', 2e-9 * Math.PI],
])('with the unit nC, «%s» is %d C', (text, q) => {
  expect(readChargeText(text, 'nC') / q).toBeCloseTo(1, 12)
})

test.each([0, 1e-9])('two charges %d apart give the lines of their sum', (gap) => {
  const view = { xmin: -4, xmax: 4, ymin: -3, ymax: 3 }
  const [one, other] = [
    { q: 1, x: -1, y: 0 },
    { q: -2, x: 1, y: 0 },
  ]
  expect([...linesInView([one, other, { ...one, y: gap }], view, 12, 0)]).toEqual([
    ...linesInView([{ ...one, q: 2 }, other], view, 12, 0),
  ])
})

test('a view between two charges has their lines', () => {
  const dipole = [
    { q: 1, x: -20, y: 0 },
    { q: -1, x: 20, y: 0 },
  ]
  const lines = [...linesInView(dipole, { xmin: -4, xmax: 4, ymin: -4, ymax: 4 }, 16, 0)]
  expect(lines.some(({ pts }) => pts.some(([x, y]) => Math.abs(x) < 4 && Math.abs(y) < 4))).toBe(true)
})
