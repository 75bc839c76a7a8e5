/*
 * Checks the electricity calculators against values worked out by hand and against each other.
 * Colour bands, preferred values, resistor networks and capacitors are called directly, with no
 * shared state, and where two routes lead to one quantity the tests compare both.
 */
import { expect, test } from 'vitest'
import {
  capacitanceOfGeometry,
  parseCeramicCode,
  solveCapacitorAssociation,
  solvePlateCapacitor,
} from './capacitors.ts'
import { decodeColorBands, encodeColorBands } from './color-code.ts'
import { ESeriesTable, nearestESeriesValue } from './e-series.ts'
import {
  computeResistorNetworks,
  deltaOhmmeter,
  deltaToWye,
  wyeOhmmeter,
  wyeToDelta,
} from './resistor-networks.ts'

/**
 * Rounds to significant digits, so one tolerance serves picofarads and gigaohms alike.
 */
const near = (values: number[], digits = 4) => values.map((value) => Number(value.toPrecision(digits)))

// The awkward rows are 1.15, whose double lies just below the half yet must round up to 1.2, and
// 999.6, where rounding to two digits carries into a new decade.
test.each([
  [4700, 4, 'amarillo violeta rojo oro', 4700],
  [4750, 4, 'amarillo gris rojo oro', 4800],
  [1.15, 4, 'marron rojo oro oro', 1.2],
  [999.6, 4, 'marron negro rojo oro', 1000],
  [0.1, 5, 'marron negro negro rosa marron', 0.1],
  [999e9, 6, 'blanco blanco blanco blanco marron marron', 999e9],
] as const)('%d Ω in %d bands', (value, count, ids, written) => {
  const { bands, R } = encodeColorBands(value, count)
  expect([bands.map(({ id }) => id).join(' '), R]).toEqual([ids, written])
})

test('what bands cannot write is refused', () => {
  expect(() => encodeColorBands(1e12)).toThrow('99 GΩ')
  expect(() => encodeColorBands(0.001, 5)).toThrow('0,1 Ω')
  expect(() => encodeColorBands(100, 4, 3)).toThrow('±3 % no tiene color')
  expect(() => decodeColorBands(encodeColorBands(4700).bands.toReversed())).toThrow(
    'debe ser un dígito (no oro)',
  )
})

test('preferred values', () => {
  expect(ESeriesTable.E6).toEqual([1, 1.5, 2.2, 3.3, 4.7, 6.8])
  expect(ESeriesTable.E48.slice(-4)).toEqual([8.25, 8.66, 9.09, 9.53])
  expect([9.9, 1.02, 4.75e-9].map((value) => nearestESeriesValue(value))).toEqual([10, 1, 4.7e-9])
  expect(nearestESeriesValue(4700, 'E96')).toBe(4750)
})

test('resistors in series and in parallel', () => {
  const { serie, paralelo } = computeResistorNetworks([2, 3, 6], 22)
  expect(near([serie.I, serie.filas[1]!.V, serie.sumaP, paralelo.Req, paralelo.sumaI])).toEqual([
    2, 6, 44, 1, 22,
  ])
})

test.each([1e-9, 1, 1e9])('a triangle and its star measure the same (× %d)', (scale) => {
  const delta = { ab: 10 * scale, bc: 20 * scale, ca: 30 * scale }
  const wye = deltaToWye(delta)
  const unscaled = (network: object) => near(Object.values(network).map((R) => R / scale))
  expect(unscaled(wye)).toEqual([5, 3.333, 10])
  expect(unscaled(wyeToDelta(wye))).toEqual([10, 20, 30])
  expect(unscaled(wyeOhmmeter(wye))).toEqual(unscaled(deltaOhmmeter(delta)))
})

test('the pull on the slab is the energy that isolated plates lose as it goes in', () => {
  const at = (f: number) => solvePlateCapacitor({ l: 0.1, d: 0.001, k: 5, f, modo: 'Q', V: 0, Q: 1e-9 })
  expect(near([at(0).C, at(0).V / at(1).V])).toEqual([8.854e-11, 5])
  // At constant charge the force is −dU/dx. The slab moves by f · l, so the step of 0.0002 in f is
  // 0.0002 × 0.1 m, and the central difference must match F at 0.3.
  expect(near([at(0.3).F])).toEqual(near([(at(0.2999).U - at(0.3001).U) / (0.0002 * 0.1)]))
})

// Across 10 mm, −40 kV is 4 MV/m, above the 3 MV/m of air whatever the sign. With f = 1 no air is
// left, so only the slab's 14 MV/m counts: 4 holds and 15 does not.
test.each([
  [0, -40e3, 'aire'],
  [0.9, 29e3, null],
  [1, 40e3, null],
  [1, 150e3, 'dieléctrico'],
])('with the slab at %d, %d V across 10 mm break down: %s', (f, V, zone) => {
  expect(solvePlateCapacitor({ l: 0.1, d: 0.01, k: 5, f, modo: 'V', V, Q: 0, Emax: 14e6 }).zonaRuptura).toBe(
    zone,
  )
})

test.each([
  ['serie', 5.998, [7.197, 3.271, 1.531]],
  ['paralelo', 79, [12, 12, 12]],
  ['mixto', 19.04, [7.139, 7.139, 4.861]],
] as const)('10, 22 and 47 F: %s', (kind, C, voltages) => {
  // The mixed case puts 10 + 22 = 32 F in series with 47 F: 32 × 47 / 79 = 19.04 F.
  const { whole, parts } = solveCapacitorAssociation(kind, [10, 22, 47], 12)
  expect(near([whole.C, ...parts.map(({ V }) => V)])).toEqual([C, ...voltages])
})

test('cylinders, spheres and printed codes', () => {
  // With b / a = e the logarithm is 1, which leaves 2πε₀. The huge outer radius below stands for a
  // sphere alone in space.
  const cable = capacitanceOfGeometry({ shape: 'cylinder', er: 1, a: 1, b: Math.E, L: 1 })
  const earth = capacitanceOfGeometry({ shape: 'sphere', er: 1, a: 6.371e6, b: 1e30 })
  expect(near([cable, earth], 3)).toEqual([55.6e-12, 709e-6])
  expect(['104', '479', '478'].map(parseCeramicCode)).toEqual([100e-9, 4.7e-12, 0.47e-12])
})
