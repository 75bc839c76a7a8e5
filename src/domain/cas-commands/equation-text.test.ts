/*
 * Feeds typed differential equations to equationToCasText and compares the text it returns with
 * what the algebra engine should read. Each row is a pair of typed line and expected text, and the
 * rows share no state, so their order is free.
 */
import { expect, test } from 'vitest'
import { equationToCasText } from './equation-text.ts'

// Similar rows guard opposite readings: H(t-1) stays a call but H(20 - T) becomes a product, and
// y^(4) turns into four primes while y⁴ stays a power. In y(0)=1,5 the comma is decimal, yet the
// one before y(0) separates a condition. The [A] row alone takes the route through drawn LaTeX.
test.each([
  ['y″ + xy′ = xe^x·log(x)', "y''+x*y'=x*e^x*log10(x)"],
  ["y'(x) + 2y(x) = y(x)^2", "y'(x)+2*y(x)=y(x)^2"],
  ['dθ/dt = -k(θ-20), θ(0) = 90', 'dtheta/dt=-k*(theta-20), theta(0)=90'],
  ["y' = y² - xy⁴", "y'=y^2-x*y^4"],
  ["y' = y|x|", "y'=y*Abs(x)"],
  ['y^(4) = y', "y''''=y"],
  ['y" + y = 0', "y''+y=0"],
  ['2xydx + x²dy = 0', '2*x*y dx+x^2 dy=0'],
  ["y' = 0,5y,y(0)=1,5", "y'=0.5*y, y(0)=1.5"],
  ["y'' = 0; y(0,5)=1; y'(0,5)=2", "y''=0, y(0.5)=1, y'(0.5)=2"],
  ["y' = y, y(-1)=2, y(π/2)=1", "y'=y, y(-1)=2, y(pi/2)=1"],
  ['y″ + 4y = δ(t-π)', "y''+4*y=delta(t-pi)"],
  ['y⁽⁴⁾ − y = 0', "y''''-y=0"],
  ["y' = delta(t-1,5)", "y'=delta(t-1.5)"],
  ["y' + y = 3u(t-1) - u(t-3)", "y'+y=3*u(t-1)-u(t-3)"],
  ["y' + y = 3H(t-1)", "y'+y=3*H(t-1)"],
  ['dT/dt = H(20 - T)', 'dT/dt=H*(20-T)'],
  ['L d²q/dt² + q/C = E sen ωt', 'L*d^2q/dt^2+q/C=E*sin(omega*t)'],
  ["x'' + ω0² x = F cos ωt", "x''+omega0^2*x=F*cos(omega*t)"],
  ["x'' + 2ζωnx' + ωn²x = 0", "x''+2*zeta*omega_n*x'+omega_n^2*x=0"],
  ["u' = 2u(1-u), u(0)=0,5", "u'=2*u*(1-u), u(0)=0.5"],
  ["y' = 7 mod 3 + 50%·y", "y'=Mod(7, 3)+(50/100)*y"],
  ['10/(s^2+0,4s+4)', '10/(s^2+0.4*s+4)'],
  ['dP/dt = λP, P(0)=2', 'dP/dt=lambda*P, P(0)=2'],
  ["y'' = 2y, y(0)=y0, y'(0)=v0", "y''=2*y, y(0)=y0, y'(0)=v0"],
  ['d[A]/dt = −k[A]², [A](0) = 2', "c_A'(t)=-k*c_A^2, c_A(0)=2"],
  ['dp/dt = k(a − bp − c − dp)', 'dp/dt=k*(a-b*p-c-d*p)'],
  ['dL/dt = k(Lm − L)', 'dL/dt=k*(L_m-L)'],
  ['dT/dt = a − k(T − T∞)', 'dT/dt=a-k*(T-T_Infinity)'],
  ['RC dvC/dt + vC = E', 'R*C*dv_C/dt+v_C=E'],
  ['dCB/dt = k1 CA0 e^(−k1 t) − k2 CB', 'dC_B/dt=k1*C_A0*e^(-k1*t)-k2*C_B'],
  ['dT1/dt = −k(T1 − 20), T1(0) = 90', 'dT_1/dt=-k*(T_1-20), T_1(0)=90'],
])('a differential equation keeps its differentials and conditions: %s', (typed, expected) => {
  // The match is exact, so spacing counts too: conditions follow a comma and a blank, and dx
  // follows its factor after a blank, without a *.
  expect(equationToCasText(typed)).toBe(expected)
})
