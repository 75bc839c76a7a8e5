/*
 * Holds the point-charge functions to results known in closed form. The placing helpers supply
 * charges that go to the point evaluator, the grid sampler or the line tracer, and an evaluated
 * field also serves as the reference for the force and the grid.
 */
import { expect, test } from 'vitest'
import {
  coulombK,
  evaluateChargeField,
  forceOnCharge,
  placeChargeLine,
  placeChargePolygon,
  placeDipole,
  placeQuadrupole,
  sampleChargeGrid,
} from './electrostatics.ts'
import { traceFieldLines } from './field-lines.ts'

test.each([1e-9, 1, 1e9])(
  'the centre of a square of equal charges has potential but no field (R = %d)',
  (R) => {
    const field = evaluateChargeField(placeChargePolygon({ n: 4, R, q: 1e-6 }), 0, 0)
    // Exact zeros can be expected because the evaluator sets sums within 1e-13 of the largest
    // share to 0.
    expect(field).toMatchObject({ zero: true, E: 0, angle: NaN })
    expect((field.V * R) / (coulombK * 1e-6)).toBeCloseTo(4, 12)
  },
)

test('beside a dipole the field is k·q·d/r³, against its moment', () => {
  const dipole = placeDipole({ q: 1e-9, d: 6 })
  const field = evaluateChargeField(dipole, 0, 4)
  // The charges stand at x = −3 and 3, so the point is 5 from both and r³ = 125. The vertical
  // parts cancel, which leaves a field towards −x.
  expect(field).toMatchObject({ E: expect.closeTo((coulombK * 6e-9) / 125, 12), angle: 180, V: 0 })
  expect(forceOnCharge(-2, field)).toMatchObject({ Fx: expect.closeTo(2 * field.E, 12), angle: 0 })
  expect(evaluateChargeField(dipole, 3, 0)).toMatchObject({ singular: 1, V: NaN })

  const grid = sampleChargeGrid(dipole, [0, 3, 0, 4], 2, 2)
  // Rows run from the bottom: node 1 is (3, 0), on the positive charge, and node 2 is (0, 4), the
  // point evaluated above.
  expect([grid.V[1], grid.E[2]]).toEqual([Infinity, expect.closeTo(field.E, 12)])
})

test('only a charge on the very point leaves it without a field', () => {
  const proton = { q: 1.6e-19, x: 0, y: 0 }
  expect(evaluateChargeField([proton], 1e-15, 0).E).toBeCloseTo((8.9875517923e9 * 1.6e-19) / 1e-30, -15)
  // cos(π/2) comes out near 6e-17, not 0, and such a rounding gap must still count as standing on
  // the charge.
  expect(evaluateChargeField([{ ...proton, x: Math.cos(Math.PI / 2), y: 1 }], 0, 1).singular).toBe(0)
})

test('configurations are centred, and unusable ones refused', () => {
  expect(placeQuadrupole({ q: 1, d: 2 }).map(({ q, x }) => [q, x])).toEqual([
    [1, -2],
    [-2, 0],
    [1, 2],
  ])
  expect(placeChargeLine({ n: 3, q: 1, L: 6 }).map(({ x }) => x)).toEqual([-3, 0, 3])
  expect(() => placeChargePolygon({ n: 2.5, R: 1, q: 1 })).toThrow('de 2 a 24 vértices')
})

test("a dipole's lines keep cos θ₊ − cos θ₋, and run from plus to minus", () => {
  const lines = [...traceFieldLines(placeDipole({ q: 1e-9, d: 2 }), { box: [-5, 5, -5, 5] })]
  expect(lines.filter(({ from }) => from === 1)).toHaveLength(16)
  expect(lines.some(({ from, to }) => from === 1 && to === 0)).toBe(true)
  for (const { pts, from, to } of lines) {
    // The ends are cut off because a point on a charge would give 0/0.
    const flux = pts
      .slice(1, -1)
      .map(([x, y]) => (x - 1) / Math.hypot(x - 1, y) - (x + 1) / Math.hypot(x + 1, y))
    expect(Math.max(...flux) - Math.min(...flux)).toBeLessThan(1e-5)
    if (to === 0) expect(pts.at(-1)).toEqual([-1, 0])
    if (from === null) expect(Math.max(...pts[0]!.map(Math.abs))).toBeGreaterThan(5)
  }
})
