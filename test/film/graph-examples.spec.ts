/*
 * Holds the lesson on graphs against the apps: the surfaces that it names must be in the 3D
 * gallery, and its midpoint sums must read as the 2D app writes them.
 */
import { expect, test } from '@playwright/test'
import { formula } from '../../src/apps/graph2d/language/line.ts'
import { riemannSum } from '../../src/apps/graph2d/language/riemann.ts'
import { GALLERY } from '../../src/apps/graph3d/gallery.ts'
import * as shown from '../../src/video/lessons/05-graphs/examples.ts'

test('the gallery has the surfaces that are named', () => {
  const names = Object.values(GALLERY).flatMap((group) => group.map(({ label }) => label))
  for (const name of shown.MORE_SURFACES) expect(names).toContain(name)
})

/**
 * For n = 4 the midpoints 0.25, 0.75, 1.25 and 1.75 give 0.5 · 5.25 = 2.625.
 */
const sumOf = (n: number) =>
  riemannSum((x) => formula('x^2', { x }), formula('0'), formula('2'), formula(`${n}`), 'medio').note

test('the Riemann sums are those that the app writes', () => {
  for (const n of [4, 8, 16, 32]) expect(shown.midpointSum(n).note).toBe(sumOf(n))
})
