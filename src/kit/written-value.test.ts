import { expect, test } from 'vitest'
import { readValue } from './written-value.ts'

test.each([
  ['1,5 atm', 'kPa', 151.9875],
  ['36 m³/h', 'L/s', 10],
  ['1 500 mm', 'm', 1.5],
  ['90 km/h', 'm/s', 25],
  ['π/4', '°', 45],
  ['3,5 s', 'm', null],
])('«%s» in a field of %s is %d', (text, unit, value) => {
  expect(readValue(text, unit)).toEqual(value === null ? null : expect.closeTo(value, 10))
})
