/*
 * Takes typed formulas through compilation and differentiation to the Spanish sentences shown for
 * a point of a curve or an instant of a motion, and compares the whole sentence.
 */
import { expect, test } from 'vitest'
import { compileCalcFunction } from '../../tools/reading.ts'
import { describeMotion } from './kinematics.ts'
import { compileDerivatives } from './methods.ts'
import { describePoint } from './tangent.ts'

// The slope of sin(x)/1000 at 2 is about −0.0004: small, yet it must be told as decreasing and not
// as a horizontal tangent.
test.each([
  ['sin(x)/1000', 2, 'f decrece en x₀ · cóncava hacia abajo'],
  ['sen x', Math.PI / 2, 'tangente horizontal (punto crítico) · cóncava hacia abajo'],
  ['2x + 1', 3, 'f crece en x₀'],
  ['abs(x)', 0, 'f no tiene derivada en x₀'],
  ['ln x', -1, 'x₀ fuera del dominio.'],
])('the curve %s at %d: %s', (text, x0, said) => {
  expect(describePoint(x0, compileDerivatives(compileCalcFunction(text))(x0))[1]).toBe(said)
})

test.each([
  ['t^3 - 6t^2 + 9t', 1, 'En reposo instantáneo.'],
  ['t^3 - 6t^2 + 9t', 0.5, 'Avanza (v > 0), frenando (v y a de signo contrario).'],
  ['t^3 - 6t^2 + 9t', 1.5, 'Retrocede (v < 0), acelerando (v y a del mismo signo).'],
  ['5t', 2, 'Avanza (v > 0), sin aceleración (a = 0).'],
])('the motion %s at t = %d: %s', (text, t, said) => {
  // The position is skipped, since the sentence depends on v and a alone.
  const [, v, a] = compileDerivatives(compileCalcFunction(text, ['t']), 't')(t)
  expect(describeMotion(v, a)).toBe(said)
})
