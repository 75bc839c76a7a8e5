import { expect, test } from 'vitest'
import { ApproxNumber, ExactFraction, sqrtFraction, sqrtLatex, toScalar } from './fraction.ts'

test.each([
  ['3/4', '3/4'],
  ['0,25', '1/4'],
  ['−2/6', '-1/3'],
  ['1.5e-3', '3/2000'],
  ['-1.5/2', '-3/4'],
  ['1/2/3', '1/6'],
  [' 12 ', '12'],
  [0.1, '1/10'],
])('%j is read as %s', (typed, text) => {
  expect(ExactFraction.from(typed).toString()).toBe(text)
})

test.each([
  ['.', '«.» no es un número válido.'],
  ['1e5000', 'la potencia de diez'],
  ['1/0', 'División por cero.'],
  [Number.NaN, 'Número no finito.'],
])('%j is refused', (typed, message) => {
  expect(() => ExactFraction.from(typed)).toThrow(message)
})

test('exactness is lost only where a decimal enters', () => {
  const half = ExactFraction.from('1/2')
  expect(half.add('1/3').mul(6)).toEqual(new ExactFraction(5))
  expect(half.add(new ApproxNumber(0.25))).toEqual(new ApproxNumber(0.75))
  expect(new ApproxNumber(1).sub(half)).toEqual(new ApproxNumber(0.5))
  expect(new ApproxNumber(0.1).add(0.2).eq(0.3)).toBe(true)
  expect([toScalar(2).exact, toScalar('2.5').exact, toScalar(2.5).exact]).toEqual([true, true, false])
  expect(new ExactFraction(2, 3).pow(-2).toString()).toBe('9/4')
  expect(() => half.pow(0.5)).toThrow('Exponente no entero.')
  expect(() => new ExactFraction(7, 3).pow(1e9)).toThrow('demasiado grande')
  expect(new ExactFraction(6, -4).toLatex()).toBe('-\\frac{3}{2}')
})

test.each([1e-20, 1, 1e20])(
  'a decimal is zero when it has cancelled, not when it is small: times %d',
  (unit) => {
    const tenth = new ApproxNumber(0.1 * unit)
    expect(tenth.isZero()).toBe(false)
    expect(
      tenth
        .add(0.2 * unit)
        .sub(0.3 * unit)
        .isZero(),
    ).toBe(true)
    expect(tenth.eq(0.1000001 * unit)).toBe(false)
  },
)

test('the nearest double, whatever the size of the parts', () => {
  expect(new ExactFraction(10n ** 400n, 3n * 10n ** 399n).toNumber()).toBe(10 / 3)
  expect(new ExactFraction(-1n, 3n * 10n ** 310n).toNumber()).toBe(-1e-310 / 3)
  expect(new ExactFraction(2n ** 53n + 1n, 2n).toNumber()).toBe(2 ** 52)
  expect(new ExactFraction(10n ** 400n).toNumber()).toBe(Infinity)
})

test.each([
  ['8/3', '\\frac{2\\sqrt{6}}{3}'],
  ['9/4', '\\frac{3}{2}'],
  ['0', '0'],
  ['1/2', '\\frac{\\sqrt{2}}{2}'],
  [String(1000003n ** 2n * 5n), '1000003\\sqrt{5}'],
  [String(10n ** 60n), '1000000000000000000000000000000'],
])('√(%s) is %s', (typed, latex) => {
  expect(sqrtLatex(sqrtFraction(ExactFraction.from(typed)))).toBe(latex)
})
