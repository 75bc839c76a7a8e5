/*
 * Runs tables of texts through `readFormula` and `readAnswer` and compares the exact output text,
 * the values and the refusals. An accepted row is a round trip: the texts written from the tree
 * are read again and must give the same value, which ties what is computed to what is written.
 * Later tests cover parameters, the name before an equals sign and the replacing of names, and the
 * last ones read single numbers and bounds.
 */
import { expect, test } from 'vitest'
import { readBound, readNumber } from '../typed/numbers.ts'
import { type Reading, readAnswer, readFormula } from './formula.ts'

/**
 * Narrows the union for the tests. A text refused by surprise fails with its own Spanish sentence.
 */
function formula(reading: Reading) {
  if (!reading.ok) throw new Error(reading.error)
  return reading
}

function expectValue(value: number, expected: number) {
  // NaN is close to nothing, itself included, so it needs its own matcher. Twelve digits admit a
  // difference below 5e-13.
  if (Number.isNaN(expected)) expect(value).toBeNaN()
  else expect(value).toBeCloseTo(expected, 12)
}

// Columns: typed text, exact `casText`, x, value there. In the row with `(-x)^2^x`, x = 2 gives -4
// - (-1) + (-2)^4 = 13, so powers group from the right and the leading minus stays outside the
// square.
test.each([
  ['sen^2 x', 'sin(x)^2', 1, Math.sin(1) ** 2],
  ['2sen(x) − 3tg(x)·π', '2*sin(x) - 3*tan(x)*pi', 0, 0],
  ['senh(arctg(x))', 'sinh(atan(x))', 1, Math.sinh(Math.PI / 4)],
  ['sin 2x', 'sin(2*x)', 1, Math.sin(2)],
  ['2x/3', '2*x/3', 6, 4],
  ['√|x|', 'sqrt(abs(x))', -4, 2],
  ['√1.5x', 'sqrt(1.5)*x', 2, Math.sqrt(6)],
  ['√x(x+1)', 'sqrt(x)*(x + 1)', 4, 10], // a product, not a call
  ['√sen(2(x+1))', 'sqrt(sin(2*(x + 1)))', -1, 0],
  ['√√x', 'sqrt(sqrt(x))', 16, 2],
  ['x - [x] + 2[x+1]', 'x - floor(x) + 2*(x + 1)', 1.5, 5.5],
  ['√(1+√x)', 'sqrt(1 + sqrt(x))', 9, 2],
  ['log(x) + logx + ln x', 'log10(x) + log10(x) + ln(x)', 100, 4 + Math.log(100)],
  ['log_2 x + log(x, 4)', 'log(x, 2) + log(x, 4)', 16, 6],
  ['1,5x + sen(0,5x)', '1.5*x + sin(0.5*x)', 2, 3 + Math.sin(1)],
  ['root(x+1,3)', 'nthRoot(x + 1, 3)', -9, -2],
  ['x^(2/3)', 'x^(2/3)', -8, 4],
  ['x^(-3/5)', 'x^(-3/5)', -32, -1 / 8],
  ['x^(1/2)', 'x^(1/2)', -4, Number.NaN],
  ['ln x - ln(x-1)', 'ln(x) - ln(x - 1)', -1, Number.NaN], // real only by way of complex numbers
  ['x/ln x', 'x/ln(x)', 0, Number.NaN], // 0/−∞ in doubles
  ['max(√x, 1)', 'max(sqrt(x), 1)', -1, Number.NaN],
  ['-x^2 - (1-x) + (-x)^2^x', '-x^2 - (1 - x) + (-x)^(2^x)', 2, 13],
  ['1/30° + x', '1/(30*(pi/180)) + x', 0, 6 / Math.PI],
  ['x mod 3 + x!', 'mod(x, 3) + factorial(x)', 4, 25],
  ['0<x<=1 ? x : 2', 'Piecewise((x, And(0 < x, x <= 1)), (2, True))', 3, 2],
  ['2Si(x<0; 1; x^2)', '2*Piecewise((1, x < 0), (x^2, True))', 3, 18],
  ['(x>1)x', 'Piecewise((1, x > 1), (0, True))*x', 3, 3],
  ['f(x) = x^2', 'x^2', 3, 9],
  ['aₙ = x^2', 'x^2', 3, 9],
  ['φ(x) = x^2', 'x^2', 3, 9],
  ['y = 1,5x', '1.5*x', 2, 3],
  ['CT(x) = 100 + 5x', '100 + 5*x', 2, 110],
  ['PT₁ = 100 + 5x', '100 + 5*x', 2, 110],
  ['2diff(x^3; x) + diff(log x)', '2*(3*x^2) + 0.43429448190325176/x', 1, 6 + 1 / Math.LN10],
  ['diff(x ln x, x, 2)', '1/x', 4, 0.25],
  ['3Heaviside(x-2)', '3*(Heaviside(x - 2))', 5, 3],
])('typed: %s', (typed, casText, x, expected) => {
  const read = formula(readFormula(typed))
  expect(read.casText).toBe(casText)
  expectValue(read.fn(x), expected)
  // Each text goes back through the reader whose `log` it was written for: natural in
  // `readAnswer`, decimal in `readFormula`.
  expectValue(formula(readAnswer(read.casText)).fn(x), expected)
  expectValue(formula(readFormula(read.graphText)).fn(x), expected)
})

// The Piecewise that ends at x <= 1 has no piece for x = 2 and gives NaN. The row with `exp(i*x)`
// passes through complex numbers and still ends in the real cos 1.
test.each([
  ['e^x*log(x)', 2, Math.exp(2) * Math.LN2],
  ['-sin(x)*Heaviside(x - pi)', 4, -Math.sin(4)],
  ['Heaviside(x, 1) + Abs(x - 1)**2', 0, 2],
  ['Piecewise((0, Or(x < 0, x > 2)), ((x + 1)^2, x <= 1))', 1, 4],
  ['Piecewise((0, x < 0), (1, x <= 1))', 2, Number.NaN],
  ['(exp(i*x) + exp(-i*x))/2', 1, Math.cos(1)],
  ['gamma(x)', 0.5, Math.sqrt(Math.PI)],
])('an answer: %s', (text, x, expected) => {
  const read = formula(readAnswer(text))
  expectValue(read.fn(x), expected)
  // A typed `i` is refused, so such an answer cannot make the second trip. The word boundaries
  // keep the i of `pi` or `sin` from counting.
  if (!/\bi\b/.test(text)) expectValue(formula(readFormula(read.graphText)).fn(x), expected)
})

// The second column is a fragment of the sentence. In the last row `round` is spelt out with its
// argument twice, so 40 levels would mean 2^40 copies; the node limit stops the walk long before.
test.each([
  ['t^2 + a', 'Sobra la letra «a»: usa solo x.'],
  ['vx + 3', 'Sobra la letra «v»'],
  ['3 x 2', '¿x^2 o 2·x?'],
  ['x2', '¿x² o 2x? Escribe x^2 o 2x.'],
  ['log(1,5)', '¿1.5, o 1 y 5? Escribe log(1.5) o log(1; 5).'],
  ['1,5,2', 'Aquí va un solo valor'],
  ['1e999x', 'demasiado grande'],
  ['2i', 'Sobra la letra «i»'],
  ['E^x', 'Sobra la letra «E»'],
  ['x = 2', 'Aquí no se permiten asignaciones.'],
  ['f(e) = e^2 + 3e', 'Sobra la letra «e»: usa solo x.'],
  ['x^2 = 4', 'una expresión, no una ecuación'],
  ['y = y + x', 'Aquí no se permiten asignaciones.'],
  ['x > 1', 'no una comparación'],
  ['[1:3e7]', 'sin listas'],
  ['random()', 'no se puede usar aquí'],
  ['5∠2', 'El signo «∠» escribe números complejos'],
  ['config(x)', 'no está permitida'],
  ['v(x) + 1', 'Aquí no se sabe cuánto vale v(…). Un producto se escribe v·(…).'],
  ['h(x - 2)', 'Aquí no se sabe cuánto vale h(…)'],
  ['sen(x, 2)', '«sen»'],
  ['√', 'falta algo al final'],
  [`${'round('.repeat(40)}x${')'.repeat(40)}`, 'demasiado larga'],
])('refused: %s', (typed, error) => {
  expect(readFormula(typed)).toEqual({ ok: false, error: expect.stringContaining(error) })
})

test('declared names stay whole and win over constants', () => {
  // Declaring `e` makes it a letter here instead of Euler's number. With ρ = 2 the value is
  // π·3·4/(2π·2) = 3.
  const field = formula(readFormula('μ₀ I e/(2πρ)', ['ρ', 'φ'], { parameters: ['mu0', 'I', 'e'] }))
  // φ does not occur, so `uses` leaves it out, yet the function still takes it as its second
  // argument. The order is by character code, capitals first.
  expect(field).toMatchObject({ casText: 'mu0*I*e/(2*pi*rho)', params: ['I', 'e', 'mu0'], uses: ['rho'] })
  expect(field.bind({ mu0: Math.PI, I: 3, e: 4 })(2, 0)).toBeCloseTo(3, 14)
})

test('free parameters are listed, and never silently 1', () => {
  const read = formula(readFormula('k1 xy + m_0 + 2e3 + φ', ['x', 'y'], { parameters: 'free' }))
  expect(read.params).toEqual(['k1', 'm_0', 'phi'])
  expect(read.fn(1, 1)).toBeNaN()
  // 2e3 is one number, so this is 2·3·4 + 1 + 2000 + 1. The key φ finds the parameter `phi`.
  expect(read.bind({ k1: 2, m_0: 1, φ: 1 })(3, 4)).toBe(2026)
})

test.each([
  ['C(q) = 100 + 5q', ['q']],
  ['v(t) = v0 + at', ['a', 't', 'v0']],
  ['f(p, e) = p^2 + e^2 - 2e', ['e', 'p']],
  ['Ec = ½mv²', ['m', 'v']],
  ['V = 5ΔT + θ', ['DeltaT', 'theta']],
])('the letters of %s', (typed, letters) => {
  expect(formula(readFormula(typed, [], { parameters: 'free' })).params).toEqual(letters)
  // The letters found become the variables of a second reading that admits no others, so one
  // missed above would be refused here.
  expect(readFormula(typed, letters)).toMatchObject({ ok: true, uses: letters })
})

test('names are replaced in the tree, not in the text', () => {
  const read = formula(readAnswer('C1^2*exp(t) + log(t)', ['t'], { parameters: 'free' }))
  // The brackets keep the square at 4; pasting -2 into the text would give -2^2 = -4.
  expect(read.graphTextWith({ t: 'x', C1: -2 })).toBe('(-2)^2*exp(x) + ln(x)')
})

// `floor(log(1000; 10))` needs an exact logarithm: a quotient of natural ones gives
// 2.9999999999999996 in doubles, which floor takes down to 2.
test.each([
  ['1,5', 1.5],
  [' −2e3 ', -2000],
  ['1,5e-9', 1.5e-9],
  ['2sen(π/6)', 1],
  ['log(1000) + ln(e)', 4],
  ['floor(log(1000; 10))', 3],
  ['(-8)^(1/3)', -2],
  ['x+1', null],
  ['1/0', null],
  ['1e999', null],
  ['∞', null],
  ['1..2', null],
  ['1, 5', null],
  ['', null],
])('a typed number: "%s"', (typed, value) => {
  expect(readNumber(typed)).toEqual(value === null ? null : expect.closeTo(value, 14))
})

test('a bound may be infinite', () => {
  // 1e999 overflows to Infinity as a double and is still refused: a bound is infinite when it is
  // written so.
  expect(['−∞', 'oo', '1,5', '1e999'].map(readBound)).toEqual([-Infinity, Infinity, 1.5, null])
})
