/*
 * Checks typed temperatures, the gas laws and the bouncing molecules against known values and
 * expected refusals. Entries are compared in °C whatever the field, and the gas laws start from
 * one shared state. The molecule test carries the same molecules from one height to the next.
 */
import { expect, test } from 'vitest'
import { applyGasLaw, rmsSpeed, seedMolecules, solveIdealGas, stepMolecules } from './ideal-gas.ts'
import { readTemperatureEntry } from './temperature.ts'

// A letter typed after the number beats the field: "100/8 °C" in the K field stays 12.5 °C.
// Without one the field decides, so 1e2 in F gives (100 − 32) / 1.8 = 340/9.
test.each([
  ['36,6', 'C', 36.6],
  ['1e2', 'F', 340 / 9],
  ['300 k', 'C', 26.85],
  ['−459,67 °F', 'C', -273.15],
  ['0R', 'K', -273.15],
  ['-40º', 'F', -40],
  ['100/8 °C', 'K', 12.5],
] as const)('"%s" in the field of %s is %d °C', (text, field, celsius) => {
  const { c } = readTemperatureEntry(text, field)
  expect(c).toBeCloseTo(celsius, 10)
  expect(c).toBeGreaterThanOrEqual(-273.15)
})

test.each([
  ['abc', 'No entiendo «abc»'],
  ['1,2,3', 'No entiendo'],
  ['-0,001K', 'cero absoluto'],
  ['1e99', 'demasiado alta'],
  ['2e12', 'demasiado alta'],
])('"%s" is refused', (text, message) => {
  expect(() => readTemperatureEntry(text, 'C')).toThrow(message)
})

const START = { P: 1e5, V: 0.01, T: 300 }

// The −1 and −5 would be refused if they were read, so a result shows that they were ignored.
test.each([
  ['boyle', { V: 0.005, T: -1 }, { P: 2e5, V: 0.005, T: 300 }],
  ['charles', { V: -5, T: 600 }, { P: 1e5, V: 0.02, T: 600 }],
  ['gaylussac', { V: -5, T: 150 }, { P: 5e4, V: 0.01, T: 150 }],
  ['general', { V: 0.005, T: 600 }, { P: 4e5, V: 0.005, T: 600 }],
] as const)('%s looks only at the final values that it needs', (law, final, expected) => {
  expect(applyGasLaw(law, START, final)).toEqual(expected)
})

test('a gas has its handbook values, and none below absolute zero', () => {
  expect(solveIdealGas('n', { P: 101_325, V: 0.022414, T: 273.15 }).n).toBeCloseTo(1, 5)
  expect(rmsSpeed(300, 0.028014)).toBeCloseTo(516.8, 1)
  expect(() => applyGasLaw('charles', START, { V: 1, T: 0 })).toThrow('La temperatura final debe estar')
  expect(() => applyGasLaw('charles', START, { V: 1, T: -26.85 })).toThrow('−26,85 K equivale a −300 °C')
})

test('molecules stay under a piston that is slammed down, and hit it more often', () => {
  const molecules = seedMolecules(40, 1.6)
  function hitsUnder(height: number) {
    let hits = 0
    for (let i = 0; i < 2400; i++) {
      stepMolecules(molecules, 1 / 240, height, () => hits++)
      expect(molecules.every(({ x, y }) => x > 0 && x < 1 && y > 0 && y < height)).toBe(true)
    }
    return hits
  }
  // The order matters: each lower piston starts with molecules above it, which the first step must
  // bring back under.
  const [roomy, tight, flat] = [1.6, 0.4, 0.032].map(hitsUnder)
  expect(tight).toBeGreaterThan(3 * roomy!)
  expect(flat).toBeGreaterThan(tight!)
})
