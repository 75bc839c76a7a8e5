import { expect, test } from 'vitest'
import { inWords, spokenFormula } from './in-words.ts'

// As a mathematics teacher reads them aloud.
test.each([
  ['e^(2*x)', 'e elevado a 2 x'],
  ['e^2*x', 'e al cuadrado por x'],
  ['e^(-x^2)', 'e elevado a menos x al cuadrado'],
  ['e^(2*x+1)', 'e elevado a abre paréntesis 2 x más 1 cierra paréntesis'],
  ['x^2.5', 'x elevado a 2.5'],
  ['x^23', 'x elevado a 23'],
  ['x^(2/3)', 'x elevado a abre paréntesis 2 entre 3 cierra paréntesis'],
  ['x^(-1)', 'x elevado a menos 1'],
  ['x^(n-1)', 'x elevado a abre paréntesis n menos 1 cierra paréntesis'],
  ['(x+1)^2', 'abre paréntesis x más 1 cierra paréntesis al cuadrado'],
  ['(-2)^3', 'abre paréntesis menos 2 cierra paréntesis al cubo'],
  ['3*x^2-2*x+1', '3 x al cuadrado menos 2 x más 1'],
  ['5*sqrt(2)', '5 por raíz de 2'],
  ['sqrt(2*x)', 'raíz de 2 x'],
  ['sqrt(x+1)/2', 'raíz de abre paréntesis x más 1 cierra paréntesis entre 2'],
  ['nthRoot(5, 4)', 'raíz de índice 4 de 5'],
  ['cbrt(2)', 'raíz cúbica de 2'],
  ['sin(x)^2+cos(x^2)', 'seno al cuadrado de x más coseno de x al cuadrado'],
  ['sin(2*x)*cos(x)', 'seno de 2 x por coseno de x'],
  ['log(8, 2)', 'logaritmo en base 2 de 8'],
  ['ln(x)/x', 'logaritmo neperiano de x entre x'],
  [
    '1/(x*(x+1))',
    '1 entre abre paréntesis x por abre paréntesis x más 1 cierra paréntesis cierra paréntesis',
  ],
  ['1.5e-7', '1.5 por 10 elevado a menos 7'],
  ['x = 2', 'x igual a 2'],
  ['2+3*i', '2 más 3 i'],
  ['5!', '5 factorial'],
  ['Infinity', 'infinito'],
  ['-pi/4', 'menos pi entre 4'],
  ['x1 = 2, x2 = -3', 'x1 igual a 2, x2 igual a menos 3'],
  ['{-2, 2}', '{menos 2, 2}'],
  ['sin(30°)', 'seno de 30 grados'],
  ['2∠30°', '2 con ángulo 30 grados'],
  ['No tiene solución', 'No tiene solución'],
])('%s is said «%s»', (text, said) => {
  expect(inWords(text)).toBe(said)
})

test('a tower of exponents is said at once', () => {
  expect(inWords(Array(60).fill('x').join('^'))).toMatch(/^x elevado a x elevado a x/)
})

test.each([
  ['e^{2x}+\\frac{x+1}{2}', 'e elevado a 2 x más abre paréntesis x más 1 cierra paréntesis entre 2'],
  ['\\int_0^1x^2dx', 'integral entre 0 y 1 de x al cuadrado diferencial de x'],
  ['\\lim_{x\\to0}\\sin x', 'límite cuando x tiende a 0 de abre paréntesis seno de x cierra paréntesis'],
  ['x=-b\\pm\\sqrt{c}', 'x igual a menos b más menos raíz de c'],
  // What the caret passes is often no formula by itself.
  ['+', 'más'],
  ['^{2}', 'al cuadrado'],
  ['\\frac{\\placeholder{}}{2}', 'hueco entre 2'],
  ['', ''],
])('the field says %s as «%s»', (latex, said) => {
  expect(spokenFormula(latex)).toBe(said)
})
