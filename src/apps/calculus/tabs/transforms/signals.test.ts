/*
 * Pins the exact engine text that typed signals and initial value problems become, and the signals
 * that must throw.
 */
import { expect, test } from 'vitest'
import { asInitialValueProblem, asSignal } from './signals.ts'

// The impulse goes through the formula reader as a letter: δ(t-1,5) is held as Z901 and put back
// as DiracDelta(t - 1.5) afterwards.
test.each([
  ['a·e^(-bt)', 'a*e^(-b*t)'],
  ['3H(t-2)', '3*(Heaviside(t - 2))'],
  ['3δ(t-1,5) + u(t-2)', '3*DiracDelta(t - 1.5) + Heaviside(t - 2)'],
  ['sen(ωt)', 'sin(omega*t)'],
  ['E·e^(-γt)', 'E*e^(-gamma*t)'],
  ['T(t) = Ta + (T0 − Ta)e^(−kt)', 'T_a + (T0 - T_a)*e^(-k*t)'],
  ['sen(at)/t', 'sin(a*t)/t'],
])('the signal %s', (typed, sent) => {
  expect(asSignal('t', 's')(typed, '')).toBe(sent)
})

// In x^2 an x stands where t is missing, and s+t holds the transform's own variable; as parameters
// both would pass unnoticed.
test.each(['x^2', 's+t'])('%s is refused, not transformed as something else', (typed) => {
  expect(() => asSignal('t', 's')(typed, '')).toThrow()
})

// The comma that ends the third row is cut before the equation is read.
test.each([
  ["y' + 0,5y = log(t+1), y(0)=1,5", "y'+0.5*y=log10(t+1), y(0)=1.5"],
  ['y″+3y′(t)+ky(t) = u(t-1); y(0)=0; y′(0)=1', "y''+3*y'(t)+k*y(t)=u(t-1), y(0)=0, y'(0)=1"],
  ['y‴ + y′ = 0, y(0)=0, y′(0)=1, y″(0)=0,', "y'''+y'=0, y(0)=0, y'(0)=1, y''(0)=0"],
  ['dx/dt = exp(t) - x(t), x(0)=2', 'dx/dt=exp(t)-x(t), x(0)=2'],
  ["θ'' + 9θ = 0, θ(0)=1, θ'(0)=0", "theta''+9*theta=0, theta(0)=1, theta'(0)=0"],
  ['dω/dt = -2ω, ω(0)=10', 'domega/dt=-2*omega, omega(0)=10'],
  ["u' + u(t) = 1, u(0)=0", "u'+u(t)=1, u(0)=0"],
  ['dT/dt = −k(T − Ta), T(0) = T₀', 'dT/dt=-k*(T-T_a), T(0)=T_0'],
  ['RC dvC/dt + vC = E, vC(0)=0', 'R*C*dv_C/dt+v_C=E, v_C(0)=0'],
])('the problem %s', (typed, sent) => {
  expect(asInitialValueProblem(typed, '')).toBe(sent)
})
