/*
 * Checks how typed angles are read as degrees, how angles are placed on the circle, and how they
 * are written in degrees, minutes and seconds. Text that is not a valid angle must give null.
 */
import { expect, test } from 'vitest'
import { readDegrees } from '../../engines/typed/numbers.ts'
import { formatDms, normalizeDegrees, quadrantOf, referenceAngle } from './angles.ts'

test.each([
  ['30°', 30],
  ["40°30'", 40.5],
  ['-12 30', -12.5],
  ['−0:30', -0.5],
  ['30d15m20s', 30 + 15 / 60 + 20 / 3600],
  ["30°15'20''", 30 + 15 / 60 + 20 / 3600],
  ["15'", 0.25],
  ['30°20"', 30 + 20 / 3600],
  ['1,5', 1.5],
  ['400', 400],
  ['1e3', 1000],
  ['360/8', 45],
  ["90° - 12°30'", 77.5],
  ['(90-30)°', 60],
  ['30deg', 30],
])('%s is %d degrees', (text, degrees) => {
  expect(readDegrees(text)).toBeCloseTo(degrees, 12)
})

test.each(['', 'abc', '30 75', "30°75'", '1 2 3 4', "20'30°", '1.2.3', '1e999', 'sin(30°)', '9'.repeat(400)])(
  '%s is no angle',
  (text) => expect(readDegrees(text)).toBeNull(),
)

// The first angle is nine turns less a rounding error, so it counts as 0°; 1e-12 is kept, because
// the tolerance shrinks with the angle.
test.each([
  [(18 * Math.PI * 180) / Math.PI - 5e-13, 0, 0, 0],
  [-765, 315, 4, 45],
  [210, 210, 3, 30],
  [-360, 0, 0, 0],
  [1e-12, 1e-12, 1, 1e-12],
])('%d° is %d° in quadrant %d, %d° from the axis', (degrees, turned, q, reference) => {
  expect([normalizeDegrees(degrees), quadrantOf(degrees).q, referenceAngle(degrees)]).toEqual([
    turned,
    q,
    reference,
  ])
})

test('seconds are carried, and a sign needs a size', () => {
  // In 35.4875 the fraction is 29.25 minutes, hence 29′ 15″.
  expect([59.99999999, -0.5, -1e-9, 35.4875].map(formatDms)).toEqual([
    '60° 0′ 0″',
    '−0° 30′ 0″',
    '0° 0′ 0″',
    '35° 29′ 15″',
  ])
})
