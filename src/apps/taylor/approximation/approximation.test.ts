/*
 * Checks the Taylor calculations from the typed expression to the finished numbers. Each text is
 * read and expanded at a centre; its coefficients then feed the radius estimate, the printed
 * polynomial, the Padé quotient and the remainder bounds. Expected values come from closed forms,
 * such as the distance to the nearest singularity. A radius of Infinity means that the series
 * converges everywhere, and NaN that the estimate declines to answer.
 */
import { expect, test } from 'vitest'
import { numberLatex, polynomialLatex } from '../numbers.ts'
import { MACLAURIN_CATALOG } from './maclaurin.ts'
import { expandAt, hasPolynomial, readFunction } from './model.ts'
import { padeApproximant } from './polynomial.ts'
import { estimateRadius } from './radius.ts'
import { degreeNeeded, remainders } from './remainder.ts'

const at = (text: string, a: number) => expandAt(readFunction(text), a)
const CENTRES = Array.from({ length: 101 }, (_, i) => i / 20)

test.each(MACLAURIN_CATALOG)('the coefficients of $expr show its radius', ({ expr, Rnum }) => {
  // Reciprocals turn an infinite radius into 0, which can be compared within a tolerance.
  expect(1 / estimateRadius(at(expr, 0).c)).toBeCloseTo(1 / Rnum, 2)
})

// Each radius is the distance to the nearest singularity in the complex plane. 1/(1+x²) has poles
// at ±i, hence √(a² + 1), while the hole of sin(x)/x at 0 does not count. For `abs(x+1)*e^x` every
// centre lies to the right of the kink, where the series is that of an entire function.
test.each<[string, (a: number) => number]>([
  ['1/(1+x^2)', (a) => Math.hypot(a, 1)],
  ['atan(x)', (a) => Math.hypot(a, 1)],
  ['10^9*sqrt(1+x^2)', (a) => Math.hypot(a, 1)],
  ['ln(1+x)/x', (a) => 1 + a],
  ['1/((x+1)(x+1.1))', (a) => 1 + a],
  ['tan(x)', (a) => Math.min(Math.abs(a - Math.PI / 2), Math.abs(a - 1.5 * Math.PI))],
  ['sin(x)/x', () => Infinity],
  ['x*cot(x)', (a) => Math.min(Math.abs(a - Math.PI), 2 * Math.PI - a)],
  ['(sin(x)/x)^2/2^x', () => Infinity],
  ['abs(x+1)*e^x', () => Infinity],
  ['e^(-x^2)', () => Infinity],
  ['e^(sin(x))', () => Infinity],
])('the radius of %s is within 3 %% at every centre up to 5', (text, radius) => {
  const fn = readFunction(text)
  // Keeps the centres that miss, so a failure lists them all. Equality is tested first because
  // Infinity/Infinity is NaN, and the negated comparison also catches an estimate of NaN.
  const off = CENTRES.map((a) => [a, expandAt(fn, a).R]).filter(
    ([a, R]) => R !== radius(a!) && !(Math.abs(R! / radius(a!) - 1) < 0.03),
  )
  expect(off).toEqual([])
})

// A pole at 90 hardly shows in the coefficients: at degree 20 its share is about 10⁻⁴¹, beside
// 1/20! ≈ 4·10⁻¹⁹ from eˣ. Answering Infinity would be wrong, so NaN is required.
test.each([
  ['e^x+1/(x-90)', 0],
  ['sin(x)/x+1/(x-90)', 0],
  ['(e^x-1)/(x(x^2+8100))', 0],
  ['abs(x)+e^x+1/(x-90)', 1],
  ['e^x+(abs(x)-90)/(x-90)', -1],
  ['1/(1+x^50)', 0],
  ['e^(-1/x^2)', 1],
  ['e^(1/(1-x))', 0],
])('the radius of %s at %d is not guessed', (text, a) => {
  expect(at(text, a).R).toBeNaN()
})

test('a function is probed at its centre, and has no polynomial where it has no derivatives', () => {
  expect(at('ln(x-2)', 3).R).toBeCloseTo(1, 2)
  // The root is real only for x ≤ −2, so nothing around 0 can be evaluated.
  expect(() => at('sqrt(-x-2)', 0)).toThrow('La expresión no da números reales.')
  expect(hasPolynomial(at('ln(x)', 0), 1)).toBe(false)
  expect(hasPolynomial(at('abs(x)', 0), 1)).toBe(false)
  expect(at('ln(x)', 0).R).toBeNaN()
})

test('polynomials keep their small terms and lose their noise', () => {
  const latex = (text: string, a: number, n: number) => polynomialLatex(at(text, a).c, a, n)
  expect(latex('sin(x)', 0, 3)).toBe('x - \\frac{1}{6}\\,x^{3}')
  expect(latex('e^x', 0, 20)).toContain('4.11032\\times10^{-19}\\,x^{20}')
  // This last coefficient is 1/(12·100¹²) ≈ 8·10⁻²⁶, far below the rounding noise that the next
  // case must drop. A fixed threshold could not satisfy both.
  expect(latex('ln(x)', 100, 12)).toContain('(x-100)^{12}')
  expect(latex('sin(x)^2+cos(x)^2', 0.7, 20)).toBe('1')
  expect(latex('1/sin(x)-1/x', 0, 3)).toBe('\\frac{1}{6}\\,x + \\frac{7}{360}\\,x^{3}')
  // The rounded √2 leaves a constant term near 4·10⁻¹⁶, which must vanish beside the slope 2√2.
  expect(latex('x^2-2', Math.SQRT2, 1)).toBe('2.82843\\,(x-1.41421)')
  expect(latex('e^x*ln(x)', 10, 0)).toBe('50717.8')
  expect(latex('-x^2', -2, 3)).toBe('-4 + 4\\,(x+2) - (x+2)^{2}')
  expect([1 / 3628800, Math.PI, 0.3333333].map(numberLatex)).toEqual([
    '\\frac{1}{3628800}',
    '3.14159',
    '0.333333',
  ])
})

test('Padé approximants', () => {
  const { p, q } = padeApproximant(at('e^x', 0).c, 2, 2)!
  expect([p, q].map((side) => polynomialLatex(side, 0))).toEqual([
    '1 + \\frac{1}{2}\\,x + \\frac{1}{12}\\,x^{2}',
    '1 - \\frac{1}{2}\\,x + \\frac{1}{12}\\,x^{2}',
  ])
  expect(polynomialLatex(padeApproximant(at('e^x', 0).c, 4, 4)!.p, 0)).toBe(
    '1 + \\frac{1}{2}\\,x + \\frac{3}{28}\\,x^{2} + \\frac{1}{84}\\,x^{3} + \\frac{1}{1680}\\,x^{4}',
  )
  // With c₁ = 0 and c₂ = −½, the condition c₂ + q₁c₁ = 0 has no solution.
  expect(padeApproximant(at('cos(x)', 0).c, 1, 1)).toBeNull()
  // The function is already a quotient of lower degree, so the surplus coefficients must come out
  // as 0.
  expect(padeApproximant(at('1/(1-x)', 0).c, 2, 3)).toEqual({ p: [1, 0, 0], q: [1, -1, 0, 0] })
})

test('the remainder of eˣ on [−1, 1]', () => {
  // The ends are given in reverse order on purpose: the result must be that of [−1, 1].
  const all = remainders(at('e^x', 0), 1, -1)
  expect(all[3]!.lagrange!.bound).toBeCloseTo(Math.E / 24, 12)
  expect(all[3]!.error).toBeCloseTo(Math.E - 8 / 3, 12)
  // e/11! ≈ 6.8·10⁻⁸ is below the tolerance, whereas degree 9 still has a bound of e/10! ≈
  // 7.5·10⁻⁷ and an error near 3·10⁻⁷.
  expect(degreeNeeded(all, 1e-7)).toEqual({ byBound: 10, byError: 10 })
})

test.each([
  ['abs(x)', 1, -0.7, 2, false],
  ['abs(x)+e^x', 1, -0.01, 2, false],
  ['tan(x)', 1, 0, 2, false],
  ['ln(1+x)', 0, -1, 1, false],
  ['ln(1+x)', 0, -0.5, 0.5, true],
  ['(1-cos(x))/x^2', 0.1, -0.9, 1.1, true],
  // Between two samples: a vertical tangent, a third derivative without a bound, a slight pole.
  ['cbrt(x-0.3137)', 0, -1, 1, false],
  ['cbrt(x-0.3137)^7', 0, -1, 1, false],
  ['e^x+10^(-6)/(x-0.3137)', 0, -1, 1, false],
])('Lagrange for %s at %d on [%d, %d]: %s', (text, a, lo, hi, applies) => {
  const all = remainders(at(text, a), lo, hi)
  // Degree 5 needs a bounded sixth derivative on the whole interval. A kink, a pole or an end at
  // −1 for ln(1+x) rules that out; a removable hole does not.
  expect(all[5]!.lagrange !== null).toBe(applies)
  expect(degreeNeeded(all, 0.1).byBound !== null).toBe(applies)
})

test('a peak between two samples counts in the bound', () => {
  // The peak is only about 0.001 wide on either side of 0.3137. There |f″| is 2/(10⁻⁶)² = 2·10¹²,
  // and the farthest point from the centre is at distance 1, so its square adds no factor.
  const { bound } = remainders(at('1/((x-0.3137)^2+10^(-6))', 0), -1, 1)[1]!.lagrange!
  // ½·max|f″| = 10¹²
  expect(bound / 1e12).toBeCloseTo(1, 3)
})
