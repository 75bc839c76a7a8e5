/*
 * Checks the two solvers from stored state to title and count, without building a tab. Each row
 * gives a partial state, a piece of the expected title and a number of tangents or crossings.
 */
import { expect, test } from 'vitest'
import { conicsSchema } from '../state.ts'
import { solvePoints } from './points.ts'
import { solveTangents } from './tangents.ts'

const CIRCLE = 'x^2 + y^2 = 25'

// On the circle, [5, 5] gives 50 > 25, outside, and [3, 4] gives exactly 25, on the curve.
test.each([
  [{ eq: CIRCLE, P: [5, 5] }, 'P es exterior: dos tangentes desde P.', 2],
  [{ eq: CIRCLE, P: [3, 4] }, 'P está sobre la cónica: una tangente (y la normal).', 1],
  [{ eq: CIRCLE, P: [0, 0] }, 'P es interior: no hay tangentes desde P.', 0],
  [{ eq: 'x^2 - y^2 = 1', P: [2, 2] }, 'P está sobre una asíntota: una sola tangente desde P.', 1],
  [{ eq: 'x^2 - y^2 = 1', P: [0, 0] }, 'P es el centro de la hipérbola', 0],
  [{ mode: 'slope', m: 0 }, '2 tangentes de pendiente 0', 2],
  [{ mode: 'slope', m: 0, eq: 'x^2 - y^2 = 1' }, 'No hay tangentes de pendiente 0', 0],
  [{ mode: 'reflect', eq: CIRCLE }, 'Circunferencia', 0],
  [{ eq: 'x^2 - y^2 = 0' }, 'Par de rectas que se cortan', 0],
  [{ eq: 'x + y = 1' }, 'es una recta', 0],
])('the tangents of %o: %s', (tan, title, count) => {
  // `restore` fills in what a row omits, so rows without `eq` or `P` depend on the defaults of the
  // schema.
  const { title: found, tangents } = solveTangents(conicsSchema.restore({ tan }).tan)
  expect([found, tangents.length]).toEqual([expect.stringContaining(title), count])
})

// An undefined count means that no list of crossings was given, unlike 0, a list that is empty.
// The line y = x + 1 meets xy = 0 at (−1, 0) and (0, 1).
test.each([
  [{ mode: 'five' }, 'Elipse', undefined],
  [{ mode: 'five', pts: [0, 1, 2, 3, 4].map((x) => [x, x]) }, '4 alineados', undefined],
  [{ mode: 'cut' }, 'La recta es secante', 2],
  [{ mode: 'cut', e2: 'y = 5' }, 'La recta es tangente', 1],
  [{ mode: 'cut', e2: 'y = 6' }, 'La recta es exterior', 0],
  [{ mode: 'cut', e1: 'xy = 0', e2: 'y = x + 1' }, '2 puntos de corte', 2],
  [{ mode: 'cut', e2: 'x^2/36 + y^2/4 = 1' }, '4 puntos de corte', 4],
  [{ mode: 'cut', e2: '2x^2 + 2y^2 = 50' }, 'Tienen infinitos puntos en común', undefined],
  [{ mode: 'cut', e2: 'y = y' }, 'Ecuación 2: La ecuación no tiene x ni y.', undefined],
])('the points of %o: %s', (pts, title, count) => {
  const { title: found, crossings } = solvePoints(conicsSchema.restore({ pts }).pts)
  expect([found, crossings?.length]).toEqual([expect.stringContaining(title), count])
})
