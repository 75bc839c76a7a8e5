/*
 * Compares the names, typed lines and sums that the lessons show with the apps' own galleries and
 * Riemann routine, so that a change in an app that would leave a lesson out of date makes a test
 * fail.
 */
import { expect, test } from 'vitest'
import { GALLERY as PLANE } from '../../../apps/graph2d/gallery.ts'
import { riemannSum } from '../../../apps/graph2d/language/riemann.ts'
import { GALLERY as SPACE } from '../../../apps/graph3d/gallery.ts'
import * as shown from './examples.ts'

test('the gallery of curves is shown as the app has it', () => {
  expect(shown.PLANE_GROUPS).toEqual(Object.keys(PLANE))
  expect(shown.FAMOUS_CURVES).toEqual(PLANE['Curvas paramétricas famosas']!.map(([name]) => name))
  for (const { name, line } of shown.CURVES) expect(Object.values(PLANE).flat()).toContainEqual([name, line])
})

test('the gallery of surfaces is shown as the app has it', () => {
  const lines = new Map(
    Object.values(SPACE).flatMap((group) => group.map(({ label, lines }) => [label, lines])),
  )
  expect(shown.SPACE_GROUPS).toEqual(Object.keys(SPACE))
  expect(shown.PARAMETRIC_SURFACES).toEqual(SPACE['Superficies paramétricas']!.map(({ label }) => label))
  for (const { name, line } of [shown.TORUS, shown.MOBIUS]) expect(lines.get(name)).toEqual([line])
  for (const name of shown.MORE_SURFACES) expect([...lines.keys()]).toContain(name)
})

// These are the counts in the lesson's table. For 8, the closed form gives S = 2.65625 and an
// error of −0.0104, and the whole note must match character for character.
test.each([4, 8, 16, 32])('the sum of %i rectangles is the one that the app writes', (n) => {
  // The parentheses keep the square applied to whatever text is put in for x, even a negative
  // number.
  expect(shown.midpointSum(n).note).toBe(riemannSum((x) => `(${x})^2`, '0', '2', String(n), 'medio').note)
})
