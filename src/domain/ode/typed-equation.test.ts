/*
 * Checks how a typed differential equation is solved for its highest derivative. The text that
 * comes back is read as a formula of the clock and the states and evaluated at a point, so most
 * cases compare numbers and not spelling; others compare the text itself or the message of a
 * refusal.
 */
import { expect, test } from 'vitest'
import { readFormula } from '../../engines/numeric/formula.ts'
import { slopeText } from './typed-equation.ts'

const slopeAt = (text: string, [clock, ...states]: string[], ...values: number[]) => {
  const reading = readFormula(slopeText(text, clock!, states), [clock!, ...states])
  if (!reading.ok) throw new Error(reading.error)
  return reading.fn(...values)
}

const FIELD = ['x', 'y']
// Other letters take the places of x and y: in the row for N, 2·3·(1 - 3/10) = 4.2. An implicit
// equation is solved first: 2(s - 2) = s/2 + 3 gives s = 14/3. The letter e is the unknown in
// de/dt, but the number in e·y.
test.each([
  ['x - y', -1],
  ['-y(x)', -3],
  ['1/xy²(x)', 1 / 18],
  ['y(x - 3)', -3],
  ["y' = x y", 6],
  ['y′ = 0,5x', 1],
  ["y'(x) = x·y(x)", 6],
  ['dy/dx = x + y', 5],
  ['dy/dt = t + y', 5],
  ["N' = 2N(1 - N/10)", 4.2],
  ['dP/dt = -P(t)/t', -1.5],
  ["y' + 2y = x^2", -2],
  ["x y' - y = 0", 1.5],
  ["2(y' - x) = y'/2 + y", 14 / 3],
  ["0 = x + 4 - 2y'", 3],
  ['x dx + y dy = 0', -2 / 3],
  ['dy = ln x dx', Math.log(2)],
  ['y dx = x dy', 1.5],
  ['cos y dx + sen y dy = 0', -1 / Math.tan(3)],
  ['dvx/dt = −0,5 vx', -1.5],
  ["Tm' = −0,1(Tm − 20)", 1.7],
  ['dθ/dt = −2θ', -6],
  ['dT1/dt = −0,1(T1 − 20)', 1.7],
  ['0,1 di/dt + 5i = 12', -30],
  ['de/dt = −2e', -6],
  ['dm/dt = −0,5m + e^(−t)', Math.exp(-2) - 1.5],
  ['dy/dx = e·y', 3 * Math.E],
])('at (2, 3), «%s» has the slope %d', (text, slope) => {
  expect(slopeAt(text, FIELD, 2, 3)).toBeCloseTo(slope, 12)
})

test('equations of higher order, and those of a system', () => {
  expect(slopeAt("y'' + 3y' + y = t", ['t', 'y0', 'y1'], 1, 2, 3)).toBe(-10)
  expect(slopeAt('y^(4) - y = 0', ['t', 'y0', 'y1', 'y2', 'y3'], 1, 7, 3, 0, 0)).toBe(7)
  expect(slopeAt('d²x/dt² + 4 dx/dt + 3x = 0', ['t', 'y0', 'y1'], 2, 3, 5)).toBe(-29)
  expect(slopeAt('0,5 d^2θ/dt^2 = -2θ', ['t', 'y0', 'y1'], 2, 3, 5)).toBe(-12)
  expect(slopeText("y1' = y2 - t", 't', ['y1'])).toBe('y2-t')
  // Without an equals sign the text is the slope itself: 3·(1 - 5) + max(2, 1) = -10.
  expect(slopeAt('x(t)(1 - y(t)) + max(t, 1)', ['t', 'x', 'y'], 2, 3, 5)).toBe(-10)
  expect(slopeAt('y″ = -y(t)', ['t', 'y0', 'y1'], 2, 3, 5)).toBe(-3)
  expect(slopeText('dy1/dt = y2 - y1', 't', ['y1'], ['y1', 'y2'])).toBe('y2-y1')
  expect(slopeText("x' = x(1 - y)", 't', ['x'])).toBe('x*(1-y)')
  // With the names of the whole system given, x stays x and is not taken for the state v.
  expect(slopeText("v' = -4x", 't', ['v'], ['x', 'v'])).toBe('-4*x')
  expect(slopeText('dy/dt = -x', 't', ['y'], ['x', 'y'])).toBe('-x')
  expect(() => slopeText("v' = 3", 't', ['x'], ['x', 'v'])).toThrow('la ecuación de x′')
})

// Beside y(x), y(x - 1) is refused, though y(x - 3) alone counts as a product above.
test.each([
  ["y'^2 = x", 'Despeja antes y′'],
  ['dx/dt = x y', 'no se sabe qué es «y»'],
  ["y'' = x", 'No aparece la derivada'],
  ['dA/dt = 6 − A/100, A(0) = 50', 'solo la ecuación'],
  ['y(x) - y(x - 1)', 'y·(x - 1)'],
  ['dm/dt = −0,3m + e', '¿e es el número 2,718… u otra letra?'],
])('«%s» is refused', (text, message) => {
  expect(() => slopeAt(text, FIELD, 1, 1)).toThrow(message)
})
