import { expect, test } from 'vitest'
import { preprocess } from './preprocess.ts'

const names = { vars: ['x', 'y', 'A', 'v'], functions: ['f'] }

test.each([
  ['2x', '2*x'],
  ['exp(i*90°) + sin(90°)', 'exp(i*(90*pi/180))+sin((90*tvDeg))'],
  ['xy', 'x*y'],
  ['2sinx', '2*sin(x)'],
  ['ex', 'e*x'],
  ['10 000 000', '10000000'],
  ['2(3)(4)', '2*(3)*(4)'],
  ['f(2)', 'f(2)'],
  ['f()', 'f()'],
  ['x(2)', 'x*(2)'],
  ['v[1]', 'v[1]'],
  ['2[1,2]', '2*[1, 2]'],
  ['[[1,2],[3,4]][[5],[6]]', '[[1, 2], [3, 4]]*[[5], [6]]'],
  ['sin^2 x', '(sin(x))^2'],
  ['sen²x', '(sin(x))^2'],
  ['sin^-1 x', 'asin(x)'],
  ['sin^(-1) x', 'asin(x)'],
  ['sin^2(x)^3', '((sin(x))^2)^3'],
  ['sin -x', 'sin(-x)'],
  ['sin x cos x', 'sin(x)*cos(x)'],
  ['sin 2x(1+x)', 'sin(2*x)*(1+x)'],
  ['sin 2(1+x)', 'sin(2*(1+x))'],
  ['ln sin x', 'ln(sin(x))'],
  ['sin π/6', 'sin(pi/6)'], // a fraction of pi is one angle
  ['sin x/2', 'sin(x)/2'],
  ['√2x', 'sqrt(2)*x'],
  ['log_2 8', 'log(8, 2)'],
  ['5∠30', 'tvPolar(5, 30)'],
  ['10∠45/5∠30', 'tvPolar(10, 45)/tvPolar(5, 30)'],
  ['5∠π/6', 'tvPolar(5, pi/6)'],
  ['sin 2x°', 'sin(2*(x*tvDeg))'],
  ['50%*x', '(50/100)*x'],
  ['||x|-1|', 'abs(abs(x)-1)'],
  ['|x||y|', 'abs(x)*abs(y)'],
  ['|x|x||', 'abs(x*abs(x))'],
  ['||v||', 'norm(v)'],
  ['A^T', 'transpose(A)'],
  ['πr²', 'pi*r^2'],
  ['7 mod 3', '7 mod 3'],
  ['6:2(4:3)', '6/2*(4/3)'],
  ['v[1:2]', 'v[1:2]'],
  ['mod(7,3)', 'mod(7, 3)'],
  ['2(1,5)x', '2*(1.5)*x'],
  ['f(1; 2,5)', 'f(1, 2.5)'],
  ['[1,5, 2]', '[1.5, 2]'],
  ['[1, 2; 3, 4]', '[1, 2; 3, 4]'],
  ['45°30′', '((45+30/60)*tvDeg)'],
  ['45°30', '((45+30/60)*tvDeg)'],
])('%s is read as %s', (text, expected) => {
  expect(preprocess(text, names)).toBe(expected)
})

test('a variable named like a function is multiplied, and a Greek letter is its name', () => {
  expect(preprocess('sin(2)', { vars: ['sin'] })).toBe('sin*(2)')
  expect(preprocess('2θ', { vars: ['theta'] })).toBe('2*theta')
  expect(preprocess('2theta', { vars: ['θ'] })).toBe('2*θ')
})

test.each([
  ['2 3', /^«2 3»: dos números separados por un espacio/],
  ['1.2.3', /«1\.2\.3»/],
  ['"hola', 'Falta cerrar las comillas.'],
  [')(', 'Sobra un ")" de cierre.'],
  ['(]', 'Paréntesis y corchetes mal emparejados.'],
  ['(1', 'Falta cerrar un paréntesis.'],
  ['[(1,2)', 'Falta cerrar un corchete.'],
  ['|x', /barra «\|»/],
  ['2*()', 'Hay paréntesis vacíos: falta un valor.'],
  ['∠30', 'Fasor incompleto: usa la forma r∠θ (p. ej. 5∠30°).'],
  ['5∠', 'Fasor incompleto: usa la forma r∠θ (p. ej. 5∠30°).'],
  ['2*(3, 5)', 'Aquí va un solo valor.'],
  ['|1,2,2|', 'Aquí va un solo valor.'],
  ['5!!', /doble factorial/],
  ["f'(x)", /prima/],
  ['5 ± 3', /dos valores/],
  ['2(5 ± 3)', /dos valores/],
  ['50% x', /por ciento/],
  ['2*/3', 'Falta un valor antes de «/».'],
  ['1e5000', /e±1000/],
  ['x.constructor', 'No se reconoce el carácter «.».'],
])('%s has no single reading', (text, message) => {
  expect(() => preprocess(text, names)).toThrow(message)
})
