import { expect, test } from 'vitest'
import { expandImplicitProducts, normalizeGraphText } from './graph-text.ts'

test.each([
  ['sen x + ln x', 'sin(x)+ln(x)'],
  ['log(100) + log(8, 2) + log(max(1, x))', 'log10(100) + log(8, 2) + log10(max(1, x))'],
  ['logx + log x + log2(x) + log100', 'log10(x)+log10(x)+log(x, 2)+log10(100)'],
  ['sen²x + sin^2(x)', '(sin(x))^2+(sin(x))^2'],
  ['sin^-1 x + tg⁻¹(x)', 'asin(x)+atan(x)'],
  ['√2 x + 2√(x+1)', 'sqrt(2)*x+2*sqrt(x+1)'],
  ['sin2x − cos3θ', 'sin(2*x)-cos(3*theta)'],
  ['xlnx + senxcosx + xsin(x)', 'x*ln(x)+sin(x)*cos(x)+x*sin(x)'],
  ['sin x^2 + sin x(1+x) + sin x/2', 'sin(x^2)+sin(x)*(1+x)+sin(x)/2'],
  ['sin x° + ln x!', 'sin(x°)+ln(x!)'],
  ['sin x mod 2 < oo', 'sin(x) mod 2 < Infinity'],
  [
    'ajuste((1,2e3), exponencial) tangente(x) logarítmica',
    'ajuste((1, 2e3), exponencial) tangente(x) logarítmica',
  ],
])('%s is spelled %s', (typed, normal) => {
  expect(normalizeGraphText(typed)).toBe(normal)
})

test.each([
  ['xy + 2pi + 1e3', 'x*y + 2pi + 1e3', 'x y'],
  ['a(x+1) + k1 m_0', 'a*(x+1) + k1 m_0', 'a k1 m_0 x'],
  ['ktheta + pix mod 2', 'k*theta + pi*x mod 2', 'k theta x'],
])('%s is the product %s', (text, expanded, free) => {
  const names = new Set<string>()
  expect(expandImplicitProducts(text, names)).toBe(expanded)
  expect([...names].sort().join(' ')).toBe(free)
})

test('a word that is called is no product', () => {
  expect(() => expandImplicitProducts('foo(x)', new Set())).toThrow('Función desconocida: «foo»')
})
