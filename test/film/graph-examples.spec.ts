import { expect, test } from '@playwright/test'
import { GALLERY as PLANE } from '../../src/apps/graph2d/gallery.ts'
import { riemannSum } from '../../src/apps/graph2d/language/riemann.ts'
import { GALLERY as SPACE } from '../../src/apps/graph3d/gallery.ts'
import * as shown from '../../src/video/lessons/05-graphs/examples.ts'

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

test('the Riemann sums are those that the app writes', () => {
  for (const n of [4, 8, 16, 32])
    expect(shown.midpointSum(n).note).toBe(riemannSum((x) => `(${x})^2`, '0', '2', String(n), 'medio').note)
})
