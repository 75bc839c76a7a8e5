/*
 * Checks that a typed temperature comes out right in the four scales, even close to absolute zero,
 * and that the worked steps show no decimal point.
 */
import { expect, test } from 'vitest'
import { readTemperatureEntry, SCALE_IDS } from '../../../../domain/physics/heat/temperature.ts'
import { roundedIn } from './readings.ts'
import { conversionSteps } from './steps.ts'

// Each row expects °C, °F, K and °R, in the order of SCALE_IDS.
test.each([
  ['100 F', [37.7778, 100, 310.9278, 559.67]],
  ['−459,67 F', [-273.15, -459.67, 0, 0]],
  ['0,00001 K', [-273.14999, -459.669982, 1e-5, 1.8e-5]],
  ['170e-9 K', [-273.14999983, -459.669999694, 1.7e-7, 3.06e-7]],
])('%s reads %o in the four scales', (text, readings) => {
  // The `|| 0` below turns -0 into 0, which toEqual tells apart.
  const { c } = readTemperatureEntry(text, 'C')
  expect(SCALE_IDS.map((scale) => roundedIn(scale, c) || 0)).toEqual(readings)
})

test.each(SCALE_IDS)('the steps from %s write all decimals with a comma', (scale) => {
  const steps = conversionSteps(26.85, scale)
  expect(steps.filter(({ latex }) => /\d\.\d/.test(latex ?? ''))).toEqual([])
})
