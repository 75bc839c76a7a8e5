/*
 * Checks how a frequency ratio is classified, drawn and counted by its touches on the box, using
 * figures whose equal amplitudes let a circle appear.
 */
import { expect, test } from 'vitest'
import {
  classifyLissajousRatio,
  classifyOneToOne,
  findTangencies,
  isOpenLissajous,
  lissajousCurve,
} from './lissajous.ts'

/**
 * With ω = π a frequency of 1 takes 2 s, so 1.5:2, which is 3:4 times 0.5, closes after 2/0.5 = 4
 * s.
 */
const figure = (a: number, b: number, degrees = 0) => ({
  A: 3,
  B: 3,
  a,
  b,
  delta: (degrees * Math.PI) / 180,
  omega: Math.PI,
})

test.each([
  [1.5, 2, 'sencilla', 4],
  [1.01, 1, 'larga', 200],
  [Math.SQRT2, 1, 'nocierra', Infinity],
  [Math.PI, 1, 'nocierra', Infinity],
  [1e-13, 1, 'nocierra', Infinity],
])('%d:%d is %s', (a, b, caso, T) => {
  expect(classifyLissajousRatio(a, b, Math.PI)).toMatchObject({ caso, T: expect.closeTo(T, 9) })
  expect(lissajousCurve(figure(a, b)).length).toBeLessThanOrEqual(20_000)
})

test('√2:1 looks like 7:5 turning', () => {
  expect(classifyLissajousRatio(Math.SQRT2, 1, Math.PI).cerca).toEqual({
    p: 7,
    q: 5,
    gradosPorSegundo: expect.closeTo(2.558, 3),
    Tforma: expect.closeTo(28.14, 2),
  })
})

test('the touches give the ratio at every phase, halved when the curve is open', () => {
  for (const [a, b] of [
    [1, 1],
    [1, 2],
    [3, 2],
    [3, 4],
    [9, 8],
  ] as const) {
    // Half degrees matter: 3:4 is open at 22.5°, which whole degrees would miss.
    for (let degrees = 0; degrees <= 360; degrees += 0.5) {
      // At 3:2 and 45° the right side has one merged touch and one corner: 1 + ½ = 3 · ½.
      const part = isOpenLissajous(figure(a, b, degrees)) ? 0.5 : 1
      expect(findTangencies(figure(a, b, degrees))).toMatchObject({
        nVertical: a * part,
        nHorizontal: b * part,
      })
    }
  }
})

test.each([
  [90, { tipo: 'circunferencia', sentido: 'antihorario' }],
  [300, { tipo: 'elipse', sentido: 'horario' }],
  [180, { tipo: 'recta', pendiente: -1 }],
])('equal frequencies at %d°', (degrees, shape) => {
  expect(classifyOneToOne(figure(2, 2, degrees))).toEqual(shape)
})
